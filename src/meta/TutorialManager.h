#pragma once
// The scripted tutorials of a new player: each step shows a page over the game and waits until the player has
// done what it asks for.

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
    FIELDS(TutorialManager, SingletonSceneBehaviour<TutorialManager>, tutorialSettings, isTutorialEnabled)
    static Event<> OnUpgradeSkillTutorialStarted;

    bool IsTutorialComplete(TutorialType type) const;
    bool IsAllTutorialsComplete() const { return Data().isAllTutorialsComplete; }
    bool IsTutorialEnabled() const;
    void SetIsTutorialEnabled(bool isEnabled);
    bool IsTutorialActive() const { return activeTutorial.has_value(); }
    std::optional<TutorialType> ActiveTutorial() const { return activeTutorial; }
    int StepIndex() const { return int(tutorialStepIndex); }
    bool CanShowAbilities() const;                   // not before the first shot
    bool CanReroll() const;                          // not before the tutorial comes to it
    bool IsRerollOnTheHouse() const;                 // whoever is taught it watches no video for it
    bool IsMatchHeldByLesson() const;                // the match stands still behind the page
    bool CanShowMainMenuButtonOnPausePopup() const;  // not in the very first match
    bool NeedShowMainMenuDailyGiftButton() const;
    bool IsRerollAbilitiesScreenScrollEnable() const;
    bool ShouldStartUpgradeSkillTutorial() const;
    bool ShouldStartDailyGiftTutorial() const;
    bool ShouldStartCharacterBuyTutorial() const;

    void ActivateTutorial(TutorialType type);
    void CheckIfNeedToActivateTutorial();  // the next one of the menu
    void CompleteTutorial(TutorialType type);
    void TurnOffTutorials();

    // What the player has done. It ends the step that asks for it, shown or not.
    void Done(TutorialStepType step);
    // The next page has something to point at: it shows now.
    void ExecuteStep();
    // Whoever is back in the menu has gone his own way: a tutorial begun there is over, the next one begins.
    void MenuShown();

    static void SendTutorialAnalytics(const std::string& event,
                                      const Dictionary<std::string, std::string>& parameters = {});

    void OnEnable() override;
    void OnDestroy() override;

private:
    const TutorialData& Data() const;
    void Save();
    std::optional<TutorialStepType> ActiveStep() const;
    bool IsInMatch() const { return activeTutorial == TutorialType::Fight; }
    void ExecuteStepAfter(float seconds);
    Routine TeachWhoStands();
    Routine ShowPullAgain();
    void HidePage();
    void ShotInstead();
    void DuelIsOver();
    void LeaveMenuLesson();
    bool IsFirstShots(const class Level& match) const;  // of somebody who still learns
    void Level_OnPlayerShoot();
    void Level_OnEnemyTurnStart();
    void CustomGUI_OnDebugGUI();

    Dictionary<TutorialType, std::vector<TutorialStepType>> tutorialSettings;
    bool isTutorialEnabled = true;  // until the player's data say otherwise
    mutable std::optional<TutorialData> tutorialData;
    std::optional<TutorialType> activeTutorial;
    std::size_t tutorialStepIndex = 0;
    bool isStepShown = false, isNextDue = false;
    int duelsOfLesson = 0;
    RoutineHandle nextPage;
    bool needClearPrefsBeforeExit = false;
};
