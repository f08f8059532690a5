#pragma once
// Runs the game in a window or headless: command line, main loop, services of the desktop, and the events and
// state that scripts and tests observe.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Json.h"
#include "engine/host/Screen.h"

namespace Host {

// A script command that the game adds to the general ones.
struct Command {
    std::string name, arguments, help;
    std::function<std::string(const std::vector<std::string>& words)> run;  // returns the error, or ""
};

struct Game {
    std::string name;                       // "Kestrev": window title and name of the data folder
    std::string version;                    // for --version
    std::function<void()> start;            // makes the first objects
    std::function<void(Json& state)> dump;  // adds the game's part of the state: "level" and so on
    std::function<void()> onSaveFailed;     // called once, if the player's data can't be saved
    std::function<void()> onDataDamaged;    // called once after the start, if the data were damaged
    std::vector<std::string> options;       // the game's own command line options
    std::vector<Command> commands;
};

// Reads the command line, runs the game until it ends, and returns the exit status.
int Run(int argc, char** argv, const Game& game);

bool IsHeadless();
bool HasOption(std::string_view name);      // --debug
std::string Option(std::string_view name);  // --name VALUE
void Quit(int status = 0);                  // after this frame; later calls don't change the status
bool IsOver();

// Reports an event: one line of the --events file, {"time", "frame", "event": name, ...}. A crash report
// contains the last ones.
void Report(std::string_view event, const Json& details = Json::object());
bool IsObserved();
// The observer is called for each event. Used by the script command `until` and by tests.
void AddObserver(std::function<void(const std::string& event, const Json& line)> observer);

// For work on another thread: while the returned pointer is held, a headless run waits before its next frame.
// Otherwise its virtual clock would run ahead of the work.
std::shared_ptr<void> HoldVirtualClock();

// Desktop services. They do nothing in a headless run. False means that the desktop can't do it.
bool OpenInBrowser(const std::string& address);  // https only
bool CopyToClipboard(const std::string& text);
bool Rumble(float strength, float seconds);  // vibrates all game controllers; strength: 0 to 1
void RequestAttention();                     // flashes the minimised window's taskbar entry
void BringToFront();                         // restores the minimised window

bool IsInBackground();              // minimised; no frames run then
void SetInBackground(bool hidden);  // called when the window is minimised or restored, and by scripts

// For panels above the game, such as messages and ads, see engine/host/Overlay.h.

// --- Running the game step by step, for tests: Begin, then NextFrame and Do, then End. Opens a window unless
// --headless is given.
bool Begin(const std::vector<std::string>& arguments, const Game& game);
bool NextFrame();                            // lasts 1/60 s in a headless run; false if the game has ended
std::string Do(const std::string& command);  // runs a script command; returns the error, or ""
Json State();                                // the state that the script command `dump` writes
bool DrawNow();                              // draws a frame now, which a headless run doesn't do by itself
int End();

}  // namespace Host
