/*
 * Finishing scenes that damage the victim as soon as he is hit: tearing off parts, letting them
 * drop, bleeding or exploding. Their StartFatality first runs the one of FatalityBase, which finds
 * the bone that was hit, and then adds its own damage. FatalityBreak and FatalityThrow also accept
 * hits while they run, and remember which parts are gone, so that none is taken twice.
 * FatalityFlag waits until an object it has spawned touches the victim. What happens later runs
 * through Scheduler callbacks, which hold their own references.
 */
#include "game/fatalities/FatalityBreak.h"

#include "engine/core/Random.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/world/EffectsManager.h"
#include "sound/AudioManager.h"
#include "utils/ObserverPhysics.h"
#include "utils/Scheduler.h"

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

// Meant to be called for each hit. The first one starts a scene, and later ones tear off more
// parts if that scene is a FatalityBreak. While another kind of scene runs, the hit does nothing.
void FatalityBreak::StartOrGoOn(FatalityManager& victim, CollisionInfo& info) {
    if (!victim.ActiveFatality())
        victim.StartFatality(info);
    else if (Ref<FatalityBreak> scene = victim.ActiveFatality().As<FatalityBreak>())
        scene->BreakPart(info);
}

void FatalityBreak::StartFatality(CollisionInfo& info) {
    // The base method ignores a second call, but only for itself. Without this check, the lines
    // below would run again.
    if (isActive) return;
    FatalityBase::StartFatality(info);
    Victim().ApplyCharacterRagdoll(false);
    Victim().TakeBlow(info);
    BreakPartOnStart(info);
    // Must come after BreakPartOnStart, because it looks at which parts have been torn off.
    StandAWhile();
}

// What is left of the victim doesn't notice at once.
void FatalityBreak::StandAWhile() {
    constexpr float SECONDS = 0.75f;
    // With a leg gone he can't stand, so he isn't held up and falls at once.
    for (const std::string& torn : breakBonesNames)
        if (BodyPartsHelper::TypeByName(torn) == BodyPartsType::BodyPartsTypeLegs) return;
    Ref<RigidBody> body = BodyOf(Body());
    if (!body) return;
    // Holding the trunk is enough to keep him up. The delayed call releases it after 0.75 seconds.
    body->SetKinematic(true);
    auto fall = [victim = Manager().CurrentCharacter(), body] {
        body->SetKinematic(false);
        // Also lifts the frozen rotation that BreakPart leaves on a trunk that was hit, so that he
        // can tip over.
        body->SetFrozen(FreezeAxes::None);
        // The character may be gone by the time this runs, so he is checked first.
        if (victim) victim->Faint();
    };
    Scheduler::Instance()->CallMethodWithDelay(body, fall, SECONDS, false);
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
    // The trunk is never torn off. A hit there only stops it from turning.
    if (bone == Body()) {
        if (Ref<RigidBody> body = BodyOf(bone)) body->SetFrozen(FreezeAxes::Rotation);
        return;
    }
    // Each part comes off once. Hits on the head, the head again and then arm_l give two tears,
    // and the second hit causes no further blood or sound.
    if (Contains(breakBonesNames, bone->BoneName())) return;
    breakBonesNames.push_back(bone->BoneName());
    TearOff(partCollider, bone, 300, 500);
}

void FatalityBreakRandom::BreakPartOnStart(const CollisionInfo&) {
    // The place of the first hit is ignored: any part but the trunk may come off. Later hits
    // through StartOrGoOn tear the part that they meet.
    std::vector<Ref<BoneFollower>> limbs = Manager().GetUtilityBones(FatalityParts::AllExceptBody);
    Ref<BoneFollower> bone = Random().Element(limbs);
    BreakPart(Manager().GetCollider(bone), bone);
}

// --- Throw

void FatalityThrow::StartFatality(CollisionInfo& info) {
    if (isActive) {
        // A part that was thrown already is skipped, and so is any hit once he counts as a
        // ragdoll.
        if (Contains(currentThrowParts, info.otherCollider) || Victim().IsInRagdoll()) return;
        // The hit names only a collider, so the rigid body that owns it is looked up. If it
        // belongs to none of his parts, nothing happens.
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
    // Remembered so that a later hit on the same collider is ignored.
    if (Ref<Collider> collider = part->Get<Collider>()) currentThrowParts.push_back(collider);
    part->SetFrozen(FreezeAxes::None);
    // No velocity is set: the freed part goes on with the motion it has, and physics does the
    // rest.
    BreakAllJoint(part);
}

void FatalityThrow::StopFatality() {
    FatalityBase::StopFatality();
    // The list must be empty when the scene starts again, or those parts could not be thrown.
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
    // Without a blueprint the scene still runs, but nothing comes to tear the victim.
    if (!blueprintSatelite) return;
    currentSatelite = Scene::Instantiate(blueprintSatelite);
    // The height is measured from the scene's own origin, in its local units.
    currentSatelite->SetPosition(Object().PointToWorld({0, spawnHeight, 0}));
    currentSatelite->Add<ObserverPhysics>()->EventCollisionEnter =
        [self = Ref<FatalityFlag>(this)](const Contact& contact) {
            if (self) self->ObserverPhysics_EventCollisionEnter(contact);
        };
}

void FatalityFlag::ObserverPhysics_EventCollisionEnter(const Contact& contact) {
    // Contacts with anything but the victim, such as the ground, are ignored. The first touch on
    // him removes the handler, so later bounces don't tear again.
    if (!currentSatelite || !Manager().WithCharacterCollision(contact.other)) return;
    currentSatelite->Get<ObserverPhysics>()->EventCollisionEnter = {};
    Victim().ApplyCharacterRagdoll(false);
    // The part that comes off is always the one named in bodyName, wherever he was touched.
    Ref<BoneFollower> part = Manager().GetUtilityBone(bodyName);
    TearOff(Manager().GetCollider(part), part, 300, 500);
}

void FatalityFlag::StopFatality() {
    FatalityBase::StopFatality();
    // The field is emptied before the object is destroyed, so a contact that still arrives finds
    // null and is ignored.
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
    // Turned by 180 degrees, the blood sprays back to where the blow came from: a blow to the
    // right, at angle 0, gives -180, which is left.
    Blood(bone, info.position, AngleOf(Flat(info.direction)) - 180);
    // A hit on any bone bleeds, but only the parts listed in bleedingParts also get the wound and
    // spill.
    if (!Contains(Manager().GetUtilityBones(bleedingParts), bone)) return;
    Wound();
    Gore(bone, UpAlong(info.direction));
}

// --- Explode

void FatalityExplode::Describe(Class<FatalityExplode>& c) {
    c.Extends<FatalityBase>();
    c.Field("isExplodeCollidedObject", &FatalityExplode::isExplodeCollidedObject);
    c.Field("smoulderEffectBlueprint", &FatalityExplode::smoulderEffectBlueprint);
}

void FatalityExplode::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    ExplodeCharacter(true);
    // Comes after the explosion, since it takes the shins back from the flying parts and stands
    // them up again.
    LeaveBoots();
    if (isExplodeCollidedObject) {
        // Spills only if the part that was hit is the head or the trunk; Gore does nothing for a
        // limb or for null.
        Gore(startFatalityUtilityBone);
    } else {
        Gore(Body());
        Gore(Head());
    }
    Wound();
}

// They stay where he stood, and smoke, until they tip over one after the other.
void FatalityExplode::LeaveBoots() {
    constexpr float SECONDS = 1.5f, APART = 0.4f, SPIN = 3;
    Ref<Skeleton> puppet = Manager().CharacterAnimation();
    const std::vector<BoneData>& bones = puppet->Data()->Bones();
    float seconds = SECONDS;
    for (const char* leg : {"_r", "_l"}) {
        Ref<RigidBody> boot = Manager().CharacterRagdoll()->GetRigidbody(std::string("shin") + leg);
        const int shin = puppet->Bone(std::string("shin") + leg),
                  foot = puppet->Bone(std::string("foot") + leg);
        if (!boot || foot < 0) continue;
        // The height of the knee, from the rest pose: a body y of 120 less a shin x of 50 gives
        // 70.
        const float knee = bones[std::size_t(puppet->Bone("body"))].y - bones[std::size_t(shin)].x;
        boot->SetKinematic(true);
        boot->Object().SetLocalPosition({puppet->BonePosition(foot).x, knee, 0});
        boot->Object().SetLocalAngle(-90);
        // The smoke is placed at the boot but belongs to the scene's object, so it doesn't tip
        // over with the boot.
        Ref<SceneObject> smoke = EffectsManager::Instance()->CreateEffect(smoulderEffectBlueprint, &Object(),
                                                                          boot->Position(), {});
        FatalityEffect::Light(smoke);
        // The spin is worked out now and stored, so the callback doesn't need the victim.
        auto tip = [boot, spin = Victim().IsFlipped() ? SPIN : -SPIN] {
            boot->SetKinematic(false);
            boot->SetSpin(spin);
        };
        Scheduler::Instance()->CallMethodWithDelay(boot, tip, seconds, false);
        // Grows only for a boot that was found: normally they tip at 1.5 and 1.9 seconds, but a
        // single left boot tips at 1.5.
        seconds += APART;
    }
}
