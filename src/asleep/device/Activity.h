#pragma once
// Notices and questions of the device itself, for whoever doesn't show a panel of his own.

#include <functional>
#include <string>
#include <vector>

enum class ButtonIndex { Positive = 0, Negative = 1, Neutral = 2 };

struct ZQAndroidButtonOnPopup {
    std::string label;
    std::function<void()> clickCallback;
    ButtonIndex index = ButtonIndex::Positive;  // of two with the same place, the later one stands there
};

namespace ZQActivity {
void ShowToast(const std::string& text);
// Answers its number among the device's panels.
int ShowPopup(const std::string& title, const std::string& message, bool isCancelable,
              const std::vector<ZQAndroidButtonOnPopup>& buttons = {});

// Nobody installs the game through a link that says where it came from, and no store asks for updates.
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

// A message that stays until it is taken away.
namespace ZQSystemPopupManager {
void Initialize();  // before the others, or they raise an error
void ShowPopupWithoutButtons(const std::string& title, const std::string& message);
void HidePopupWithoutButtons();
}  // namespace ZQSystemPopupManager
