/*
 * Plays text commands against the running game and reports which of them failed. Play reads the
 * lines, Do turns exceptions into an error text, and Run looks for the command, first among the
 * game's own and then in the built-in table. Commands that send simulated input run frames
 * themselves until the game has taken it. The finger, the recorded events, the video and the trace
 * outlive a command in shared variables. Prepare has to come before Play, as it empties these and
 * adds the observer that feeds `until`.
 */
#include "engine/host/Script.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstring>
#include <deque>
#include <fstream>
#include <iostream>
#include <limits>
#include <optional>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/host/Host.h"
#include "engine/host/Overlay.h"
#include "engine/host/Signals.h"
#include "engine/host/Window.h"
#include "engine/input/Input.h"
#include "engine/render/Device.h"
#include "engine/render/Video.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Widgets.h"

namespace {

struct Failure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Not derived from std::exception, so handlers for failures let it pass: Do has a separate
// handler, which counts the command as done.
struct GameEnded {};  // thrown if the game ends normally while a command runs

constexpr double UNTIL_SECONDS = 60, DRAG_SECONDS = 0.3, TAP_SECONDS = 0.05;
constexpr std::string_view PANEL = "Panel/";  // "Panel/0": the first button of the top panel

std::deque<std::string> recentEvents;  // for `until`: events since the last command with clearsEvents
// Move decides by this between a touch and a hover, and Release lifts the finger at this place.
std::optional<Vector2> finger;         // position of the simulated finger while it is down

// ------------------------------------------------------------------------------------------------ arguments

class Arguments {
public:
    // Keeps only a view, so the text of the line must outlive this object.
    explicit Arguments(std::string_view line) : rest(line) {}
    // Takes all that is left, so that Run finds no surplus argument afterwards.
    std::string_view Rest() { return Trim(std::exchange(rest, {})); }
    bool IsEmpty() const { return Trim(rest).empty(); }
    // Cuts the next word off the front: "tap 10 20" gives "tap" and leaves " 10 20", whose leading
    // blank the next call trims.
    std::string Word(std::string_view what) {
        std::string_view trimmed = Trim(rest);
        if (trimmed.empty()) throw Failure(Format("the argument {} is missing", what));
        // For the last word, find_first_of returns npos. The minimum turns that into the end of
        // the text, as substr would throw on npos.
        std::size_t end = std::min(trimmed.find_first_of(" \t"), trimmed.size());
        rest = trimmed.substr(end);
        return std::string(trimmed.substr(0, end));
    }
    // All that is left, as names of files and keys may contain blanks.
    std::string Name(std::string_view what) {
        if (IsEmpty()) throw Failure(Format("the argument {} is missing", what));
        return std::string(Rest());
    }
    double Number(std::string_view what) {
        std::string word = Word(what);
        // With NaN as the fallback, the one test below rejects words that aren't numbers as well
        // as infinite values.
        double number = ParseNumber(word, std::nan(""));
        if (!std::isfinite(number)) throw Failure(Format("{} must be a number, not \"{}\"", what, word));
        return number;
    }
    double Seconds() {
        const double seconds = Number("SECONDS");
        if (seconds < 0) throw Failure("SECONDS can't be negative");
        return seconds;
    }
    double Seconds(double fallback) { return IsEmpty() ? fallback : Seconds(); }
    Vector2 Place() {
        // Each call takes the next word, so X must be read before Y.
        double x = Number("X");
        return {x, Number("Y")};
    }

private:
    std::string_view rest;
};

// ---------------------------------------------------------------------------------------- frames and touches

std::optional<Video> video;
std::ofstream trace;
constexpr int VIDEO_WIDTH = 960, VIDEO_HEIGHT = 540;

// Needs an open video. The device is set back to the size of the virtual screen, so that later
// drawing isn't left at the video's size.
void RecordFrame() {
    Device::Resize(VIDEO_WIDTH, VIDEO_HEIGHT);
    Device::DrawFrame();
    video->Add(Device::ReadFrame());
    Device::Resize(int(Host::ScreenSize().x), int(Host::ScreenSize().y));
}

// Does no harm if no trace is open: close then sets an error flag, which clear removes. The file
// is closed before the exception is thrown, so that later frames don't report the same error
// again.
void FinishTrace() {
    const bool isWhole = !trace.is_open() || trace.flush();
    trace.close();
    trace.clear();
    if (!isWhole) throw Failure("the trace is incomplete: its file couldn't be written");
}

// Commands run their frames through this, so that each frame reaches the video and the trace. When
// NextFrame reports the end of the game, the exception leaves the command at once, and nothing
// more is recorded.
void Frame() {
    if (!Host::NextFrame()) throw GameEnded();
    // Every second frame goes into the video, which halves its frame rate. The flag flips only
    // while a video is open, and keeps its value from one video to the next.
    static bool isSecond = false;
    if (video && (isSecond = !isSecond)) RecordFrame();
    if (trace.is_open()) {
        Json state = Host::State();
        state.erase("ui");  // it is long, and hardly ever changes
        trace << state.dump() << "\n";
        // After a failed write the flush fails too, so this closes the file and throws.
        if (!trace) FinishTrace();
    }
}

// If each frame adds 1/60 s, 0.05 s take three frames: after two, 0.033 s have passed, less than
// 0.045. Without the tolerance, a sum just below 0.05 would cost a fourth. For 0 s no frame runs.
void Pass(double seconds) {
    // 5 ms of tolerance, as sums of 1/60 s are never exact.
    for (double end = Clock::RealTime() + seconds - 0.005; Clock::RealTime() < end;) Frame();
}

// Runs frames until the game has seen all input that was sent.
void RunUntilInputIsSeen() {
    // Without this test the loop below might never end, as the input would stay pending.
    if (Host::IsInBackground())
        throw Failure("the game is minimised and takes no input: run \"foreground\" first");
    // At least one frame runs even if nothing is pending, so that the game can also react to a
    // command that sent no input, such as one of its own.
    do Frame();
    while (Input::HasPending());
}

void Press(Vector2 place) {
    if (finger) throw Failure("the finger is down already: run \"up\" first");
    finger = place;
    Input::SendTouch(0, TouchPhase::Began, place);
    RunUntilInputIsSeen();
}

// Runs no frame: Drag adds one after each step, and the command `move` waits for the input itself.
void Move(Vector2 place) {
    if (!finger) return Input::SendHover(place);
    finger = place;
    Input::SendTouch(0, TouchPhase::Moved, place);
}

void Release() {
    if (!finger) throw Failure("the finger isn't down: run \"down\" first");
    Input::SendTouch(0, TouchPhase::Ended, *finger);
    // Reset before the frames run, since these can throw GameEnded.
    finger.reset();
    RunUntilInputIsSeen();
}

// -------------------------------------------------------------------------------------------------- commands

void Wait(Arguments& arguments) {
    Pass(arguments.Seconds());
    // Run has cleared the events from before the wait. This drops those that came during it, so
    // that a later `until` needs a new one.
    recentEvents.clear();
}

// Takes events from the front up to the one it looks for, and leaves the rest to the next `until`.
// With A, B and C recorded, `until B` removes A and B, and `until C` then returns without running
// a frame.
void Until(Arguments& arguments) {
    const std::string name = arguments.Word("NAME");
    const double seconds = arguments.Seconds(UNTIL_SECONDS);
    const double end = Clock::RealTime() + seconds;
    for (;;) {
        while (!recentEvents.empty()) {
            std::string event = std::move(recentEvents.front());
            recentEvents.pop_front();
            if (event == name) return;
        }
        // Tested after the events, so that one from the last frame before the limit still counts.
        if (Clock::RealTime() > end)
            throw Failure(Format("there was no event {} within {} s", name, seconds));
        // An event that can no longer come is a failure, whereas other commands count as done when
        // the game ends. GameEnded is therefore caught below, and the events are looked through
        // once more before this line is reached.
        if (Host::IsOver()) throw Failure(Format("the game has ended without an event {}", name));
        try {
            Frame();
        } catch (GameEnded) {
            // The event may have happened in this last frame.
        }
    }
}

void Tap(Arguments& arguments) {
    Press(arguments.Place());
    Pass(TAP_SECONDS);
    Release();
}

void Drag(Arguments& arguments) {
    // Declarators are initialised from left to right, so `from` gets the first two numbers.
    const Vector2 from = arguments.Place(), to = arguments.Place();
    const double seconds = arguments.Seconds(DRAG_SECONDS);
    Press(from);
    // The place follows the clock, not the number of frames: between X 100 and 200 in 0.3 s, the
    // finger is at 150 after 0.15 s. With 0 s the loop is skipped, and so is the division.
    for (double start = Clock::RealTime(), passed = 0; passed < seconds; passed = Clock::RealTime() - start) {
        Move(from + (to - from) * float(passed / seconds));
        Frame();
    }
    // In the loop `passed` stays below `seconds`, so the end point has to be sent separately. The
    // game must see it before the finger is lifted.
    Move(to);
    RunUntilInputIsSeen();
    Release();
}

void PressElement(Arguments& arguments) {
    std::string_view path = arguments.Rest();
    if (path.starts_with(PANEL)) {
        // Text that isn't a whole number becomes -1, which is no button's index, and so ends in
        // the same error.
        if (!Overlay::Press(int(ParseInteger(path.substr(PANEL.size()), -1))))
            throw Failure(
                Format("no panel is open whose button {} can be pressed now", path.substr(PANEL.size())));
    } else {
        // A player couldn't reach an element behind such a panel either. While IsOpen is true, Top
        // isn't null, so its title can be read below.
        if (Overlay::IsOpen())
            throw Failure(
                Format("the panel \"{}\" is in front: press one of its buttons first, such as Panel/0",
                       Overlay::Top()->title));
        std::string why;
        if (!Ui::Press(path, why)) throw Failure(why);
    }
    RunUntilInputIsSeen();
}

void Key(Arguments& arguments) {
    const std::string given = arguments.Name("NAME"), name = Window::KeyName(given);
    if (name.empty())
        throw Failure(Format("there is no key \"{}\": the keys are called Escape, K, Left, F1 ...", given));
    // Both are sent before a frame runs; the frames then go on until neither is pending.
    Input::SendKey(name, true);
    Input::SendKey(name, false);
    RunUntilInputIsSeen();
}

void Debug(Arguments& arguments) {
    std::string_view label = arguments.Rest();
    if (!DebugGui::Press(label)) throw Failure(Format("there is no developer button \"{}\"", label));
    // A single frame without the test for a minimised game, unlike the commands that send input.
    Frame();
}

void SetClock(Arguments& arguments) {
    std::optional<DateTime> date = DateTime::ParseIso(arguments.Word("DATE"));
    if (!date) throw Failure("DATE must be a date such as 2026-05-01T12:00:00");
    // The clock is set in universal time, so the date is converted first.
    Clock::SetDate(date->ToUniversal());
}

void Dump(Arguments& arguments) {
    const std::string file = arguments.Name("FILE"), state = WriteJson(Host::State());
    std::ofstream written;
    if (file != "-") written.open(file);
    // One test covers two failures: a file that couldn't be opened rejects the output, and
    // std::endl flushes, so that a failed write shows here.
    if (!((file == "-" ? std::cout : written) << state << std::endl))
        throw Failure(file + " can't be written");
}

void Shot(Arguments& arguments) {
    const std::string file = arguments.Name("FILE");
    if (!Host::DrawNow()) throw Failure("this machine can't draw: the log says why");
    if (!Device::SaveScreenshot(file)) throw Failure(file + " can't be written");
}

void Record(Arguments& arguments) {
    // The old video is removed before the exception is thrown, so that a failed one isn't closed
    // and reported a second time. No new one is started in that case.
    const bool isWhole = !video || video->Close();
    video.reset();
    if (!isWhole) throw Failure("the video is incomplete: ffmpeg has failed");
    if (arguments.IsEmpty()) return;
    if (!Host::DrawNow()) throw Failure("this machine can't draw: the log says why");
    video.emplace(arguments.Name("FILE"), VIDEO_WIDTH, VIDEO_HEIGHT);
}

void Trace(Arguments& arguments) {
    // Throws if the running trace is incomplete; then no new one is started.
    FinishTrace();
    if (arguments.IsEmpty()) return;
    const std::string file = arguments.Name("FILE");
    trace.open(file);
    if (!trace) throw Failure(file + " can't be written");
}

struct Command {
    const char *name, *arguments, *help;
    // A plain function pointer, so the lambdas in the table can't capture anything. What has to
    // last beyond one command is kept in the variables above.
    void (*run)(Arguments&);
    bool clearsEvents = true;  // a later `until` finds only events since this command
};

// Commands that only observe keep the events: after `tap`, `shot` and `until`, the last still
// finds an event that the tap caused.
constexpr Command COMMANDS[] = {
    {"wait", "SECONDS", "let SECONDS pass", Wait},
    {"until", "EVENT [SECONDS]", "wait for an event; fail after SECONDS (default: 60)", Until, false},
    {"tap", "X Y", "tap the screen", Tap},
    {"drag", "X1 Y1 X2 Y2 [SECONDS]", "drag between two points, in SECONDS (default: 0.3)", Drag},
    {"down", "X Y", "put the finger down", [](Arguments& arguments) { Press(arguments.Place()); }},
    {"move", "X Y", "move the finger, or the mouse if no finger is down",
     [](Arguments& arguments) {
         Move(arguments.Place());
         RunUntilInputIsSeen();
     }},
    {"up", "", "lift the finger", [](Arguments&) { Release(); }},
    {"press", "PATH", "tap a UI element: Game/pauseButton, or Panel/0 for a dialog's first button",
     PressElement},
    {"key", "NAME", "press a key: Escape, K, Left", Key},
    {"debug", "LABEL", "press a developer button: Backstage", Debug},
    {"background", "", "minimise the game", [](Arguments&) { Host::SetInBackground(true); }},
    {"foreground", "", "restore the minimised game", [](Arguments&) { Host::SetInBackground(false); }},
    {"clock", "DATE", "set the date and time", SetClock, false},
    {"dump", "FILE", "write the state of the game to FILE as JSON; - prints it", Dump, false},
    {"shot", "FILE.png", "save a screenshot", Shot, false},
    {"record", "[FILE.mp4]", "record a video, until the next \"record\"; needs ffmpeg", Record, false},
    {"trace", "[FILE]", "write the state after each frame, a line each, until the next \"trace\"", Trace,
     false},
    {"quit", "", "exit", [](Arguments&) { Host::Quit(); }, false},
};

std::vector<Host::Command> gameCommands;

// Runs one of the game's own commands. False if there is none of that name.
bool RunGameCommand(const std::string& name, Arguments& arguments) {
    auto command = std::find_if(gameCommands.begin(), gameCommands.end(),
                                [&](const Host::Command& one) { return one.name == name; });
    if (command == gameCommands.end()) return false;
    recentEvents.clear();
    // All words go to the game's command, which has to judge itself whether there are too many.
    std::vector<std::string> words;
    while (!arguments.IsEmpty()) words.push_back(arguments.Word(""));
    if (std::string error = command->run(words); !error.empty()) throw Failure(error);
    RunUntilInputIsSeen();
    return true;
}

void Run(std::string_view line) {
    Arguments arguments(line);
    if (arguments.IsEmpty() || Trim(line).starts_with('#')) return;
    const std::string name = arguments.Word("");
    // The game's commands come first, so one with the name of a built-in command replaces it.
    if (RunGameCommand(name, arguments)) return;
    auto command = std::find_if(std::begin(COMMANDS), std::end(COMMANDS),
                                [&](const Command& one) { return one.name == name; });
    if (command == std::end(COMMANDS))
        throw Failure("unknown command " + name + ": --help lists all commands");
    // Cleared before the command runs, not after it, so that the events it causes remain for
    // `until`.
    if (command->clearsEvents) recentEvents.clear();
    command->run(arguments);
    // Tested only after the command has run: `tap 10 20 30` taps at (10, 20) and then fails.
    if (!arguments.IsEmpty()) throw Failure(Format("unexpected argument \"{}\"", arguments.Rest()));
}

// ----------------------------------------------------------------------------------------------- lines

class Lines {
public:
    // Doesn't own the file; Play closes it.
    explicit Lines(int file) : file(file) {}
    // The next line; none at the end of the file, or if the game has ended. With a window, the game goes on
    // while this waits for input. Throws Failure if the file can't be read.
    std::optional<std::string> Next() {
        std::size_t end;
        // A block may end within a line: after "a\nb", "a" is returned, and "b" stays in the
        // buffer until its line break arrives.
        while ((end = buffer.find('\n')) == std::string::npos) {
            if (!Signals::WaitToRead(file, Host::IsHeadless())) {
                // Not called through Frame, whose GameEnded would escape from Play, as no command
                // is running here. These frames therefore go neither into the video nor into the
                // trace.
                if (!Host::NextFrame()) return {};
                continue;
            }
            char block[4096];
            ssize_t got = read(file, block, sizeof(block));
            if (got < 0) throw Failure(std::strerror(errno));
            if (got > 0) {
                buffer.append(block, std::size_t(got));
            } else {
                // At the end of the file, an empty buffer means that no line is left. Otherwise
                // the remainder is returned as a line, and the next call ends here.
                if (buffer.empty()) return {};
                buffer += '\n';  // the last line may lack it
            }
        }
        std::string line = buffer.substr(0, end);
        buffer.erase(0, end + 1);
        return line;
    }

private:
    int file;
    std::string buffer;
};

}  // namespace

void Script::SetGameCommands(std::vector<Host::Command> commands) {
    gameCommands = std::move(commands);
}

void Script::PrintHelp() {
    std::cout << R"(
Script commands, one per line. Lines that begin with # are comments. X and Y are pixels from the bottom left
of the screen, which is 1080 high. A file runs until its first error; from standard input, each command gets
a reply: "ok", or "error: " and the reason. The exit status is 1 if a command has failed.

)";
    // Generic, as the two types of command have nothing in common but the names of these fields.
    auto tell = [](const auto& command) {
        constexpr std::size_t WIDTH = 32;
        std::string left = Format("  {} {}", command.name, command.arguments);
        // A left part that is too long for the column gets a line to itself. It is emptied, so
        // that the help text still starts in the column, one line below.
        if (left.size() >= WIDTH) std::cout << std::exchange(left, "") << "\n";
        left.resize(WIDTH, ' ');
        std::cout << left << command.help << "\n";
    };
    for (const Command& command : COMMANDS) tell(command);
    for (const Host::Command& command : gameCommands) tell(command);
}

void Script::Prepare() {
    recentEvents.clear();
    finger.reset();
    video.reset();
    trace.close();
    // Without this option no events are recorded, so the list doesn't grow during a normal game.
    if (Host::HasOption("script"))
        Host::AddObserver([](const std::string& event, const Json&) { recentEvents.push_back(event); });
}

std::string Script::Do(const std::string& line) {
    try {
        Run(line);
        return "";
    } catch (GameEnded) {
        return "";
    } catch (const std::exception& error) {
        // Catches more than Failure, so that an exception from the standard library also becomes
        // the command's error and doesn't end Play.
        return error.what();
    }
}

bool Script::Play(const std::string& name) {
    const bool answers = name == "-";
    const int file = answers ? STDIN_FILENO : open(name.c_str(), O_RDONLY | O_CLOEXEC);
    bool hasFailed = false;
    auto fail = [&](const std::string& error) {
        std::cerr << error << "\n";
        hasFailed = true;
    };
    try {
        // Thrown inside the block, so that a file that can't be opened is reported like one that
        // can't be read.
        if (file < 0) throw Failure(std::strerror(errno));
        Lines lines(file);
        for (int number = 1; !Host::IsOver() && (answers || !hasFailed); ++number) {
            const std::optional<std::string> line = lines.Next();
            if (!line) break;
            const std::string error = Do(*line);
            // Blank lines and comments get an "ok" too, so that replies match lines one to one.
            // std::endl flushes, as the sender may wait for the reply before it goes on.
            if (answers)
                std::cout << (error.empty() ? "ok" : "error: " + error) << std::endl;
            else if (!error.empty())
                fail(Format("{}:{}: {}: {}", name, number, *line, error));
            // Needed for standard input, where `fail` isn't called for a command's error.
            hasFailed |= !error.empty();
        }
    } catch (const Failure& error) {
        fail(Format("The script {} can't be read: {}", name, error.what()));
    }
    if (!answers && file >= 0) close(file);
    // Without an argument, these commands finish the files that are still being written.
    for (const char* command : {"record", "trace"})
        if (const std::string error = Do(command); !error.empty()) fail(name + ": " + error);
    return !hasFailed;
}
