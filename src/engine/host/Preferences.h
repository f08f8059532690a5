#pragma once
// The player's data: texts and numbers by key, stored in one file. Getters and setters work in memory. Saving
// replaces the whole file at once, so that a crash leaves either the old or the new one. SaveAfterFrame waits
// for the end of the frame, so that changes made together are saved together.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Preferences {
// Reads the file. If it is damaged, it is renamed and logged, and the backup from before the last save is
// used. If both are damaged, all values that can still be read are kept. If a file can't be opened, for
// example because it belongs to another user, Open changes nothing and returns the file's name; otherwise it
// returns "".
std::string Open(const std::string& file);  // file "": in memory only
bool WereDamaged();                         // true if Open found a damaged file
void SaveAfterFrame();                      // saves in the background after the current frame
void OnFrameEnd();                          // called by the host
bool Save();           // returns false and logs an error if writing failed; the next save tries again
void SaveAsync();      // saves in the background; the host calls it every few seconds
void FinishWriting();  // waits for the background thread
bool CanSave();        // false if the last save failed

// These return the fallback if the value is missing or of another type.
int GetInt(std::string_view key, int fallback = 0);
float GetFloat(std::string_view key, float fallback = 0);
std::string GetText(std::string_view key, std::string_view fallback = "");
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string_view value);
bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();
std::vector<std::string> Keys();
}  // namespace Preferences
