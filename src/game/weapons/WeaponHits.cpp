// Hits of weapons: contacts, damage, sounds and abilities. docs/architecture.md, "A throw", lists the
// functions in order.

#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/BodyParts.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/weapons/Emission.h"
#include "game/weapons/ExplodeComponent.h"
#include "game/weapons/WeaponColliders.h"
#include "game/weapons/WeaponEffects.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectType.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

namespace {

// A receiver that isn't a level object fails the cast and so matches no type.
bool IsOfType(const Ref<ICollidable>& receiver, LevelObjectType type) {
    Ref<LevelObject> object = receiver.As<LevelObject>();
    return object && object->Type() == type;
}

// Returns the foremost corner in the direction of flight, or the middle of the front side if that is blunt.
Vector2 TipOf(const std::vector<Vector2>& outline, Vector2 heading) {
    // Corners up to 2 units behind the foremost one count as part of the same front side. With
    // heading (1, 0) and corners at x = 10, 9 and 0, the limit is 8, so the first two are averaged
    // to x = 9.5.
    constexpr float BLUNT = 2;
    // Starts below any projection, because all corners may have negative ones.
    float foremost = -INFINITE, count = 0;
    for (Vector2 corner : outline) foremost = std::max(foremost, glm::dot(corner, heading));
    Vector2 sum(0);
    for (Vector2 corner : outline)
        if (glm::dot(corner, heading) > foremost - BLUNT) {
            sum += corner;
            ++count;
        }
    // The foremost corner always passes its own limit, so count is at least 1, provided that the
    // outline has a corner.
    return sum / count;
}

// Returns the point at which the weapon would hit the head if it flew on through the hat, or nothing if it
// would miss. Hats don't protect the head behind them.
std::optional<CastHit> HeadBehind(const Collider& hat, const Collider& weapon, Vector3 way) {
    // Limits the ray, so that only a head close behind the hat is found.
    constexpr float TALLEST = 150;
    // The hat must lie below a fighter in the scene, because the result is used at once.
    const Ref<Collider> head = hat.Object().GetAbove<CharacterBase>()->HeadCollider();
    const CastFilter onlyHead{.accept = [&head](Collider& one) { return head == &one; }};
    // One ray per corner, parallel to the flight. The first corner that meets the head decides, in
    // the order of the outline, not the nearest hit.
    for (Vector2 corner : weapon.Outline())
        if (std::optional<CastHit> hit =
                Physics::Ray(Vector3(corner, 0), Flat(Normalized(way)), TALLEST, onlyHead))
            return hit;
    return {};
}

}  // namespace

bool IsGround(const Ref<ICollidable>& receiver) {
    return bool(receiver.As<Ground>());
}

bool IsBird(const Ref<ICollidable>& receiver) {
    return IsOfType(receiver, LevelObjectType::Bird);
}

// ----------------------------------------------------------------------------------------------- contacts

void WeaponGeneral::OnContactBegin(const Contact& contact) {
    // Compared with the vertical part of the relative velocity only, so sliding along the ground
    // stays silent however fast it is.
    constexpr float LEAST_FALL = 250;  // units per second
    if (isCollideEnabled)
        HandleContact(contact.own, contact.other, contact.point);
    else if (contact.other && contact.other->Object().GetAbove<Ground>() &&
             std::abs(contact.relativeVelocity.y) > LEAST_FALL)
        PlayGroundSound(groundHitSound, contact.point);  // it does no more damage, but its fall can be heard
    // Touching another weapon doesn't count as solid. The flag is set after the contact is
    // handled, so during the first solid contact HandleContact still runs with the old value.
    if (contact.other && !contact.other->Object().GetAbove<WeaponGeneral>()) hasCollidedWithSolid = true;
}

// Goes through the virtual Collided, so kinds that override it, such as the flying saucer, add
// their own reaction. Returns whoever accepted the hit, or null. The description lives only for
// this call.
Ref<ICollidable> WeaponGeneral::HandleContact(const Ref<Collider>& own, const Ref<Collider>& other,
                                              Vector3 point) {
    CollisionInfo info = DescribeHit(own, other, point);
    return Collided(info);
}

// Takes a snapshot of the weapon's state at the contact. The damage is left out here; Hit fills it
// in once it knows that a fighter was struck.
CollisionInfo WeaponGeneral::DescribeHit(const Ref<Collider>& own, const Ref<Collider>& other,
                                         Vector3 point) const {
    // A hit on the hat is described again as a hit on the head if the flight leads there, so bone
    // name, collider and point are all those of the head. This relies on the head's collider not
    // being named "hat" itself.
    if (other && other->Name() == "hat")
        if (const std::optional<CastHit> head = HeadBehind(*other, *own, velocity))
            return DescribeHit(own, head->collider, head->point);
    CollisionInfo info;
    info.collider = own;
    info.otherCollider = other;
    info.shootingCharacter = shootingCharacter;
    info.position = point;
    info.direction = Normalized(velocity);
    if (other) info.boneName = other->Name();
    info.knockback = knockback;
    info.decalType = decalType;
    info.fatality = weaponType;
    info.fatalityActvationType = fatalityActivationType;
    // Speed as a share of the maximum: 600 of 1200 gives 0.5. maxSpeed must not be 0.
    info.speedRatio = Length(velocity) / maxSpeed;
    // Looks only below the part that touched, not in the whole weapon. The strongest heavy
    // collider counts, and without one the force keeps its default.
    for (const Ref<WeaponBowlDownCollider>& heavy : own->Object().GetAllBelow<WeaponBowlDownCollider>())
        info.force = std::max(info.force, heavy->CollisionForce());
    return info;
}

void WeaponGeneral::OnTriggerBegin(const Contact& contact) {
    // Solid colliders are dealt with in OnContactBegin; here only zones matter.
    if (!contact.other->IsTrigger()) return;
    for (const Ref<Character>& character : contact.other->Object().GetAllAbove<Character>(false)) {
        // A fighter may have several trigger parts, and the weapon may enter them one after the
        // other. The list makes sure that he is told just once.
        if (std::find(notifiedFighters.begin(), notifiedFighters.end(), character) != notifiedFighters.end())
            continue;
        // Noted before the call, so that a trigger that begins during the call can't notify him a
        // second time.
        notifiedFighters.push_back(character);
        character->OnWeaponTriggerPartEnter();
    }
    if (trailOrigin && contact.other->Object().LayerName() == "WaterLine") trailOrigin->SetActive(false);
}

// -------------------------------------------------------------------------------------------------- a hit

Ref<ICollidable> WeaponGeneral::Collided(CollisionInfo& info) {
    // Has to precede OnCollision, because the receivers already get to see this value.
    if (forcedFatalityActivationType) info.fatalityActvationType = *forcedFatalityActivationType;
    Ref<ICollidable> receiver;
    if (info.otherCollider) {
        // Offers the hit to the candidates in turn. The first one that returns true takes it and
        // the rest aren't asked, so their order decides who is hit. At this point info.damage
        // isn't filled in yet.
        for (const Ref<ICollidable>& candidate : info.otherCollider->Object().GetAllAbove<ICollidable>(false))
            if (candidate && candidate->OnCollision(info)) {
                receiver = candidate;
                break;
            }
    }
    // A power-up accepts the hit but doesn't go through Hit, so it causes no hit sound and doesn't
    // end the weapon's flight there.
    if (receiver && !IsOfType(receiver, LevelObjectType::PowerUp)) Hit(receiver, info);
    // Also runs if nobody accepted the hit; the receiver is null then. A weapon that may be
    // activated once clears the flag after its first contact.
    if (isMultipleTimeActivated) {
        Activate(WeaponActivationType::None, receiver);
        if (isOneTimeActivated) isMultipleTimeActivated = false;
    }
    return receiver;
}

// The heavier the weapon, the lower the sound.
void WeaponGeneral::PlayImpactSound(const std::string& sound, Vector3 place) {
    // Mass 100 gives pitch 1, mass 400 gives 0.25 to the power of 0.12, about 0.85. The limits
    // take effect below a mass of about 11 and above about 1100.
    constexpr float USUAL_MASS = 100, MASS_EXPONENT = 0.12f, MIN_PITCH = 0.75f, MAX_PITCH = 1.3f;
    const float mass = CachedRigidbody() ? rigidbody->Mass() : USUAL_MASS;
    const float pitch = std::clamp(std::pow(USUAL_MASS / mass, MASS_EXPONENT), MIN_PITCH, MAX_PITCH);
    Sounds::Play(sound, {.pitch = pitch, .place = place});
}

// A rolling weapon touches the ground many times per second, so the sound isn't started again while it plays.
void WeaponGeneral::PlayGroundSound(const std::string& sound, Vector3 place) {
    constexpr float LEAST_BOUNCE = 80;
    // Only the vertical speed tells rolling from bouncing. A weapon without a rigid body never
    // counts as rolling, so its sound always starts.
    const bool isRolling = CachedRigidbody() && std::abs(rigidbody->Velocity().y) < LEAST_BOUNCE;
    if (!isRolling || !Sounds::Playing(sound)) PlayImpactSound(sound, place);
}

// Called once for each weapon collider of the part, so one hit may play several sounds. A bird
// sounds like a fighter when pierced but is silent when struck bluntly, and other receivers are
// silent in both cases.
void WeaponGeneral::PlayHitSound(bool isPiercing, const Ref<ICollidable>& receiver, Vector3 place) {
    const bool isFighter = bool(receiver.As<CharacterBase>()), isGround = IsGround(receiver);
    if (isPiercing) {
        if (isFighter || IsBird(receiver))
            PlayImpactSound(characterPierceSound, place);
        else if (isGround)
            PlayImpactSound(groundPierceSound, place);
    } else if (isFighter) {
        PlayImpactSound(characterHitSound, place);
    } else if (isGround) {
        PlayGroundSound(groundHitSound, place);
    }
}

// The order matters: the damage is filled in first, then abilities change it, then the damage
// parts pass it on, and last the colliders decide what becomes of the weapon, for example whether
// it sticks.
void WeaponGeneral::Hit(const Ref<ICollidable>& receiver, CollisionInfo& info) {
    Ref<CharacterBase> character = receiver.As<CharacterBase>();
    const bool isBird = IsBird(receiver);
    if (!character && !isBird && CachedEmission() && Length(velocity) > emitOnCollideMinVelocity)
        emission->EmitOnCollision(info.position);
    if (isDisabledAfterCollision) isFlying = false;

    if (level) {
        if (character) {
            // Replaces the whole damage, so it must come before the abilities, which multiply
            // abilityFactor. Done later, it would wipe out their effect.
            info.damage = {.part = 1, .share = damagePercent, .speed = SpeedRatio()};
            // A pending fatality, or a weapon without a shooter, gets no abilities.
            if (!level->teams.IsFatalityExecutingReady() && shootingCharacter) {
                ApplyFreezing(character, info);
                ApplyRicochetAbility(character, info);
            }
        }
        // One throw strikes a fighter or bird once. Further contacts are ignored until the flag is
        // set again, as CollideAgainNextStep does. The ground leaves it on, so a weapon may bounce
        // and then still hit somebody.
        if (character || isBird) isCollideEnabled = false;

        const SceneObject& part = info.collider->Object();
        // A fighter in the IsFinishHim state gets no damage from these parts, yet the sounds and
        // the colliders below still run for him.
        if (isBird || (character && !character->IsFinishHim))
            for (const Ref<WeaponDamage>& damage : part.GetAllBelow<WeaponDamage>())
                damage->OnCollide(info, receiver);
        const std::vector<Ref<WeaponCollider>> colliders = part.GetAllBelow<WeaponCollider>();
        if (colliders.empty()) PlayHitSound(false, receiver, info.position);  // a part such as the handle
        for (const Ref<WeaponCollider>& collider : colliders) {
            // Whether the sound is a piercing one depends on each collider, so a blade and a blunt
            // side of one weapon can sound different.
            PlayHitSound(bool(collider.As<WeaponDriveIntoCollider>()), receiver, info.position);
            collider->OnCollide(*this, info, receiver);
        }
    }
    ChangeSortingLayerOnCollision();
}

// Leaves the weapon stuck in what it hit. Both colliders in info must be set: the outline of one
// gives the tip, the other becomes the parent.
void WeaponGeneral::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    // Comes first, so that the stuck weapon no longer touches anything while it is moved and
    // attached.
    for (const Ref<Collider>& collider : Colliders()) collider->SetEnabled(false);
    if (Ref<CharacterBase> character = collidedObject.As<CharacterBase>())
        character->stuck.Add(this,
                             BodyPartsHelper::TypeByName(info.boneName) == BodyPartsType::BodyPartsTypeLegs);
    // Otherwise physics would go on moving the weapon, and it wouldn't follow the part that it
    // sticks in.
    if (CachedRigidbody()) rigidbody->SetKinematic(true);
    if (isRotateFromDirection) Object().LookAlong(velocity);

    // By now the weapon has moved on to the end of the physics step, perhaps past a hand that it grazed. Put
    // it back to where it touched.
    const Vector3 heading = Normalized(velocity);
    // Faster weapons go in deeper: half the top speed and a depth of 40 give 20 units along the
    // flight.
    Vector3 place = Position() + heading * (SpeedRatio() * depth);
    // Shifts the weapon so that its tip is at the contact point plus the depth. With position x =
    // 80, tip 130, contact 100 and 20 units of depth to the right, place is 80 + 20 - 30 = 70, and
    // the tip ends at 120. Spinning physical weapons only get the depth.
    if (isRotateFromDirection || !isPhysical)
        place += Vector3(Flat(info.position) - TipOf(info.collider->Outline(), Flat(heading)), 0);
    // The place is in world coordinates, so it is set before the weapon becomes a child of the
    // part it hit.
    Object().SetPosition(place);
    Object().SetParent(&info.otherCollider->Object());

    if (level && level->teams.IsFatalityTarget(collidedObject.As<CharacterBase>())) {
        // Takes precedence over the rule below, so a weapon in the target of a fatality isn't
        // moved behind the body.
        ChangeSortingLayerTo("FatalityDimIgnore");
        ChangeSortingOrderTo(0);
    } else if (!IsGround(collidedObject) &&
               (isRotateFromDirection ||
                BodyPartsHelper::TypeByName(info.boneName) == BodyPartsType::BodyPartsTypeHead)) {
        // Draw it behind the body. Spinning weapons stay in front, or the body would hide them, except in the
        // head, where they would hide the face.
        ChangeSortingLayerTo("UnderCharacter");
    }
    if (isWeaponAfterCollisionAvailable) Disabled(false);
}

void WeaponGeneral::ExplodeOnce() {
    ExplodeOnce({});
}
void WeaponGeneral::ExplodeOnce(const ExplosionOptions& options) {
    Ref<ExplodeComponent> bomb = Get<ExplodeComponent>();
    // The flag is set before Explode runs, so an explosion that leads back here can't start a
    // second one. Without an ExplodeComponent the flag stays unset.
    if (bomb && !std::exchange(hasExploded, true)) bomb->Explode(*this, level, options);
}

void WeaponGeneral::BreakUp() {
    // Emits before Remove, while the weapon still has its place in the scene.
    if (CachedEmission()) emission->EmitOnExplosion(BlastPosition());
    Remove();
}

Vector3 WeaponGeneral::BlastPosition() {
    return CachedRigidbody() ? rigidbody->CenterOfMass() : Position();
}

// Keeps the field and the rigid body in step. Hits are described from the field, so changing the
// body alone would give them a wrong direction and speed. A physical weapon must have a rigid
// body.
void WeaponGeneral::SetFlightVelocity(Vector3 newVelocity) {
    velocity = newVelocity;
    if (isPhysical) CachedRigidbody()->SetVelocity(newVelocity);
}

void WeaponGeneral::CollideAgainNextStep() {
    StartRoutine([this]() -> Routine {
        co_await NextPhysicsStep();
        // Asks only after the step, so a weapon that was switched off in the meantime doesn't
        // start to hit again.
        isCollideEnabled = IsActive();
    });
}

// Turns a flying weapon into a falling one that keeps its velocity. It needs a rigid body.
void WeaponGeneral::TumbleDown() {
    constexpr float SPIN = 5;  // radians per second
    isPhysical = true;
    // From here on DriveInto treats it as a spinning weapon: it is neither turned along its flight
    // nor moved with its tip to the contact point.
    isRotateFromDirection = false;
    StopInteractingWithPlayer();
    // The wait of one step keeps the contact that made it tumble from counting again at once.
    CollideAgainNextStep();
    Ref<RigidBody> body = CachedRigidbody();
    body->SetKinematic(false);
    body->SetVelocity(velocity);
    body->SetSpin(Random().Number(-SPIN, SPIN));
}

// ---------------------------------------------------------------------------------------------- abilities

void WeaponGeneral::ApplyFreezing(const Ref<CharacterBase>& character, CollisionInfo& info) {
    if (activatedAbility != AbilityType::Freezing) return;
    // Must happen before Freeze, which gets the same info, and after Hit has filled in the damage.
    info.damage.abilityFactor *= level->StrengthOf(AbilityType::Freezing);
    character->ice.Freeze(info);
}

// The hit jumps over to the victim's two nearest teammates.
void WeaponGeneral::ApplyRicochetAbility(const Ref<CharacterBase>& character, CollisionInfo& info) {
    if (activatedAbility != AbilityType::Ricochet) return;
    constexpr std::size_t VICTIMS = 2;
    const Vector3 from = character->BodyTransform()->Position();
    const float reach = AbilitySettingsBase::Of(AbilityType::Ricochet).As<AbilityRicochet>()->maxDistance;
    std::vector<std::pair<float, Ref<Character>>> others;
    for (const Ref<Character>& other : level->teams.AliveInactiveCharacters()) {
        const float distance = Distance(from, other->BodyTransform()->Position());
        // Leaves out the victim himself, fighters who can dodge, and those exactly at the limit of
        // the reach.
        if (other != character && !other->CanDodge && distance < reach) others.emplace_back(distance, other);
    }
    // Only distances are compared. Fighters equally far away keep the order of the list, so the
    // choice is repeatable.
    std::stable_sort(others.begin(), others.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });
    if (others.size() > VICTIMS) others.resize(VICTIMS);

    // A copy, so that the changes for the others don't reach the first victim's own hit.
    CollisionInfo passedOn = info;
    passedOn.isDisableRestore = false;  // these victims get up by themselves
    passedOn.damage.abilityFactor *= level->StrengthOf(AbilityType::Ricochet);
    // Scales the share by the first damage part below the collider that struck: 1 from Hit times
    // 0.5 gives 0.5. Without such a part it stays 1.
    if (Ref<WeaponDamage> part = info.collider->Object().GetBelow<WeaponDamage>())
        passedOn.damage.part *= part->damage;
    for (const auto& [distance, other] : others) {
        CollisionInfo hit = passedOn;  // a copy, because ApplyDamage may change it
        hit.position = other->BodyTransform()->Position();
        other->ApplyDamage(hit);
        // Read again after the damage, so the effect appears where the fighter is by then.
        const Vector3 to = other->BodyTransform()->Position();
        Ref<SceneObject> effect = level->ShowEffect(InGameCharactersVfxType::Ricochet, to, 0);
        // The damage is already done, so a missing effect costs only the picture.
        if (!effect) continue;
        if (Ref<RicochetEffectRotation> rotation = effect->GetBelow<RicochetEffectRotation>())
            rotation->RotateToFaceCharacter(Flat(to - from));
    }
}

// Overwrites the value that ApplyRicochetAbility multiplies by, so it changes passed-on hits too.
void WeaponGeneral::OverrideDamages(float damage) {
    for (const Ref<WeaponDamage>& part : Object().GetAllBelow<WeaponDamage>(true)) part->damage = damage;
}

void WeaponGeneral::SetTeam(int team) {
    for (const Ref<WeaponDamage>& part : Object().GetAllBelow<WeaponDamage>(true)) part->Team = team;
}
