#pragma once
// Parses deep links, which open the game: "scheme://host/shop/skins?id=5&from=mail".

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Dictionary.h"

namespace DeepLinkParser {
std::string GetPathChunk(std::string_view link);                                 // "shop/skins"
std::string GetFullPath(std::string_view link);                                  // same as GetPathChunk
std::optional<std::vector<std::string>> GetSplittedPath(std::string_view link);  // nullopt without a path
std::string GetParametersChunk(std::string_view link);                           // "id=5&from=mail"
// Returns nullopt if there are no parameters. If a name is repeated, its first value counts. A parameter
// without a value has the value "".
std::optional<Dictionary<std::string, std::string>> GetAllParameters(std::string_view link);
std::string GetParameterValue(std::string_view link, std::string_view name);  // "" if there is none
}  // namespace DeepLinkParser
