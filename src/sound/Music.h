#pragma once
// Plays one music theme at a time. The match and break themes play on silently while the other one is heard,
// and come in at the start of a phrase. The menu theme stops both, and starts from the beginning.

#include <vector>

enum class Theme { Menu, Duel, Break };

void PlayMusic(Theme theme);
// Plays the match theme. If the place has changed, the theme jumps to one of `bars`: the numbers of the bars
// that suit the new place. Each visit uses the next number in the list.
void PlayMusicOfPlace(const std::vector<int>& bars);
