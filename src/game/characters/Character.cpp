// A fighter's turn: greeting, drawing the bow, aiming, the shot.

#include "game/characters/Character.h"

#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/MatchDirector.h"
#include "game/TurnAction.h"
#include "game/WeaponType.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterEquipment.h"
#include "game/characters/CharacterNameType.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/characters/Teams.h"
#include "game/characters/WeaponAnchor.h"
#include "utils/Scheduler.h"

REGISTER(Character)

using Cache = CharacterAnimationCache;

namespace {
// The "aim" animation covers these angles evenly, in degrees.
constexpr float LOWEST_AIM = -57, AIM_RANGE = 146;
constexpr float AIM_BEGIN = 0.2f;            // seconds into "aim" at which a visible movement starts
constexpr float DRAWN_TIME = 0.9f;           // seconds into the draw animation: the bow is drawn
constexpr float SWING_BACK_TIME = 0.62f;     // seconds into the draw animation: the arm begins to swing back
constexpr float DRAW_BLEND_SECONDS = 0.15f;  // into the draw animation, when the computer aims
constexpr float LET_GO_SECONDS = 0.5f;       // to fade out the aim
constexpr float THROW_SECONDS = 0.1f;        // to fade out the wind-up
}  // namespace

void Character::OnEnable() {
    CharacterBase::OnEnable();
    UpdateWeaponReleasePosition();
    animationRandomGap = Random().Number(0, ANIMATION_RANDOM_AMPLITUDE);
    Subscribe(Match::OnAbilityActivated, &Character::StartPlayerGetSkillAnimation);
    Subscribe(Match::OnPlayerChanged, &Character::UpdateCollidersOnPlayerChange);
}

void Character::Init(const Ref<Match>& newLevel, float forcedHealth) {
    CharacterBase::Init(newLevel, forcedHealth);
    if (Ref<WeaponAnchor> anchor = arrowAnchorTransform ? arrowAnchorTransform->Get<WeaponAnchor>() : nullptr)
        anchor->SetSkeleton(skeletonAnimation);
}

// ---------------------------------------------------------------- team, weapons

bool Character::IsFirstTeam() const {
    return level && level->teams.IsFirstTeamCharacter(this);
}
int Character::ShotsCount() const {
    return IsFirstTeam() ? level->FirstTeamShotsCount : level->SecondTeamShotsCount;
}
bool Character::IsFatalityTarget() const {
    return level && level->teams.IsFatalityTarget(this);
}
Rect Character::ShootBounds() const {
    const Vector2 place = Flat(Position());
    return {shootBounds.min + place, shootBounds.max + place};
}

void Character::UpdateWeaponReleasePosition() {
    weaponReleasePosition = {37, 155, 0};
    if (characterType == ::CharacterType::Beefy) weaponReleasePosition = {77, 194, 0};
    if (characterType == ::CharacterType::Plumpy) weaponReleasePosition = {49, 149, 0};
}

Ref<SceneObject> Character::WeaponAnchorTransform(WeaponLaunchType kind) const {
    return kind == WeaponLaunchType::Bow ? arrowAnchorTransform : handAnchorTransform;
}

Vector3 Character::WeaponReleasePosition(WeaponLaunchType kind) const {
    if (kind != WeaponLaunchType::Hand) return WeaponAnchorTransform(kind)->Position();
    Vector3 release = weaponReleasePosition;
    if (isFlipped) release.x = -release.x;
    return Position() + release;
}

Character::Equipment Character::HeldWeapons() const {
    const bool areAllThere =
        std::all_of(Held.begin(), Held.end(), [](const auto& weapon) { return bool(weapon); });
    return areAllThere ? Held : Equipment();
}

void Character::ShowHeldWeapons() {
    if (IsFrozen()) return;
    for (const Ref<CharacterEquipment>& weapon : HeldWeapons()) weapon->SetIsWeaponVisible(true);
}

WeaponLaunchType Character::LaunchType() const {
    const Equipment weapons = HeldWeapons();
    return weapons.empty() ? WeaponLaunchType::None : weapons.front()->LaunchType();
}

// ---------------------------------------------------------------- the turn begins

void Character::PrepareToTurn() {
    if (IsDead()) {
        if (!IsFinishHim)
            Dead(false);
        else if (!std::exchange(isPreparedForFatality, true))
            GetUp();
    }
    if (fall.IsGettingUpScheduled() && (!IsDead() || IsFinishHim)) GetUp();
    if (IsFinishHim || IsDead()) return;

    if (!hasGreated && level->IsTurnable()) {
        hasGreated = true;
        if (!IsAI()) OnReadyToAim();  // players can aim before the greeting is over
        Later(this, animationRandomGap, [this] {
            if (IsDead() || hasTakenAim) return;
            if (animationCache->CurrentAnimation() == "stand_up")
                return BeginCharge(false);  // knocked over before his first turn
            if (IsFirstTeam() || !level->CurrentSettings().sides[1].abilities.IsEmpty())
                StartEnemyGetSkillAnimation();
            else
                StartGreetingAnimation();
        });
    } else if (!level->IsLevelFinished) {
        StartOnTurnBeginAnimations();
    }
}

void Character::StartGreetingAnimation() {
    inactivityTime = 0;
    const bool isGreeting =
        animationCache->SetAnimation(CharacterAnimationType::Spawn, 50, CharacterAnimationType::None);
    if (!isGreeting && level->IsTurnable()) BeginCharge(false);
}

void Character::StartOnTurnBeginAnimations() {
    CharacterAnimationType emote = CharacterAnimationType::EmoteTaunt;
    if (lastTurnDamageAmount > 1) emote = CharacterAnimationType::EmoteAnger;
    if (health < 0.3f * initialHealth) emote = CharacterAnimationType::EmoteScare;
    // With a chance of 0, SetAnimation still plays the emote one time in a hundred.
    const bool isPlaying = animationCache->CurrentAnimation() != "stand_up" &&
                           animationCache->SetAnimation(emote, 0, CharacterAnimationType::None);
    BeginCharge(isPlaying);
    lastTurnDamageAmount = 0;
}

void Character::StartEnemyGetSkillAnimation() {
    if (!level || !level->teams.IsInActiveTeam(this)) return;
    if (IsGettingUp()) return BeginCharge(false);
    PlayGetSkillAnimation();
    if (!level->IsTurnable()) return;
    isWaitDrag = true;
    Later(this, skeletonAnimation->DurationOf(animationCache->CurrentAnimation()), [this] {
        if (isWaitDrag) BeginCharge(false);
    });
}

void Character::StartPlayerGetSkillAnimation(AbilityType) {
    if (level && IsFirstTeam() && level->teams.IsActiveFirstTeam() && !IsDead() && !IsFrozen())
        StartEnemyGetSkillAnimation();
}

void Character::BeginCharge(bool isNeedToAdd) {
    inactivityTime = 0;
    isWaitDrag = false;
    const std::string draw = animationCache->DrawAnimation(LaunchType());
    if (isNeedToAdd) {
        Queue(Cache::BODY_TRACK, draw, false);
    } else if (animationCache->CurrentAnimation() == "stand_up") {
        skeletonAnimation->Playing(Cache::BODY_TRACK)->OnComplete.Connect(this, [this, draw] {
            Play(Cache::BODY_TRACK, draw, false);
        });
    } else {
        skeletonAnimation->SetBonesToRest();
        Play(Cache::BODY_TRACK, draw, false);
    }
    OnReadyToAim();
}

// ---------------------------------------------------------------- the aim

// Aim assist for the finishing throw: bends the aim towards the victim, more so the closer it would pass him.
static void AssistAim(Vector3 target, Vector3 from, ShootingInfo& aim) {
    constexpr float FARTHEST = 500;
    const std::optional<float> height = ShootingInfoUtility::GetHeightAt(target.x, from, aim);
    const float miss = height ? *height - target.y : FARTHEST;
    if (std::abs(miss) >= FARTHEST) return;
    target.y += miss * std::abs(miss) / FARTHEST;
    const ShootingInfo drawn = ShootingInfoUtility::GetShootingInfoByAngle(from, target, aim.angle);
    if (drawn.angle == aim.angle) aim.velocity = drawn.velocity;
}

// Jumps to that time of the draw animation, whatever the fighter is doing. Only getting up is finished first.
void Character::PlayDrawFrom(float time, float blendSeconds) {
    drawRoutine = StartRoutine([this, time, blendSeconds]() -> Routine {
        while (IsGettingUp()) co_await NextFrame();
        const std::string draw = animationCache->DrawAnimation(LaunchType());
        if (draw.empty() || IsInRagdoll()) co_return;
        if (blendSeconds == 0) skeletonAnimation->SetBonesToRest();
        Ref<TrackEntry> entry = skeletonAnimation->Play(Cache::BODY_TRACK, draw, false);
        entry->time = time;
        entry->blendTime = blendSeconds;
        ShowHeldWeapons();
    });
}

// Returns where the arrow starts and the trajectory's dots begin: at the drawn bow, before the shot animation
// moves it. Empty until the bow is drawn.
std::optional<Vector3> Character::PlaceOfDrawnBow() const {
    const Ref<TrackEntry> draw = skeletonAnimation->Playing(Cache::BODY_TRACK);
    const bool isDrawn = LaunchType() == WeaponLaunchType::Bow && draw && draw->time > DRAWN_TIME &&
                         draw->Animation() == animationCache->DrawAnimation(WeaponLaunchType::Bow);
    return isDrawn ? std::optional(WeaponReleasePosition(WeaponLaunchType::Bow)) : std::nullopt;
}

void Character::SetCurrentAngleAndVelocity(const ShootingInfo& info, float, bool isAnimated) {
    ShootingInfo aim = info;
    if (Ref<Character> held =
            level && level->teams.IsFatalityExecutingReady() ? level->teams.GetFinishHimCharacter() : nullptr)
        AssistAim(held->BodyTransform()->Position(), WeaponReleasePosition(LaunchType()), aim);
    if (aim.angle > 90) aim.angle -= 360;
    SetIsFlipped(aim.angle < -90);
    if (isFlipped) aim.angle = -180 - aim.angle;
    aim.angle += Deflection;
    if (IsFrozen()) return;
    if (isAnimated) PlayDrawFrom(SWING_BACK_TIME, DRAW_BLEND_SECONDS);  // skips most of the draw animation
    UpdateAimingAnimationWithRatioAndAngle(aim.ratio, aim.angle, isAnimated);
    const std::optional<Vector3> drawnAt = PlaceOfDrawnBow();
    for (const Ref<CharacterEquipment>& weapon : HeldWeapons())
        weapon->SetShootingInfo(WeaponAnchorTransform(weapon->LaunchType())->Position(), aim, false, drawnAt);
    WindUp(isAnimated ? 1 : aim.ratio, isAnimated);
}

void Character::UpdateAimingAnimationWithRatioAndAngle(float, float angle, bool isAnimated) {
    if (!skeletonAnimation->Has("aim")) return;
    Ref<TrackEntry> aim = skeletonAnimation->Play(Cache::AIM_TRACK, "aim", false);
    const float time = std::max((angle - LOWEST_AIM) / AIM_RANGE * aim->Duration(), 0.f);
    aim->time = isAnimated ? AIM_BEGIN : time;
    aim->endTime = time;
}

// A throw is wound up during the last third of the pull; a spear is raised over the head from the beginning.
void Character::WindUp(float ratio, bool isAnimated) {
    const std::vector<Ref<CharacterEquipment>> weapons = HeldWeapons();
    const bool isSpear = !weapons.empty() && WeaponAnchor::IsSpear(*weapons.front());
    const char* animation = isSpear ? "wind_spear" : "wind";
    if (LaunchType() != WeaponLaunchType::Hand || !skeletonAnimation->Has(animation)) return;
    const float from = isSpear ? 0 : 2 / 3.f;
    Ref<TrackEntry> wind = skeletonAnimation->Play(Cache::WIND_UP_TRACK, animation, false);
    wind->endTime = std::clamp((ratio - from) / (1 - from), 0.f, 1.f) * wind->Duration();
    wind->time = isAnimated ? 0 : wind->endTime;
}

// If the player doesn't aim for a while, the fighter lowers his arms, and keeps them down until the player
// aims again.
void Character::UpdateInactivityAnimation(float deltaTime) {
    inactivityTime = IsGettingUp() ? 0 : inactivityTime + deltaTime;
    if (isWaitDrag || inactivityTime <= animationRandomGap + INACTIVITY_TIME) return;
    inactivityTime = 0;
    using Type = CharacterAnimationType;
    if (!animationCache->SetAnimation(Type::IdleVariant, 50, Type::IdleVariant)) return;
    StopAimAnimation();
    isWaitDrag = true;
}

void Character::StopAimAnimation() {
    skeletonAnimation->FadeOut(Cache::AIM_TRACK, LET_GO_SECONDS);
    skeletonAnimation->FadeOut(Cache::WIND_UP_TRACK, LET_GO_SECONDS);
}

// Called when the player begins to aim. Ends whatever animation the fighter plays, such as a greeting or a
// taunt.
void Character::UserAimingActionDetected() {
    hasTakenAim = true;
    inactivityTime = 0;
    const std::string draw = animationCache->DrawAnimation(LaunchType());
    const bool wasWaiting = std::exchange(isWaitDrag, false);
    const bool isDrawing = animationCache->CurrentAnimation() == draw;
    if (!isDrawing || wasWaiting) PlayDrawFrom(DRAWN_TIME, 0);
}

void Character::PlayTwitchAnimation(bool isTired) {
    if (LaunchType() != WeaponLaunchType::Bow) return;
    if (isTired)
        Play(Cache::WIND_UP_TRACK, "bow_draw_shaking", true);
    else
        skeletonAnimation->FadeOut(Cache::WIND_UP_TRACK, THROW_SECONDS);
}

// ---------------------------------------------------------------- the shot

void Character::PlayReleaseAnimation() {
    drawRoutine.Stop();
    if (IsGettingUp()) {  // the fighter throws as soon as he stands
        StartRoutine([this, untilHeHas = TurnAction(level, this)]() mutable -> Routine {
            while (IsGettingUp()) co_await NextFrame();
            if (!IsInRagdoll()) PlayReleaseAnimation();
            while (isShotPending) co_await NextFrame();
        });
        return;
    }
    const std::string shot = animationCache->ShotAnimation(LaunchType());
    if (!shot.empty()) {
        isShotPending = true;
        // The weapons leave the hands even when another animation cuts this one short.
        skeletonAnimation->Play(Cache::BODY_TRACK, shot, false)->OnEnd.Connect(this, [this] {
            if (isShotPending) Launch();
        });
    }
    skeletonAnimation->FadeOut(Cache::AIM_TRACK, LET_GO_SECONDS);
    skeletonAnimation->FadeOut(Cache::WIND_UP_TRACK, THROW_SECONDS);
    Queue(Cache::BODY_TRACK, animationCache->IdleAnimation(), true);
}

void Character::Launch() {
    isShotPending = false;
    if (IsFrozen() || IsDead()) return;
    for (const Ref<CharacterEquipment>& weapon : HeldWeapons()) {
        weapon->PrepareBeforeShoot(this);
        weapon->Shoot();
    }
}

void Character::AnimationState_Event(const std::string& name) {
    if (!level) return;
    if (name == "Spawn_End") {
        if (level->IsTurnable() && !IsDead()) BeginCharge(false);
    } else if (name == "Weapon_Visible") {
        ShowHeldWeapons();
    } else if (name == "Shot_End") {
        Launch();
        StartRandomAfterShootingAnimation();
    }
}

// ---------------------------------------------------------------- moods

// Waits until the shot animation is over, so that its follow-through isn't cut off.
void Character::StartRandomAfterShootingAnimation() {
    Ref<TrackEntry> shot = skeletonAnimation->Playing(Cache::BODY_TRACK);
    if (!shot || !level->IsDuel()) return;
    shot->OnComplete.Connect(this, [this] {
        animationCache->SetAnimation(CharacterAnimationType::IdleVariant, 30,
                                     CharacterAnimationType::IdleVariant);
    });
}

void Character::PlayRandomizedIdleAnimation() {
    Later(this, animationRandomGap, [this] { PlayIdleAnimation(); });
}
void Character::PlayRandomizedWinAnimation() {
    Later(this, animationRandomGap, [this] { PlayWinAnimation(); });
}

void Character::PlayHappyAnimation() {
    Later(this, animationRandomGap, [this] {
        Play(Cache::BODY_TRACK, winningAnimationName, false);
        if (winningAnimationName.empty())
            SetAnimation(Cache::BODY_TRACK, "win", true);
        else
            AddAnimation(Cache::BODY_TRACK, "win", true);
    });
}

void Character::TimeOutWithPrepareShooting() {
    animationCache->SetAnimation(CharacterAnimationType::EmoteAnger, 100, CharacterAnimationType::Idle);
}

void Character::SetAnimationWithType(CharacterAnimationType type, float probability) {
    const std::string current = animationCache->CurrentAnimation();
    if (!IsInRagdoll() && (current.empty() || current == animationCache->IdleAnimation()))
        animationCache->SetAnimation(type, probability, CharacterAnimationType::Idle);
}

// Moves only arms and face, so that the fighter is as easy to hit as before.
void Character::Flinch() {
    if (IsInRagdoll() || animationCache->CurrentAnimation() != animationCache->IdleAnimation()) return;
    Play(Cache::BODY_TRACK, "flinch", false);
    Queue(Cache::BODY_TRACK, animationCache->IdleAnimation(), true);
}
