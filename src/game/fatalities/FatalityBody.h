#pragma once
// What a finishing scene does with the victim's body. What a victim lacks is skipped.

#include "game/fatalities/FatalityTheatre.h"

// What burns, smokes or freezes on one of the victim's bones.
struct BoneParticleSystem {
    std::string boneName;
    AssetLink particleEffectBlueprint;
    RECORD(BoneParticleSystem, boneName, particleEffectBlueprint)
};

class FatalityBody : public FatalityTheatre {
    FIELDS(FatalityBody, FatalityTheatre, explodeForce)
public:
    // --- What things that a scene brings along may do, too.
    // Tears a part off the body, with blood at the stump: away from there, or with a velocity of its own.
    void TearOff(const Ref<BoneFollower>& bone, float minSpeed = 300, float maxSpeed = 500);
    void TearOff(const Ref<BoneFollower>& bone, Vector3 velocity);
    // As Burst, and out comes what was in him.
    void BurstOpen(Vector3 way = Vector3(0), FatalityParts parts = FatalityParts::All);

protected:
    using PartNames = std::initializer_list<std::string_view>;
    static constexpr PartNames LIMBS = {"arm_l", "arm_r", "thigh_l", "thigh_r"};
    static constexpr PartNames HEAD_AND_LIMBS = {"head", "arm_l", "arm_r", "thigh_l", "thigh_r"};

    Ref<RigidBody> BodyOf(const Ref<BoneFollower>& bone) const;  // its ragdoll body
    std::vector<Ref<RigidBody>> Bodies() const;                  // of all parts, also of those torn off
    void BreakAllJoint(const Ref<RigidBody>& body);              // its own hinge, and all that hang on it
    void BreakSelfJoint(const Ref<RigidBody>& body);

    // --- He stands, and falls.
    void Pose(const char* name);
    void Present(float height);         // announced, he waits there, in a picture that reaches so high
    float DeathClip(const char* name);  // plays; answers its seconds, 0 when the victim lacks it
    void LookAt(const Ref<SceneObject>& what);  // he turns his head after it
    void Limp();                                // he falls as a ragdoll, and stays down
    void Stiffen();                             // dead, and still as he stood
    Routine NoticeLate();  // he stands as he was struck, sees what was done to him, and faints
    void Collapse();       // he falls, after something has held him upright
    Routine Succumb();     // he falls for good, and that was it
    static constexpr float LIES_STILL = 0.7f;  // seconds from his faint until it seems so
    Routine Wake();  // the lying man opens his eyes, sees who is there, screams, and faints for good

    // --- He bursts: his parts fly apart, and all of them that way. Parts that aren't named stay on.
    void Burst(Vector3 way = Vector3(0), FatalityParts parts = FatalityParts::All);
    void Push(Vector3 velocity);                        // all parts, on top of how they fly
    void Hurl(Vector3 velocity);                        // all parts as one, however they flew
    std::vector<Ref<RigidBody>> LeaveBoots();           // of one who has burst: they stand where he stood
    Routine Topple(std::vector<Ref<RigidBody>> boots);  // one after the other

    // --- Parts come off.
    void Fling(std::string_view part, Vector3 velocity);  // with less ado than TearOff
    void KeepOnly(PartNames parts);                       // nothing else of him is seen any more
    void HideBody();                                      // with all that sticks in it
    void Resize(std::string_view part, float size);       // with all that hangs on it
    // A part of him as it was drawn, with all that hangs on it or alone: no physics holds it any more. Limbs
    // point to where he looked.
    Ref<SceneObject> CutOut(std::string_view part, bool isAlone = false);
    Ref<SceneObject> TakeFace();  // his hat, or what he wears for one, with nose and beard
    Ref<SceneObject> TakeHead();  // all of it
    static float ChinOf(const Ref<SceneObject>& head);  // so high it lies on the ground: some have beards

    // --- Blood and bones.
    void Blood(const Ref<BoneFollower>& at, Vector3 position, float angle);
    // Brain and eyes out of a head, guts out of a body; nothing out of other parts.
    void Gore(const Ref<BoneFollower>& bone, Vector3 direction = {0, 1, 0});
    void Spill();                          // all of that at once, and the wound
    void MoreGuts(int portions);           // than he can have had
    static Vector3 UpAlong(Vector3 shot);  // up, and slightly to where the shot flew
    void Wound(const Ref<BoneFollower>& bone);
    void Wound() { Wound(startFatalityUtilityBone); }
    void Cover(const std::vector<BoneParticleSystem>& systems);  // until the scene ends
    static void Shatter();                                       // the sound of ice

    float explodeForce = 0;                      // speed of the parts of a burst body
    Ref<BoneFollower> startFatalityUtilityBone;  // that was struck

private:
    void Rip();
    void WrapInHatAndBeard(const Ref<RigidBody>& head);
    bool HangsOnBody(std::string_view part) const;
    Ref<SceneObject> TakePart(const std::string& art, const Vector3& place);
    Ref<SceneObject> CutOut(int bone, bool isAlone, const Ref<SceneObject>& parent);

    double ripped = 0;  // game seconds
};
