#pragma once
// Plays the game's sounds by their keys (assets/sounds/sounds.json), and keeps the player's switches for
// music and sounds. All of the game's code goes through it; without the manager the static calls do nothing.

#include <set>

#include "utils/SingletonSceneBehaviour.h"

class AudioSourceWrapper;
class SoundDecorator;

// How a sound is played this once.
struct Manner {
    float volume = 1, pitch = 1;
    Vector3 place{0};  // in the match: each side is heard from where it stands
};

class AudioManager : public SingletonSceneBehaviour<AudioManager> {
public:
    using Action = std::function<void()>;
    FIELDS(AudioManager, SingletonSceneBehaviour<AudioManager>)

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
    static void StopLoops();      // but for the music
    static void DisableVolume();  // switches music and sounds off
    static float GetMusicVolume();

    // --- The player's switches; they are stored.
    static inline Event<bool> OnMusicChanged, OnSoundChanged;
    bool IsMusicEnabled() const { return isMusicEnabled; }
    bool IsSoundsEnabled() const { return isSoundsEnabled; }
    void SetIsMusicEnabled(bool isEnabled);
    void SetIsSoundsEnabled(bool isEnabled);
    void EnableMusic() { SetIsMusicEnabled(true); }
    void DisableMusic() { SetIsMusicEnabled(false); }
    void EnableSounds() { SetIsSoundsEnabled(true); }
    void DisableSounds() { SetIsSoundsEnabled(false); }

    bool IsPlaying(const std::string& key) const;
    static Ref<AudioSourceWrapper> Playing(const std::string& key);  // the oldest one, or none
    // What is heard of the match stands still with it. Music goes on, and so does what begins meanwhile.
    static void SetIsMatchPaused(bool isPaused);

    // --- Around adverts.
    void MuteSounds();  // music too
    void UnMuteSounds();
    void UnMuteMusic();

    void OnWake() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    using Wrapper = Ref<AudioSourceWrapper>;
    static constexpr const char *MUSIC_KEY = "Music", *SOUNDS_KEY = "Sounds";

    Ref<SoundDecorator> CoreManager() const;
    void RunQueue();
    bool CanSpeak(double waited) const;  // seconds
    bool IsDue(const std::string& key, const Action& callback = {});
    static void PlayLater(std::string_view key, std::function<void(AudioManager&, const std::string&)> play);
    Wrapper PlaySoundWithKey(const std::string& key, const Action& callback, Vector3 place = {});
    void PlaySoundWithKey(const std::string& key, float volume, const Action& callback);
    void StopSound(const std::string& key, float fade);
    void SetMusicEnable(bool isEnabled);
    void SetSoundsEnable(bool isEnabled);

    bool isMusicEnabled = true, isSoundsEnabled = true, isEnableManager = false;
    Dictionary<std::string, std::vector<Wrapper>> activeSounds;  // in the order in which they began
    std::vector<Action> actionQueue;
    std::set<std::string> begunNow;
    struct Line {
        Action say;
        double since;  // real time
    };
    std::vector<Line> lines;  // of the announcer, who says one after the other
};
