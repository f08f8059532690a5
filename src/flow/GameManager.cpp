#include "flow/GameManager.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/input/Input.h"
#include "flow/Director.h"
#include "flow/MatchStatistics.h"
#include "flow/campaign/StagesManager.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/CameraController.h"
#include "game/world/LocationsManager.h"
#include "game/world/TouchManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/GiftsManager.h"
#include "meta/ProposalManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "meta/VersionUpgradeService.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/analytics/CommonEvents.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/IResultScreen.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

REGISTER(GameManager)

Event<> GameManager::OnGameStart, GameManager::OnGameStop, GameManager::OnGameLoaded,
    GameManager::OnMatchLeft;
Event<>& GameManager::OnAndroidBackButtonClicked = PopupManager::OnBackKey;

// Runs a step that the game can't do without: if it throws, the game quits.
template <class F>
static void RunOrQuit(std::string_view what, const F& step) {
    if (TryRun(what, step)) return;
    Log::Error("The game can't go on without this step and quits");
    Host::Quit(1);
}

void GameManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    GameTime::Reset();
    CreateManagers(preloadedManagers);
}

void GameManager::OnDestroy() {
    SingletonSceneBehaviour::OnDestroy();
    GameTime::Reset();
}

void GameManager::OnEnable() {
    // Handlers run in the order in which they subscribe. Apart from SideShows, all managers that handle these
    // events are created later, so MatchStatistics runs before them.
    Subscribe(Level::OnStageLevelStart, &MatchStatistics::Begin);
    Subscribe(Level::OnDecided, &MatchStatistics::End);
    // After a duel outside the campaign, shows the winner for a moment, then leaves the match or offers a
    // rematch.
    Subscribe(Level::OnStageLevelEnd, [this](bool isLeftWinner) {
        isGameRunning = false;  // the match can't be paused any more
        if (StagesManager::Instance()->IsActive || IsForPoints(CurrentGameType)) return;
        const bool isRematchOffered = CurrentGameType == GameType::VSHuman && IsMatchFromMenu;
        StartRoutine([=, this, match = LevelsManager::Instance()->CurrentLevel()]() -> Routine {
            constexpr float MENU_DELAY = 2, REMATCH_DELAY = 0.6f;  // seconds
            // The rematch screen shows the winner, too, so a shorter pause is enough.
            co_await Seconds(isRematchOffered ? REMATCH_DELAY : MENU_DELAY);
            if (!match) co_return;
            if (isRematchOffered)
                OfferRematch(isLeftWinner);
            else
                LeaveMatch();
        });
    });
}

// Skips managers that exist already, because another one has called their Instance().
void GameManager::CreateManagers(std::vector<Ref<SceneObject>>& blueprints) {
    for (const Ref<SceneObject>& blueprint : std::exchange(blueprints, {}))
        if (blueprint && !Scene::FindLive(blueprint->Name())) Scene::Instantiate(blueprint, &Object());
}

void GameManager::OnStart() {
    serviceInitialization.OnServicesInitialized.Connect(this, [this] {
        RunOrQuit("starting the application", [this] {
            StartApplication();
            StatisticsManager::InstanceIfExist()->TrySendDeviceSpecs();
        });
    });
    StartRoutine([this]() -> Routine {
        co_await EndOfFrame();
        serviceInitialization.Initialize();
    });
}

void GameManager::StartApplication() {
    CreateManagers(managers);
    VersionUpgradeService().Upgrade();
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    profile->BeginSession();
    OnGameLoaded();
    profile->SetTotalSessionCount(profile->TotalSessionCount() + 1);
    LocationsManager::Instance()->Init(profile->MatchesCount(), profile->TotalSessionCount() == 1);
    StartMenu();
    hasApplicationStarted = true;
    if (profile->OpenedChestsCount() > 0 && !profile->NewAdsAdded()) profile->SetNewAdsAdded(true);
    if (Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist())
        ads->CreateInactivityTimerAds();
    StatisticsManager::SendFirebaseGdAnalytics("app_start");
    if (profile->TotalSessionCount() == 1) StatisticsManager::SendFirebaseGdAnalytics("app_first_start");
}

void GameManager::StartMenu() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    Ref<TutorialManager> tutorials = TutorialManager::Instance();
    profile->ResetStatistics();
    if (!tutorials->IsAllTutorialsComplete() && !tutorials->IsTutorialEnabled())
        tutorials->TurnOffTutorials();
    // After two matches the first tutorial counts as complete, even if steps were left out.
    if (profile->MatchesCount() >= 2 && !tutorials->IsTutorialComplete(TutorialType::Fight))
        tutorials->CompleteTutorial(TutorialType::Fight);
    // When the game starts, a new player begins with a match instead of the menu. Later calls open the menu.
    if (hasApplicationStarted || profile->MatchesCount() >= 2)
        ShowMenu();
    else
        ContinueCampaign();
}

void GameManager::ContinueCampaign() {
    StartRoutine([this]() -> Routine {
        if (!hasApplicationStarted) {
            // Shut the curtain of the screen transition while the loading screen still hides it. The loading
            // screen stays for 1 s, so wait that long.
            ScreenManager::Instance()->CachedTransitionPlane()->ChangeTransitionScale(
                true, {}, TransitionPlane::SCALE_ANIMATION_DURATION, false);
            co_await Seconds(1);
        }
        RunOrQuit("starting the next match", [this] { StartCampaignMatch(); });
    });
}

// Shows what is due when the menu opens, one after the other: What's New, rewards or a request for a rating,
// a tutorial, the daily gift.
static Routine GreetPlayer() {
    Ref<PopupManager> popups = PopupManager::Instance();
    Ref<ProposalManager> offers = ProposalManager::Instance();
    while (offers->IsWhatsNewDue() || popups->IsPopupActive(PopupType::WhatsNew)) co_await NextFrame();
    if (!RewardsManager::Instance()->Reward().empty() && popups->HasPopup(PopupType::Rewards)) {
        Ref<BaseKestrevPopup> rewards = popups->ShowPopup(PopupType::Rewards);
        const bool hasWon = StatisticsManager::Instance()->ConsecutiveWins() > 0;
        if (auto* page = dynamic_cast<IResultScreen*>(rewards.Get())) page->Init(hasWon);
        while (rewards) co_await NextFrame();
    } else if (offers->IsRatingDue()) {
        offers->SetLastRate(DateTime::Now());
        Ref<BaseKestrevPopup> question = popups->ShowPopup(PopupType::RateUs);
        while (question) co_await NextFrame();
    }
    TutorialManager::Instance()->CheckIfNeedToActivateTutorial();
    Ref<ScreenManager> screens = ScreenManager::Instance();
    if (GiftsManager::Instance()->NeedToShowDailyGiftScreen() &&
        screens->HasScreen(GUIScreenType::GiftKestrev))
        screens->HideCurrentAndShow(GUIScreenType::GiftKestrev, {}, !screens->IsTransitionVisible());
}

void GameManager::ShowMenu() {
    if (!CanShowMenu()) return ContinueCampaign();
    ScreenManager::InstanceIfExist()->ShowScreen(
        GUIScreenType::MenuKestrev, [this] { StartRoutine(GreetPlayer()); }, false, true);
}

// Starts the campaign's next match. In the very first one, the tutorial runs.
void GameManager::StartCampaignMatch() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    // The tutorial sets the player's coins, so it mustn't run twice. If stored data were lost, MatchesCount
    // may be 0 although the tutorial is complete.
    if (profile->MatchesCount() <= 0 && !TutorialManager::Instance()->IsTutorialComplete(TutorialType::Fight))
        TutorialManager::Instance()->ActivateTutorial(TutorialType::Fight);

    Ref<StagesManager> campaign = StagesManager::InstanceIfExist();
    campaign->SetWorld(profile->WorldIndex());
    if (campaign->IsStageBegun()) {
        campaign->ResumeLastSavedGame();  // continues after the duels that were won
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
    StatisticsManager::InstanceIfExist()->ResetStatistics();
    Ref<ScreenManager> screens = ScreenManager::InstanceIfExist();
    if (!screens->HasScreen(GUIScreenType::Game))
        throw std::runtime_error("blueprints/managers/ScreenManager.json has no screen of type Game");
    Ref<GameManager> self = this;
    auto createLevel = [self] {
        RunOrQuit("creating the match", [self] {
            Ref<LevelsManager> levels = LevelsManager::Instance();
            static Director director;  // has no state
            levels->CreateLevel(self->CurrentGameType, self->cameraController, &director);
            if (!levels->CurrentLevel()->teams.CharacterFirst())
                throw std::runtime_error("the first team has no fighters");
            if (!levels->ObjectsSpawner()->HasWeapons())
                throw std::runtime_error("no weapon could be loaded");
        });
        OnGameStart();
    };
    screens->HideCurrentScreen(
        true, [screens, createLevel] { screens->ShowScreen(GUIScreenType::Game, createLevel, false, false); },
        true);
}

void GameManager::StartMode(GameType mode) {
    StagesManager::InstanceIfExist()->DeactivateStages();
    CurrentGameType = LastStartedMode = mode;
    IsMatchFromMenu = true;
    StartGame();
}

void GameManager::StopGame() {
    isGameRunning = false;
    LevelsManager::InstanceIfExist()->RemoveLevel();
    StatisticsManager::InstanceIfExist()->SetLastPlayedStage(StagesManager::InstanceIfExist()->StageNumber());
    Sounds::StopLoops();  // in case a component hasn't stopped its own
    OnGameStop();
}

void GameManager::RestartGame(bool needResetLevelProgress) {
    StopGame();
    Ref<StagesManager> campaign = StagesManager::InstanceIfExist();
    Ref<AbilitiesManager> abilities = AbilitiesManager::InstanceIfExist();
    const std::vector<AbilityType> selectedAbilities = abilities->AvailablePlayerAbilities();
    campaign->Activate(false);
    if (needResetLevelProgress)
        campaign->ResetLevelProgress();
    else
        abilities->UpdateAbilities(selectedAbilities);  // a resurrected team keeps its abilities
    Ref<ScreenManager> screens = ScreenManager::InstanceIfExist();
    if (!screens->HasScreen(GUIScreenType::Versus)) return StartGame();
    screens->HideCurrentAndShow(GUIScreenType::Versus, {}, true);
}

bool GameManager::IsDuelFromBackstage() const {
    return !IsMatchFromMenu && !StagesManager::InstanceIfExist()->IsActive;
}

// After a duel of two players: shows the winner, and offers a rematch.
void GameManager::OfferRematch(bool isLeftWinner) {
    TwoPlayerWinner = isLeftWinner ? 1 : 2;
    auto showResult = [self = Ref<GameManager>(this)] {
        self->StopGame();
        self->SetIsGamePaused(false);
        ScreenManager::InstanceIfExist()->ShowScreen(GUIScreenType::LiveOpsResult, {}, false, true);
    };
    ScreenManager::InstanceIfExist()->HideCurrentScreen(true, showResult, true);
}

void GameManager::LeaveMatch() {
    OnMatchLeft();
    Ref<GameManager> self = this;
    auto leave = [self, isFromBackstage = IsDuelFromBackstage()] {
        self->StopGame();
        self->SetIsGamePaused(false);
        if (!isFromBackstage) return self->ShowMenu();
        ScreenManager::InstanceIfExist()->ShowScreen(GUIScreenType::KestrevDebugMenuScreen, {}, false, true);
    };
    ScreenManager::InstanceIfExist()->HideCurrentScreen(true, leave, true);
}

void GameManager::OnFrame() {
    if (!IsGamePaused()) {
        // In slow motion the camera still moves at full speed, to shake and to zoom in: give it the time that
        // the match has missed.
        if (const float missed = GameTime::UpdateHitStop(); missed > 0 && cameraController)
            cameraController->UpdateCameraController(missed);
        if (Ref<TouchManager> touches = TouchManager::Instance()) touches->UpdateTouches();
    }
    if (hasApplicationStarted && Input::WasKeyPressed("Escape")) AndroidBackButtonPressed();
}

// One press does one thing: if it closes a popup, the screen below stays open.
void GameManager::AndroidBackButtonPressed() {
    if (ScreenManager::InstanceIfExist()->IsTransitionVisible()) return;
    const bool wasPopupOpen = bool(PopupManager::InstanceIfExist()->ActivePopup());
    OnAndroidBackButtonClicked();
    if (!wasPopupOpen) ScreenManager::InstanceIfExist()->BackButtonPressedActions();
}

void GameManager::OnStep() {
    if (IsGamePaused()) return;
    LevelsManager::InstanceIfExist()->UpdateLevel(Clock::STEP);
    if (cameraController) cameraController->UpdateCameraController(Clock::STEP);
}

void GameManager::OnAfterFrame() {
    if (!IsGamePaused()) LevelsManager::InstanceIfExist()->UpdateLevelLocation(Clock::DeltaTime());
}

void GameManager::OnAppPause(bool isPaused) {
    if (!isPaused) return;
    SavePlayer();
    Ref<PopupManager> popups = PopupManager::InstanceIfExist();
    Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist();
    if (!IsGameRunning() || popups->ActivePopup() || (ads && ads->IsFullScreenAdShowing()) ||
        ScreenManager::InstanceIfExist()->IsTransitionVisible())
        return;
    popups->HidePopup(PopupType::Timer);
    if (CurrentGameType != GameType::Multiplayer) {
        SetIsGamePaused(true);
        ScreenManager::InstanceIfExist()->HideCurrentScreen(false, {}, false);
    }
    popups->ShowPopup(PopupType::Pause, true);
}

void GameManager::OnAppFocus(bool isFocused) {
    if (!isFocused || !hasApplicationStarted) return;
    if (Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist())
        ads->ShowInterstitial("AppFocus", {});
}

void GameManager::OnAppQuit() {
    SavePlayer();
}

void GameManager::SavePlayer() {
    if (hasApplicationStarted)
        StatisticsManager::SetUserProperty(
            "total_minutes_in_game",
            ToText(StatisticsManager::InstanceIfExist()->TotalGameTime().TotalMinutes()));
    CustomPlayerPrefs::Save();
}

bool GameManager::CanShowMenu() const {
    return ScreenManager::InstanceIfExist()->HasScreen(GUIScreenType::MenuKestrev);
}
