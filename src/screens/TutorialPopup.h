#pragma once
// One step of a tutorial: the stage goes dark but for what is to be used, a hand shows how, and Jolliven
// says it. The match waits until the player has agreed.

#include "ui/BaseKestrevPopup.h"

enum class TutorialType : int;

class TutorialPopup : public BaseKestrevPopup {
public:
    FIELDS(TutorialPopup, BaseKestrevPopup, aimExample, okButton, tutorialsParentObjects,
           fightTutorialObjects, skillUpgradeTutorialObjects, dailyGiftTutorialObjects,
           buyCharacterTutorialObjects)
    CALLS(TutorialPopup, Agree)
    static Event<> OnOkButtonClicked;

    void Show(Action onFinished, bool immediately, float delay) override;  // the step that is due
    void Init(TutorialType type, int step);

    void OnFrame() override;

private:
    using Pages = std::vector<Ref<SceneObject>>;
    void Agree();
    void ShowAtFighter();

    Ref<Button> okButton;
    Pages tutorialsParentObjects;  // one for each kind of tutorial
    Pages fightTutorialObjects, skillUpgradeTutorialObjects, dailyGiftTutorialObjects,
        buyCharacterTutorialObjects;
    Ref<Element> aimExample;  // the hole and the hand that pulls; it goes to where the fighter stands
    bool isFight = false;
};
