// A fighter's health, and how he takes hits.

#include "game/characters/CharacterBase.h"

#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "game/GameTime.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/characters/BodyParts.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/characters/DamageFactors.h"
#include "game/characters/MaskManager.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"
#include "game/world/AmountFx.h"
#include "game/world/GUIEffectController.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

REGISTER(CharacterBase)

namespace {
constexpr float LEAST_HEALTH = 1;           // below that, a fighter is dead: the bar would look empty
constexpr float DAMAGE_SUM_SECONDS = 0.3f;  // seconds in which small amounts of damage are summed up
constexpr float HIT_STOP_PER_DAMAGE = 0.004f, LONGEST_HIT_STOP = 0.16f;  // seconds
// Share of a weapon's collision force that pushes the body, sideways and upwards.
constexpr float SIDEWAYS_SHARE = 0.4f, UPWARDS_SHARE = 0.3f;
constexpr float MOST_COLLISION_FORCE = 530;  // limit of that force: more would throw fighters out of the duel
constexpr float BURST_CENTRE_RADIUS = 80;    // units

// Factor for how far hits throw a fighter: heavy fighters topple rather than fly.
float LightnessOf(CharacterType type) {
    switch (type) {
        case CharacterType::Beefy:
            return 0.9f;
        case CharacterType::Plumpy:
            return 0.85f;
        case CharacterType::BigPlumpy:
            return 0.7f;
        default:
            return 1;
    }
}

// The comrades of a fighter who was hit react one after the other: the nearest gets a fright, the others
// shake their fists at the thrower, or hang their heads if he is dead.
void PlayTeamReactions(const Match& level, CharacterBase& struck) {
    constexpr float NEARBY = 500, SECONDS_BETWEEN = 0.2f;
    const float x = struck.Position().x;
    // The active team doesn't react: its fighters are busy with their own turn.
    auto canReact = [](const Ref<Character>& one) {
        return !one->IsDead() && !one->IsInRagdoll() && !one->IsGettingUp() && !one->IsFrozen() &&
               !one->GetLevel()->teams.IsInActiveTeam(one);
    };
    std::vector<Ref<Character>> comrades;
    for (const Ref<Character>& one : level.teams.TeamMembersOf(&struck))
        if (one.Get() != &struck && canReact(one) && std::abs(one->Position().x - x) < NEARBY)
            comrades.push_back(one);
    std::stable_sort(comrades.begin(), comrades.end(), [x](const auto& a, const auto& b) {
        return std::abs(a->Position().x - x) < std::abs(b->Position().x - x);
    });
    using Emote = CharacterAnimationType;
    Emote emote = Emote::EmoteScare;
    float delay = 0;
    for (const Ref<Character>& one : comrades) {
        Later(one, delay, [one, emote, canReact] {
            CharacterAnimationCache& animations = one->AnimationCache();
            if (canReact(one) && animations.CurrentAnimation() != animations.AnimationByType(emote))
                animations.SetAnimation(emote, 100, Emote::Idle);
        });
        emote = struck.IsDead() ? Emote::Lose : Emote::EmoteAnger;
        delay += SECONDS_BETWEEN;
    }
}

// A weapon stuck in the hat knocks nobody over.
bool IsStuckInHat(const CollisionInfo& hit) {
    return BodyPartsHelper::TypeByName(hit.boneName) == BodyPartsType::BodyPartsTypeHat &&
           (hit.knockback == KnockbackType::Stab || hit.knockback == KnockbackType::Cut);
}

DecalType WoundBy(PeriodicalDamageType type) {
    if (type == PeriodicalDamageType::None) return DecalType::Blood;
    return type == PeriodicalDamageType::Acid ? DecalType::Acid : DecalType::Scorch;
}

}  // namespace

CharacterBase::CharacterBase() {
    type = LevelObjectType::Character;
}
CharacterBase::~CharacterBase() = default;

// ---------------------------------------------------------------- life

void CharacterBase::OnWake() {
    if (!skeletonAnimation) return;
    Ref<SceneObject> root = skeletonAnimation->Object().Find(FollowBonesRootName);
    if (!root) return;
    followBones = root->GetAllBelow<BoneFollower>(true);
    partsColliders = root->GetAllBelow<Collider>(true);
    // Each fighter idles at a random speed, or a whole team would breathe in step.
    skeletonAnimation->OnStart.Connect(this, [](TrackEntry* entry) {
        constexpr float SLOWEST = 0.75f, FASTEST = 1.25f;
        if (entry->loop && entry->Animation() == "idle")
            entry->speed = CosmeticRandom().Number(SLOWEST, FASTEST);
    });
}

void CharacterBase::OnEnable() {
    animationCache = std::make_unique<CharacterAnimationCache>(skeletonAnimation);
    if (skeletonAnimation) Subscribe(skeletonAnimation->OnEvent, &CharacterBase::AnimationState_Event);
    if (fatalityManager)
        Subscribe(fatalityManager->OnFatalityEnd, &CharacterBase::FatalityManager_OnFatalityEnd);
    Subscribe(Match::OnPlayerChanged, &CharacterBase::Level_OnPlayerChanged);
    Subscribe(Match::OnAbilityActivated, &CharacterBase::ActivateAbilities);
}

void CharacterBase::Init(const Ref<Match>& newLevel, float forcedHealth) {
    level = newLevel;
    InitHealth(forcedHealth);
    if (fatalityManager) fatalityManager->Init(level);
}

// Lifts the whole skeleton while the fighter gets up. Otherwise his hands and feet would pass through the
// ground.
static void KeepAboveGround(const CharacterBase& fighter) {
    constexpr float MOST_IN_A_STEP = 6;  // units; otherwise a fighter twitching from a shock would leap
    if (fighter.IsInRagdoll()) return;
    const Skeleton& puppet = *fighter.SkeletonAnimation();
    float lowest = 0;
    if (puppet.PlayingName(CharacterAnimationCache::BODY_TRACK) == "stand_up")
        for (const char* bone : {"hand_l", "hand_r", "shin_l", "shin_r", "foot_l", "foot_r"})
            lowest = std::min(lowest, puppet.BonePosition(puppet.Bone(bone)).y);
    const float lift = puppet.Object().LocalPosition().y;
    const float next = lift + std::clamp(-lowest - lift, -MOST_IN_A_STEP, MOST_IN_A_STEP);
    if (next != lift) puppet.Object().SetLocalPosition({0, next, 0});
}

void CharacterBase::UpdateAnimations(float deltaTime) {
    skeletonAnimation->Step(deltaTime);
    KeepAboveGround(*this);
    if (fatalityManager) fatalityManager->UpdateFatality(deltaTime);
    if (damageHandler) damageHandler->UpdateHandler(deltaTime);
}

Ref<CharacterDamageHandler> CharacterBase::DamageHandler() {
    if (!damageHandler && damageHandlerBlueprint && !IsInvinsible) {
        damageHandler = Scene::Instantiate(damageHandlerBlueprint, &Object());
        damageHandler->Init(this);
    }
    return damageHandler;
}

bool CharacterBase::HasPeriodicalDamage() const {
    return damageHandler && damageHandler->IsPeriodicalDamageActive();
}

Ref<RigidBody> CharacterBase::RootRigidBody() const {
    return ragdoll ? ragdoll->RootRigidbody() : nullptr;
}
Ref<RigidBody> CharacterBase::HeadRigidBody() const {
    return ragdoll ? ragdoll->GetRigidbody("head") : nullptr;
}

Vector3 CharacterBase::BoyPosition() const {
    return IsInRagdoll() ? RootRigidBody()->Position() : Position();
}

bool CharacterBase::IsUnderWater() const {
    Ref<RigidBody> root = RootRigidBody();
    Ref<Location> location = level ? level->Location() : nullptr;
    if (!root || !location) return false;
    const Vector3 place = root->Position();
    return place.y <= 0 || place.x >= location->MaxXPosition() || place.x <= location->MinXPosition();
}

void CharacterBase::SetIsFlipped(bool flipped) {
    isFlipped = flipped;
    skeletonAnimation->SetFlipped(flipped);
}

// ---------------------------------------------------------------- health

void CharacterBase::SetHealth(float value) {
    if (!level || level->IsMultiplayerSecondaryPlayer()) return;
    // Once a team is beaten, nobody loses health any more. This doesn't apply to zombies, who are in neither
    // team.
    const float tolerance = 1e-6f * std::max(std::abs(value), std::abs(health));
    if (type != LevelObjectType::Zombie &&
        (std::abs(value - health) <= tolerance || level->teams.fatalityTarget ||
         level->teams.AliveInactiveCharacters().empty()))
        return;

    lastTurnDamageAmount += health - value;
    if (value < health) OnHurt(this, health - value);
    health = value < LEAST_HEALTH ? 0 : value;
    OnHealthChanged();
}

void CharacterBase::InitHealth(float forcedHealth) {
    if (forcedHealth > 0) health = forcedHealth;
    initialHealth = maxHealth = health;
}
void CharacterBase::AddHealth(int amount) {
    SetHealth(std::min(health + float(amount), maxHealth));
}
void CharacterBase::AddLifePercent(float fraction) {
    health += initialHealth * fraction;
}
void CharacterBase::ForceHealth(float value) {
    lastTurnDamageAmount += health - value;
    health = value;
    OnHealthChanged();
}

// ---------------------------------------------------------------- hits

bool CharacterBase::OnCollision(CollisionInfo& info) {
    if (IsFinishHim && !info.isDisableFatality && fatalityManager) fatalityManager->StartFatality(info);
    return true;
}

// The harder the hit, the louder. Fires and saws, which do a little damage many times a second, have sounds
// of their own.
static void PlayBodyHitSound(float damage, Vector3 place) {
    constexpr float AUDIBLE_DAMAGE = 4, SOFTEST = 0.6f, LOUDEST_DAMAGE = 20;
    if (damage <= 0 || damage >= AUDIBLE_DAMAGE)
        Sounds::Play("character_hit_body",
                     {.volume = std::clamp(damage / LOUDEST_DAMAGE, SOFTEST, 1.f), .place = place});
}

void CharacterBase::ApplyDamage(CollisionInfo& info) {
    const float healthBefore = health;
    EmptySlots(disabledSlotsOnDamage);
    ApplyCriticalDamage(info);
    const float fullDamage = ice.Stops(info) ? 0 : DamageOf(info);
    ApplyVampirism(info, fullDamage);
    SetHealth(health - fullDamage);
    // The damage to show is the health lost; for a fatal hit, all that the hit would have taken.
    const float lostHealth = healthBefore - health;
    const bool isDecidedElsewhere = level && level->IsMultiplayerSecondaryPlayer();
    const float damage = IsDead() || isDecidedElsewhere ? std::max(fullDamage, lostHealth) : lostHealth;
    ice.AfterHit();

    const bool isOnlyFrightened = IsStuckInHat(info) && !IsDead() && !IsInRagdoll() && !ice.IsEncasing();
    if (isOnlyFrightened) {
        animationCache->SetAnimation(CharacterAnimationType::EmoteScare, 100, CharacterAnimationType::Idle);
        PlayVoice("gasp");
    }
    info.shouldntApplyRagdoll = ice.IsEncasing() || isOnlyFrightened;
    if (!info.shouldntApplyRagdoll) {
        ApplyDamageAnimation();
        const bool stoodBefore = !IsInRagdoll();
        ApplyCharacterRagdoll(false);
        if (stoodBefore) {
            KnockBack(info);
            if (level) PlayTeamReactions(*level, *this);
        }
        if (!std::exchange(hasFallen, true)) OnCharacterFall(Tier, BodyPosition().x);
    }
    ShowDamage(info, damage);
    if (healthBefore > 0 && damage > minDamageForPainSound) PlayPainSound();
    if (!info.isDisableRestore && !info.shouldntApplyRagdoll) fall.ScheduleGettingUp();
    if (masksManager) {
        constexpr int BARE_BONES = 50;  // hits cut to the bone only below this percentage of health
        CollisionInfo marks = info;
        marks.shouldDisableCuts |= HealthPercents() >= BARE_BONES;
        masksManager->ApplyDamage(marks);
    }
    PlayBodyHitSound(damage, Position());
    if (damage <= 0) return;
    GameTime::StartHitStop(std::min(damage * HIT_STOP_PER_DAMAGE, LONGEST_HIT_STOP));
    ReportHit(info);
    OnStruck(this, info);
}

void CharacterBase::ReportHit(const CollisionInfo& info) const {
    const float damage = DamageOf(info);
    if (damage <= 0) return;
    Json event = {{"weapon", ToText(info.fatality)},
                  {"character", Object().Name()},
                  {"bone", info.boneName},
                  {"damage", damage},
                  {"health", health}};
    for (const auto& [name, factor] : DamageFactors(info)) event[name] = factor;
    Host::Report("Hit", event);
}

// Shows the damage as a number above the fighter, which counts up if more follows. Small amounts, such as
// those of fires and saws, are summed up first.
void CharacterBase::ShowDamage(const CollisionInfo& info, float damage) {
    if (damage <= 0 || !level || level->teams.IsDeadBody(this)) return;
    const bool isGathering = unshownDamage > 0;
    unshownDamage += damage;
    if (isGathering) return;
    const bool isSingleHit = info.fatalityActvationType != FatalityActivationType::Periodical;
    auto show = [this, isSingleHit, isCritical = info.isCritical, place = info.position] {
        const float more = std::exchange(unshownDamage, 0.f);
        // The label shows by how much the number on the health bar has changed. That number is rounded up.
        const auto sum = [&] {
            constexpr float ROUNDING = 0.001f;
            return int(std::ceil(health + shownDamage - ROUNDING) - std::ceil(health - ROUNDING));
        };
        if (!damageLabel || damageLabel->owner != this) {
            damageLabel = nullptr;
            shownDamage = 0;
        }
        shownDamage += more;
        if (!level || sum() == 0 || (damageLabel && damageLabel->CountUp(sum(), IsDead()))) return;
        if (damageLabel) damageLabel->Hide();                  // fading out: a new label continues the sum
        Vector3 above = isSingleHit ? place : BodyPosition();  // never in front of the face
        if (headCollider) above.y = std::max(above.y, headCollider->Position().y);
        damageLabel = level->ShowDamageFx(above, sum(), isCritical, IsDead());
        if (damageLabel) damageLabel->owner = this;
    };
    Later(this, isSingleHit ? 0 : DAMAGE_SUM_SECONDS, show);
}

void CharacterBase::KnockBack(const CollisionInfo& info) {
    if (!IsInRagdoll()) return;
    const bool isToTheLeft = info.direction.x != 0 ? info.direction.x < 0 : !isFlipped;
    fall.BeThrown(ThrowOf(info, LightnessOf(characterType), isToTheLeft));
}

// Pushes the ragdoll over, which would otherwise stay on its stiff legs. KnockbackType::Slam makes it fall
// like a plank, not with a somersault.
void CharacterBase::Faint() {
    CollisionInfo push;
    push.boneName = "head";
    push.direction = {isFlipped ? 1 : -1, 0, 0};
    push.knockback = KnockbackType::Slam;
    KnockBack(push);
}

void CharacterBase::ApplyForce(float force, ForceMode mode, CollisionInfo& info) {
    const BodyPartsType part = BodyPartsHelper::TypeByName(info.boneName);
    if (part == BodyPartsType::BodyPartsTypeNone || !IsInRagdoll()) return;
    if (IsFinishHim) return;
    force = std::min(force, MOST_COLLISION_FORCE) * std::clamp(info.speedRatio, 0.3f, 1.f);
    const Vector3 push(info.direction.x * force * SIDEWAYS_SHARE, force * UPWARDS_SHARE, 0);
    for (const Ref<RigidBody>& limb : ragdoll->AttachedRigidbodies()) limb->AddForce(push, mode);
}

void CharacterBase::PlayVoice(std::string_view what) const {
    constexpr const char* VOICES[] = {"man_normal", "woman", "man_normal", "man_beefy", "man_plumpy"};
    Sounds::Play(Format("character_{}_{}", VOICES[int(characterVoiceType)], what), {.place = Position()});
}

void CharacterBase::PlayPainSound() {
    if (characterVoiceType == ::CharacterVoiceType::ManBeefy)
        Sounds::Play("character_man_beefy_pain", {.place = Position()});
    if (characterVoiceType == ::CharacterVoiceType::Woman)
        Sounds::Play("character_woman_pain", {.place = Position()});
}

// ---------------------------------------------------------------- explosions and lasting damage

CollisionInfo CharacterBase::DescribeRandomHit(FatalityActivationType activation, WeaponType weapon) {
    std::vector<Ref<Collider>> solid;
    for (const Ref<Collider>& part : partsColliders)
        if (part && !part->IsTrigger()) solid.push_back(part);
    CollisionInfo hit;
    if (!solid.empty()) hit.otherCollider = Random().Element(solid);
    hit.position = Position();
    hit.fatalityActvationType = activation;
    hit.fatality = weapon;
    return hit;
}

void CharacterBase::ApplyExplosionForce(const ExplosionInfo& explosion) {
    CollisionInfo hit = DescribeRandomHit(FatalityActivationType::Explode, explosion.weaponType);
    hit.decalType = explosion.decalType;
    if (IsFinishHim)
        return StartFatalityAfter(hit, explosion.isFatalityStartedWithDelay ? explosion.fatalityDelay : 0);
    if (explosion.isFatalityStartedWithDelay) return;  // such an explosion only starts finishing scenes
    hit.position = BodyPosition();
    if (level) hit.shootingCharacter = level->teams.ActiveCharacter();
    hit.damage = {.part = explosion.damage, .distanceFactor = explosion.DistanceFactorAt(hit.position)};
    ApplyDamage(hit);
    if (!IsInRagdoll()) return;
    // Near the centre of the explosion, the fighter is thrown towards his own side.
    const Vector3 body = RootRigidBody()->Position();
    const float aside = body.x - explosion.position.x;
    const bool isToTheLeft =
        std::abs(aside) < BURST_CENTRE_RADIUS ? level && level->teams.IsFirstTeamCharacter(this) : aside < 0;
    fall.BeThrown(
        ThrowOf(explosion, body, hit.damage.distanceFactor, LightnessOf(characterType), isToTheLeft));
}

// Starts the finishing scene after the delay; the turn waits for it.
void CharacterBase::StartFatalityAfter(CollisionInfo hit, float delay) {
    StartRoutine([this, hit, delay, action = TurnAction(level, this)]() mutable -> Routine {
        if (delay > 0) co_await Seconds(delay);
        fatalityManager->StartFatality(hit);
    });
}

void CharacterBase::ApplyPeriodicalDamage(const PeriodicalDamageInfo& tick) {
    CollisionInfo hit = DescribeRandomHit(FatalityActivationType::Periodical, tick.weaponType);
    if (IsFinishHim) return fatalityManager->StartFatality(hit);
    if (level && level->teams.fatalityTarget) return;  // one team has lost: the winners don't burn to death
    if (level) hit.shootingCharacter = level->teams.ActiveCharacter();
    hit.damage.part = tick.damage;
    hit.decalType = WoundBy(tick.type);
    ApplyDamage(hit);
}

void CharacterBase::ApplyPeriodicalDamageFinishedEffect(Vector3 force) {
    ApplyCharacterRagdoll(true);
    if (Ref<RigidBody> root = RootRigidBody()) root->AddForce(force, ForceMode::VelocityChange);
}

// Returns only the first part within the radius: it stands for the whole body.
std::vector<Ref<Collider>> CharacterBase::AffectedObjects(Vector3 position, float radius) {
    for (const Ref<Collider>& part : partsColliders)
        if (part && Distance(part->ClosestPointOnBounds(position), position) <= radius) return {part};
    return {};
}
bool CharacterBase::IsAffectedInRadius(Vector3 position, float radius) {
    return !AffectedObjects(position, radius).empty();
}

void CharacterBase::SetCollidersAsTriggers(bool isTriggers) {
    for (const Ref<Collider>& part : partsColliders)
        if (part) part->SetTrigger(isTriggers);
}

// ---------------------------------------------------------------- finishing

void CharacterBase::FatalityManager_OnFatalityEnd(WeaponType) {
    IsFinishHim = false;
}

void CharacterBase::PrepareForFinishHimScreen() {
    SetFatalityIgnoreLayer();
    stuck.DropFromBody();
}

void CharacterBase::EmptySlots(const std::vector<std::string>& names) {
    for (const std::string& name : names) skeletonAnimation->HideSlot(skeletonAnimation->Slot(name));
}

void CharacterBase::DisableSlotsOnFatality() {
    Later(this, 0, [this] { EmptySlots(disabledSlotsOnFatality); });
}

void CharacterBase::DisableEffectsOnFatality() {
    for (const Ref<GUIEffectController>& effect : disabledEffectsOnFatality)
        if (effect) effect->StopEffect();
}
