// The cycle of turns: who acts, how a turn begins, how its end is noticed, and the order of work in a physics
// step.

#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "game/characters/Character.h"
#include "game/flow/Managers.h"
#include "game/flow/campaign/Configurations.h"
#include "game/flow/campaign/StagesManager.h"
#include "game/flow/match/DistanceMarkController.h"
#include "game/flow/match/Level.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "ui/match/TurnTimer.h"
#include "ui/screens/IGameScreen.h"
#include "utils/Scheduler.h"

namespace {
constexpr float CAMERA_TO_ACTING_SECONDS = 0.75f;
constexpr float TURN_END_DELAY = 0.5f, SUICIDE_TURN_END_DELAY = 2.5f;
// After a release something must happen within this time, or the turn ends by itself.
constexpr float RELEASE_WATCH_SECONDS = 5;
// No turn lasts for ever, whatever got lost in it.
constexpr float LONGEST_TURN = 25;
}  // namespace

// With switchArcher false the same side acts again. This only prepares the turn and sends the
// camera off; weapons and the clock follow in OnCameraReachDestination.
void Level::NextTurn(bool switchArcher) {
    if (IsLevelFinished) return;
    TurnTimer = 0;
    WasWeaponsCreated = false;
    isWeaponReleased = false;  // a late end of the last turn's actions must not end this one
    isWaitingForRest = false;
    turnSeconds = 0;
    // Zero means that the watch is off: WatchTurn counts down only what is above zero.
    releaseWatch = 0;

    IGameScreen* screen = GameScreen();
    if (screen && Has(gameType, GameType::VSComputer | GameType::Tournament) && FirstTeamShotsCount == 1 &&
        CharacterFirst() && CharacterFirst() == ActiveCharacter())
        screen->ShowJollivenAnnouncer();

    for (const Ref<Character>& frozen : AliveFrozenCharacters()) frozen->SetIsFrozen(false);
    if (switchArcher) {
        SwitchActiveArcher();
    } else {
        // SwitchActiveArcher refreshes the colliders of both sides; as it is skipped here, that
        // has to be done separately.
        for (const Ref<Character>& character : AliveInactiveCharacters()) character->UpdateColliders();
        for (const Ref<Character>& character : AliveActiveCharacters()) character->UpdateColliders();
    }

    // This must follow the switch, because the shooters are now those of the side whose turn
    // begins.
    SetCharactersDeflection();
    CameraMove();
    CreateObjectsForTurn();
    Host::Report("OnTurnStart", {{"team", numberPlayer}, {"pendingActions", turnActiveActions}});
    if (IsActiveFirstTeam() && !IsFatalityExecutingReady() && FirstCharactersHealthSum() > 0)
        OnPlayerTurnStart();
}

// The one in the middle aims; the others are a little off.
void Level::SetCharactersDeflection() {
    for (const Ref<Character>& character : ShootingActiveCharacters())
        if (character != ActiveCharacter()) character->Deflection = GetRandomDeflection();
}

// Any number but 1 becomes 1, and 1 becomes 2 only if team 2 has characters. With an empty team 2
// the first team goes on acting, yet all the refreshing below still happens.
void Level::SwitchActiveArcher() {
    if (numberPlayer != 1)
        numberPlayer = 1;
    else if (!Team(2).characters.empty())
        numberPlayer = 2;

    // numberPlayer is already changed here, so these are the ones about to be shot at: they get
    // their passive abilities, while the acting side below has its dodge reset.
    for (const Ref<Character>& character : AliveInactiveCharacters()) {
        character->UpdateColliders();
        character->SetPassiveAbilities();
    }
    for (const Ref<Character>& character : AliveActiveCharacters()) {
        character->ResetDodgeAbility();
        character->UpdateColliders();
    }
    for (const Ref<Character>& character : AliveFrozenCharacters())
        if (!character->IsDead()) character->UpdateColliders();
    if (ArrowDragger) ArrowDragger->SetCharactersCount(int(ShootingActiveCharacters().size()));
    UpdateCenterCharacters();
    OnPlayerChanged(numberPlayer);
}

// Drops whatever the camera followed in the last turn before sending it to the acting character,
// so that an old weapon can't pull it away. Move and zoom take equally long and end together.
void Level::CameraMove() {
    cameraFollowMode = CameraFollowMode::None;
    CameraTargetWeapon = nullptr;
    CameraTargetCharacter = nullptr;
    NavigateToCharacter(ActiveCharacter(), CAMERA_TO_ACTING_SECONDS);
    if (CameraController)
        CameraController->SetScaleWithDuration(cameraSettings.size, CAMERA_TO_ACTING_SECONDS);
}

// The second half of a turn's start, run when the camera has arrived. After the end of the level
// it only shows the effect of a win, and a zero winEffectPosition means that there is none to
// show.
void Level::OnCameraReachDestination() {
    if (IsLevelFinished) {
        // The campaign may have moved on by now: what counts is whether the stage was won with this duel.
        if (winEffectPosition != Vector3(0))
            if (Ref<SceneObject> effect = CachedManagers()->CachedEffectsManager()->CreateEffect(
                    EffectType::StageCompleted, fxsTransform))
                effect->SetPosition(winEffectPosition);
        return;
    }
    if (IsFatalityTarget(ActiveCharacter())) {
        StartFinishing();
        if (!fatalityTarget->IsFinishHim) return;  // he falls now, and all look at him
    }

    // Weapons come before PrepareToTurn, so the characters already have them when they get ready.
    RefreshActiveCharactersWeapons();
    CharacterList shooting = ShootingActiveCharacters();
    for (const Ref<Character>& character : shooting)
        if (character && (!IsDeadBody(character) || IsFatalityTarget(character))) character->PrepareToTurn();
    // TimeOut clears this flag, so after a time-out the way of the camera doesn't use up the next
    // side's time.
    IsActiveForcedSwitchPlayerTimer = true;

    // The exchange empties the target, so one journey of the camera reports its arrival at most
    // once.
    if (Ref<CharacterBase> reached = std::exchange(cameraNavigateCharacterTarget, nullptr))
        if (!reached->IsAI()) OnCameraReachedPlayerOnTurnStart();
    if (shooting.empty()) {
        if (AliveFrozenCharacters().empty())
            TurnFinished(TURN_END_DELAY);  // nobody is left who could end it
        else
            StartRoutine(WaitWhileFrozen());
    }
    if (!IsActiveFirstTeam()) OnEnemyTurnStart();
}

// Lets a turn pass in which all who could shoot are frozen. The first team thaws after no wait and
// needs 1 + 1 + 0.5 = 2.5 s in all; the other side takes 1 + 0.5 = 1.5 s and thaws in NextTurn.
Routine Level::WaitWhileFrozen() {
    if (IsActiveFirstTeam()) {
        for (const Ref<Character>& frozen : AliveFrozenCharacters()) frozen->Unfreeze();
        co_await Seconds(1);
    }
    co_await Seconds(1);
    TurnFinished(TURN_END_DELAY);
}

// Works once a turn: WasWeaponsCreated blocks a repeat until NextTurn or TimeOut clears it.
void Level::RefreshActiveCharactersWeapons() {
    if (WasWeaponsCreated) return;
    CharacterList acting = AliveActiveCharacters();
    for (const Ref<Character>& character : acting)
        if (character) CreateWeapon(character, WeaponType::None);
    if (Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager())
        OverrideDamages(acting,
                        IsActiveFirstTeam() ? campaign->DamageOverride() : campaign->EnemyDamageOverride());
    CameraTargetWeapon = nullptr;
    isWeaponReleased = false;
    weaponReleased = 0;
    // The measure for a miss. If the opponents have 100 now and 80 when all is quiet, the shot has
    // hit; with 100 or more it has missed.
    lastHealthValue = InActiveCharactersHealthSum();
    WasWeaponsCreated = true;
}

// The base lets only the first team aim; kinds of duel with other rules override this.
void Level::EnableDragging() {
    if (IsActiveFirstTeam()) LetPlayerAim();
}

// One shooter who is played here and isn't marked IsFinishHim is enough. This only switches
// dragging on, never off.
void Level::LetPlayerAim() {
    CharacterList shooting = ShootingActiveCharacters();
    const bool canAim = std::any_of(shooting.begin(), shooting.end(),
                                    [](const auto& c) { return c->IsPlayedHere() && !c->IsFinishHim; });
    if (canAim && ArrowDragger) ArrowDragger->SetIsDraggingEnabled(true);
}

// Changes count only while isForceTurnsChangeDisabled is true, and not on the secondary player's
// side of a multiplayer match. A positive number adds pending actions, a negative one takes them
// away.
void Level::TurnActionsChangeCount(int exchangeCount, const Component*) {
    if (!isForceTurnsChangeDisabled || IsMultiplayerSecondaryPlayer()) return;
    SetTurnActiveActions(turnActiveActions + exchangeCount);
}

// The normal end of a turn is noticed here, when the count changes to 0. Setting 0 again does
// nothing, so one rest can't end the turn twice.
void Level::SetTurnActiveActions(int count) {
    if (count == turnActiveActions) return;
    turnActiveActions = count;
    if (count != 0 || Scene::IsClosing()) return;
    // TurnFinished has already run for this turn and found actions pending, so the turn ends now
    // without another check for a miss.
    if (std::exchange(isWaitingForRest, false)) return TurnFinished(TURN_END_DELAY);
    // Before the release a return to 0 means nothing, and while isWeaponActive is true an end is
    // already on its way.
    if (!isWeaponReleased || isWeaponActive) return;

    // All is quiet again: nobody hurt means that the shot has missed.
    const bool isMissed = InActiveCharactersHealthSum() >= lastHealthValue && !IsFatalityExecutingReady();
    if (isMissed && InactiveCharacter()) ShowMissedEmotion(IsFirstTeamCharacter(InactiveCharacter()));
    TurnFinished(TURN_END_DELAY);
}

// Needs an inactive character, which the caller checks. For shoot bounds 2 high the effect appears
// 2.4 above the body and 2.4 to the side, towards positive x if isLeft, otherwise towards negative
// x.
void Level::ShowMissedEmotion(bool isLeft) {
    Ref<Character> mocker = InactiveCharacter();
    if (!mocker->BodyTransform()) return;
    const float height = mocker->ShootBounds().Size().y * 1.2f;
    Vector3 place = mocker->BodyTransform()->Position() + Vector3(isLeft ? height : -height, height, 0);
    if (Ref<EffectsManager> effects = CachedManagers()->CachedEffectsManager())
        effects->ShowRandomMissedEmotionEffect(place, isLeft);
}

// Several places may ask for the end of one turn. The first call sets isWeaponActive, and further
// calls are ignored until the delay is over.
void Level::TurnFinished(float delay) {
    if (IsLevelFinished || isWeaponActive) return;
    // A suicide replaces the delay of the caller, whatever it was.
    if (Ref<Character> acting = ActiveCharacter(); acting && acting->IsSuicide)
        delay = SUICIDE_TURN_END_DELAY;
    isWeaponActive = true;
    CheckFatalityTarget();
    auto next = [this] {
        // Cleared before the decision: if the turn has to wait, SetTurnActiveActions calls
        // TurnFinished again, which would return at once with the flag still set.
        isWeaponActive = false;
        // Something has begun meanwhile: the turn ends when that is over too.
        isWaitingForRest = turnActiveActions > 0 && turnSeconds < LONGEST_TURN;
        // With 2 actions pending at 10 s the turn waits for them; at 25 s or later the next turn
        // starts in spite of them.
        if (!isWaitingForRest) NextTurn(isTurnable);
    };
    Scheduler::Instance()->CallMethodWithDelay(this, next, delay, false);
}

// One physics step. The match has no hook of its own.
void Level::UpdateLevel(float deltaTime) {
    WatchTurn(deltaTime);
    // This may end in TimeOut and switch the sides at once, so the acting character is looked up
    // further down, after it.
    if (IsActiveForcedSwitchPlayerTimer && isForcedSwitchPlayersEnabled)
        ForcePlayerSwitchTimerUpdate(deltaTime);
    if (distanceMarkController) distanceMarkController->Update();

    // Lists may grow and teams may change while they are walked.
    CharacterList everybody = ActiveCharacters();
    everybody.insert(everybody.end(), InactiveCharacters().begin(), InactiveCharacters().end());
    // Bodies are updated for all, the dead and the paused included; only the animations below
    // leave those out.
    for (const Ref<Character>& character : everybody)
        if (character) Guarded("body", [&] { character->UpdateBody(deltaTime); });
    for (const Ref<Character>& character : everybody) {
        if (!character || character->IsAnimationPaused) continue;
        if (IsDeadBody(character) && !IsFatalityTarget(character)) continue;
        Guarded("animation", [&] { character->UpdateAnimations(deltaTime); });
    }

    // Weapons queued for removal go first, so that the updates below don't move them once more.
    RemoveWeapons(RemovedWeapons);
    RemoveWeapons(removedEmittedWeapons);
    UpdateWeapons(Weapons, deltaTime);
    UpdateWeapons(EmittedWeapons, deltaTime);
    UpdateEmittedObjects(deltaTime);
    // Comes after the weapons, so the camera follows their places of this step.
    UpdateCameraFollow();

    if (!ArrowDragger) return;
    Ref<Character> acting = ActiveTeamCharacterAny();
    // Only those who could aim but don't get the animation of inactivity; a drag in progress stops
    // these updates.
    if (acting && acting->IsPlayedHere() && ArrowDragger->IsDraggingEnabled() &&
        !ArrowDragger->IsPlayerDragging())
        for (const Ref<Character>& character : AliveActiveCharacters())
            character->UpdateInactivityAnimation(deltaTime);
    ArrowDragger->CustomUpdate(deltaTime);
}

// What should never be needed: a turn whose actions got lost ends in the normal way, and says so.
void Level::WatchTurn(float deltaTime) {
    if (IsLevelFinished || isWeaponActive) return;
    // Counts only between WatchRelease and the moment when isWeaponReleased is set. If actions are
    // pending when the time is up, the turn isn't ended here.
    if (releaseWatch > 0 && !isWeaponReleased) {
        releaseWatch -= deltaTime;
        if (releaseWatch <= 0 && turnActiveActions == 0) {
            Log::Warning("nothing left the hands; the turn ends");
            return TurnFinished(TURN_END_DELAY);
        }
    }
    // Time spent aiming doesn't count towards LONGEST_TURN: turnSeconds grows only after the
    // release or while waiting for rest.
    if (!isWeaponReleased && !isWaitingForRest) return;
    turnSeconds += deltaTime;
    if (turnSeconds < LONGEST_TURN) return;
    Log::Warning("a turn has lasted {} s with {} pending actions; it ends now", LONGEST_TURN,
                 turnActiveActions);
    // As turnSeconds has reached the limit, the delayed step in TurnFinished won't wait for rest
    // again and goes straight to NextTurn.
    TurnFinished(TURN_END_DELAY);
}

void Level::WatchRelease() {
    releaseWatch = RELEASE_WATCH_SECONDS;
}

// Without a screen the clock stands still, as TurnTimer grows only further down.
void Level::ForcePlayerSwitchTimerUpdate(float deltaTime) {
    IGameScreen* screen = GameScreen();
    if (!screen) return;
    // Chosen anew in each step, so the limit may change in the middle of a turn while the time
    // already used stays.
    const float duration = IsAnyFinishHim() ? cachedTurnTimerFinishHimDuration : cachedTurnTimerDuration;
    UpdateLevelWithForcedSwitchPlayer(deltaTime, duration);
    if (!screen->TurnTimer()) return;
    // The clock wakes near the end.
    const bool isAsleep = duration - TurnTimer > turnTimerClockAnimationDuration;
    // With a duration of 20 and an animation of 5 the clocks sleep until TurnTimer reaches 15.
    // After a time-out in this same step TurnTimer is 0, and they sleep again.
    for (const Ref<Skeleton>& clock : screen->TurnTimer()->ClockAnimations()) clock->SetManual(isAsleep);
}

// The caller has checked that there is a screen. After 5 of 20 s the fill is 15 / 20 = 0.75. The
// secondary player's clock runs too, but never calls TimeOut.
void Level::UpdateLevelWithForcedSwitchPlayer(float deltaTime, float timerDuration) {
    TurnTimer += deltaTime;
    GameScreen()->SetTurnTimerFill((timerDuration - TurnTimer) / timerDuration, false);
    if (TurnTimer > timerDuration && !IsMultiplayerSecondaryPlayer()) TimeOut();
}

// Passes the turn on at once, without TurnFinished and its delay, and switches sides whatever
// isTurnable says. The touch is cancelled first, so a finger still down can't release a weapon
// afterwards.
void Level::TimeOut() {
    if (ArrowDragger) {
        ArrowDragger->CancelTouch();
        ArrowDragger->SetIsDraggingEnabled(false);
    }
    // Has to come before SwitchActiveArcher, while ActiveCharacter is still the one who was late.
    if (Ref<Character> late = ActiveCharacter()) late->TimeOutWithPrepareShooting();
    // Nobody shoots what is in the hands now; the others get weapons of their own.
    for (const Ref<Character>& character : ActiveCharacters())
        for (const Ref<WeaponGeneral>& weapon : CharacterWeapons.Get(character)) RemoveWeapon(weapon);
    // Lets RefreshActiveCharactersWeapons create weapons for the new side when the camera arrives.
    WasWeaponsCreated = false;
    SwitchActiveArcher();
    CameraMove();
    CreateObjectsForTurn();
    TurnTimer = 0;
    IsActiveForcedSwitchPlayerTimer = false;
}
