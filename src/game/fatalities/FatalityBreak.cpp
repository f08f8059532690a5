#include "game/fatalities/FatalityBreak.h"

#include "engine/core/Random.h"
#include "game/characters/SkeletonRagdoll.h"
#include "sound/AudioManager.h"
#include "utils/ObserverPhysics.h"

REGISTER(FatalityBreak)
REGISTER(FatalityBreakRandom)
REGISTER(FatalityThrow)
REGISTER(FatalityFlag)
REGISTER(FatalityBleeding)
REGISTER(FatalityExplode)

template <class List, class Item>
static bool Contains(const List& list, const Item& item) {
    return std::find(list.begin(), list.end(), item) != list.end();
}

// --- Break

void FatalityBreak::Describe(Class<FatalityBreak>& c) {
    c.Extends<FatalityBase>();
}

void FatalityBreak::StartOrGoOn(FatalityManager& victim, CollisionInfo& info) {
    if (!victim.ActiveFatality())
        victim.StartFatality(info);
    else if (Ref<FatalityBreak> scene = victim.ActiveFatality().As<FatalityBreak>())
        scene->BreakPart(info);
}

void FatalityBreak::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    Victim().ApplyCharacterRagdoll(false);
    Victim().TakeBlow(info);
    BreakPartOnStart(info);
}

void FatalityBreak::PlayFatalityStartSound() {
    FatalityBase::PlayFatalityStartSound();
    AudioManager::PlayAudioWithKey("fatality_break");
}

// The body itself stays whole, but it spills.
void FatalityBreak::BreakPartOnStart(const CollisionInfo& info) {
    BreakPart(info);
    if (startFatalityUtilityBone == Body()) Gore(Body(), UpAlong(info.direction));
}

void FatalityBreak::BreakPart(const CollisionInfo& info) {
    BreakPart(info.otherCollider, HitBone(info));
}

void FatalityBreak::BreakPart(const Ref<Collider>& partCollider, const Ref<BoneFollower>& bone) {
    if (!bone) return;
    if (bone == Body()) {
        if (Ref<RigidBody> body = BodyOf(bone)) body->SetFrozen(FreezeAxes::Rotation);
        return;
    }
    if (Contains(breakBonesNames, bone->BoneName())) return;
    breakBonesNames.push_back(bone->BoneName());
    TearOff(partCollider, bone, 300, 500);
}

void FatalityBreakRandom::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBreak::StartFatality(info);
    std::vector<Ref<BoneFollower>> limbs = Manager().GetUtilityBones(FatalityParts::AllExceptBody);
    Ref<BoneFollower> bone = Random().Element(limbs);
    BreakPart(Manager().GetCollider(bone), bone);
}

// --- Throw

void FatalityThrow::StartFatality(CollisionInfo& info) {
    if (isActive) {
        if (Contains(currentThrowParts, info.otherCollider) || Victim().IsInRagdoll()) return;
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
            if (part && part->Get<Collider>() == info.otherCollider) return Throw(part);
        return;
    }
    FatalityBase::StartFatality(info);
    Victim().ApplyCharacterRagdoll(false);
    if (!startFatalityUtilityBone) return;
    Throw(BodyOf(startFatalityUtilityBone));
    Victim().SetColliders(false);
}

void FatalityThrow::Throw(const Ref<RigidBody>& part) {
    if (!part) return;
    if (Ref<Collider> collider = part->Get<Collider>()) currentThrowParts.push_back(collider);
    part->SetFrozen(FreezeAxes::None);
    BreakAllJoint(part);
}

void FatalityThrow::StopFatality() {
    FatalityBase::StopFatality();
    currentThrowParts.clear();
}

// --- Flag

void FatalityFlag::Describe(Class<FatalityFlag>& c) {
    c.Extends<FatalityBase>();
    c.Field("blueprintSatelite", &FatalityFlag::blueprintSatelite);
    c.Field("spawnHeight", &FatalityFlag::spawnHeight);
    c.Field("bodyName", &FatalityFlag::bodyName);
}

void FatalityFlag::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    if (!blueprintSatelite) return;
    currentSatelite = Scene::Instantiate(blueprintSatelite);
    currentSatelite->SetPosition(Object().PointToWorld({0, spawnHeight, 0}));
    currentSatelite->Add<ObserverPhysics>()->EventCollisionEnter =
        [self = Ref<FatalityFlag>(this)](const Contact& contact) {
            if (self) self->ObserverPhysics_EventCollisionEnter(contact);
        };
}

void FatalityFlag::ObserverPhysics_EventCollisionEnter(const Contact& contact) {
    if (!currentSatelite || !Manager().WithCharacterCollision(contact.other)) return;
    currentSatelite->Get<ObserverPhysics>()->EventCollisionEnter = {};
    Victim().ApplyCharacterRagdoll(false);
    Ref<BoneFollower> part = Manager().GetUtilityBone(bodyName);
    TearOff(Manager().GetCollider(part), part, 300, 500);
}

void FatalityFlag::StopFatality() {
    FatalityBase::StopFatality();
    Scene::Destroy(std::exchange(currentSatelite, nullptr));
}

// --- Bleeding

void FatalityBleeding::Describe(Class<FatalityBleeding>& c) {
    c.Extends<FatalityBase>();
    c.Field("bleedingParts", &FatalityBleeding::bleedingParts);
}

void FatalityBleeding::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    Victim().ApplyCharacterRagdoll(false);
    Victim().TakeBlow(info);
    Ref<BoneFollower> bone = startFatalityUtilityBone;
    if (!bone) return;
    Blood(bone, info.position, AngleOf(Flat(info.direction)) - 180);
    if (!Contains(Manager().GetUtilityBones(bleedingParts), bone)) return;
    Wound();
    Gore(bone, UpAlong(info.direction));
}

// --- Explode

void FatalityExplode::Describe(Class<FatalityExplode>& c) {
    c.Extends<FatalityBase>();
    c.Field("isExplodeCollidedObject", &FatalityExplode::isExplodeCollidedObject);
}

void FatalityExplode::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    ExplodeCharacter(true);
    if (isExplodeCollidedObject) {
        Gore(startFatalityUtilityBone);
    } else {
        Gore(Body());
        Gore(Head());
    }
    Wound();
}
