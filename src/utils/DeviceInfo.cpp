#include "utils/DeviceInfo.h"

#include <cstdlib>
#include <thread>

std::vector<std::pair<std::string, std::string>> DeviceInfo::Specifications() {
    return {{"processorCount", std::to_string(std::thread::hardware_concurrency())}};
}

DeviceLanguage DeviceInfo::SystemLanguage() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value)
            return std::string_view(value).starts_with("zh") ? DeviceLanguage::ChineseSimplified
                                                             : DeviceLanguage::English;
    }
    return DeviceLanguage::English;
}
