#pragma once
// The player's data: texts and numbers by key, in one file that is replaced whole, so that a kill at any
// moment leaves the old or the new one. Reading and writing work in memory; Save writes the file, and the end
// of a frame in which somebody has asked for it begins to: what happens together reaches the disk as a whole.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Preferences {
// A damaged file is kept beside the new one and named in the log; the copy from before it is taken then. When
// both are damaged, every value that can still be read counts. A file that can't be opened, such as another
// user's, isn't damaged: its name is the answer, and nothing of it is touched.
std::string Open(const std::string& file);  // "": in memory only
bool WereDamaged();                         // when they were opened
void SaveWithFrame();                       // once the running frame has ended
void FrameHasEnded();                       // the host tells it
bool Save();           // false, logged, when it could not be written; nothing is lost then
void SaveSoon();       // the same in the background; the host does it every few seconds
void FinishWriting();  // waits for that
bool CanSave();        // whether the last writing worked

// A value of another kind reads as the fallback.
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
