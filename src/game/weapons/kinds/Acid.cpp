/*
 * Lets a drop of acid turn into a bubbling pool where it meets the ground. The drop places the
 * pool, then has itself removed, while the pool lives on and destroys itself when its particles
 * are gone. The drop keeps a reference to its pool so that it can end it early.
 */
#include "game/weapons/kinds/Acid.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"
#include "game/characters/CharacterBase.h"
#include "game/world/Location.h"
#include "game/world/ParticleUtilities.h"

REGISTER(AcidPool)

void AcidPool::OnFrame() {
    // Stop only ends the supply of bubbles. The object goes when the last one has faded, so a pool
    // doesn't vanish abruptly.
    if (!rootSystem || !rootSystem->IsAlive()) return Scene::Destroy(Ref<SceneObject>(&Object()));
    if (LifeTime < 0) return;
    time += Clock::DeltaTime();
    if (time >= LifeTime) rootSystem->Stop();
}

// Near the upper end of a slope it lies wholly on the slope.
Vector3 AcidPool::PositionOnFloor(Vector3 position, const Ref<Collider>& groundCollider) {
    constexpr float HALF_WIDTH = 70;
    // The collider must belong to a Ground.
    Ref<Ground> ground = groundCollider->Object().GetAbove<Ground>();
    const FloorPartType type = ground->Type();
    if (type == FloorPartType::None || type == FloorPartType::Straight)
        return ground->GroundPosition(position.x);
    const Vector3 corner = ground->GetHightChangePosition();
    if (Distance(Flat(corner), Flat(position)) > HALF_WIDTH) return ground->GroundPosition(position.x);
    const bool isRight = type == FloorPartType::SkewRight || type == FloorPartType::SkewRightSmall;
    // The centre moves half a width away from the corner, so the pool's edge just reaches it.
    const Vector2 along = Direction(groundCollider->Object().Angle()) * HALF_WIDTH;
    return corner + Vector3(position.x > corner.x ? along.x : -along.x, isRight ? along.y : -along.y, 0);
}

void AcidPool::RotateToAngle(float angle) {
    Object().SetAngle(angle);
}

REGISTER(EmittedAcidPart)

void EmittedAcidPart::OnGroundCollided(const Ref<Collider>& collider, Vector3 position) {
    EmittedObject::OnGroundCollided(collider, position);
    if (emitEffect) emitEffect->Stop();
    // Checked after the base class has handled the contact. A drop that is due to be destroyed
    // leaves no pool.
    if (!isNeedDestroy && acidPoolBlueprint) {
        acidPool = Scene::Instantiate(acidPoolBlueprint, level->FXsTransform());
        acidPool->Object().SetPosition(AcidPool::PositionOnFloor(position, collider));
        acidPool->RotateToAngle(collider->Object().Angle());
    }
    level->RemoveEmittedObject(this);
}

void EmittedAcidPart::Activate(const Ref<CharacterBase>& character, const Ref<Collider>& collider) {
    // Comes before the base class, so isActivated still has its value from before this call.
    if (isActivated && !isNeedDestroy && acidPool) acidPool->RootSystem()->Stop();
    EmittedObject::Activate(character, collider);
}

void EmittedAcidPart::RemoveObject() {
    if (!isNeedDestroy && acidPool) acidPool->RootSystem()->Stop();
    EmittedObject::RemoveObject();
}
