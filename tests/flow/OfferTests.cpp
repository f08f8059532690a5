// The end of a match: the finishing throw, the offers of another chance, and what follows each answer.

#include "engine/host/Host.h"
#include "engine/render/Renderer.h"
#include "game/MatchTest.h"
#include "game/WeaponType.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/MicroachievementsManager.h"

namespace {

// The tests share one path: a started match, a team beaten by Beat, then the popup or finishing
// throw that follows, awaited with Until. Offers paid for with an advert go on through WatchVideo.
class Offers : public MatchTest {
protected:
    // Tutorials are turned off once the match has started, so that their pages neither pause it
    // nor stand where the tests look for an offer. One test calls this again itself to get a fresh
    // match.
    void SetUp() override {
        MatchTest::SetUp();
        StartMatch();
        TutorialManager::Instance()->TurnOffTutorials();
    }
    // Knocks out all fighters of this team during the other team's turn, then ends the turn.
    static void Beat(int team) {
        Ref<Level> match = GetLevel();
        // Turns of the given team are ended at once until the other team is active and holds a
        // weapon. With Beat(1), team 1's turns are skipped and the wait ends in team 2's turn, so
        // the inactive characters below are those of team 1.
        ASSERT_TRUE(Until([&] {
            if (match->teams.ActiveTeamNumber() == team) match->TurnFinished(0);
            return match->teams.ActiveTeamNumber() != team && match->ActiveWeapon();
        }));
        for (const Ref<Character>& one : Level::CharacterList(match->teams.InactiveCharacters())) {
            one->ForceHealth(0);
            one->ApplyCharacterRagdoll(false);
        }
        // The fighters are down by now, and ending the turn moves the match on to its offer or
        // finishing throw. Callers must still wait for that.
        match->TurnFinished(0);
    }
    static void WatchVideo() {
        constexpr double LONGER_THAN_ANY = 60;
        Frame();
        // One step of 60 takes the overlay past the end of the video without the test waiting for
        // it. The single frame after the button is all that the game gets to act on the reward
        // before the caller checks it.
        Overlay::Step(LONGER_THAN_ANY);
        EXPECT_TRUE(Overlay::Press(0)) << "the video ends with a button";
        Frame();
    }
};

TEST_F(Offers, DecliningTheResurrectionLeadsToTheFinishingThrow) {
    Beat(1);
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::Resurrection; }));
    EXPECT_TRUE(IsPaused());
    // The key is sent as soon as the popup is open, while it is still appearing. The second that
    // follows would be enough to see it close.
    Host::Do("key Escape");
    Pass(1);
    EXPECT_EQ(OpenPopup(), PopupType::Resurrection)
        << "the back key doesn't decline an offer that is still appearing";
    EXPECT_EQ(GetLevel()->teams.GetFinishHimCharacter(), nullptr)
        << "he can't be finished off in his own turn";

    Press("Resurrection/noButton");
    EXPECT_FALSE(IsPaused());
    // Nobody throws for the winners here: team 2 is played by the computer, which makes the
    // finishing throw itself. The longer limit of 60 leaves time for the throw and its scene.
    EXPECT_TRUE(Until([] { return GetLevel()->teams.IsFatalityExecutingReady(); }));
    EXPECT_TRUE(Until([] { return GetLevel()->IsLevelFinished; }, 60));
    EXPECT_FALSE(GetLevel()->IsFirstTeamWin);
}

TEST_F(Offers, WatchingAnAdRevivesTheTeamOncePerStage) {
    // Both sizes are taken before the defeat, to compare with the match that replaces this one.
    // The revived team must be whole, and the opponents as many as they were.
    const std::size_t whole = GetLevel()->teams.AliveFirstCharacters().size();
    const std::size_t others = GetLevel()->teams.AliveSecondCharacters().size();
    Beat(1);
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::Resurrection; }));
    Pass(1);
    Press("Resurrection/watchAdButton");
    // Kept before the video, because the revival goes on in a new Level. Without the comparison,
    // the wait below could end on the old one.
    const Ref<Level> lost = GetLevel();
    WatchVideo();
    EXPECT_EQ(StatisticsManager::Instance()->ArchersLeftAlive(), int(whole))
        << "stored at once, in case the player quits now";
    ASSERT_TRUE(Until([&] { return GetLevel() && GetLevel() != lost && GameScreen(); }));
    Pass(1);
    EXPECT_FALSE(IsPaused());
    EXPECT_EQ(GetLevel()->teams.AliveFirstCharacters().size(), whole);
    EXPECT_EQ(GetLevel()->teams.AliveSecondCharacters().size(), others);

    // The second defeat in the same stage brings no popup and goes straight to the finishing
    // throw. Setting a stage then clears the flag, which makes the offer available again.
    Beat(1);
    EXPECT_TRUE(Until([] { return GetLevel()->teams.IsFatalityExecutingReady(); }));
    EXPECT_EQ(OpenPopup(), PopupType::None);
    StagesManager::Instance()->SetStage(0, 2);
    EXPECT_FALSE(StagesManager::Instance()->IsResurrectionUsed) << "every stage has one resurrection";
}

TEST_F(Offers, TheResurrectionShowsTheWholeTeam) {
    // A Ref becomes null when its object is destroyed, so !before in the wait below tells that the
    // old match is gone and that GetLevel() means the new one.
    const Ref<Level> before = GetLevel();
    StagesManager::Instance()->SetWorld(2);
    StagesManager::Instance()->SetStage(2, 1);  // two fighters against one
    GameManager::Instance()->RestartGame(false);
    ASSERT_TRUE(Until([&] { return !before && GetLevel() && GetLevel()->ActiveWeapon(); }));
    // The teams must differ in size, or the popup could show the wrong one and still pass.
    ASSERT_NE(GetLevel()->teams.AliveFirstCharacters().size(),
              GetLevel()->teams.AliveSecondCharacters().size());
    Beat(1);
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::Resurrection; }));
    // The popup has three places for fighters, and the active ones are counted. For a team of two,
    // the third must be hidden. The expected number comes from all characters of the team, as none
    // of them is alive now.
    std::size_t shown = 0;
    for (int i = 0; i < 3; ++i)
        shown +=
            PopupManager::Instance()->ActivePopup()->Object().Find(Format("fighters[{}]", i))->IsActive();
    EXPECT_EQ(shown, GetLevel()->teams.Team(1).characters.size());
}

TEST_F(Offers, AnAdForOtherAbilitiesCountsUntilTheyAreChosen) {
    const auto isChoosing = [] {
        return ScreenManager::Instance()->IsOnTop(GUIScreenType::AbilityRerollKestrev);
    };
    // The event is raised by hand, here and after the restart, so that the button can be pressed
    // without waiting for the camera.
    Level::OnCameraReachedPlayerOnTurnStart();
    Press("rerollAbilitiesButton");
    WatchVideo();
    ASSERT_TRUE(Until(isChoosing, 1));
    // He leaves without choosing, so the advert stays paid for. It must outlast even the restart
    // below, and only RerollAbilities uses it up.
    Host::Do("key Escape");
    Pass(1);

    const Ref<Level> before = GetLevel();
    GameManager::Instance()->RestartGame(false);
    ASSERT_TRUE(Until([&] { return !before && GetLevel() && GetLevel()->ActiveWeapon() && GameScreen(); }));
    Level::OnCameraReachedPlayerOnTurnStart();
    Press("rerollAbilitiesButton");
    ASSERT_TRUE(Until(isChoosing, 1)) << "without another ad";
    Host::Do("key Escape");
    Pass(1);

    AbilitiesManager::Instance()->RerollAbilities({AbilityType::Hercules});
    Press("rerollAbilitiesButton");
    // This wait is meant to run out: within the same time in which the screen opened before, it
    // must now stay closed.
    EXPECT_FALSE(Until(isChoosing, 1)) << "the next time needs another ad";
}

TEST_F(Offers, ARestartedDuelRenewsTheSameAbilities) {
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    const std::vector chosen{AbilityType::Ricochet, AbilityType::Dodge};
    abilities->UpdateAbilities(chosen);
    // Dodge is used before the restart, so the checks below show a renewal: the same abilities in
    // the same order, with Dodge free to activate again.
    abilities->ActivatePlayerAbility(AbilityType::Dodge);
    const Ref<Level> before = GetLevel();
    GameManager::Instance()->RestartGame(false);
    ASSERT_TRUE(Until([] { return GetLevel() && GetLevel()->ActiveWeapon(); }));
    EXPECT_EQ(before, nullptr);
    EXPECT_EQ(abilities->AvailablePlayerAbilities(), chosen);
    EXPECT_EQ(abilities->AbilityActivatePrice(AbilityType::Dodge), 0);
}

TEST_F(Offers, TheFinishingThrowIsShortAndForgiving) {
    // The throw is aimed 220 above the victim's body at an angle of 35, so it would go well over
    // him if only his body counted. It must start a fatality all the same.
    constexpr float ABOVE = 220, STEEP = 35;
    Beat(2);
    ASSERT_TRUE(
        Until([] { return GetLevel()->teams.IsFatalityExecutingReady() && GetLevel()->ActiveWeapon(); }));
    Pass(0.6);  // until the victim is on his feet
    Ref<Level> match = GetLevel();
    Ref<Character> winner = match->teams.ActiveCharacter(), held = match->teams.GetFinishHimCharacter();
    // Short means a distance from 750 to 1250 between the two. Both must also be in view, at least
    // 50 from either side of the screen.
    EXPECT_NEAR(held->Position().x - winner->Position().x, 1000, 250);
    for (const Ref<Character>& one : {winner, held}) {
        const float x = Camera::Main()->WorldToScreen(one->Position()).x;
        EXPECT_TRUE(50 < x && x < Host::ScreenSize().x - 50) << one->Name() << ": out of view, at x=" << x;
    }
    const ShootingInfo aim = ShootingInfoUtility::GetShootingInfoByAngle(
        winner->WeaponReleasePosition(match->ActiveWeapon()->LaunchType()),
        held->BodyTransform()->Position() + Vector3(0, ABOVE, 0), STEEP);
    // The angle and velocity are set first, as ReleaseWeapon throws with what the character holds
    // at that moment.
    winner->SetCurrentAngleAndVelocity(aim, 1, false);
    match->ReleaseWeapon();
    EXPECT_TRUE(Until([&] { return held->FatalityManager()->ActiveFatality() != nullptr; }, 3));
}

TEST_F(Offers, ThePromptForTheFinishingThrowIsRepeated) {
    static int prompts;  // static, as the observer outlives this test
    prompts = 0;
    Host::AddObserver([](const std::string& event, const Json& line) {
        if (event == "SoundStarted" && line.at("key") == "finish_him_appear") ++prompts;
    });
    Beat(2);
    ASSERT_TRUE(
        Until([] { return GetLevel()->teams.IsFatalityExecutingReady() && GetLevel()->ActiveWeapon(); }));
    // One prompt is heard by 3 and the second by 10, counted from when the throw is ready, so the
    // repeat lies somewhere between.
    Pass(3);
    EXPECT_EQ(prompts, 1);
    Pass(7);
    EXPECT_EQ(prompts, 2);
}

// Until players have made their first finishing throw, a dragging hand shows that the match waits for it.
TEST_F(Offers, TheFirstFinishingThrowIsShownByAHand) {
    auto isHandShown = [] { return Find("finishingThrowHint")->IsActive(); };
    // Time passes after each phase, so that the game handles every touch before the next one is
    // sent or the hand is checked.
    auto touch = [](TouchPhase phase, Vector2 place) {
        Input::SendTouch(0, phase, place);
        Pass(0.1);
    };
    Pass(1);
    EXPECT_FALSE(isHandShown()) << "this is a normal throw";
    Beat(2);
    ASSERT_TRUE(Until(isHandShown));
    EXPECT_FALSE(Find("finishHimContainer")->IsActive()) << "the hand appears only when the prompt has gone";

    touch(TouchPhase::Began, {900, 600});
    touch(TouchPhase::Moved, {600, 500});
    EXPECT_FALSE(isHandShown()) << "the player aims";
    // Back at the point where the touch began, the pull has no length, and letting go there throws
    // nothing. The hand returns, and the throw isn't recorded as made.
    touch(TouchPhase::Moved, {900, 600});
    touch(TouchPhase::Ended, {900, 600});
    EXPECT_TRUE(isHandShown()) << "let go without throwing";
    EXPECT_FALSE(StatisticsManager::Instance()->HasMadeFinishingThrow());

    touch(TouchPhase::Began, {900, 600});
    touch(TouchPhase::Moved, {600, 900});  // throws downwards, so it misses
    touch(TouchPhase::Ended, {600, 900});
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::SecondChance; }));
    Pass(1);
    Press("SecondChance/watchAdButton");
    WatchVideo();
    // The wait for dragging makes sure that the repeated throw is really his to make. Before that,
    // a missing hand would prove nothing.
    ASSERT_TRUE(Until([] { return GetLevel()->ArrowDragger->IsDraggingEnabled(); }));
    EXPECT_FALSE(Until(isHandShown, 4)) << "the hand isn't shown again after the first finishing throw";
}

TEST_F(Offers, TheComputersFinishingThrowIsShownByNoHand) {
    // With the resurrection already used, the defeat leads to the computer's finishing throw
    // without a popup in between.
    StagesManager::Instance()->IsResurrectionUsed = true;
    Beat(1);
    bool wasHandShown = false;
    ASSERT_TRUE(Until(
        [&] {
            // Looked up at each check until the match ends, and kept once true, so a hand that
            // shows only for a while is caught too.
            wasHandShown |= Find("finishingThrowHint")->IsActive();
            return GetLevel()->IsLevelFinished;
        },
        60));
    EXPECT_FALSE(wasHandShown);
    EXPECT_FALSE(StatisticsManager::Instance()->HasMadeFinishingThrow());
}

TEST_F(Offers, ForThePlayerOnTheRightTheHandDragsToTheRight) {
    const Ref<Level> before = GetLevel();
    GameManager::Instance()->StopGame();
    GameManager::Instance()->StartMode(GameType::VSHuman);
    ASSERT_TRUE(Until([&] { return !before && GetLevel() && GetLevel()->ActiveWeapon(); }));
    // In a match between two people, beating team 1 gives the finishing throw to the player on the
    // right.
    Beat(1);
    ASSERT_TRUE(Until([] { return Find("finishingThrowHint")->IsActive(); }));
    const Ref<DrawOffset> hand = Find("finishingThrowHint")->GetBelow<DrawOffset>();
    const float fighter =
        Camera::Main()->WorldToScreen(GetLevel()->teams.ActiveCharacter()->BodyTransform()->Position()).x;
    EXPECT_GT(hand->Get<Element>()->ToScreen({0, 0}).x, fighter);
    // The hand's own place is to the right of the fighter, and the shift is counted from there. A
    // shift below -100 brings it left towards him, so the drag runs from the fighter outwards to
    // the right.
    EXPECT_TRUE(Until([&] { return hand->Shift().x < -100; }, 3)) << "the drag begins at the fighter";
}

// A team's last fighter can die between two turns if he slides out of bounds or burns to death.
TEST_F(Offers, ADeathBetweenTurnsLeadsStraightToTheFinishingThrow) {
    // Team 2 dies both times, first during the winners' turn and then during its own. In both
    // cases the first team must get the finishing throw.
    for (int acting : {1, 2}) {
        SCOPED_TRACE(acting);
        Ref<Level> match = GetLevel();
        ASSERT_TRUE(Until([&] {
            if (match->teams.ActiveTeamNumber() != acting) match->TurnFinished(0);
            return match->teams.ActiveTeamNumber() == acting && match->ActiveWeapon();
        }));
        Pass(0.2);
        for (const Ref<Character>& one : match->teams.AliveSecondCharacters()) {
            // Dodging is switched on so that the check below can show it being taken away; a held
            // victim mustn't avoid the throw. Ice and ragdoll are likewise states that he has to
            // come out of.
            one->CanDodge = true;
            one->ApplyCharacterRagdoll(false);
            one->ice.Freeze({});
            one->ForceHealth(0);
        }
        // The winners are frozen as well, yet one of them must become active with a weapon in
        // hand.
        for (const Ref<Character>& winner : match->teams.AliveFirstCharacters()) winner->ice.Freeze({});
        // The sum must stay the same until the finishing throw is ready, which proves that no
        // ordinary throw came in between.
        const int shots = match->FirstTeamShotsCount + match->SecondTeamShotsCount;
        EXPECT_TRUE(
            Until([&] { return match->teams.IsFatalityExecutingReady() && match->ActiveWeapon(); }, 6));
        EXPECT_EQ(match->FirstTeamShotsCount + match->SecondTeamShotsCount, shots);
        EXPECT_TRUE(match->teams.IsActiveFirstTeam());
        const Ref<Character> held = match->teams.GetFinishHimCharacter();
        EXPECT_FALSE(held->CanDodge);
        EXPECT_FALSE(held->IsInRagdoll()) << "he gets up to be finished off";
        // Each round needs a match with living teams. SetUp follows the last round too, so the
        // fixture's own TearDown finds a match to take down.
        TearDown();
        SetUp();
    }
}

TEST_F(Offers, AMissedFinishingThrowCanBeRepeatedOnce) {
    Beat(2);
    auto miss = [] {
        ASSERT_TRUE(
            Until([] { return GetLevel()->teams.IsFatalityExecutingReady() && GetLevel()->ActiveWeapon(); }));
        // Ending the turn without throwing stands for a miss. The first miss brings the second
        // chance; the next one ends the match without a popup, still as a win for the first team.
        GetLevel()->TurnFinished(0);
    };
    miss();
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::SecondChance; }));
    Pass(1);
    Press("SecondChance/watchAdButton");
    WatchVideo();
    miss();
    EXPECT_TRUE(Until([] { return GetLevel()->IsLevelFinished; }));
    EXPECT_TRUE(GetLevel()->IsFirstTeamWin);
    EXPECT_EQ(OpenPopup(), PopupType::None);
}

// After a missed finishing throw, the victim collapses in his own team's turn.
TEST_F(Offers, AMissedFinishingThrowDoesntSpoilAFlawlessWin) {
    Beat(2);
    ASSERT_TRUE(
        Until([] { return GetLevel()->teams.IsFatalityExecutingReady() && GetLevel()->ActiveWeapon(); }));
    GetLevel()->TurnFinished(0);
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::SecondChance; }));
    Pass(1);
    // Checked while the offer is still open, before any answer: the win doesn't depend on what he
    // chooses.
    EXPECT_TRUE(GetLevel()->IsDecided()) << "the match is won, even if the player quits now";
    Press("SecondChance/closePopupButton");
    ASSERT_TRUE(Until([] { return GetLevel()->IsLevelFinished; }));
    const MicroachievementsManager::Queue& won = MicroachievementsManager::Instance()->QueueAhievements();
    // Other achievements may be queued as well, so Domination is looked for anywhere among them.
    EXPECT_TRUE(std::any_of(won.begin(), won.end(), [](const MicroachievementInfo& one) {
        return one.type == MicroachievementType::Domination;
    }));
}

TEST_F(Offers, OnlyThePlayersOwnFinishingScenesCount) {
    StagesManager::Instance()->SetCurrentCharacterAccessType(CharacterAccessType::Paid);
    const Ref<Level> before = GetLevel();
    GameManager::Instance()->RestartGame(false);
    ASSERT_TRUE(Until([&] { return !before && GetLevel() && GetLevel()->ActiveWeapon(); }));
    int honours = 0;
    const Connection hearing =
        FatalityManager::OnFatalityShown.Connect(GetLevel(), [&](bool isBrutal) { honours += isBrutal; });
    // The order matters, as honours is never reset. After the computer's scene it must still be 0,
    // and after the player's it must be 1; the other way round, the 1 would remain and fail the
    // second check.
    for (int acting : {2, 1}) {
        Ref<Level> match = GetLevel();
        ASSERT_TRUE(Until([&] {
            if (match->teams.ActiveTeamNumber() != acting) match->TurnFinished(0);
            return match->teams.ActiveTeamNumber() == acting && match->ActiveWeapon();
        }));
        const Ref<Character> victim = match->teams.InactiveCharacters().front();
        // A hit on the head by an arrow is put together by hand and given to StartFatality, so the
        // scene needs no throw that really hits.
        CollisionInfo hit;
        hit.otherCollider = victim->HeadCollider();
        hit.position = victim->HeadCollider()->Position();
        hit.fatality = WeaponType::Arrow;
        hit.fatalityActvationType = FatalityActivationType::AnyType;
        victim->FatalityManager()->StartFatality(hit);
        ASSERT_TRUE(victim->FatalityManager()->ActiveFatality());
        // The count is compared only when the scene is over, with up to 40 allowed for it to play.
        ASSERT_TRUE(Until([&] { return !victim->FatalityManager()->ActiveFatality(); }, 40));
        EXPECT_EQ(honours, acting == 1);
    }
}

}  // namespace
