#pragma once
// Paths of files in the assets, and what is cut from and put to them.

#include <string>
#include <string_view>

#include "engine/core/Enum.h"

namespace PathUtils {

ENUM(PathPatternType, File = 1, Directory = 2)

inline constexpr std::string_view CSV_EXTENSION = "csv", PNG_EXTENSION = "png", CAF_EXTENSION = "caf";
inline constexpr std::string_view WWW_FILE_PREFIX = "file://", WWW_JAR_PREFIX = "jar:";
inline constexpr std::string_view PATH_SEPARATORS = "/\\";

std::string GetDataRoot();  // the assets folder
std::string GetStreamingAssetsFile(std::string_view fileName, std::string_view extension = "");
std::string GetStreamingAssetsCsv(std::string_view fileName);
std::string GetStreamingAssetsPng(std::string_view fileName);
std::string GetStreamingAssetsCaf(std::string_view fileName);

std::string AppendPathComponent(std::string_view path, std::string_view component);  // a rooted one replaces
std::string AppendPathExtension(std::string_view path, std::string_view extension);
std::string AppendWwwFilePrefix(std::string_view path);  // unless it is in it anywhere
std::string AppendWwwJarPrefix(std::string_view path);
std::string RemoveLastPathComponent(std::string_view path);  // empty when there is one component
std::string RemovePathExtension(std::string_view path);      // unchanged without one
std::string ShellString(std::string_view text);              // between double quotes
std::string ValidatePathSeparators(std::string_view path);   // one '/' between the parts, none around them

// The first file or folder anywhere in the assets whose last names match: "Weapons/Axe*". Empty when there is
// none; more than one are warned about.
std::string FindPathByPattern(std::string_view pathPattern, PathPatternType type);
bool IsDirectoryInDirectoriesPattern(std::string_view directory, std::string_view directoriesPattern);

}  // namespace PathUtils
