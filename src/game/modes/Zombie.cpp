// A single zombie: how it appears, walks, attacks and dies.

#include "engine/core/Random.h"
#include "game/GameTime.h"
#include "game/characters/BodyParts.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/DamageFactors.h"
#include "game/characters/MaskManager.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityEffect.h"
#include "game/modes/Zombies.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

REGISTER(Zombie)

Event<Zombie*, bool> Zombie::OnZombieKilled;
// Static, so all zombies share it and a handler tells them apart by the first argument. It is
// raised when an attack lands, before the zombie starts to eat.
Event<Zombie*, CharacterBase*> Zombie::OnZombieApproachedPlayer;

namespace {
// Hit reactions run on a track of their own, so the walk underneath goes on.
constexpr int BODY = CharacterAnimationCache::BODY_TRACK, REACTION = CharacterAnimationCache::AIM_TRACK;
constexpr float JUMP_END_DISTANCE = 80, ZOMBIE_EAT_TIME = 3, TIME_TO_DELETE_HAT = 5;

// Returns the value for a wave. Later waves use the last one.
template <class T>
const T& InWave(const std::vector<T>& values, int wave) {
    // With three values, waves 0, 1 and 2 use their own and wave 5 uses index 2. The list must not
    // be empty, nor the wave negative.
    return values[std::size_t(std::min(wave, int(values.size()) - 1))];
}

void Groan(const std::string& voice, const char* how) {
    const std::string key = voice + how;
    Sounds::PlayAudioWithKey(key);
}
}  // namespace

// --- How it appears

void Zombie::OnEnable() {
    Character::OnEnable();
    Subscribe(OnGetUpEnd, &Zombie::GotUp);
}

// Sets the zombie up for the current wave and the time played, settles its outfit at random, then
// finds its place and first state. The wave picks an entry from each list, and the session time
// picks the point on the entry's curve for health and speed, so zombies of one wave can differ.
void Zombie::Appear(const Ref<LevelZombies>& newLevel, ZombieAppearState appearState) {
    constexpr float HALF_ZOMBIE_WIDTH = 110;  // of the widest zombie
    using Way = ZombieAppearState;
    zombies = newLevel;
    const int wave = zombies->WaveIndex();
    const float time = zombies->SessionTimer();
    Init(zombies, InWave(zombieInfo.health, wave).GetCurrentValue(time));
    SetIsAI(true);
    walkingSpeed = InWave(zombieInfo.speed, wave).GetCurrentValue(time);
    headshotsForDeath = InWave(zombieInfo.headshotsForDeath, wave);
    // Drawn once for each zombie, so that a group doesn't leap from the same distance.
    jumpDistance =
        Random().Number(zombieInfo.minDistanceForKillingCharacter, zombieInfo.maxDistanceForKillingCharacter);
    SkeletonAnimation()->SetOrder(int(walkingSpeed));  // faster zombies are drawn in front
    // With a probability of 0.3, draws from 0.3 upwards remove the hat. The pointer is cleared as
    // well, because ApplyDamage takes a non-null hat for one that is still worn.
    if (hat && Random().Number() >= hatPresenceProbability)
        Scene::Destroy(&std::exchange(hat, nullptr)->Object());
    for (const auto& [slot, thing] : {std::pair("head", hat), {"body", bomb}})
        if (thing) SkeletonAnimation()->AttachRenderer(SkeletonAnimation()->Slot(slot), thing);
    for (const auto& [item, slot, isWeapon, appearProbability] : availableEquipmentItems) {
        if (!item) continue;
        if (Random().Number() < appearProbability) {
            SkeletonAnimation()->AttachRenderer(SkeletonAnimation()->Slot(slot), item);
            // One attached weapon is enough; items attached later can't clear the flag again.
            hasWeapon |= isWeapon;
        } else {
            Scene::Destroy(&item->Object());
        }
    }
    falling = Random().Element(availableFallingAnimations);

    const bool isLeft =
        appearState == Way::Left || appearState == Way::GroundLeft || appearState == Way::AirLeft;
    const bool isOnFoot = appearState == Way::Left || appearState == Way::None;
    // On foot it must start out of sight: with half a view of 1000, it starts at least 1110 from
    // the player. Those that rise or fall may start within view, so their range is random.
    const float away =
        isOnFoot ? std::max(zombieInfo.rightSpawnPointMax, zombies->HalfViewWidth() + HALF_ZOMBIE_WIDTH)
                 : Random().Number(zombieInfo.rightSpawnPointMin, zombieInfo.rightGroundOrAirSpawnPointMax);
    const float player = zombies->teams.GetOriginPosition(true).x;
    Vector3 place = zombies->Location()->GetPositionOnFloor(player + (isLeft ? -away : away));
    // Stored before any height is added below, as this is where a falling zombie has to stop.
    floorHeight = place.y;
    // From the right it is flipped, so that it faces the player.
    SetIsFlipped(!isLeft);
    if (appearState == Way::Air || appearState == Way::AirLeft) {
        place.y += Random().Number(zombieInfo.minTopSpawnPoint, zombieInfo.maxTopSpawnPoint);
        SetState(ZombieState::AppearFalling);
    } else {
        SetState(isOnFoot ? ZombieState::Walk : ZombieState::AppearGround);
    }
    Object().SetPosition(place);
    if (state == ZombieState::AppearGround)
        EffectsManager::ShowAt(Resources::Blueprint("effects/GroundHit"), place);
    SkeletonAnimation()->Step(0);
}

void Zombie::SetState(ZombieState next) {
    // Asking for the current state doesn't restart its clip, and Dead can't be left this way. Late
    // callbacks from clips rely on that: one that asks a dead zombie to walk has no effect.
    if (state == next || state == ZombieState::Dead) return;
    state = next;
    // Plays the clip once; then the zombie walks.
    auto standUp = [this](const std::string& animation) {
        if (Ref<TrackEntry> entry = SkeletonAnimation()->Play(BODY, animation, false))
            entry->OnComplete.Connect(this, [this] { SetState(ZombieState::Walk); });
    };
    switch (state) {
        case ZombieState::Walk:
            PlayWalk();
            break;
        case ZombieState::AppearGround:
            standUp("zombie_rise");
            break;
        case ZombieState::AppearFalling:
            SkeletonAnimation()->Play(BODY, falling.fallingAnimationName, true);
            break;
        case ZombieState::AppearFallingStand:
            EffectsManager::ShowAt(Resources::Blueprint("effects/Slam"), Position());
            standUp(falling.standingUpAnimationName);
            break;
        case ZombieState::JumpStart:
            // The zombie stays on the ground until the clip sends its Jump event, which
            // AnimationState_Event turns into the leap.
            SkeletonAnimation()->Play(BODY, "zombie_jump", false);
            Groan(soundPrefix, "_jump");
            break;
        case ZombieState::Eat:
            // Each meal starts with a fresh timer and from the first course.
            eatTime = 0;
            bites = 0;
            SkeletonAnimation()->Play(BODY, HasWeapon() ? "zombie_begin_attack" : "zombie_begin_eat", false);
            SkeletonAnimation()->Queue(BODY, HasWeapon() ? "zombie_attack" : "zombie_eat", true);
            Groan(soundPrefix, "_eat");
            break;
        default:
            break;
    }
}

void Zombie::PlayWalk() {
    if (Ref<TrackEntry> walk = SkeletonAnimation()->Play(BODY, "zombie_walk", true)) {
        // Playback follows the ground speed so that the feet don't slide: at 60, with a default of
        // 40, the clip runs 1.5 times as fast.
        walk->speed = walkingSpeed / zombieInfo.speedForDefaultAnimationTimescale;
        walk->time = Random().Number(0, walk->Duration());  // so that they don't walk in step
        walk->blendTime = 0.2f;
    }
    Groan(soundPrefix, "_walk");
}

void Zombie::AnimationState_Event(const std::string& name) {
    if (name == "Bite" && state == ZombieState::Eat) Bite();
    // The event counts in JumpStart alone, so a zombie that has since died or changed state
    // doesn't take off.
    if (name != "Jump" || state != ZombieState::JumpStart) return;
    jumpStart = Position();
    // The landing point is fixed at take-off; a victim who moves afterwards doesn't bend the leap.
    // Without a target it is the starting point.
    jumpEnd = target ? zombies->Location()->GetPositionOnFloor(target->Position().x) : jumpStart;
    SetState(ZombieState::Jump);
}

// --- What it does in a physics step

void Zombie::UpdateAnimations(float deltaTime) {
    CharacterBase::UpdateAnimations(deltaTime);
    // A body in ragdoll is moved by physics, so no state may set its position. States not listed
    // below are ended by clip callbacks, by the Jump event or within AttackTarget.
    if (IsInRagdoll()) return;
    switch (state) {
        case ZombieState::Walk:
            return Walk(deltaTime);
        case ZombieState::Jump:
            return Leap(deltaTime);
        case ZombieState::AppearFalling: {
            Vector3 place = Position() - Vector3(0, zombieInfo.zombieFallingSpeed * deltaTime, 0);
            // A step can pass the floor: from 106 with a fall of 10 and a floor at 100, y becomes
            // 96, which counts as landed and is raised to 100.
            const bool hasLanded = place.y <= floorHeight;
            place.y = std::max(place.y, floorHeight);
            Object().SetPosition(place);
            if (hasLanded) SetState(ZombieState::AppearFallingStand);
            return;
        }
        case ZombieState::Eat:
            // The time adds up with each step, and the zombie moves on once it exceeds 3 seconds.
            // The bone needs at least one bite, so an attack without a meal leaves none.
            if ((eatTime += deltaTime) <= ZOMBIE_EAT_TIME) return;
            if (bites > 0) SpitOutBone();
            return SetState(ZombieState::Walk);
        default:
            return;
    }
}

float Zombie::AttackDistance() const {
    // A weapon decides the distance even for a zombie that can jump, and Walk makes the same
    // choice between striking and leaping.
    if (HasWeapon()) return zombieInfo.distanceForKillingCharacterWithWeapon;
    return zombieInfo.canJump ? jumpDistance : JUMP_END_DISTANCE;
}

void Zombie::Walk(float deltaTime) {
    // It sticks to its victim while he lives, even if another comes closer. With nobody to chase
    // it walks on in the direction it faces.
    if (!target || target->IsDead()) target = zombies->GetClosestCharacter(Position());
    if (target) {
        SetIsFlipped(target->Position().x < Position().x);
        if (std::abs(target->Position().x - Position().x) < AttackDistance())
            return HasWeapon() || !zombieInfo.canJump ? AttackTarget() : SetState(ZombieState::JumpStart);
    }
    const float x = Position().x + (IsFlipped() ? -walkingSpeed : walkingSpeed) * deltaTime;
    Object().SetPosition(zombies->Location()->GetPositionOnFloor(x));
}

void Zombie::Leap(float deltaTime) {
    // At least 1, since a leap without a target starts and ends at the same point and would divide
    // by zero.
    const float way = std::max(std::abs(jumpEnd.x - jumpStart.x), 1.f);
    const float x = Position().x + (IsFlipped() ? -1.f : 1.f) * zombieInfo.zombieJumpSpeed * deltaTime;
    const float t = std::min(std::abs(x - jumpStart.x) / way, 1.f);
    // The term 4t(1 - t) is 0 at both ends and 1 halfway. In a leap from 0 to 300 over level
    // ground, the zombie is a full zombieJumpHeightY up at 150.
    const float height = Lerp(jumpStart.y, jumpEnd.y, t) + zombieInfo.zombieJumpHeightY * 4 * t * (1 - t);
    Object().SetPosition({x, height, 0});
    // The leap ends short of the victim, not on top of him: in that example once x passes 220.
    // Reaching t = 1 ends it too, in case a large step jumps over that zone.
    if (std::abs(jumpEnd.x - x) >= JUMP_END_DISTANCE && t < 1) return;
    Object().SetPosition({x, jumpEnd.y, 0});
    AttackTarget();
}

void Zombie::AttackTarget() {
    SetState(ZombieState::JumpEnd);
    // Handlers run before the zombie starts to eat. Bite needs a dead target, and nothing in this
    // method kills him, so that is left to them. If a handler kills the zombie instead, the change
    // to Eat is refused.
    if (target && !target->IsDead()) OnZombieApproachedPlayer(this, target.Get());
    SetState(ZombieState::Eat);
}

// Each bite strips another part of the victim to the bone. The head and boots stay, as the victim may be
// revived in this state.
void Zombie::Bite() {
    static const std::vector<const char*> COURSES[] = {
        {"arm_r", "forearm_r"}, {"body"}, {"thigh_r", "thigh_l"}, {"arm_l", "forearm_l"}};
    constexpr float REACH = 160;
    // A victim who survived, or whose body has been thrown more than 160 away, isn't bitten.
    if (!target || !target->IsDead() || std::abs(target->BoyPosition().x - Position().x) > REACH) return;
    const Ref<MaskManager> meal = target->MasksManager();
    // The counter wraps around: bites 0 to 3 take the four courses and bite 4 starts over with the
    // right arm. It advances even if the victim has no masks.
    for (const char* part : COURSES[std::size_t(bites++) % std::size(COURSES)])
        if (meal) meal->CutToTheBone(meal->GetMask(part), IsFlipped() ? -1.f : 1.f);
    Sounds::Play("fatality_rip", {.place = Position()});
}

void Zombie::SpitOutBone() {
    constexpr float SPEED = 240, LIFT = 380;
    // A flipped zombie faces left, so behind it is to the right.
    const Vector3 backwards(IsFlipped() ? SPEED : -SPEED, LIFT, 0);
    if (const Ref<FatalityEffect> gore = Get<FatalityEffect>())
        gore->EmitObject(AssetLink("gore/Bone"), zombies->FXsTransform(), HeadCollider()->Position(),
                         backwards);
    Sounds::Play("belch", {.place = Position()});
}

// Called when a fighter is on its feet again after a fall. If it is this zombie, it walks on.
void Zombie::GotUp(CharacterBase* who) {
    if (who != this || !IsAlive()) return;
    // If it fell while walking, the state is still Walk, and SetState would ignore the request and
    // not restart the clip. The detour through None prevents that.
    state = ZombieState::None;
    SetColliders(true);
    if (Ref<TrackEntry> rising = SkeletonAnimation()->Playing(BODY))
        rising->OnComplete.Connect(this, [this] { SetState(ZombieState::Walk); });
    else
        SetState(ZombieState::Walk);
}

// --- How it is hurt

void Zombie::ApplyDamage(CollisionInfo& info) {
    constexpr float PUSH = 30, HIT_STOP_SECONDS = 0.04f, MOST_SHOWN = 999;
    if (state == ZombieState::Dead) return;
    const bool isHead = BodyPartsHelper::TypeByName(info.boneName) == BodyPartsType::BodyPartsTypeHead;
    // Must be decided before RemoveHat clears the pointer and before the masks read the flag
    // further down.
    if (isHead && hat) info.shouldDisableCuts = true;  // the hat takes the hit
    // The count rises with each hit to the head, scorching ones included, although those leave the
    // hat on. The same count decides about death: with 1 to remove the hat and 2 to die, the first
    // hit knocks it off and the second kills at any health.
    if (isHead && ++headshots >= headshotsToRemoveHat && info.decalType != DecalType::Scorch)
        RemoveHat(info.direction);
    const float damage = DamageOf(info);
    // The cap affects the number on show; the health loses the full damage.
    ShowDamage(info, std::min(damage, MOST_SHOWN));  // another zombie's explosion does far more
    ReportHit(info);
    ReduceHealth(damage);
    if (masksManager) masksManager->ApplyDamage(info);
    Sounds::PlayAudioWithKey("character_hit_body");
    if (damage > 0) GameTime::StartHitStop(HIT_STOP_SECONDS);

    // Four things kill: no health left, enough hits to the head, any hit on a kamikaze, and any
    // hit during the fall. A lost head makes the body burst for certain, otherwise chance decides.
    const bool hasLostHead = isHead && headshots >= headshotsForDeath;
    if (Health() <= 0 || hasLostHead || IsKamikaze() || state == ZombieState::AppearFalling)
        return Die(info, Random().Number() < explodeProbability || hasLostHead, isHead);
    // A hit doesn't interrupt a zombie that is leaping, eating or getting up; it gets no reaction
    // and no push.
    if (state != ZombieState::Walk) return;
    SkeletonAnimation()->Play(REACTION, isHead ? "zombie_hit_head" : Random().Element(bodyHitReactions),
                              false);
    Object().SetPosition(Position() + Vector3(info.direction.x < 0 ? -PUSH : PUSH, 0, 0));
}

void Zombie::ApplyExplosionForce(const ExplosionInfo& explosion) {
    // The random hit supplies a body part, and the lines below put in the explosion's own values.
    // Passing it to ApplyDamage keeps hats, headshots and death under the same rules as for
    // weapons.
    CollisionInfo hit = DescribeRandomHit(FatalityActivationType::Explode, explosion.weaponType);
    hit.decalType = explosion.decalType;
    hit.damage = {.part = explosion.damage, .distanceFactor = explosion.DistanceFactorAt(BodyPosition())};
    // Points away from the blast: an explosion to the right pushes left.
    hit.direction = {explosion.position.x > Position().x ? -1 : 1, 0, 0};
    hit.speedRatio = 1;
    hit.shouldntApplyRagdoll = explosion.shouldntApplyRagdoll;
    ApplyDamage(hit);
}

void Zombie::KillZombie() {
    CollisionInfo hit = DescribeRandomHit(FatalityActivationType::Explode, WeaponType::None);
    // Skips ApplyDamage, so no damage is shown and health plays no part. The check keeps a dead
    // zombie from being reported twice.
    if (state != ZombieState::Dead) Die(hit, true, false);
}

void Zombie::Die(CollisionInfo& info, bool isNeedExplode, bool isByHead) {
    // Comes first, so that any damage or state change arriving during the rest, even from a
    // handler of OnZombieKilled, is ignored.
    state = ZombieState::Dead;
    // Headshots, a kamikaze's end or KillZombie can leave health over: with 40 left, 40 is taken.
    ReduceHealth(Health());
    SkeletonAnimation()->ClearTrack(REACTION);
    SetColliders(false);
    // Must come before the choice below, as Burst breaks the joints and sets the speeds of the
    // ragdoll's bodies.
    ApplyCharacterRagdoll(false);
    if (isNeedExplode)
        Burst();
    else if (info.shouldntApplyRagdoll)
        Faint();
    else
        KnockBack(info);
    // The struck part is stripped to the bone if the body stays whole; a burst one is in pieces
    // already.
    if (masksManager && !isNeedExplode)
        masksManager->CutToTheBone(masksManager->FindMaskWithCollider(info.otherCollider), info.direction.x);
    if (bomb) Scene::Destroy(&bomb->Object());
    EmitBrainAndGuts();
    Renderer::SetSortingLayerRecursively(Object(),
                                         "UnderCharacter");  // or bodies would hide the living
    // Raised last, when the body has been dealt with and the zombie is marked as dead.
    OnZombieKilled(this, isByHead);
}

void Zombie::EmitBrainAndGuts() {
    const Ref<FatalityEffect> gore = Get<FatalityEffect>();
    if (!gore) return;
    const Ref<SceneObject> stage = zombies->FXsTransform();
    const Vector3 head = HeadCollider()->Position(), body = BoyPosition();
    // Sideways is at most as much as upwards, so the pieces leave within 45 degrees of the
    // vertical.
    const auto up = [] { return Normalized(Vector3(Random().Number(-1, 1), 1, 0)); };
    gore->EmitBrainEffect(CharacterType(), stage, head, 0);
    gore->EmitBrain(stage, head, up());
    gore->EmitGutsEffect(CharacterType(), stage, body, 0);
    gore->EmitGuts(stage, body, up());
}

// All parts fly away from the trunk, and blood shows where they were attached.
void Zombie::Burst() {
    // Straight up, as a burst has no side that the hit came from.
    RemoveHat({0, 1, 0});
    const Vector3 middle = RootRigidBody()->Position();
    const Ref<FatalityEffect> gore = Get<FatalityEffect>();
    for (const Ref<RigidBody>& limb : Ragdoll()->GetRigidbodyArray()) {
        if (!limb) continue;
        Ref<HingeJoint> hinge = limb->Get<HingeJoint>();
        // Limbs joined directly to the trunk bleed; a forearm that hangs from an arm doesn't. This
        // has to be read before the joint is broken.
        if (gore && hinge && hinge->Connected() == RootRigidBody())
            gore->EmitBloodEffect(CharacterType(), bodyTransform, limb->Position(),
                                  AngleOf(Flat(limb->Position() - middle)));
        if (hinge) hinge->Break();
        const Vector3 away =
            limb == RootRigidBody() ? Vector3(0, 1, 0) : Normalized(limb->Position() - middle);
        // A limb straight to the right with a force of 500 gets 500 sideways and 300 up.
        limb->SetVelocity((away + Vector3(0, 0.6f, 0)) * explodeForce);
        limb->SetSpin(Random().Number(-6, 6));
    }
    EffectsManager::ShowAt(Resources::Blueprint("effects/FatalityExplode"), middle);
}

void Zombie::RemoveHat(Vector3 direction) {
    constexpr float SPEED = 260, LIFT = 420, SPIN = 5;
    if (!hat) return;
    // Clearing the pointer first makes later calls return at once, and lets the next hit to the
    // head cut.
    Ref<SceneObject> flying = &std::exchange(hat, nullptr)->Object();
    // Moved out of the zombie's hierarchy, so that it flies by itself and can outlast the body.
    flying->SetParent(zombies->FXsTransform());
    Ref<RigidBody> body = flying->Add<RigidBody>();
    body->SetVelocity({direction.x * SPEED, LIFT, 0});
    body->SetSpin(direction.x < 0 ? SPIN : -SPIN);
    // Runs on the level and not on the zombie, which may be gone before the 5 seconds are over.
    zombies->StartRoutine([flying]() -> Routine {
        co_await Seconds(TIME_TO_DELETE_HAT);
        if (flying) Scene::Destroy(flying);
    });
}
