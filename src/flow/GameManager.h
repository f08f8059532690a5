#pragma once
// The application: makes the managers in two waves, boots the services, opens the menu or the first match,
// starts and stops matches, owns the pause, steps the running match, and stores the player's data when the
// device takes over.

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
    void ShowMenu();                // without one, the campaign's next match
    void StartGame();               // a match of the current kind
    void StartShow(GameType show);  // beside the campaign, with whom LevelsManager has selected
    void StopGame();                // shows no screen: who calls it opens what follows
    void RestartGame(bool needResetLevelProgress);
    void LeaveMatch();  // to the menu, or to where the duel was started
    bool IsDuelFromBackstage() const;
    bool CanShowMenu() const;
    void AndroidBackButtonPressed();

    GameType CurrentGameType{};
    GameType LastShow{};          // until the menu, which leads to it again, has seen it
    bool IsShowFromMenu = false;  // a match outside the campaign leads back there, not backstage
    int WinnerOfTwo = 0;          // player 1 or 2, of their last duel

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
    void OfferRevenge(bool isLeftWinner);
    void CreateManagers(std::vector<Ref<SceneObject>>& blueprints);
    void StartApplication();
    void GoOnWithCampaign();
    void StartCampaignMatch();
    void SavePlayer();

    Ref<::CameraController> cameraController;
    std::vector<Ref<SceneObject>> preloadedManagers, managers;
    bool isGameRunning = false, hasApplicationStarted = false;
    ServiceInitialization serviceInitialization;
};
