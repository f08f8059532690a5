#pragma once
// The music of the game: one theme at a time. A duel's and a break's take turns and go on where they were;
// the menu's begins anew.

#include "sound/AudioManager.h"

enum class Theme { Menu, Duel, Break };

inline void PlayMusic(Theme theme) {
    if (theme == Theme::Menu) {
        AudioManager::SetVolumeForSound("theme_menu_screen", 1);
        AudioManager::StopAudioWithKey("theme_main", 0);
        AudioManager::StopAudioWithKey("theme_result_screen", 0);
    } else {
        AudioManager::StopAudioWithKey("theme_menu_screen", 0);
        AudioManager::SetVolumeForSound("theme_main", theme == Theme::Duel);
        AudioManager::SetVolumeForSound("theme_result_screen", theme == Theme::Break);
    }
}
