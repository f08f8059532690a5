// The shows beside the duel, from the first shot to the result.

#include "flow/WholeGame.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"
#include "game/modes/AppleShoot.h"
#include "meta/StatisticsManager.h"

namespace {

class SideShows : public WholeGame {
protected:
    void Start(const std::string& button) {
        Begin();
        for (const std::string& command :
             {std::string("wait 1.5"), std::string("debug Backstage"), std::string("until ScreenOpened"),
              std::string("wait 1"), std::string("press firstTeamCharacterSelector"),
              std::string("press SelectorList/RobinHood"), "press " + button,
              std::string("until OnStageLevelStart")})
            Do(command);
    }
    template <class T>
    static Ref<T> Show() {
        return LevelsManager::Instance()->CurrentLevel().As<T>();
    }
};

TEST_F(SideShows, FruitIsShotOffAFriendUntilThreeMisses) {
    Start("startAppleShootButton");
    Do("until OnTurnStart");
    Do("wait 1.5");
    Ref<LevelAppleShoot> show = Show<LevelAppleShoot>();
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    const int coins = profile->Coins();
    const float place = show->ActiveCharacter()->Position().x;

    Do("drag 900 500 640 376 0.6");
    Do("until OnTurnStart 30");
    EXPECT_EQ(profile->Score(), 1);
    EXPECT_EQ(profile->FruitsSmashed(), 1);
    EXPECT_GT(profile->Coins(), coins);
    EXPECT_EQ(show->AppleMissesCount(), 0);
    EXPECT_GT(std::abs(show->ActiveCharacter()->Position().x - place), 100);

    // The friend himself doesn't count, and bears it.
    for (int miss = 1; miss <= LevelAppleShoot::MISSES_FOR_LOSE; ++miss) {
        Do("wait 1.5");
        ASSERT_TRUE(show->CurrentApple()->OnHead());
        Do("drag 900 500 650 440 0.6");
        Do("until OnTurnStart 30");
        EXPECT_EQ(show->AppleMissesCount(), miss);
    }
    Do("until OnStageLevelEnd 10");
    EXPECT_TRUE(show->IsFirstTeamWin);
    EXPECT_EQ(profile->HighScoreFruitsSmashed(), 1);
    Do("until ScreenOpened 10");
    EXPECT_EQ(Host::State()["screens"], Json({"KestrevDebugMenuScreen"}));
}

}  // namespace
