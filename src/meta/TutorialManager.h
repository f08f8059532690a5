#pragma once
// The scripted lessons of a new player: each step shows a page over the game and waits until the player has
// done what it asks for.

#include "game/match/GameType.h"
#include "utils/SingletonSceneBehaviour.h"

ENUM(TutorialType, Fight = 0, UpgradeSkill = 1, DailyGift = 2, CharacterBuy = 3)
ENUM(TutorialStepType, Shoot = 0, AbilityFirstClick, RerollClick, ChooseRerollSkill, RerollApplyClick,
     AbilitySecondClick, MainMenuSkillsClick, SkillsUpgradeClick, MainMenuGiftButtonClick,
     GiftScreenFirstButtonClick, GiftScreenSecondButtonClick, MainMenuBattleButtonClick,
     BuyCharacterButtonClick)

// What the player's data keep.
struct Tutorial {
    TutorialType type = TutorialType::Fight;
    bool isComplete = false;
    RECORD(Tutorial, type, isComplete)
};
struct TutorialData {
    bool isAllTutorialsComplete = false;
    std::vector<Tutorial> tutorials;
    RECORD(TutorialData, isAllTutorialsComplete, tutorials)
};

class TutorialManager : public SingletonSceneBehaviour<TutorialManager> {
public:
    FIELDS(TutorialManager, SingletonSceneBehaviour<TutorialManager>, tutorialSettings)

    bool IsTutorialComplete(TutorialType type) const;
    bool IsAllTutorialsComplete() const { return Data().isAllTutorialsComplete; }
    bool IsTutorialEnabled() const;
    std::optional<TutorialType> ActiveTutorial() const { return activeTutorial; }
    int StepIndex() const { return int(tutorialStepIndex); }
    bool IsTutorialActive() const { return activeTutorial.has_value(); }
    bool CanShowAbilities() const;                   // not before the first shot
    bool CanShowMainMenuButtonOnPausePopup() const;  // not in the very first match

    void ActivateTutorial(TutorialType type);
    void CheckIfNeedToActivateTutorial() {}  // the lessons of the menu come with it
    void CompleteTutorial(TutorialType type);
    void TurnOffTutorials();

    void OnEnable() override;
    void OnDisable() override;

private:
    const TutorialData& Data() const;
    void Save();
    std::optional<TutorialStepType> ActiveStep() const;
    void ExecuteStep();
    void CompleteStep();
    void Level_OnPlayerShoot();
    void Level_OnStageLevelEnd(bool isWon);

    Dictionary<TutorialType, std::vector<TutorialStepType>> tutorialSettings;
    mutable std::optional<TutorialData> tutorialData;
    std::optional<TutorialType> activeTutorial;
    std::size_t tutorialStepIndex = 0;
    bool isStepShown = false;
};
