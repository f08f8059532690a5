#pragma once
// The player's counts, and what analytics learn of each match: as soon as it has begun, and as soon as it is
// decided. The end is told before anybody moves on to the next match.

namespace MatchRecords {
void Begin();
void End(bool isWon);
}  // namespace MatchRecords
