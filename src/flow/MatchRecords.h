#pragma once
// Counts matches, wins and losses, and sends analytics events when a match has begun and when it is decided.
// The latter happens before other handlers go on to the next match.

namespace MatchRecords {
void Begin();
void End(bool isWon);
}  // namespace MatchRecords
