#include "engine/render/DrawList.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/SkeletonPose.h"

REGISTER(BoneFollower)

namespace {

// The rotation about z that turns the x axis to a direction, as a quaternion that isn't normalised. Avoids
// trigonometric functions: the tangent of half an angle is sin / (1 + cos), or (1 - cos) / sin.
Quaternion TurnTo(Vector2 direction) {
    const float length = Length(direction);
    if (direction.x < 0) return {direction.y, 0, 0, length - direction.x};
    return {length + direction.x, 0, 0, direction.y};
}

}  // namespace

void BoneFollower::Follow(const Ref<Skeleton>& newSkeleton, std::string boneName) {
    OnDisable();
    skeleton = newSkeleton;
    bone = std::move(boneName);
    if (IsRunning()) OnEnable();
}

// By default, it follows the nearest skeleton above its object, and the bone that has its object's name.
void BoneFollower::OnEnable() {
    if (!skeleton) skeleton = Object().GetAbove<Skeleton>();
    if (bone.empty()) bone = Name();
    if (!skeleton) return;
    updated = skeleton->OnUpdated.Connect(Ref<const Referable>(this), [this] { Place(); });
    rebuilt = skeleton->OnRebuilt.Connect(Ref<const Referable>(this), [this] { FindBone(); });
    FindBone();
}

void BoneFollower::OnDisable() {
    updated.Disconnect();
    rebuilt.Disconnect();
}

void BoneFollower::FindBone() {
    index = skeleton ? skeleton->Bone(bone) : -1;
    Place();
}

// The skeleton's object may have moved since the last pose.
void BoneFollower::OnAfterFrame() {
    if (skeleton && skeleton->Object().TransformVersion() != transformVersion) Place();
}

// This runs for every limb in every step. To be fast, it calculates in 2D, and with directions instead of
// angles.
void BoneFollower::Place() {
    if (!skeleton || index < 0) return;
    SceneObject& object = Object();
    transformVersion = skeleton->Object().TransformVersion();
    const Matrix4& puppet = skeleton->Object().ToWorld();
    const Ref<SceneObject> parent = object.Parent();
    static const Matrix4 TOP(1);
    const Matrix4& above = parent ? parent->ToWorld() : TOP;

    const Affine toLocal = Affine::Of(above).Inverse();
    const Affine place = toLocal * Affine::Of(skeleton->BoneToWorld(index));
    const float depth = above[2].z != 0 ? (puppet[3].z - above[3].z) / above[2].z : 0;
    object.SetLocalPosition({place.at, depth});
    if (followAngle) {
        const bool isShown = SquaredLength(place.x) > 1e-6f;  // otherwise the bone's scale is 0
        object.SetLocalRotation(TurnTo(
            isShown ? place.x : toLocal.TransformDirection(Direction(skeleton->BoneWorldAngle(index)))));
    }
    Vector3 scale = glm::abs(object.LocalScale());
    if (followScale) scale = {Length(place.x), Length(place.y), scale.z};
    if (followMirror) {
        const bool isMirrored = skeleton->IsBoneMirrored(index) != IsMirrored(puppet);
        if (isMirrored != IsMirrored(above)) scale.y = -scale.y;
    }
    object.SetLocalScale(scale);
}
