/*
 * Shows one page of one tutorial and waits for the OK button. Init picks the page by tutorial type
 * and step, and OkButtonClicked closes the popup, lets the game run on and tells the listeners of
 * a static event.
 */
#include "ui/screens/TutorialPopup.h"

#include "engine/scene/Resources.h"
#include "game/flow/GameManager.h"

Event<> TutorialPopup::OnOkButtonClicked;

void TutorialPopup::Describe(Class<TutorialPopup>& c) {
    c.Extends<BaseKestrevPopup>();
    c.Field("okButton", &TutorialPopup::okButton);
    c.Field("tutorialsParentObjects", &TutorialPopup::tutorialsParentObjects);
    c.Field("fightTutorialObjects", &TutorialPopup::fightTutorialObjects);
    c.Field("skillUpgradeTutorialObjects", &TutorialPopup::skillUpgradeTutorialObjects);
    c.Field("dailyGiftTutorialObjects", &TutorialPopup::dailyGiftTutorialObjects);
    c.Field("buyCharacterTutorialObjects", &TutorialPopup::buyCharacterTutorialObjects);
}
REGISTER(TutorialPopup)

void TutorialPopup::OnEnable() {
    BaseKestrevPopup::OnEnable();
    okButton->OnClick.Subscribe(this, &TutorialPopup::OkButtonClicked);
}

void TutorialPopup::OnDisable() {
    BaseKestrevPopup::OnDisable();
    okButton->OnClick.Unsubscribe(this, &TutorialPopup::OkButtonClicked);
}

void TutorialPopup::Init(TutorialType type, int step) {
    // An index outside the list matches no page, so it hides them all.
    auto showOnly = [](const Pages& pages, int index) {
        for (int i = 0; i < int(pages.size()); ++i) pages[i]->SetActive(i == index);
    };
    // The order must match the numbers of TutorialType. Type 1 with step 2, for example, shows
    // tutorialsParentObjects[1] and, within it, skillUpgradeTutorialObjects[2].
    const Pages* steps[] = {&fightTutorialObjects, &skillUpgradeTutorialObjects, &dailyGiftTutorialObjects,
                            &buyCharacterTutorialObjects};
    showOnly(tutorialsParentObjects, int(type));
    if (int(type) >= 0 && int(type) < int(std::size(steps))) showOnly(*steps[int(type)], step);
}

void TutorialPopup::OkButtonClicked() {
    HapticSelect();
    HideImmediately();
    // The pause is lifted before the event, so a listener that pauses the game again has the last
    // word.
    gameManager->SetIsGamePaused(false);
    OnOkButtonClicked();
}
