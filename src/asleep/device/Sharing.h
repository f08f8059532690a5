#pragma once
// Lets the player pass on a text with a link: both go to the clipboard, and a notice says so.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace ZQSharingManager {
inline Event<int> OnShareComplete, OnShareDismiss;  // with 0; dismissed also when there is no clipboard
inline Event<bool> OnSeriveOpened;                  // a page; whether it opened

void ShareAll(const std::string& text, const std::string& link);
// The clipboard doesn't take the picture, a PNG file: it lies in the player's folder, and the notice says so.
void ShareAll(const std::string& text, const std::string& link, const std::vector<std::uint8_t>& image);
inline bool AvaliableService(std::string_view scheme) {
    return scheme.find("instagram") != scheme.npos;
}
bool OpenService(const std::string& scheme);      // always false, also when it opens one
void OpenInstagramLink(const std::string& link);  // only there, whatever the link says
}  // namespace ZQSharingManager
