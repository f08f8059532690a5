#pragma once
// Paths of asset files, and functions to change paths.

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

// If `component` is an absolute path, returns that alone.
std::string AppendPathComponent(std::string_view path, std::string_view component);
std::string AppendPathExtension(std::string_view path, std::string_view extension);
std::string AppendWwwFilePrefix(std::string_view path);  // adds the prefix, unless the path contains it
std::string AppendWwwJarPrefix(std::string_view path);
std::string RemoveLastPathComponent(std::string_view path);  // empty when there is one component
std::string RemovePathExtension(std::string_view path);      // unchanged without one
std::string ShellString(std::string_view text);              // in double quotes, as a word for the shell
std::string ValidatePathSeparators(std::string_view path);   // single slashes, and none at the ends

// Searches all assets for a file or folder whose path ends with the pattern. Its last component may have
// wildcards: "weapons/Brick*". Returns "" if there is none. If there are several, logs a warning and returns
// the first.
std::string FindPathByPattern(std::string_view pathPattern, PathPatternType type);
bool IsDirectoryInDirectoriesPattern(std::string_view directory, std::string_view directoriesPattern);

}  // namespace PathUtils
