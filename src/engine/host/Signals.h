#pragma once
// SIGTERM, SIGINT and SIGHUP end the game in the normal way, with everything saved.

namespace Signals {
void Listen();           // starts handling them; a second one of the same kind ends the game at once
void RestoreDefaults();  // from now on the first signal ends the game at once
bool IsQuitRequested();  // true if one of these signals came since Listen
// Waits until the file can be read. False if a signal came first, or if `block` is false and there is nothing
// to read yet.
bool WaitToRead(int file, bool block);
}  // namespace Signals
