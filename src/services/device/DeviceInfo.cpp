/*
 * Gathers facts about the machine for analytics from system calls, system files and the
 * environment, and creates the IDs that are kept in the player's preferences. The IDs build on
 * each other: a random GUID becomes the UUID, and the salted hash of the UUID becomes the device
 * ID. Each is created on first request and read back from then on.
 */
#include "services/device/DeviceInfo.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <random>

#include "engine/host/Host.h"
#include "engine/render/Device.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/HashUtilities.h"

static constexpr const char* DEVICE_ID_KEY = "deviceIdKey";
static constexpr const char* UUID_KEY = "device_uuid";

REGISTER(DeviceIdSettings)

// Finds the first line of a system file that begins with this text, and returns the rest of the line.
static std::string LineAfter(std::string_view beginning, const char* file) {
    std::ifstream lines(file);
    // An empty beginning matches the first line, which is how the one-line product name file is
    // read. A file that can't be opened gives an empty text.
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with(beginning)) return line.substr(beginning.size());
    return "";
}

std::vector<std::pair<std::string, std::string>> DeviceInfo::Specifications() {
    // Megabytes. Both factors are divided by 1024 before they are multiplied: 4194304 pages of
    // 4096 bytes give 4096 * 4 = 16384.
    const long long memory = sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024);
    const std::string width = ToText(int(Host::ScreenSize().x)), height = ToText(int(Host::ScreenSize().y));
    return {{"operating_system", OperationSystemVersion()},
            {"system_memory_size", ToText(memory)},
            {"device_model", LineAfter("", "/sys/class/dmi/id/product_name")},
            {"device_type", "Desktop"},
            {"graphics_device_name", Device::GraphicsName()},
            {"graphics_device_type", "OpenGLES3"},
            {"screen_width", width},
            {"screen_height", height},
            {"current_resolution", width + " x " + height},
            {"processor_type", LineAfter("model name\t: ", "/proc/cpuinfo")}};
}

DeviceLanguage DeviceInfo::SystemLanguage() {
    // In the order in which the system's locale rules rank them. The first one that isn't empty
    // decides, so LC_ALL=C gives English even if LANG is zh_CN.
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

std::string DeviceInfo::NewGuid() {
    std::random_device chance;  // the system's generator, as the ID must be unique among all players
    // The fixed 4 marks a version 4 (random) UUID, so only the x's are replaced.
    std::string guid = "xxxxxxxx-xxxx-4xxx-xxxx-xxxxxxxxxxxx";
    for (char& letter : guid)
        if (letter == 'x') letter = "0123456789abcdef"[chance() % 16];
    // Index 19 opens the fourth group. The standard variant allows only 8, 9, a or b there.
    guid[19] = "89ab"[chance() % 4];
    return guid;
}

std::string DeviceInfo::UUID() {
    std::string uuid = CustomPlayerPrefs::GetString(UUID_KEY);
    if (!uuid.empty()) return uuid;
    uuid = Replaced(NewGuid(), "-", "");
    CustomPlayerPrefs::SetString(UUID_KEY, uuid);
    return uuid;
}

void DeviceInfo::RequestDeviceId(const std::function<void(const std::string&)>& callback) {
    std::string id = CustomPlayerPrefs::GetString(DEVICE_ID_KEY);
    if (id.empty()) {
        // The hash depends on the case of its input, so the UUID is put in lower case first.
        id = HashUtilities::Sha1Hash(ToLower(UUID()), DeviceIdSettings::DeviceIdHashSalt());
        CustomPlayerPrefs::SetString(DEVICE_ID_KEY, id);
    }
    if (callback) callback(id);
}

std::future<std::string> DeviceInfo::RequestDeviceIdAsync() {
    std::promise<std::string> answer;
    // Capturing the local promise by reference works only because the callback runs before
    // RequestDeviceId() returns. The future is then ready at once.
    RequestDeviceId([&](const std::string& id) { answer.set_value(id); });
    return answer.get_future();
}
