#pragma once
// The device's own notices (toasts) and popups, for code that has no popup of its own.

#include <functional>
#include <string>
#include <vector>

enum class ButtonIndex { Positive = 0, Negative = 1, Neutral = 2 };

struct ZQAndroidButtonOnPopup {
    std::string label;
    std::function<void()> clickCallback;
    ButtonIndex index = ButtonIndex::Positive;  // if two buttons have the same index, the later one counts
};

namespace ZQActivity {
void ShowToast(const std::string& text);
// Returns the panel's number, for Overlay::Close.
int ShowPopup(const std::string& title, const std::string& message, bool isCancelable,
              const std::vector<ZQAndroidButtonOnPopup>& buttons = {});

// Fixed results: there is no install referrer, and no store that asks for updates.
inline bool IsNeedUpdate() {
    return false;
}
inline bool IsReferrerInfoValid() {
    return false;
}
inline std::string ReferrerString() {
    return "";
}
}  // namespace ZQActivity

// A popup without buttons, which stays open until it is hidden.
namespace ZQSystemPopupManager {
void Initialize();  // call it first, or the other functions throw
void ShowPopupWithoutButtons(const std::string& title, const std::string& message);
void HidePopupWithoutButtons();
}  // namespace ZQSystemPopupManager
