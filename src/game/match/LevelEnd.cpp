// How a match ends: the last one of the beaten side is held for finishing, bursts or is knocked out, and the
// result is told.

#include "engine/host/Host.h"
#include "engine/ui/DebugGui.h"
#include "flow/GameManager.h"
#include "flow/Managers.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/match/IGameScreen.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/ResurrectionScreen.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "services/analytics/CommonEvents.h"
#include "sound/AudioManager.h"
#include "ui/PopupManager.h"
#include "utils/Scheduler.h"

namespace {
constexpr float WINNERS_DELAY = 0.5f, END_DELAY = 2.5f, HEADER_SECONDS = 1;
constexpr float APPLAUSE_SECONDS = 2;  // for whoever has won outside the campaign
}  // namespace

// At each end of a turn: the last one down of the waiting team is held for finishing.
void Level::CheckFatalityTarget() {
    if (fatalityTarget || InactiveCharacters().empty() || !AliveInactiveCharacters().empty()) return;
    Ref<Character> target = ClosestToOrigin(InactiveCharacters());
    fatalityTarget = target;
    target->IsFinishHim = true;
}

// The turn of the held one's team begins: the winners get their chance, or have missed it.
void Level::StartFinishing() {
    const bool isCampaign = IsCampaign();
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    IsFirstTeamWin = IsSecondTeamCharacter(fatalityTarget);

    if (fatalityState == ::FatalityState::None) {
        const bool canOfferResurrection = isCampaign && !IsFirstTeamWin && !campaign->IsResurrectionUsed &&
                                          TutorialManager::Instance()->IsAllTutorialsComplete();
        if (canOfferResurrection && OfferResurrection()) return;
        ActivateFinishHimScreen(fatalityTarget->CharacterVoiceType());
        fatalityState = ::FatalityState::FinishHimScreen;
    } else if (fatalityState == ::FatalityState::FinishHimScreen) {
        if (!IsFirstTeamWin) {
            KillFinishHimCharacter();
            fatalityState = ::FatalityState::FatalityOrKill;
        } else if (IsSecondChanceUsed || !isCampaign || !OfferSecondChance()) {
            KillFinishHimCharacter();
        }
    }
}

static bool CanShowVideo() {
    Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist();
    return ads && ads->CanShowVideo();
}

bool Level::OfferResurrection() {
    if (!CanShowVideo()) return false;
    Ref<ResurrectionScreen> offer =
        CachedManagers()->CachedPopupManager()->ShowPopup(PopupType::Resurrection).As<ResurrectionScreen>();
    if (!offer) return false;
    offer->OnNoAdSelected.Connect(this, [this] {
        GameManager::Instance()->SetIsGamePaused(false);
        ActivateFinishHimScreen(fatalityTarget->CharacterVoiceType());
        fatalityState = ::FatalityState::FinishHimScreen;
    });
    offer->OnAdPlayed.Connect(this, [] { GameManager::Instance()->SetIsGamePaused(false); });
    GameManager::Instance()->SetIsGamePaused(true);
    CachedManagers()->CachedStagesManager()->SetEnemyArchersLeftAlive(int(AliveSecondCharacters().size()));
    StatisticsManager::SendFirebaseGdAnalytics("squad_resurrection_show");
    return true;
}

bool Level::OfferSecondChance() {
    if (!CanShowVideo()) return false;
    if (!CachedManagers()->CachedPopupManager()->ShowPopup(PopupType::SecondChance)) return false;
    GameManager::Instance()->SetIsGamePaused(true);
    StatisticsManager::SendFirebaseGdAnalytics("fatality_retry_show");
    return true;
}

void Level::ActivateFinishHimScreen(CharacterVoiceType voiceType) {
    if (std::exchange(isFinishHimScreenActive, true)) return;
    ForceEmittedObjectsCollidersDisable();
    fatalityExecutor = CalculateFatalityExecutorCharacter(
        IsFirstTeamCharacter(fatalityTarget) ? AliveSecondCharacters() : AliveFirstCharacters());
    if (!fatalityExecutor) return KillFinishHimCharacter();  // both sides went down together
    fatalityExecutor->PrepareForFinishHimScreen();
    fatalityTarget->PrepareForFinishHimScreen();
    CameraController->StartBlur();
    if (IGameScreen* screen = GameScreen()) {
        screen->HideHeader(HEADER_SECONDS, {});
        screen->ShowFinishHim(voiceType != CharacterVoiceType::Woman);
    }
}

void Level::KillFinishHimCharacter() {
    if (Ref<Character> target = fatalityTarget.As<Character>()) target->KillFinishHimCharacter();
}

void Level::OnCharacterDead(const Ref<Character>& character) {
    if (!IsDeadBody(character)) {
        deadCharacters.push_back(character);
        Host::Report("Death", {{"character", character->Object().Name()}});
    }
    if (IsFatalityTarget(character) || (gameType == ::GameType::Zombies && AliveActiveCharacters().empty()))
        OnLastCharacterDead(character);
}

// The match is decided, and no turn goes on. False when it was decided before.
bool Level::Finish() {
    turns.Stop();
    return !std::exchange(IsLevelFinished, true);
}

void Level::OnLastCharacterDead(const Ref<Character>& deadCharacter) {
    if (!Finish()) return;
    CameraController->RemoveBlur();
    isFinishHimScreenActive = false;
    if (!deadCharacter->IsPlayedHere()) SwitchActiveArcher();
    StartRoutine(ShowWinners(deadCharacter));
    Scheduler::Instance()->CallMethodWithDelay(
        this, [this, deadCharacter] { EndLevel(deadCharacter); }, END_DELAY, false);
}

Routine Level::ShowWinners(Ref<Character> deadCharacter) {
    const int winning = IsFirstTeamCharacter(deadCharacter) ? 2 : 1;
    const Ref<Character> winner = Team(winning).center;
    // The picture holds the winner and, towards the middle of the place, his medal. In the campaign it always
    // stays with the player; elsewhere both sides are somebody's.
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    const bool isCampaign = campaign->IsActive;
    const float towardsMedal = gameEndCamerahorizontalOffset * (isCampaign || winning == 1 ? 1.f : -1.f);
    const bool hasMedal = winner && !(IsCampaign() && campaign->HasNextLevel());
    const Vector3 medal =
        hasMedal ? winner->BodyTransform()->Position() + Vector3(towardsMedal, 0, 0) : Vector3(0);

    co_await Seconds(WINNERS_DELAY);
    for (const Ref<Character>& one : winning == 1 ? AliveFirstCharacters() : AliveSecondCharacters())
        one->PlayRandomizedWinAnimation();
    NavigateToCharacter(winner && (winning == 1 || !isCampaign) ? winner : deadCharacter,
                        cameraMoveToWinnerDuration, &cameraMoveToWinnerCurve, towardsMedal / 2);
    CameraController->SetScaleWithDuration(cameraSettings.minScale, 1);
    if (IGameScreen* screen = GameScreen()) screen->ShowWinner(winning);

    co_await Seconds(cameraMoveToWinnerDuration);
    if (!hasMedal) co_return;
    Ref<EffectsManager> effects = CachedManagers()->CachedEffectsManager();
    if (Ref<SceneObject> effect = effects->CreateEffect(EffectType::StageCompleted, fxsTransform))
        effect->SetPosition(medal);
}

void Level::EndLevel(const Ref<CharacterBase>&) {
    if (std::exchange(isEnded, true)) return;
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    profile->SetMatchesCount(profile->MatchesCount() + 1);
    if (IsFirstTeamWin)  // the survivors go on into the stage's next duel
        CachedManagers()->CachedStagesManager()->SetArchersLeftAlive(int(AliveFirstCharacters().size()));

    auto goOn = [this, self = Ref<Level>(this)] {
        if (self) ContinueEndLevelLogic();
    };
    if (Ref<CustomAdvertisingManager> ads = CachedManagers()->CachedAdvertisingManager())
        ads->ShowInterstitial(IsFirstTeamWin ? "AfterWin" : "AfterLose", goOn);
    else
        goOn();
}

void Level::ContinueEndLevelLogic() {
    SendFirebaseLevelEndAnalytics();
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    profile->SetCountMatchesInDay(profile->CountMatchesInDay() + 1);
    PlayEndLevelAudio();

    // The campaign moves on inside the event: take the numbers of this duel before.
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    const int stage = campaign->StageNumber(), level = campaign->LevelIndex() + 1;
    const bool wasCampaign = campaign->IsActive, endsStage = !wasCampaign || !campaign->HasNextLevel();
    OnStageLevelEnd(IsFirstTeamWin);
    SendLevelEndStatistics(stage, level);
    // The campaign asks for the day's first win at the end of a stage, so no duel before may take it.
    if (IsFirstTeamWin && endsStage && profile->DaysSinceLastFirstWin() >= 1)
        profile->SetLastFirstDailyWin(DateTime::Now());
    CustomPlayerPrefs::Save();  // whatever ends the game now
    if (!wasCampaign)
        Scheduler::Instance()->CallMethodWithDelay(
            this, [] { GameManager::Instance()->LeaveMatch(); }, APPLAUSE_SECONDS, false);
}

void Level::PlayEndLevelAudio() {
    if (gameType == ::GameType::VSComputer && !IsFirstTeamWin) return AudioManager::PlayAudioWithKey("lose");
    if (Has(gameType, ::GameType::VSComputer | ::GameType::VSHuman | ::GameType::Multiplayer)) {
        AudioManager::PlayAudioWithKey("win");
    } else {
        Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
        const int best = gameType == ::GameType::AppleShoot ? profile->HighScoreFruitsSmashed()
                                                            : profile->HighScoreBirdsKilled();
        if (profile->Score() < best) return;
    }
    AudioManager::PlayAudioWithKey("crowd_glee_low_volume");
    Scheduler::Instance()->CallMethodWithDelay(
        this, [] { AudioManager::StopAudioWithKey("crowd_glee_low_volume", 2); }, 1, false);
}

void Level::SendLevelStartAnalytics() {
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    const int stage = campaign->StageNumber();
    CommonEvents::SendSubLevelStart(stage, campaign->LevelIndex() + 1,
                                    stage == 0 ? GameManager::TutorialLevelId : "");
    CachedManagers()->CachedStatisticsManager()->StartLevelTime = DateTime::Now();
}

void Level::SendLevelEndStatistics(int stageNumber, int levelNumber) {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    if (IsFirstTeamWin) {
        profile->SetWinsCount(profile->WinsCount() + 1);
    } else {
        profile->SetLosesCount(profile->LosesCount() + 1);
    }
    CommonEvents::SendSubLevelFinish(stageNumber, levelNumber, profile->LevelTime(),
                                     IsFirstTeamWin ? LevelResult::Complete : LevelResult::Fail, "");
}

void Level::SendFirebaseLevelStartAnalytics() {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    AnalyticsParameters parameters = profile->DictionaryWithMinutesInGame();
    parameters["match_type"] = profile->AnalyticsMatchType();
    parameters["content_type"] = PascalToSnakeCase(ToText(profile->LastCharacterNameType()));
    StatisticsManager::SendFirebaseGdAnalytics("match_start", parameters);
}

AnalyticsParameters Level::MatchParameters() const {
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    Ref<LevelsManager> levels = CachedManagers()->CachedLevelsManager();
    auto nameOf = [](const Ref<Character>& character) {
        return character ? PascalToSnakeCase(ToText(character->CharacterNameType())) : std::string();
    };
    AnalyticsParameters parameters = profile->DictionaryWithMinutesInGame();
    parameters["match_type"] = profile->AnalyticsMatchType();
    parameters["content_type"] = nameOf(levels->FirstSelectedCharacter);
    parameters["content_type_second"] = nameOf(levels->SecondSelectedCharacter);
    return parameters;
}

void Level::SendFirebaseLevelEndAnalytics() {
    const AnalyticsParameters parameters = MatchParameters();
    StatisticsManager::SendFirebaseGdAnalytics("match_finish", parameters);
    StatisticsManager::SendFirebaseGdAnalytics(IsFirstTeamWin ? "match_win" : "match_loss", parameters);
}

bool Level::IsCampaign() const {
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    return campaign && campaign->IsActive && gameType == ::GameType::VSComputer;
}

void Level::CustomGUI_OnDebugGUI() {
    auto end = [this](bool isWon) {
        IsFirstTeamWin = isWon;
        Finish();
        EndLevel(isWon ? CharacterSecond() : CharacterFirst());
    };
    if (DebugGui::Button(0, 100, 200, 100, "Win")) end(true);
    if (DebugGui::Button(0, 225, 200, 100, "Lose")) end(false);
}
