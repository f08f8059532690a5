#pragma once
// The music of the game: one theme at a time. Who takes over comes in at the start of a phrase, who leaves
// fades. A duel's and a break's go on where they were; the menu's begins anew.

#include <vector>

enum class Theme { Menu, Duel, Break };

void PlayMusic(Theme theme);
// The duel's theme has parts that suit a place: who comes there from elsewhere hears it from one of these
// bars on, in turn.
void PlayMusicOfPlace(const std::vector<int>& bars);
