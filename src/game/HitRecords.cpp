#include "game/HitRecords.h"

#include "engine/skeleton/Skeleton.h"

std::string BoneNameOf(const Ref<Collider>& collider) {
    if (!collider) return "";
    Ref<BoneFollower> follower = collider->Get<BoneFollower>();
    if (Ref<SceneObject> parent = collider->Object().Parent(); parent && !follower)
        follower = parent->Get<BoneFollower>();
    return follower ? follower->BoneName() : collider->Name();
}

float ExplosionInfo::ReachAt(Vector3 point) const {
    return std::max(minForce, (radius - Distance(point, position)) / radius);
}
