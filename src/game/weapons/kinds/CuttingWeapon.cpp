/*
 * Gives cutting weapons their shared rules: how a trigger contact becomes a hit, who can be hit,
 * how often a cut counts and which colliders still meet characters.
 */
#include "game/weapons/kinds/CuttingWeapon.h"

#include "engine/core/Clock.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(CuttingWeapon)

bool CuttingWeapon::IsFinishingThrow() const {
    return level && level->teams.HasInactiveFinishHim();
}

CollisionInfo CuttingWeapon::DescribeTriggerHit(const Ref<Collider>& own, const Ref<Collider>& other) const {
    CollisionInfo info = DescribeHit(own, other, other->Position());
    // Replaces whatever direction DescribeHit gave: a trigger hit counts as coming straight from
    // above.
    info.direction = {0, -1, 0};
    return info;
}

Ref<Character> CuttingWeapon::HittableFighter(const Ref<Collider>& other) {
    Ref<Character> character = other->Object().GetAbove<Character>(false);
    return character && !character->CanDodge ? character : nullptr;
}

bool CuttingWeapon::TryBeginCut() {
    constexpr double SECONDS_OF_A_CUT = 0.1;
    if (Clock::GameTime() < nextCut) return false;
    // A cut at 5.0 seconds blocks one at 5.05. Refused attempts don't move the limit, so steady
    // contact still cuts about ten times a second.
    nextCut = Clock::GameTime() + SECONDS_OF_A_CUT;
    return true;
}
void CuttingWeapon::CutFatalityTarget(const Ref<Character>& character, CollisionInfo& info) {
    if (!character->IsFinishHim) return;
    Sounds::PlayAudioWithKey(characterHitSound);
    character->FatalityManager()->Cut(info);
}

void CuttingWeapon::SetLayerOfColliders(std::string_view layer, const Ref<Collider>& except) {
    for (const Ref<Collider>& collider : Colliders())
        if (collider != except) collider->Object().SetLayer(layer);
}
