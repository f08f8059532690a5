#pragma once
// Plays the game's sounds by their keys (assets/sounds/sounds.json). Implemented by AudioManager: without
// one, these functions do nothing.

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class AudioSourceWrapper;

// Options for playing a sound once.
struct PlayOptions {
    float volume = 1, pitch = 1;
    Vector3 place{0};  // position in the match: pans the sound to the left or right
};

class Sounds {
public:
    using Action = std::function<void()>;
    using Wrapper = Ref<AudioSourceWrapper>;

    // --- Executed at the end of the frame. An empty key does nothing; an unknown one is logged once.
    static void PlayAudioWithKey(std::string_view key);
    static void PlayAudioWithKey(std::string_view key, Action callback);  // called when the sound has ended
    static void PlayAudioWithKey(std::string_view key, float volume);
    static void PlayAudioWithKey(std::string_view key, float volume, Action callback);
    static void Play(std::string_view key, const PlayOptions& how);
    static void PlaySingleAudioWithKey(std::string_view key);  // unless it is already playing
    // The same: a sound loops if its `loop` property says so.
    static void PlayLoopAudioWithKey(std::string_view key) { PlaySingleAudioWithKey(key); }
    // Stops the oldest sound with this key, after fading it out for `fade` seconds.
    static void StopAudioWithKey(std::string_view key, float fade);

    // --- Executed at once.
    static void SetVolumeForSound(const std::string& key, float volume);  // starts it if it isn't playing
    static void FadeSound(const std::string& key, float volume, float seconds);  // only if it is playing
    // Stops the sound after `duration` real seconds.
    static void PlaySoundForDuration(const std::string& key, float volume, float duration, float pitch,
                                     Action callback = {});
    static void StopAllSounds();
    static void StopLoops();      // also paused sounds, but not the music
    static void DisableVolume();  // switches music and sounds off
    static float GetMusicVolume();
    static Wrapper Playing(const std::string& key);  // returns the oldest sound with this key, or null
    // Pauses or resumes the sounds of the match. Music, and sounds that start during the pause, play on.
    static void SetIsMatchPaused(bool isPaused);
};
