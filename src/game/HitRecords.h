#pragma once
// What weapons, characters, the match and finishing scenes tell each other about a hit, an explosion, a
// burning area and an aim; and the contract of everything that a weapon can hit.

#include "engine/physics/Physics.h"

// How a computed shot relates to its target.
ENUM(ShootType, None = 0, Undershoot = 1, Overshoot = 2, ShootAtTarget = 3)
ENUM(AimType, AimByAngle = 0, AimByVelocity = 1)
// Shot from the bow, or thrown from the hand.
ENUM(WeaponLaunchType, None = 0, Bow = 1, Hand = 2)
// What triggers a weapon's second stage, and for hits: on what.
ENUM(WeaponActivationType, None = 0, Tap = 1, Hit = 5, Timer = 6)
ENUM(CollideObjectType, None = 0, Character = 1, Ground = 2, All = 3)
ENUM(EmitType, None = 0, Shoot = 1, Activate = 2)
ENUM(DecalType, None = 0, Blood = 1, Scorch = 2, Acid = 3)
// How a finishing hit was delivered; a finishing scene plays only when it shares a flag.
FLAGS(FatalityActivationType, None = 0, Explode = 1, Collision = 2, Periodical = 4, AnyType = 7)
ENUM(PeriodicalDamageType, None = 0, Fire = 1, Acid = 2, Electricity = 3, AlienProbeFire = 4,
     ThorElictricity = 5, AlienProbeUpgradeFire = 6)

// What a body does about a blow: is carried off on the point, folds over the edge, is pushed along by the
// weight, or whirled about.
ENUM(BlowType, Knock = 0, Stab = 1, Cut = 2, Slam = 3, Slap = 4)

class Character;
enum class WeaponType : int;

// What the one who strikes brings along.
struct HitDamage {
    float part = 0;  // 25 for every blow at full speed, unless a stage says otherwise; or a burst, or a flame
    float share = 1;  // of it that this weapon deals: "damagePercent" in numbers/weapons.json
    float speed = 1;  // of the weapon's greatest
    float trick = 1;  // critical blows cost more, freezing ones and ricochets less
    float reach = 1;  // how much of a burst gets as far as here
};

// One hit: what the weapon tells of it, and below that what whoever was struck has made of it.
struct CollisionInfo {
    Ref<Collider> collider;       // the weapon's own
    Ref<Collider> otherCollider;  // what was hit
    Vector3 position{0};
    Vector3 direction{0};  // unit vector of the weapon's flight
    HitDamage damage;
    float speedRatio = 0;  // weapon speed over its greatest speed; can exceed 1
    float force = 0;       // with which it knocks over
    BlowType blow = BlowType::Knock;
    DecalType decalType = DecalType::None;
    std::string boneName;  // of a fighter, or "hat": decides the body part
    WeaponType fatality{};
    bool shouldDisableCuts = false;
    bool isDisableRestore = false;  // the receiver owes no getting up for this hit
    bool isDisableFatality = false;
    FatalityActivationType fatalityActvationType = FatalityActivationType::AnyType;
    Ref<Character> shootingCharacter;

    bool isCritical = false;
    bool shouldntApplyRagdoll = false;  // he stays on his feet
    Ref<Character> currentCharacter;    // himself, once a finishing scene has begun
};

struct ExplosionInfo {
    Vector3 position{0};
    float force = 0;
    float minForce = 0;  // the lowest fall-off coefficient
    float radius = 0;
    float damage = 0;  // at full strength
    WeaponType weaponType{};
    DecalType decalType = DecalType::None;  // what it leaves on whom it reaches
    bool isFatalityStartedWithDelay = false;
    float fatalityDelay = 0;
    bool shouldntApplyRagdoll = false;
    float ReachAt(Vector3 point) const;  // how much of it gets there
};

// An area that goes on hurting. Weapons keep one as a field of their blueprint.
struct PeriodicalDamageInfo {
    Vector3 position{0};
    WeaponType weaponType{};
    float frequency = 0;  // ticks a second
    float radius = 0;
    float damage = 0;  // of the first tick
    float duration = 0;
    bool isSpreadEnabled = false;
    PeriodicalDamageType type = PeriodicalDamageType::None;
    RECORD(PeriodicalDamageInfo, position, weaponType, frequency, radius, damage, duration, isSpreadEnabled,
           type)
};

struct ShootingInfo {
    float angle = 0;     // degrees above the shooter's forward horizontal
    float velocity = 0;  // units a second
    float ratio = 0;     // stretch of the aim, 0 to 1
    ShootType type = ShootType::None;
    bool autoActivation = false;  // the computer's shot triggers the second stage by itself
};

class ICollidable {
public:
    virtual ~ICollidable() = default;
    // A contact has reached this. True accepts the hit; false lets the weapon look further up.
    virtual bool OnCollision(CollisionInfo& collisionInfo) = 0;
    virtual void ApplyDamage(CollisionInfo& collisionInfo) = 0;
    virtual void ApplyForce(float force, ForceMode forceMode, CollisionInfo& collisionInfo) = 0;
    virtual bool IsAffectedInRadius(Vector3 position, float radius) = 0;
    virtual std::vector<Ref<Collider>> AffectedObjects(Vector3 position, float radius) = 0;
    virtual void Shock() {}  // after the hit, by what is full of lightning
};
