// Duels in the whole game, from the first turn to the announced result.

#include "flow/GameManager.h"
#include "flow/WholeGame.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "sound/AudioManager.h"

namespace {

// Ends a match by killing a team's last fighter, or limits the seconds per turn. Derives from Level only to
// reach its protected members.
class LevelAccess : public Level {
public:
    // Sets up what a deadly last hit leaves behind, the fatality target and the blur, and then
    // reports the death. The protected handler is reached through a pointer to member named in
    // LevelAccess; its type belongs to Level, so it works on a plain Level without a cast.
    static void KillLast(Level& match, const Ref<Character>& last) {
        match.teams.fatalityTarget = last;
        match.CameraController->StartBlur();
        (match.*(&LevelAccess::OnCharacterDead))(last);
    }
    // Both members are needed: the flag turns on the forced end of a turn, and the duration says
    // after how many seconds it comes.
    static void LimitTurn(Level& match, float seconds) {
        match.*(&LevelAccess::isForcedSwitchPlayersEnabled) = true;
        match.*(&LevelAccess::cachedTurnTimerDuration) = seconds;
    }
};

class Duel : public WholeGame {
protected:
    void SetUp() override {
        // The player has reached the third stage of the first world.
        Begin(R"({"matches_count": 1, "world_index": 1, "worlds_data":
                  "{\"worlds\":[{\"stageIndex\":0,\"isOpen\":true},{\"stageIndex\":2,\"isOpen\":true}]}"})");
        // Events are recorded from here on, so what Begin itself causes is missing. The list isn't
        // emptied when a test calls SetUp again; such a test reads the last entry or clears the
        // list itself.
        Host::AddObserver([this](const std::string&, const Json& line) { events.push_back(line); });
    }
    void TearDown() override { End(); }

    // Leaves the campaign's duel for the screen behind the scenes and starts another mode there by
    // its button. Returns when the new match reports its start.
    void StartOutsideTheCampaign(const char* button) {
        for (const char* command : {"wait 1.5", "debug Backstage", "until ScreenOpened", "wait 1"})
            Do(command);
        events.clear();  // drops the events of the campaign's duel
        Do(std::string("press ") + button);
        Do("until OnStageLevelStart");
    }
    std::vector<Json> EventsNamed(std::string_view event) const {
        std::vector<Json> found;
        for (const Json& line : events)
            if (line["event"] == event) found.push_back(line);
        return found;
    }
    // Parameters of the last analytics event of that name.
    Json Sent(std::string_view event) const {
        const std::vector<Json> all = EventsNamed(event);
        // An empty Json stands for an event that wasn't sent; back() must not be called on an
        // empty vector.
        return all.empty() ? Json() : all.back()["parameters"];
    }

    std::vector<Json> events;
};

TEST_F(Duel, OfComputersAlternatesUntilOneSideIsFinishedOff) {
    StartOutsideTheCampaign("startTwoComputersGameButton");
    Do("until SceneStarted 600");
    EXPECT_EQ(EventsNamed("OnDecided").size(), 1u)
        << "the result counts even if the player quits during the scene";
    Do("until OnStageLevelEnd");
    const Json level = Host::State()["level"];
    const std::vector<Json> turns = EventsNamed("OnTurnStart");
    ASSERT_GE(turns.size(), 3u);
    for (std::size_t i = 0; i < turns.size(); ++i) {
        // Turns start with team 1 and alternate: indices 0, 1, 2 give 1, 2, 1.
        EXPECT_EQ(turns[i]["team"], i % 2 + 1) << i;
        EXPECT_EQ(turns[i]["pendingActions"], 0) << i;
    }
    const bool isFirstBeaten = level["teams"][0][0]["health"].get<float>() <= 0;
    // Exactly one side may be beaten: the two conditions must differ, so a double defeat fails
    // here too.
    EXPECT_NE(isFirstBeaten, level["teams"][1][0]["health"].get<float>() <= 0);
    EXPECT_EQ(EventsNamed("OnStageLevelEnd").back()["value"], !isFirstBeaten);
    EXPECT_EQ(EventsNamed("OnStageLevelEnd").size(), 1u);
    EXPECT_EQ(EventsNamed("OnDecided").size(), 1u);
    EXPECT_EQ(EventsNamed("SceneStarted").size(), 1u) << "computer players never miss the finishing throw";
}

TEST_F(Duel, ShowsBothTeamsDuringALongDrag) {
    Do("until OnCameraReachedPlayerOnTurnStart");
    Do("wait 1.5");
    Do("down 960 560");
    // The finger stays down after this, so the view is checked in the middle of aiming.
    Do("move 640 420");
    Do("wait 1.5");
    const Level& match = *LevelsManager::Instance()->CurrentLevel();
    for (int side : {1, 2})
        for (const Ref<Character>& one : match.teams.Team(side).characters)
            EXPECT_TRUE(Camera::Main()->VisibleArea().Contains(Flat(one->BodyTransform()->Position())));
}

TEST_F(Duel, RestoresTheViewWhenAPauseCancelsTheAim) {
    Do("until OnCameraReachedPlayerOnTurnStart");
    auto viewAfter = [](std::initializer_list<const char*> commands) {
        for (const char* command : {"down 960 560", "move 640 420", "wait 1"}) Do(command);
        for (const char* command : commands) Do(command);
        Do("wait 2");
        return Host::State()["camera"];
    };
    // The drag is the same both times. First the finger returns to its start before it is lifted,
    // then Escape interrupts and it is lifted during the pause. The second run depends on the
    // first one leaving the turn open.
    const Json letGo = viewAfter({"move 960 560", "up"}),
               interrupted = viewAfter({"key Escape", "wait 0.5", "up", "press Pause/resumeButton"});
    for (const char* part : {"x", "y", "size"})
        EXPECT_NEAR(interrupted[part].get<double>(), letGo[part].get<double>(), 5) << part;
}

// The computer player's fighter may be unable to throw: here he never finishes getting up.
TEST_F(Duel, GoesOnWhenTheComputerNeverThrows) {
    Do("until OnCameraReachedPlayerOnTurnStart");
    Level& match = *LevelsManager::Instance()->CurrentLevel();
    match.NextTurn(true);
    Pass(0.1);
    ASSERT_EQ(match.teams.ActiveTeamNumber(), 2);
    for (const Ref<Character>& one : match.teams.ActiveCharacters()) one->PlayStandUpAnimation();
    // At most 900 frames of 1/60 second, which is 15 seconds for the level to give up waiting.
    for (int frame = 0; frame < 15 * 60 && match.teams.ActiveTeamNumber() == 2; ++frame) {
        // Set again before every frame, so that nothing in the match can let him finish getting
        // up.
        for (const Ref<Character>& one : match.teams.ActiveCharacters()) one->IsAnimationPaused = true;
        Pass(1 / 60.0);
    }
    EXPECT_EQ(match.teams.ActiveTeamNumber(), 1);
    EXPECT_EQ(match.SecondTeamShotsCount, 0);
}

TEST_F(Duel, ZoomsInWhenAThrowHits) {
    StartOutsideTheCampaign("startTwoComputersGameButton");
    const double usual = 390, width = 16 / 9.;  // world units: half the view's height at rest; aspect ratio
    for (int hit = 0; hit < 3; ++hit) {
        Do("until Hit 60");
        const Json state = Host::State(), camera = state["camera"];
        EXPECT_LT(camera["size"].get<double>(), usual) << hit;
        // The one hit belongs to the team that isn't acting; the array counts from 0, so team 1
        // throwing means index 1.
        const Json struck = state["level"]["teams"][state["level"]["actingTeam"] == 1 ? 1 : 0][0];
        // Size is half the height, so size times aspect ratio would be half the width. Half of
        // that is allowed: at a size of 300, he must be within 267 units of the middle.
        EXPECT_LT(std::abs(struck["x"].get<double>() - camera["x"].get<double>()),
                  camera["size"].get<double>() * width / 2)
            << hit;
        Do("until OnTurnStart");
    }
}

TEST_F(Duel, IgnoresLateCameraMovesOnceThePlayerCanAim) {
    Do("until OnCameraReachedPlayerOnTurnStart");
    Do("wait 1.5");
    Level& match = *LevelsManager::Instance()->CurrentLevel();
    const Vector2 place = match.CameraController->Position();
    // Both calls would move the camera at other times; while the player can aim, they must leave
    // it where it is.
    match.SetCameraFollowToPlace();
    match.SetCameraFollowToCharacter(Vector3(0), 1);
    Do("wait 1");
    EXPECT_LT(Distance(match.CameraController->Position(), place), 1);
}

TEST_F(Duel, KeepsAValidViewWhenBothTeamsFallDuringAThrow) {
    Do("until OnCameraReachedPlayerOnTurnStart");
    Do("wait 0.5");
    Do("drag 960 560 640 420 0.2");
    Do("wait 0.4");
    Level& match = *LevelsManager::Instance()->CurrentLevel();
    for (int side : {1, 2})
        for (const Ref<Character>& one : match.teams.Team(side).characters) one->SetHealth(0);
    const Logged log;
    for (int frame = 0; frame < 5 * 60; ++frame) {
        Pass(1 / 60.0);
        // Checked after each frame, as a wrong size might last for only one and be gone at the
        // end.
        ASSERT_GT(Camera::Main()->OrthographicSize(), 0) << frame;
    }
    EXPECT_FALSE(log.Has("no number"));
}

TEST_F(Duel, TellsAnalyticsWhereItWasFoughtAndHowItEnded) {
    for (bool isWon : {false, true}) {
        SCOPED_TRACE(isWon);
        if (isWon) {
            End();
            SetUp();
        }
        Do("until OnStageLevelStart");
        Do("wait 2.5");
        EXPECT_EQ(Sent("battle_start_normal")["world_number"], "1");
        EXPECT_EQ(Sent("battle_start_normal")["lvl_number"], "3");
        const Json begun = Sent("sublevel_start");
        EXPECT_EQ(begun["level_number"], "3");

        // From here on only events of the ending count. begun is a copy and keeps its values.
        events.clear();
        Do(isWon ? "debug Win" : "debug Lose");
        Do("until OnStageLevelEnd");
        Pass(0.1);
        EXPECT_EQ(EventsNamed("match_finish").size(), 1u);
        EXPECT_EQ(EventsNamed("match_win").size(), isWon ? 1u : 0u);
        EXPECT_EQ(EventsNamed("match_loss").size(), isWon ? 0u : 1u);
        // This event is expected to give 2 for the stage that battle_start_normal gives as 3, so
        // the two aren't compared. The sublevel events do have to agree.
        EXPECT_EQ(Sent("battle_finish_normal")["lvl_number"], "2");
        EXPECT_EQ(Sent("sublevel_finish")["level_number"], begun["level_number"]);
        EXPECT_EQ(Sent("sublevel_finish")["sublevel_number"], begun["sublevel_number"]);
        EXPECT_EQ(Sent("sublevel_finish")["status"], isWon ? "Complete" : "Fail");
    }
}

// A team's last fighter may burn to death before anybody can finish him off.
TEST_F(Duel, IsDecidedEvenWithoutAFinishingThrow) {
    for (int beaten : {2, 1}) {
        SCOPED_TRACE(beaten);
        Do("until OnCameraReachedPlayerOnTurnStart");
        Level& match = *LevelsManager::Instance()->CurrentLevel();
        LevelAccess::KillLast(match, match.teams.Team(beaten).characters.front());
        Do("until OnStageLevelEnd");
        // The value is true if the first team won, so it has to be true when team 2 is beaten. The
        // last entry counts, since the first pass left its own in the list.
        EXPECT_EQ(EventsNamed("OnStageLevelEnd").back()["value"], beaten == 2);
        End();
        SetUp();
    }
}

TEST_F(Duel, GivesTheWinnerAFinishingThrowAlsoAfterAFire) {
    Do("until OnCameraReachedPlayerOnTurnStart");
    Do("drag 960 560 640 420 0.2");
    Do("wait 0.4");
    const PeriodicalDamageInfo fire = {.weaponType = WeaponType::Molotov,
                                       .frequency = 20,
                                       .damage = 5,
                                       .duration = 8,
                                       .type = PeriodicalDamageType::Fire};
    for (const Ref<Character>& one : LevelsManager::Instance()->CurrentLevel()->teams.Team(2).characters) {
        // One point of health against a damage of 5: the first time the fire hurts him, he falls.
        one->SetHealth(1);
        one->DamageHandler()->AddDamage(fire, one->HeadCollider());
    }
    // The burning team still gets its turn, then team 1 acts again. That turn is the chance for
    // the finishing throw, so no scene may have started by then.
    for (int turn : {2, 1}) {
        Do("until OnTurnStart 20");
        EXPECT_EQ(EventsNamed("OnTurnStart").back()["team"], turn);
    }
    EXPECT_TRUE(EventsNamed("SceneStarted").empty());
}

// At the end, the campaign shows the player's fighter, even if he has lost. Other modes show the winner.
TEST_F(Duel, EndsWithAMedalThatIsSeen) {
    for (const char* medalName : {"StageLost", "StageCompleted"}) {
        SCOPED_TRACE(medalName);
        // The conversion to std::string compares the text; two plain pointers would be compared by
        // address.
        if (medalName == std::string("StageCompleted")) {
            End();
            SetUp();
            StartOutsideTheCampaign("startCustomGameButton");
        }
        Do("until OnCameraReachedPlayerOnTurnStart");
        Level& match = *LevelsManager::Instance()->CurrentLevel();
        LevelAccess::KillLast(match, match.teams.Team(1).characters.front());
        Do("until OnStageLevelEnd");
        Ref<SceneObject> medal = EffectsManager::Instance()->MatchParent->Find(medalName);
        ASSERT_TRUE(medal);
        // Position as a share of the screen, measured from its centre: 0 is the middle and 0.5 an
        // edge. At a width of 1920, x = 1248 gives 0.15.
        const Vector2 seen =
            Flat(Camera::Main()->WorldToScreen(medal->Position())) / Host::ScreenSize() - Vector2(0.5f);
        EXPECT_LT(std::abs(seen.x), 0.3f);
        EXPECT_LT(std::abs(seen.y), 0.45f);
    }
}

TEST_F(Duel, LeavesNoSoundBehind) {
    for (const char* command : {"wait 1.5", "debug Backstage", "until ScreenOpened", "wait 1",
                                "press firstTeamCharacterSelector", "press SelectorList/Pirouetta"})
        Do(command);
    Do("press startComputerGameButton");
    Do("until OnCameraReachedPlayerOnTurnStart");
    Do("wait 0.5");
    Do("drag 960 560 630 430 0.4");
    Do("wait 0.9");
    Do("tap 960 700");  // the weapon starts to spin and hum
    Do("until OnTurnStart 12");
    // Counts by key, as other sounds are in the same list. One start and one stop mean that the
    // hum neither doubled nor stayed on.
    auto count = [this](const char* event) {
        return std::ranges::count_if(EventsNamed(event),
                                     [](const Json& line) { return line["key"] == "spinner_idle"; });
    };
    EXPECT_EQ(count("SoundStarted"), 1);
    EXPECT_EQ(count("SoundStopped"), 1);

    AudioManager::PlayAudioWithKey("crate_fly_gun_loop");  // a loop that nothing else stops
    Do("wait 0.1");
    GameManager::Instance()->StopGame();
    Do("wait 0.1");
    EXPECT_FALSE(AudioManager::Instance()->IsPlaying("crate_fly_gun_loop"));
}

// A fighter who falls is heard once, or not at all if a finishing scene has hidden his body.
TEST_F(Duel, LetsAFallBeHeardOnce) {
    // Seconds. Two of these sounds closer together than this would be one fall heard twice.
    constexpr float ONE_FALL = 0.15f;
    auto falls = [this] {
        std::vector<float> times;
        for (const Json& line : EventsNamed("SoundStarted"))
            if (line["key"] == "character_hit_bones") times.push_back(line["time"]);
        return times;
    };
    StartOutsideTheCampaign("startTwoComputersGameButton");
    Do("wait 40");
    const std::vector<float> heard = falls();
    // Makes sure there are gaps to compare; with fewer than two sounds the loop would check
    // nothing.
    EXPECT_GT(heard.size(), 2u);
    for (std::size_t i = 1; i < heard.size(); ++i) EXPECT_GT(heard[i] - heard[i - 1], ONE_FALL);

    Do("scene Boomerang");
    Do("until SceneStarted 90");
    const std::size_t before = falls().size();
    Do("until SceneEnded 20");
    EXPECT_EQ(falls().size(), before) << "only his boots are left, so there is no fall";
}

TEST_F(Duel, EndsATurnThatTakesTooLong) {
    StartOutsideTheCampaign("startCustomGameButton");
    LevelAccess::LimitTurn(*LevelsManager::Instance()->CurrentLevel(), 3);
    for (int team : {1, 2, 1}) {
        Do("until OnCameraReachedPlayerOnTurnStart");
        // Two seconds here and up to 1.5 below make 3.5, just more than the limit of 3, so the
        // turn has to end by itself.
        Do("wait 2");
        const Json level = Host::State()["level"];
        EXPECT_EQ(level["actingTeam"], team);
        EXPECT_EQ(level["canAim"], true);
        EXPECT_NE(level["teams"][team - 1][0]["weapon"], "");
        EXPECT_EQ(level["weapons"].size(), 1u) << "weapons that weren't thrown are removed";
        Do("until OnPlayerChanged 1.5");
        EXPECT_EQ(Host::State()["level"]["canAim"], false);
    }
}

}  // namespace
