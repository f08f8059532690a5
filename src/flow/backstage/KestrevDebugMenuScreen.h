#pragma once
// The developer's way into any match: the left half starts duels outside the campaign, the right half goes to
// any point of the campaign. Opened by the developer button "Backstage".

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
    static void Open();      // whatever is going on ends
    static void OpenSoon();  // what is just about to begin would take its place: after that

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
