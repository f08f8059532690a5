#include "engine/render/DrawList.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

REGISTER(BoneFollower)

void BoneFollower::Describe(Class<BoneFollower>& c) {
    c.Extends<Component>();
    c.Field("skeleton", &BoneFollower::skeleton);
    c.Field("bone", &BoneFollower::bone);
    c.Field("followAngle", &BoneFollower::followAngle);
    c.Field("followScale", &BoneFollower::followScale);
    c.Field("followMirror", &BoneFollower::followMirror);
}

void BoneFollower::Follow(const Ref<Skeleton>& newSkeleton, std::string boneName) {
    OnDisable();
    skeleton = newSkeleton;
    bone = std::move(boneName);
    if (IsRunning()) OnEnable();
}

// Without a link it follows the puppet above it, and without a name the bone that its object is named after.
void BoneFollower::OnEnable() {
    if (!skeleton) skeleton = Object().GetAbove<Skeleton>();
    if (bone.empty()) bone = Name();
    if (!skeleton) return;
    updated = skeleton->OnUpdated.Connect(Ref<const Referable>(this), [this] { Place(); });
    rebuilt = skeleton->OnRebuilt.Connect(Ref<const Referable>(this), [this] { FindBone(); });
    FindBone();
}

void BoneFollower::OnDisable() {
    updated.End();
    rebuilt.End();
}

void BoneFollower::FindBone() {
    index = skeleton ? skeleton->Bone(bone) : -1;
    Place();
}

// The puppet may have been moved since its last pose.
void BoneFollower::OnAfterFrame() {
    if (skeleton && skeleton->Object().PlaceVersion() != placeVersion) Place();
}

void BoneFollower::Place() {
    if (!skeleton || index < 0) return;
    placeVersion = skeleton->Object().PlaceVersion();
    Matrix4 toParent(1);
    if (Ref<SceneObject> parent = Object().Parent()) toParent = glm::inverse(parent->ToWorld());

    SceneObject& object = Object();
    object.SetLocalPosition(Vector3(toParent * Vector4(skeleton->BoneWorldPosition(index), 1)));
    if (followAngle) {
        Vector2 heading = Direction(skeleton->BoneWorldAngle(index));
        object.SetLocalAngle(AngleOf(Flat(toParent * Vector4(heading, 0, 0))));
    }
    Vector3 scale = glm::abs(object.LocalScale());
    if (followScale) {
        Matrix4 place = toParent * skeleton->BoneToWorld(index);
        scale = {Length(Vector3(place[0])), Length(Vector3(place[1])), scale.z};
    }
    if (followMirror) {
        bool mirror = skeleton->IsBoneMirrored(index) != IsMirrored(skeleton->Object().ToWorld());
        if (mirror != IsMirrored(toParent)) scale.y = -scale.y;
    }
    object.SetLocalScale(scale);
}
