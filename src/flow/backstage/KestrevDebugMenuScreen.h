#pragma once
// The debug menu, which can start any match: modes outside the campaign on the left, any duel of the campaign
// on the right. The developer button "Backstage" opens it.

#include "game/match/GameType.h"
#include "ui/BaseKestrevScreen.h"

class OptionSelector;

class KestrevDebugMenuScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevDebugMenuScreen, BaseKestrevScreen, firstTeamCharacterSelector, secondTeamCharacterSelector,
           firstTeamCountSelector, secondTeamCountSelector, placeSelector, weaponSelector, worldSelector,
           stageSelector, levelSelector)
    CALLS(KestrevDebugMenuScreen, StartGame, StartComputerGame, StartTwoComputersGame, StartFatalityTest,
          StartAppleShoot, StartBirdsHunt, StartZombies, StartStage, StartStageAutoTest,
          AndroidBackButtonPressed)
    static void Open();           // ends the current match
    static void OpenWhenReady();  // waits until no other screen is about to open

    void AndroidBackButtonPressed() override;
    void OnWake() override;
    void OnEnable() override;

private:
    void StartGame() { StartDuel(GameType::VSHuman); }
    void StartComputerGame() { StartDuel(GameType::VSComputer); }
    void StartTwoComputersGame() { StartDuel(GameType::ComputerVsComputer); }
    void StartFatalityTest() { StartDuel(GameType::FatalityTest); }
    void StartAppleShoot() { StartDuel(GameType::AppleShoot); }
    void StartBirdsHunt() { StartDuel(GameType::BirdsHunt); }
    void StartZombies() { StartDuel(GameType::Zombies); }
    void StartStage();
    void StartStageAutoTest();

    void StartDuel(GameType type);
    void GoToChosenLevel();
    void OfferStages();
    void OfferLevels();
    void ShowFaces();

    Ref<OptionSelector> firstTeamCharacterSelector, secondTeamCharacterSelector, firstTeamCountSelector,
        secondTeamCountSelector, placeSelector, weaponSelector, worldSelector, stageSelector, levelSelector;
};
