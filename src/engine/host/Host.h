#pragma once
// The program around the game: the window or the headless run, its command line, what the device tells, and
// the events and the state that an observer sees.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Json.h"
#include "engine/host/Screen.h"

namespace Host {

// A command that only this game's scripts have.
struct Command {
    std::string name, arguments, help;
    std::function<std::string(const std::vector<std::string>& words)> run;  // answers what went wrong
};

struct Game {
    std::string name;                       // "Kestrev": the window's title, the user's folder
    std::string version;                    // for --version
    std::function<void()> start;            // makes the first objects
    std::function<void(Json& state)> dump;  // adds the game's own to the state ("level" and so on)
    std::function<void()> cantSave;         // once, when the player's data can't be written
    std::function<void()> wereDataDamaged;  // once, soon after the start
    std::vector<std::string> options;       // that the game reads itself, for HasOption and Option
    std::vector<Command> commands;
};

// Reads the command line, runs the game to its end and answers the exit status.
int Run(int argc, char** argv, const Game& game);

bool IsHeadless();
bool HasOption(std::string_view name);      // --debug
std::string Option(std::string_view name);  // --name VALUE
void Quit(int status = 0);                  // at the end of the frame; the first status holds
bool IsOver();

// One line of --events: {"time", "frame", "event": name, ...}. The last ones are also found after a crash.
void Report(std::string_view event, const Json& details = Json::object());
bool IsObserved();
// Hears every report, for `until` and for tests.
void AddObserver(std::function<void(const std::string& event, const Json& line)> observer);

// For work on another thread: the clock of a headless run stands for as long as somebody holds it.
std::shared_ptr<void> WorkOutside();

// False where there is no such thing, as in a headless run.
bool OpenAddress(const std::string& address);  // in the browser; https only
bool CopyText(const std::string& text);        // to the clipboard
bool Rumble(float strength, float seconds);    // of a game controller
void CallAttention();                          // lets the minimised window's entry flash
void ComeForward();                            // opens the minimised window

bool IsInBackground();              // minimised; no frames run then
void SetInBackground(bool hidden);  // the window and scripts tell it

// Full-screen panels of the device lie over the game and stop its time: engine/host/Overlay.h.

// --- The run in pieces, for tests: Begin, then frames and a player's commands, then End. Without --headless
// a window opens.
bool Begin(const std::vector<std::string>& arguments, const Game& game);
bool NextFrame();                            // a sixtieth of a second in a headless run; false: it is over
std::string Do(const std::string& command);  // a line of a script; answers what went wrong, or nothing
Json State();                                // what `dump` writes
bool DrawNow();                              // the picture of this moment; a headless run draws no other
int End();

}  // namespace Host
