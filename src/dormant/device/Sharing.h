#pragma once
// Shares a text and a link: copies both to the clipboard and shows a notice.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace ZQSharingManager {
// Raised by ShareAll, always with 0. OnShareDismiss: nothing could be copied to the clipboard.
inline Event<int> OnShareComplete, OnShareDismiss;
inline Event<bool> OnSeriveOpened;  // whether the page was opened

void ShareAll(const std::string& text, const std::string& link);
// The image, a PNG file, isn't copied to the clipboard. It is saved in the player's data folder, and the
// notice shows its path.
void ShareAll(const std::string& text, const std::string& link, const std::vector<std::uint8_t>& image);
inline bool AvaliableService(std::string_view scheme) {
    return scheme.find("instagram") != scheme.npos;
}
bool OpenService(const std::string& scheme);      // returns false even if it opens the page
void OpenInstagramLink(const std::string& link);  // opens only pages of instagram.com
}  // namespace ZQSharingManager
