#pragma once
// Turns a puppet into a physics body and back. Every bone from the starting one down has a body of its own,
// hinged to its parent's. At rest the bodies are out of the world; while it is active they fall, and the
// puppet's bones go where they go.

#include "engine/physics/Physics.h"
#include "engine/skeleton/Skeleton.h"

class SkeletonRagdoll : public Component {
public:
    static constexpr const char* RAGDOLL_ROOT_NAME = "RigidbodyBones";  // the object that has the bodies

    FIELDS(SkeletonRagdoll, Component, startingBoneName, stopBoneNames, rotationLimit, rootMass,
           massFalloffFactor, colliderLayer)

    bool IsActive() const { return isActive; }
    void Activate();  // from the pose of the moment
    void Deactivate() { SetActive(false); }
    void SetActive(bool active);
    void ResetBones();  // puts the bodies where the bones are

    Ref<RigidBody> RootRigidbody() const;                      // of the starting bone
    Ref<RigidBody> GetRigidbody(std::string_view bone) const;  // none when that bone has no body
    const std::vector<Ref<RigidBody>>& GetRigidbodyArray() const { return bodies; }  // parents first
    std::vector<Ref<RigidBody>> WholeRigidbodies() const;  // without what has been torn off
    Ref<SceneObject> Root() const { return root; }

    // Moves the bodies, and the puppet's pose with them: when its object has moved under a lying body.
    void ApplyOffset(Vector3 offset);
    // Writes the places of the bodies into the bones; by itself in each pose while it is active.
    void UpdateArmatureSkeleton(bool force = false);

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void CreateBodies();
    void CreateBody(int bone, const Ref<RigidBody>& parent);
    void LeadPuppet(bool lead);

    std::string startingBoneName;
    std::vector<std::string> stopBoneNames;  // these and all below them get no bodies
    float rotationLimit = 20;                // degrees, to both sides of the pose of rest
    float rootMass = 20, massFalloffFactor = 0.4f;
    std::string colliderLayer = "CharacterParts";

    Ref<Skeleton> skeleton;
    Ref<SceneObject> root;
    std::vector<Ref<RigidBody>> bodies;
    std::vector<int> bones;  // of the same numbers
    bool isActive = false;
    Connection posed, rebuilt;
};

// Keeps a fighter's ragdoll to its twelve limbs: props and clothes on other bones get no bodies.
class StopBonesClass : public Component {
public:
    FIELDS(StopBonesClass, Component)
    static std::vector<std::string> StopBones(const SkeletonData& data);
};
