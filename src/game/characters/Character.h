#pragma once
// A fighter who takes turns: greets, aims, throws, waits, can be finished off, and dies. Character.cpp has
// the turn, CharacterDeath.cpp death and dodging, ComputerAim.cpp the computer player's aim.

#include "game/characters/CharacterBase.h"

enum class CharacterAnimationType : int;
enum class CharacterNameType : int;

// Range of the computer player's chance to hit. A row applies up to its shotCount; the last row applies from
// its shotCount on.
struct HittingProbability {
    int shotCount = 0;
    float minProbability = 0, maxProbability = 0;
    RECORD(HittingProbability, shotCount, minProbability, maxProbability)
};

class Character : public CharacterBase {
public:
    static constexpr float FINISH_HIM_CAMERA_DELAY = 0.4f;     // seconds until the winner's turn begins
    static constexpr float HITTING_OFFSET = 800;               // units by which a shot misses at chance 0
    static constexpr float INACTIVITY_TIME = 2;                // seconds until idle fighters lower their arms
    static constexpr float ANIMATION_RANDOM_AMPLITUDE = 0.2f;  // seconds: longest random animation delay

    FIELDS(Character, CharacterBase, handAnchorTransform, arrowAnchorTransform, hittingProbabilities,
           characterNameType, availableWeapons, shockType, winningAnimationName, shootBounds)

    static inline Event<> OnReadyToAim;
    static inline Event<Character*> OnDead;  // some time after the fatal hit

    void Init(const Ref<Match>& newLevel, float forcedHealth) override;

    // --- The turn.
    void PrepareToTurn();
    void BeginCharge(bool isNeedToAdd);  // draws the weapon; if true, after the running animation
    void SetCurrentAngleAndVelocity(const ShootingInfo& info, float stretchRatio, bool isAnimated);
    void UpdateAimingAnimationWithRatioAndAngle(float ratio, float angle, bool isAnimated);
    void PlayReleaseAnimation();
    void PlayRandomizedIdleAnimation();  // after a short random delay, so that a team isn't in step
    void PlayRandomizedWinAnimation();
    void TimeOutWithPrepareShooting();
    // Plays an emote with that chance in percent, if the fighter stands idle.
    void SetAnimationWithType(CharacterAnimationType type, float probability);
    void Flinch();
    void UpdateInactivityAnimation(float deltaTime);
    void StopAimAnimation();
    void UserAimingActionDetected();
    void PlayTwitchAnimation(bool isTired);  // if tired, the arms shake from holding a drawn bow
    void StartPlayerGetSkillAnimation(AbilityType ability);
    virtual Ref<SceneObject> WeaponAnchorTransform(WeaponLaunchType kind) const;
    Vector3 WeaponReleasePosition(WeaponLaunchType kind) const;
    void UpdateWeaponReleasePosition();
    bool IsReadyToAim() const { return !isWaitDrag; }

    // --- The computer player's aim.
    // Returns the chance to hit. If none is forced (below 0), it depends on the match and on this fighter's
    // hittingProbabilities.
    float CalculateHitProbability(bool isPlayerLoses, bool isIndividualProbability = false,
                                  float forcedProbability = -1);
    // With a chance of 1 it aims at the target, otherwise above or below it. Pass the result to
    // SetCurrentAngleAndVelocity, which also turns the fighter towards the target.
    ShootingInfo GetShootingInfoByAimType(WeaponLaunchType launchType, Vector3 targetPosition,
                                          float hittingProbability, bool autoActivate, AimType aimType);
    float ShootingAngle(WeaponLaunchType launchType, Vector3 enemyPosition);
    ShootingInfo GetShootingInfoByAngle(WeaponLaunchType launchType, Vector3 start, Vector3 target);

    // --- Death and dodging.
    bool OnCollision(CollisionInfo& info) override;
    void KillFinishHimCharacter(const char* lastAct = "relief");  // animation to play before the fall
    void BlowUp(const ExplosionInfo& blast);                      // throws a dead fighter, who stays down
    void Dead(bool fatalityMissed);  // raises OnDead; if true, after the fighter has fallen
    void SetIsKnockoutSoundPlayed(bool played);
    bool IsNeedCollidersEnable() const;
    void UpdateColliders();
    void UpdateCollidersOnPlayerChange(int player);
    void SetPassiveAbilities();  // if CanDodge is set, weapons now pass through the fighter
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
    bool HasLocalPlayer() const { return !isAI && !IsMultiplayerEnemy; }  // played by a person at this device
    bool IsFatalityTarget() const;

    using Equipment = std::vector<Ref<CharacterEquipment>>;
    Equipment Held;        // weapons in the hands; after a throw, the thrown ones
    float Deflection = 0;  // degrees added to every aim
    bool CanDodge = false;
    bool IsMultiplayerEnemy = false;

    void OnEnable() override;

    // --- Not used by the game yet.
    Event<bool> OnCollisionEvent;  // true if the fighter waits to be finished off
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
    void StartEnemyGetSkillAnimation();  // in spite of its name, for both teams
    void StartRandomAfterShootingAnimation();
    Equipment HeldWeapons() const;        // empty if one of them no longer exists
    WeaponLaunchType LaunchType() const;  // of the held weapons
    std::optional<Vector3> PlaceOfDrawnBow() const;
    void WindUp(float ratio, bool isAnimated);
    void ShowHeldWeapons();
    void PlayDrawFrom(float time, float blendSeconds);
    void Launch();

    Ref<SceneObject> handAnchorTransform, arrowAnchorTransform;
    std::vector<HittingProbability> hittingProbabilities;
    ::CharacterNameType characterNameType{};
    std::vector<WeaponType> availableWeapons;
    PeriodicalDamageType shockType = PeriodicalDamageType::Electricity;  // look of the shocks that he deals
    std::string winningAnimationName;
    Rect shootBounds{{-300, 0}, {300, 320}};
    Vector3 weaponReleasePosition{0};
    bool hasGreated = false, isKnockoutSoundPlayed = false, isWaitDrag = false, isPreparedForFatality = false;
    bool hasTakenAim = false;    // the player has begun to aim
    bool isShotPending = false;  // released, but the weapon is still in the hand
    RoutineHandle drawRoutine;   // the running PlayDrawFrom
    float inactivityTime = 0, animationRandomGap = 0;
    double lastDodgeTime = -INFINITE;  // game time
};
