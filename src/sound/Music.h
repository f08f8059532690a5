#pragma once
// One music theme at a time: the old one fades out, the new one comes in at the start of a phrase. The match
// and break themes continue where they were; the menu theme starts from the beginning.

#include <vector>

enum class Theme { Menu, Duel, Break };

void PlayMusic(Theme theme);
// Plays the match theme. In a new place, jumps to one of `bars`, which suit the place: each visit uses the
// next one.
void PlayMusicOfPlace(const std::vector<int>& bars);
