/*
 * Launches a body part once, at its start.
 */
#include "dormant/duel/CharacterParts.h"

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Resources.h"
#include "game/characters/CharacterBase.h"

REGISTER(CharacterReferenceHolder)
REGISTER(BodyPartVelocitySetter)

void BodyPartVelocitySetter::OnStart() {
    Ref<RigidBody> body = Get<RigidBody>();
    // An object without a rigid body stays as it is.
    if (!body) return;
    const float x = Random().Number(velocityMinX, velocityMaxX),
                y = Random().Number(velocityMinY, velocityMaxY);
    // With the default ranges, parts fly upwards, to either side.
    body->SetVelocity({x, y, 0});
    body->SetSpin(angleVelocity);
}
