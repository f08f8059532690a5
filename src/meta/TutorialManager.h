#pragma once
// The scripted tutorials of a new player: each step shows a page over the game and waits until the player has
// done what it asks for.

#include "utils/SingletonSceneBehaviour.h"

ENUM(TutorialType, Fight = 0, UpgradeSkill = 1, DailyGift = 2, CharacterBuy = 3)
ENUM(TutorialStepType, Shoot = 0, AbilityFirstClick, RerollClick, ChooseRerollSkill, RerollApplyClick,
     AbilitySecondClick, MainMenuSkillsClick, SkillsUpgradeClick, MainMenuGiftButtonClick,
     GiftScreenFirstButtonClick, GiftScreenSecondButtonClick, MainMenuBattleButtonClick,
     BuyCharacterButtonClick)

// The stored progress of a tutorial.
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
    bool CanShowAbilities() const;                   // false until the first throw
    bool CanReroll() const;                          // false until the tutorial explains it
    bool IsRerollFree() const;                       // true for the tutorial's reroll, which needs no ad
    bool IsMatchPausedByTutorial() const;            // the match is paused behind a tutorial page
    bool CanShowMainMenuButtonOnPausePopup() const;  // false during the first tutorial
    bool NeedShowMainMenuDailyGiftButton() const;
    bool IsRerollAbilitiesScreenScrollEnable() const;
    bool ShouldStartUpgradeSkillTutorial() const;
    bool ShouldStartDailyGiftTutorial() const;
    bool ShouldStartCharacterBuyTutorial() const;

    void ActivateTutorial(TutorialType type);
    void CheckIfNeedToActivateTutorial();  // starts the next menu tutorial, if it is due
    void CompleteTutorial(TutorialType type);
    void TurnOffTutorials();

    // Call it when the player has done what a step asks for. Ends that step if it is the current one, even if
    // its page wasn't shown.
    void CompleteStep(TutorialStepType step);
    // Shows the page of the current step, if the control that it points at can be used now.
    void ExecuteStep();
    // Called when the menu is shown. A menu tutorial that the player has left counts as complete, and the
    // next one starts.
    void OnMenuShown();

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
    Routine ShowPageWhenReady();
    Routine RepeatAimPage();
    void HidePage();
    void SkipStepAfterThrow();
    void HandleDuelEnd();
    void CompleteMenuTutorial();
    bool IsAmongFirstThrows(const class Level& match) const;  // false once all tutorials are complete
    void Level_OnPlayerShoot();
    void Level_OnEnemyTurnStart();
    void CustomGUI_OnDebugGUI();

    Dictionary<TutorialType, std::vector<TutorialStepType>> tutorialSettings;
    bool isTutorialEnabled = true;  // default, if the player's data have no value
    mutable std::optional<TutorialData> tutorialData;
    std::optional<TutorialType> activeTutorial;
    std::size_t tutorialStepIndex = 0;
    bool isStepShown = false, isNextTutorialDue = false;
    int tutorialDuels = 0;
    RoutineHandle nextPage;
    bool needClearPrefsBeforeExit = false;
};
