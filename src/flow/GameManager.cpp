#include "flow/GameManager.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "flow/Managers.h"
#include "flow/campaign/StagesManager.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/match/LevelsManager.h"
#include "game/world/CameraController.h"
#include "game/world/TouchManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/analytics/CommonEvents.h"
#include "sound/AudioManager.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "utils/Scheduler.h"

REGISTER(GameManager)

static constexpr float HELD_BREATH_SPEED = 0.04f, RECOVERY_SPEED = 0.3f;

Event<> GameManager::OnGameStart, GameManager::OnGameStop, GameManager::OnGameLoaded,
    GameManager::OnAndroidBackButtonClicked;
Event<bool> GameManager::OnGamePause;

Ref<Managers> GameManager::CachedManagers() const {
    return Managers::Instance();
}
Ref<LevelsManager> GameManager::CachedLevelsManager() const {
    return CachedManagers()->CachedLevelsManager();
}

// A step without which there is nothing to play: when it fails, so does the game.
template <class F>
static void DoOrEnd(std::string_view what, const F& step) {
    if (Guarded(what, step)) return;
    Log::Error("The game can't go on without it and ends");
    Host::Quit(1);
}

void GameManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    CreateManagers(preloadedManagers);
}

void GameManager::CreateManagers(std::vector<Ref<SceneObject>>& blueprints) {
    for (const Ref<SceneObject>& blueprint : std::exchange(blueprints, {}))
        if (blueprint) loadedManagers.push_back(Scene::Instantiate(blueprint, &Object()));
}

void GameManager::OnStart() {
    serviceInitialization.OnServicesInitialized.Connect(this, [this] {
        DoOrEnd("the start", [this] {
            StartApplication();
            CachedManagers()->CachedStatisticsManager()->TrySendDeviceSpecs();
        });
    });
    StartRoutine([](GameManager* self) -> Routine {
        co_await EndOfFrame();
        self->serviceInitialization.Initialize();
    }(this));
}

void GameManager::StartApplication() {
    CreateManagers(managers);
    OnGameLoaded();
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    profile->SetTotalSessionCount(profile->TotalSessionCount() + 1);
    StartMenu();
    hasApplicationStarted = true;
    if (profile->OpenedChestsCount() > 0 && !profile->NewAdsAdded()) profile->SetNewAdsAdded(true);
    if (Ref<CustomAdvertisingManager> ads = CachedManagers()->CachedAdvertisingManager())
        ads->CreateInactivityTimerAds();
    StatisticsManager::SendFirebaseGdAnalytics("app_start");
    if (profile->TotalSessionCount() == 1) StatisticsManager::SendFirebaseGdAnalytics("app_first_start");
}

void GameManager::StartMenu() {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    Ref<TutorialManager> tutorials = TutorialManager::Instance();
    profile->ResetStatistics();
    if (!tutorials->IsAllTutorialsComplete() && !tutorials->IsTutorialEnabled())
        tutorials->TurnOffTutorials();
    // Whoever has played two matches knows how to fight, whatever was left out in the first.
    if (profile->MatchesCount() >= 2 && !tutorials->IsTutorialComplete(TutorialType::Fight))
        tutorials->CompleteTutorial(TutorialType::Fight);
    if (tutorials->IsTutorialComplete(TutorialType::Fight) && profile->MatchesCount() >= 2)
        ShowMenu();
    else
        GoOnWithCampaign();
}

void GameManager::GoOnWithCampaign() {
    Scheduler::Instance()->CallMethodWithDelay(
        this, [this] { DoOrEnd("the way to the next match", [this] { StartCampaignMatch(); }); }, 1, false);
}

void GameManager::ShowMenu() {
    if (!CanShowMenu()) return GoOnWithCampaign();
    AudioManager::SetVolumeForSound("theme_menu_screen", 1);
    AudioManager::StopAudioWithKey("theme_main", 0);
    AudioManager::StopAudioWithKey("theme_result_screen", 0);
    Ref<ScreenManager> screens = CachedManagers()->CachedScreenManager();
    auto greet = [] { TutorialManager::Instance()->CheckIfNeedToActivateTutorial(); };
    screens->ShowScreen(GUIScreenType::MenuKestrev, greet, false, true);
}

// The campaign goes on where the player stands; the very first match teaches.
void GameManager::StartCampaignMatch() {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    Ref<AbilitiesManager> abilities = CachedManagers()->CachedAbilitiesManager();
    const bool isFirst = profile->MatchesCount() <= 0;
    abilities->SetAvailableAbilitiesAmount(isFirst ? 1 : 3);
    // Whoever has learnt it keeps the coins, even when the count of matches got lost.
    if (isFirst && !TutorialManager::Instance()->IsTutorialComplete(TutorialType::Fight))
        TutorialManager::Instance()->ActivateTutorial(TutorialType::Fight);

    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    campaign->SetCurrentWorld();
    if (profile->LastPlayedLevel() > 0) {
        campaign->ResumeLastSavedGame();  // the duels of this stage that are won stay won
    } else {
        campaign->SetCurrentCharacterAccessType(CharacterAccessType::Free);
        campaign->ResetStageAvailableCharacters();
        campaign->Activate(false);
    }
    profile->StartStageTime = DateTime::Now();
    CommonEvents::SendLevelStart(campaign->StageNumber(), profile->MatchesCount() < 2 ? TutorialLevelId : "");
    StartGame();
}

void GameManager::StartGame() {
    isGameRunning = true;
    CachedManagers()->CachedStatisticsManager()->ResetStatistics();
    Ref<ScreenManager> screens = CachedManagers()->CachedScreenManager();
    if (!screens->HasScreen(GUIScreenType::Game)) throw std::runtime_error("there is no screen for a match");
    Ref<GameManager> self = this;
    auto createLevel = [self] {
        DoOrEnd("the match", [self] {
            Ref<LevelsManager> levels = self->CachedLevelsManager();
            levels->CreateLevel(self->CurrentGameType, self->cameraController);
            if (!levels->CurrentLevel()->CharacterFirst())
                throw std::runtime_error("there is nobody to fight");
            if (!levels->ObjectsSpawner()->HasWeapons()) throw std::runtime_error("there are no weapons");
        });
        OnGameStart();
    };
    screens->HideCurrentScreen(
        true, [screens, createLevel] { screens->ShowScreen(GUIScreenType::Game, createLevel, false, false); },
        true);
}

void GameManager::StopGame() {
    isGameRunning = false;
    CachedLevelsManager()->RemoveLevel();
    CachedManagers()->CachedStatisticsManager()->SetLastPlayedStage(
        CachedManagers()->CachedStagesManager()->StageNumber());
    AudioManager::StopAudioWithKey("crowd_loop", 0);
    OnGameStop();
}

void GameManager::RestartGame(bool needResetLevelProgress) {
    StopGame();
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    campaign->Activate(false);
    if (needResetLevelProgress) campaign->ResetLevelProgress();
    CachedManagers()->CachedScreenManager()->HideCurrentAndShow(GUIScreenType::Versus, {}, true);
}

bool GameManager::IsDuelFromBackstage() const {
    constexpr GameType KINDS =
        GameType::VSComputer | GameType::VSHuman | GameType::ComputerVsComputer | GameType::FatalityTest;
    return Has(CurrentGameType, KINDS) && !CachedManagers()->CachedStagesManager()->IsActive;
}

void GameManager::LeaveMatch() {
    Ref<GameManager> self = this;
    auto leave = [self, isFromBackstage = IsDuelFromBackstage()] {
        self->StopGame();
        self->SetIsGamePaused(false);
        if (!isFromBackstage) return self->ShowMenu();
        AudioManager::StopAudioWithKey("theme_main", 0);
        self->CachedManagers()->CachedScreenManager()->ShowScreen(GUIScreenType::KestrevDebugMenuScreen, {},
                                                                  false, true);
    };
    CachedManagers()->CachedScreenManager()->HideCurrentScreen(true, leave, true);
}

void GameManager::SetIsGamePaused(bool isPaused) {
    if (isPaused == isGamePaused) return;
    isGamePaused = isPaused;
    heldBreath = recovery = 0;
    Clock::SetTimeScale(isPaused ? 0.f : 1.f);
    AudioManager::SetIsMatchPaused(isPaused);
    OnGamePause(isPaused);
}

void GameManager::HoldBreath(float seconds, float secondsToRecover) {
    if (isGamePaused || seconds <= heldBreath) return;
    heldBreath = seconds;
    recovery = recoveryDuration = std::max(recovery, secondsToRecover);
    Clock::SetTimeScale(HELD_BREATH_SPEED);
}

void GameManager::Breathe() {
    if (heldBreath <= 0 && recovery <= 0) return;
    const float passed = Clock::UnscaledDeltaTime();
    // The camera doesn't wait: it shakes, and closes in on what has happened.
    if (cameraController) cameraController->UpdateCameraController(passed * (1 - Clock::TimeScale()));
    float& left = heldBreath > 0 ? heldBreath : recovery;
    left = std::max(left - passed, 0.f);
    if (heldBreath > 0) return;
    Clock::SetTimeScale(recovery > 0 ? Lerp(1, RECOVERY_SPEED, recovery / recoveryDuration) : 1);
}

void GameManager::OnFrame() {
    if (!isGamePaused) {
        Breathe();
        if (Ref<TouchManager> touches = TouchManager::Instance()) touches->UpdateTouches();
    }
    if (hasApplicationStarted && Input::IsKeyDown("Escape")) AndroidBackButtonPressed();
}

// One press does one thing: a popup that closes itself doesn't take the screen below along.
void GameManager::AndroidBackButtonPressed() {
    const bool wasPopupOpen = bool(CachedManagers()->CachedPopupManager()->ActivePopup());
    OnAndroidBackButtonClicked();
    if (!wasPopupOpen) CachedManagers()->CachedScreenManager()->BackButtonPressedActions();
}

void GameManager::OnStep() {
    if (isGamePaused) return;
    CachedLevelsManager()->UpdateLevel(Clock::STEP);
    if (cameraController) cameraController->UpdateCameraController(Clock::STEP);
}

void GameManager::OnAfterFrame() {
    if (!isGamePaused) CachedLevelsManager()->UpdateLevelLocation(Clock::DeltaTime());
}

void GameManager::OnAppPause(bool isPaused) {
    if (!isPaused) return;
    SavePlayer();
    Ref<PopupManager> popups = CachedManagers()->CachedPopupManager();
    Ref<CustomAdvertisingManager> ads = CachedManagers()->CachedAdvertisingManager();
    if (!IsGameRunning() || popups->ActivePopup() || (ads && ads->IsFullScreenAdShowing())) return;
    popups->HidePopup(PopupType::Timer);
    if (CurrentGameType != GameType::Multiplayer) {
        SetIsGamePaused(true);
        CachedManagers()->CachedScreenManager()->HideCurrentScreen(false, {}, false);
    }
    popups->ShowPopup(PopupType::Pause, true);
}

void GameManager::OnAppFocus(bool isFocused) {
    if (!isFocused || !hasApplicationStarted) return;
    if (Ref<CustomAdvertisingManager> ads = CachedManagers()->CachedAdvertisingManager())
        ads->ShowInterstitial("AppFocus", {});
}

void GameManager::OnAppQuit() {
    SavePlayer();
}

void GameManager::SavePlayer() {
    if (hasApplicationStarted)
        StatisticsManager::SetUserProperty(
            "total_minutes_in_game",
            ToText(CachedManagers()->CachedStatisticsManager()->TotalGameTime().TotalMinutes()));
    CustomPlayerPrefs::Save();
}

bool GameManager::CanShowMenu() const {
    return CachedManagers()->CachedScreenManager()->HasScreen(GUIScreenType::MenuKestrev);
}
