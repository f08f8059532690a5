#pragma once
// Records that weapons, fighters, the match and finishing scenes exchange about hits, explosions, burning
// areas and aims; and ICollidable, the interface of everything that a weapon can hit.

#include "engine/physics/Physics.h"

// How a computed shot relates to its target.
ENUM(ShootType, None = 0, Undershoot = 1, Overshoot = 2, ShootAtTarget = 3)
ENUM(AimType, AimByAngle = 0, AimByVelocity = 1)
// Shot from the bow, or thrown from the hand.
ENUM(WeaponLaunchType, None = 0, Bow = 1, Hand = 2)
// What triggers a weapon's second stage; if it is a hit, CollideObjectType says on what.
ENUM(WeaponActivationType, None = 0, Tap = 1, Hit = 5, Timer = 6)
ENUM(CollideObjectType, None = 0, Character = 1, Ground = 2, All = 3)
ENUM(EmitType, None = 0, Shoot = 1, Activate = 2)
ENUM(DecalType, None = 0, Blood = 1, Scorch = 2, Acid = 3)
// How the finishing hit was delivered. A finishing scene has such flags too, and plays only if one of them
// matches.
FLAGS(FatalityActivationType, None = 0, Explode = 1, Collision = 2, Periodical = 4, AnyType = 7)
ENUM(PeriodicalDamageType, None = 0, Fire = 1, Acid = 2, Electricity = 3, AlienProbeFire = 4,
     ThorElictricity = 5, AlienProbeUpgradeFire = 6)

// How a hit moves the body: Stab carries it along on the point, Cut folds it over the blade, Slam pushes it
// back, Slap whirls it round. Knock does nothing special.
ENUM(KnockbackType, Knock = 0, Stab = 1, Cut = 2, Slam = 3, Slap = 4)

class Character;
enum class WeaponType : int;

// What the attacker contributes to a hit's damage: factors, which DamageOf multiplies.
struct HitDamage {
    float part = 0;            // base damage: 25 for most weapons; campaign stages can override it
    float share = 1;           // factor of the weapon: "damagePercent" in assets/balance/weapons.json
    float speed = 1;           // weapon speed as a fraction of its top speed
    float abilityFactor = 1;   // factor of abilities: critical hits, freezing, ricochets
    float distanceFactor = 1;  // explosions: strength left at the victim's distance
};

// One hit. The weapon describes it, but sets `damage` only when the victim has accepted the hit. The victim
// sets the fields from isCritical on.
struct CollisionInfo {
    Ref<Collider> collider;       // the weapon's own
    Ref<Collider> otherCollider;  // what was hit
    Vector3 position{0};
    Vector3 direction{0};  // unit vector of the weapon's flight
    HitDamage damage;
    float speedRatio = 0;  // weapon speed divided by its maxSpeed; can exceed 1
    float force = 0;       // collisionForce of the weapon; strong hits cut to the bone
    KnockbackType knockback = KnockbackType::Knock;
    DecalType decalType = DecalType::None;
    std::string boneName;  // bone of a fighter, or "hat": decides the body part
    WeaponType fatality{};
    bool shouldDisableCuts = false;
    bool isDisableRestore = false;  // the victim doesn't get up by himself after this hit
    bool isDisableFatality = false;
    FatalityActivationType fatalityActvationType = FatalityActivationType::AnyType;
    Ref<Character> shootingCharacter;

    bool isCritical = false;
    bool shouldntApplyRagdoll = false;  // the victim stays on his feet
    Ref<Character> currentCharacter;    // the victim, once a finishing scene has begun
};

struct ExplosionInfo {
    Vector3 position{0};
    float force = 0;
    float minForce = 0;  // lower limit of DistanceFactorAt
    float radius = 0;
    float damage = 0;  // at the centre; DistanceFactorAt reduces it
    WeaponType weaponType{};
    DecalType decalType = DecalType::None;  // wound that it leaves on fighters
    bool isFatalityStartedWithDelay = false;
    float fatalityDelay = 0;
    bool shouldntApplyRagdoll = false;
    float DistanceFactorAt(Vector3 point) const;  // strength left at that point: 1 at the centre
};

// An area that does damage over time, such as a fire. Weapons that create one have these settings in their
// blueprint.
struct PeriodicalDamageInfo {
    Vector3 position{0};
    WeaponType weaponType{};
    float frequency = 0;  // ticks per second
    float radius = 0;
    float damage = 0;  // of the first tick; later ones do less
    float duration = 0;
    bool isSpreadEnabled = false;
    PeriodicalDamageType type = PeriodicalDamageType::None;
    RECORD(PeriodicalDamageInfo, position, weaponType, frequency, radius, damage, duration, isSpreadEnabled,
           type)
};

struct ShootingInfo {
    float angle = 0;     // degrees above the horizontal; beyond 90 or -90 it points to the left
    float velocity = 0;  // units per second
    float ratio = 0;     // how far the aim is pulled back, 0 to 1
    ShootType type = ShootType::None;
    bool autoActivation = false;  // for AI shots: the weapon's second stage triggers automatically
};

class ICollidable {
public:
    virtual ~ICollidable() = default;
    // Called on contact. Returns true to accept the hit, or false to leave it to the next ICollidable among
    // the parents. If a fighter waits to be finished off, this starts his finishing scene.
    virtual bool OnCollision(CollisionInfo& collisionInfo) = 0;
    virtual void ApplyDamage(CollisionInfo& collisionInfo) = 0;
    virtual void ApplyForce(float force, ForceMode forceMode, CollisionInfo& collisionInfo) = 0;
    virtual bool IsAffectedInRadius(Vector3 position, float radius) = 0;
    virtual std::vector<Ref<Collider>> AffectedObjects(Vector3 position, float radius) = 0;
    virtual void Shock() {}  // called after a hit that gives an electric shock
};
