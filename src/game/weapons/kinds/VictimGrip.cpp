/*
 * Picks the nearest fighter who can be caught and holds his ragdoll in the air. Take turns him
 * into a ragdoll, collects its bodies and switches off their gravity; SetVelocity then moves them
 * all alike. LetGo undoes the changes and needs the collected bodies for that, so it clears them
 * last.
 */
#include "game/weapons/kinds/VictimGrip.h"

#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/characters/Teams.h"

Ref<CharacterBase> NearestVictim(const Match& level, Vector3 to, float reach, const Ref<Character>& thrower) {
    Teams::CharacterList free =
        level.IsAgainstCrowd() ? level.AliveTargets() : level.teams.AliveInactiveCharacters();
    if (level.IsDuel() && thrower && thrower == level.teams.ActiveShootingCharacter())
        free.push_back(thrower);
    // ForceNotRestore is what Take sets on a held fighter; it doesn't rule him out if he is being
    // finished.
    std::erase_if(free, [=](const Ref<Character>& one) {
        return one->CanDodge || one->ice.IsEncasing() || (one->ForceNotRestore && !one->IsFinishHim) ||
               Distance(one->BoyPosition(), to) > reach;
    });
    return Teams::Nearest(free, to);
}

void VictimGrip::Take(const Ref<CharacterBase>& victim, bool collides) {
    // Must run before the fields change: the previous victim has to get back his gravity and layer
    // according to his own canCollide.
    LetGo();
    character = victim;
    canCollide = collides;
    character->ForceNotRestore = true;
    // Ends the running animation, such as turning round.
    character->StartDefaultAnimation();
    character->StopAnimation(0);
    character->StartFaceDefaultAnimation();
    character->ApplyCharacterRagdoll(true);
    // Collected after the ragdoll has been applied, as the bodies belong to it.
    bodies = character->Ragdoll()->GetRigidbodyArray();
    SetUseGravity(false);
    if (!canCollide)
        for (const Ref<RigidBody>& body : bodies) body->Object().SetLayerRecursively("IgnoreCollisions");
}

void VictimGrip::LetGo() {
    // Without a victim there is nothing to undo, so repeated calls do no harm.
    if (character) {
        SetUseGravity(true);
        if (!canCollide)
            for (const Ref<RigidBody>& body : bodies)
                if (body) body->Object().SetLayerRecursively("CharacterParts");
        character->ForceNotRestore = false;
    }
    character = nullptr;
    bodies.clear();
}

void VictimGrip::SetUseGravity(bool use) {
    // A body may have been destroyed since Take, hence the check.
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->SetUseGravity(use);
}

void VictimGrip::SetVelocity(Vector3 velocity) {
    for (const Ref<RigidBody>& body : bodies)
        if (body) body->SetVelocity(velocity);
}
