// Damaged or outdated player files: the game starts at the nearest sensible place, and keeps all other
// values.

#include "WholeGame.h"
#include "engine/host/Files.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/Location.h"
#include "game/world/LocationsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"

namespace {

// One damaged file as a test parameter. The name ends up as the suffix of the test's name, so it
// must be unique in the list and consist of letters, digits or underscores, as googletest demands.
struct Stored {
    const char* name;
    const char* values;  // JSON members that are added to valid ones
};

// Runs the whole game once for each Stored value. The body of the test is shared, so whatever it
// expects must hold for a sound file as well as for each damaged one.
class DamagedProfile : public WholeGame, public testing::WithParamInterface<Stored> {};

TEST_P(DamagedProfile, StartsAMatchAndLosesNothingElse) {
    // Doubled braces stand for single ones in the format text, and {0} takes the extra members.
    // For "Sound" this gives {"matches_count": 1, "Gems": 12, "wins_count": 3, "Coins": 40}.
    // Braces inside the values need no doubling, as they arrive as an argument and not as part of
    // the format.
    Begin(Format(R"({{"matches_count": 1, "Gems": 12, "wins_count": 3, {0}}})", GetParam().values));
    Pass(8);
    const Json level = Host::State()["level"];
    // With one match played, the game goes straight into a duel, so a level must exist by now. The
    // assertion has to stop the test here, because the next lines look inside the level.
    ASSERT_TRUE(level.is_object()) << "no match has begun";
    EXPECT_FALSE(level["teams"][0].empty());
    EXPECT_FALSE(level["teams"][1].empty());
    EXPECT_EQ(level["canAim"], true);
    // This matters for "Debts", which stores -500 coins: the game may not go on with a negative
    // balance.
    EXPECT_GE(StatisticsManager::Instance()->Coins(), 0);

    Ref<StagesManager> campaign = StagesManager::Instance();
    ASSERT_TRUE(campaign->LevelConfig());
    EXPECT_FALSE(campaign->IsCurrentWorldComingSoon());
    EXPECT_EQ(End(), 0);

    // The file is read after End(), so it also shows what the game saves while it closes. Gems and
    // wins were valid in the stored file and must come back unchanged, whatever was wrong beside
    // them.
    const Json kept = ParseJson(*Files::Read(File()));
    EXPECT_EQ(kept["Gems"], 12);
    EXPECT_EQ(kept["wins_count"], 3);
}

// "Sound" has nothing wrong and shows that the expectations fit a healthy file too. Members such
// as worlds_data hold JSON as text inside the JSON, hence the escaped quotes. They can therefore
// be damaged on two levels: the member can have the wrong type, or its text can be cut off or have
// another shape, as in "HalfATextOfWorlds" and "WorldsThatAreNone". The lambda at the end turns
// the name of an entry into the name of its test.
INSTANTIATE_TEST_SUITE_P(
    All, DamagedProfile,
    testing::Values(
        Stored{"Sound", R"("Coins": 40)"}, Stored{"WorldThatIsGone", R"("world_index": 99)"},
        Stored{"WorldBelowAll", R"("world_index": -5)"}, Stored{"WorldStillToCome", R"("world_index": 12)"},
        Stored{
            "StageThatIsGone",
            R"("world_index": 1, "worlds_data": "{\"worlds\":[{\"stageIndex\":0,\"isOpen\":true},{\"stageIndex\":1000,\"isOpen\":true}]}")"},
        Stored{"StageBelowAll", R"("worlds_data": "{\"worlds\":[{\"stageIndex\":-3,\"isOpen\":true}]}")"},
        Stored{"HalfATextOfWorlds", R"("worlds_data": "{\"worlds\":[{\"stage")"},
        Stored{"WorldsThatAreNone", R"("worlds_data": "{\"worlds\":7}")"},
        Stored{"WorldsThatAreNumbers",
               R"("worlds_data": "[1,2]", "stages_info": "{\"winsCount\":\"many\"}")"},
        Stored{"UnknownCharacter", R"("last_character_name_type": 9999)"},
        Stored{"CharacterBelowAll", R"("last_character_name_type": -1)"},
        Stored{"AccessThatIsNone", R"("last_selected_character_access_type": 77)"},
        Stored{
            "LevelThatIsGone",
            R"("last_played_level": 50, "stage_progress": 50, "archers_left_alive": -3, "enemy_archers_left_alive": -1)"},
        Stored{"Debts", R"("Coins": -500)"},
        Stored{"TextForANumber", R"("Coins": "lots", "world_index": "first")"},
        Stored{
            "UnknownAbilities",
            R"("selected_abilities": "[99,\"x\",-1]", "used_abilities": "{\"Nope\":3}", "unclaimed_reward_data": "{\"isNewAbilityTypes\":[500]}")"},
        Stored{"UnknownTutorials",
               R"("tutorial_data": "{\"tutorials\":[{\"type\":99,\"isComplete\":true},{\"type\":\"x\"}]}")"},
        Stored{
            "Dates",
            R"("total_game_time": "garbage", "first_launch_time": "-1", "last_first_daily_win_date": "9223372036854775807", "last_matches_in_day": 3)"},
        Stored{"UnknownLanguage", R"("language_type": 12345, "was_character_choose": "{}")"}),
    [](const auto& stored) { return std::string(stored.param.name); });

// Combines a world index beyond the list with a record of worlds that can't be parsed, since it is
// a lone opening brace. The game has to work out by itself which worlds are open.
TEST_F(WholeGame, WorldsThatAreStillToComeStayClosed) {
    Begin(R"({"matches_count": 30, "tutorial_enabled": 0, "world_index": 99, "worlds_data": "{"})");
    Pass(8);  // until the menu has shown the opponents of every open world
    // The limit is taken from the list of worlds and not written as a number, so the test still
    // fits when worlds are added, as long as the last one is still to come and the one before it
    // can be played.
    const int last = int(StagesManager::Instance()->Worlds().size()) - 1;
    EXPECT_TRUE(StagesManager::Instance()->Worlds().back()->IsComingSoon());
    EXPECT_FALSE(StatisticsManager::Instance()->IsWorldOpen(last));
    EXPECT_TRUE(StatisticsManager::Instance()->IsWorldOpen(last - 1));
}

// Only the text of worlds_data is broken here. World 3 and stage 20 must be recovered from
// world_index and last_played_stage, and the worlds up to there count as open. World 4 was never
// reached, so the recovery must not open it.
TEST_F(WholeGame, ALostRecordOfWorldsKeepsTheReachedWorldsOpen) {
    Begin(R"({"matches_count": 30, "world_index": 3, "last_played_stage": 20, "worlds_data": "{"})");
    Pass(1);
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    EXPECT_EQ(StagesManager::Instance()->CurrentWorldIndex(), 3);
    EXPECT_EQ(StagesManager::Instance()->StageNumber(), 20);
    EXPECT_TRUE(profile->IsWorldOpen(3));
    EXPECT_FALSE(profile->IsWorldOpen(4));
}

TEST_F(WholeGame, NobodyIsLockedOutOfTheCampaign) {
    // The second file parses well but contradicts itself: only world 0 is marked open, although
    // last_played_world is 2. Being readable is therefore not enough, and the start must still
    // open world 1.
    const char* files[] = {
        R"({"matches_count": 30, "tutorial_enabled": 0})",
        // The game once saved this after a start with a file like the first one.
        R"({"matches_count": 30, "tutorial_enabled": 0, "world_index": 0, "last_played_world": 2, "last_played_stage": 13,
            "worlds_data": "{\"worlds\":[{\"isOpen\":true},{},{},{},{},{},{},{},{},{},{},{}]}"})"};
    for (const char* stored : files) {
        // Both files are tried within one test, so the profile of the first round has to be
        // removed, or its leftovers could influence the second. For the same reason each round
        // calls End() itself.
        std::filesystem::remove_all(Profile());
        Begin(stored);
        Pass(5);
        Do("key Escape");  // closes today's gift
        Pass(2);
        Do("press MenuKestrev/startButton");
        Pass(1);
        // The last entry of the list is the screen on top. If the start button led nowhere, the
        // menu would still be there, and the message shows which of the two files caused it.
        EXPECT_EQ(Host::State()["screens"].back(), "StartStageKestrev") << stored;
        EXPECT_TRUE(StatisticsManager::Instance()->IsWorldOpen(1));
        End();
    }
}

// World 12 can't be played yet, so the game falls back to world 1, the furthest one that the
// record marks as open. Its stage index 3 must survive the change of world, and not start again
// from 0.
TEST_F(WholeGame, AStoredComingSoonWorldKeepsTheProgressOfTheOthers) {
    Begin(R"({"matches_count": 1, "world_index": 12,
              "worlds_data": "{\"worlds\":[{\"stageIndex\":0,\"isOpen\":true},{\"stageIndex\":3,\"isOpen\":true}]}"})");
    Pass(1);
    EXPECT_EQ(StagesManager::Instance()->CurrentWorldIndex(), 1);
    EXPECT_EQ(StagesManager::Instance()->StageIndex(), 3);
}

TEST_F(WholeGame, CanQuitAtAnyMoment) {
    // The moments lie close together where the game is still starting, and further apart later on.
    // Those above 5 also include a throw: for 12, the game runs 5 seconds, an arrow is shot, and
    // then 7 more seconds pass before the end.
    for (double moment : {0., 0.02, 1., 1.3, 1.4, 2., 3.4, 4.5, 5.5, 6., 7., 8., 9.5, 12., 16.}) {
        SCOPED_TRACE(moment);
        // A new log for each moment, created before the start, so that a message found below
        // belongs to this round and to no earlier one.
        Logged log;
        Begin(R"({"matches_count": 1, "world_index": 1, "Coins": 500,
                  "worlds_data": "{\"worlds\":[{\"stageIndex\":0,\"isOpen\":true},{\"stageIndex\":2,\"isOpen\":true}]}"})");
        Pass(std::min(moment, 5.));
        if (moment > 5) Do("drag 960 560 700 300 0.5");
        Pass(moment - 5);
        EXPECT_EQ(End(), 0);
        EXPECT_FALSE(log.Has("empty")) << "something used a destroyed object";
        const Json kept = ParseJson(*Files::Read(File()));
        EXPECT_EQ(kept["Coins"], 500);
        EXPECT_EQ(kept["world_index"], 1);
        // worlds_data is text, so this compares characters: it relies on the game writing no space
        // after the colon. Stage 2 must be kept even if the game ends before anything has been
        // loaded.
        EXPECT_THAT(kept["worlds_data"].get<std::string>(), testing::HasSubstr(R"("stageIndex":2)"));
    }
}

// Imitates a killed game by taking a copy of the player's file while the game still runs. The
// tests then pass that copy to Begin(), as if the process had stopped at that point.
class KilledGame : public WholeGame {
protected:
    // Wins a duel, and returns the player's file as it is right afterwards: a killed game leaves just that.
    std::string WinThenKill(const std::string& stored = "") {
        bool isOver = false;
        Begin(stored);
        // The observer keeps isOver true once the event has come, whatever events follow it. It is
        // added after Begin() and before the win, so the event can't be missed.
        Host::AddObserver(
            [&isOver](const std::string& event, const Json&) { isOver |= event == "OnStageLevelEnd"; });
        Pass(4);
        // Goes through Host::Do, whose result is ignored, because a stored file with a completed
        // tutorial shows no such button.
        Host::Do("press Tutorial/okButton");  // the first duel is paused until then
        Do("debug Win");
        // Advances in steps of 0.01 seconds, at most 600 of them, so 6 seconds in all. The small
        // step matters: the file is read at most one step after the event, before later saves can
        // hide that something was missing.
        for (int i = 0; i < 600 && !isOver; ++i) Pass(0.01);
        EXPECT_TRUE(isOver);
        // Must come before End(), as closing the game normally could save more than a killed game
        // would have.
        std::string left = *Files::Read(File());
        End();
        return left;
    }
};

TEST_F(KilledGame, KeepsTheStageAndItsReward) {
    Begin(WinThenKill());
    EXPECT_EQ(StatisticsManager::Instance()->MatchesCount(), 1);
    Pass(1);
    EXPECT_EQ(StagesManager::Instance()->CurrentWorldIndex(), 1)
        << "the tutorial is over, the first world begins";
    EXPECT_TRUE(StatisticsManager::Instance()->IsWorldOpen(1));
    // Remembers the balance with the reward included. The second start below must show the same
    // sum: a higher one would mean that the reward was paid again, a lower one that it was lost.
    const int coins = StatisticsManager::Instance()->Coins();
    EXPECT_GT(StatisticsManager::Instance()->CoinsIncome(), 0);
    EXPECT_EQ(End(), 0);
    // The argument is evaluated first, so the file is read completely before Begin() puts a new
    // one in its place.
    Begin(*Files::Read(File()));
    Pass(1);
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins) << "the reward is paid only once";
}

TEST_F(KilledGame, GoesOnInTheMiddleOfAStage) {
    // The stored tutorial counts as complete, so the win happens in stage 4 of world 1 and not in
    // the first duel of a new player.
    const char* stored = R"({"matches_count": 0, "world_index": 1, "tutorial_data":
        "{\"tutorials\":[{\"type\":0,\"isComplete\":true}]}", "worlds_data":
        "{\"worlds\":[{\"stageIndex\":0,\"isOpen\":true},{\"stageIndex\":4,\"isOpen\":true}]}"})";
    Begin(WinThenKill(stored));
    Pass(4);
    // The expectation below needs a stage with more than one level. With a single level, the win
    // would have finished the stage, and level index 1 would make no sense.
    ASSERT_GT(StagesManager::Instance()->StageConfig()->LevelsCount(), 1);
    EXPECT_EQ(StagesManager::Instance()->StageIndex(), 4);
    EXPECT_EQ(StagesManager::Instance()->LevelIndex(), 1);
}

// The hired fighter's abilities must be unused, although those of the last stage were used up.
TEST_F(KilledGame, KeepsAHiredFighter) {
    Begin(R"({"Coins": 5000, "matches_count": 5, "wins_count": 4, "world_index": 1, "tutorial_enabled": 0,
        "selected_abilities": "[1]", "used_abilities": "{\"Hercules\":2,\"CriticalDamage\":2}",
        "worlds_data": "{\"worlds\":[{\"isOpen\":true},{\"stageIndex\":1,\"isOpen\":true}]}"})");
    Pass(4);
    Do("key Escape");  // closes today's gift
    Pass(2);
    Do("press MenuKestrev/startButton");
    Pass(1);
    Do("press StartStageKestrev/paidCharacterButton");
    // The fighter is remembered before the kill, to be compared with the one on the field later.
    // The file is again copied before End(), so the hiring must already have been saved when the
    // button was pressed.
    const CharacterNameType hired = StagesManager::Instance()->PaidCharacter();
    const std::string left = *Files::Read(File());
    End();

    Begin(left);
    Pass(4);
    Do("key Escape");
    Pass(2);
    // Fewer than the stored 5000 coins proves that the payment reached the file. Without this
    // check, the test could pass with a hiring that was forgotten and simply done a second time.
    EXPECT_LT(StatisticsManager::Instance()->Coins(), 5000);
    Do("press MenuKestrev/startButton");
    Pass(1);
    Do("press StartStageKestrev/paidCharacterButton");
    Pass(8);
    EXPECT_EQ(LevelsManager::Instance()->CurrentLevel()->teams.CharacterFirst()->CharacterNameType(), hired);
    EXPECT_EQ(StagesManager::Instance()->CurrentCharacterAccessType(), CharacterAccessType::Paid);
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    EXPECT_EQ(abilities->AvailablePlayerAbilities().size(), 4u);
    // An ability costs nothing until it has been used, so a price of 0 shows that the two uses
    // stored for "Hercules" and "CriticalDamage" don't count for the hired fighter.
    for (AbilityType ability : abilities->AvailablePlayerAbilities())
        EXPECT_EQ(abilities->AbilityActivatePrice(ability), 0) << ToText(ability);
}

// After two matches, the game starts in the menu; before that, straight in the duel.
TEST_F(KilledGame, KeepsAbilitiesThatWerePaidFor) {
    // The order is part of the test, since the vectors are compared element by element at the end.
    const std::vector chosen{AbilityType::DiagonalArrows, AbilityType::CriticalDamage, AbilityType::Hercules};
    for (const char* matches : {"9", "1"}) {
        SCOPED_TRACE(matches);
        // Leads from any start into a duel. It stops pressing as soon as a level exists: with "1"
        // that is usually before the first step, with "9" after the menu. Steps that don't fit the
        // current screen may fail. The assertion at its end leaves only this lambda and not the
        // test.
        const auto goOn = [] {
            Pass(4);
            for (const char* step :
                 {"key Escape", "press MenuKestrev/startButton",
                  "press StartStageKestrev/freeCharacterButton", "press StageResume/continueButton"}) {
                if (LevelsManager::Instance()->CurrentLevel()) break;
                Host::Do(step);
                Pass(2);
            }
            Pass(6);
            ASSERT_TRUE(LevelsManager::Instance()->CurrentLevel());
        };
        std::filesystem::remove_all(Profile());
        Begin(Format(R"({{"matches_count": {}, "world_index": 1, "tutorial_enabled": 0,
            "worlds_data": "{{\"worlds\":[{{\"isOpen\":true}},{{\"stageIndex\":1,\"isOpen\":true}}]}}"}})",
                     matches));
        goOn();
        // Sets the abilities directly, without the reroll screen. The short Pass() after it gives
        // the game a few frames before the file is copied.
        AbilitiesManager::Instance()->RerollAbilities(chosen);
        Pass(0.1);
        const std::string left = *Files::Read(File());
        End();
        Begin(left);
        goOn();
        EXPECT_EQ(AbilitiesManager::Instance()->AvailablePlayerAbilities(), chosen);
        End();
    }
}

TEST_F(WholeGame, LostCountOfMatchesCostsNoCoins) {
    // The count is text where a number belongs. The balance must stay exactly 995 through the
    // start and the first seconds, although the game can't tell how many matches were played.
    Begin(R"({"matches_count": "many", "Coins": 995,
              "tutorial_data": "{\"tutorials\":[{\"type\":0,\"isComplete\":true}]}"})");
    Pass(4);
    EXPECT_EQ(StatisticsManager::Instance()->Coins(), 995);
}

TEST_F(WholeGame, EndsWithAMessageWhenNothingCanBePlayed) {
    Logged log;
    Begin();
    Pass(0.5);
    // Takes away the object that runs the matches while the game is starting, so that no duel can
    // begin. The game must then end by itself, which is why IsOver() is checked before End(), and
    // report 1 instead of the usual 0.
    Scene::Destroy(&LevelsManager::Instance()->Object());
    Pass(4);
    EXPECT_TRUE(Host::IsOver());
    EXPECT_TRUE(log.Has("can't go on"));
    EXPECT_EQ(End(), 1);
}

// Another fighter, weapon or location replaces a missing one, so that the match can go on.
TEST_F(WholeGame, MissingContentIsReplaced) {
    Begin();
    Pass(0.5);
    Ref<ObjectsSpawner> spawner = LevelsManager::Instance()->ObjectsSpawner();
    EXPECT_TRUE(spawner->GetCharacterOrAnother(CharacterNameType::None));
    EXPECT_TRUE(spawner->WeaponByType(WeaponType::None));
    EXPECT_TRUE(LocationsManager::Instance()->GetLocation(LocationType::None));
    // The counterpart of the checks above: a fighter who does exist must be returned as asked for,
    // and not be replaced.
    EXPECT_EQ(spawner->GetCharacterOrAnother(CharacterNameType::Magician)->CharacterNameType(),
              CharacterNameType::Magician);
}

}  // namespace
