#pragma once
// How all of the game plays its sounds: by their keys (assets/sounds/sounds.json). The AudioManager does it;
// without one these calls do nothing.

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class AudioSourceWrapper;

// How a sound is played this once.
struct Manner {
    float volume = 1, pitch = 1;
    Vector3 place{0};  // in the match: each side is heard from where it stands
};

class Sounds {
public:
    using Action = std::function<void()>;
    using Wrapper = Ref<AudioSourceWrapper>;

    // --- At the end of the frame. An empty key does nothing; a missing sound is logged once.
    static void PlayAudioWithKey(std::string_view key);
    static void PlayAudioWithKey(std::string_view key, Action callback);  // told when it has ended
    static void PlayAudioWithKey(std::string_view key, float volume);
    static void PlayAudioWithKey(std::string_view key, float volume, Action callback);
    static void Play(std::string_view key, const Manner& how);
    static void PlaySingleAudioWithKey(std::string_view key);  // unless it sounds already
    static void PlayLoopAudioWithKey(std::string_view key) { PlaySingleAudioWithKey(key); }
    static void StopAudioWithKey(std::string_view key, float fade);  // the oldest one; in so many seconds

    // --- At once.
    static void SetVolumeForSound(const std::string& key, float volume);  // starts it when it doesn't sound
    static void FadeSound(const std::string& key, float volume, float seconds);  // only what sounds
    // For so many real seconds.
    static void PlaySoundForDuration(const std::string& key, float volume, float duration, float pitch,
                                     Action callback = {});
    static void StopAllSounds();
    static void StopLoops();      // and what a pause holds; not the music
    static void DisableVolume();  // switches music and sounds off
    static float GetMusicVolume();
    static Wrapper Playing(const std::string& key);  // the oldest one, or none
    // What is heard of the match stands still with it. Music goes on, and so does what begins meanwhile.
    static void SetIsMatchPaused(bool isPaused);
};
