#pragma once
// The body of a fighter: health, hits, falling as a ragdoll and getting up again. Character adds turns,
// aiming and throwing. The .cpp files: CharacterBase (hits and health), CharacterRagdoll (into the ragdoll
// and up again), CharacterAnimations, CharacterAbilities (what abilities do to a fighter).

#include "engine/core/Ease.h"
#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"
#include "game/LevelObject.h"
#include "game/characters/Fall.h"
#include "game/characters/Ice.h"
#include "game/characters/StuckWeapons.h"

class AmountFx;
enum class AbilityType : int;
class CharacterAnimationCache;
class CharacterDamageHandler;
class GUIEffectController;
class IFatalityManager;
enum class InGameCharactersVfxType : int;
class MaskManager;
class Match;
class SkeletonRagdoll;

ENUM(CharacterType, None = 0, Normal = 1, Beefy = 2, Plumpy = 3, BigPlumpy = 4)
ENUM(CharacterVoiceType, None = 0, Woman = 1, ManNormal = 2, ManBeefy = 3, ManPlumpy = 4)
ENUM(CharacterMode, None = 0, Alternative = 2, Random = 3)

struct JumpingOutOfWaterSettings {
    float duration = 1;
    Ease ease = Ease::OutQuad;
    float delayBeforeSplash = 0;
    RECORD(JumpingOutOfWaterSettings, duration, ease, delayBeforeSplash)
};

class CharacterBase : public LevelObject, public ICollidable {
public:
    static constexpr const char* BODY_BONE_NAME = "body";
    static constexpr const char* FollowBonesRootName = "FollowBones";

    FIELDS(CharacterBase, LevelObject, characterType, characterVoiceType, skeletonAnimation, ragdoll, health,
           bodyTransform, fall.restoreVelocityRoot, minVelocityToRagdollPause, masksManager, fatalityManager,
           shouldSpawnAllFatalities, damageHandlerBlueprint, headCollider, minDamageForPainSound,
           appleHeightOffset, characterMode, cameraBoneTransform, disabledSlotsOnDamage,
           disabledSlotsOnFatality, disabledEffectsOnFatality, horizontalSortingOrderIncreaseAmount,
           jumpingOutOfWaterSettings)
    CharacterBase();
    ~CharacterBase() override;

    static inline Event<int, float> OnCharacterFall;  // Tier and x of a fighter who falls for the first time
    static inline Event<CharacterBase*> OnCharacterGroundCollided;
    static inline Event<> OnHealthChanged;
    // The victim, and the damage, which may exceed the health that he had left.
    static inline Event<CharacterBase*, float> OnHurt;
    static inline Event<CharacterBase*, const CollisionInfo&> OnStruck;  // the victim, and the hit
    static inline Event<CharacterBase*> OnGetUpStart, OnGetUpEnd;

    virtual void Init(const Ref<Match>& newLevel, float forcedHealth);
    virtual void InitHealth(float forcedHealth);
    virtual void UpdateAnimations(float deltaTime);  // each physics step, after UpdateBody
    void UpdateBody(float deltaTime);

    // --- Parts of the fighter.
    Fall fall{*this};
    Ice ice{*this};
    StuckWeapons stuck;

    // --- Hits.
    bool OnCollision(CollisionInfo& info) override;
    void ApplyDamage(CollisionInfo& info) override;
    void ApplyForce(float force, ForceMode mode, CollisionInfo& info) override;
    void KnockBack(const CollisionInfo& info);  // throws the ragdoll in the direction of the hit
    void Faint();                               // falls over backwards without a hit
    void ShowDamage(const CollisionInfo& info, float damage);
    void ReportHit(const CollisionInfo& info) const;
    void PlayVoice(std::string_view what) const;  // "scream", "gasp" or "cheer", in his own voice
    void PlayPainSound();
    bool IsAffectedInRadius(Vector3 position, float radius) override;
    std::vector<Ref<Collider>> AffectedObjects(Vector3 position, float radius) override;
    virtual void ApplyExplosionForce(const ExplosionInfo& explosion);
    virtual void ApplyPeriodicalDamage(const PeriodicalDamageInfo& tick);

    // --- Health.
    float Health() const { return health; }
    void SetHealth(float value);
    float InitialHealth() const { return initialHealth; }
    float MaxHealth() const { return maxHealth; }
    void SetMaxHealth(float value) { maxHealth = value; }
    int HealthPercents() const { return int(health * 100 / initialHealth); }
    bool IsDead() const { return health <= 0; }
    void AddHealth(int amount);
    void AddLifePercent(float fraction);
    void ReduceHealth(float amount) { health -= amount; }
    void ForceHealth(float value);

    // --- Ragdoll and getting up.
    void ApplyCharacterRagdoll(bool restoreNeeded);
    void StopRagdoll();
    void StopRagdollDelayed();  // as soon as the body rests on the ground
    void GetUp();
    void PlayStandUpAnimation();
    void CarryTo(float x);  // moves the fighter to x while he gets up
    void JumpOutOfWater(float targetX);
    void ShiftCharacterRoot();  // moves the object to the ground under the lying body, which stays in place
    void SetColliders(bool enabled);
    void SetCollidersAsTriggers(bool isTriggers);
    // Ends the ragdoll for a finishing scene: the fighter catches a burning ball, or just gets up.
    void RestoreBurningBall();
    void RestoreLumberBrutality();

    bool IsInRagdoll() const;
    bool IsGettingUp() const;

    // --- Animations. Unknown names are logged; known animations that the skeleton lacks are skipped.
    void SetAnimation(int track, std::string_view name, bool loop);
    void AddAnimation(int track, std::string_view name, bool loop);
    void StopAnimation(int track) { skeletonAnimation->ClearTrack(track); }
    void PlayIdleAnimation();
    void PlayGetSkillAnimation();
    void PlayWinAnimation();
    void StartDefaultAnimation() { SetAnimation(0, "default", true); }
    void StartFaceDefaultAnimation() { SetAnimation(0, "face_default", true); }
    void StartFaceKOAnimation() { SetAnimation(0, "face_ko", true); }
    void ApplyDamageAnimation();
    virtual void StartFireAnimation();
    virtual void StartElectricityAnimation();
    void StartElectricityIdleAnimation();
    void StartElectricityEffect();
    void StopElectricityEffect(float delay);

    // --- Abilities, and the change of turns.
    void ActivateAbilities(AbilityType ability);

    // --- Finishing.
    void ForceSetIsFinishHim() { IsFinishHim = true; }
    void PrepareForFinishHimScreen();
    void DisableSlotsOnFatality();
    void DisableEffectsOnFatality();

    // --- Plain state.
    ::CharacterType CharacterType() const { return characterType; }
    ::CharacterVoiceType CharacterVoiceType() const { return characterVoiceType; }
    Ref<Skeleton> SkeletonAnimation() const { return skeletonAnimation; }
    CharacterAnimationCache& AnimationCache() const { return *animationCache; }
    Ref<SkeletonRagdoll> Ragdoll() const { return ragdoll; }
    Ref<RigidBody> RootRigidBody() const;
    Ref<RigidBody> HeadRigidBody() const;
    Ref<SceneObject> BodyTransform() const { return bodyTransform; }
    Ref<SceneObject> CameraBoneTransform() const {
        return cameraBoneTransform ? cameraBoneTransform : bodyTransform;
    }
    Ref<Collider> HeadCollider() const { return headCollider; }
    Ref<IFatalityManager> FatalityManager() const { return fatalityManager; }
    Ref<MaskManager> MasksManager() const { return masksManager; }
    Ref<CharacterDamageHandler> DamageHandler();
    bool HasPeriodicalDamage() const;  // suffers damage over time, such as a fire
    // Colliders of the body parts, and the BoneFollower of each bone (on the same object as its collider).
    // Finishing scenes use them too.
    const std::vector<Ref<Collider>>& PartsColliders() const { return partsColliders; }
    const std::vector<Ref<BoneFollower>>& FollowBones() const { return followBones; }
    Vector3 BoyPosition() const;  // of the ragdoll if it is active, else of this object
    Vector3 BodyPosition() const;
    Vector3 PositionOnFloor(float x) const;
    // Shows an effect where the body is now, for that many seconds (0: until it is removed).
    Ref<SceneObject> ShowEffect(InGameCharactersVfxType kind, float seconds);
    void RaiseDust(Vector3 place, float size) const;
    float DestinationX() const { return destinationX.value_or(Position().x); }
    float FindFreeX(bool isNewcomer = false) const;  // the nearest x with room to stand
    bool IsUnderWater() const;
    bool IsFlipped() const { return isFlipped; }
    void SetIsFlipped(bool flipped);
    bool IsFrozen() const { return ice.IsFrozen(); }
    bool IsAI() const { return isAI; }
    void SetIsAI(bool ai) { isAI = ai; }
    float AppleHeightOffset() const { return appleHeightOffset; }
    int HorizontalSortingOrderIncreaseAmount() const { return horizontalSortingOrderIncreaseAmount; }
    bool ShouldSpawnAllFatalities() const { return shouldSpawnAllFatalities; }
    Ref<Match> GetLevel() const { return level; }

    bool ForceNotRestore = false;  // set by finishing scenes and weapons: the body can't get up
    bool IsAnimationPaused = false;
    bool IsInvinsible = false;
    bool IsFinishHim = false;  // waits to be finished off
    int Tier = 0;              // row in the formation

    void OnWake() override;
    void OnEnable() override;

    // --- Not used by the game yet.
    static inline Event<> OnJumpingOutOfWaterEnd;
    virtual void ApplyPeriodicalDamageFinishedEffect(Vector3 force);
    void RestoreActionFatality();  // gets up, and drops the weapons stuck in the legs
    void StartFireDeathAnimation();
    void StartElectricityDeathAnimation();

protected:
    virtual void AnimationState_Event(const std::string&) {}
    virtual void FatalityManager_OnFatalityEnd(WeaponType weapon);
    void Level_OnPlayerChanged(int number);

    void Play(int track, const std::string& animation, bool loop);  // skipped if the skeleton lacks it
    void Queue(int track, const std::string& animation, bool loop);
    void PlayUnlessPlaying(const char* animation);
    void StopShock();
    void ShadeTheDead();
    void EmptySlots(const std::vector<std::string>& names);

    // A hit on a random body part, for explosions and fires, which have no point of contact.
    CollisionInfo DescribeRandomHit(FatalityActivationType activation, WeaponType weapon);
    void StartFatalityAfter(CollisionInfo hit, float delay);

    void ApplyCriticalDamage(CollisionInfo& info) const;
    void ApplyVampirism(const CollisionInfo& info, float damage);

    ::CharacterType characterType = ::CharacterType::None;
    ::CharacterVoiceType characterVoiceType = ::CharacterVoiceType::None;
    Ref<Skeleton> skeletonAnimation;
    Ref<SkeletonRagdoll> ragdoll;
    float health = 3;
    Ref<SceneObject> bodyTransform, cameraBoneTransform;
    float minVelocityToRagdollPause = 4;
    Ref<MaskManager> masksManager;
    Ref<IFatalityManager> fatalityManager;
    bool shouldSpawnAllFatalities = false;
    Ref<CharacterDamageHandler> damageHandlerBlueprint;
    Ref<Collider> headCollider;
    float minDamageForPainSound = 10;
    float appleHeightOffset = 160;
    ::CharacterMode characterMode = ::CharacterMode::None;
    std::vector<std::string> disabledSlotsOnDamage, disabledSlotsOnFatality;
    std::vector<Ref<GUIEffectController>> disabledEffectsOnFatality;
    int horizontalSortingOrderIncreaseAmount = 0;
    JumpingOutOfWaterSettings jumpingOutOfWaterSettings;

    std::unique_ptr<CharacterAnimationCache> animationCache;
    Ref<Match> level;
    Ref<CharacterDamageHandler> damageHandler;
    std::vector<Ref<Collider>> partsColliders;
    std::vector<Ref<BoneFollower>> followBones;
    std::optional<float> destinationX;  // x to which he is carried while getting up
    bool isFlipped = false;
    bool isRigidbodySetToPause = false;  // the ragdoll ends as soon as it rests
    float initialHealth = 0, maxHealth = 0, lastTurnDamageAmount = 0;
    bool isAI = false;
    float shownDamage = 0, unshownDamage = 0;
    float vampirismRemainder = 0;           // Vampirism: part of a health point not yet given to the thrower
    std::optional<float> unshownVampirism;  // Vampirism: health given, but not shown yet
    Ref<AmountFx> damageLabel;
    bool hasFallen = false, isInShade = false;
    Ref<SceneObject> electricityEffectHead, electricityEffectBody;
    AbilityType activatedAbility{};
};
