/*
 * Reports facts about the machine and keeps an ID for it. Language, system version and processor
 * count are read on each call, while the UUID and the device ID are created on demand and then
 * stored in the player prefs. The device ID is a salted hash of the UUID.
 */
#include "utils/DeviceInfo.h"

#include <sys/utsname.h>

#include <cstdlib>
#include <thread>

#include "engine/core/Random.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/HashUtilities.h"

static constexpr const char* DEVICE_ID_KEY = "deviceIdKey";
static constexpr const char* UUID_KEY = "device_uuid";

REGISTER(DeviceIdSettings)

void DeviceIdSettings::Describe(Class<DeviceIdSettings>& c) {
    c.Extends<AssetBackedSingleton<DeviceIdSettings>>();
    c.Field("deviceIdHashSalt", &DeviceIdSettings::deviceIdHashSalt);
}

std::vector<std::pair<std::string, std::string>> DeviceInfo::Specifications() {
    // The count is 0 if the system can't tell it.
    return {{"processorCount", std::to_string(std::thread::hardware_concurrency())}};
}

DeviceLanguage DeviceInfo::SystemLanguage() {
    // The first variable that is set and not empty decides, even if a later one differs. With only
    // LANG=zh_CN.UTF-8, the result is ChineseSimplified; any value without "zh" at its start gives
    // English.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value)
            return std::string_view(value).starts_with("zh") ? DeviceLanguage::ChineseSimplified
                                                             : DeviceLanguage::English;
    }
    return DeviceLanguage::English;
}

std::string DeviceInfo::OperationSystemVersion() {
    utsname system;
    return uname(&system) == 0 ? std::string(system.sysname) + " " + system.release : "";
}

std::string DeviceInfo::UUID() {
    std::string uuid = CustomPlayerPrefs::GetString(UUID_KEY);
    if (!uuid.empty()) return uuid;
    for (int i = 0; i < 32; ++i) uuid += "0123456789abcdef"[LooksRandom().Integer(0, 16)];
    // Without this, the next call would make up a different UUID.
    CustomPlayerPrefs::SetString(UUID_KEY, uuid);
    return uuid;
}

void DeviceInfo::RequestDeviceId(const std::function<void(const std::string&)>& callback) {
    std::string id = CustomPlayerPrefs::GetString(DEVICE_ID_KEY);
    // A stored ID wins, so a new salt affects only players who have none yet.
    if (id.empty()) {
        id = HashUtilities::Sha1Hash(ToLower(UUID()), DeviceIdSettings::DeviceIdHashSalt());
        CustomPlayerPrefs::SetString(DEVICE_ID_KEY, id);
    }
    if (callback) callback(id);
}

std::future<std::string> DeviceInfo::RequestDeviceIdAsync() {
    std::promise<std::string> answer;
    // Capturing the local promise by reference works because RequestDeviceId calls back before it
    // returns. The future is therefore ready at once.
    RequestDeviceId([&](const std::string& id) { answer.set_value(id); });
    return answer.get_future();
}
