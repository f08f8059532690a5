#pragma once
// What is known about the machine that the game runs on, and the name under which it is counted.

#include <functional>
#include <future>
#include <string>
#include <utility>
#include <vector>

#include "utils/AssetBackedSingleton.h"
#include "utils/DeviceLanguage.h"

namespace DeviceInfo {

std::vector<std::pair<std::string, std::string>> Specifications();  // names as in events, with values
DeviceLanguage SystemLanguage();
std::string OperationSystemVersion();

std::string NewGuid();  // random: "0b5c2f7e-…" with 36 characters
// Random, and made anew with a new profile: it says nothing about the machine.
std::string UUID();
// The salted digest of it, which is all that leaves the game. It is stored and stays, even when the other
// changes. The callback runs inside this call.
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
