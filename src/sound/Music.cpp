/*
 * Switches the match and break themes by volume and position. PlayMusic silences one and brings in
 * the other; PlayMusicOfPlace calls it first, and then moves the match theme to a chosen bar. Both
 * share a counter of changes, so that a jump still waiting for its fade is dropped if another call
 * came in between.
 */
#include "sound/Music.h"

#include <cmath>
#include <map>
#include <utility>

#include "sound/AudioManager.h"
#include "sound/AudioSourceWrapper.h"

static constexpr float FADE = 0.5f;                                            // seconds
static constexpr float DUEL_BAR = 4 * 60 / 118.f, BREAK_BAR = 4 * 60 / 100.f;  // seconds per four-beat bar
static constexpr float DUEL_PHRASE = 4 * DUEL_BAR, BREAK_PHRASE = 8 * BREAK_BAR;

// Starts a theme, or makes it audible again. A theme that kept playing at volume 0 jumps back to the start of
// the phrase.
static void StartAtPhrase(const char* key, float phrase) {
    // With a phrase of 8.1 s, a silent theme at 20 s goes back to 16.3 s, after two whole phrases.
    if (Ref<AudioSourceWrapper> music = Sounds::Playing(key); music && music->Volume() == 0)
        music->Source()->SetPosition(phrase * std::floor(music->Time() / phrase));
    Sounds::SetVolumeForSound(key, 1);
}

static int changes = 0;

void PlayMusic(Theme theme) {
    ++changes;
    if (theme == Theme::Menu) {
        Sounds::SetVolumeForSound("theme_menu_screen", 1);
        Sounds::StopAudioWithKey("theme_main", FADE);
        Sounds::StopAudioWithKey("theme_result_screen", FADE);
        return;
    }
    const bool isDuel = theme == Theme::Duel;
    Sounds::StopAudioWithKey("theme_menu_screen", FADE);
    Sounds::FadeSound(isDuel ? "theme_result_screen" : "theme_main", 0, FADE);
    if (isDuel)
        StartAtPhrase("theme_main", DUEL_PHRASE);
    else
        StartAtPhrase("theme_result_screen", BREAK_PHRASE);
}

static void GoTo(int bar) {
    // Bars count from 0: bar 8 begins at about 16.3 s.
    if (Ref<AudioSourceWrapper> music = Sounds::Playing("theme_main"))
        music->Source()->SetPosition(float(bar) * DUEL_BAR);
    Sounds::SetVolumeForSound("theme_main", 1);
}

void PlayMusicOfPlace(const std::vector<int>& bars) {
    static std::vector<int> last;
    static std::map<std::vector<int>, std::size_t> visits;
    Ref<AudioSourceWrapper> music = Sounds::Playing("theme_main");
    // Must be read before PlayMusic, which makes the theme audible again.
    const bool isNew = std::exchange(last, bars) != bars || !music, isHeard = music && music->Volume() > 0;
    PlayMusic(Theme::Duel);
    if (!isNew || bars.empty()) return;
    // For bars {8, 24}, successive visits go to 8, 24, 8 and so on.
    const int bar = bars[visits[bars]++ % bars.size()];
    if (!isHeard) return GoTo(bar);
    Sounds::FadeSound("theme_main", 0, FADE);
    AudioManager::Instance()->StartRoutine([bar, now = changes]() -> Routine {
        co_await RealSeconds(FADE);
        if (changes == now) GoTo(bar);
    });
}
