#pragma once
// What a link into the game says: "scheme://host/shop/skins?id=5&from=mail".

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Dictionary.h"

namespace DeepLinkParser {
std::string GetPathChunk(std::string_view link);                                 // "shop/skins"
std::string GetFullPath(std::string_view link);                                  // the same
std::optional<std::vector<std::string>> GetSplittedPath(std::string_view link);  // none without a path
std::string GetParametersChunk(std::string_view link);                           // "id=5&from=mail"
// None without parameters. Of equal names the first counts; one without a value has the empty text.
std::optional<Dictionary<std::string, std::string>> GetAllParameters(std::string_view link);
std::string GetParameterValue(std::string_view link, std::string_view name);  // empty when there is none
}  // namespace DeepLinkParser
