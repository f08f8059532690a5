// The turns of a match, run by one routine (PlayTurns), and its physics step (UpdateLevel).

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "game/IGameScreen.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/match/ArrowDragger.h"
#include "game/match/DistanceMarkController.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "utils/ObjectPool.h"

namespace {
constexpr float TURN_END_DELAY = 0.1f;
constexpr float HALF_A_THAW = 1;  // seconds; two of these are about THAW_SECONDS in Ice.cpp
// Longest time in seconds from the throw to the end of the turn: the match goes on even if a pending action
// is never released.
constexpr float LONGEST_TURN = 25;
constexpr float LONGEST_PREPARATION = 10;  // seconds; a computer player who takes longer loses the turn
}  // namespace

void Level::NextTurn(bool switchArcher) {
    turns.Stop();
    if (!IsLevelFinished) turns = StartRoutine(PlayTurns(switchArcher));
}

Routine Level::PlayTurns(bool switchArcher) {
    for (;; switchArcher = IsOthersTurnNext()) {
        BeginTurn(switchArcher);
        co_await CameraMove();
        CheckFatalityTarget();  // a fighter may have slid out of bounds meanwhile
        teams.UpdateCenterCharacters();
        if (IsFinishingDue() && IsOthersTurnNext()) continue;

        if (teams.IsFatalityTarget(teams.ActiveCharacter())) {
            co_await PlayFinishingTurn();
            if (!teams.fatalityTarget->IsFinishHim) co_return;  // he collapses now, which ends the match
        }
        const float healthBefore = teams.InActiveCharactersHealthSum();
        if (!TryRun("starting a turn", [this] { PrepareActingTeam(); })) TurnFinished(TURN_END_DELAY);
        if (teams.IsFatalityTarget(teams.ActiveCharacter())) StartRoutine(camera.FollowFatalityTarget());

        if (teams.ShootingActiveCharacters().empty()) {
            co_await PlayFrozenTurn();
        } else {
            // Wait for the throw. Players may aim for as long as they like.
            const double aimDeadline = Clock::GameTime() + LONGEST_PREPARATION;
            while (turn.shots == 0 && !IsTurnFinished(turn.releaseDeadline) && !IsNobodyLeftToAimAt() &&
                   !IsComputerLate(aimDeadline))
                co_await NextFrame();
            if (IsNobodyLeftToAimAt() || IsComputerLate(aimDeadline)) CancelThrow();
        }
        // Wait for everything that the throw causes: flights, falls, fires, a finishing scene.
        const double deadline = Clock::GameTime() + LONGEST_TURN;
        // In a multiplayer match the other device may decide when the turn ends.
        while (IsMultiplayerSecondaryPlayer() ? !turn.pause
                                              : turnActiveActions > 0 && !IsTurnFinished(deadline))
            co_await NextFrame();

        if (turn.shots > 0 && !turn.pause && HasMissed(healthBefore)) ShowMissedEmotion();
        co_await EndTurn(deadline);
    }
}

void Level::BeginTurn(bool switchArcher) {
    turn = {};
    TurnTimer = 0;

    for (const Ref<Character>& frozen : teams.AliveFrozenCharacters()) frozen->ice.Melt();
    if (switchArcher) {
        SwitchActiveArcher();
    } else {
        for (const Ref<Character>& character : teams.AliveInactiveCharacters()) character->UpdateColliders();
        for (const Ref<Character>& character : teams.AliveActiveCharacters()) character->UpdateColliders();
    }

    CreateObjectsForTurn();
    Host::Report("OnTurnStart", {{"team", teams.numberPlayer}, {"pendingActions", turnActiveActions}});
    if (CanShowAbilitiesPanel()) OnPlayerTurnStart();
}

// Only the middle fighter throws exactly as aimed; the others deviate a little.
void Level::SetCharactersDeflection() {
    for (const Ref<Character>& character : teams.ShootingActiveCharacters())
        character->Deflection = character == teams.ActiveCharacter() ? 0 : GetRandomDeflection();
}

void Level::SwitchActiveArcher() {
    if (teams.numberPlayer != 1)
        teams.numberPlayer = 1;
    else if (!teams.Team(2).characters.empty())
        teams.numberPlayer = 2;

    for (const Ref<Character>& character : teams.AliveInactiveCharacters()) {
        character->UpdateColliders();
        character->SetPassiveAbilities();
        character->SetIsFlipped(teams.IsActiveFirstTeam());  // he may have turned round for his throw
    }
    for (const Ref<Character>& character : teams.AliveActiveCharacters()) {
        character->ResetDodgeAbility();
        character->UpdateColliders();
    }
    for (const Ref<Character>& character : teams.AliveFrozenCharacters())
        if (!character->IsDead()) character->UpdateColliders();
    if (ArrowDragger) ArrowDragger->SetCharactersCount(int(teams.ShootingActiveCharacters().size()));
    // With two players at one device, a button that is still held must not throw for the other player.
    if (ArrowDragger && teams.LocalPlayerCount() == 2) ArrowDragger->CancelTouch();
    teams.UpdateCenterCharacters();
    OnPlayerChanged(teams.numberPlayer);
}

Routine Level::CameraMove() {
    camera.SetCameraFollowToNothing();
    Ref<Character> acting = teams.ActiveCharacter();
    if (!acting || !CameraController) co_return;
    if (teams.IsFatalityExecutingReady()) {  // both fighters are in view already, except at a second chance
        camera.FrameFinishingThrow();
        co_return;
    }
    camera.ShowActiveTeam(acting);
    // The active fighter can act while the camera still moves. Only the fatality target is shown lying for a
    // moment first.
    constexpr float LYING = 0.15f;
    co_await Seconds(teams.IsFatalityTarget(acting) ? LYING : 0);
}

void Level::RefreshActiveCharactersWeapons() {
    for (const Ref<Character>& character : teams.AliveActiveCharacters())
        if (character) CreateWeapon(character, WeaponType::None);
    OverrideDamagesOfActingTeam();
    camera.CameraTargetWeapon = nullptr;
}

void Level::OverrideDamagesOfActingTeam() {
    if (const auto& damage = matchSettings.sides[teams.numberPlayer - 1].damage)
        OverrideDamages(teams.AliveActiveCharacters(), *damage);
}

void Level::PrepareActingTeam() {
    SetCharactersDeflection();
    RefreshActiveCharactersWeapons();
    for (const Ref<Character>& character : teams.ShootingActiveCharacters())
        if (character && (!teams.IsDeadBody(character) || teams.IsFatalityTarget(character))) {
            character->PrepareToTurn();
            if (character->IsFinishHim) TurnFinished(Character::FINISH_HIM_CAMERA_DELAY);
        }
    IsActiveForcedSwitchPlayerTimer = true;
    if (Ref<Character> acting = teams.ActiveCharacter(); acting && !acting->IsAI())
        OnCameraReachedPlayerOnTurnStart();
    if (teams.IsActiveFirstTeam()) return;
    OnEnemyTurnStart();
    // The opponent uses no ability while a fighter is being finished off.
    if (director && !teams.IsFatalityExecutingReady() && !teams.IsFatalityTarget(teams.ActiveCharacter()) &&
        !teams.ShootingActiveCharacters().empty())
        director->UseOpponentsAbility();
}

// Called when no fighter can throw. Shows the frozen fighters for a moment. The player's fighters thaw in
// that time.
Routine Level::PlayFrozenTurn() {
    if (teams.AliveFrozenCharacters().empty()) co_return;
    if (teams.IsActiveFirstTeam()) {
        for (const Ref<Character>& frozen : teams.AliveFrozenCharacters()) frozen->ice.Unfreeze();
        co_await Seconds(HALF_A_THAW);
    }
    co_await Seconds(HALF_A_THAW);
}

// Pauses before the next turn. If new pending actions begin meanwhile, waits for them and pauses again.
Routine Level::EndTurn(double deadline) {
    float pause = turn.pause.value_or(TURN_END_DELAY);
    while (true) {
        CheckFatalityTarget();
        co_await Seconds(pause);
        if (turnActiveActions == 0 || Clock::GameTime() >= deadline) break;
        while (turnActiveActions > 0 && Clock::GameTime() < deadline) co_await NextFrame();
        pause = TURN_END_DELAY;
    }
    if (turnActiveActions > 0)
        Log::Warning("a turn has lasted too long, with {} pending actions; it ends now", turnActiveActions);
}

// There may be more shots than shooters: some abilities add weapons.
bool Level::IsAllWeaponsReleased() const {
    return turn.shots > 0 && turn.shots >= int(teams.ShootingActiveCharacters().size());
}
bool Level::IsMainBattleFinished() const {
    return IsLevelFinished || teams.IsAllTeamArchersDefeated(teams.CharacterFirst()) ||
           teams.IsAllTeamArchersDefeated(teams.CharacterSecond());
}
bool Level::CanShowAbilitiesPanel() const {
    return teams.IsActiveFirstTeam() && !teams.IsFatalityExecutingReady() &&
           teams.FirstCharactersHealthSum() > 0;
}
float Level::GetRandomDeflection() const {
    const float most = teams.IsActiveFirstTeam() ? firstTeamDeflection : secondTeamDeflection;
    return Random().Number(-most, most);
}

void Level::EnableDragging() {
    if (teams.IsActiveFirstTeam()) LetPlayerAim();
}

void Level::LetPlayerAim() {
    CharacterList shooting = teams.ShootingActiveCharacters();
    const bool canAim = std::any_of(shooting.begin(), shooting.end(),
                                    [](const auto& c) { return c->HasLocalPlayer() && !c->IsFinishHim; });
    if (canAim && ArrowDragger) ArrowDragger->SetIsDraggingEnabled(true);
}

void Level::TurnFinished(float delay) {
    if (!turn.pause) turn.pause = delay;
}
bool Level::IsTurnFinished(double deadline) const {
    return turn.pause || Clock::GameTime() >= deadline;
}

// True if one of the teams is down and the throw hasn't begun.
bool Level::IsNobodyLeftToAimAt() const {
    return IsDuel() && !HasThrowBegun() && (teams.IsDefeated(1) || teams.IsDefeated(2));
}

bool Level::IsComputerLate(double deadline) const {
    const Ref<Character> acting = teams.ActiveCharacter();
    return IsDuel() && !HasThrowBegun() && Clock::GameTime() >= deadline && acting && acting->IsAI();
}

bool Level::HasMissed(float healthBefore) const {
    return teams.InActiveCharactersHealthSum() >= healthBefore;
}

void Level::ShowMissedEmotion() {
    Ref<Character> mocker = teams.InactiveCharacter();
    if (teams.IsFatalityExecutingReady() || !mocker || !mocker->BodyTransform() || mocker->IsInRagdoll())
        return;
    const bool isLeft = teams.IsFirstTeamCharacter(mocker);
    const float height = mocker->ShootBounds().Size().y * 0.55f;
    Vector3 place = mocker->BodyTransform()->Position() + Vector3(isLeft ? height : -height, height, 0);
    if (Ref<EffectsManager> effects = EffectsManager::InstanceIfExist())
        effects->ShowRandomMissedEmotionEffect(place, isLeft);
}

// When a weapon comes close, about half of the inactive team's fighters flinch.
void Level::LetInactiveTeamFlinch() {
    constexpr float CLOSE = 500;
    const Ref<WeaponGeneral> weapon = ActiveWeapon();
    if (turn.isScaryDistanceChecked || !weapon || !weapon->IsFlying()) return;
    const CharacterList waiting = teams.AliveInactiveCharacters();
    const Ref<Character> nearest = Teams::Nearest(waiting, weapon->Position());
    if (!nearest || Distance(nearest->BodyTransform()->Position(), weapon->Position()) >= CLOSE) return;
    turn.isScaryDistanceChecked = true;
    for (const Ref<Character>& one : waiting)
        if (CosmeticRandom().Chance(0.5f)) one->Flinch();
}

// Called by LevelsManager in each physics step.
void Level::UpdateLevel(float deltaTime) {
    if (IsActiveForcedSwitchPlayerTimer && isForcedSwitchPlayersEnabled)
        ForcePlayerSwitchTimerUpdate(deltaTime);
    if (distanceMarkController) distanceMarkController->Update();

    // A copy, as updates may add fighters or change the teams.
    CharacterList everybody = teams.ActiveCharacters();
    everybody.insert(everybody.end(), teams.InactiveCharacters().begin(), teams.InactiveCharacters().end());
    for (const Ref<Character>& character : everybody)
        if (character) TryRun("body", [&] { character->UpdateBody(deltaTime); });
    for (const Ref<Character>& character : everybody) {
        if (!character || character->IsAnimationPaused) continue;
        if (teams.IsDeadBody(character) && !teams.IsFatalityTarget(character)) continue;
        TryRun("animation", [&] { character->UpdateAnimations(deltaTime); });
    }

    for (const Ref<WeaponGeneral>& weapon : inPlay.TakeRemoved())
        if (weapon) ObjectPoolHelper::ReturnToPool(&weapon->Object());
    inPlay.Step(deltaTime);
    abilities.LetDodgersDuck();
    LetInactiveTeamFlinch();
    camera.UpdateCameraFollow();

    if (!ArrowDragger) return;
    Ref<Character> acting = teams.ActiveTeamCharacterAny();
    if (acting && acting->HasLocalPlayer() && ArrowDragger->IsDraggingEnabled() &&
        !ArrowDragger->IsPlayerDragging())
        for (const Ref<Character>& character : teams.AliveActiveCharacters())
            character->UpdateInactivityAnimation(deltaTime);
    ArrowDragger->CustomUpdate(deltaTime);
}

void Level::ForcePlayerSwitchTimerUpdate(float deltaTime) {
    IGameScreen* screen = GameScreen();
    if (!screen) return;
    const float duration =
        teams.IsAnyFinishHim() ? cachedTurnTimerFinishHimDuration : cachedTurnTimerDuration;
    TurnTimer += deltaTime;
    screen->SetTurnTimerFill((duration - TurnTimer) / duration, false);
    if (TurnTimer > duration && !IsMultiplayerSecondaryPlayer()) TimeOut();
    screen->SetIsTurnTimeRunningOut(duration - TurnTimer <= turnTimerClockAnimationDuration);
}

void Level::OnPause(bool) {
    if (!ArrowDragger || !ArrowDragger->IsPlayerDragging()) return;
    ArrowDragger->CancelTouch();
    MoveCameraForAim(0);
    ::ArrowDragger::OnStopTargetingAndNotShoot();  // the player may choose an ability again
}

void Level::CancelThrow() {
    if (ArrowDragger) {
        ArrowDragger->CancelTouch();
        ArrowDragger->SetIsDraggingEnabled(false);
    }
    for (const Ref<Character>& character : teams.ActiveCharacters()) {
        for (const Ref<WeaponGeneral>& weapon : inPlay.GetWeapons(character)) inPlay.RemoveWeapon(weapon);
        character->Held.clear();
        character->StopAimAnimation();
    }
}

void Level::TimeOut() {
    CancelThrow();
    if (Ref<Character> late = teams.ActiveCharacter()) late->TimeOutWithPrepareShooting();
    IsActiveForcedSwitchPlayerTimer = false;
    NextTurn(true);
}
