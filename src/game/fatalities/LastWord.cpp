/*
 * Watches the thrown weapon sink into the ground and freezes it there.
 */
#include "game/fatalities/LastWord.h"

#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

DEFINE_FIELDS(FatalityLastWord)

Routine FatalityLastWord::StickInGround(Ref<WeaponGeneral> thrown) {
    constexpr float DEEP = 0.35f;  // fraction of the weapon's height
    // A weapon 100 units high counts as deep once its lowest point is more than 35 units below the
    // ground.
    auto isDeep = [=, this] {
        const Rect seen = thrown->WeaponMesh()->Bounds();
        return seen.min.y < FloorAt(seen.Center().x).y - DEEP * (seen.max.y - seen.min.y);
    };
    if (!thrown || !thrown->WeaponMesh() || !thrown->CachedRigidbody()) co_return;
    co_await Until([=] { return !thrown || isDeep(); });
    if (!thrown) co_return;
    thrown->EndTrails();
    thrown->CachedRigidbody()->SetKinematic(true);
    Sounds::Play("weapon_ground_pierce", {.place = thrown->Position()});
}
