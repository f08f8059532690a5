#pragma once
// Information about the machine, and the IDs that analytics uses for it.

#include <functional>
#include <future>
#include <string>
#include <utility>
#include <vector>

#include "utils/AssetBackedSingleton.h"
#include "utils/DeviceLanguage.h"

namespace DeviceInfo {

std::vector<std::pair<std::string, std::string>> Specifications();  // names and values of event parameters
DeviceLanguage SystemLanguage();
std::string OperationSystemVersion();

std::string NewGuid();  // random: "0b5c2f7e-…" with 36 characters
// A random ID in the player's data: a new profile gets a new one. It reveals nothing about the machine.
std::string UUID();
// The device ID: a salted hash of the UUID. It is stored, and stays the same even if the UUID changes. The
// callback is called before the function returns.
void RequestDeviceId(const std::function<void(const std::string&)>& callback);
std::future<std::string> RequestDeviceIdAsync();

}  // namespace DeviceInfo

class DeviceIdSettings : public AssetBackedSingleton<DeviceIdSettings> {
public:
    FIELDS(DeviceIdSettings, AssetBackedSingleton<DeviceIdSettings>, deviceIdHashSalt)
    static std::string DeviceIdHashSalt() { return Instance()->deviceIdHashSalt; }

private:
    std::string deviceIdHashSalt;
};
