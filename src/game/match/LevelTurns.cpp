// The turns of a match, told in order by one routine, and the order of work in a physics step.

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "game/characters/Character.h"
#include "game/match/DistanceMarkController.h"
#include "game/match/IGameScreen.h"
#include "game/match/Level.h"
#include "game/weapons/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"

namespace {
constexpr float CAMERA_SPEED = 2500, LEAST_CAMERA_SECONDS = 0.1f, MOST_CAMERA_SECONDS = 0.6f,
                ZOOM_SECONDS = 0.4f;
constexpr float TURN_END_DELAY = 0.1f, SUICIDE_TURN_END_DELAY = 2.5f;
// From the shot on. Whatever gets lost in a turn, the match goes on.
constexpr float LONGEST_TURN = 25;
}  // namespace

void Level::NextTurn(bool switchArcher) {
    turns.Stop();
    if (!IsLevelFinished) turns = StartRoutine(PlayTurns(switchArcher));
}

// Turn after turn, until the match is decided.
Routine Level::PlayTurns(bool switchArcher) {
    for (;; switchArcher = isTurnable) {
        BeginTurn(switchArcher);
        co_await CameraMove();

        if (IsFatalityTarget(ActiveCharacter())) {
            co_await PlayFinishingTurn();
            if (!fatalityTarget->IsFinishHim) co_return;  // he falls now, and all look at him
        }
        const float healthBefore = InActiveCharactersHealthSum();
        if (!Guarded("the begin of a turn", [this] { PrepareActingTeam(); })) TurnFinished(TURN_END_DELAY);
        if (IsFatalityTarget(ActiveCharacter())) StartRoutine(FollowHeld());

        if (ShootingActiveCharacters().empty()) {
            co_await WaitWhileFrozen();
        } else {
            // Somebody aims, as long as he likes, and lets go.
            while (turn.shots == 0 && !IsCutShort(turn.shotDue)) co_await NextFrame();
        }
        // All that follows takes its time: flights, falls, fires, a finishing scene.
        const double latest = Clock::GameTime() + LONGEST_TURN;
        while (turnActiveActions > 0 && !IsCutShort(latest)) co_await NextFrame();

        if (turn.shots > 0 && !turn.pause && HasMissed(healthBefore)) ShowMissedEmotion();
        co_await EndTurn(latest);
    }
}

void Level::BeginTurn(bool switchArcher) {
    turn = {};
    TurnTimer = 0;

    for (const Ref<Character>& frozen : AliveFrozenCharacters()) frozen->SetIsFrozen(false);
    if (switchArcher) {
        SwitchActiveArcher();
    } else {
        for (const Ref<Character>& character : AliveInactiveCharacters()) character->UpdateColliders();
        for (const Ref<Character>& character : AliveActiveCharacters()) character->UpdateColliders();
    }

    SetCharactersDeflection();
    CreateObjectsForTurn();
    Host::Report("OnTurnStart", {{"team", numberPlayer}, {"pendingActions", turnActiveActions}});
    if (CanShowAbilitiesPanel()) OnPlayerTurnStart();
}

// The one in the middle aims; the others are a little off.
void Level::SetCharactersDeflection() {
    for (const Ref<Character>& character : ShootingActiveCharacters())
        if (character != ActiveCharacter()) character->Deflection = GetRandomDeflection();
}

void Level::SwitchActiveArcher() {
    if (numberPlayer != 1)
        numberPlayer = 1;
    else if (!Team(2).characters.empty())
        numberPlayer = 2;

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

Routine Level::CameraMove() {
    cameraFollowMode = CameraFollowMode::None;
    CameraTargetWeapon = nullptr;
    CameraTargetCharacter = nullptr;
    Ref<Character> acting = ActiveCharacter();
    if (!acting || !CameraController) co_return;
    if (IsFatalityExecutingReady()) {  // it shows both already, but for a second chance
        FrameLastBlow();
        co_return;
    }
    const float way = std::abs(DefaultCameraPositionForCharacter(acting).x - CameraController->Position().x);
    const float seconds = std::clamp(way / CAMERA_SPEED, LEAST_CAMERA_SECONDS, MOST_CAMERA_SECONDS);
    NavigateToCharacter(acting, seconds);
    CameraController->SetScaleWithDuration(cameraSettings.size, std::max(seconds, ZOOM_SECONDS));
    constexpr float ALL_BUT_THERE = 0.75f;      // whoever is quick may act by then
    co_await Seconds(seconds * ALL_BUT_THERE);  // also when something else has taken the camera away
}

void Level::RefreshActiveCharactersWeapons() {
    for (const Ref<Character>& character : AliveActiveCharacters())
        if (character) CreateWeapon(character, WeaponType::None);
    OverrideDamagesOfActingTeam();
    CameraTargetWeapon = nullptr;
}

void Level::OverrideDamagesOfActingTeam() {
    if (const auto& damage = numbers.sides[numberPlayer - 1].damage)
        OverrideDamages(AliveActiveCharacters(), *damage);
}

void Level::PrepareActingTeam() {
    RefreshActiveCharactersWeapons();
    for (const Ref<Character>& character : ShootingActiveCharacters())
        if (character && (!IsDeadBody(character) || IsFatalityTarget(character))) character->PrepareToTurn();
    IsActiveForcedSwitchPlayerTimer = true;
    if (Ref<Character> acting = ActiveCharacter(); acting && !acting->IsAI())
        OnCameraReachedPlayerOnTurnStart();
    if (!IsActiveFirstTeam()) OnEnemyTurnStart();
}

// Nobody can shoot. Those who are frozen are shown for a moment, in which the player's thaw.
Routine Level::WaitWhileFrozen() {
    if (AliveFrozenCharacters().empty()) co_return;
    if (IsActiveFirstTeam()) {
        for (const Ref<Character>& frozen : AliveFrozenCharacters()) frozen->Unfreeze();
        co_await Seconds(1);
    }
    co_await Seconds(1);
}

// A breath before the next turn. What begins in it is waited for too, and then comes another.
Routine Level::EndTurn(double latest) {
    float pause = turn.pause.value_or(TURN_END_DELAY);
    if (Ref<Character> acting = ActiveCharacter(); acting && acting->IsSuicide)
        pause = SUICIDE_TURN_END_DELAY;
    while (true) {
        CheckFatalityTarget();
        co_await Seconds(pause);
        if (turnActiveActions == 0 || Clock::GameTime() >= latest) break;
        while (turnActiveActions > 0 && Clock::GameTime() < latest) co_await NextFrame();
        pause = TURN_END_DELAY;
    }
    if (turnActiveActions > 0)
        Log::Warning("a turn has lasted too long, with {} pending actions; it ends now", turnActiveActions);
}

// More weapons than shooters leave the hands when a trick adds some.
bool Level::IsAllWeaponsReleased() const {
    return turn.shots > 0 &&
           turn.shots >= int(AliveActiveCharacters().size()) - int(AliveFrozenCharacters().size());
}
bool Level::IsMainBattleFinished() const {
    return IsLevelFinished || IsAllTeamArchersDefeated(CharacterFirst()) ||
           IsAllTeamArchersDefeated(CharacterSecond());
}
bool Level::CanShowAbilitiesPanel() const {
    return IsActiveFirstTeam() && !IsFatalityExecutingReady() && FirstCharactersHealthSum() > 0;
}
float Level::GetRandomDeflection() const {
    const float most = IsActiveFirstTeam() ? firstTeamDeflection : secondTeamDeflection;
    return Random().Number(-most, most);
}

void Level::EnableDragging() {
    if (IsActiveFirstTeam()) LetPlayerAim();
}

void Level::LetPlayerAim() {
    CharacterList shooting = ShootingActiveCharacters();
    const bool canAim = std::any_of(shooting.begin(), shooting.end(),
                                    [](const auto& c) { return c->IsPlayedHere() && !c->IsFinishHim; });
    if (canAim && ArrowDragger) ArrowDragger->SetIsDraggingEnabled(true);
}

void Level::TurnActionsChangeCount(int exchangeCount, const Component*) {
    if (isForceTurnsChangeDisabled && !IsMultiplayerSecondaryPlayer()) turnActiveActions += exchangeCount;
}

void Level::TurnFinished(float delay) {
    if (!turn.pause) turn.pause = delay;
}
bool Level::IsCutShort(double latest) const {
    return turn.pause || Clock::GameTime() >= latest;
}

bool Level::HasMissed(float healthBefore) const {
    return InActiveCharactersHealthSum() >= healthBefore;
}

void Level::ShowMissedEmotion() {
    Ref<Character> mocker = InactiveCharacter();
    if (IsFatalityExecutingReady() || !mocker || !mocker->BodyTransform()) return;
    const bool isLeft = IsFirstTeamCharacter(mocker);
    const float height = mocker->ShootBounds().Size().y * 0.55f;
    Vector3 place = mocker->BodyTransform()->Position() + Vector3(isLeft ? height : -height, height, 0);
    if (Ref<EffectsManager> effects = EffectsManager::InstanceIfExist())
        effects->ShowRandomMissedEmotionEffect(place, isLeft);
}

// One physics step. The match has no hook of its own.
void Level::UpdateLevel(float deltaTime) {
    if (IsActiveForcedSwitchPlayerTimer && isForcedSwitchPlayersEnabled)
        ForcePlayerSwitchTimerUpdate(deltaTime);
    if (distanceMarkController) distanceMarkController->Update();

    // Lists may grow and teams may change while they are walked.
    CharacterList everybody = ActiveCharacters();
    everybody.insert(everybody.end(), InactiveCharacters().begin(), InactiveCharacters().end());
    for (const Ref<Character>& character : everybody)
        if (character) Guarded("body", [&] { character->UpdateBody(deltaTime); });
    for (const Ref<Character>& character : everybody) {
        if (!character || character->IsAnimationPaused) continue;
        if (IsDeadBody(character) && !IsFatalityTarget(character)) continue;
        Guarded("animation", [&] { character->UpdateAnimations(deltaTime); });
    }

    StepWeapons(deltaTime);
    LetDodgersDuck();
    UpdateCameraFollow();

    if (!ArrowDragger) return;
    Ref<Character> acting = ActiveTeamCharacterAny();
    if (acting && acting->IsPlayedHere() && ArrowDragger->IsDraggingEnabled() &&
        !ArrowDragger->IsPlayerDragging())
        for (const Ref<Character>& character : AliveActiveCharacters())
            character->UpdateInactivityAnimation(deltaTime);
    ArrowDragger->CustomUpdate(deltaTime);
}

void Level::ForcePlayerSwitchTimerUpdate(float deltaTime) {
    IGameScreen* screen = GameScreen();
    if (!screen) return;
    const float duration = IsAnyFinishHim() ? cachedTurnTimerFinishHimDuration : cachedTurnTimerDuration;
    UpdateLevelWithForcedSwitchPlayer(deltaTime, duration);
    screen->SetIsTurnClockAwake(duration - TurnTimer <= turnTimerClockAnimationDuration);
}

void Level::UpdateLevelWithForcedSwitchPlayer(float deltaTime, float timerDuration) {
    TurnTimer += deltaTime;
    GameScreen()->SetTurnTimerFill((timerDuration - TurnTimer) / timerDuration, false);
    if (TurnTimer > timerDuration && !IsMultiplayerSecondaryPlayer()) TimeOut();
}

void Level::TimeOut() {
    if (ArrowDragger) {
        ArrowDragger->CancelTouch();
        ArrowDragger->SetIsDraggingEnabled(false);
    }
    if (Ref<Character> late = ActiveCharacter()) late->TimeOutWithPrepareShooting();
    // Nobody shoots what is in the hands now; the others get weapons of their own.
    for (const Ref<Character>& character : ActiveCharacters())
        for (const Ref<WeaponGeneral>& weapon : CharacterWeapons.Get(character)) RemoveWeapon(weapon);
    IsActiveForcedSwitchPlayerTimer = false;
    NextTurn(true);
}

// --- Pending actions

TurnAction::TurnAction(const Ref<Level>& newLevel, const Component* component)
    : level(newLevel), isHeld(true) {
    if (level) level->TurnActionsChangeCount(1, component);
}
TurnAction::TurnAction(TurnAction&& other) noexcept
    : level(other.level), isHeld(std::exchange(other.isHeld, false)) {}
TurnAction& TurnAction::operator=(TurnAction&& other) noexcept {
    if (this == &other) return *this;
    Release();
    level = other.level;
    isHeld = std::exchange(other.isHeld, false);
    return *this;
}
void TurnAction::Release() {
    if (!std::exchange(isHeld, false)) return;
    if (level) level->TurnActionsChangeCount(-1, nullptr);
}
