#pragma once
// What a bottle of acid leaves.

#include "engine/render/Particles.h"
#include "game/weapons/EmittedObject.h"

// Purely to look at: bubbles on the floor, also on a slope.
class AcidPool : public Component {
public:
    FIELDS(AcidPool, Component, rootSystem)
    static void DescribeMore(Class<AcidPool>& c) { c.Field("lifeTime", &AcidPool::LifeTime); }
    static Vector3 PositionOnFloor(Vector3 position, const Ref<Collider>& groundCollider);
    void RotateToAngle(float angle);
    Ref<ParticleEffect> RootSystem() const { return rootSystem; }
    void OnFrame() override;

    float LifeTime = -1;  // seconds; below 0: until its particles end by themselves

private:
    Ref<ParticleEffect> rootSystem;
    float time = 0;
};

// A drop leaves a pool where it hits nobody.
class EmittedAcidPart : public EmittedObject {
public:
    FIELDS(EmittedAcidPart, EmittedObject, acidPoolBlueprint)
    void RemoveObject() override;

protected:
    void Activate(const Ref<CharacterBase>& character, const Ref<Collider>& collider) override;
    void OnGroundCollided(const Ref<Collider>& collider, Vector3 position) override;

private:
    Ref<AcidPool> acidPoolBlueprint, acidPool;
};
