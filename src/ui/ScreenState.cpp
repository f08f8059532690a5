/*
 * Appends the names of what is on show to a JSON state, and skips a manager that doesn't exist.
 */
#include "ui/ScreenState.h"

#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

// Adds a key only with its first entry: without open popups, "popups" isn't created at all.
void DumpScreens(Json& state) {
    if (Ref<ScreenManager> screens = ScreenManager::InstanceIfExist())
        for (GUIScreenType type : screens->ShownScreens()) state["screens"].push_back(ToText(type));
    if (Ref<PopupManager> popups = PopupManager::InstanceIfExist())
        for (const Ref<BaseKestrevPopup>& popup : popups->ActivePopups())
            if (popup) state["popups"].push_back(ToText(popup->TypePopup()));
}
