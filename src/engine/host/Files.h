#pragma once
// Files of the player's folder.

#include <optional>
#include <string>

namespace Files {
std::optional<std::string> Read(const std::string& path);
// Writes beside the target and renames, so that a kill leaves the old or the new content. Private: only the
// player may read it.
bool WriteWhole(const std::string& path, std::string_view content, bool isPrivate = false);
bool Append(const std::string& path, std::string_view line);
bool Exists(const std::string& path);
bool Delete(const std::string& path);
std::string UserFolder();  // made on first use; --profile replaces it
void SetUserFolder(const std::string& folder);
}  // namespace Files
