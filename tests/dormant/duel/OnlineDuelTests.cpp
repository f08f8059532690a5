// A duel between two devices. The test plays it on one device, then on the other.

#include "dormant/duel/LevelMultiplayer.h"
#include "game/MatchTest.h"
#include "game/WeaponType.h"
#include "game/match/ArrowDragger.h"
#include "game/weapons/WeaponGeneral.h"

// Records the messages to the other device, with their times.
class LevelWired : public LevelMultiplayer {
public:
    FIELDS(LevelWired, LevelMultiplayer)
    using Message = std::function<void(LevelWired&)>;
    // Static, because each start of the game creates a new level, and what the first device
    // recorded has to survive until the second one plays it.
    static inline int localTeam = 1, falls = 0;
    static inline std::vector<float> ragdollDistances;  // how far the ragdolls of the two devices were apart
    static inline std::vector<std::pair<double, Message>> messages;

    Ref<Character> LocalPlayerCharacter() const override { return Fighter(localTeam); }
    Ref<Character> Fighter(int team) const { return teams.Team(team).characters.front(); }
    void Send(Message message) { messages.emplace_back(Clock::GameTime(), std::move(message)); }
    void WeaponAiming() override {
        // The aim is copied now, as the message runs much later and in another level.
        Send([aim = Aim()](LevelWired& other) { other.ApplyRemoteThrow(aim); });
    }
    void HealthChanged(const Ref<Character>& one, float health) override {
        // Messages name a fighter by team number. A reference would point to the fighter of the
        // first device's level, not to the one who has to change.
        Send([team = teams.TeamNumberOf(one), health](LevelWired& other) {
            other.Fighter(team)->ForceHealth(health);
        });
    }
    void CharacterWasRestored(const Ref<Character>& one, float x) override {
        Send([team = teams.TeamNumberOf(one), x](LevelWired& other) {
            other.ApplyRemoteGettingUp(other.Fighter(team), x);
        });
    }
    // Counts the calls of both plays together and sends nothing: the other device lets the fighter
    // fall on its own.
    void ApplyCharacterRagdoll(const Ref<Character>&) override { ++falls; }
    void RagdollPositionChanged(const Ref<Character>& one, const std::vector<Vector3>& places,
                                const std::vector<float>& degrees) override {
        Send([team = teams.TeamNumberOf(one), places, degrees](LevelWired& other) {
            const Ref<Character> fallen = other.Fighter(team);
            if (fallen->IsInRagdoll())  // this device may see the hit one frame later
                ragdollDistances.push_back(
                    Distance(fallen->RootRigidBody()->Object().Position(), places.front()));
            // Comes after the measurement, which is meant to compare this device's own fall with
            // the other one, not with the pose just received.
            other.ApplyRemotePose(fallen, places, degrees);
        });
    }
    void ObjectsWasEmitted(const std::vector<EmissionSettings>&, const std::vector<int>&) override {}
    void IncreaseTurnCountTemporally(float) override {}
    void SetMenuSelectedCharacterID() override {}
};
REGISTER(LevelWired)

namespace {

class OnlineDuel : public MatchTest {
protected:
    void SetUp() override {
        MatchTest::SetUp();
        StartMatch();
        // The game mode and the game type have to be in place before Begin, which starts the game
        // with them.
        StagesManager::Instance()->DeactivateStages();
        AddGameMode(Resources::ReadJson("blueprints/levels/VSHuman.json"));
        GameManager::Instance()->CurrentGameType = GameType::Multiplayer;
        Begin(1);
    }
    // Starts the game anew as the device of the given team. The team is set first, since the new
    // level may ask for its local player while starting. A failed ASSERT in here leaves this
    // method but not the test that called it.
    void Begin(int localTeam) {
        LevelWired::localTeam = localTeam;
        GameManager::Instance()->StopGame();
        GameManager::Instance()->StartGame();
        // The level and its weapon appear some frames after the start.
        ASSERT_TRUE(Until([] { return GetLevel() && GetLevel()->ActiveWeapon(); }));
        duel = GetLevel().As<LevelWired>();
        ASSERT_TRUE(duel);
        // Fixed places make both plays start from the same distance, without which their throws
        // couldn't be compared.
        for (int team : {1, 2}) duel->Fighter(team)->Object().SetPosition({team == 1 ? -500 : 600, 0, 0});
        Pass(1);
    }

    // Adds a game mode for two devices, made from this blueprint.
    static void AddGameMode(Json match) {
        match["components"][0]["component"] = "LevelWired";
        match["components"][0]["gameType"] = "Multiplayer";
        // Resolves whatever name it is asked for to the blueprint made here. Thus the "." in the
        // list below stands for the new game mode, and no file is needed.
        struct : Reader {
            using Reader::Reader;
            Ref<SceneObject> ResolveLink(const std::string&) override { return blueprint; }
            Ref<SceneObject> blueprint;
        } reader{"test"};
        reader.blueprint = Resources::MakeBlueprint(match);
        Ref<LevelsData> kinds = LevelsManager::Instance()->Get<LevelsData>();
        ClassOf<LevelsData>().Read(kinds.Get(), ParseJson(R"({"levelsBlueprints": ["."]})"), reader);
    }

    Ref<LevelWired> duel;
};

TEST_F(OnlineDuel, OnlyTheActivePlayerMayAim) {
    EXPECT_TRUE(duel->LocalPlayerCharacter()->HasLocalPlayer());
    EXPECT_FALSE(duel->EnemyCharacter()->HasLocalPlayer());

    // The local player belongs to team 1, so this device now waits for the other one.
    duel->SwitchCharacter();
    EXPECT_EQ(duel->teams.ActiveTeamNumber(), 2);
    EXPECT_TRUE(duel->IsMultiplayerSecondaryPlayer());
    Pass(2);  // by now, the opponent has finished his greeting and draws his weapon
    EXPECT_FALSE(duel->ArrowDragger->IsDraggingEnabled());
    // The waiting device ignores this change: the count stays at 0 instead of rising to 1.
    duel->TurnActionsChangeCount(1, nullptr);
    EXPECT_EQ(duel->TurnActiveActions(), 0) << "the active device counts the pending actions";

    duel->SwitchCharacter();
    Pass(0.5);
    EXPECT_EQ(duel->teams.ActiveTeamNumber(), 1);
    EXPECT_TRUE(duel->ArrowDragger->IsDraggingEnabled());
}

TEST_F(OnlineDuel, BothDevicesSeeTheSameThrow) {
    struct Seen {
        std::vector<std::string> emitted;  // names of the objects that the thrown weapon emits
        std::vector<float> healths;
        float place = 0;  // x at which the victim gets up
    };
    // Runs one turn of team 1, up to 20 seconds, and collects what a player would see. The action
    // is called before each frame with the time since the start, so its first call gets 0.
    auto play = [this](const std::function<void(double)>& act) {
        Seen seen;
        std::vector<Ref<WeaponGeneral>> known;
        const double begin = Clock::GameTime();
        while (duel->teams.ActiveTeamNumber() == 1 && Clock::GameTime() < begin + 20) {
            act(Clock::GameTime() - begin);
            Frame();
            // Weapons are remembered by reference and not by name, so that two with equal names
            // are both noted, and one that stays in play for many frames is noted once.
            for (const Ref<WeaponGeneral>& weapon : duel->inPlay.EmittedWeapons)
                if (std::find(known.begin(), known.end(), weapon) == known.end()) {
                    known.push_back(weapon);
                    seen.emitted.push_back(weapon->Object().Name());
                }
        }
        for (int team : {1, 2}) seen.healths.push_back(duel->Fighter(team)->Health());
        seen.place = duel->Fighter(2)->DestinationX();
        return seen;
    };

    // Has to precede Begin, so that the new game starts with this weapon.
    LevelsManager::Instance()->FirstSelectedCharacter->SetAvailableWeapons({WeaponType::TrashCan});
    Begin(1);
    // Cleared after Begin, so that messages from the start of the game don't get into the replay.
    LevelWired::messages.clear();
    LevelWired::ragdollDistances.clear();
    LevelWired::falls = 0;
    const double begin = Clock::GameTime();
    // The active device passes the turn on, and this message ends the turn on the other one. The
    // check keeps the waiting device from sending it back.
    Match::OnPlayerChanged.Connect(duel, [this](int) {
        if (!duel->IsMultiplayerSecondaryPlayer())
            duel->Send([](LevelWired& other) { other.SwitchCharacter(); });
    });
    const Seen first = play([this](double time) {
        // Throws once, at time 0, and then lets the turn run.
        if (time > 0) return;
        duel->Fighter(1)->SetCurrentAngleAndVelocity({.angle = 60, .velocity = 700, .ratio = 0.5f}, 0.5f,
                                                     false);
        duel->ReleaseWeapon();
    });
    EXPECT_GE(first.emitted.size(), 2u);

    Begin(2);
    EXPECT_TRUE(duel->IsMultiplayerSecondaryPlayer());
    auto next = LevelWired::messages.begin();
    // Delivers each message at the same time after the start as it was sent. Several may be due in
    // one frame, and they are applied in the order of sending.
    const Seen second = play([&](double time) {
        for (; next != LevelWired::messages.end() && next->first - begin <= time; ++next) next->second(*duel);
    });
    EXPECT_EQ(next, LevelWired::messages.end()) << "the turn waits for the last message";
    EXPECT_EQ(second.emitted, first.emitted);
    EXPECT_EQ(second.healths, first.healths);
    // The victim falls once over both plays.
    EXPECT_EQ(LevelWired::falls, 1);
    EXPECT_LT(std::ranges::max(LevelWired::ragdollDistances), 25)
        << "falls as on the first device, at most a frame later";
    EXPECT_NEAR(second.place, first.place, 1);
}

TEST_F(OnlineDuel, TheWaitingDeviceIsToldWhenAFighterGetsUp) {
    duel->SwitchCharacter();
    const Ref<Character> fallen = duel->Fighter(1);
    // He falls while the other team has the turn, so this device doesn't raise him by itself: he
    // still lies there after 3 seconds. It takes the message, which also tells where he stands up,
    // at -400 instead of his old place at -500.
    fallen->ApplyCharacterRagdoll(true);
    Pass(3);
    EXPECT_TRUE(fallen->IsInRagdoll());
    duel->ApplyRemoteGettingUp(fallen, -400);
    Pass(1);
    EXPECT_NEAR(fallen->Position().x, -400, 1);
}

TEST_F(OnlineDuel, LeavingLosesUnlessTheOpponentWasBeaten) {
    // The local player is the one without health, so the opponent wasn't beaten and leaving can't
    // count as a win.
    duel->LocalPlayerCharacter()->ForceHealth(0);
    duel->MultiplayerManager_OnPlayerDisconnected(false);
    EXPECT_FALSE(duel->IsFirstTeamWin);
    EXPECT_EQ(OpenPopup(), PopupType::NoInternetOpponent);

    duel->MultiplayerManager_OnPlayerDisconnected(true);
    EXPECT_EQ(OpenPopup(), PopupType::NoInternetOpponent) << "the match is already decided";
    int ends = 0;
    // Connected after the match is decided but before the popup closes, so it hears the end that
    // closing the popup brings about.
    Match::OnStageLevelEnd.Connect(duel, [&](bool) { ++ends; });
    Pass(1);
    EXPECT_EQ(ends, 0) << "the match ends when the player has read the popup";
    PopupManager::Instance()->HideActivePopup();
    Pass(1);
    EXPECT_EQ(ends, 1);
    // Two disconnections were reported, yet the match is counted once.
    EXPECT_EQ(StatisticsManager::InstanceIfExist()->MatchesCountMultiplayer(), 1);
}

}  // namespace
