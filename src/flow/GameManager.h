#pragma once
// Runs the application: creates the managers, some before the services start and the others after that; opens
// the menu or the first match; starts, pauses, updates and ends matches; saves the player's data when the
// game is minimised or quits.

#include "flow/ServiceInitialization.h"
#include "game/GameTime.h"
#include "utils/SingletonSceneBehaviour.h"

class CameraController;
enum class CharacterNameType : int;
enum class GameType : int;

class GameManager : public SingletonSceneBehaviour<GameManager> {
public:
    static constexpr const char* TutorialLevelId = "tutorial";
    FIELDS(GameManager, SingletonSceneBehaviour<GameManager>, cameraController, preloadedManagers, managers)

    static Event<> OnGameStart, OnGameStop, OnGameLoaded, OnMatchLeft;
    static Event<>& OnAndroidBackButtonClicked;
    static inline Event<bool>& OnGamePause = GameTime::OnPause;

    Ref<::CameraController> CameraController() const { return cameraController; }
    bool IsGamePaused() const { return GameTime::IsPaused(); }
    void SetIsGamePaused(bool isPaused) { GameTime::SetIsPaused(isPaused); }
    bool IsGameRunning() const { return isGameRunning && !IsGamePaused(); }

    void StartMenu();
    void ShowMenu();                // if there is no menu, starts the campaign's next match
    void StartGame();               // starts a match of CurrentGameType
    void StartMode(GameType mode);  // starts a mode outside the campaign, with the fighters in LevelsManager
    void StopGame();                // shows no screen: the caller opens the next one
    void RestartGame(bool needResetLevelProgress);
    void LeaveMatch();  // returns to the menu, or to the debug menu if the match was started there
    bool IsDuelFromBackstage() const;
    bool CanShowMenu() const;
    void AndroidBackButtonPressed();

    GameType CurrentGameType{};
    GameType LastStartedMode{};    // mode that StartMode started last; reset by the menu's mode button
    bool IsMatchFromMenu = false;  // false: matches outside the campaign return to the debug menu
    int TwoPlayerWinner = 0;       // player 1 or 2, in the last match for two players

    void OnWake() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;
    void OnStep() override;
    void OnAfterFrame() override;
    void OnAppPause(bool isPaused) override;
    void OnAppFocus(bool isFocused) override;
    void OnAppQuit() override;
    void OnDestroy() override;

private:
    void OfferRematch(bool isLeftWinner);
    void CreateManagers(std::vector<Ref<SceneObject>>& blueprints);
    void StartApplication();
    void ContinueCampaign();
    void StartCampaignMatch();
    void SavePlayer();

    Ref<::CameraController> cameraController;
    std::vector<Ref<SceneObject>> preloadedManagers, managers;
    bool isGameRunning = false, hasApplicationStarted = false;
    ServiceInitialization serviceInitialization;
};
