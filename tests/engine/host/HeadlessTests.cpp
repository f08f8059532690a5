// Whole runs without a window: the command line, scripts, events, overlay panels and sound.

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <csignal>
#include <fstream>

#include "engine/TemporaryFolder.h"
#include "engine/audio/Audio.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "engine/host/Preferences.h"
#include "engine/input/Input.h"
#include "engine/ui/DebugGui.h"

namespace {

// Reports touches, the Escape key, pauses and presses as events, and a random number from time to time.
class Player : public Component {
public:
    static void Describe(Class<Player>& c) { c.Extends<Component>(); }
    void OnFrame() override {
        for (const Touch& touch : Input::Touches())
            if (touch.phase != TouchPhase::Stationary)
                Host::Report("Touch", {{"phase", ToText(touch.phase)}, {"x", touch.position.x}});
        if (Input::WasKeyPressed("Escape")) Host::Report("Back");
        if (Clock::GameTime() > endTime) Host::Quit();
        if (Clock::GameTime() > nextDrop) {
            // Counts from the time the drop was due, not from this frame. The seed decides both
            // the gap and the number.
            nextDrop += Random().Number(0.5f, 1.5f);
            Host::Report("Drop", {{"number", Random().Integer(0, 1000)}, {"date", DateTime::Now().ToIso()}});
        }
    }
    void OnAppPause(bool paused) override { Host::Report(paused ? "Paused" : "Resumed"); }
    // The saved count shows, from outside, whether and how often the game has shut down in order.
    void OnAppQuit() override { Preferences::SetInt("quits", Preferences::GetInt("quits") + 1); }
    void OnDebugGui() override {
        if (DebugGui::Button(0, 100, 200, 100, "Win")) Host::Report("Won");
        if (DebugGui::Button(0, 200, 200, 100, "End soon")) endTime = Clock::GameTime() + 0.1;
    }

private:
    double nextDrop = 1, endTime = INFINITY;
};
REGISTER(Player)

Host::Game TestGame() {
    Host::Game game;
    game.name = "Tested";
    game.start = [] { Scene::Create("player")->Add<Player>(); };
    game.dump = [](Json& state) { state["level"] = {{"type", "Test"}}; };
    return game;
}

class Headless : public testing::Test {
protected:
    // Runs the game in this process and returns its exit status. The profile stays for later calls
    // within one test, while the events file starts anew.
    int Play(const std::string& script, std::vector<std::string> more = {}) {
        // The temporary stream closes at the end of this statement, so the script is on disk
        // before the run.
        std::ofstream(folder / "script") << script;
        std::vector<std::string> arguments{"kestrev",  "--headless",      "--profile", folder / "profile",
                                           "--script", folder / "script", "--events",  folder / "events"};
        // These come last, so a repeated option such as --script or --events overrides the one
        // above.
        arguments.insert(arguments.end(), more.begin(), more.end());
        std::vector<char*> pointers;
        // The vector must not grow from here on, or these pointers could dangle.
        for (std::string& argument : arguments) pointers.push_back(argument.data());
        return Host::Run(int(pointers.size()), pointers.data(), TestGame());
    }
    std::string Events() { return Files::Read(folder / "events").value_or("none"); }
    // The events by name, without their details.
    std::string Names() {
        std::string names;
        for (const std::string& line : Split(Events(), '\n', false))
            names += ParseJson(line)["event"].get<std::string>() + " ";
        return names;
    }
    TemporaryFolder folder;
};

TEST_F(Headless, TheSameSeedClockAndScriptGiveTheSameEvents) {
    const std::string script = "wait 5\ntap 100 200\nuntil Drop\ndrag 0 0 300 300 0.2\nwait 3\n";
    ASSERT_EQ(Play(script, {"--seed", "5", "--clock", "2026-05-01T12:00:00"}), 0);
    const std::string first = Events();
    // The dates follow the given clock. The first drops fall within ten seconds of it, so only the
    // last digit is open.
    EXPECT_NE(first.find("2026-05-01T12:00:0"), std::string::npos) << first;
    ASSERT_EQ(Play(script, {"--seed", "5", "--clock", "2026-05-01T12:00:00"}), 0);
    EXPECT_EQ(Events(), first);
    ASSERT_EQ(Play(script, {"--seed", "6", "--clock", "2026-05-01T12:00:00"}), 0);
    EXPECT_NE(Events(), first);
}

TEST_F(Headless, DoesWhatAPlayerDoes) {
    // The quit must end the script before nonsense, which would fail the run.
    ASSERT_EQ(Play("# a comment\n\n"
                   "down 10 20\nmove 30 20\nup\nuntil Touch\nkey Escape\nuntil Back 0\n"
                   "background\nwait 2\nforeground\nuntil Resumed\ndebug Win\nuntil Won 0\nquit\nnonsense\n"),
              0);
    std::string names = Names();
    names.erase(0, names.find("Touch"));
    // The three touches are down, move and up. No Drop appears, though one is due after 1 s and
    // the background lasts 2 s: game time stands still there.
    EXPECT_EQ(names, "Touch Touch Touch Back Paused Resumed Won ");
    EXPECT_EQ(Files::Read(folder / "profile/player.json"), "{\n\"#\": 1,\n\"quits\": 1\n}\n");
}

TEST_F(Headless, AFailedCommandEndsTheRun) {
    // Covers missing, extra, malformed and negative arguments, unknown names, a path that can't be
    // written, and commands that don't apply, such as up without a finger down.
    for (const char* command : {"until Nothing 1", "tap 1", "tap a b", "up", "debug Lose", "press Nothing",
                                "fly", "clock yesterday", "wait 1 2", "dump /proc/nowhere/state", "wait",
                                "wait -5", "until Drop -1", "key Foo", "key"}) {
        testing::internal::CaptureStderr();
        EXPECT_EQ(Play(std::string("wait 0.1\n") + command + "\nkey Escape\n"), 1) << command;
        std::string said = testing::internal::GetCapturedStderr();
        EXPECT_NE(said.find("script:2: " + std::string(command)), std::string::npos) << said;
        EXPECT_EQ(Names().find("Back"), std::string::npos) << command;
    }
}

TEST_F(Headless, FailsIfTheGameEndsBeforeAnEvent) {
    // The game ends after 0.1 s. That is fine for a wait, but an event that hasn't come is a
    // failure; the first Drop is due after 1 s.
    EXPECT_EQ(Play("debug End soon\nwait 1\n"), 0);
    EXPECT_EQ(Play("debug End soon\nuntil Drop\n"), 1);
}

TEST_F(Headless, FailsIfTheScriptCantBeRead) {
    // The second path is the folder itself, not a file.
    for (const std::string& script : {folder / "missing", folder / ""}) {
        testing::internal::CaptureStderr();
        EXPECT_EQ(Play("", {"--script", script}), 1);
        EXPECT_NE(testing::internal::GetCapturedStderr().find("can't be read"), std::string::npos) << script;
    }
}

TEST_F(Headless, DumpsTheState) {
    ASSERT_EQ(Play("wait 1\ndump " + folder / "state"), 0);
    Json state = ParseJson(*Files::Read(folder / "state"));
    EXPECT_NEAR(state["time"].get<double>(), 1, 0.02);
    EXPECT_EQ(state["timeScale"], 1);
    EXPECT_EQ(state["level"]["type"], "Test");
    EXPECT_TRUE(state["ui"].is_array());
}

TEST_F(Headless, TracesEachFrameBetweenTwoCalls) {
    ASSERT_EQ(Play("wait 1\ntrace " + folder / "trace" + "\nwait 0.5\ntrace\nwait 1\n"), 0);
    const std::vector<std::string> lines = Split(*Files::Read(folder / "trace"), '\n', false);
    // A headless frame lasts 1/60 s, so 0.5 s give 30 lines, one for each frame.
    ASSERT_EQ(lines.size(), 30u);
    EXPECT_NEAR(ParseJson(lines.back())["time"].get<double>(), 1.5, 0.04);
}

TEST_F(Headless, FailsIfAnOutputFileCantBeWritten) {
    // The same script succeeds with an ordinary file; /dev/full can be opened but fails each write
    // for lack of space.
    EXPECT_EQ(Play("wait 3\n"), 0);
    EXPECT_EQ(Play("wait 3\n", {"--events", "/dev/full"}), 1);
    EXPECT_EQ(Play("trace /dev/full\nwait 3\n"), 1);
    // So little text may still lie in a buffer, so the error can show up as late as the closing.
    EXPECT_EQ(Play("trace /dev/full\nwait 0.02\ntrace\n"), 1) << "a short trace must fail when it ends";
    EXPECT_EQ(Play("trace /dev/full\nwait 0.02\n"), 1) << "it ends with the script at the latest";
}

TEST_F(Headless, RefusesAWrongCommandLine) {
    for (const char* wrong :
         {"--scirpt", "--seed", "--seed x", "--width 0", "--width wide", "--clock soon", "fast"}) {
        testing::internal::CaptureStderr();
        std::vector<std::string> arguments = Split(wrong, ' ');
        arguments.insert(arguments.begin(), "--headless");
        EXPECT_FALSE(Host::Begin(arguments, TestGame())) << wrong;
        EXPECT_NE(testing::internal::GetCapturedStderr().find("tested: "), std::string::npos);
    }
}

// A game in a process of its own: the test writes commands to it, and reads its answers.
class Driven {
public:
    // Connects two pipes and forks: in carries the commands to the child, out its answers.
    explicit Driven(const std::string& profile) {
        int in[2], out[2];
        if (pipe(in) != 0 || pipe(out) != 0) throw std::runtime_error("no pipes");
        child = fork();
        if (child == 0) {
            dup2(in[0], STDIN_FILENO);
            dup2(out[1], STDOUT_FILENO);
            // The child must not keep the writing end of its own input, or it would wait on after
            // HangUp instead of seeing the end.
            for (int end : {in[0], in[1], out[0], out[1]}) close(end);
            std::string arguments[] = {"kestrev", "--headless", "--profile", profile, "--script", "-"};
            char* pointers[6];
            for (int i = 0; i < 6; ++i) pointers[i] = arguments[i].data();
            // _exit keeps the child from going on with the tests and from running the exit
            // handlers of the test program.
            _exit(Host::Run(6, pointers, TestGame()));
        }
        close(in[0]);
        // With this copy open, reading wouldn't end when the child dies.
        close(out[1]);
        commands = in[1];
        answers = fdopen(out[0], "r");
    }
    ~Driven() {
        // child is 0 once Status has reaped it, and kill with 0 would hit the whole process group
        // of the tests.
        if (child > 0) kill(child, SIGKILL);
        fclose(answers);
    }
    std::string Say(const std::string& command) {
        std::string line = command + "\n";
        if (write(commands, line.data(), line.size()) != ssize_t(line.size())) return "gone";
        return ReadAnswer();
    }
    // A dump comes as one line, hence the big buffer. Returns "gone" at the end of the output.
    std::string ReadAnswer() {
        char line[100'000];
        return fgets(line, sizeof(line), answers) ? std::string(Trim(line)) : "gone";
    }
    void Terminate() { kill(child, SIGTERM); }
    void HangUp() { close(commands); }
    // Waits for the child's end, so it works once. Gives the exit status, or the signal number
    // negated: -9 after SIGKILL.
    int Status() {
        int status = 0;
        waitpid(std::exchange(child, 0), &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
    }

private:
    pid_t child;
    int commands;
    std::FILE* answers;
};

TEST_F(Headless, AnswersEachLineOfStandardInput) {
    Driven game(folder / "profile");
    EXPECT_EQ(game.Say("wait 0.5"), "ok");
    EXPECT_TRUE(game.Say("press Nothing").starts_with("error: "));
    Json state = ParseJson(game.Say("dump -"));
    EXPECT_NEAR(state["time"].get<double>(), 0.5, 0.02);
    // The dump gives two lines, the state and then ok; both have to be read, or later answers
    // would be one behind.
    EXPECT_EQ(game.ReadAnswer(), "ok");
    EXPECT_EQ(game.Say("until Drop"), "ok");
    EXPECT_EQ(game.Say("quit"), "ok");
    // Unlike in a script file, a failed command doesn't end the run here, but the exit status
    // remembers it.
    EXPECT_EQ(game.Status(), 1) << "a command has failed";
}

TEST_F(Headless, ATerminatedGameSaves) {
    Driven game(folder / "profile");
    EXPECT_EQ(game.Say("wait 0.5"), "ok");
    game.Terminate();  // while it waits for the next line
    EXPECT_EQ(game.Status(), 0);
    EXPECT_EQ(Files::Read(folder / "profile/player.json"), "{\n\"#\": 1,\n\"quits\": 1\n}\n");
}

TEST_F(Headless, TwoGamesNeverShareOnePlayersData) {
    Driven first(folder / "profile");
    // The answer proves that the first game is up and holds the profile before the second one
    // tries.
    EXPECT_EQ(first.Say("wait 0.5"), "ok");
    testing::internal::CaptureStderr();
    EXPECT_EQ(Play("wait 0.1\n"), 1);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("running already"), std::string::npos);
    first.HangUp();
    EXPECT_EQ(first.Status(), 0);
    EXPECT_EQ(Play("wait 0.1\n"), 0);
    // The first game and the last run each added one; the refused run added none.
    EXPECT_EQ(Files::Read(folder / "profile/player.json"), "{\n\"#\": 1,\n\"quits\": 2\n}\n");
}

// --------------------------------------------------------------------------- overlay panels and sound

class OverlayTest : public testing::Test {
protected:
    void SetUp() override {
        // Begin without Run leaves it to the test to move time on, through Do and NextFrame.
        ASSERT_TRUE(Host::Begin({"--headless"}, TestGame()));
        Host::AddObserver([this](const std::string& event, const Json&) { reported += event + " "; });
    }
    void TearDown() override { Host::End(); }
    void Do(const std::string& command) { ASSERT_EQ(Host::Do(command), "") << command; }
    std::string reported;
};

TEST_F(OverlayTest, APanelTakesAllInputAndAnswersOnce) {
    std::vector<int> answers;
    OverlayPanel panel;
    panel.title = "Consent";
    panel.buttons = {"Accept", "Decline"};
    panel.closed = [&](int button) { answers.push_back(button); };
    // The finger is down before the panel opens, so the game still gets one touch event that ends
    // it, and nothing for the later up.
    Do("down 5 5");
    reported.clear();
    Overlay::Show(panel);
    Do("up");
    EXPECT_EQ(reported, "PanelOpened Touch ") << "the finger was cancelled, not lifted";
    reported.clear();
    Do("key Escape");  // this panel can't be cancelled
    Do("tap 5 5");
    EXPECT_EQ(reported, "");
    EXPECT_TRUE(answers.empty());
    Vector2 decline = Overlay::ButtonPlace(1).Center();
    Do("tap " + ToText(decline.x) + " " + ToText(decline.y));
    EXPECT_EQ(answers, std::vector{1});
    EXPECT_FALSE(Overlay::IsOpen());

    panel.canCancel = true;
    Overlay::Show(panel);
    Do("key Escape");
    EXPECT_EQ(answers, (std::vector{1, -1}));
    EXPECT_EQ(reported.find("Back"), std::string::npos);
    Overlay::Show(panel);
    // Ending the game with the panel open counts as cancelling, so closed still gets its one
    // answer.
    Host::End();
    EXPECT_EQ(answers, (std::vector{1, -1, -1}));
    // TearDown needs a running game to end.
    ASSERT_TRUE(Host::Begin({"--headless"}, TestGame()));
}

TEST_F(OverlayTest, AFullScreenPanelStopsGameTimeAlone) {
    int answer = -2;
    OverlayPanel panel;
    panel.kind = PanelKind::Fullscreen;
    panel.buttons = {"Close"};
    panel.seconds = 3;
    panel.buttonDelay = 1;
    panel.closed = [&](int button) { answer = button; };
    Overlay::Show(panel);
    Clock::SetTimeScale(2);  // the game's own time scale: must be back after the panel
    const double game = Clock::GameTime(), real = Clock::RealTime();
    // The button can't be pressed until buttonDelay, 1 s, has passed.
    EXPECT_NE(Host::Do("press Panel/0"), "");
    Do("wait 2");
    EXPECT_NEAR(Overlay::SecondsLeft(), 1, 0.05);
    EXPECT_EQ(Clock::GameTime(), game);
    EXPECT_NEAR(Clock::RealTime(), real + 2, 0.05);
    // 2 and 1.1 s exceed the 3 s of the panel, which closes itself and answers -1.
    Do("wait 1.1");
    EXPECT_EQ(answer, -1);
    EXPECT_GT(Clock::GameTime(), game);
    EXPECT_EQ(Clock::TimeScale(), 2);
}

TEST_F(OverlayTest, SoundsEndAfterTheirDuration) {
    Ref<AudioClip> clip = AudioClip::Load("sounds/files/ability_activation.ogg");
    ASSERT_TRUE(clip);
    const float duration = clip->Duration();
    ASSERT_GT(duration, 0.2f);
    Ref<AudioSource> source = Scene::Create("sound")->Add<AudioSource>();
    source->SetClip(clip);
    Clock::SetTimeScale(0);  // sounds play in real time
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    Do("wait 0.1");
    EXPECT_NEAR(source->Position(), 0.1, 0.02);
    source->Pause();
    Do("wait 1");
    EXPECT_NEAR(source->Position(), 0.1, 0.02);
    // Paused is a state of its own: neither playing nor ended.
    EXPECT_FALSE(source->IsPlaying() || source->HasEnded());
    source->Resume();
    Do("background");
    // Time in the background must not use up the sound.
    Do("wait 5");
    Do("foreground");
    EXPECT_TRUE(source->IsPlaying());
    source->SetPitch(2);
    // 0.1 s has been played, and pitch 2 halves the time for the rest; for a sound of 0.5 s that
    // is 0.2 s, plus 0.05 s of margin.
    Do("wait " + ToText((duration - 0.1f) / 2 + 0.05f));
    EXPECT_TRUE(source->HasEnded());
    EXPECT_EQ(source->Position(), 0);

    source->SetLoop(true);
    source->Play();
    Do("wait 10");
    EXPECT_TRUE(source->IsPlaying());
    // A looping sound starts over, so its position stays below the duration even after 10 s.
    EXPECT_LT(source->Position(), duration);
    source->Object().SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->Play();
    source->Object().SetActive(true);
    EXPECT_FALSE(source->IsPlaying()) << "a sound played on an inactive object must not start later";
}

TEST_F(OverlayTest, EvenTheShortestSoundIsSeenPlaying) {
    Ref<AudioSource> source = Scene::Create("sound")->Add<AudioSource>();
    source->SetClip(AudioClip::Load("sounds/files/progress_bar_filling.ogg"));
    source->SetPitch(50);  // the sound then lasts 0.6 ms
    source->Play();
    // A frame is far longer than the sound, yet the first one must show some progress; the end
    // comes with the second.
    Host::NextFrame();
    EXPECT_GT(source->Position(), 0);
    Host::NextFrame();
    EXPECT_TRUE(source->HasEnded());
    source->SetClip(nullptr);
    source->Play();
    EXPECT_TRUE(source->HasEnded()) << "without a clip there is nothing to wait for";
}

}  // namespace
