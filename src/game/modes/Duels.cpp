/*
 * Runs duels between people, the computer or both, and a scene that shows a finishing move. The
 * modes differ mainly in what EnableDragging does when a throw is due: it lets a player aim, or
 * hands a callback to ComputerShot::Begin, which waits, calls it to set angle and speed through
 * ComputerShot::Aim, waits again and releases the weapon. Where a callback asks DirectedAim and
 * gets nothing, it works out a hit probability itself. LevelFatalities has its own path, in which
 * canShoot, hasShot and isAiming keep a turn to one throw.
 */
#include "game/modes/Duels.h"

#include "engine/core/Random.h"
#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"
#include "game/IGameScreen.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

REGISTER(LevelVSComputer)
REGISTER(LevelTournament)
REGISTER(LevelVSHuman)
REGISTER(LevelComputerVsComputer)
REGISTER(LevelFatalities)

// --- The computer's throw

// Just long enough to see which fighter is active and how he draws his weapon.
static constexpr float SECONDS_BEFORE_AIM = 0.1f, SECONDS_OF_AIM = 0.45f;

// True while the thrower or the fatality target is getting up: the computer aims after that. Teammates who
// take longer throw as soon as they stand.
static bool IsGettingUp(const Level& level) {
    const Ref<Character> shooter = level.teams.ActiveShootingCharacter(),
                         held = level.teams.GetFinishHimCharacter();
    return (shooter && shooter->IsGettingUp()) || (held && held->IsGettingUp());
}

// The handle and the team number together identify a throw: a repeated call for the same side is
// ignored while the routine runs, and a call for the other side replaces it. The routine refers to
// this object and to the level, so both must outlive it.
void ComputerShot::Begin(Level& level, std::function<void()> aim) {
    if (running.IsRunning() && side == level.teams.ActiveTeamNumber()) return;
    running.Stop();  // left over from a turn that was cut short
    side = level.teams.ActiveTeamNumber();
    running = level.StartRoutine([this, &level, aim = std::move(aim)]() -> Routine {
        co_await Seconds(SECONDS_BEFORE_AIM);
        while (IsGettingUp(level)) co_await NextFrame();
        TryRun("the computer player's throw", aim);  // the turn goes on even if this throws an exception
        co_await Seconds(SECONDS_OF_AIM);
        // During the waits the turn may have passed to the other team, or the active fighter may
        // have become the one to be finished off. Releasing the weapon then would throw in a turn
        // that isn't his.
        const bool isStillHis = level.teams.ActiveTeamNumber() == side &&
                                !level.teams.IsFatalityTarget(level.teams.ActiveCharacter());
        if (isStillHis) level.ReleaseWeapon();
    });
}

void ComputerShot::Aim(Level& level, float hitProbability, bool autoActivation, AimType aimType) {
    Ref<Character> shooter = level.teams.ActiveCharacter(), target = level.teams.AimTargetCharacter();
    Ref<WeaponGeneral> weapon = level.ActiveWeapon();
    // Returning here leaves the angle and speed as they were; the routine in Begin still goes on
    // to its release.
    if (!shooter || !target || !weapon) return;
    ShootingInfo info = shooter->GetShootingInfoByAimType(
        weapon->LaunchType(), target->BodyTransform()->Position(), hitProbability, autoActivation, aimType);
    for (const Ref<Character>& character : level.teams.ShootingActiveCharacters())
        character->SetCurrentAngleAndVelocity(info, 1, true);
    level.MoveCameraForAim(1);
    if (weapon->LaunchType() == WeaponLaunchType::Bow) Sounds::PlayAudioWithKey("weapon_draw_bow");
}

// --- Against the computer

void LevelVSComputer::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    SetCharactersAsAi(2);
}

void LevelVSComputer::EnableDragging() {
    if (teams.IsActiveFirstTeam())
        Level::EnableDragging();
    else
        shot.Begin(*this, [this] { EnemyShooting(); });
}

void LevelVSComputer::EnemyShooting() {
    std::optional<ComputerAim> aim = DirectedAim();
    if (!aim) {
        const float health = teams.AimTargetCharacter()->HealthPercents();
        // The limit is inclusive: with the default of 60, a player at 60 percent counts as losing
        // and one at 60.5 does not.
        const bool isPlayerLosing = health <= playerHealthPercentForLoseInEasyMatches;
        aim.emplace(teams.ActiveCharacter()->CalculateHitProbability(isPlayerLosing));
    }
    ComputerShot::Aim(*this, aim->hitProbability, aim->triggersWeapon, AimType::AimByAngle);
}

void LevelVSComputer::SwitchActiveArcher() {
    // Checked before the base call, while the active team and the shot count still describe the
    // turn that is ending. The announcer needs the first team to be active with exactly one shot
    // counted.
    IGameScreen* screen = GameScreen();
    if (screen && !IsLevelFinished && teams.IsActiveFirstTeam() && FirstTeamShotsCount == 1)
        screen->ShowJollivenAnnouncer();
    Level::SwitchActiveArcher();
}

// --- The tournament

std::vector<Ref<CharacterBase>> LevelTournament::CreateBaseCharacter(bool flipped,
                                                                     const Ref<Character>& selectedCharacter,
                                                                     int count, float) {
    // The health that the caller asks for is dropped and 0 is passed on, which leaves the
    // blueprint's value in force.
    return LevelVSComputer::CreateBaseCharacter(flipped, selectedCharacter, count, 0);
}

// --- Two players

LevelVSHuman::LevelVSHuman() : aside(Random().Number(-1, 1)) {}

Vector3 LevelVSHuman::LeftArcherPosition() {
    // The product is formed here and not in the constructor, where maxShift is still 0. Both teams
    // shift by the same amount in opposite directions: with maxShift 100 and aside 0.5 each stands
    // 50 further out, so the distance grows by 100; with -0.5 it shrinks by 100.
    return Level::LeftArcherPosition() - Vector3(aside * maxShift, 0, 0);
}
Vector3 LevelVSHuman::RightArcherPosition() {
    return Level::RightArcherPosition() + Vector3(aside * maxShift, 0, 0);
}

void LevelVSHuman::EnableDragging() {
    LetPlayerAim();
}

std::vector<Ref<CharacterBase>> LevelVSHuman::CreateBaseCharacter(bool flipped,
                                                                  const Ref<Character>& selectedCharacter,
                                                                  int count, float) {
    // The flipped side gets secondHealth; the health passed by the caller is ignored.
    return Level::CreateBaseCharacter(flipped, selectedCharacter, count,
                                      flipped ? secondHealth : firstHealth);
}

// --- Computer against computer

void LevelComputerVsComputer::Init(const Ref<::ObjectsSpawner>& spawner,
                                   const Ref<::CameraController>& controller) {
    Level::Init(spawner, controller);
    SetCharactersAsAi(1);
    SetCharactersAsAi(2);
}

void LevelComputerVsComputer::EnableDragging() {
    // One ComputerShot serves both teams, because Begin compares its stored side with the active
    // team.
    shot.Begin(*this, [this] { Shooting(); });
}

void LevelComputerVsComputer::Shooting() {
    // In the campaign the first team's throw is fixed at probability 1 and the director isn't
    // asked. The second team, and both teams elsewhere, take the path below.
    if (matchSettings.isCampaign && teams.IsActiveFirstTeam())
        return ComputerShot::Aim(*this, 1, true, AimType::AimByVelocity);
    std::optional<ComputerAim> aim = DirectedAim();
    // Without instructions from the director, the computer aims as well as the fighter can.
    if (!aim) aim.emplace(teams.ActiveCharacter()->CalculateHitProbability(false));
    ComputerShot::Aim(*this, aim->hitProbability, aim->triggersWeapon, AimType::AimByAngle);
}

// --- A single finishing scene

void LevelFatalities::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    // The game type, the turn delay and the player's side are set before the base Init, so that it
    // finds them in place. The weapons and the finishing state need characters, so they follow it.
    gameType = ::GameType::VSComputer;  // so that all other code treats this mode as a normal duel
    Ref<LevelsManager> levels = LevelsManager::Instance();
    isWeaponPicked = levels->SelectedWeapon != WeaponType::None;
    if (isWeaponPicked) onStartNextTurnDelay = 0;
    if (levels->IsLeftSideBeaten) teams.numberPlayer = 2;
    Level::Init(spawner, controller);
    SetCharactersAsAi(2);
    if (isWeaponPicked)
        for (const Ref<Character>& winner : teams.ActiveCharacters())
            winner->SetAvailableWeapons({levels->SelectedWeapon});
    if (Ref<Character> opponent = teams.InactiveCharacter(); opponent && opponent->Health() > 2)
        MakeFatalityTarget(opponent);
}

void LevelFatalities::MakeFatalityTarget(const Ref<Character>& target) {
    CollisionInfo hit;
    // Two more than the health that is left, so the blow exceeds it: 100 health takes 102.
    hit.damage.part = target->Health() + 2;
    target->ApplyDamage(hit);
    target->ForceSetIsFinishHim();
    teams.fatalityTarget = target;
    const Vector3 place = location->GetPositionOnFloor(teams.FatalityTargetX());
    // Only x and y come from the floor; z stays, which keeps the target's depth.
    target->Object().SetPosition({place.x, place.y, target->Position().z});
    ActivateFinishHimScreen(target->CharacterVoiceType());
    teams.fatalityState = ::FatalityState::FinishHimScreen;
    teams.fatalityExecutor = teams.ActiveCharacters().front();
    teams.fatalityExecutor->PrepareForFinishHimScreen();
    target->PrepareToTurn();
    TurnFinished(Character::FINISH_HIM_CAMERA_DELAY);  // ends a turn that has begun already
}

void LevelFatalities::EnableDragging() {
    // May be called repeatedly in a turn: once hasShot is set, the throw stays locked until
    // SwitchActiveArcher clears it.
    canShoot = !hasShot;
    if (isWeaponPicked) ShootEnemy();
}

void LevelFatalities::OnFrame() {
    if (canShoot && (Input::WasKeyPressed("Space") || Input::WasPointerPressed())) ShootEnemy();
}

void LevelFatalities::ShootEnemy() {
    // Taking the permission and clearing it in one step means that a key press, the debug button
    // and the automatic throw can't each cause a throw in the same turn.
    if (!std::exchange(canShoot, false)) return;
    hasShot = true;
    // The second stage makes some weapons miss, so every other throw is made without it, on a higher path.
    const bool isFirst = (FirstTeamShotsCount + SecondTeamShotsCount) % 2 == 0;
    ComputerShot::Aim(*this, 1, isFirst, isFirst ? AimType::AimByVelocity : AimType::AimByAngle);
    // The new aim has been set above, and the routine that is already waiting will release with
    // it. A second routine would release twice.
    if (std::exchange(isAiming, true)) return;  // the throw is being prepared already
    StartRoutine([this]() -> Routine {
        co_await Seconds(1);
        // Cleared before the release, so that a turn which follows from it can start its own
        // routine.
        isAiming = false;
        ReleaseWeapon();
    });
}

// It is always the winner's turn.
void LevelFatalities::SwitchActiveArcher() {
    // The base version isn't called, so the active team stays as it is; what a new turn needs is
    // reset here instead.
    hasShot = false;
    CancelThrow();  // removes the winner's weapon from the previous turn
    for (const Ref<Character>& character : teams.AliveInactiveCharacters()) character->UpdateColliders();
    for (const Ref<Character>& character : teams.AliveActiveCharacters()) character->UpdateColliders();
    if (Ref<Character> opponent = teams.InactiveCharacter())
        opponent->SkeletonAnimation()->Play(CharacterAnimationCache::BODY_TRACK, "finish_him", true);
    OnPlayerChanged(teams.IsActiveFirstTeam() && teams.CharacterSecond() ? 2 : 1);
}

void LevelFatalities::CustomGUI_OnDebugGUI() {
    Level::CustomGUI_OnDebugGUI();
    // Goes through the same check of canShoot as the key, so pressing it out of turn does nothing.
    if (DebugGui::Button(300, 350, 200, 100, "Shoot")) ShootEnemy();
}
