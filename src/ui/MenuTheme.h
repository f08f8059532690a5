#pragma once
// The music of the rooms around the stage. Wherever the player comes from, it takes over.

#include "sound/AudioManager.h"

inline void PlayMenuTheme() {
    AudioManager::SetVolumeForSound("theme_menu_screen", 1);
    AudioManager::StopAudioWithKey("theme_main", 0);
    AudioManager::StopAudioWithKey("theme_result_screen", 0);
}
