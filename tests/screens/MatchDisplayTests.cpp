// The match's HUD and popups, tested in a real match.

#include "game/MatchTest.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "game/match/ArrowDragger.h"
#include "game/match/Level.h"
#include "game/world/AmountFx.h"
#include "game/world/CameraController.h"
#include "screens/ResurrectionScreen.h"
#include "screens/match/GameScreenKestrav.h"

namespace {

// Runs a real match, changes something through the game's own objects or button presses, lets time
// pass and then reads what the HUD and the popups show. StartMatch comes first in the tests,
// because the level and the game screen are used right after it. Pass moves the match on by some
// seconds, so its values are tied to the length of the animations. AmountsShown and Strike serve
// the tests of damage numbers, where the time between two hits decides whether they share one
// number.
class MatchDisplay : public MatchTest {
protected:
    // Texts of the damage numbers that are visible now.
    std::vector<std::string> AmountsShown() {
        std::vector<std::string> texts;
        // Finished numbers stay below this transform with their root switched off, so inactive
        // ones have to be left out.
        for (const Ref<AmountFx>& amount : GetLevel()->FXsTransform()->GetAllBelow<AmountFx>())
            if (amount->Object().Find("root")->IsActive())
                texts.push_back(amount->Object().Find("textView")->Get<Label>()->Text());
        return texts;
    }
    void Strike(const Ref<Character>& victim, float damage) {
        CollisionInfo hit;
        hit.boneName = "body";
        hit.damage.part = damage;
        victim->ApplyDamage(hit);
    }
};

// ------------------------------------------------------------------------------------------ pause and popups

TEST_F(MatchDisplay, EveryWayToClosePauseResumesTheMatch) {
    StartMatch();
    // All ways run in the same match, so one that leaves it paused or a popup open also spoils the
    // next round.
    for (const char* way : {"Pause/resumeButton", "Pause/closePopupButton", "back key"}) {
        SCOPED_TRACE(way);
        Press("Game/pauseButton");
        Pass(1);
        EXPECT_TRUE(IsPaused());
        EXPECT_EQ(OpenPopup(), PopupType::Pause);
        EXPECT_FALSE(GameScreen()->CurrentSceneObject()->IsActive());

        if (way == std::string_view("back key"))
            GameManager::Instance()->AndroidBackButtonPressed();
        else
            Press(way);
        Pass(0.5);
        EXPECT_FALSE(IsPaused());
        EXPECT_EQ(OpenPopup(), PopupType::None);
        EXPECT_TRUE(GameScreen()->CurrentSceneObject()->IsActive());
    }
}

TEST_F(MatchDisplay, AsksBeforeATournamentIsLeft) {
    StartMatch();
    GameManager::Instance()->CurrentGameType = GameType::Tournament;
    auto ask = [] {
        Press("Game/pauseButton");
        Pass(1);
        Press("Pause/menuButton");
        Pass(1);
        EXPECT_EQ(OpenPopup(), PopupType::LeavingTournament);
    };
    ask();
    // This button means staying: the question and the pause popup behind it both close, and the
    // match runs on. The level must still be there, because the second round leaves it.
    Press("LeavingTournament/okButton");
    Pass(1);
    EXPECT_EQ(OpenPopup(), PopupType::None);
    EXPECT_FALSE(IsPaused());
    ASSERT_TRUE(LevelsManager::Instance()->CurrentLevel());

    ask();
    Press("LeavingTournament/leaveButton");
    Pass(2);
    EXPECT_FALSE(LevelsManager::Instance()->CurrentLevel());
    EXPECT_EQ(ScreenManager::Instance()->ActiveScreen(), GUIScreenType::MenuKestrev);
}

TEST_F(MatchDisplay, ABigFinishIsAnnounced) {
    StartMatch();
    const Ref<ParticleEffect> sign = Ui::FindElement("Game/brutalitySign")->Get<ParticleEffect>();
    FatalityBase::OnBrutalityShowed(1, true, true);
    // The sign comes with a delay: not yet after 0.8 s, but alive after 1.2 s. By 5.2 s it must
    // have ended by itself.
    Pass(0.8);
    EXPECT_FALSE(sign->IsAlive());
    Pass(0.4);
    EXPECT_TRUE(sign->IsAlive());
    Pass(4);
    EXPECT_FALSE(sign->IsAlive());
}

TEST_F(MatchDisplay, ThePausePopupChangesTheSettings) {
    StartMatch();
    Press("Game/pauseButton");
    Pass(1);
    Press("Pause/musicButton");
    Press("Pause/vibrationButton");
    EXPECT_FALSE(AudioManager::Instance()->IsMusicEnabled());
    // The sound button wasn't pressed, so this shows that music and sounds are switched
    // independently.
    EXPECT_TRUE(AudioManager::Instance()->IsSoundsEnabled());
    EXPECT_FALSE(VibrationManager::Instance()->IsVibrationEnabled());
    EXPECT_EQ(Ui::FindElement("Pause/musicImage")->Get<Image>()->Piece(), "switch_musicOff");
    EXPECT_EQ(Ui::FindElement("Pause/soundImage")->Get<Image>()->Piece(), "switch_soundOn");
    EXPECT_EQ(Ui::FindElement("Pause/vibrationImage")->Get<Image>()->Piece(), "switch_vibrationOff");
}

TEST_F(MatchDisplay, TheFirstShotIsTaughtWhileTheMatchWaits) {
    StartMatch(0);
    // Started with 0, the match opens the tutorial popup by itself after a while, so the test
    // waits for it instead of opening it.
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::Tutorial; }));
    Pass(1);
    EXPECT_TRUE(IsPaused());
    // The back key must not skip the lesson; only the popup's own button lets the match continue.
    GameManager::Instance()->AndroidBackButtonPressed();
    EXPECT_EQ(OpenPopup(), PopupType::Tutorial);
    Press("Tutorial/okButton");
    EXPECT_FALSE(IsPaused());
    EXPECT_EQ(OpenPopup(), PopupType::None);
}

TEST_F(MatchDisplay, DecliningTheResurrectionIsReportedOnce) {
    StartMatch();
    int declined = 0, played = 0;
    auto offer = PopupManager::Instance()->ShowPopup(PopupType::Resurrection).As<ResurrectionScreen>();
    offer->OnNoAdSelected.Connect(offer, [&] { ++declined; });
    offer->OnAdPlayed.Connect(offer, [&] { ++played; });
    Pass(1);
    Press("Resurrection/watchAdButton");  // no ad is available
    EXPECT_EQ(OpenPopup(), PopupType::Resurrection);
    // The first back key closes the offer and counts as declining. The second finds no popup and
    // pauses the match, and must not raise the count again.
    GameManager::Instance()->AndroidBackButtonPressed();
    EXPECT_EQ(OpenPopup(), PopupType::None);
    GameManager::Instance()->AndroidBackButtonPressed();
    EXPECT_EQ(OpenPopup(), PopupType::Pause) << "without a popup, the back key pauses the match";
    EXPECT_EQ(declined, 1);
    EXPECT_EQ(played, 0);
}

// -------------------------------------------------------------------------------------------------- the HUD

TEST_F(MatchDisplay, ABarShrinksAtOnceAndGrowsInTwoSteps) {
    StartMatch();
    Ref<SceneObject> object = Find("playerHealthBar");
    Ref<GameScreenHealthBar> bar = object->Get<GameScreenHealthBar>();
    auto width = [&](const char* name) { return std::round(object->Find(name)->Get<Element>()->Size().x); };

    bar->SetValue(0.5f, 1, false);
    Pass(0.45);
    // At a length factor of 1 the whole bar is 450 wide, so a value of 0.5 gives 225.
    EXPECT_EQ(width("mainRect"), 225);
    EXPECT_EQ(width("greenRect"), 225);

    bar->SetValue(0.5f, 1.8f, false);  // 80 % more health: 40 % longer
    Pass(0.42);
    // The whole bar is now 450 * 1.4 = 630 wide, and half of it is 315. greenRect gets there
    // first, while mainRect is still below 300 and follows in the second step.
    EXPECT_EQ(width("greenRect"), 315);
    EXPECT_EQ(width("backRect"), 630);
    EXPECT_LT(width("mainRect"), 300);
    Pass(0.45);
    EXPECT_EQ(width("mainRect"), 315);

    // By the rule above, a factor of 3 would double the bar to 900.
    bar->SetValue(0.5f, 3, false);  // limited, so that the portrait at its end stays on the screen
    Pass(0.9);
    EXPECT_GE(object->Find("rectTransformToMove")->Get<Element>()->WorldCorners()[0].x, -960);

    // Shrinking needs no second step: mainRect is down to 0 within 0.45 s, half the time that
    // growing took.
    bar->SetValue(0, 1, false);
    Pass(0.45);
    EXPECT_EQ(width("mainRect"), 0);
}

TEST_F(MatchDisplay, TheAimLabelShowsAnglesAsTheTeamSeesThem) {
    StartMatch();
    IDraggerGizmos* tag = GameScreen()->DraggerGizmos();
    auto shown = [&](float ratio, int angle) {
        tag->SetParameters(ratio, angle);
        return TextOf("powerValueLabel") + " " + TextOf("angleValueLabel");
    };
    // The ratio is limited to the range from 0 to 1, so 1.5 reads as 100% and -0.2 as 0%. Angles
    // above 180 become negative: 200 - 360 = -160.
    EXPECT_EQ(shown(1.5f, 45), "100% 45°");
    EXPECT_EQ(shown(-0.2f, 200), "0% -160°");
    // The other team looks the opposite way, so its angles are mirrored: 180 - 30 = 150.
    GetLevel()->SwitchActiveArcher();
    EXPECT_EQ(shown(0.5f, 30), "50% 150°");
}

TEST_F(MatchDisplay, TheAimLabelShowsATickForTheTutorialsAim) {
    StartMatch(0);
    ASSERT_TRUE(Until([] { return OpenPopup() == PopupType::Tutorial; }));
    // The match is paused while the popup is open, so it has to be closed before aiming.
    Press("Tutorial/okButton");
    Pass(0.5);
    const Vector2 start(960, 560);
    Input::SendTouch(1, TouchPhase::Began, start);
    Frame();
    Ref<ArrowDragger> dragger = GetLevel()->ArrowDragger;
    bool hasTick = false;
    // Lowers the aim from 25° in steps of half a degree until the tick appears. The finger is
    // pulled back against the direction of the shot, hence the minus. At each step the tick must
    // agree with the dragger, so a tick that comes too early fails as well.
    for (float angle = 25; angle > 0 && !hasTick; angle -= 0.5f) {
        Input::SendTouch(1, TouchPhase::Moved, start - Direction(angle) * 360.f);
        Frame();
        Frame();
        hasTick = Find("tickImage")->IsLive();
        EXPECT_EQ(hasTick, dragger->AlignedTutorialShot());
    }
    EXPECT_TRUE(hasTick);
    float end = 0;
    // Finds the dot of the aiming path that lies farthest to the right; it must come within 100 of
    // the target or go beyond it.
    for (const Ref<Picture>& dot : dragger->Object().GetAllBelow<Picture>())
        end = std::max(end, dot->Position().x);
    EXPECT_GT(end, GetLevel()->AimTarget().x - 100) << "new players see the path down to the ground";
    // 60° is far outside the range searched above, so the tick must go. The finger is never
    // lifted, so no arrow is shot.
    Input::SendTouch(1, TouchPhase::Moved, start - Direction(60) * 360.f);
    Frame();
    EXPECT_FALSE(Find("tickImage")->IsLive());
}

TEST_F(MatchDisplay, TheDistanceIsReadableAtBothEdges) {
    StartMatch();
    IDistanceMark* mark = GameScreen()->DistanceMark();
    mark->SetDistance(0);
    EXPECT_EQ(TextOf("distanceLabel"), "0 m");
    mark->SetIsFlipped(true);
    mark->SetDistance(12);
    EXPECT_EQ(TextOf("distanceLabel"), "12 m");
    // Flipping mirrors the whole mark with a scale of -1, which would mirror its text too. The
    // label has to make up for that, so its own scale must stay positive.
    EXPECT_EQ(mark->CurrentSceneObject()->LocalScale().x, -1);
    EXPECT_GT(Find("distanceLabel")->Scale().x, 0);
}

TEST_F(MatchDisplay, ButtonsArentPartOfTheGameField) {
    StartMatch();
    auto isField = [](Vector2 place) {
        TouchInfo touch;
        touch.position = place;
        return GameScreen()->IsTouchOnGameField(touch);
    };
    EXPECT_TRUE(isField({400, 400}));
    // ToScreen turns the button's own origin into a screen position, since touches are given in
    // screen coordinates.
    EXPECT_FALSE(isField(Find("pauseButton")->Get<Element>()->ToScreen(Vector2(0))));
}

TEST_F(MatchDisplay, TheCallToFinishComesAndGoes) {
    StartMatch();
    bool isHeaderAway = false;
    GameScreen()->HideHeader(1, [&] { isHeaderAway = true; });
    // The argument false chooses the picture for a female fighter. The call is visible after 0.7 s
    // and gone after 1.9 s, by which time the header's callback must have run too.
    GameScreen()->ShowFinishHim(false);
    Pass(0.7);
    EXPECT_TRUE(Find("finishHimContainer")->IsActive());
    EXPECT_TRUE(Find("finishHerImage")->Get<Image>()->IsEnabled());
    EXPECT_FALSE(Find("finishHimImage")->Get<Image>()->IsEnabled());
    Pass(1.2);
    EXPECT_TRUE(isHeaderAway);
    EXPECT_FALSE(Find("finishHimContainer")->IsActive());
}

TEST_F(MatchDisplay, TheCampaignShowsVictoryOrDefeat) {
    StartMatch();
    GameScreen()->ShowWinner(1);
    EXPECT_EQ(TextOf("winnerLabel"), "VICTORY");
    GameScreen()->ShowWinner(2);
    EXPECT_EQ(TextOf("winnerLabel"), "DEFEAT");
}

TEST_F(MatchDisplay, VictoryIsShownOnlyAfterTheLastDuelOfAStage) {
    Preferences::SetInt("world_index", 2);
    // The entry at index 2 belongs to the world set above. Both are stored before the match
    // starts, so that it starts in that stage.
    CustomPlayerPrefs::SetString("worlds_data", R"({"worlds": [{}, {}, {"stageIndex": 2, "isOpen": true}]})");
    StartMatch();
    // Without a next duel, "VICTORY" would be the right text, so this condition has to hold before
    // the label means anything.
    ASSERT_TRUE(StagesManager::Instance()->HasNextLevel());
    GameScreen()->ShowWinner(1);
    EXPECT_EQ(TextOf("winnerLabel"), "Next, please");
}

TEST_F(MatchDisplay, TheDistanceIsShownOnlyForOpponentsOutOfView) {
    StartMatch();
    ASSERT_TRUE(Until([] { return GameScreen()->DistanceMark()->IsVisible(); }));
    Pass(0.5);  // until the camera has settled
    const float aim = GetLevel()->teams.AliveInactiveCharacters().front()->Position().x;
    // Moving the camera to the opponent's x brings him into view, and the distance is no longer
    // needed.
    GetLevel()->CameraController->SetPosition({aim, 300});
    Pass(0.1);
    EXPECT_FALSE(GameScreen()->DistanceMark()->IsVisible());
}

TEST_F(MatchDisplay, NoDistanceIsShownForTheFatalityTarget) {
    StartMatch();
    // The mark has to be visible first; otherwise its absence at the end would prove nothing about
    // the fatality.
    ASSERT_TRUE(Until([] { return GameScreen()->DistanceMark()->IsVisible(); }));
    Teams& teams = GetLevel()->teams;
    teams.fatalityExecutor = teams.ActiveCharacter();
    teams.fatalityState = FatalityState::FinishHimScreen;
    Pass(0.1);
    EXPECT_FALSE(GameScreen()->DistanceMark()->IsVisible());
}

TEST_F(MatchDisplay, ADamageNumberCanBeReused) {
    StartMatch();
    Ref<SceneObject> object = Scene::Instantiate(Resources::Blueprint("ui/AmountFxDamage"));
    Ref<AmountFx> amount = object->Get<AmountFx>();
    Ref<SceneObject> root = object->Find("root");
    // The killing hit comes first, so the second round also shows that the icon is switched off
    // again.
    for (bool isKilled : {true, false}) {
        amount->Show(37, isKilled);
        Pass(0.5);
        EXPECT_EQ(object->Find("textView")->Get<Label>()->Text(), "37");
        EXPECT_EQ(object->Find("icon")->IsActive(), isKilled);
        EXPECT_GT(root->LocalPosition().y, 0);
        Pass(1);
        // After 1.5 s the number is hidden and back in its initial state. An offset or a faded
        // tint left over would show up at the next use.
        EXPECT_FALSE(root->IsActive());
        EXPECT_EQ(root->LocalPosition(), Vector3(0));
        EXPECT_EQ(object->Find("textView")->Get<Label>()->Tint().a, 1);
    }
}

TEST_F(MatchDisplay, HitsInQuickSuccessionShareOneDamageNumber) {
    StartMatch();
    Ref<Character> victim = GetLevel()->teams.SecondTeamCharacterAny();
    Strike(victim, 5);
    Pass(0.3);
    Strike(victim, 7);
    Pass(0.1);
    // The second hit comes 0.3 s after the first, so it is added to the visible number: 5 + 7 =
    // 12.
    EXPECT_EQ(AmountsShown(), (Texts{"12"}));
    Pass(0.6);  // the number fades, but still counts up
    Strike(victim, 2);
    Pass(0.1);
    EXPECT_EQ(AmountsShown(), (Texts{"14"}));
    // Long enough for the number to disappear; the next hit starts again at 3 instead of making it
    // 17.
    Pass(1.5);
    Strike(victim, 3);
    Pass(0.1);
    EXPECT_EQ(AmountsShown(), (Texts{"3"}));
}

TEST_F(MatchDisplay, DamageNumbersOfTwoFightersArentAddedUp) {
    StartMatch();
    Ref<Character> one = GetLevel()->teams.SecondTeamCharacterAny(),
                   other = GetLevel()->teams.ActiveCharacter();
    Strike(one, 5);
    Pass(3);  // by now, his number may be reused for others
    Strike(other, 20);
    Pass(0.1);
    Strike(one, 7);
    Pass(0.1);
    // The first fighter's old 5 must be forgotten and the other's 20 kept apart, so neither 12 nor
    // 27 may appear. The order of the numbers doesn't matter.
    EXPECT_THAT(AmountsShown(), testing::UnorderedElementsAre("20", "7"));
}

TEST_F(MatchDisplay, DamageNumbersMatchTheHealthBar) {
    StartMatch();
    Ref<Character> victim = GetLevel()->teams.SecondTeamCharacterAny();
    victim->ForceHealth(50);
    // Health is rounded up for the bar, and a number is the difference between two bar values. 50
    // - 24.7 = 25.3 shows as 26, so the hit reads 24; 25.3 - 20.4 = 4.9 shows as 5, so it reads
    // 21. The last hit leaves 0.7, which counts as 0, so it reads 5.
    for (const auto& [damage, shown] :  // the bar shows 50, 26, 5, 0
         {std::pair(24.7f, "24"), std::pair(20.4f, "21"), std::pair(4.2f, "5")}) {
        Strike(victim, damage);
        Pass(0.1);
        EXPECT_THAT(AmountsShown(), testing::ElementsAre(shown));
        // Lets the number disappear, so that the next hit isn't added to it.
        Pass(1.5);
    }
}

TEST_F(MatchDisplay, DamageNumbersAtTheEdgeAreFullyVisible) {
    StartMatch();
    const Rect seen = Camera::Main()->VisibleArea();
    // The first place is just outside the left edge, the second just inside the right one. Both
    // numbers must be moved inwards, more than 70 away from the nearer edge.
    for (float edge : {seen.min.x - 5, seen.max.x - 5}) {
        const float place = GetLevel()->ShowDamageFx({edge, 100, 0}, 34, false, true)->Position().x;
        EXPECT_GT(std::min(place - seen.min.x, seen.max.x - place), 70);
    }
}

TEST_F(MatchDisplay, FurtherHitsOnAFrozenFighterShowNoDamageNumber) {
    StartMatch();
    Ref<Character> victim = GetLevel()->teams.SecondTeamCharacterAny();
    victim->ForceHealth(50);
    victim->ice.Freeze({});
    // Both hits land without any time between them. If the second one counted, the number would be
    // 30.
    for (float damage : {10.f, 20.f}) Strike(victim, damage);
    Pass(0.1);
    EXPECT_THAT(AmountsShown(), testing::ElementsAre("10"));
}

TEST_F(MatchDisplay, BeingThrownOutOfBoundsCostsAllHealth) {
    StartMatch();
    Ref<Character> victim = GetLevel()->teams.SecondTeamCharacterAny();
    victim->ForceHealth(50);
    Strike(victim, 10);
    // Moves all attached limbs by the same distance, so the ragdoll keeps its shape while it
    // leaves the field.
    for (const Ref<RigidBody>& limb : victim->Ragdoll()->AttachedRigidbodies())
        limb->Object().SetPosition(limb->Position() + Vector3(5000, 0, 0));
    Pass(0.5);
    // The fighter had 40 health left after the hit. Losing it is added to the number still
    // visible: 10 + 40 = 50.
    EXPECT_THAT(AmountsShown(), testing::ElementsAre("50"));
}

TEST_F(MatchDisplay, SimultaneousDamageNumbersDoNotOverlap) {
    StartMatch();
    Ref<Level> level = GetLevel();
    // All five are requested at the same place and in the same frame, so the level itself has to
    // spread them out.
    for (int i = 0; i < 5; ++i) level->ShowDamageFx(Vector3(300, 100, 0), 10 + i, false, false);
    std::vector<Vector3> places;
    for (const Ref<AmountFx>& amount : level->FXsTransform()->GetAllBelow<AmountFx>())
        places.push_back(amount->Object().Position());
    // Stops here if the count differs, because the loops below use fixed indices.
    ASSERT_EQ(places.size(), 5u);
    for (std::size_t i = 0; i < 5; ++i)
        for (std::size_t k = 0; k < i; ++k) {
            const Vector3 apart = glm::abs(places[i] - places[k]);
            // Being apart in one direction is enough: more than 100 sideways or more than 60 in
            // height. Each pair is compared once, as k stays below i.
            EXPECT_TRUE(apart.x > 100 || apart.y > 60) << i << ": overlaps #" << k;
        }
}

TEST_F(MatchDisplay, TheFuseMovesAtOneSpeedAndJumpsWhenAsked) {
    StartMatch();
    Preferences::SetInt("matches_count", 4);  // the fuse is faster in the first matches
    GameScreen()->TurnTimer()->Object().SetActive(true);
    Ref<ProgressBar> fuse = GameScreen()->TurnTimer()->TurnTimerProgressBars().front();
    // The flag true makes the fuse jump without any time passing, and the fill is limited to 1.
    fuse->SetFillAmount(2, true);
    EXPECT_FLOAT_EQ(fuse->ActualFill(), 1);
    int ended = 0;
    fuse->SetFillAmount(0.5f, false, [&] { ++ended; });
    Pass(0.25);
    // The fuse burns at 1 per second here: from 1, it is at 0.75 after 0.25 s and reaches 0.5
    // after half a second.
    EXPECT_NEAR(fuse->ActualFill(), 0.75f, 0.05f);
    Pass(0.5);
    EXPECT_FLOAT_EQ(fuse->ActualFill(), 0.5f);
    EXPECT_FALSE(GameScreen()->IsBarInterrup);
    fuse->SetFillAmount(0.5f, false, [&] { ++ended; });  // the bar is there already
    // The second callback must run within the call itself, as no time passes here. A total of 2
    // also shows that the first one ran exactly once.
    EXPECT_EQ(ended, 2);
}

}  // namespace
