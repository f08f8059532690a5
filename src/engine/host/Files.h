#pragma once
// Files of the player's folder. What fails is logged.

#include <optional>
#include <string>
#include <string_view>

namespace Files {
std::optional<std::string> Read(const std::string& path);  // none when it is missing or can't be read
// Writes beside the target and renames, so that a kill leaves the old or the new content. Private: only the
// player may read it. Folders on the way are made.
bool WriteWhole(const std::string& path, std::string_view content, bool isPrivate = false);
bool Append(const std::string& path, std::string_view line);  // and a line break
bool Exists(const std::string& path);
bool IsMissing(const std::string& path);  // for certain: not only hidden from this user
bool Delete(const std::string& path);
// Renames a damaged file, so that a new one can take its place. Returns the name under which it is kept.
std::string KeepAside(const std::string& damaged);
std::string UserFolder();  // made on first use; --profile replaces it
void SetUserFolder(const std::string& folder);
// Keeps a folder for this program, until it ends or claims another ("": none). False when another one has it.
bool Claim(const std::string& folder);
}  // namespace Files
