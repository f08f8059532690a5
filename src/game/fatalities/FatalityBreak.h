#pragma once
// Scenes that take the body apart at once.

#include "game/fatalities/FatalityBase.h"

// Tears off what was hit, and more with each further blow.
class FatalityBreak : public FatalityBase {
public:
    static void Describe(Class<FatalityBreak>& c);
    // Begins the victim's finishing scene, or breaks off what was struck in one that is running.
    static void StartOrGoOn(FatalityManager& victim, CollisionInfo& info);
    void StartFatality(CollisionInfo& info) override;
    void PlayFatalityStartSound() override;
    void BreakPart(const CollisionInfo& info);
    virtual void BreakPart(const Ref<Collider>& partCollider, const Ref<BoneFollower>& bone);

protected:
    virtual void BreakPartOnStart(const CollisionInfo& info);

private:
    void StandAWhile();  // unless a leg is missing
    std::vector<std::string> breakBonesNames;
};

// Tears off the head or any limb, wherever the blow landed.
class FatalityBreakRandom : public FatalityBreak {
public:
    static void Describe(Class<FatalityBreakRandom>& c) { c.Extends<FatalityBreak>(); }

protected:
    void BreakPartOnStart(const CollisionInfo& info) override;
};

// Only loosens what was hit: it drops off.
class FatalityThrow : public FatalityBase {
public:
    static void Describe(Class<FatalityThrow>& c) { c.Extends<FatalityBase>(); }
    void StartFatality(CollisionInfo& info) override;
    void StopFatality() override;

private:
    void Throw(const Ref<RigidBody>& part);
    std::vector<Ref<Collider>> currentThrowParts;
};

// Something falls on the victim and knocks a part off.
class FatalityFlag : public FatalityBase {
public:
    static void Describe(Class<FatalityFlag>& c);
    void StartFatality(CollisionInfo& info) override;
    void StopFatality() override;

private:
    void ObserverPhysics_EventCollisionEnter(const Contact& contact);
    Ref<SceneObject> blueprintSatelite, currentSatelite;
    float spawnHeight = 0;
    std::string bodyName;  // of the ragdoll
};

// Spills what was hit: brain or stuffing. Limbs only bleed.
class FatalityBleeding : public FatalityBase {
public:
    static void Describe(Class<FatalityBleeding>& c);
    void StartFatality(CollisionInfo& info) override;

private:
    FatalityParts bleedingParts = FatalityParts::All;
};

// Bursts the whole body.
class FatalityExplode : public FatalityBase {
public:
    static void Describe(Class<FatalityExplode>& c);
    void StartFatality(CollisionInfo& info) override;

private:
    void LeaveBoots();
    bool isExplodeCollidedObject = true;  // gore from the part that was hit, or from body and head
    AssetLink smoulderEffectBlueprint;    // out of the boots
};
