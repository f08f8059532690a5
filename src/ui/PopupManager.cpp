/*
 * Turns a popup type into an open popup and keeps track of the active one. ShowPopup reuses an
 * open popup or instantiates its blueprint, lists it and makes it active. Closing starts in the
 * popup itself: its OnPopupHide event comes back to GUIPopup_OnPopupHide, which takes it off the
 * list and picks the next active one.
 */
#include "ui/PopupManager.h"

#include "engine/host/Host.h"
#include "engine/ui/Layout.h"
#include "ui/BaseKestrevPopup.h"
#include "utils/CustomDebug.h"

REGISTER(PopupManager)

void PopupManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    canvasPopupsParentTransform = Layouts::Root()->Find("canvasPopupsParentTransform")->Get<Element>();
    for (const PopupSettings& one : popups) {
        if (popupsDictionary.Contains(one.type))
            throw std::logic_error(Format("PopupManager.json lists the popup {} twice", one.type));
        popupsDictionary.Set(one.type, one.blueprintLink);
    }
}

bool PopupManager::HasPopup(PopupType type) const {
    const AssetLink* link = popupsDictionary.Find(type);
    Ref<SceneObject> blueprint = link ? link->GetAsset() : nullptr;
    return blueprint && blueprint->Get<BaseKestrevPopup>();
}

Ref<BaseKestrevPopup> PopupManager::ShowPopup(PopupType typePopup, bool, const Ref<BaseKestrevPopup>& popup,
                                              bool) {
    // A popup passed in skips the creation below, so it is neither listed nor connected here.
    Ref<BaseKestrevPopup> shown = popup ? popup : IsPopupActive(typePopup);
    if (!shown) {
        const AssetLink* link = popupsDictionary.Find(typePopup);
        Ref<SceneObject> blueprint = link ? link->GetAsset() : nullptr;
        if (blueprint) {
            Ref<SceneObject> made = Scene::Instantiate(blueprint, &canvasPopupsParentTransform->Object());
            shown = made->Get<BaseKestrevPopup>();
            if (!shown) Scene::Destroy(made);
        }
        if (!shown) {
            CustomDebug::LogErrorFormat("there is no popup {}", typePopup);
            return {};
        }
        // Must be set before the popup is listed, because IsPopupActive and HidePopup find it by
        // this type.
        shown->typePopup = typePopup;
        shown->ResetRect();
        shown->OnPopupHide.Connect(this, &PopupManager::GUIPopup_OnPopupHide);
        activePopups.push_back(shown);
        Host::Report("PopupOpened", {{"popup", ToText(typePopup)}});
    }
    // A popup that is shown again becomes active but keeps its place in the list. With A and B
    // open, showing A leaves the list as A, B; when A then hides, B is active.
    activePopup = shown;
    shown->Show();
    return shown;
}

void PopupManager::HidePopup(PopupType typePopup, bool immediately) {
    Ref<BaseKestrevPopup> popup =
        activePopup && activePopup->TypePopup() == typePopup ? activePopup : IsPopupActive(typePopup);
    if (popup) popup->Hide({}, immediately);
}

void PopupManager::HideActivePopup(Action onFinished, bool immediately) {
    // The local Ref still points to this popup when its hide event changes activePopup.
    if (Ref<BaseKestrevPopup> popup = activePopup) popup->Hide(std::move(onFinished), immediately);
}

Ref<BaseKestrevPopup> PopupManager::IsPopupActive(PopupType type) const {
    for (const Ref<BaseKestrevPopup>& popup : activePopups)
        if (popup && popup->TypePopup() == type) return popup;
    return {};
}

void PopupManager::SetActivePopup(const Ref<BaseKestrevPopup>& popup) {
    activePopup = popup;
    if (popup) Button::OnSound("proposal_appear");  // the AudioManager plays it
}

void PopupManager::GUIPopup_OnPopupHide(BaseKestrevPopup* popup) {
    // Hiding has only begun, so the popup still exists and its type can be read below. Empty
    // entries are dropped too.
    std::erase_if(activePopups, [&](const Ref<BaseKestrevPopup>& one) { return !one || one == popup; });
    Host::Report("PopupClosed", {{"popup", ToText(popup->TypePopup())}});
    // Closing a popup that isn't the active one changes nothing on top.
    if (activePopup != popup) return;
    if (activePopups.empty())
        activePopup = nullptr;
    else
        SetActivePopup(activePopups.back());
}
