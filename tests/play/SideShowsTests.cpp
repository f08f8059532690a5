// Duels for two players, and side shows (shooting fruit, birds and zombies), from the first throw to the
// result.

#include "engine/ui/Widgets.h"
#include "flow/GameManager.h"
#include "flow/WholeGame.h"
#include "game/IGameScreen.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterAnimationCache.h"
#include "game/characters/Footwork.h"
#include "game/fatalities/FatalityTheatre.h"
#include "game/match/ArrowDragger.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/modes/AppleShoot.h"
#include "game/modes/BirdsHunt.h"
#include "game/modes/MisteryBox.h"
#include "game/modes/Zombies.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/kinds/VictimGrip.h"
#include "meta/StatisticsManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/ScreenManager.h"

namespace {

// Plays side shows and duels for two through the real interface, and checks scores, coins, popups
// and result screens. Start begins a game, opens the developers' screen and presses the button of
// the wanted show; Show then returns the running level as its own type. From there the tests mix
// two ways of acting: commands for fingers and buttons, and direct calls on the level, its
// zombies, birds or fruit, where waiting for chance would take too long. Time passes only through
// commands, so the state holds still between them. Tests that start more than one game have to
// call End before the next Start.
class SideShows : public WholeGame {
protected:
    // Returns when the level starts, which is before the first turn, so tests that throw wait for
    // OnTurnStart themselves. Unless hasBox is set, the last mystery box is dated now, which keeps
    // a new one from appearing in the middle of a test. The date has to be set after Begin, when
    // the manager exists.
    void Start(const std::string& button, bool hasBox = false) {
        Begin();
        if (!hasBox) StatisticsManager::Instance()->SetLastMisteryBox(DateTime::Now());
        for (const std::string& command :
             {std::string("wait 1.5"), std::string("debug Backstage"), std::string("until ScreenOpened"),
              std::string("wait 1"), std::string("press firstTeamCharacterSelector"),
              std::string("press SelectorList/RobinHood"), "press " + button,
              std::string("until OnStageLevelStart")})
            Do(command);
    }
    // Waits out the advertisement before pressing its panel, then leaves a second for the reward
    // to arrive.
    void WatchVideo() {
        Do("wait 17");
        Do("press Panel/0");
        Do("wait 1");
    }
    // T has to fit the button that was pressed, as the callers use the result without checking it.
    template <class T>
    static Ref<T> Show() {
        return LevelsManager::Instance()->CurrentLevel().As<T>();
    }
    // Kills all zombies until one appears that explodes.
    static Ref<Zombie> WaitForBomber() {
        Ref<LevelZombies> show = Show<LevelZombies>();
        while (true) {
            Do("wait 1");
            // Looks before it kills, so the bomber survives. Zombies that are alive at that moment
            // also stay, as the method returns at once.
            for (const Ref<Zombie>& one : show->AllZombies())
                if (one->IsAlive() && one->IsKamikaze()) return one;
            show->KillAllZombies();
        }
    }
};

TEST_F(SideShows, TheHighlightedAimHitsTheFruit) {
    Start("startAppleShootButton");
    Do("until OnTurnStart");
    Do("wait 1.5");
    Ref<LevelAppleShoot> show = Show<LevelAppleShoot>();
    const Vector2 finger(960, 560);
    Do(Format("down {} {}", finger.x, finger.y));
    // Turns the aim in steps of half a degree until the game highlights it. The limit of 60 ends
    // the search after 120 steps if that never happens, and the assertion below then fails.
    for (float angle = 0; angle < 60 && !show->ArrowDragger->AlignedTutorialShot(); angle += 0.5f) {
        // The finger moves against the direction of the throw, as the player pulls the weapon
        // back.
        const Vector2 pulled = finger - Direction(angle) * 360.f;
        Do(Format("move {} {}", pulled.x, pulled.y));
    }
    ASSERT_TRUE(show->ArrowDragger->AlignedTutorialShot());
    Do("up");
    Do("until OnTurnStart 30");
    EXPECT_EQ(StatisticsManager::Instance()->FruitsSmashed(), 1);
    Do("wait 1.5");
    Do("down 960 560");
    Do("move 900 540");
    EXPECT_FALSE(show->ArrowDragger->AlignedTutorialShot()) << "the last throw is no longer highlighted";
    Do("up");

    // The higher the score, the farther away from the fruit the thrower stands, up to a limit.
    show->IncreaseScore(50);
    // A smaller x is farther left, away from the fruit, so the minimum over 20 turns is the
    // farthest place.
    float place = -1000, farthest = place;
    for (int turn = 0; turn < 20; ++turn)
        farthest = std::min(farthest, place = show->NextThrowerX(place, 0, -120));
    // The lower bound is the limit that must not be passed. The upper bound shows that the thrower
    // really moved away from his start at -1000.
    EXPECT_TRUE(-1600 <= farthest && farthest < -1400) << farthest;
}

TEST_F(SideShows, TheFruitKeepsStillWhileThePlayerAims) {
    Start("startAppleShootButton");
    Do("until OnTurnStart");
    Do("wait 1.5");
    Ref<LevelAppleShoot> show = Show<LevelAppleShoot>();
    // The friend carries the fruit on his head, so a lively animation would move it. Aiming has to
    // calm him.
    show->teams.AimTargetCharacter()->SetAnimation(CharacterAnimationCache::BODY_TRACK, "win", true);
    Do("down 960 560");
    Do("move 700 400");
    Do("wait 0.3");
    // The height is taken 0.3 seconds after the pull, when the friend has had time to settle, and
    // is then watched for 2 seconds.
    const float height = show->CurrentApple()->Position().y;
    for (int i = 0; i < 20; ++i) {
        Do("wait 0.1");
        EXPECT_NEAR(show->CurrentApple()->Position().y, height, 20);
    }
}

TEST_F(SideShows, TheFriendFinishesHisHopWhenThePlayerAims) {
    Start("startAppleShootButton");
    Do("until OnTurnStart");
    Do("wait 1.5");
    const Ref<Character> boy = Show<LevelAppleShoot>()->teams.AimTargetCharacter();
    auto clip = [&] { return boy->SkeletonAnimation()->PlayingName(CharacterAnimationCache::BODY_TRACK); };
    boy->Get<Footwork>()->MoveTo(boy->Position().x + 100);
    Do("wait 0.15");
    // The finger goes down 0.15 seconds into the hop. The hop must still play 0.05 seconds later
    // instead of being cut off, and idle must follow within another half second.
    Do("down 960 560");
    Do("wait 0.05");
    EXPECT_EQ(clip(), "hop");
    Do("wait 0.5");
    EXPECT_EQ(clip(), "idle");
}

TEST_F(SideShows, FruitIsShotOffAFriendUntilThreeMisses) {
    Start("startAppleShootButton");
    Do("until OnTurnStart");
    Do("wait 1.5");
    Ref<LevelAppleShoot> show = Show<LevelAppleShoot>();
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    const int coins = profile->Coins();
    const float place = show->teams.ActiveCharacter()->Position().x;

    Do("drag 900 500 640 376 0.6");
    Do("until OnTurnStart 30");
    EXPECT_EQ(profile->Score(), 1);
    EXPECT_EQ(profile->FruitsSmashed(), 1);
    EXPECT_GT(profile->Coins(), coins);
    EXPECT_EQ(show->AppleMissesCount(), 0);
    // After a hit the thrower gets a new place, so the same pull would not simply work again.
    EXPECT_GT(std::abs(show->teams.ActiveCharacter()->Position().x - place), 100);

    // Throws that hit the friend instead of the fruit are misses, and don't kill him.
    WeaponType missed = WeaponType::None;
    for (int miss = 1; miss <= LevelAppleShoot::MISSES_FOR_LOSE; ++miss) {
        Do("wait 1.5");
        // The fruit has to be back on the head, or the throw would not test a hit on the friend.
        ASSERT_TRUE(show->CurrentApple()->OnHead());
        // The weapon is read before the arrow replaces it, so that missed remembers the show's own
        // choice and not the arrow.
        const WeaponType weapon = show->ActiveWeapon()->WeaponType();
        if (miss > 1) EXPECT_EQ(weapon, missed) << "the weapon stays the same until it hits";
        missed = weapon;
        show->CreateWeapon(show->teams.ActiveCharacter(), WeaponType::Arrow);  // this one misses the fruit
        Do("drag 900 500 650 440 0.6");
        Do("until OnTurnStart 30");
        EXPECT_EQ(show->AppleMissesCount(), miss);
    }
    Do("until OnStageLevelEnd 10");
    // Running out of misses still counts as a win for the first team in this run, in which one
    // fruit was hit.
    EXPECT_TRUE(show->IsFirstTeamWin);
    EXPECT_EQ(profile->HighScoreFruitsSmashed(), 1);

    // The result screen pays for the record, and starts the next show.
    Do("until ScreenOpened 10");
    EXPECT_EQ(Host::State()["screens"], Json({"LiveOpsResult"}));
    Do("wait 1");
    // Counted after the result screen has opened, so the growth checked below comes with the press
    // of the button.
    const int before = profile->Coins();
    const auto isRecordCheered = [] {
        return bool(Ui::FindElement("LiveOpsResult/ScoreboardView/recordSign"));
    };
    EXPECT_TRUE(isRecordCheered());
    profile->IsRecordBroken = false;  // as if the record was only equalled
    SceneObject& scoreboard = Ui::FindElement("LiveOpsResult/ScoreboardView")->Object();
    // Switching the scoreboard off and on makes it read the profile again, this time without a
    // broken record.
    scoreboard.SetActive(false);
    scoreboard.SetActive(true);
    EXPECT_FALSE(isRecordCheered());
    Do("press LiveOpsResult/againButton");
    EXPECT_GT(profile->Coins(), before);
    Do("until OnStageLevelStart");
    EXPECT_EQ(profile->Score(), 0);
}

TEST_F(SideShows, ARecordIsPaidOnceEvenIfThePlayerQuits) {
    // The second round goes on with the profile of the first: the record stands at 1 by then, so 2
    // is a new one and is paid again.
    for (const int record : {1, 2}) {
        Start("startBirdsHuntButton");
        Do("until OnTurnStart");
        Show<LevelBirdsHunt>()->IncreaseScore(record);
        // Taken after the score has risen but before the game ends. Exactly 150 more coins
        // afterwards mean that the record was paid, and not twice.
        const int coins = StatisticsManager::Instance()->Coins();
        if (record == 2)  // the game is closed during the screen transition
            for (const char* command : {"key Escape", "wait 1", "press Pause/menuButton"}) Do(command);
        // The new game after this must find the record and the coins in the saved profile.
        End();
        Begin();
        EXPECT_EQ(StatisticsManager::Instance()->HighScoreBirdsKilled(), record);
        EXPECT_EQ(StatisticsManager::Instance()->Coins(), coins + 150);
        End();
    }
}

TEST_F(SideShows, EveryWeaponStrikesBirds) {
    constexpr int TRIES = 8;  // some weapons whirl past the birds
    Start("startBirdsHuntButton");
    Do("until OnTurnStart");
    Ref<LevelBirdsHunt> show = Show<LevelBirdsHunt>();
    for (CharacterNameType type : show->ObjectsSpawner->CharactersNameTypes()) {
        const WeaponType kind = show->ObjectsSpawner->GetCharacter(type)->AvailableWeapons().front();
        const int score = show->Score();
        for (int shot = 0; shot < TRIES && show->Score() == score; ++shot) {
            // Every try gives the clock more time than the 0.4 seconds it waits, so the show
            // doesn't end while many weapons are tested.
            show->Timer()->AddTime(2);
            Do("wait 0.4");
            // Goes through a copy, since the level's own list may change while weapons are being
            // created and shot.
            for (const Ref<FlyingObject>& one : std::vector(show->FlyObjects())) {
                // Skips objects that are gone or already hit, and those that aren't birds, such as
                // power-ups.
                if (!one || !one->IsFlying() || !one.As<Bird>()) continue;
                // The weapon is made directly from its blueprint, so it doesn't depend on the
                // fighter's turn or on his throw.
                Ref<WeaponGeneral> weapon =
                    Scene::Instantiate(Resources::Blueprint<WeaponGeneral>("weapons/" + ToText(kind)));
                show->inPlay.AddEmittedWeapon(weapon);
                weapon->Init(show);
                // Starting just 150 units to the left of the bird leaves little time for it to fly
                // out of the way.
                weapon->SetShootingInfo(one->Position() - Vector3(150, 0, 0), {.velocity = 1500}, true);
                weapon->Shoot();
            }
        }
        EXPECT_GT(show->Score(), score) << ToText(kind);
        Do("wait 0.4");  // until no weapon is in flight, as its hits would count for the next one
    }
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

    // Throws to both sides in turn, until a bird flies into a weapon.
    Ref<FlyingObject> bird;
    for (int shot = 0; shot < 16 && !bird; ++shot) {
        Do(shot % 2 ? "drag 900 500 700 300 0.3" : "drag 900 500 1100 300 0.3");
        Do("wait 1");
        // A bird that no longer flies but is still in the list has been hit.
        for (const Ref<FlyingObject>& one : show->FlyObjects())
            if (!one->IsFlying()) bird = one;
    }
    ASSERT_TRUE(bird);
    const int score = profile->Score();
    EXPECT_GT(score, 0);
    EXPECT_EQ(profile->BirdsKilled(), score);
    EXPECT_GE(gifts, score);

    // Hitting a dead bird scores no points. It turns into meat, which is worth coins.
    bird->DamageApplied(FlyingObjectDamageType::Fire, {0, 1});
    EXPECT_EQ(profile->Score(), score);
    Do("wait 2");
    // The reference becomes empty when the bird's object is destroyed.
    EXPECT_FALSE(bird);
    EXPECT_GT(profile->Coins(), coins);

    // The timer stops while the game is paused, and goes on after a countdown.
    Do("press Game/pauseButton");
    Do("wait 1");
    // The time is read while the game is paused. It must be the same 1.5 seconds after the press,
    // during the countdown, and lower 2.5 seconds later.
    const float left = show->Timer()->Time();
    Do("press Pause/resumeButton");
    Do("wait 1.5");
    EXPECT_EQ(show->Timer()->Time(), left);
    Do("wait 2.5");
    EXPECT_LT(show->Timer()->Time(), left);
    // One more point makes the score label pulse, which shows as a scale other than 1 shortly
    // afterwards.
    show->IncreaseScore(1);
    Do("wait 0.1");
    const auto scaleOf = [](const std::string& sign) {
        return Ui::FindElement("BirdsHunt/" + sign)->Object().LocalScale().x;
    };
    EXPECT_NE(scaleOf("scoreLabel"), 1);
    EXPECT_EQ(scaleOf("highScoreLabel"), 1) << "the record was already broken before the pause";

    Do("until OnDecided 60");
    // Once the show is decided, a late hit must not let the score and the saved record drift
    // apart.
    show->IncreaseScore(1);  // a late hit
    EXPECT_EQ(profile->Score(), profile->HighScoreBirdsKilled());

    Do("until OnStageLevelEnd 10");
    EXPECT_EQ(show->Timer()->Time(), 0);
    EXPECT_TRUE(show->IsFirstTeamWin);
    EXPECT_GE(profile->HighScoreBirdsKilled(), score);
}

TEST_F(SideShows, WeaponsCatchPowerUpsInTheAir) {
    Start("startBirdsHuntButton");
    Do("until OnTurnStart");
    Ref<LevelBirdsHunt> show = Show<LevelBirdsHunt>();
    // The search below may take 600 steps of 0.1 seconds, so the clock gets 60 seconds more.
    show->Timer()->AddTime(60);
    Ref<PowerUp> gift;
    for (int i = 0; i < 600 && !gift; ++i) {
        Do("wait 0.1");
        for (const Ref<FlyingObject>& one : show->FlyObjects())
            if (one.As<PowerUp>()) gift = one.As<PowerUp>();
    }
    ASSERT_TRUE(gift);
    Ref<WeaponGeneral> arrow = show->ActiveWeapon();
    Do("drag 900 500 900 200 0.2");  // straight up
    for (int i = 0; i < 60 && gift && arrow; ++i) {
        // Keeps the gift above the arrow at its own height, so that the rising arrow has to meet
        // it. The loop also ends if the arrow disappears first.
        gift->Object().SetPosition({arrow->Position().x, gift->Position().y, 0});
        Do("wait 0.02");
    }
    EXPECT_FALSE(gift);
}

TEST_F(SideShows, ATeamEatenByZombiesCanBeRevivedOnce) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 8");
    Ref<LevelZombies> show = Show<LevelZombies>();
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    ASSERT_FALSE(show->AllZombies().empty());
    Ref<Zombie> first = show->AllZombies().front();
    first->KillZombie();
    first->KillZombie();
    EXPECT_EQ(profile->Score(), 1) << "a zombie scores only once";

    Do("until PopupOpened 90");
    EXPECT_TRUE(show->teams.AliveFirstCharacters().empty());
    // The wave is noted before the revival, which must go on from there and not start the show
    // again.
    const int wave = show->WaveIndex();
    // Reports a death while the offer is already open. It must not lead to another offer after the
    // revival, which is checked below.
    Character::OnDead(show->teams.ActiveCharacter().Get());  // two fighters may die at once
    Do("wait 1");
    Do("press ZombieRevive/reviveButton");
    WatchVideo();
    EXPECT_EQ(show->teams.AliveFirstCharacters().size(), 1);
    EXPECT_TRUE(show->AliveTargets().empty()) << "reviving the team kills all zombies";
    EXPECT_EQ(show->WaveIndex(), wave);
    EXPECT_FALSE(show->CanRevive());
    Do("wait 3");
    EXPECT_EQ(Host::State()["popups"], Json::array()) << "no second offer once the team stands again";

    // The popup opens after the second defeat too, although the team can't be revived any more;
    // this time it is closed.
    Do("until PopupOpened 90");
    EXPECT_FALSE(show->Object().Find(FatalityTheatre::LEFTOVERS_NAME))
        << "after a zombie's bite, the finishing scene has no props";
    Do("wait 1");
    const int coins = profile->Coins();
    Do("press ZombieRevive/closePopupButton");
    Do("until liveops_lose");
    Do("until OnStageLevelEnd");
    EXPECT_EQ(profile->HighScoreZombies(), profile->Score());
    EXPECT_GT(profile->Coins(), coins);
    EXPECT_EQ(profile->WinsCountZombie(), 0);
    Do("until ScreenOpened 10");
    EXPECT_EQ(Host::State()["screens"], Json({"MenuKestrev"}));
}

TEST_F(SideShows, TheLastFighterEatenGetsAFinishingScene) {
    Start("startZombiesButton");
    // With rewarded videos locked, the team can't be revived by watching one.
    CustomAdvertisingManager::Instance()->LockAd(AdModule::RewardedVideo, "test");
    Do("until SceneStarted 90");
    EXPECT_TRUE(Show<LevelZombies>()->teams.AliveFirstCharacters().empty());
    Do("until PopupOpened");
    Do("wait 1.5");
    Do("press ZombieRevive/againButton");
    Do("until OnStageLevelStart");
    Do("until OnTurnStart");
    // The pause button proves that the repeated show is playable and that nothing from the
    // finishing scene or the popup covers it.
    Do("press Game/pauseButton");
    EXPECT_EQ(Host::State()["popups"], Json({"Pause"}));
}

TEST_F(SideShows, TheLastFighterBlownUpGetsAFinishingScene) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Ref<LevelZombies> show = Show<LevelZombies>();
    Ref<Zombie> bomber = WaitForBomber();
    CustomAdvertisingManager::Instance()->LockAd(AdModule::RewardedVideo, "test");
    // Raises the event as if the bomber had reached the fighter, without waiting for him to walk
    // there. He explodes, so he must be dead at once.
    Zombie::OnZombieApproachedPlayer(bomber.Get(), show->teams.ActiveCharacter().Get());
    EXPECT_FALSE(bomber->IsAlive());
    Do("until SceneEnded 15");
    // Unlike a bite, an explosion leaves props from the finishing scene.
    EXPECT_TRUE(show->Object().Find(FatalityTheatre::LEFTOVERS_NAME));
    Do("until PopupOpened");
}

TEST_F(SideShows, AClickDoesNotTurnAFighterWhoFacesLeft) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 5");
    const Ref<Character> one = Show<LevelZombies>()->teams.ActiveCharacter();
    Do("down 900 500");
    // The fighter is turned while the finger is already down. The move of 3 pixels that follows is
    // too short to be a pull, so it must not turn him back.
    one->SetIsFlipped(true);
    Do("move 903 500");
    EXPECT_TRUE(one->IsFlipped());
}

TEST_F(SideShows, AnEatenFighterNoLongerThrows) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 8");
    Ref<LevelZombies> show = Show<LevelZombies>();
    Do("drag 900 500 650 400 0.3");
    // The finger has been lifted, but the throw counts only when the weapon leaves the hand. The
    // zombie has to strike in this gap, or the test would prove nothing.
    ASSERT_EQ(show->FirstTeamShotsCount, 0) << "the weapon is still in his hand";
    Zombie::OnZombieApproachedPlayer(show->AllZombies().front().Get(), show->teams.ActiveCharacter().Get());
    // Long enough for the throw to have happened if the bite had not stopped it.
    Do("wait 0.6");
    EXPECT_EQ(show->FirstTeamShotsCount, 0);
}

TEST_F(SideShows, AnEatenFighterLowersHisArms) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 5");
    Ref<LevelZombies> show = Show<LevelZombies>();
    const Ref<Character> eaten = show->teams.ActiveCharacter();
    Do("down 960 560");
    Do("move 700 400");
    // The finger stays down, so the fighter is still winding up when he is eaten.
    Do("wait 3");
    ASSERT_NE(eaten->SkeletonAnimation()->PlayingName(CharacterAnimationCache::WIND_UP_TRACK), "");
    Zombie::OnZombieApproachedPlayer(show->AllZombies().front().Get(), eaten.Get());
    Do("wait 0.6");
    EXPECT_EQ(eaten->SkeletonAnimation()->PlayingName(CharacterAnimationCache::WIND_UP_TRACK), "");
}

TEST_F(SideShows, TheShowGoesOnWhileATeammateLives) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 3");
    Ref<LevelZombies> show = Show<LevelZombies>();
    const Ref<Character> eaten = show->teams.ActiveCharacter();
    // The teammate has to join before the bite, or the show would be lost with the only fighter.
    show->Recruit(1);
    Zombie::OnZombieApproachedPlayer(show->AllZombies().front().Get(), eaten.Get());
    // Clears the field so that no zombie reaches the teammate during the 7 seconds of waiting.
    show->KillAllZombies();
    Do("wait 7");
    EXPECT_TRUE(show->teams.IsDeadBody(eaten));
    EXPECT_EQ(Host::State()["popups"], Json::array()) << "a teammate is still alive";
}

TEST_F(SideShows, SurvivingTheLastWaveWins) {
    Start("startZombiesButton");
    Ref<LevelZombies> show = Show<LevelZombies>();
    // Kills whatever has appeared once a second, until the waves run out. The limit keeps a show
    // that never finishes from hanging the test.
    for (int seconds = 0; seconds < 400 && !show->IsLevelFinished; ++seconds) {
        Do("wait 1");
        show->KillAllZombies();
    }
    EXPECT_TRUE(show->IsFirstTeamWin);
    EXPECT_EQ(StatisticsManager::Instance()->WinsCountZombie(), 1);
    Do("until ScreenOpened 10");
    EXPECT_EQ(Host::State()["screens"], Json({"LiveOpsResult"}));
}

TEST_F(SideShows, ATapTriggersTheFlyingWeaponNotTheNextOne) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 1.5");
    Ref<LevelZombies> show = Show<LevelZombies>();
    show->CreateWeapon(show->teams.ActiveCharacter(), WeaponType::MagicArrow);
    // The reference is taken before the throw, as ActiveWeapon means a different weapon in the
    // next turn.
    Ref<WeaponGeneral> thrown = show->ActiveWeapon();
    Do("drag 900 500 900 200 0.3");  // straight up
    Do("until OnTurnStart");
    Do("wait 0.5");
    // The test needs both at once: a new weapon ready to be dragged, and the old one still in
    // flight and not yet triggered. Otherwise the tap would not have to choose.
    ASSERT_TRUE(show->ArrowDragger->IsDraggingEnabled());
    ASSERT_NE(show->ActiveWeapon(), thrown);
    ASSERT_TRUE(thrown->IsActive());
    EXPECT_FALSE(thrown->IsActivated());
    Do("tap 900 500");
    EXPECT_TRUE(thrown->IsActivated());
    EXPECT_FALSE(show->ActiveWeapon()->IsActivated());
}

TEST_F(SideShows, AnExplodingZombieKillsThoseNearIt) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Ref<LevelZombies> show = Show<LevelZombies>();
    Ref<Zombie> bomber = WaitForBomber();
    Do("wait 2.5");  // until two more zombies are close behind the bomber
    // The number includes the bomber himself.
    const std::size_t alive = show->AliveTargets().size();
    ASSERT_GT(alive, 1u);
    EXPECT_EQ(NearestVictim(*show, bomber->BoyPosition(), 1, nullptr), bomber)
        << "weapons that seek a target find it";
    CollisionInfo scratch;
    scratch.damage.part = 1;
    bomber->ApplyDamage(scratch);
    // The bomber accounts for one death, so at least one other zombie has to die with him: of 3
    // alive, at most 1 may remain.
    EXPECT_LT(show->AliveTargets().size(), alive - 1);
    EXPECT_FALSE(show->teams.AliveFirstCharacters().empty());
}

TEST_F(SideShows, AHatProtectsAZombiesHeadOnce) {
    Start("startZombiesButton");
    Ref<Zombie> builder;
    // Makes new builders until one still has his hat after the wait. The first pass begins with no
    // builder at all, which is why the empty reference is checked first.
    while (!builder || !builder->Object().Find("Hat")) {  // not every builder wears a hat
        builder = Scene::Instantiate(Resources::Blueprint<Zombie>("characters/ZombieBuilder"));
        builder->Appear(Show<LevelZombies>(), ZombieAppearState::None);
        Do("wait 0.1");  // by then, equipment that he doesn't wear is gone
    }
    const Ref<Skeleton> puppet = builder->SkeletonAnimation();
    // The first hit costs him only the hat, so the skull stays hidden; the second one bares it.
    for (const char* skull : {"", "head"}) {
        CollisionInfo hit;
        hit.otherCollider = builder->HeadCollider();
        hit.boneName = "head";
        hit.force = 1000;
        builder->ApplyDamage(hit);
        EXPECT_EQ(puppet->ShownInSlot(puppet->Slot("skeleton_head")), skull);
    }
}

TEST_F(SideShows, TheAirStrikeHitsZombiesNearTheTeam) {
    Start("startZombiesButton");
    Do("until OnTurnStart");
    Do("wait 8");
    Ref<LevelZombies> show = Show<LevelZombies>();
    // The test needs two zombies, which the wait of 8 seconds provides. Both belong to the same
    // list, so the loop tells them apart by comparing with far.
    const Ref<Zombie> near = show->AllZombies()[0], far = show->AllZombies()[1];
    for (int i = 0; i < 100 && near->IsAlive(); ++i) {
        // Zombies walk on between the steps, so they are put back every quarter of a second: far
        // at 1400, the others at 500. This lasts 25 seconds at most.
        for (const Ref<Zombie>& one : show->AllZombies())  // keeps them where they are
            one->Object().SetPosition({one == far ? 1400 : 500, one->Position().y, 0});
        Do("wait 0.25");
    }
    Do("wait 1");  // until the last rocket has landed
    EXPECT_FALSE(near->IsAlive());
    EXPECT_TRUE(far->IsAlive());
}

TEST_F(SideShows, AMysteryBoxOpensForAnAdAndGivesAnotherWeapon) {
    // Here the date of the last box is left alone, so that a box can appear.
    Start("startAppleShootButton", true);
    Ref<LevelAppleShoot> show = Show<LevelAppleShoot>();
    while (!show->Box()) {  // throws into the air until the box appears
        Do("until OnTurnStart 30");
        Do("wait 1.5");
        // Damages the fruit directly, so that throws into the air don't end the show by too many
        // misses. The throw is still needed for the turn to pass.
        show->CurrentApple()->ApplyDamage();
        Do("drag 900 500 900 200 0.3");
    }
    Do("wait 2");
    // Noted before the box is opened, to be compared with the weapon that it gives.
    const WeaponType usual = show->ActiveWeapon()->WeaponType();
    const int coins = StatisticsManager::Instance()->Coins();
    Do("until OnTurnStart 30");
    Do("wait 1.5");
    // Strikes the box directly instead of aiming at it; the offer is now due.
    show->Box()->OnStruck();
    // The offer waits while the player aims, and while the game is paused.
    Do("down 900 500");
    Do("move 700 400");
    Do("wait 1");
    EXPECT_TRUE(show->ArrowDragger->IsPlayerDragging());
    Do("key Escape");
    Do("wait 1");
    // Pause must be the only popup, so the offer is still waiting behind it.
    EXPECT_EQ(Host::State()["popups"], Json({"Pause"}));
    Do("up");
    Do("press Pause/resumeButton");
    // With the finger up and the game resumed, nothing holds the offer back any more.
    Do("until PopupOpened");
    Do("wait 1");
    Do("press MisteryBoxReward/openButton");
    WatchVideo();
    Do("wait 3");
    EXPECT_FALSE(show->Box());
    EXPECT_GT(StatisticsManager::Instance()->Coins(), coins);
    EXPECT_NE(show->CurrentWeaponType(), usual);
}

TEST_F(SideShows, AHeldButtonDoesntThrowForTheOtherPlayer) {
    Start("startCustomGameButton");
    Ref<Level> duel = LevelsManager::Instance()->CurrentLevel();
    Do("wait 1.5");
    Do("drag 900 500 650 400 0.3");
    // The button goes down after the first player's throw and stays down until the second player's
    // turn has begun.
    Do("down 900 500");
    Do("until OnTurnStart 30");
    Do("wait 2");
    Do("move 1200 400");
    // Releasing a press that began in the other turn must not count as a throw.
    Do("up");
    Do("wait 0.5");
    EXPECT_EQ(duel->SecondTeamShotsCount, 0);
    // A press that begins in his own turn works. The second player stands on the right, so he
    // pulls to the right.
    Do("drag 900 500 1200 400 0.3");
    Do("wait 0.5");
    EXPECT_EQ(duel->SecondTeamShotsCount, 1);
}

TEST_F(SideShows, TheWinnerOfTwoPlayersIsAskedForTheFinishingThrow) {
    for (int winner : {1, 2}) {
        Start("startCustomGameButton");
        Do("wait 1.5");
        CollisionInfo hit;
        hit.damage.part = 1000;
        // The expression 3 - winner gives the other team: 2 for 1, and 1 for 2.
        for (const Ref<Character>& loser : Show<Level>()->teams.AliveCharacters(3 - winner))
            loser->ApplyDamage(hit);
        Do("wait 5");
        // The line of news tells whose throw it is, so it must name the winner and not the player
        // whose turn would have come next.
        const Ref<SceneObject> sign =
            ScreenManager::Instance()->GameScreen()->CurrentSceneObject()->Find("newsLine");
        EXPECT_EQ(sign->Get<Label>()->Text(), "Player " + std::to_string(winner) + " throws");
        End();
    }
}

TEST_F(SideShows, ADuelForTwoStartsWithAFewTapsAndCanBeRepeated) {
    Begin(R"({"matches_count": 30, "tutorial_enabled": 0, "world_index": 1})");
    Do("wait 3");
    Do("key Escape");  // closes today's gift
    Do("wait 3");
    Do("press MenuKestrev/twoPlayersButton");
    Do("wait 1");
    // The second player's fighter is remembered, as the button of the second side must change him.
    const Ref<Character> offered = LevelsManager::Instance()->SecondSelectedCharacter;
    Do("press LiveOpsEntrance/popupTransform/sides[1]/nextButton");
    EXPECT_NE(LevelsManager::Instance()->SecondSelectedCharacter, offered);
    Do("press LiveOpsEntrance/popupTransform/fightButton");
    // Each round begins by waiting for a match: the first is started by the fight button, the
    // second by the again button at the end of the first round.
    for (const char* result : {"debug Win", "debug Lose"}) {
        Do("until OnStageLevelStart");
        const Ref<Level> match = LevelsManager::Instance()->CurrentLevel();
        ASSERT_EQ(match->GameType(), GameType::VSHuman);
        EXPECT_GT(match->teams.SecondCharactersHealthSum(), match->teams.FirstCharactersHealthSum())
            << "more health makes up for throwing second";
        Do("wait 3");
        Do(result);
        Do("until ScreenOpened");
        Do("wait 1");
        EXPECT_EQ(Host::State()["screens"].back(), "LiveOpsResult");
        // The comparison needs a std::string, as two plain character pointers would be compared by
        // address. Win stands for player 1, Lose for player 2.
        EXPECT_EQ(GameManager::Instance()->TwoPlayerWinner, result == std::string("debug Win") ? 1 : 2);
        Do("press LiveOpsResult/againButton");
    }
    // The last press of the again button must start a match too, this time after player 2 has won.
    Do("until OnStageLevelStart");
}

}  // namespace
