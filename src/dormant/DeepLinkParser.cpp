/*
 * Cuts a link up by searching for single characters, without checking its scheme or host.
 * GetPathChunk and GetParametersChunk do the searching, and the other functions split their
 * results further. Nothing is stored, so each call parses the link again.
 */
#include "dormant/DeepLinkParser.h"

#include <cctype>

#include "engine/core/Text.h"

// Returns the part between the first slash that follows a letter, digit or underscore, and the question mark.
std::string DeepLinkParser::GetPathChunk(std::string_view link) {
    for (std::size_t i = 1; i < link.size(); ++i) {
        const unsigned char before = static_cast<unsigned char>(link[i - 1]);
        if (link[i] != '/' || !(std::isalnum(before) || before == '_')) continue;
        const std::string_view path = link.substr(i + 1);
        return std::string(path.substr(0, path.find('?')));
    }
    return "";
}

std::string DeepLinkParser::GetFullPath(std::string_view link) {
    return GetPathChunk(link);
}

std::optional<std::vector<std::string>> DeepLinkParser::GetSplittedPath(std::string_view link) {
    const std::string path = GetPathChunk(link);
    if (path.empty()) return {};
    return Split(path, '/');
}

std::string DeepLinkParser::GetParametersChunk(std::string_view link) {
    const std::size_t mark = link.find('?');
    return mark == link.npos ? "" : std::string(link.substr(mark + 1));
}

std::optional<Dictionary<std::string, std::string>> DeepLinkParser::GetAllParameters(std::string_view link) {
    const std::string chunk = GetParametersChunk(link);
    // A link that ends in "?" counts as having no parameters.
    if (chunk.empty()) return {};
    Dictionary<std::string, std::string> parameters;
    for (const std::string& parameter : Split(chunk, '&', false)) {
        const std::size_t sign = parameter.find('=');
        // Without "=", sign is npos and substr takes the whole parameter as the name.
        const std::string name = parameter.substr(0, sign);
        if (!parameters.Contains(name))
            parameters[name] = sign == parameter.npos ? "" : parameter.substr(sign + 1);
    }
    return parameters;
}

std::string DeepLinkParser::GetParameterValue(std::string_view link, std::string_view name) {
    const auto parameters = GetAllParameters(link);
    return parameters ? parameters->Get(std::string(name)) : "";
}
