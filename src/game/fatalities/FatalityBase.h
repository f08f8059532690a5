#pragma once
// What all finishing scenes share: their time, their start, and the verbs from which a scene is told: Limp,
// Burst, Gore, Wound, TearOff, Shake, After.

#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityEffect.h"
#include "game/fatalities/FatalityManager.h"

class FatalityBase : public Component {
public:
    static void Describe(Class<FatalityBase>& c);

    Event<FatalityBase*> OnFatalityFinish;
    static Event<float, bool, bool> OnBrutalityShowed;  // delay, with the announcer, with the crowd

    WeaponType TypeWeapon() const { return typeWeapon; }
    FatalityActivationType ActivationType() const { return activationType; }
    bool IsActive() const { return isActive; }
    float Time() const { return time; }

    Ref<FatalityManager> CachedManager() const { return cachedManager; }
    virtual void InitFatality(const Ref<FatalityManager>& manager) { cachedManager = manager; }
    // Most scenes return at once while they are active; some do something with a further hit.
    virtual void StartFatality(CollisionInfo& info);
    virtual void UpdateFatality(float deltaTime);  // ends the scene when its time is up
    virtual void StopFatality() { isActive = false; }
    virtual void ExplodeCharacter(bool isNeedBloodEffects);
    virtual void PlayFatalityStartSound();
    virtual void PlayCrowdHappySound();
    virtual void AnimationEnd(const std::string& animation);  // "Death_End" of the victim's last clip

protected:
    // --- The victim and its parts.
    FatalityManager& Manager() const { return *cachedManager; }
    CharacterBase& Victim() const { return *cachedManager->CurrentCharacter(); }
    Ref<BoneFollower> Head() const { return cachedManager->GetUtilityBoneHead(); }
    Ref<BoneFollower> Body() const { return cachedManager->GetUtilityBoneBody(); }
    Ref<BoneFollower> HitBone(const CollisionInfo& info) const {
        return cachedManager->GetUtilityBone(info.otherCollider);
    }
    Ref<RigidBody> BodyOf(const Ref<BoneFollower>& bone) const;  // its ragdoll body

    // --- Verbs. What a victim lacks is skipped.
    void BreakAllJoint(const Ref<RigidBody>& body);  // its own hinge, and all that hang on it
    void BreakSelfJoint(const Ref<RigidBody>& body);
    void BreakRelativeJoint(const Ref<RigidBody>& body);
    Ref<HingeJoint> GetRelativeJoint(const Ref<RigidBody>& body) const;  // of a part that hangs on it
    // Tears a part off the body and throws it away from there, with blood at the stump.
    void TearOff(const Ref<Collider>& collider, const Ref<BoneFollower>& bone, float minSpeed,
                 float maxSpeed);
    void WrapInHatAndBeard(const Ref<RigidBody>& head);
    // Brain and eyes out of a head, guts out of a body; nothing out of other parts.
    void Gore(const Ref<BoneFollower>& bone, Vector3 direction = {0, 1, 0});
    static Vector3 UpAlong(Vector3 shot);  // up, and slightly to where the shot flew
    void Wound(const Ref<Collider>& collider, const Ref<BoneFollower>& bone);
    void Wound() { Wound(startFatalityCollider, startFatalityUtilityBone); }
    void Blood(const Ref<BoneFollower>& at, Vector3 position, float angle);
    void HideBody();  // with all that sticks in it
    void Shake(float seconds, float amplitude);
    void After(float seconds, std::function<void()> step);  // unless the scene has ended by then
    void StartAnimation(const std::string& animation);      // the last one; none when it lacks it
    void StopAnimation();
    void ShowBrutalityEffect(float delay, bool isNeedToPlayAnnouncer, bool isNeedToPlayCrowdHappySound);

    Ref<FatalityEffect> Effects() const { return Get<FatalityEffect>(); }
    Ref<FatalityMask> Masks() const { return Get<FatalityMask>(); }

    WeaponType typeWeapon = WeaponType::None;
    FatalityActivationType activationType = FatalityActivationType::AnyType;
    float time = 0;          // seconds of the scene
    float explodeForce = 0;  // speed of the parts of a burst body

    Ref<FatalityManager> cachedManager;
    bool isActive = false, isBrutalityShowed = false;
    float currentTime = 0;
    std::string currentAnimation;
    Connection deathEnd;
    Ref<Collider> startFatalityCollider;
    Ref<BoneFollower> startFatalityUtilityBone;
};
