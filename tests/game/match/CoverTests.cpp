// Cover, such as a crate: it stops the opponents' weapons until it breaks.

#include "game/match/CharacterPlacer.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponTest.h"

namespace {

// Tests a crate that belongs to the second team's side. The constructor puts it down so that its
// place for a fighter is where the opponent stands, and registers it with the level. The tests
// then start turns by firing OnPlayerChanged by hand and read the crate's bounds anew whenever
// they need them.
class Cover : public WeaponTest {
protected:
    Cover() {
        placer =
            Scene::Instantiate(Resources::Blueprint<CharacterPlacer>("placers/CrateRight"), &level->Object());
        const Vector3 front = placer->Object().GetBelow<CharacterPlace>()->Object().LocalPosition();
        // Subtracting the offset of its place puts that place where the opponent stands: with him
        // at 500 and an offset of 80, the placer goes to 420.
        placer->Object().SetPosition(other->Position() - front);
        placer->SetSide(2);
        level->AddPlacer(2, placer);
        Frame();
    }
    // Only valid while the cover stands: at(0) has nothing to return once the list is empty.
    Rect Crate() const { return placer->Cover().at(0); }
    // Throws an arrow at the middle of the crate.
    void ThrowAtCrate() {
        Ref<WeaponGeneral> arrow = Take("Arrow");
        Release(arrow, ShootingInfoUtility::GetShootingInfoByVelocity(
                           own->WeaponReleasePosition(arrow->LaunchType()), Vector3(Crate().Center(), 0),
                           arrow->MaxSpeed()));
        Settle();
    }

    Ref<CharacterPlacer> placer;
};

TEST_F(Cover, TakesDamageAtMostOncePerTurn) {
    const float height = Crate().Size().y;
    for (int turn = 0; turn < 3; ++turn) {
        ASSERT_EQ(placer->Cover().size(), 1u) << turn;
        // Read before this turn's throw. The two hits of turn 0 leave the height as it was, the
        // hit of turn 1 lowers it, and that of turn 2 breaks the crate.
        EXPECT_EQ(Crate().Size().y < height, turn == 2);
        Level::OnPlayerChanged(1);
        // A fall right beside the crate weakens it: from then on, every hit damages it.
        CharacterBase::OnCharacterFall(1, Crate().Center().x + 10);
        ThrowAtCrate();
        if (turn == 0) ThrowAtCrate();  // a second hit in the same turn does no damage
    }
    EXPECT_TRUE(placer->Cover().empty());
    EXPECT_EQ(other->Health(), other->MaxHealth());
    EXPECT_EQ(level->TurnActiveActions(), 0);
}

TEST_F(Cover, LetsItsOwnSideShootThrough) {
    placer->SetSide(1);
    Level::OnPlayerChanged(1);
    ThrowAtOther("Arrow", 60);
    Settle();
    EXPECT_LT(other->Health(), other->MaxHealth());
}

TEST_F(Cover, NobodyStandsInsideIt) {
    // Distance from the crate's nearer side: 90 from the centre of a crate 100 wide gives 40.
    const auto gap = [&] {
        return std::abs(other->Position().x - Crate().Center().x) - Crate().Size().x / 2;
    };
    other->Object().SetPosition({Crate().min.x - 20, 0, 0});
    other->ApplyCharacterRagdoll(false);
    Frame();
    other->GetUp();
    Pass(1.2);
    EXPECT_GT(gap(), 40) << "he doesn't get up inside the crate";

    own->Object().SetPosition({Crate().Center().x - Teams::REACH, 0, 0});
    Level::OnPlayerChanged(1);
    Pass(1.2);
    EXPECT_GT(gap(), 40) << "he moves within reach of the opponents, but not into the crate";
    EXPECT_LT(other->Position().x, Crate().min.x);
}

TEST_F(Cover, FallsWhenOnlyTheFatalityTargetIsBehindIt) {
    level->HoldForFinishing(other);
    level->SetActiveTeam(2);
    Level::OnPlayerChanged(2);
    EXPECT_TRUE(placer->Cover().empty());
}

TEST_F(Cover, FallsAlsoIfTheTargetFellInHisOwnTurn) {
    level->HoldForFinishing(other);
    Level::OnPlayerChanged(1);
    EXPECT_TRUE(placer->Cover().empty());
}

TEST_F(Cover, GetsItsTeamBackAfterTheirTurn) {
    const float home = other->Position().x;
    other->Object().SetPosition({home + 150, 0, 0});
    Level::OnPlayerChanged(1);
    Pass(1.2);
    EXPECT_NEAR(other->Position().x, home, 1);
}

TEST_F(Cover, TheComputerAimsOverIt) {
    const Vector3 target = other->BodyTransform()->Position();
    for (int i = 0; i < 30; ++i) {
        const Vector3 start = own->WeaponReleasePosition(WeaponLaunchType::Hand);
        const ShootingInfo aim = own->GetShootingInfoByAngle(WeaponLaunchType::Hand, start, target);
        // The path curves downwards, so if it clears both upper corners it clears everything
        // between them.
        for (float x : {Crate().min.x, Crate().max.x}) {
            // Time to cover the horizontal distance: 600 units at a velocity of 1000 and 60
            // degrees take 600 / 500 = 1.2 seconds, which then goes into the height.
            const float seconds = (x - start.x) / (aim.velocity * Direction(aim.angle).x);
            const float y = start.y + aim.velocity * Direction(aim.angle).y * seconds -
                            ShootingInfoUtility::GRAVITY_ACCELERATION / 2 * seconds * seconds;
            EXPECT_GT(y, Crate().max.y + 30);
        }
    }
}

}  // namespace
