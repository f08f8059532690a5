#include "engine/host/Host.h"

#include <fcntl.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <random>
#include <thread>

#include "engine/audio/Audio.h"
#include "engine/audio/Speakers.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/host/Crash.h"
#include "engine/host/Files.h"
#include "engine/host/Http.h"
#include "engine/host/Overlay.h"
#include "engine/host/Preferences.h"
#include "engine/host/Reminders.h"
#include "engine/host/Script.h"
#include "engine/host/Signals.h"
#include "engine/host/Window.h"
#include "engine/input/Input.h"
#include "engine/render/Art.h"
#include "engine/render/ArtPreloader.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/ui/DebugGui.h"
#include "engine/ui/Widgets.h"

namespace {

using namespace std::chrono;

constexpr double HEADLESS_FRAME = 1.0 / 60;
constexpr double LONGEST_FRAME = 0.1;              // seconds that one frame may advance the game
constexpr double BACKGROUND_WAIT = 1;              // seconds between updates while minimised, at most
constexpr auto LONGEST_THREAD_WAIT = seconds(20);  // how long a headless frame waits for threads
constexpr double SAVE_EVERY = 5;

struct OptionInfo {
    const char *name, *value, *help;
};
constexpr OptionInfo OPTIONS[] = {
    {"headless", "", "run without a window or sound device, as fast as possible"},
    {"width", "N", "width of the headless screen, 1080 high: 1920 (default) to 2520"},
    {"profile", "DIR", "keep saves and logs in DIR; without it, a headless run keeps none"},
    {"seed", "N", "seed of the random number generator"},
    {"clock", "DATE", "start at this date and time, for example 2026-05-01T12:00:00"},
    {"script", "FILE", "run the commands in FILE; - reads them from standard input"},
    {"events", "FILE", "write every game event to FILE, one JSON object per line"},
    {"debug", "", "show developer buttons, and print the log to the terminal"},
    {"check-content", "", "load everything in assets/, print errors and exit"},
    {"version", "", "print the version and exit"},
    {"help", "", "print this help and exit"},
};

struct Run {
    Host::Game game;
    std::map<std::string, std::string, std::less<>> options;
    bool isHeadless = false, isDrawing = false, isOver = false, isInBackground = false,
         isWindowHidden = false;
    int status = 0;
    std::string temporaryProfile;
    std::ofstream events;
    std::vector<std::function<void(const std::string&, const Json&)>> observers;
    steady_clock::time_point lastFrame;
    double lastSave = 0;  // in real time
    std::shared_ptr<void> clockHold = std::make_shared<int>();
    double roundingError = 0;  // seconds by which the rounded frame times lag behind the clock
    int earlyFrames = 0;       // recent frames that came too early
    bool hasReportedSaveFailure = false, hasReportedDamage = false;
};
Run run;

// -------------------------------------------------------------------------------------------- command line

// Returns the error, or "".
std::string ReadOptions(const std::vector<std::string>& arguments) {
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        if (!argument.starts_with("--")) return "unexpected argument \"" + argument + "\"";
        const std::string name = argument.substr(2);
        auto known = std::find_if(std::begin(OPTIONS), std::end(OPTIONS),
                                  [&](const OptionInfo& option) { return option.name == name; });
        bool isGameOption =
            std::find(run.game.options.begin(), run.game.options.end(), name) != run.game.options.end();
        if (known == std::end(OPTIONS) && !isGameOption) return "unknown option " + argument;

        bool needsValue = known != std::end(OPTIONS) && *known->value;
        bool hasNext = i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
        if (needsValue && !hasNext) return argument + " needs a value: " + argument + " " + known->value;
        run.options[name] = needsValue || (isGameOption && hasNext) ? arguments[++i] : "";
    }
    if (Host::HasOption("seed") && Host::Option("seed").find_first_not_of("0123456789") != std::string::npos)
        return "--seed needs a whole number, not \"" + Host::Option("seed") + "\"";
    const double width = ParseNumber(Host::Option("width"));
    if (Host::HasOption("width") && !(width >= Host::SMALLEST_WIDTH && width <= Host::LARGEST_WIDTH))
        return Format("--width needs a number from {} to {}, not \"{}\"", Host::SMALLEST_WIDTH,
                      Host::LARGEST_WIDTH, Host::Option("width"));
    if (Host::HasOption("clock") && !DateTime::ParseIso(Host::Option("clock")))
        return "--clock needs a date such as 2026-05-01T12:00:00, not \"" + Host::Option("clock") + "\"";
    return "";
}

void PrintHelp() {
    std::cout << "Usage: " << ToLower(run.game.name) << " [OPTION]...\n\n";
    for (const OptionInfo& option : OPTIONS) {
        std::string left = std::string("  --") + option.name + " " + option.value;
        left.resize(20, ' ');
        std::cout << left << option.help << "\n";
    }
    Script::PrintHelp();
}

// Loads all content, including all drawings, and returns the number of errors.
int CheckContent() {
    int complaints = Resources::CheckAll();
    const std::vector<std::string> drawings = Resources::List("", ".svg");
    for (const std::string& file : drawings)
        if (!Art::Load(std::string_view(file).substr(0, file.size() - 4))) ++complaints;
    if (drawings.empty()) {
        std::cerr << Resources::PathOf("") << ": the folder has no drawings (*.svg)\n";
        ++complaints;
    }
    return complaints;
}

// ------------------------------------------------------------------------------------------------ beginning

// The assets folder is beside the program or in a folder above it.
std::string FindAssets() {
    std::error_code error;
    auto folder = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
    for (;; folder = folder.parent_path()) {
        if (std::filesystem::is_directory(folder / "assets", error)) return folder / "assets";
        if (folder == folder.parent_path()) return "assets";
    }
}

// Shows an error in the terminal and in a message box, before the game ends. As the box waits for the player,
// the data folder is released first, and signals end the game at once.
void Complain(const std::string& why) {
    std::cerr << why << "\n";
    Files::LockFolder("");
    Signals::RestoreDefaults();
    if (!run.isHeadless) Window::ShowMessage(run.game.name, why);
}

// Opens /dev/null for standard streams that are closed. Otherwise the next file opened would take the place
// of one, and messages would be written into that file.
void FillStandardStreams() {
    int file = open("/dev/null", O_RDWR);
    while (file >= 0 && file <= STDERR_FILENO) file = open("/dev/null", O_RDWR);
    if (file >= 0) close(file);
}

// Opens the player's data. False if they can't be read or if another instance of the game uses them, as each
// would overwrite what the other one saves.
bool OpenProfile() {
    std::string name = ToLower(run.game.name);
    if (Host::HasOption("profile")) {
        Files::SetUserFolder(Host::Option("profile"));
    } else if (run.isHeadless) {
        std::error_code isMissing;
        std::filesystem::path folder = std::filesystem::temp_directory_path(isMissing);
        if (isMissing) folder = "/tmp";
        std::string pattern = folder / (name + "-XXXXXX");
        if (mkdtemp(pattern.data())) run.temporaryProfile = pattern;
        Files::SetUserFolder(pattern);
    } else {
        Files::SetUserFolder(std::filesystem::path(Files::UserFolder()).parent_path() / name);
    }
    if (!Files::LockFolder(Files::UserFolder())) {
        Complain(Format("{} is running already. Look for its window. (The player's data are in {}.)",
                        run.game.name, Files::UserFolder()));
        return false;
    }
    Crash::InstallHandler(run.game.name + " " + run.game.version, Files::UserFolder() + "/crash.txt");
    const std::string log = Files::UserFolder() + "/log";
    std::error_code ignored;  // there is no log at the first start
    std::filesystem::rename(log + ".txt", log + ".last.txt", ignored);
    Log::SetFile(log + ".txt");
    // If player.json is a symbolic link, it stays one: its target is written.
    const std::string data = Files::UserFolder() + "/player.json",
                      real = std::filesystem::weakly_canonical(data, ignored);
    const std::string unreadable = Preferences::Open(real.empty() ? data : real);
    if (!unreadable.empty())
        Complain(
            Format("{} can't read the player's data in {}. They may belong to another user, or the disk has "
                   "failed. Nothing was changed.",
                   run.game.name, unreadable));
    return unreadable.empty();
}

// A headless run has a fixed seed, date and time zone, so that it can be repeated.
void SeedRandomAndClock() {
    std::uint64_t seed = run.isHeadless ? 1 : std::random_device()();
    if (Host::HasOption("seed"))
        seed = std::uint64_t(std::strtoull(Host::Option("seed").c_str(), nullptr, 10));
    Random().Seed(seed);
    CosmeticRandom().Seed(~seed);
    Log::Info("{} {}, seed {}", run.game.name, run.game.version, seed);

    Clock::Reset();
    if (run.isHeadless) {
        Clock::SetTimeZone(TimeSpan());
        Clock::SetDate(DateTime(2026, 1, 1, 12));
    }
    if (Host::HasOption("clock")) Clock::SetDate(DateTime::ParseIso(Host::Option("clock"))->ToUniversal());
}

// False for a headless run or with --profile: these leave the player's desktop reminders alone.
bool HasDefaultProfile() {
    return !run.isHeadless && !Host::HasOption("profile");
}

void AddWorkToFrames() {
    static bool isAdded = false;  // work can't be removed, so it is added only once
    if (std::exchange(isAdded, true)) return;
    Scene::AddWork(Scene::Phase::Layout, 1000, DebugGui::Run);
    Scene::AddWork(Scene::Phase::Sounds, 1000, [] { Audio::Step(Clock::UnscaledDeltaTime()); });
}

// Exit handler. If the display server is gone, the library that talks to it calls exit: the data can still be
// saved, but a normal shutdown isn't possible any more.
void EndWithoutDisplay() {
    if (run.game.name.empty()) return;  // the game has ended normally
    Preferences::Save();
    std::_Exit(1);
}

bool OpenWindow() {
    std::string error = Window::Open(run.game.name, FindAssets() + "/icon.png");
    if (error.empty()) {
        Host::SetWindowSize(Window::Size());
        run.isDrawing = Device::Start(int(Window::Size().x), int(Window::Size().y), false, Window::Handle());
        if (!run.isDrawing) error = "it needs OpenGL ES 3.0. Update the graphics driver";
    }
    if (!error.empty()) {
        Complain(run.game.name + " can't start: " + error + ".");
        Window::Close();
        return false;
    }
    std::atexit(EndWithoutDisplay);
    Device::DrawFrame();  // something to see while the game loads
    return true;
}

// ------------------------------------------------------------------------------------------------- the frame

// Seconds since the last frame, rounded to whole refresh intervals of the display, as that is how long a
// frame stays visible. The rounding error is corrected little by little.
double MeasureFrame() {
    const double perFrame = Window::SecondsPerFrame();
    auto now = steady_clock::now();
    // Limits the frame rate if vertical sync doesn't, because it is off or the window is covered. Only a
    // series of early frames is a sign of that: a single one may just follow a late frame.
    auto after = [&](double frames) {
        return run.lastFrame + duration_cast<steady_clock::duration>(duration<double>(perFrame * frames));
    };
    run.earlyFrames = now < after(0.8) ? run.earlyFrames + 1 : run.earlyFrames * 9 / 10;
    auto earliest = after(run.earlyFrames > 10 ? 1 : 0.8);
    if (now < earliest) {
        std::this_thread::sleep_until(earliest);
        now = steady_clock::now();
    }
    const double measured = duration<double>(now - run.lastFrame).count();
    run.lastFrame = now;
    const double rounded = std::round(measured / perFrame) * perFrame;
    if (rounded == 0 || std::abs(measured - rounded) > perFrame / 4)
        return measured;  // not at the display's rate
    run.roundingError += measured - rounded;
    const double correction = run.roundingError * 0.1;
    run.roundingError -= correction;
    return rounded + correction;
}

void SampleInput() {
    Input::Sample();
    Overlay::CaptureInput();
    DebugGui::CaptureInput();
    Ui::DispatchTouches();
}

void RunFrame(double seconds) {
    double stalled = std::max(0.0, seconds - LONGEST_FRAME);
    if (stalled > 0) Clock::AdvanceRealTime(stalled);
    Http::Pump();
    Overlay::Step(seconds);
    Scene::Frame frame;
    frame.realSeconds = seconds - stalled;
    frame.input = SampleInput;
    if (run.isDrawing && !run.isHeadless) frame.draw = Device::DrawFrame;
    Scene::RunFrame(frame);
}

void PassInBackground(double seconds) {
    Clock::AdvanceRealTime(seconds);
    Http::Pump();
    Reminders::Step();
}

void ProcessWindowEvents() {
    if (run.isInBackground) Window::WaitForEvent(BACKGROUND_WAIT);
    Window::Poll();
    if (Window::IsClosing()) Host::Quit();
    if (std::exchange(run.isWindowHidden, Window::IsHidden()) != Window::IsHidden())
        Host::SetInBackground(run.isWindowHidden);
    if (Vector2 size = Window::Size(); size != Host::WindowSize()) {
        Host::SetWindowSize(size);
        if (run.isDrawing) Device::Resize(int(size.x), int(size.y));
    }
}

}  // namespace

// ----------------------------------------------------------------------------------------------------- runs

int Host::Run(int argc, char** argv, const Game& game) {
    FillStandardStreams();
    if (!Begin({argv + 1, argv + argc}, game)) return run.status;
    if (HasOption("script")) {
        if (!Script::Play(Option("script")) && run.status == 0) run.status = 1;
    } else if (!run.isHeadless) {
        while (NextFrame()) continue;
    }
    return End();
}

bool Host::Begin(const std::vector<std::string>& arguments, const Game& game) {
    run = {};
    run.game = game;
    Script::SetGameCommands(game.commands);
    std::string error = ReadOptions(arguments);
    if (!error.empty()) {
        std::cerr << ToLower(game.name) << ": " << error << ". See --help.\n";
        run.status = 2;
        return false;
    }
    Resources::SetRoot(FindAssets());
    if (HasOption("help")) return PrintHelp(), false;
    if (HasOption("version")) return std::cout << game.name << " " << game.version << "\n", false;
    if (HasOption("check-content")) {
        int complaints = CheckContent();
        std::cerr << (complaints ? "Errors in the content: " + ToText(complaints) + "\n"
                                 : "No errors in the content\n");
        run.status = complaints ? 1 : 0;
        return false;
    }

    run.isHeadless = HasOption("headless");
    if (!Files::Exists(Resources::PathOf(""))) {
        Complain(game.name + " can't find its folder \"assets\". Put it next to the program.");
        run.status = 1;
        return false;
    }
    const double width = HasOption("width") ? ParseNumber(Option("width")) : SMALLEST_WIDTH;
    SetWindowSize({float(width), SCREEN_HEIGHT});
    Log::SetQuiet(run.isHeadless || !HasOption("debug"));
    if (HasOption("events")) {
        std::error_code ignored;  // any error shows when the file is opened
        std::filesystem::create_directories(std::filesystem::path(Option("events")).parent_path(), ignored);
        run.events.open(Option("events"));
        if (!run.events) {
            std::cerr << "The events can't be written to " << Option("events") << "\n";
            run.status = 1;
            return false;
        }
    }
    Signals::Listen();
    if (!OpenProfile()) {
        run.status = 1;
        return false;
    }
    SeedRandomAndClock();
    if (!run.isHeadless && !OpenWindow()) {
        run.status = 1;
        return false;
    }
    if (HasDefaultProfile()) Reminders::CancelInDesktopSession();
    Input::Clear();
    Input::SetIsMouse(!run.isHeadless);
    Audio::Start(run.isHeadless);
    AddWorkToFrames();
    Script::Prepare();
    if (game.start && !TryRun("starting the game", game.start)) Quit(1);
    run.lastFrame = steady_clock::now();
    return true;
}

// Waits for servers and other threads before each frame of a headless run. Otherwise its virtual clock would
// run ahead of them.
static void WaitForOtherThreads() {
    Http::WaitForResponses();
    const auto end = steady_clock::now() + LONGEST_THREAD_WAIT;
    while (run.clockHold.use_count() > 1 && steady_clock::now() < end)
        std::this_thread::sleep_for(microseconds(100));
}

bool Host::NextFrame() {
    if (Signals::IsQuitRequested()) Quit();
    if (run.isHeadless) WaitForOtherThreads();
    if (!run.isHeadless) ProcessWindowEvents();
    if (run.isOver) return false;
    double seconds = run.isHeadless ? HEADLESS_FRAME : MeasureFrame();
    if (run.isInBackground)
        PassInBackground(seconds);
    else
        RunFrame(seconds);
    Preferences::OnFrameEnd();
    if (run.isHeadless) Preferences::FinishWriting();  // otherwise the virtual clock runs ahead of the disk
    run.events.flush();
    if (const double now = Clock::RealTime(); now - run.lastSave > SAVE_EVERY) {
        run.lastSave = now;
        // A headless run is saved only when the game itself asks for it, so that a killed run leaves the same
        // data on any machine.
        if (!run.isHeadless) Preferences::SaveAsync();
        if (!Preferences::CanSave() && !std::exchange(run.hasReportedSaveFailure, true) &&
            run.game.onSaveFailed)
            TryRun("the notice that saving failed", run.game.onSaveFailed);
        if (Preferences::WereDamaged() && !std::exchange(run.hasReportedDamage, true) &&
            run.game.onDataDamaged)
            TryRun("the notice about damaged data", run.game.onDataDamaged);
    }
    return !run.isOver;
}

int Host::End() {
    run.isOver = true;  // first, as the panels' callbacks check it
    Overlay::CloseAll();
    Scene::Close();
    ArtPreloader::End();
    if (!Preferences::Save() && run.status == 0) run.status = 1;
    Http::Stop();
    Audio::Stop();
    if (run.isDrawing) Device::Stop();
    if (!run.isHeadless) Window::Close();
    if (HasDefaultProfile()) Reminders::ScheduleInDesktopSession();
    Reminders::CancelAll();
    if (run.events.is_open() && !run.events.flush()) {
        std::cerr << Option("events") << " is incomplete: the last events couldn't be written\n";
        if (run.status == 0) run.status = 1;
    }
    run.events.close();
    Log::SetFile("");
    Files::LockFolder("");
    if (!run.temporaryProfile.empty()) {
        std::error_code ignored;
        std::filesystem::remove_all(run.temporaryProfile, ignored);
    }
    Signals::RestoreDefaults();
    int status = run.status;
    run = {};
    return status;
}

void Host::Quit(int status) {
    if (!run.isOver) run.status = status;
    run.isOver = true;
}

bool Host::IsOver() {
    return run.isOver;
}

std::shared_ptr<void> Host::HoldVirtualClock() {
    return run.clockHold;
}

bool Host::DrawNow() {
    if (!run.isDrawing && run.isHeadless)
        run.isDrawing = Device::Start(int(WindowSize().x), int(WindowSize().y), true);
    if (run.isDrawing) Device::DrawFrame();
    return run.isDrawing;
}

std::string Host::Do(const std::string& command) {
    return Script::Do(command);
}

// --------------------------------------------------------------------------------------------------- device

bool Host::IsHeadless() {
    return run.isHeadless;
}
bool Host::HasOption(std::string_view name) {
    return run.options.find(name) != run.options.end();
}
std::string Host::Option(std::string_view name) {
    auto found = run.options.find(name);
    return found == run.options.end() ? "" : found->second;
}

bool Host::OpenInBrowser(const std::string& address) {
    if (Http::SchemeOf(address) != "https") {
        Log::Warning("an address wasn't opened: only https is allowed");
        return false;
    }
    return !run.isHeadless && Window::OpenInBrowser(address);
}
bool Host::CopyToClipboard(const std::string& text) {
    return !run.isHeadless && Window::CopyToClipboard(text);
}
bool Host::Rumble(float strength, float seconds) {
    return !run.isHeadless && Window::Rumble(strength, seconds);
}
void Host::RequestAttention() {
    if (!run.isHeadless) Window::RequestAttention();
}
void Host::BringToFront() {
    if (!run.isHeadless) Window::BringToFront();
}

bool Host::IsInBackground() {
    return run.isInBackground;
}
void Host::SetInBackground(bool hidden) {
    if (hidden == run.isInBackground) return;
    run.isInBackground = hidden;
    if (hidden) {
        Input::CancelTouches();
        Scene::NotifyFocus(false);
        Scene::NotifyPause(true);
        Preferences::Save();
    } else {
        Scene::NotifyPause(false);
        Scene::NotifyFocus(true);
    }
    Audio::Suspend(hidden);
}

// ----------------------------------------------------------------------------------------------- observers

// Game time in seconds, without the rounding errors of adding up frames.
static double RoundedGameTime() {
    return std::round(Clock::GameTime() * 10'000) / 10'000;
}

bool Host::IsObserved() {
    return run.events.is_open() || !run.observers.empty();
}

void Host::AddObserver(std::function<void(const std::string&, const Json&)> observer) {
    run.observers.push_back(std::move(observer));
}

void Host::Report(std::string_view event, const Json& details) {
    Crash::RecordEvent(event, details);
    if (!IsObserved()) return;
    Json line{{"time", RoundedGameTime()}, {"frame", Clock::FrameCount()}, {"event", event}};
    line.update(details);
    if (run.events.is_open()) run.events << WriteJson(line) << '\n';
    for (const auto& observer : run.observers) observer(std::string(event), line);
}

Json Host::State() {
    Json state{
        {"time", RoundedGameTime()}, {"paused", Clock::TimeScale() == 0}, {"timeScale", Clock::TimeScale()},
        {"screens", Json::array()},  {"popups", Json::array()},           {"camera", nullptr},
        {"level", nullptr},          {"sounds", Json::array()},           {"ui", Ui::Dump()}};
    if (Ref<Camera> camera = Camera::Main())
        state["camera"] = {
            {"x", camera->Position().x}, {"y", camera->Position().y}, {"size", camera->OrthographicSize()}};
    if (const OverlayPanel* panel = Overlay::Top()) {
        state["panel"] = {{"kind", ToLower(ToText(panel->kind))},
                          {"title", panel->title},
                          {"message", panel->message},
                          {"buttons", panel->buttons},
                          {"seconds", Overlay::SecondsLeft()}};
    }
    for (const Voice& voice : Audio::AudibleVoices())
        state["sounds"].push_back({{"run", voice.run},
                                   {"file", std::filesystem::path(voice.file).stem().string()},
                                   {"position", voice.position},
                                   {"volume", voice.volume},
                                   {"pitch", voice.pitch},
                                   {"pan", voice.pan}});
    if (run.game.dump) TryRun("describing the game's state", [&] { run.game.dump(state); });
    return state;
}
