// A match step by step: turns, the number of weapons that it keeps, ice, explosions and fires.

#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/weapons/WeaponTest.h"

namespace {

// Plays turns on a real level and then reads the state of its teams, its fighters and its list of
// weapons. A turn usually starts with NextTurn and some time for its opening. It ends when
// RegisterShoot is followed by a rise and a fall of the count of turn actions, so the tests can
// end a turn without a throw. Where both teams must act, the same steps run once for each side,
// and the order of the rounds matters because each one starts from the turn that the last one
// left.
class LevelTest : public WeaponTest {};

TEST_F(LevelTest, TheOldestWeaponsGiveWay) {
    std::vector<Ref<WeaponGeneral>> made;
    for (int i = 0; i < 12; ++i) {
        EXPECT_EQ(level->CreateWeapon(own, WeaponType::Arrow), WeaponType::Arrow);
        // The newest weapon is read from the front of the list. Each reference turns false once
        // its weapon is destroyed, so the vector shows later which ones went.
        made.push_back(level->inPlay.GetWeapons(own).front());
    }
    Pass(0.1);
    EXPECT_EQ(level->inPlay.Weapons.size(), 10u);
    // Of twelve weapons, ten stay, so the two oldest, made[0] and made[1], must go, and made[2] is
    // the oldest one kept.
    EXPECT_FALSE(made[1]);
    EXPECT_TRUE(made[2]);
}

TEST_F(LevelTest, OnlyAMissIsMocked) {
    auto isMocked = [] {
        for (const char* side : {"Left", "Right"})
            for (const char* number : {"1", "2", "3", "4"})
                if (Scene::FindLive(std::string("Emotion") + side + number)) return true;
        return false;
    };
    level->NextTurn(false);
    // The order covers every change between two turns: hit to miss, miss to miss, miss to hit and
    // hit to hit.
    for (bool isHit : {true, false, false, true, true}) {
        Pass(2.5);  // until the last mocking effect has disappeared
        ASSERT_FALSE(isMocked());
        // Fetched anew in each round and before the actions end, because the end of a turn swaps
        // the sides.
        Ref<Character> waiting = level->teams.InactiveCharacter();
        level->RegisterShoot();
        // The count goes from 0 to 1 and back to 0. The loss of health must lie between the two
        // calls, as it would during a real throw.
        level->TurnActionsChangeCount(1, nullptr);
        if (isHit) waiting->SetHealth(waiting->Health() - 10);
        level->TurnActionsChangeCount(-1, nullptr);
        Frame();
        EXPECT_EQ(isMocked(), !isHit);
    }
}

TEST_F(LevelTest, NobodyCanAimAfterTheThrow) {
    level->NextTurn(false);
    Pass(2);
    const int timesReady = level->draggingEnabled;
    ASSERT_GT(timesReady, 0);
    level->ReleaseWeapon();
    Character::OnReadyToAim();  // a teammate who is ready too late
    EXPECT_EQ(level->draggingEnabled, timesReady);
}

TEST_F(LevelTest, TheMiddleFighterThrowsStraight) {
    own->Deflection = 5;  // left from a turn in which he stood at the side
    level->NextTurn(false);
    Pass(2);
    EXPECT_EQ(own->Deflection, 0);
}

TEST_F(LevelTest, AFighterWhoThrewBackwardsTurnsToHisOpponentsAgain) {
    for (const Ref<Character>& thrower : {own, other}) {
        // Each fighter first gets the wrong direction: own is flipped and other is not. The turn
        // must reverse both.
        thrower->SetIsFlipped(thrower == own);
        level->NextTurn(true);
        EXPECT_EQ(thrower->IsFlipped(), thrower == other);
    }
}

TEST_F(LevelTest, ATeammateReplacesAFighterWhoDiesAsTheTurnBegins) {
    const Ref<Character> comrade = Join(1, "RobinHood", -900);
    comrade->Deflection = 5;
    level->teams.UpdateCenterCharacters();
    // Makes sure that the comrade isn't active already, or the last checks would prove nothing
    // about the death.
    ASSERT_EQ(level->teams.ActiveCharacter(), own);
    level->NextTurn(false);
    // No time has passed since NextTurn, so the death falls into the opening of the turn.
    own->SetHealth(0);  // as if he had slid out of bounds
    Pass(2);
    EXPECT_EQ(level->teams.ActiveCharacter(), comrade);
    EXPECT_EQ(comrade->Deflection, 0);
}

TEST_F(LevelTest, HalfOfAllNearMissesMakeAFighterFlinch) {
    constexpr int THROWS = 100;  // enough to rule out a failure by chance
    int flinches = 0;
    for (int i = 0; i < THROWS; ++i) {
        level->SetActiveTeam(1);
        level->NextTurn(false);
        Pass(0.3);
        // Starts each round from idle, so that a flinch from the round before isn't counted again.
        other->SetAnimation(0, "idle", true);
        const Ref<WeaponGeneral> weapon = ThrowAtOther("Hatchet", 450);  // over his head
        while (weapon->Position().x < other->Position().x) Frame();
        flinches += other->AnimationCache().CurrentAnimation() == "flinch";
        level->inPlay.RemoveWeapon(weapon);
    }
    // With a chance of one half, 50 flinches are expected with a standard deviation of 5. The
    // bounds of 20 and 80 are six deviations away.
    EXPECT_GT(flinches, THROWS / 5);
    EXPECT_LT(flinches, THROWS * 4 / 5);
}

TEST_F(LevelTest, IceLastsForTheTurnThatItCosts) {
    auto isIceSeen = [] { return bool(Scene::FindLive("Freeze")); };
    level->NextTurn(false);
    Pass(2);
    // The waiting fighter is frozen each time. Other comes first because team 1 begins, and the
    // end of the round hands the turn to team 2, so that own is then the one who waits.
    for (const Ref<Character>& frozen : {other, own}) {
        const int acting = level->teams.ActiveTeamNumber();
        CollisionInfo cold = Hit(frozen, "body", 5);
        frozen->ice.Freeze(cold);
        frozen->ApplyDamage(cold);
        EXPECT_TRUE(isIceSeen());
        level->RegisterShoot();
        level->TurnActionsChangeCount(1, nullptr);
        level->TurnActionsChangeCount(-1, nullptr);
        Pass(0.5);
        EXPECT_NE(level->teams.ActiveTeamNumber(), acting);
        Strike(frozen, "body", 1);  // like a fire that burns on
        EXPECT_TRUE(frozen->IsFrozen());
        Pass(6);
        EXPECT_EQ(level->teams.ActiveTeamNumber(), acting) << "the frozen team misses its turn";
        EXPECT_FALSE(frozen->IsFrozen());
        EXPECT_FALSE(isIceSeen());
        level->RegisterShoot();  // ends this turn too
        level->TurnActionsChangeCount(1, nullptr);
        level->TurnActionsChangeCount(-1, nullptr);
        Pass(3);
    }
    CollisionInfo cold = Hit(other, "body", 5);
    other->ice.Freeze(cold);
    other->ApplyDamage(cold);
    // 100 is a fighter's full health, so this kills him whatever the cold has left.
    other->ApplyPeriodicalDamage({.damage = 100});
    EXPECT_FALSE(isIceSeen()) << "the ice bursts when the fighter in it dies";
}

TEST_F(LevelTest, AMatchSurvivesAnErrorAtTheStartOfATurn) {
    // Leaves null in the level, which makes the start of the turn fail, and keeps the spawner here
    // so that it can be put back.
    Ref<ObjectsSpawner> spawner = std::exchange(level->ObjectsSpawner, nullptr);
    level->NextTurn(false);
    Pass(2);
    EXPECT_FALSE(TakeErrors().empty());
    level->ObjectsSpawner = spawner;
    // NextTurn isn't called again: the level has to recover by itself.
    Pass(2);
    EXPECT_TRUE(level->ActiveWeapon()) << "the match goes on after the error";
}

TEST_F(LevelTest, ExplosionsSpareTheirOwnTeamButFireDoesNot) {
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
    // The delayed fire must come first. Nobody has shot, so it may not burn yet; after the
    // immediate fire, both would be burning and that check would fail.
    for (bool onlyWhenAllHaveShot : {true, false}) {
        level->ApplyPeriodicalDamage(fire, onlyWhenAllHaveShot);
        for (const Ref<Character>& one : {own, other})
            EXPECT_EQ(one->DamageHandler()->IsPeriodicalDamageActive(), !onlyWhenAllHaveShot);
    }
}

}  // namespace
