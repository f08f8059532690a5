// Formations: where the fighters of a team stand.

#include "game/characters/Arena.h"
#include "game/match/CharacterPlacer.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponColliders.h"

namespace {

// Builds a placer from JSON with spots at 100, 200 and 300 and a yard behind them, then checks
// fighters in and reads where they stand. Rearrange is tested on the same team, so its result
// depends on who came first.
class Formation : public ArenaTest {
protected:
    Ref<CharacterPlacer> Make(int side) {
        // With all random ranges at zero, a fighter stands exactly on his spot and the tests can
        // compare exact positions.
        const char* spot = R"({"position": [%d, 0, 0], "components": [{"component": "CharacterPlace",
            "randomMinX": 0, "randomMaxX": 0, "randomMinY": 0, "randomMaxY": 0}]})";
        std::string spots;
        for (int x : {100, 200, 300}) {
            char text[300];
            std::snprintf(text, sizeof(text), spot, x);
            spots += std::string(spots.empty() ? "" : ",") + text;
        }
        // The yard's entry ends with a comma, so the joined spots must not be empty or start with
        // one.
        Ref<CharacterPlacer> placer =
            Scene::Instantiate(Resources::MakeBlueprint(ParseJson(
                                   R"({"components": [{"component": "CharacterPlacer", "backyard": "Yard"}],
                "children": [{"name": "Yard", "components": [{"component": "CharacterBackyard"}]},)" +
                                   spots + "]}")))
                ->Get<CharacterPlacer>();
        placer->SetSide(side);
        return placer;
    }
};

TEST_F(Formation, FillsItsSpotsInOrderAndSendsTheRestBehind) {
    for (int side : {1, 2}) {
        Ref<CharacterPlacer> placer = Make(side);
        std::vector<Ref<Character>> team;
        for (int i = 0; i < 5; ++i) {
            team.push_back(Join(side, "RobinHood", 0));
            placer->CheckIn(team.back());
        }
        auto xOf = [&](int i) { return team[std::size_t(i)]->Object().Position().x; };
        EXPECT_FLOAT_EQ(xOf(0), 100);
        EXPECT_FLOAT_EQ(xOf(2), 300);
        for (int i : {3, 4}) {
            // The sign mirrors side 2: its yard reaches from -100 to -50, that of side 1 from 50
            // to 100.
            EXPECT_GE(xOf(i) * (side == 1 ? 1 : -1), 50);
            EXPECT_LE(xOf(i) * (side == 1 ? 1 : -1), 100);
        }

        team[0]->SetHealth(0);
        team[1]->SetHealth(0);
        // Fighters 2, 3 and 4 survive and keep their order, so they move to 100, 200 and 300.
        placer->Rearrange([](const CharacterBase& guest) { return !guest.IsDead(); });
        EXPECT_FLOAT_EQ(xOf(2), 100) << "survivors move up to the first places";
        EXPECT_FLOAT_EQ(xOf(4), 300);
    }
}

TEST_F(Formation, TakesTheLargestIfNoneIsLargeEnough) {
    Ref<CharacterPlacer> placer = level->ObjectsSpawner->CreateAutoCharacterPlacer(&level->Object(), 500);
    EXPECT_TRUE(placer);
    EXPECT_EQ(TakeErrors(), (Texts{"No placer found for 500 characters."}));
}

}  // namespace
