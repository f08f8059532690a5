#pragma once
// Reads and writes files, mostly in the player's data folder. Errors are logged.

#include <optional>
#include <string>
#include <string_view>

namespace Files {
std::optional<std::string> Read(const std::string& path);  // none when it is missing or can't be read
// Writes a new file and renames it over the old one, so that a crash leaves either the old or the new
// content. Creates missing folders. With isPrivate, only the user can read the file.
bool WriteAtomically(const std::string& path, std::string_view content, bool isPrivate = false);
bool Append(const std::string& path, std::string_view line);  // adds a line break
bool Exists(const std::string& path);
bool IsMissing(const std::string& path);  // false if it may exist, but access is denied
bool Delete(const std::string& path);
// Renames a damaged file, so that a new one can take its place. Returns the name under which it is kept.
std::string RenameDamaged(const std::string& damaged);
std::string UserFolder();  // the player's data folder, created on first use; --profile selects another one
void SetUserFolder(const std::string& folder);
// Locks a folder until the program ends or locks another one; "" only releases the lock. Returns false if
// another program holds it.
bool LockFolder(const std::string& folder);
}  // namespace Files
