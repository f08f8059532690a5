#include "game/fatalities/FatalityBreak.h"

#include "sound/AudioManager.h"

REGISTER(FatalityBreak)
REGISTER(FatalityExplode)

void FatalityBreak::Describe(Class<FatalityBreak>& c) {
    c.Extends<FatalityBase>();
}

void FatalityBreak::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    Victim().ApplyCharacterRagdoll(false);
    BreakPartOnStart(info);
}

void FatalityBreak::PlayFatalityStartSound() {
    FatalityBase::PlayFatalityStartSound();
    AudioManager::PlayAudioWithKey("fatality_break");
}

void FatalityBreak::BreakPart(const CollisionInfo& info) {
    BreakPart(info.otherCollider, HitBone(info));
}

void FatalityBreak::BreakPart(const Ref<Collider>&, const Ref<BoneFollower>& bone) {
    if (!bone) return;
    if (bone == Body()) {
        if (Ref<RigidBody> body = BodyOf(bone)) body->SetFrozen(FreezeAxes::Rotation);
        return;
    }
    if (std::find(breakBonesNames.begin(), breakBonesNames.end(), bone->BoneName()) != breakBonesNames.end())
        return;
    breakBonesNames.push_back(bone->BoneName());
    TearOff(bone, 300, 500);
}

void FatalityExplode::Describe(Class<FatalityExplode>& c) {
    c.Extends<FatalityBase>();
    c.Field("isExplodeCollidedObject", &FatalityExplode::isExplodeCollidedObject);
}

void FatalityExplode::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    ExplodeCharacter(true);
    if (isExplodeCollidedObject) {
        Gore(HitBone(info));
    } else {
        Gore(Body());
        Gore(Head());
    }
    Wound();
}
