#include "sound/Music.h"

#include <cmath>
#include <map>
#include <utility>

#include "sound/AudioManager.h"
#include "sound/AudioSourceWrapper.h"

static constexpr float FADE = 0.5f;                                            // seconds
static constexpr float DUEL_BAR = 4 * 60 / 118.f, BREAK_BAR = 4 * 60 / 100.f;  // four beats
static constexpr float DUEL_PHRASE = 4 * DUEL_BAR, BREAK_PHRASE = 8 * BREAK_BAR;

// It has played on unheard.
static void ComeIn(const char* key, float phrase) {
    if (Ref<AudioSourceWrapper> music = AudioManager::Playing(key); music && music->Volume() == 0)
        music->Source()->SetPosition(phrase * std::floor(music->Time() / phrase));
    AudioManager::SetVolumeForSound(key, 1);
}

static int changes = 0;

void PlayMusic(Theme theme) {
    ++changes;
    if (theme == Theme::Menu) {
        AudioManager::SetVolumeForSound("theme_menu_screen", 1);
        AudioManager::StopAudioWithKey("theme_main", FADE);
        AudioManager::StopAudioWithKey("theme_result_screen", FADE);
        return;
    }
    const bool isDuel = theme == Theme::Duel;
    AudioManager::StopAudioWithKey("theme_menu_screen", FADE);
    AudioManager::FadeSound(isDuel ? "theme_result_screen" : "theme_main", 0, FADE);
    if (isDuel)
        ComeIn("theme_main", DUEL_PHRASE);
    else
        ComeIn("theme_result_screen", BREAK_PHRASE);
}

static void GoTo(int bar) {
    if (Ref<AudioSourceWrapper> music = AudioManager::Playing("theme_main"))
        music->Source()->SetPosition(float(bar) * DUEL_BAR);
    AudioManager::SetVolumeForSound("theme_main", 1);
}

void PlayMusicOfPlace(const std::vector<int>& bars) {
    static std::vector<int> last;
    static std::map<std::vector<int>, std::size_t> visits;
    Ref<AudioSourceWrapper> music = AudioManager::Playing("theme_main");
    const bool isNew = std::exchange(last, bars) != bars || !music, isHeard = music && music->Volume() > 0;
    PlayMusic(Theme::Duel);
    if (!isNew || bars.empty()) return;
    const int bar = bars[visits[bars]++ % bars.size()];
    if (!isHeard) return GoTo(bar);
    AudioManager::FadeSound("theme_main", 0, FADE);
    AudioManager::Instance()->StartRoutine([bar, now = changes]() -> Routine {
        co_await RealSeconds(FADE);
        if (changes == now) GoTo(bar);
    });
}
