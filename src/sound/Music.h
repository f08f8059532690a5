#pragma once
// The music of the game: one theme at a time. Who takes over comes in at the start of a phrase, who leaves
// fades. A duel's and a break's go on where they were; the menu's begins anew.

enum class Theme { Menu, Duel, Break };

void PlayMusic(Theme theme);
// The duel's theme has a part for each place: who comes there from elsewhere hears it from this bar on.
void PlayMusicOfPlace(int bar);
