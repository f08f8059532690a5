#pragma once
// What finishing scenes can do with the victim's body. Parts and animations that a victim lacks are skipped.

#include "game/fatalities/FatalityTheatre.h"

// A particle effect on one of the victim's bones: fire, smoke or ice.
struct BoneParticleSystem {
    std::string boneName;
    AssetLink particleEffectBlueprint;
    RECORD(BoneParticleSystem, boneName, particleEffectBlueprint)
};

class FatalityBody : public FatalityTheatre {
    FIELDS(FatalityBody, FatalityTheatre, explodeForce)
public:
    // --- Also called by props of the scene.
    // Tears a part off the body, with blood at the stump. It flies away from the body, or with the given
    // velocity.
    void TearOff(const Ref<BoneFollower>& bone, float minSpeed = 300, float maxSpeed = 500);
    void TearOff(const Ref<BoneFollower>& bone, Vector3 velocity);
    // Like Burst, and also spills brain and guts.
    void BurstOpen(Vector3 way = Vector3(0), FatalityParts parts = FatalityParts::All);

protected:
    using PartNames = std::initializer_list<std::string_view>;
    static constexpr PartNames LIMBS = {"arm_l", "arm_r", "thigh_l", "thigh_r"};
    static constexpr PartNames HEAD_AND_LIMBS = {"head", "arm_l", "arm_r", "thigh_l", "thigh_r"};

    Ref<RigidBody> BodyOf(const Ref<BoneFollower>& bone) const;  // null if the bone has none
    std::vector<Ref<RigidBody>> Bodies() const;                  // also those of torn-off parts
    void BreakAllJoint(const Ref<RigidBody>& body);              // its own hinge, and those of its children
    void BreakSelfJoint(const Ref<RigidBody>& body);

    // --- Standing and falling. "He" is the victim.
    void Pose(const char* name);
    void BeginScene(float height);              // starts the drum, his waiting pose and Frame(height)
    float PlayDeath(const char* name);          // returns the animation's length in seconds; 0 if he lacks it
    void LookAt(const Ref<SceneObject>& what);  // his head turns to follow this object
    void GoLimp();                              // he falls as a ragdoll, and stays down
    void Stiffen();                             // turns him into a ragdoll that keeps its pose
    Routine NoticeAndFaint();  // he stands unaware for a moment, then sees his wounds and faints
    void Collapse();           // lets him fall, after something has held him upright
    Routine Succumb();         // he falls, the crowd cheers, and the scene ends
    static constexpr float LIES_STILL = 0.7f;  // seconds from fainting until he seems to lie still
    Routine WakeAndFaint();  // the lying man opens his eyes, sees who is there, screams, and faints for good

    // --- Bursting. His parts fly apart, and `way` is added to the velocity of each. To keep the legs on,
    // leave FatalityParts::Legs out of `parts`.
    void Burst(Vector3 way = Vector3(0), FatalityParts parts = FatalityParts::All);
    void Push(Vector3 velocity);                        // adds to the velocity of all parts
    void Hurl(Vector3 velocity);                        // gives all parts the same velocity
    std::vector<Ref<RigidBody>> LeaveBoots();           // call it after a burst: leaves his boots standing
    Routine Topple(std::vector<Ref<RigidBody>> boots);  // the boots fall over, one after the other

    // --- Parts come off.
    void Fling(std::string_view part, Vector3 velocity);  // simpler than TearOff: no wound, no camera shake
    void KeepOnly(PartNames parts);                       // hides everything else of him
    void HideBody();                                      // hides all of him, also his wounds
    void Resize(std::string_view part, float size);       // also resizes all that hangs on the part
    // Cuts a part out of the victim, and returns it as a prop, which physics no longer moves. Unless
    // `isAlone`, all that hangs on the part comes with it. At angle 0, a limb points to where the victim
    // faces.
    Ref<SceneObject> CutOut(std::string_view part, bool isAlone = false);
    Ref<SceneObject> TakeFace();  // returns his hat (or hair, if he has none), nose and beard as a prop
    Ref<SceneObject> TakeHead();  // returns his whole head as a prop
    static float ChinHeight(const Ref<SceneObject>& head);  // units from its origin down to chin or beard

    // --- Blood and bones.
    void Blood(const Ref<BoneFollower>& at, Vector3 position, float angle);
    // Brain and eyes out of a head, guts out of a body; nothing out of other parts.
    void Gore(const Ref<BoneFollower>& bone, Vector3 direction = {0, 1, 0});
    void Spill();                          // Gore from head and body, and the wound
    void MoreGuts(int portions);           // shows the guts effect `portions` times
    static Vector3 UpAlong(Vector3 shot);  // returns a direction: up, and slightly to where the shot flew
    void Wound(const Ref<BoneFollower>& bone);
    void Wound() { Wound(startFatalityUtilityBone); }
    void AddBoneEffects(const std::vector<BoneParticleSystem>& systems);  // until the scene ends
    static void PlayShatterSounds();                                      // the sound of breaking ice

    float explodeForce = 0;                      // speed of the parts of a burst body
    Ref<BoneFollower> startFatalityUtilityBone;  // the part that was hit first

private:
    void PlayRipSound();
    void FitHeadCollider(const Ref<RigidBody>& head);
    bool HangsOnBody(std::string_view part) const;
    Ref<SceneObject> TakePart(const std::string& art, const Vector3& place);
    Ref<SceneObject> CutOut(int bone, bool isAlone, const Ref<SceneObject>& parent);

    double lastRipTime = 0;  // when PlayRipSound was last called, in game seconds
};
