#include "game/characters/SkeletonRagdoll.h"

REGISTER(SkeletonRagdoll)
REGISTER(StopBonesClass)

namespace {

// Joint limits in degrees from the rest pose, relative to the parent. All other joints use rotationLimit, to
// both sides.
struct LimbLimits {
    std::string_view name;  // prefix of the bone's name: "shin" is for both
    float least, most;
};
constexpr LimbLimits LIMBS[] = {
    {"shin", -130, 3}, {"thigh", -40, 75}, {"arm", -150, 165}, {"forearm", -3, 135}, {"hand", -45, 45}};
constexpr float ANGULAR_DRAG = 3;  // of limbs, so that they come to rest with the body

}  // namespace

void SkeletonRagdoll::OnWake() {
    skeleton = Get<Skeleton>();
    CreateBodies();
}

void SkeletonRagdoll::OnEnable() {
    if (!skeleton) return;
    rebuilt = skeleton->OnRebuilt.Connect(Ref<const Referable>(this), [this] { CreateBodies(); });
    SetDrivesSkeleton(isActive);
}

void SkeletonRagdoll::OnDisable() {
    posed.Disconnect();
    rebuilt.Disconnect();
}

// ---------------------------------------------------------------- bodies

void SkeletonRagdoll::CreateBodies() {
    if (root) Scene::DestroyNow(root);
    bodies.clear();
    bones.clear();
    isActive = false;
    SetDrivesSkeleton(false);
    Ref<SkeletonData> data = skeleton ? skeleton->Data() : nullptr;
    const int start = data ? data->BoneIndex(startingBoneName) : -1;
    if (start < 0) return;
    if (Get<StopBonesClass>()) stopBoneNames = StopBonesClass::StopBones(*data);

    root = Scene::Create(RAGDOLL_ROOT_NAME, &Object());
    root->SetActive(false);
    CreateBody(start, nullptr);
}

void SkeletonRagdoll::CreateBody(int bone, const Ref<RigidBody>& parent) {
    const SkeletonData& data = *skeleton->Data();
    const BoneData& boneData = data.Bones()[std::size_t(bone)];
    if (std::find(stopBoneNames.begin(), stopBoneNames.end(), boneData.name) != stopBoneNames.end()) return;

    Ref<SceneObject> object = Scene::Create(boneData.name, root);
    object->SetLayer(colliderLayer);
    for (const SlotData& slot : data.Slots())
        if (const std::vector<Vector2>* box = slot.bone == bone ? data.Box(slot.name) : nullptr)
            object->Add<PolygonCollider>()->Set(*box);
    Ref<RigidBody> body = object->Add<RigidBody>();
    body->SetKinematic(true);
    body->SetMass(parent ? parent->Mass() * massFalloffFactor : rootMass);
    bodies.push_back(body);
    bones.push_back(bone);
    if (parent) {
        body->SetDrag(0, ANGULAR_DRAG);
        // Limits are relative to the rest pose. Relative to the current one, raised arms would stay up
        // stiffly.
        Ref<HingeJoint> hinge = object->Add<HingeJoint>();
        hinge->Connect(parent);
        hinge->SetAnchors({0, 0}, Vector2(boneData.x, boneData.y));
        const auto own = std::find_if(std::begin(LIMBS), std::end(LIMBS), [&](const LimbLimits& limb) {
            return boneData.name.starts_with(limb.name);
        });
        if (own != std::end(LIMBS))
            hinge->SetLimits(own->least, own->most, boneData.angle);
        else
            hinge->SetLimits(-rotationLimit, rotationLimit, boneData.angle);
    }
    for (int child = 0; child < int(data.Bones().size()); ++child)
        if (data.Bones()[std::size_t(child)].parent == bone) CreateBody(child, body);
}

Ref<RigidBody> SkeletonRagdoll::RootRigidbody() const {
    return bodies.empty() ? Ref<RigidBody>() : bodies.front();
}

std::vector<Ref<RigidBody>> SkeletonRagdoll::AttachedRigidbodies() const {
    std::vector<Ref<RigidBody>> whole;
    for (const Ref<RigidBody>& body : bodies) {
        Ref<HingeJoint> hinge = body ? body->Get<HingeJoint>() : nullptr;
        const bool isConnected =
            hinge && std::find(whole.begin(), whole.end(), hinge->Connected()) != whole.end();
        if (body && (isConnected || whole.empty())) whole.push_back(body);
    }
    return whole;
}

Ref<RigidBody> SkeletonRagdoll::GetRigidbody(std::string_view bone) const {
    for (const Ref<RigidBody>& body : bodies)
        if (body && body->Name() == bone) return body;
    return {};
}

// ---------------------------------------------------------------- switching

void SkeletonRagdoll::Activate() {
    ResetBones();
    SetActive(true);
}

void SkeletonRagdoll::SetActive(bool active) {
    isActive = active && root;
    SetDrivesSkeleton(isActive);
    for (const Ref<RigidBody>& body : bodies) {
        if (!body) continue;
        body->SetKinematic(!isActive);
        if (isActive) continue;
        body->SetVelocity(Vector3(0));
        body->SetSpin(0);
    }
    if (root) root->SetActive(isActive);
}

// Some animations mirror only the head, when a fighter looks back. A mirrored rigid body would start far
// outside its joint's limits, so it is turned by 180 degrees instead; the bone that follows it is turned
// back.
static float HalfTurn(const Skeleton& skeleton, int bone, int first) {
    return skeleton.IsBoneMirrored(bone) == skeleton.IsBoneMirrored(first) ? 0 : 180;
}

// Bodies take over the position and angle of their bones, but not the scale.
void SkeletonRagdoll::ResetBones() {
    for (std::size_t i = 0; i < bodies.size(); ++i) {
        if (!bodies[i]) continue;
        SceneObject& object = bodies[i]->Object();
        object.SetLocalScale({1, skeleton->IsBoneMirrored(bones.front()) ? -1 : 1, 1});
        object.SetLocalAngle(skeleton->BoneAngle(bones[i]) + HalfTurn(*skeleton, bones[i], bones.front()));
        object.SetLocalPosition(Vector3(skeleton->BonePosition(bones[i]), 0));
    }
}

// ---------------------------------------------------------------- bones and the pose

// Subscribes only when needed: a skeleton without subscribers is posed in one pass, which is cheaper.
void SkeletonRagdoll::SetDrivesSkeleton(bool lead) {
    posed.Disconnect();
    if (lead)
        posed = skeleton->OnPosed.Connect(Ref<const Referable>(this), [this] { UpdateArmatureSkeleton(); });
}

void SkeletonRagdoll::UpdateArmatureSkeleton(bool force) {
    if (!isActive && !force) return;
    for (std::size_t i = 0; i < bodies.size(); ++i) {
        if (!bodies[i]) continue;
        const SceneObject& object = bodies[i]->Object();
        skeleton->PlaceBone(bones[i], Flat(object.LocalPosition()),
                            object.LocalEuler().z + HalfTurn(*skeleton, bones[i], bones.front()));
    }
}

void SkeletonRagdoll::ApplyOffset(Vector3 offset) {
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->Object().SetPosition(body->Object().Position() + offset);
    const bool wasActive = std::exchange(isActive, true);
    SetDrivesSkeleton(true);
    skeleton->Step(0);
    isActive = wasActive;
    SetDrivesSkeleton(wasActive);
}

// ---------------------------------------------------------------- which bones

std::vector<std::string> StopBonesClass::StopBones(const SkeletonData& data) {
    static constexpr std::string_view LIMBS[] = {"body",      "arm_l",   "arm_r",  "forearm_l",
                                                 "forearm_r", "hand_l",  "hand_r", "head",
                                                 "thigh_l",   "thigh_r", "shin_l", "shin_r"};
    std::vector<std::string> stops;
    for (const BoneData& bone : data.Bones())
        if (std::find(std::begin(LIMBS), std::end(LIMBS), bone.name) == std::end(LIMBS))
            stops.push_back(bone.name);
    return stops;
}
