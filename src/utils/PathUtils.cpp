/*
 * Builds, cuts and cleans paths as plain text, and searches the assets folder by pattern. Only
 * FindPathByPattern reads the disk: it cleans the pattern, splits it into folders and a name, and
 * compares both with each entry below the root.
 */
#include "utils/PathUtils.h"

#include <fnmatch.h>

#include <filesystem>

#include "engine/scene/Resources.h"
#include "utils/CustomDebug.h"

namespace fs = std::filesystem;

// Returns the last position of a character, not counting the first and last one of the text. npos if there is
// none.
static std::size_t LastInside(std::string_view text, char mark) {
    // Starting at the last but one character ignores a mark at the end. The size check keeps the
    // subtraction from wrapping around for shorter texts.
    const std::size_t at = text.size() < 2 ? text.npos : text.rfind(mark, text.size() - 2);
    return at == 0 ? text.npos : at;
}

std::string PathUtils::GetDataRoot() {
    return Resources::Root();
}

std::string PathUtils::GetStreamingAssetsFile(std::string_view fileName, std::string_view extension) {
    const std::string path = AppendPathComponent(GetDataRoot(), fileName);
    return extension.empty() ? path : AppendPathExtension(path, extension);
}
std::string PathUtils::GetStreamingAssetsCsv(std::string_view fileName) {
    return GetStreamingAssetsFile(fileName, CSV_EXTENSION);
}
std::string PathUtils::GetStreamingAssetsPng(std::string_view fileName) {
    return GetStreamingAssetsFile(fileName, PNG_EXTENSION);
}
std::string PathUtils::GetStreamingAssetsCaf(std::string_view fileName) {
    return GetStreamingAssetsFile(fileName, CAF_EXTENSION);
}

// Adds a slash only where one is needed: "a" and "a/" with "b" both give "a/b".
std::string PathUtils::AppendPathComponent(std::string_view path, std::string_view component) {
    return fs::path(path) / fs::path(component);
}

// Adds the dot itself, so the extension comes without one.
std::string PathUtils::AppendPathExtension(std::string_view path, std::string_view extension) {
    return std::string(path) + "." + std::string(extension);
}

static std::string WithPrefix(std::string_view text, std::string_view prefix) {
    return text.find(prefix) == text.npos ? std::string(prefix) + std::string(text) : std::string(text);
}
std::string PathUtils::AppendWwwFilePrefix(std::string_view path) {
    return WithPrefix(path, WWW_FILE_PREFIX);
}
std::string PathUtils::AppendWwwJarPrefix(std::string_view path) {
    return WithPrefix(path, WWW_JAR_PREFIX);
}

// "a/b/c" gives "a/b", and "a/b/" gives "a". For "/a" the result is empty, because a slash at the
// start doesn't count.
std::string PathUtils::RemoveLastPathComponent(std::string_view path) {
    const std::size_t end = LastInside(path, '/');
    return end == path.npos ? "" : std::string(path.substr(0, end));
}

std::string PathUtils::RemovePathExtension(std::string_view path) {
    // Without an inner dot the position is npos, and substr returns the whole text, as for
    // ".hidden".
    return std::string(path.substr(0, LastInside(path, '.')));
}

std::string PathUtils::ShellString(std::string_view text) {
    std::string quoted = "\"";
    for (const char letter : text) {
        // These four characters keep a special meaning within double quotes, so each gets a
        // backslash: a$b becomes "a\$b".
        if (std::string_view("\"\\$`").find(letter) != std::string_view::npos) quoted += '\\';
        quoted += letter;
    }
    return quoted + "\"";
}

// A slash at the start is lost too: "/a//b\" becomes "a/b".
std::string PathUtils::ValidatePathSeparators(std::string_view path) {
    return Join(Split(Replaced(path, "\\", "/"), '/', false), "/");
}

std::string PathUtils::FindPathByPattern(std::string_view pathPattern, PathPatternType type) {
    if (type != PathPatternType::File && type != PathPatternType::Directory) {
        CustomDebug::LogWarning("Unknown path pattern type!");
        return "";
    }
    const std::string pattern = ValidatePathSeparators(pathPattern);
    if (pattern.empty()) return "";
    // Only the name may have wildcards; the folders are compared literally.
    const std::string folders = RemoveLastPathComponent(pattern);
    const std::string name = fs::path(pattern).filename();

    std::string found;
    std::error_code error;
    // With an error code, a missing root or a failed step ends the search instead of throwing.
    for (fs::recursive_directory_iterator at(GetDataRoot(), error), end; !error && at != end;
         at.increment(error)) {
        const bool isKind =
            type == PathPatternType::File ? at->is_regular_file(error) : at->is_directory(error);
        if (!isKind || fnmatch(name.c_str(), at->path().filename().c_str(), 0) != 0 ||
            !IsDirectoryInDirectoriesPattern(at->path().parent_path().native(), folders))
            continue;
        // Stops at the second match. The order of entries in a folder is unspecified, so which
        // match comes first may vary.
        if (!found.empty()) {
            CustomDebug::LogWarning("Found multiple paths with pattern: " + pattern +
                                    ". It may leads to inconsistent results!");
            break;
        }
        found = at->path();
    }
    return found;
}

bool PathUtils::IsDirectoryInDirectoriesPattern(std::string_view directory,
                                                std::string_view directoriesPattern) {
    if (directoriesPattern.empty()) return true;
    const std::vector<std::string> names = Split(directory, '/'), wanted = Split(directoriesPattern, '/');
    // Compares whole names from the end: "weapons/big" fits "/data/weapons/big", but "pons/big"
    // doesn't. The sizes must be compared first, or std::equal could read past the shorter list.
    return wanted.size() <= names.size() && std::equal(wanted.rbegin(), wanted.rend(), names.rbegin());
}
