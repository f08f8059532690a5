// Bottles of acid and Molotov cocktails, and the drops and pools of acid.

#include "engine/core/Clock.h"
#include "engine/render/Particles.h"
#include "engine/scene/Resources.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/Location.h"
#include "game/world/ParticleUtilities.h"
#include "sound/Sounds.h"

// A pool with bubbles on the floor, also on a slope. Purely visual.
class AcidPool : public Component {
public:
    FIELDS(AcidPool, Component, rootSystem)
    static void DescribeMore(auto& c) { c.Field("lifeTime", &AcidPool::LifeTime); }
    // Near the corner of a slope, the pool is moved along the slope, so that it doesn't stick out.
    static Vector3 PositionOnFloor(Vector3 position, const Ref<Collider>& groundCollider) {
        constexpr float HALF_WIDTH = 70;
        Ref<Ground> ground = groundCollider->Object().GetAbove<Ground>();
        const FloorPartType type = ground->Type();
        if (type == FloorPartType::None || type == FloorPartType::Straight)
            return ground->GroundPosition(position.x);
        const Vector3 corner = ground->GetHightChangePosition();
        if (Distance(Flat(corner), Flat(position)) > HALF_WIDTH) return ground->GroundPosition(position.x);
        const bool isRight = type == FloorPartType::SkewRight || type == FloorPartType::SkewRightSmall;
        const Vector2 along = Direction(groundCollider->Object().Angle()) * HALF_WIDTH;
        return corner + Vector3(position.x > corner.x ? along.x : -along.x, isRight ? along.y : -along.y, 0);
    }
    void RotateToAngle(float angle) { Object().SetAngle(angle); }
    Ref<ParticleEffect> RootSystem() const { return rootSystem; }
    void OnFrame() override {
        if (!rootSystem || !rootSystem->IsAlive()) return Scene::Destroy(Ref<SceneObject>(&Object()));
        if (LifeTime < 0) return;
        time += Clock::DeltaTime();
        if (time >= LifeTime) rootSystem->Stop();
    }

    float LifeTime = -1;  // seconds; below 0: until its particles end by themselves

private:
    Ref<ParticleEffect> rootSystem;
    float time = 0;
};
REGISTER(AcidPool)

// A drop of acid. If it hits no fighter, it leaves a pool on the ground.
class EmittedAcidPart : public EmittedObject {
public:
    FIELDS(EmittedAcidPart, EmittedObject, acidPoolBlueprint)
    void RemoveObject() override {
        if (!isNeedDestroy && acidPool) acidPool->RootSystem()->Stop();
        EmittedObject::RemoveObject();
    }

protected:
    void Activate(const Ref<CharacterBase>& character, const Ref<Collider>& collider) override {
        if (isActivated && !isNeedDestroy && acidPool) acidPool->RootSystem()->Stop();
        EmittedObject::Activate(character, collider);
    }
    void OnGroundCollided(const Ref<Collider>& collider, Vector3 position) override {
        EmittedObject::OnGroundCollided(collider, position);
        if (emitEffect) emitEffect->Stop();
        if (!isNeedDestroy && acidPoolBlueprint) {
            acidPool = Scene::Instantiate(acidPoolBlueprint, level->FXsTransform());
            acidPool->Object().SetPosition(AcidPool::PositionOnFloor(position, collider));
            acidPool->RotateToAngle(collider->Object().Angle());
        }
        level->inPlay.RemoveEmittedObject(this);
    }

private:
    Ref<AcidPool> acidPoolBlueprint, acidPool;
};
REGISTER(EmittedAcidPart)

// Breaks at the first hit, and emits the objects of its Emission: drops of acid, or flames.
class AcidBottle : public WeaponGeneral {
public:
    FIELDS(AcidBottle, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        const Vector3 flight = velocity;
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (IsGround(receiver) || receiver.As<CharacterBase>()) {
            if (!IsGround(receiver))
                SetFlightVelocity(flight);  // the spilled drops keep the speed of the bottle
            Sounds::PlayAudioWithKey("acid_bottle_corrosion");
            OnHitActivation();
        }
        return receiver;
    }
    void OnHitActivation() override {
        if (hasExploded) return;
        isCollideEnabled = false;
        EmitObjects();
        ExplodeOnce();
    }
};
REGISTER(AcidBottle)

class Molotov : public AcidBottle {
public:
    FIELDS(Molotov, AcidBottle)
};
REGISTER(Molotov)
