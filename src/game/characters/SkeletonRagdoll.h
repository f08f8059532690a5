#pragma once
// Ragdoll physics for a skeleton. Each bone from the starting one down has a rigid body, connected by a hinge
// to the body of its parent bone. While the ragdoll is active, the bodies fall and the bones follow them;
// otherwise the bodies are switched off.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"

class SkeletonRagdoll : public Component {
public:
    static constexpr const char* RAGDOLL_ROOT_NAME = "RigidbodyBones";  // parent object of the bodies

    FIELDS(SkeletonRagdoll, Component, startingBoneName, stopBoneNames, rotationLimit, rootMass,
           massFalloffFactor, colliderLayer)

    bool IsActive() const { return isActive; }
    void Activate();  // from the current pose
    void Deactivate() { SetActive(false); }
    void SetActive(bool active);
    void ResetBones();  // puts the bodies where the bones are

    Ref<RigidBody> RootRigidbody() const;                      // of the starting bone
    Ref<RigidBody> GetRigidbody(std::string_view bone) const;  // null if the bone has no body
    const std::vector<Ref<RigidBody>>& GetRigidbodyArray() const { return bodies; }  // parents first
    std::vector<Ref<RigidBody>> AttachedRigidbodies() const;                         // without torn-off limbs
    Ref<SceneObject> Root() const { return root; }

    // Moves the bodies and the pose. Needed when the object is moved under a lying body, which should stay in
    // place.
    void ApplyOffset(Vector3 offset);
    // Moves the bones to their bodies. Called automatically for each pose while the ragdoll is active.
    void UpdateArmatureSkeleton(bool force = false);

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void CreateBodies();
    void CreateBody(int bone, const Ref<RigidBody>& parent);
    void SetDrivesSkeleton(bool lead);

    std::string startingBoneName;
    std::vector<std::string> stopBoneNames;  // these bones and their descendants get no bodies
    float rotationLimit = 20;                // degrees, to both sides of the rest pose
    float rootMass = 20, massFalloffFactor = 0.4f;
    std::string colliderLayer = "CharacterParts";

    Ref<Skeleton> skeleton;
    Ref<SceneObject> root;
    std::vector<Ref<RigidBody>> bodies;
    std::vector<int> bones;  // the bone of each body
    bool isActive = false;
    Connection posed, rebuilt;
};

// Keeps a fighter's ragdoll to its twelve limbs: props and clothes on other bones get no bodies.
class StopBonesClass : public Component {
public:
    FIELDS(StopBonesClass, Component)
    static std::vector<std::string> StopBones(const SkeletonData& data);
};
