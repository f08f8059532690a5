#pragma once
// The zombie show. Zombies come in waves, on foot, out of the ground or from the sky, and eat the nearest
// fighter. Some jump, some carry a weapon, and one kind explodes and kills other zombies near it. Each kill
// scores, and a headshot scores one more. The show ends after the last wave, or when the whole team is dead.

#include "game/characters/Character.h"
#include "game/modes/LevelForPoints.h"
#include "game/modes/SimpleChangedOverTimeValue.h"
#include "utils/AssetLink.h"

class LevelZombies;

ENUM(ZombieState, None = 0, Walk = 1, AppearGround = 2, AppearFalling = 3, AppearFallingStand = 4, Dead = 5,
     JumpStart = 6, Jump = 7, JumpEnd = 8, Eat = 9)
ENUM(ZombieNameType, None = 0, Regular = 1, Fast = 2, Fat = 3, Boss = 4, SWAT = 5, Chef = 6, Acid = 7,
     SixtyNine = 8, Nurse = 9)
// How a zombie appears: on foot, out of the ground or from the sky; from the right, or from the left.
ENUM(ZombieAppearState, None = 1, Ground = 2, Air = 4, GroundLeft = 8, AirLeft = 16, Left = 32)

// What the zombies of one kind have in common.
struct ZombieInfo {
    ZombieNameType zombieType = ZombieNameType::None;
    int points = 1;
    // A zombie jumps at its victim from a random distance in this range.
    float minDistanceForKillingCharacter = 0, maxDistanceForKillingCharacter = 0;
    float distanceForKillingCharacterWithWeapon = 0;  // at which an armed zombie strikes
    bool canJump = true;                              // otherwise it walks up to its victim
    bool isKamikaze = false;                          // dies of any hit, and explodes
    float speedForDefaultAnimationTimescale = 1;      // walking speed at which the animation looks right
    float zombieFallingSpeed = 0, zombieJumpSpeed = 0, zombieJumpHeightY = 0;
    // Distances from the team. Zombies from the ground or the sky appear between the first two; those on foot
    // at the third, or further away if that is in view.
    float rightSpawnPointMin = 0, rightGroundOrAirSpawnPointMax = 0, rightSpawnPointMax = 0;
    float minTopSpawnPoint = 0, maxTopSpawnPoint = 0;
    // One entry per wave; the last one also counts for all later waves. Speed and health can grow with time,
    // so that slow players meet faster zombies.
    std::vector<int> headshotsForDeath{1};
    std::vector<SimpleChangedOverTimeValue> speed{{}}, health{{1, 1, 0}};
    RECORD(ZombieInfo, zombieType, points, minDistanceForKillingCharacter, maxDistanceForKillingCharacter,
           distanceForKillingCharacterWithWeapon, canJump, isKamikaze, speedForDefaultAnimationTimescale,
           zombieFallingSpeed, zombieJumpSpeed, zombieJumpHeightY, rightSpawnPointMin,
           rightGroundOrAirSpawnPointMax, rightSpawnPointMax, minTopSpawnPoint, maxTopSpawnPoint,
           headshotsForDeath, speed, health)
};

// An item that a zombie may wear or carry, drawn in front of a slot of its skeleton. Zombies with a weapon
// strike instead of jumping and biting.
struct ZombieEquipment {
    Ref<Renderer> item;
    std::string slot;
    bool isWeapon = false;
    float appearProbability = 1;
    RECORD(ZombieEquipment, item, slot, isWeapon, appearProbability)
};
struct FallingAnimation {
    std::string fallingAnimationName, standingUpAnimationName;
    RECORD(FallingAnimation, fallingAnimationName, standingUpAnimationName)
};

class Zombie : public Character {
public:
    FIELDS(Zombie, Character, zombieInfo, explodeForce, explodeProbability, soundPrefix,
           availableFallingAnimations, bodyHitReactions, availableEquipmentItems, bomb, hat,
           hatPresenceProbability, headshotsToRemoveHat)
    static Event<Zombie*, bool> OnZombieKilled;  // true for a headshot
    static Event<Zombie*, CharacterBase*> OnZombieApproachedPlayer;

    void Appear(const Ref<LevelZombies>& newLevel, ZombieAppearState appearState);
    void OnEnable() override;
    void UpdateAnimations(float deltaTime) override;
    void ApplyDamage(CollisionInfo& info) override;
    void ApplyExplosionForce(const ExplosionInfo& explosion) override;
    void StartFireAnimation() override {}
    void StartElectricityAnimation() override {}
    void KillZombie();

    const ZombieInfo& Kind() const { return zombieInfo; }
    ZombieState CurrentZombieState() const { return state; }
    bool IsAlive() const { return state != ZombieState::Dead; }
    bool IsKamikaze() const { return zombieInfo.isKamikaze; }
    bool HasWeapon() const { return hasWeapon; }

protected:
    void AnimationState_Event(const std::string& name) override;

private:
    void SetState(ZombieState next);
    void Walk(float deltaTime);
    void Leap(float deltaTime);
    float AttackDistance() const;  // distance at which it attacks its victim
    void AttackTarget();
    void Bite();
    void SpitOutBone();
    void PlayWalk();
    void GotUp(CharacterBase* who);
    void Die(CollisionInfo& info, bool isNeedExplode, bool isByHead);
    void Burst();
    void EmitBrainAndGuts();
    void RemoveHat(Vector3 direction);

    ZombieInfo zombieInfo;
    float explodeForce = 100, explodeProbability = 0;
    std::string soundPrefix;  // "…_walk", "…_jump", "…_eat"
    std::vector<FallingAnimation> availableFallingAnimations{{}};
    std::vector<std::string> bodyHitReactions{""};
    std::vector<ZombieEquipment> availableEquipmentItems;
    Ref<Renderer> bomb;  // on the belly of an exploding zombie
    Ref<Renderer> hat;   // comes off after hits on the head
    float hatPresenceProbability = 0;
    int headshotsToRemoveHat = 1;

    Ref<LevelZombies> zombies;
    ZombieState state = ZombieState::None;
    Ref<CharacterBase> target;
    float walkingSpeed = 0, jumpDistance = 0, floorHeight = 0, eatTime = 0;
    Vector3 jumpStart{0}, jumpEnd{0};
    FallingAnimation falling;
    bool hasWeapon = false;
    int headshots = 0, headshotsForDeath = 1, bites = 0;
};

struct WaveUnitInfo {
    ZombieNameType type = ZombieNameType::None;
    ZombieAppearState appearState = ZombieAppearState::None;
    float timeBeforeUnit = 0;
    RECORD(WaveUnitInfo, type, appearState, timeBeforeUnit)
};
struct Wave {
    std::vector<WaveUnitInfo> units;
    float timeBeforeWave = 0;
    float additionalTimeBeforeAirStrike = 0;  // seconds after the last unit; negative: before it
    RECORD(Wave, units, timeBeforeWave, additionalTimeBeforeAirStrike)
};

class LevelZombies : public LevelForPoints {
public:
    FIELDS(LevelZombies, LevelForPoints, zombiesParent, zombiesBlueprints, zombiesWithRagdollAfterExplosion,
           waves, waveOfBox, deadZombieDelayBeforeRemovingMin, deadZombieDelayBeforeRemovingMax,
           explosionEffectBlueprint, explosionRange, rocketBlueprint, planeBlueprint, rocketsCount,
           rocketStartHeight, rocketStartAngle, rocketStartSpeed, rocketRadius, minDistanceToCharacter,
           maxDistanceToCharacter)

    static inline Event<> OnAirStrikeReady;
    static inline Event<int> OnWaveStarted;                        // index; also when a wave is restarted
    static inline Event<float, CharacterBase*> OnZombalityShowed;  // delay in seconds; last fighter to fall

    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    Vector3 LeftArcherPosition() override;
    void UpdateLevel(float deltaTime) override;
    void OnEnable() override;

    // Weapons, explosions and fires hurt only zombies.
    bool IsAgainstCrowd() const override { return true; }
    CharacterList AliveTargets() const override;
    void Explode(const ExplosionInfo& explosionInfo) override;
    void ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo, bool) override;
    void OnCharacterDead(const Ref<Character>& character) override;
    void TapFlyingWeapons() override;

    const std::vector<Ref<Zombie>>& AllZombies() const { return allZombies; }  // the dead too, for a while
    Ref<CharacterBase> GetClosestCharacter(Vector3 point) const;
    int WaveIndex() const { return waveIndex; }
    float SessionTimer() const { return sessionTimer; }  // seconds since the first wave
    float CurrentAirStrikeProgress() const;              // 0 to 1: the air strike is due at 1; afterwards 0
    bool CanRevive() const;                              // once, for a rewarded ad
    void Revive();                                       // the team gets up again, and the wave restarts
    void KillAllZombies();

private:
    Routine PlayOpening();
    Routine PlayWaves();  // from the current one on
    Routine Lose(Ref<Character> last);
    Routine TakePlaces();
    Routine AirStrike();
    Routine FlyRocket(Vector3 from);
    void Announce();
    void Spawn(const WaveUnitInfo& unit);
    void ShowProgress(float ofWave);
    void Zombie_OnZombieKilled(Zombie* zombie, bool isByHead);
    void Zombie_OnZombieApproachedPlayer(Zombie* killer, CharacterBase* victim);
    void FinishOff(Character& victim, WeaponType by);
    void BlowUpVictim(Character& victim, const Zombie& kamikaze);
    void Burst(const Zombie& kamikaze);
    void ShowZombality(Character& victim);

    Ref<SceneObject> zombiesParent;
    std::vector<Ref<Zombie>> zombiesBlueprints;
    // Most zombies that one explosion knocks over. The others only take damage.
    int zombiesWithRagdollAfterExplosion = 2;
    std::vector<Wave> waves;
    int waveOfBox = 2;  // index of the wave before which a box appears
    float deadZombieDelayBeforeRemovingMin = 10, deadZombieDelayBeforeRemovingMax = 20;
    AssetLink explosionEffectBlueprint;
    float explosionRange = 200;  // of an exploding zombie

    // The air strike: helps players who take too long.
    Ref<SceneObject> rocketBlueprint, planeBlueprint;
    int rocketsCount = 15;
    float rocketStartHeight = 3000, rocketStartAngle = 300, rocketStartSpeed = 2500, rocketRadius = 0;
    float minDistanceToCharacter = 200, maxDistanceToCharacter = 3000;

    std::vector<float> places;  // x of each fighter
    std::vector<Ref<Zombie>> allZombies;
    int waveIndex = 0;
    RoutineHandle playing;
    float sessionTimer = 0, waveTimer = 0;
    bool isAirStrikePending = false, isRevivalUsed = false;
};
