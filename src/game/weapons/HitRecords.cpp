/*
 * Finds the name of the bone that a collider stands for, and registers the fields of
 * PeriodicalDamageInfo by name.
 */
#include "game/weapons/HitRecords.h"

#include "engine/skeleton/Skeleton.h"

std::string BoneNameOf(const Ref<Collider>& collider) {
    if (!collider) return "";
    Ref<BoneFollower> follower = collider->Get<BoneFollower>();
    // A follower on the collider itself wins, and the parent's counts only without one. If neither
    // has a follower, the collider's own name is returned.
    if (Ref<SceneObject> parent = collider->Object().Parent(); parent && !follower)
        follower = parent->Get<BoneFollower>();
    return follower ? follower->BoneName() : collider->Name();
}

void PeriodicalDamageInfo::Describe(Class<PeriodicalDamageInfo>& c) {
    c.Field("position", &PeriodicalDamageInfo::position);
    c.Field("weaponType", &PeriodicalDamageInfo::weaponType);
    c.Field("frequency", &PeriodicalDamageInfo::frequency);
    c.Field("radius", &PeriodicalDamageInfo::radius);
    c.Field("damage", &PeriodicalDamageInfo::damage);
    c.Field("duration", &PeriodicalDamageInfo::duration);
    c.Field("isSpreadEnabled", &PeriodicalDamageInfo::isSpreadEnabled);
    c.Field("type", &PeriodicalDamageInfo::type);
}
