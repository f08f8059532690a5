// The screen where abilities are unlocked and upgraded.

#include <optional>

#include "flow/WholeGame.h"
#include "game/abilities/AbilityType.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"
#include "ui/toolkit/LocalisationManager.h"

namespace {

// Plays the whole game through text commands, starting from a saved profile in JSON, and then
// compares what the managers and the visible elements report. Do brings a test to the abilities
// screen; ownership, level, coins and labels are read only after its commands have run. The
// profile decides what the screen has to offer, so its values and the later checks belong
// together.
class AbilitiesScreen : public WholeGame {
protected:
    static void Do(std::initializer_list<const char*> commands) {
        // An empty answer means that the command worked. Any other answer ends this helper at
        // once, but the test that called it goes on.
        for (const char* command : commands) ASSERT_EQ(Host::Do(command), "") << command;
    }
    static bool Owns(AbilityType type) { return AbilitiesManager::Instance()->IsAbilityUnlocked(type); }
};

TEST_F(AbilitiesScreen, UnlocksNewAbilitiesOneAfterTheOther) {
    Begin(R"({"matches_count": 5, "Coins": 900, "world_index": 1,
        "tutorial_data": "{\"tutorials\":[{\"type\":0,\"isComplete\":true},{\"type\":1,\"isComplete\":true},{\"type\":2,\"isComplete\":true},{\"type\":3,\"isComplete\":true}]}",
        "unclaimed_reward_data": "{\"isNewAbilityTypes\":[2,3]}"})");
    Do({"wait 4", "press abilitiesButton", "wait 2.5"});
    // Two new abilities wait in the profile. Opening the screen hands over the first; the second
    // has to wait until the first one's info is closed.
    EXPECT_TRUE(Owns(AbilityType::Freezing));
    EXPECT_FALSE(Owns(AbilityType::Vampirism));

    Do({"tap 1140 870", "wait 1", "press closeInfoButton", "wait 2.5"});
    EXPECT_TRUE(Owns(AbilityType::Vampirism));
    Do({"key Escape", "wait 1", "press upgradeAbilityButton"});
    EXPECT_EQ(AbilitiesManager::Instance()->GetAbilityLevel(AbilityType::Vampirism), 1);
    EXPECT_LT(StatisticsManager::Instance()->Coins(), 900);
}

TEST_F(AbilitiesScreen, DescribesAbilitiesThatMustBeWonButDoesNotSellThem) {
    Begin(R"({"matches_count": 5, "Coins": 9000, "world_index": 1, "tutorial_enabled": 0})");
    Do({"wait 4", "key Escape", "wait 2", "press abilitiesButton", "wait 2"});
    const auto textOf = [](const std::string& end) -> std::optional<std::string> {
        const Json all = Host::State()["ui"];
        for (const Json& one : all)
            if (one["path"].get<std::string>().ends_with(end)) return one["text"];
        return {};
    };
    // Swipes to the next card until the label turns up. The limit of 12 keeps a missing label from
    // looping forever; the check below then fails.
    for (int card = 0; card < 12 && !textOf("/wonAtLabel"); ++card)
        Do({"drag 1300 500 900 500 0.3", "wait 1"});
    EXPECT_TRUE(textOf("/wonAtLabel"));
    EXPECT_EQ(textOf("/strengthLabel"), LocalisationManager::LocalizedStringOrSource("skill.vampirism.line"));
    EXPECT_FALSE(textOf("/upgradeAbilityButton")) << "it can't be bought";
}

}  // namespace
