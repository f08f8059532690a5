#pragma once
// A fighter that takes turns: greets, draws, aims, shoots, waits, is held for finishing, dies. Character.cpp
// tells the turn, CharacterDeath.cpp the end and the dodge, ComputerAim.cpp how the computer aims.

#include "game/characters/CharacterBase.h"

enum class CharacterAnimationType : int;
enum class CharacterNameType : int;

// From which shot on the computer hits with which chance.
struct HittingProbability {
    int shotCount = 0;
    float minProbability = 0, maxProbability = 0;
    RECORD(HittingProbability, shotCount, minProbability, maxProbability)
};

class Character : public CharacterBase {
public:
    static constexpr float FINISH_HIM_CAMERA_DELAY = 0.4f;     // seconds until he hangs in his place
    static constexpr float HITTING_OFFSET = 800;               // units by which the worst shot misses
    static constexpr float INACTIVITY_TIME = 2;                // seconds without a pull until the arm sinks
    static constexpr float ANIMATION_RANDOM_AMPLITUDE = 0.2f;  // seconds by which comrades differ

    FIELDS(Character, CharacterBase, handAnchorTransform, arrowAnchorTransform, hittingProbabilities,
           characterNameType, availableWeapons, shockType, winningAnimationName, shootBounds)

    static inline Event<> OnReadyToAim;
    static inline Event<Character*> OnDead;  // some time after his last blow

    void Init(const Ref<Match>& newLevel, float forcedHealth) override;

    // --- The turn.
    void PrepareToTurn();
    void BeginCharge(bool isNeedToAdd);
    void SetCurrentAngleAndVelocity(const ShootingInfo& info, float stretchRatio, bool isAnimated);
    void UpdateAimingAnimationWithRatioAndAngle(float ratio, float angle, bool isAnimated);
    void PlayReleaseAnimation();
    void PlayRandomizedIdleAnimation();  // soon, not all at once
    void PlayRandomizedWinAnimation();
    void TimeOutWithPrepareShooting();
    // An emote for whoever stands idle, with that chance in percent.
    void SetAnimationWithType(CharacterAnimationType type, float probability);
    void Flinch();
    void UpdateInactivityAnimation(float deltaTime);
    void LetArmsSink();  // he aims no more
    void UserAimingActionDetected();
    void PlayTwitchAnimation(bool isTired);  // of holding a drawn bow
    void StartPlayerGetSkillAnimation(AbilityType ability);
    virtual Ref<SceneObject> WeaponAnchorTransform(WeaponLaunchType kind) const;
    Vector3 WeaponReleasePosition(WeaponLaunchType kind) const;
    void UpdateWeaponReleasePosition();
    bool IsReadyToAim() const { return !isWaitDrag; }

    // --- The computer's aim.
    // Below 0 nothing is forced: the chance follows from the match and from this fighter's own table.
    float CalculateHitProbability(bool isPlayerLoses, bool isIndividualProbability = false,
                                  float forcedProbability = -1);
    // A chance of 1 aims at the target; less aims above or below it. The answer is for
    // SetCurrentAngleAndVelocity: it turns the fighter to the target too.
    ShootingInfo GetShootingInfoByAimType(WeaponLaunchType launchType, Vector3 targetPosition,
                                          float hittingProbability, bool autoActivate, AimType aimType);
    float ShootingAngle(WeaponLaunchType launchType, Vector3 enemyPosition);
    ShootingInfo GetShootingInfoByAngle(WeaponLaunchType launchType, Vector3 start, Vector3 target);

    // --- The end.
    bool OnCollision(CollisionInfo& info) override;
    void KillFinishHimCharacter(const char* lastAct = "relief");  // a clip
    void BlowUp(const ExplosionInfo& blast);                      // one who is dead: he flies, and stays down
    void Dead(bool fatalityMissed);
    void SetIsKnockoutSoundPlayed(bool played);
    bool IsNeedCollidersEnable() const;
    void UpdateColliders();
    void UpdateCollidersOnPlayerChange(int player);
    void SetPassiveAbilities();  // who dodges is passed by weapons from now on
    void ResetDodgeAbility();
    void OnWeaponTriggerPartEnter();
    void Duck();

    // --- Plain state.
    ::CharacterNameType CharacterNameType() const { return characterNameType; }
    const std::vector<WeaponType>& AvailableWeapons() const { return availableWeapons; }
    void SetAvailableWeapons(std::vector<WeaponType> weapons) { availableWeapons = std::move(weapons); }
    PeriodicalDamageType ShockType() const { return shockType; }
    Rect ShootBounds() const;
    int ShotsCount() const;
    bool IsFirstTeam() const;
    bool IsPlayedHere() const { return !isAI && !IsMultiplayerEnemy; }  // by somebody at this device
    bool IsFatalityTarget() const;

    using Equipment = std::vector<Ref<CharacterEquipment>>;
    Equipment Held;        // what is in his hands, or was thrown last
    float Deflection = 0;  // degrees added to every aim
    bool CanDodge = false;
    bool IsMultiplayerEnemy = false;

    void OnEnable() override;

    // --- Asleep: nobody calls or hears these yet.
    Event<bool> OnCollisionEvent;  // whether it waits to be finished off
    Event<Character*, bool> OnCollisionEventWithCharacter;
    void Revive(int percents);
    void PlayHappyAnimation();
    void PlayLoseAnimation() { SetAnimation(0, "lose", true); }
    const std::vector<HittingProbability>& HittingProbabilities() const { return hittingProbabilities; }

protected:
    void AnimationState_Event(const std::string& name) override;
    void FatalityManager_OnFatalityEnd(WeaponType weapon) override;
    void StartGreetingAnimation();
    void StartOnTurnBeginAnimations();
    void StartEnemyGetSkillAnimation();
    void StartRandomAfterShootingAnimation();
    Equipment HeldWeapons() const;        // none unless all of them are there
    WeaponLaunchType LaunchType() const;  // of what it holds
    std::optional<Vector3> PlaceOfDrawnBow() const;
    void WindUp(float ratio, bool isAnimated);
    void ShowHeldWeapons();
    void DrawFrom(float time, float blendSeconds);
    void Launch();

    Ref<SceneObject> handAnchorTransform, arrowAnchorTransform;
    std::vector<HittingProbability> hittingProbabilities;
    ::CharacterNameType characterNameType{};
    std::vector<WeaponType> availableWeapons;
    PeriodicalDamageType shockType = PeriodicalDamageType::Electricity;  // how it looks when he deals one
    std::string winningAnimationName;
    Rect shootBounds{{-300, 0}, {300, 320}};
    Vector3 weaponReleasePosition{0};
    bool hasGreated = false, isKnockoutSoundPlayed = false, isWaitDrag = false, isPreparedForFatality = false;
    bool hasTakenAim = false;    // a player has begun to pull
    bool isShotPending = false;  // let go, but not yet flying
    RoutineHandle drawing;       // waits until he stands
    float inactivityTime = 0, animationRandomGap = 0;
    double lastDodge = -INFINITE;  // game time
};
