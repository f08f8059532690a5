// The screen that shows all fighters in a row.

#include "flow/WholeGame.h"
#include "game/characters/CharacterNameType.h"
#include "meta/StatisticsManager.h"

namespace {

// Buys a locked fighter with coins and starts a game with the new purchase. The profile already
// names the fighter as the last one chosen, so nobody is picked on the screen. Pressing the shut
// start button must not unlock anything; after the purchase, the normal start button is pressed.
TEST_F(WholeGame, AFighterForCoinsOrVideosCanBeBought) {
    const CharacterNameType fighter =
        CharacterNameType::MadameCrumb;  // unlocked for coins, or for three videos
    // Format turns the doubled braces into single ones and puts the fighter's number into the
    // remaining pair.
    Begin(Format(R"({{"matches_count": 5, "Coins": 900, "world_index": 1, "tutorial_enabled": 0,
        "last_character_name_type": {}}})",
                 int(fighter)));
    for (const char* command : {"wait 4", "key Escape", "wait 2", "press heroesButton", "wait 2",
                                "press startGameButton/shutButton"})
        Do(command);
    EXPECT_FALSE(StatisticsManager::Instance()->IsCharacterUnlocked(fighter));
    Do("press coinsUnlockButton");
    EXPECT_TRUE(StatisticsManager::Instance()->IsCharacterUnlocked(fighter));
    EXPECT_TRUE(StatisticsManager::Instance()->IsPlayingOwnFighter()) << "the new fighter plays next";
    Do("press startGameButton");
}

}  // namespace
