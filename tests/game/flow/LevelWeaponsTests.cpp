// What a match keeps of its weapons, and whom their areas reach.

#include "game/characters/CharacterDamageHandler.h"
#include "game/weapons/WeaponTest.h"

namespace {

// Checks two rules of a level: how many weapons it keeps, and whom explosions and lasting damage
// reach.
class LevelWeapons : public WeaponTest {};

TEST_F(LevelWeapons, TheOldestGiveWay) {
    std::vector<Ref<WeaponGeneral>> made;
    for (int i = 0; i < 12; ++i) {
        EXPECT_EQ(level->CreateWeapon(own, WeaponType::Arrow), WeaponType::Arrow);
        made.push_back(level->GetWeapons(own)->front());
    }
    Pass(0.1);
    // Twelve arrows minus the ten that are kept leaves two to remove, so indices 0 and 1 are gone
    // and index 2 is the oldest survivor.
    EXPECT_EQ(level->Weapons.size(), 10u);
    EXPECT_FALSE(made[1]);
    EXPECT_TRUE(made[2]);
}

TEST_F(LevelWeapons, ABlastSparesItsOwnTeamAndFireNobody) {
    ExplosionInfo blast;
    blast.radius = 5000;
    blast.damage = 20;
    blast.force = blast.minForce = 1;
    level->Explode(blast);
    EXPECT_EQ(own->Health(), 100);
    EXPECT_LT(other->Health(), 100);

    PeriodicalDamageInfo fire;
    fire.radius = 5000;
    fire.damage = fire.frequency = fire.duration = 2;
    fire.type = PeriodicalDamageType::Fire;
    // True comes first because it must start no fire; after false, the fire would still be active.
    for (bool onlyWhenAllHaveShot : {true, false}) {
        level->ApplyPeriodicalDamage(fire, onlyWhenAllHaveShot);
        for (const Ref<Character>& one : {own, other})
            EXPECT_EQ(one->DamageHandler()->IsPeriodicalDamageActive(), !onlyWhenAllHaveShot);
    }
}

}  // namespace
