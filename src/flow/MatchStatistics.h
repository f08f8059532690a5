#pragma once
// Counts matches, wins and losses, and sends analytics events when a match has begun and when it is decided.
// End runs before the handlers that set up the next match.

namespace MatchStatistics {
void Begin();
void End(bool isWon);
}  // namespace MatchStatistics
