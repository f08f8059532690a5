#include "game/characters/Tumble.h"

#include "engine/core/Random.h"
#include "game/characters/BodyParts.h"
#include "game/characters/DamageFactors.h"
#include "game/characters/SkeletonRagdoll.h"

namespace {

constexpr float QUARTER = PI / 2, WHOLE = 2 * PI;
constexpr float TRUNK_AHEAD = 1.5f, LIMBS_BEHIND = 0.82f;  // factors that keep the total momentum
constexpr float LYING_HEIGHT = 30;                         // height of the trunk's centre when lying
constexpr float FASTEST_SPIN = 12;                         // radians per second
constexpr float PULL_SECONDS = 0.15f, PULL_SPEED = 260;

// Throw of a standing fighter by a hit, in units per second.
constexpr float HIT_SPEED = 170, SPEED_PER_DAMAGE = 5, HIT_LIFT = 180, LIFT_PER_DAMAGE = 7, MOST_DAMAGE = 45;
// Throw by an explosion: values at no strength and at full strength.
constexpr float FULL_BURST = 3'000'000;
constexpr float BURST_SPEED[] = {120, 380}, BURST_LIFT[] = {260, 640}, BURST_SPIN[] = {2.5f, 7};

// Factors for each KnockbackType, relative to Knock. turn is the angle until the fighter lies flat; positive
// is backwards.
struct Toss {
    float speed, lift, turn, lateness;
};
Toss TossOf(KnockbackType knockback) {
    const bool isRare = Random().Chance(0.3f);
    switch (knockback) {
        case KnockbackType::Stab:  // carried along on the shaft, or spun round by it
            return isRare ? Toss{1, 1.3f, QUARTER + PI, 1} : Toss{1.35f, 0.9f, QUARTER, 1.4f};
        case KnockbackType::Cut:  // folds over the blade, or spins about it
            return {0.6f, 1.1f, isRare ? QUARTER + WHOLE : -QUARTER, 1};
        case KnockbackType::Slam:  // pushed back upright, then falls like a plank; or falls at once
            return {1.7f, 0.55f, QUARTER, isRare ? 1.f : 2.f};
        case KnockbackType::Slap:  // whirled about
            return {0.85f, 1.3f, isRare ? QUARTER + PI : QUARTER + WHOLE, 0.8f};
        default:
            return {1, 1, isRare ? QUARTER + WHOLE : QUARTER, 1};
    }
}

float TimeAloft(float height, float lift) {
    constexpr float G = -Physics::GRAVITY;
    return (lift + std::sqrt(lift * lift + 2 * G * std::max(height, 0.f))) / G;
}

// Random variation: no two falls are alike.
float Varied(float value) {
    constexpr float SPREAD = 0.14f;
    return value * Random().Number(1 - SPREAD, 1 + SPREAD);
}

}  // namespace

Throw ThrowOf(const CollisionInfo& hit, float lightness, bool isToTheLeft) {
    constexpr float STANDING = 80, SOMERSAULT_LIFT = 400;
    const float strength = std::clamp(hit.speedRatio, 0.5f, 1.f), hurt = std::min(DamageOf(hit), MOST_DAMAGE);
    Toss toss = TossOf(hit.knockback);
    const BodyPartsType part = BodyPartsHelper::TypeByName(hit.boneName);
    if (part == BodyPartsType::BodyPartsTypeLegs) toss.turn = -QUARTER, toss.lateness = 1;  // falls forwards
    const float side = isToTheLeft ? -1.f : 1.f;
    // A somersault needs some height, even for a heavy fighter, or he would dive into the ground.
    const float least = std::abs(toss.turn) > PI ? SOMERSAULT_LIFT : 0;
    const float lift = Varied(std::max((HIT_LIFT + LIFT_PER_DAMAGE * hurt) * lightness * toss.lift, least)),
                speed = Varied((HIT_SPEED + SPEED_PER_DAMAGE * hurt) * strength * lightness * toss.speed);
    const bool isStuck = hit.knockback == KnockbackType::Stab && part != BodyPartsType::BodyPartsTypeBody;
    return {{side * speed, lift, 0},
            -side * toss.turn / TimeAloft(STANDING, lift),
            toss.lateness,
            isStuck ? hit.boneName : ""};
}

// Throws the body up and away, head over heels. An explosion below it often sweeps the feet away first.
Throw ThrowOf(const ExplosionInfo& burst, Vector3 body, float reached, float lightness, bool isToTheLeft) {
    constexpr float LOW = 40;
    const float strength = std::min(reached * std::sqrt(burst.force / FULL_BURST), 1.f);
    auto of = [strength](const float(&range)[2]) { return Varied(Lerp(range[0], range[1], strength)); };
    const float side = isToTheLeft ? -1.f : 1.f;
    const bool isBelow = burst.position.y < body.y - LOW;
    const float heels = isBelow && Random().Chance(0.6f) ? -1.f : 1.f;
    return {lightness * Vector3(side * of(BURST_SPEED), of(BURST_LIFT), 0), -side * heels * of(BURST_SPIN), 1,
            ""};
}

// Tilt of the trunk from upright, in degrees; at 90 the head points left.
static float TiltOf(const SkeletonRagdoll& ragdoll) {
    const Ref<RigidBody> head = ragdoll.GetRigidbody("head");
    const Vector3 spine = head ? head->Position() - ragdoll.RootRigidbody()->Position() : Vector3(0, 1, 0);
    return AngleBetween(90, AngleOf(Flat(spine)));
}

// Clearance needed below the trunk to turn over.
static float ClearanceToTurn(const SkeletonRagdoll& ragdoll) {
    constexpr float HAT = 15;
    const Ref<RigidBody> head = ragdoll.GetRigidbody("head");
    return head ? Distance(head->Position(), ragdoll.RootRigidbody()->Position()) + HAT : 0;
}

// True if the fighter lies on his back or face. Sitting for a moment also counts, as does kneeling a little
// longer.
static bool IsLying(const SkeletonRagdoll& ragdoll, float ground, float touched) {
    constexpr float UNDER_HIM = 32, ON_HIS_LIMBS = 70, RISING = 60, RESTING = 50;  // units; units per second
    constexpr float SITTING = 0.16f, KNEELING = 0.4f;                              // seconds
    const Ref<RigidBody> trunk = ragdoll.RootRigidbody();
    const Ref<Collider> side = trunk->Get<Collider>();
    if (!side || trunk->Velocity().y > RISING) return false;
    const float steepest = Length(trunk->Velocity()) < RESTING ? 50 : 32;  // degrees
    const bool isFlat = std::abs(std::abs(TiltOf(ragdoll)) - 90) < steepest;
    const float height = side->Bounds().min.y - ground;
    if (height < UNDER_HIM) return isFlat || touched > SITTING;
    return isFlat && touched > KNEELING && height < ON_HIS_LIMBS;
}

// While falling, only the trunk has friction: otherwise the fighter would end up kneeling on stiff arms.
static void LetLimbsSlip(const SkeletonRagdoll& ragdoll, bool slip) {
    constexpr float FRICTION = 0.6f;
    for (const Ref<RigidBody>& limb : ragdoll.AttachedRigidbodies())
        if (Ref<Collider> side = limb->Get<Collider>(); side && limb != ragdoll.RootRigidbody())
            side->SetFriction(slip ? 0 : FRICTION);
}

// Throws the trunk a little faster than the limbs, which trail behind.
void Tumble::Begin(const SkeletonRagdoll& ragdoll, const Throw& how, float ground) {
    const Vector3 hips = ragdoll.RootRigidbody()->Position();
    for (const Ref<RigidBody>& limb : ragdoll.AttachedRigidbodies()) {
        const Vector3 away = limb->Position() - hips;
        const float share = limb == ragdoll.RootRigidbody() ? TRUNK_AHEAD : LIMBS_BEHIND;
        const float spin = how.lateness > 1 ? 0 : how.spin;
        limb->SetVelocity(how.velocity * share + spin * Vector3(-away.y, away.x, 0));
        limb->SetMaxSpin(2 * FASTEST_SPIN);
        limb->SetSpin(spin);
    }
    tilt = TiltOf(ragdoll);
    turned = seconds = rested = touched = 0;
    lateness = how.lateness;
    pulledLimb = how.pulledLimb;
    pull = {how.velocity.x < 0 ? -PULL_SPEED : PULL_SPEED, 0, 0};
    isThrown = true;
    LetLimbsSlip(ragdoll, true);
    PlanTurn(how.spin, TimeAloft(hips.y - ground - LYING_HEIGHT, how.velocity.y));
}

// Chooses a turn that ends with the body flat on the ground, as close to `spin` as possible.
void Tumble::PlanTurn(float spin, float seconds) {
    const float wished = tilt + spin * seconds * 180 / PI;
    float end = 90 + 180 * std::round((wished - 90) / 180);
    // A turn that can't be finished in time would end on the feet: do half a turn less.
    constexpr float MAX_TURN_SPEED = 0.85f * FASTEST_SPIN * 180 / PI;  // degrees per second
    if (std::abs(end - tilt) > MAX_TURN_SPEED * seconds) end -= std::copysign(180.f, end - tilt);
    turn = end - tilt;
    isOverHead = std::abs(end) > 180;
}

void Tumble::TurnOver(const SkeletonRagdoll& ragdoll, float ground) {
    constexpr float SETTLED = 0.1f, UPWARDS = 300, SOMERSAULT = 4;  // seconds; units and radians per second
    if (isThrown || seconds < SETTLED || ragdoll.RootRigidbody()->Velocity().y < UPWARDS) return;
    isThrown = true;
    tilt = TiltOf(ragdoll);
    PlanTurn(tilt > 0 ? SOMERSAULT : -SOMERSAULT, SecondsUntilLanding(ragdoll, ground));
}

bool Tumble::Step(const SkeletonRagdoll& ragdoll, float ground, bool isTouching, float deltaTime) {
    // A fighter who rests near the ground has landed, too, even if he sits or leans on a comrade. In units
    // per second, seconds and units.
    constexpr float RESTING = 30, LONGEST_REST = 0.25f, LOW = 55;
    constexpr float LEAVING = 0.3f, BALANCING = 0.03f, LONGEST = 4;  // seconds
    seconds += deltaTime;
    const Ref<RigidBody> trunk = ragdoll.RootRigidbody();
    const float height = trunk->Position().y - ground;
    rested = Length(trunk->Velocity()) < RESTING && height < LOW ? rested + deltaTime : 0;
    if (isTouching && seconds > LEAVING) touched += deltaTime;
    if (IsLying(ragdoll, ground, touched) || rested > LONGEST_REST) return true;
    if (!isThrown || seconds > LONGEST) return false;
    const float now = TiltOf(ragdoll);
    turned += AngleBetween(tilt, now);
    tilt = now;

    // A somersault must be over before the head reaches the ground, or the fighter would stand on it. If he
    // balances on his head, hands or feet nevertheless, he topples over at once.
    constexpr float ON_HIS_HEAD = 170, TOPPLING = 8;  // units; radians per second
    constexpr float AHEAD = 0.1f;
    const float left = SecondsUntilLanding(ragdoll, ground);
    const float untilFlat =
        isOverHead ? TimeAloft(height - LYING_HEIGHT - ClearanceToTurn(ragdoll), trunk->Velocity().y) : left;
    const bool isBalancing = touched > BALANCING && height < ON_HIS_HEAD;
    const float soon = isBalancing ? 1 : std::min((seconds + AHEAD) / (seconds + untilFlat), 1.f);
    const float most = isBalancing ? TOPPLING : FASTEST_SPIN;
    const float spin = std::clamp((turn * std::pow(soon, lateness) - turned) * PI / 180 / AHEAD, -most, most);
    trunk->SetSpin(spin);

    constexpr float ALL_BUT_DOWN = 0.35f, SINKING = 260;  // seconds; units per second
    Vector3 speed = trunk->Velocity();
    if (left < ALL_BUT_DOWN || isBalancing) speed.y = std::min(speed.y, -SINKING);
    if (isBalancing) speed.x = -spin * height / 3;
    trunk->SetVelocity(speed);
    if (touched == 0) SwingLimbs(ragdoll, spin);
    if (!pulledLimb.empty() && seconds < PULL_SECONDS)
        if (Ref<RigidBody> limb = ragdoll.GetRigidbody(pulledLimb))
            limb->SetVelocity(trunk->Velocity() + pull);
    return false;
}

// Swings arms and legs in the air, as if that helped.
void Tumble::SwingLimbs(const SkeletonRagdoll& ragdoll, float spin) const {
    constexpr float STRENGTH = 18, STROKES = 1.8f;  // radians per second; strokes per second
    constexpr const char* LIMBS[][3] = {{"arm_l", "forearm_l", "hand_l"},
                                        {"thigh_r", "shin_r", ""},
                                        {"arm_r", "forearm_r", "hand_r"},
                                        {"thigh_l", "shin_l", ""}};
    float phase = 0;
    for (const auto& parts : LIMBS) {
        const float stroke = spin + STRENGTH * std::sin(2 * PI * STROKES * seconds + phase);
        phase += QUARTER;
        for (const char* name : parts)
            if (Ref<RigidBody> part = ragdoll.GetRigidbody(name)) part->SetSpin(stroke);
    }
}

float Tumble::SecondsUntilLanding(const SkeletonRagdoll& ragdoll, float ground) {
    const Ref<RigidBody> trunk = ragdoll.RootRigidbody();
    return TimeAloft(trunk->Position().y - ground - LYING_HEIGHT, trunk->Velocity().y);
}
float Tumble::LandingX(const SkeletonRagdoll& ragdoll, float ground) {
    const Ref<RigidBody> trunk = ragdoll.RootRigidbody();
    return trunk->Position().x + trunk->Velocity().x * SecondsUntilLanding(ragdoll, ground);
}

// Stops all turning, so that the fighter stays where he has landed. If he sits or leans, he is tipped over:
// the stoutest ones would otherwise rock back onto their feet.
void Tumble::End(const SkeletonRagdoll& ragdoll) {
    constexpr float SLIDING = 0.75f;            // share of the speed that is left
    constexpr float FLAT = 70, LYING_DOWN = 8;  // degrees; radians per second
    const Vector3 speed = ragdoll.RootRigidbody()->Velocity();
    for (const Ref<RigidBody>& limb : ragdoll.AttachedRigidbodies()) {
        limb->SetVelocity({speed.x * SLIDING, speed.y, 0});
        limb->SetSpin(0);
    }
    const float lean = TiltOf(ragdoll);
    if (std::abs(lean) < FLAT) ragdoll.RootRigidbody()->SetSpin(std::copysign(LYING_DOWN, lean));
    LetLimbsSlip(ragdoll, false);
    isThrown = false;
}
