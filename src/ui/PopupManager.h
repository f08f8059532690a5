#pragma once
// Opens and closes popups by type. The active popup is the last one shown that is still open.

#include "engine/ui/Element.h"
#include "ui/ScreenTypes.h"
#include "utils/AssetLink.h"
#include "utils/SingletonSceneBehaviour.h"

class BaseKestrevPopup;

struct PopupSettings {
    RECORD(PopupSettings, type, blueprintLink)
    PopupType type = PopupType::None;
    AssetLink blueprintLink;
};

class PopupManager : public SingletonSceneBehaviour<PopupManager> {
public:
    using Action = std::function<void()>;
    FIELDS(PopupManager, SingletonSceneBehaviour<PopupManager>, popups)

    static inline Event<> OnBackKey;

    // Opens a popup, or shows it again if one of this type is open. Returns null if there is no such popup.
    // `force` and `isOverlayedPopup` have no effect.
    Ref<BaseKestrevPopup> ShowPopup(PopupType typePopup, bool force = true,
                                    const Ref<BaseKestrevPopup>& popup = nullptr,
                                    bool isOverlayedPopup = false);
    bool HasPopup(PopupType type) const;
    void HidePopup(PopupType typePopup, bool immediately = false);
    void HideActivePopup(Action onFinished, bool immediately = false);
    void HideActivePopup(bool immediately = false) { HideActivePopup({}, immediately); }
    void HideActivePopupImmediately() { HideActivePopup(true); }

    Ref<BaseKestrevPopup> IsPopupActive(PopupType type) const;  // the open popup of that type, or null
    Ref<BaseKestrevPopup> ActivePopup() const { return activePopup; }
    void SetActivePopup(const Ref<BaseKestrevPopup>& popup);
    const std::vector<Ref<BaseKestrevPopup>>& ActivePopups() const { return activePopups; }
    void BackButtonPressedActions() {}  // does nothing: popups handle the back key themselves

    void OnWake() override;

private:
    void GUIPopup_OnPopupHide(BaseKestrevPopup* popup);

    std::vector<PopupSettings> popups;
    Ref<Element> canvasPopupsParentTransform;
    Dictionary<PopupType, AssetLink> popupsDictionary;
    Ref<BaseKestrevPopup> activePopup;
    std::vector<Ref<BaseKestrevPopup>> activePopups;  // in the order in which they were opened
};
