// The shows beside the duel, from the first shot to the result.

#include "flow/WholeGame.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"
#include "game/modes/AppleShoot.h"
#include "game/modes/BirdsHunt.h"
#include "game/modes/Zombies.h"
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

TEST_F(SideShows, BirdsGiveTimeAndCoinsUntilTheClockHasRunDown) {
    Start("startBirdsHuntButton");
    Do("until OnTurnStart");
    Ref<LevelBirdsHunt> show = Show<LevelBirdsHunt>();
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    const int coins = profile->Coins();
    Referable listener;
    int gifts = 0;
    LevelTimer::OnTimeAdd.Connect(&listener, [&gifts] { ++gifts; });

    // To both sides in turn: sooner or later somebody flies into it.
    Ref<FlyingObject> bird;
    for (int shot = 0; shot < 16 && !bird; ++shot) {
        Do(shot % 2 ? "drag 900 500 700 300 0.3" : "drag 900 500 1100 300 0.3");
        Do("wait 1");
        for (const Ref<FlyingObject>& one : show->FlyObjects())
            if (!one->IsFlying()) bird = one;
    }
    ASSERT_TRUE(bird);
    const int score = profile->Score();
    EXPECT_GT(score, 0);
    EXPECT_EQ(profile->BirdsKilled(), score);
    EXPECT_GE(gifts, score);

    // A dead one counts no more. It becomes meat, which is worth something.
    bird->DamageApplied(FlyingObjectDamageType::Fire, {0, 1});
    EXPECT_EQ(profile->Score(), score);
    Do("wait 2");
    EXPECT_FALSE(bird);
    EXPECT_GT(profile->Coins(), coins);

    // The clock stands still with the game, and goes on after a countdown.
    Do("press Game/pauseButton");
    Do("wait 1");
    const float left = show->Timer()->Time();
    Do("press Pause/resumeButton");
    Do("wait 1.5");
    EXPECT_EQ(show->Timer()->Time(), left);
    Do("wait 1.5");
    EXPECT_LT(show->Timer()->Time(), left);

    Do("until OnStageLevelEnd 60");
    EXPECT_EQ(show->Timer()->Time(), 0);
    EXPECT_TRUE(show->IsFirstTeamWin);
    EXPECT_GE(profile->HighScoreBirdsKilled(), score);
}

TEST_F(SideShows, ZombiesAreSeenOffUntilTheyHaveEatenEverybody) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 8");
    Ref<LevelZombies> show = Show<LevelZombies>();
    ASSERT_FALSE(show->AllZombies().empty());
    Ref<Zombie> first = show->AllZombies().front();
    first->KillZombie();
    first->KillZombie();
    EXPECT_EQ(StatisticsManager::Instance()->Score(), 1) << "nobody dies twice";
    Do("until OnStageLevelEnd 90");
    EXPECT_TRUE(show->AliveFirstCharacters().empty());
    EXPECT_EQ(StatisticsManager::Instance()->HighScoreZombies(), 1);
}

}  // namespace
