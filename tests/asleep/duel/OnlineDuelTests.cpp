// A duel between two devices, as one of them sees it.

#include "asleep/duel/LevelMultiplayer.h"
#include "game/MatchTest.h"
#include "game/match/ArrowDragger.h"

// Over a connection that carries nothing. The player's fighter stands on the left.
class LevelAlone : public LevelMultiplayer {
public:
    FIELDS(LevelAlone, LevelMultiplayer)
    Ref<Character> LocalPlayerCharacter() const override { return teams.Team(1).characters.front(); }
    // This and the following overrides do nothing, so the duel can run without another device to
    // tell about its events.
    void WeaponAiming() override {}
    void ApplyCharacterRagdoll(const Ref<Character>&) override {}
    void ObjectsWasEmitted(const std::vector<EmissionSettings>&, const std::vector<int>&) override {}
    void IncreaseTurnCountTemporally(float) override {}
    void HealthChanged(const Ref<Character>&, float) override {}
    void CharacterWasRestored(const Ref<Character>&, float) override {}
    void RagdollPositionChanged(const Ref<Character>&, const std::vector<Vector3>&,
                                const std::vector<float>&) override {}
    void SetMenuSelectedCharacterID() override {}
};
// Makes the class known by its name, which Offer writes into the blueprint.
REGISTER(LevelAlone)

namespace {

// Runs each test in a multiplayer duel. The setup starts an ordinary match, stops it, offers
// LevelAlone as a kind of match and starts again with the game type Multiplayer.
class OnlineDuel : public MatchTest {
protected:
    void SetUp() override {
        MatchTest::SetUp();
        StartMatch();
        GameManager::Instance()->StopGame();
        StagesManager::Instance()->DeactivateStages();
        Offer(Resources::ReadJson("blueprints/levels/VSHuman.json"));
        GameManager::Instance()->CurrentGameType = GameType::Multiplayer;
        GameManager::Instance()->StartGame();
        // The level and its weapon may take a while to appear, and the tests use both the fighters
        // and the turn, so the setup waits for them.
        ASSERT_TRUE(Until([] { return GetLevel() && GetLevel()->ActiveWeapon(); }));
        duel = GetLevel().As<LevelMultiplayer>();
        ASSERT_TRUE(duel);
    }

    // Adds the kind of match to those that there are.
    static void Offer(Json match) {
        // The level must be the first component in the JSON file, as it is replaced by its
        // position. `match` is a copy, so the caller's JSON doesn't change.
        match["components"][0]["component"] = "LevelAlone";
        match["components"][0]["gameType"] = "Multiplayer";
        struct : Reader {
            using Reader::Reader;
            // Answers with the same blueprint whatever the name, so the "." in the JSON below
            // stands for the match made here. The blueprint must therefore be set before Read is
            // called.
            Ref<SceneObject> ObjectNamed(const std::string&) override { return blueprint; }
            Ref<SceneObject> blueprint;
        } reader{"test"};
        reader.blueprint = Resources::MakeBlueprint(match);
        Ref<LevelsData> kinds = LevelsManager::Instance()->Get<LevelsData>();
        ClassOf<LevelsData>().Read(kinds.Get(), ParseJson(R"({"levelsBlueprints": ["."]})"), reader);
    }

    Ref<LevelMultiplayer> duel;
};

TEST_F(OnlineDuel, OnlyWhoeverActsMayAim) {
    EXPECT_TRUE(duel->LocalPlayerCharacter()->IsPlayedHere());
    EXPECT_FALSE(duel->EnemyCharacter()->IsPlayedHere());

    // Gives the turn to the second team, whose fighter isn't played here, so dragging the arrow
    // must be off until the turn comes back.
    duel->SwitchCharacter();
    EXPECT_EQ(duel->teams.NumberPlayer(), 2);
    EXPECT_TRUE(duel->IsMultiplayerSecondaryPlayer());
    EXPECT_FALSE(duel->ArrowDragger->IsDraggingEnabled());
    // Tries to add an action during the other player's turn; the count must stay at 0.
    duel->TurnActionsChangeCount(1, nullptr);
    EXPECT_EQ(duel->TurnActiveActions(), 0) << "the other device counts them";

    duel->SwitchCharacter();
    EXPECT_EQ(duel->teams.NumberPlayer(), 1);
    EXPECT_TRUE(duel->ArrowDragger->IsDraggingEnabled());
}

TEST_F(OnlineDuel, WhoeverLeavesHasLostUnlessTheOtherWasDown) {
    // With no health left, the local fighter has lost, even though it is the opponent who then
    // leaves.
    duel->LocalPlayerCharacter()->ForceHealth(0);
    duel->MultiplayerManager_OnPlayerDisconnected(false);
    EXPECT_FALSE(duel->IsFirstTeamWin);
    EXPECT_EQ(OpenPopup(), PopupType::NoInternetOpponent);

    // A second report, now with the other argument, must not replace the popup that is already
    // open.
    duel->MultiplayerManager_OnPlayerDisconnected(true);
    EXPECT_EQ(OpenPopup(), PopupType::NoInternetOpponent) << "it is decided";
    int ends = 0;
    Match::OnStageLevelEnd.Connect(duel, [&](bool) { ++ends; });
    // The same wait brings the end once the popup is hidden, so a count of 0 here shows that the
    // open popup holds it back.
    Pass(1);
    EXPECT_EQ(ends, 0) << "he reads first";
    PopupManager::Instance()->HideActivePopup();
    Pass(1);
    EXPECT_EQ(ends, 1);
    // Two disconnections were reported, but the match counts only once.
    EXPECT_EQ(StatisticsManager::InstanceIfExist()->MatchesCountMultiplayer(), 1);
}

}  // namespace
