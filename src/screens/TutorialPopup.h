#pragma once
// One step of a tutorial: everything is dimmed except what the player should use, a hand shows how, and
// Jolliven explains it. The match is paused until the player agrees.

#include "ui/BaseKestrevPopup.h"

enum class TutorialType : int;

class TutorialPopup : public BaseKestrevPopup {
public:
    FIELDS(TutorialPopup, BaseKestrevPopup, aimExample, okButton, tutorialsParentObjects,
           fightTutorialObjects, skillUpgradeTutorialObjects, dailyGiftTutorialObjects,
           buyCharacterTutorialObjects)
    CALLS(TutorialPopup, Agree)
    static Event<> OnOkButtonClicked;

    void Show(Action onFinished, bool immediately, float delay) override;  // shows the current tutorial step
    void Init(TutorialType type, int step);

    void OnFrame() override;

private:
    using Pages = std::vector<Ref<SceneObject>>;
    void Agree();

    Ref<Button> okButton;
    Pages tutorialsParentObjects;  // one for each kind of tutorial
    Pages fightTutorialObjects, skillUpgradeTutorialObjects, dailyGiftTutorialObjects,
        buyCharacterTutorialObjects;
    Ref<SceneObject> aimExample;  // a spotlight on the active fighter, and the dragging hand
    bool isFight = false;
};
