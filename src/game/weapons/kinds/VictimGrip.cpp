#include "game/weapons/kinds/VictimGrip.h"

#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"

Ref<CharacterBase> NearestVictim(const Level& level, Vector3 to) {
    if (level.IsAgainstCrowd()) return Level::Nearest(level.Exposed(), to);
    Ref<Character> first = level.CharacterFirst(), second = level.CharacterSecond();
    if (first && first->CanDodge) first = nullptr;
    if (second && second->CanDodge) second = nullptr;
    if (!first || !second) return first ? first : second;
    return Distance(first->BoyPosition(), to) < Distance(second->BoyPosition(), to) ? first : second;
}

void VictimGrip::Take(const Ref<CharacterBase>& victim, bool touchable) {
    LetGo();
    character = victim;
    isTouchable = touchable;
    character->ForceNotRestore = true;
    // Out of whatever he was just doing, such as turning round.
    character->StartDefaultAnimation();
    character->StopAnimation(0);
    character->StartFaceDefaultAnimation();
    character->ApplyCharacterRagdoll(true);
    bodies = character->Ragdoll()->GetRigidbodyArray();
    SetUseGravity(false);
    if (!isTouchable)
        for (const Ref<RigidBody>& body : bodies) body->Object().SetLayerOfAll("IgnoreCollisions");
}

void VictimGrip::LetGo() {
    if (character) {
        SetUseGravity(true);
        if (!isTouchable)
            for (const Ref<RigidBody>& body : bodies)
                if (body) body->Object().SetLayerOfAll("CharacterParts");
        character->ForceNotRestore = false;
    }
    character = nullptr;
    bodies.clear();
}

void VictimGrip::SetUseGravity(bool use) {
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->SetUseGravity(use);
}

void VictimGrip::SetVelocity(Vector3 velocity) {
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->SetVelocity(velocity);
}
