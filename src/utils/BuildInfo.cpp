/*
 * Reads the build's entries from an optional JSON file on the first call, and answers lookups by
 * key from that one copy.
 */
#include "utils/BuildInfo.h"

#include "engine/scene/Resources.h"

const Dictionary<std::string, std::string>& BuildInfo::BuildInfoDictionary() {
    // If the lambda throws, the static stays uninitialised, and the next call reads the file
    // again.
    static const Dictionary<std::string, std::string> info = [] {
        Dictionary<std::string, std::string> read;
        const std::string file = Format("{}.json", BuildInfoFileResourcePath);
        if (!Resources::Exists(file)) return read;
        std::string error;
        const Json json = ParseJson(Resources::Text(file), &error);
        if (error.empty() && !json.is_object()) error = "expected an object with strings";
        if (!error.empty()) throw std::runtime_error(file + ": " + error);
        // Throws if a value isn't a string: a number has to be quoted in the file.
        for (const auto& [name, value] : json.items()) read[name] = value.get<std::string>();
        return read;
    }();
    return info;
}

std::string BuildInfo::GetInfoByKey(const std::string& key) {
    return BuildInfoDictionary().Get(key);
}
