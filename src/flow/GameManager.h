#pragma once
// The application: makes the managers in two waves, boots the services, opens the menu or the first match,
// starts and stops matches, owns the pause, steps the running match, and stores the player's data when the
// device takes over.

#include "flow/ServiceInitialization.h"
#include "game/match/GameType.h"
#include "utils/SingletonSceneBehaviour.h"

class CameraController;
class LevelsManager;
class Managers;

class GameManager : public SingletonSceneBehaviour<GameManager> {
public:
    static constexpr const char* TutorialLevelId = "tutorial";
    FIELDS(GameManager, SingletonSceneBehaviour<GameManager>, cameraController, preloadedManagers, managers)

    static Event<> OnGameStart, OnGameStop, OnGameLoaded, OnAndroidBackButtonClicked;
    static Event<bool> OnGamePause;

    Ref<::CameraController> CameraController() const { return cameraController; }
    bool IsGamePaused() const { return isGamePaused; }
    void SetIsGamePaused(bool isPaused);  // stops and starts game time
    // Something has struck: game time all but stops for a moment, and comes back to its speed in so many
    // more.
    void HoldBreath(float seconds, float secondsToRecover = 0);
    bool IsGameRunning() const { return isGameRunning && !isGamePaused; }
    Ref<Managers> CachedManagers() const;
    Ref<LevelsManager> CachedLevelsManager() const;

    void StartMenu();
    void StartGame();  // a match of the current kind
    void StopGame();   // shows no screen: who calls it opens what follows
    void RestartGame(bool needResetLevelProgress);
    void LeaveMatch();  // to the menu, or to where the duel was started
    bool IsDuelFromBackstage() const;
    bool CanShowMenu() const;
    void AndroidBackButtonPressed();

    GameType CurrentGameType = GameType::None;

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnStep() override;
    void OnAfterFrame() override;
    void OnAppPause(bool isPaused) override;
    void OnAppFocus(bool isFocused) override;
    void OnAppQuit() override;

private:
    void Breathe();
    void CreateManagers(std::vector<Ref<SceneObject>>& blueprints);
    void StartApplication();
    void ShowMenu();  // without one, the campaign's next match
    void GoOnWithCampaign();
    void StartCampaignMatch();
    void SavePlayer();

    Ref<::CameraController> cameraController;
    std::vector<Ref<SceneObject>> preloadedManagers, managers, loadedManagers;
    bool isGamePaused = true;                  // game time runs all the same until somebody changes this
    float heldBreath = 0;                      // real seconds left
    float recovery = 0, recoveryDuration = 0;  // after it
    bool isGameRunning = false, hasApplicationStarted = false;
    ServiceInitialization serviceInitialization;
};
