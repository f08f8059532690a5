#pragma once
// The developer's way into any match: the left half starts duels outside the campaign, the right half goes to
// any point of the campaign. Opened by the developer button "Backstage".

#include "game/match/GameType.h"
#include "ui/BaseKestrevScreen.h"

class OptionSelector;

class KestrevDebugMenuScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevDebugMenuScreen, BaseKestrevScreen, startCustomGameButton, startComputerGameButton,
           startTwoComputersGameButton, startFatalityTestButton, startStageButton, startStageAutoTestButton,
           backButton, firstTeamCharacterSelector, secondTeamCharacterSelector, firstTeamCountSelector,
           secondTeamCountSelector, placeSelector, worldSelector, stageSelector, levelSelector)
    static void Open();  // whatever is going on ends

    void AndroidBackButtonPressed() override;
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnStartButtonClicked() { StartDuel(GameType::VSHuman); }
    void OnStartComputerButtonClicked() { StartDuel(GameType::VSComputer); }
    void OnStartTwoComputersButtonClicked() { StartDuel(GameType::ComputerVsComputer); }
    void OnStartFatalityTestClicked() { StartDuel(GameType::FatalityTest); }
    void OnStartStageButtonClicked();
    void OnStartStageAutoTestButtonClicked();

    void StartDuel(GameType type);
    void GoToChosenLevel();
    void OfferStages();
    void OfferLevels();
    void ShowFaces();

    Ref<Button> startCustomGameButton, startComputerGameButton, startTwoComputersGameButton,
        startFatalityTestButton, startStageButton, startStageAutoTestButton, backButton;
    Ref<OptionSelector> firstTeamCharacterSelector, secondTeamCharacterSelector, firstTeamCountSelector,
        secondTeamCountSelector, placeSelector, worldSelector, stageSelector, levelSelector;
};
