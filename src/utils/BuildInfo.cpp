#include "utils/BuildInfo.h"

#include "engine/core/Dictionary.h"
#include "engine/core/Log.h"
#include "engine/scene/Resources.h"

std::string BuildInfo::GetInfoByKey(const std::string& key) {
    static const Dictionary<std::string, std::string> info = [] {
        Dictionary<std::string, std::string> read;
        std::string file = std::string(BuildInfoFileResourcePath) + ".json";
        if (!Resources::Exists(file)) return read;
        Json json = Resources::ReadJson(file);
        for (const auto& [name, value] : json.items())
            if (value.is_string()) read[name] = value.get<std::string>();
        return read;
    }();
    return info.Get(key);
}
