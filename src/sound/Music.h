#pragma once
// One music theme at a time: the old one fades out, the new one comes in at the start of a phrase. The match
// and break themes continue where they were; the menu theme starts from the beginning.

#include <vector>

enum class Theme { Menu, Duel, Break };

void PlayMusic(Theme theme);
// Plays the match theme. If the place has changed, the theme jumps to one of `bars`: the numbers of the bars
// that suit the new place. Each visit uses the next number in the list.
void PlayMusicOfPlace(const std::vector<int>& bars);
