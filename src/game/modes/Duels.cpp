#include "game/modes/Duels.h"

#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"
#include "flow/GameManager.h"
#include "flow/Managers.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/StatisticsManager.h"
#include "utils/Scheduler.h"

REGISTER(LevelVSComputer)
REGISTER(LevelTournament)
REGISTER(LevelVSHuman)
REGISTER(LevelComputerVsComputer)
REGISTER(LevelFatalities)

// --- The computer's shot

// Long enough to see who acts and how the weapon is drawn; longer is only waiting.
static constexpr float SECONDS_BEFORE_AIM = 0.4f, SECONDS_OF_AIM = 0.8f;

void ComputerShot::Begin(Level& level, std::function<void()> aim) {
    if (std::exchange(isBegun, true)) return;
    Ref<Level> match = &level;
    auto aimThenRelease = [match, aim = std::move(aim)] {
        // Whatever goes wrong with the aim, the turn goes on.
        Guarded("the computer's aim", aim);
        Scheduler::Instance()->CallMethodWithDelay(
            match, [match] { match->ReleaseWeapon(); }, SECONDS_OF_AIM, false);
    };
    Scheduler::Instance()->CallMethodWithDelay(match, aimThenRelease, SECONDS_BEFORE_AIM, false);
}

void ComputerShot::Aim(Level& level, float hitProbability, bool autoActivation, AimType aimType) {
    Ref<Character> shooter = level.ActiveCharacter(), target = level.AimTargetCharacter();
    Ref<WeaponGeneral> weapon = level.ActiveWeapon();
    if (!shooter || !target || !weapon) return;
    ShootingInfo info = shooter->GetShootingInfoByAimType(
        weapon->LaunchType(), target->BodyTransform()->Position(), hitProbability, autoActivation, aimType);
    for (const Ref<Character>& character : level.ShootingActiveCharacters())
        character->SetCurrentAngleAndVelocity(info, 1, true);
}

// What both duels tell about the campaign.
static AnalyticsParameters BattleParameters(const Ref<StagesManager>& campaign, int firstNumber) {
    AnalyticsParameters parameters;
    parameters["world_number"] = ToText(campaign->CurrentWorldIndex());
    parameters["lvl_number"] = ToText(campaign->StageIndex() + firstNumber);
    parameters["sub_lvl_number"] = ToText(campaign->LevelIndex() + firstNumber);
    parameters["team_choose_player"] = ToText(campaign->PlayerCharacterNameType);
    if (Ref<LevelConfiguration> level = campaign->LevelConfig())
        parameters["team_choose_pc"] = ToText(level->Enemy());
    return parameters;
}

static void SendBattleFinish(const Level& level) {
    AnalyticsParameters parameters = BattleParameters(level.CachedManagers()->CachedStagesManager(), 0);
    parameters["level_won"] = ToText(level.IsFirstTeamWin);
    StatisticsManager::SendFirebaseGdAnalytics("battle_finish_normal", parameters);
}

// --- Against the computer

void LevelVSComputer::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    SetSecondCharactersAsAi();
}

void LevelVSComputer::EnableDragging() {
    if (IsActiveFirstTeam())
        Level::EnableDragging();
    else
        shot.Begin(*this, [this] { EnemyShooting(); });
}

void LevelVSComputer::EnemyShooting() {
    const AimType aimType = IsActiveFirstTeam() ? AimType::AimByVelocity : AimType::AimByAngle;
    if (levelConfig) {
        Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
        const int shots = IsActiveFirstTeam() ? FirstTeamShotsCount : SecondTeamShotsCount;
        ComputerShot::Aim(*this, campaign->EnemyAccuracyOverride(shots), levelConfig->EnemyWeaponActivate(),
                          aimType);
        return;
    }
    Ref<Character> shooter = ActiveCharacter(), target = AimTargetCharacter();
    const bool isPlayerLosing = target->HealthPercents() <= playerHealthPercentForLoseInEasyMatches;
    ComputerShot::Aim(*this, shooter->CalculateHitProbability(isPlayerLosing), shooter->IsAI(), aimType);
}

void LevelVSComputer::ReleaseWeapon() {
    Level::ReleaseWeapon();
    shot.Done();
}

void LevelVSComputer::SendFirebaseLevelStartAnalytics() {
    StatisticsManager::SendFirebaseGdAnalytics("battle_start_normal",
                                               BattleParameters(CachedManagers()->CachedStagesManager(), 1));
}

void LevelVSComputer::SendFirebaseLevelEndAnalytics() {
    Level::SendFirebaseLevelEndAnalytics();
    SendBattleFinish(*this);
}

// --- The tournament

std::vector<Ref<CharacterBase>> LevelTournament::CreateBaseCharacter(bool flipped,
                                                                     const Ref<Character>& selectedCharacter,
                                                                     int count, float) {
    return LevelVSComputer::CreateBaseCharacter(flipped, selectedCharacter, count, 0);
}

// --- Two people

void LevelVSHuman::EnableDragging() {
    LetPlayerAim();
}

void LevelVSHuman::EndLevel(const Ref<CharacterBase>& loserCharacter) {
    if (!isEnded) {
        Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
        profile->SetMatchesCountVSHuman(profile->MatchesCountVSHuman() + 1);
    }
    Level::EndLevel(loserCharacter);
}

void LevelVSHuman::SendFirebaseLevelStartAnalytics() {
    StatisticsManager::SendFirebaseGdAnalytics("match_start", MatchParameters());
    StatisticsManager::SendFirebaseGdAnalytics("battle_start_normal",
                                               BattleParameters(CachedManagers()->CachedStagesManager(), 0));
}

void LevelVSHuman::SendFirebaseLevelEndAnalytics() {
    Level::SendFirebaseLevelEndAnalytics();
    SendBattleFinish(*this);
}

// --- Two computers

void LevelComputerVsComputer::Init(const Ref<::ObjectsSpawner>& spawner,
                                   const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    SetFirstCharactersAsAi();
    SetSecondCharactersAsAi();
}

void LevelComputerVsComputer::EnableDragging() {
    shot.Begin(*this, [this] { Shooting(); });
}

void LevelComputerVsComputer::Shooting() {
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    if (!campaign->IsActive)  // a show: both are as good as their fighters
        return ComputerShot::Aim(*this, ActiveCharacter()->CalculateHitProbability(false), true,
                                 AimType::AimByAngle);
    if (IsActiveFirstTeam()) return ComputerShot::Aim(*this, 1, true, AimType::AimByVelocity);
    Ref<LevelConfiguration> level = campaign->LevelConfig();
    ComputerShot::Aim(*this, campaign->EnemyAccuracyOverride(SecondTeamShotsCount),
                      level && level->EnemyWeaponActivate(), AimType::AimByAngle);
}

void LevelComputerVsComputer::ReleaseWeapon() {
    Level::ReleaseWeapon();
    shot.Done();
}

// --- Only a finishing scene

void LevelFatalities::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    gameType = ::GameType::VSComputer;  // for all others it is one
    Ref<LevelsManager> levels = CachedManagers()->CachedLevelsManager();
    isWeaponPicked = levels->SelectedWeapon != WeaponType::None;
    if (isWeaponPicked) onStartNextTurnDelay = 0;
    if (levels->IsLeftSideBeaten) numberPlayer = 2;
    Level::Init(spawner, controller);
    SetSecondCharactersAsAi();
    if (isWeaponPicked)
        for (const Ref<Character>& winner : ActiveCharacters())
            winner->SetAvailableWeapons({levels->SelectedWeapon});
    if (Ref<Character> opponent = InactiveCharacter(); opponent && opponent->Health() > 2)
        HoldOpponent(opponent);
}

void LevelFatalities::HoldOpponent(const Ref<Character>& target) {
    CollisionInfo hit;
    hit.damage.part = target->Health() + 2;
    hit.shouldntApplyRagdoll = true;
    target->ApplyDamage(hit);
    target->ForceSetIsFinishHim();
    fatalityTarget = target;
    ActivateFinishHimScreen(CharacterVoiceType::Woman);
    fatalityState = ::FatalityState::FinishHimScreen;
    fatalityExecutor = ActiveCharacters().front();
    fatalityExecutor->PrepareForFinishHimScreen();
    target->PrepareToTurn();
}

void LevelFatalities::EnableDragging() {
    canShoot = true;
    if (isWeaponPicked) ShootEnemy();
}

void LevelFatalities::OnFrame() {
    if (canShoot && (Input::IsKeyDown("Space") || Input::IsPointerDown())) ShootEnemy();
}

void LevelFatalities::ShootEnemy() {
    if (!std::exchange(canShoot, false)) return;
    ComputerShot::Aim(*this, 1, true, AimType::AimByVelocity);
    Scheduler::Instance()->CallMethodWithDelay(
        this, [this] { ReleaseWeapon(); }, 1, false);
}

// The turn never leaves the winner.
void LevelFatalities::SwitchActiveArcher() {
    for (const Ref<Character>& character : AliveInactiveCharacters()) character->UpdateColliders();
    for (const Ref<Character>& character : AliveActiveCharacters()) character->UpdateColliders();
    if (Ref<Character> opponent = InactiveCharacter())
        opponent->SkeletonAnimation()->Play(CharacterAnimationCache::BODY_TRACK, "finish_him", true);
    PlayerChanged(IsActiveFirstTeam() && CharacterSecond() ? 2 : 1);
}

void LevelFatalities::CustomGUI_OnDebugGUI() {
    Level::CustomGUI_OnDebugGUI();
    if (DebugGui::Button(300, 350, 200, 100, "Shoot")) ShootEnemy();
    if (DebugGui::Button(300, 475, 200, 100, "ExitToMenu")) GameManager::Instance()->LeaveMatch();
}
