#pragma once
// Implements Sounds, and stores the player's settings for music and sounds.

#include <set>

#include "sound/Sounds.h"
#include "utils/SingletonSceneBehaviour.h"

class SoundDecorator;

class AudioManager : public SingletonSceneBehaviour<AudioManager>, public Sounds {
public:
    FIELDS(AudioManager, SingletonSceneBehaviour<AudioManager>)

    // --- The player's settings; they are stored.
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

    // --- While an ad is shown.
    void MuteSounds();  // music too
    void UnMuteSounds();
    void UnMuteMusic();

    void OnWake() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    friend class Sounds;
    static constexpr const char *MUSIC_KEY = "Music", *SOUNDS_KEY = "Sounds";

    Ref<SoundDecorator> CoreManager() const;
    void RunQueue();
    bool CanAnnouncerSpeak(double waited) const;  // waited: seconds since the line was requested
    bool TryAddToFrame(const std::string& key, const Action& callback = {});
    void QueueAnnouncement(const std::string& key, const Action& callback);
    static void PlayLater(std::string_view key, std::function<void(AudioManager&, const std::string&)> play);
    Wrapper PlaySoundWithKey(const std::string& key, const Action& callback, Vector3 place = {});
    void PlaySoundWithKey(const std::string& key, float volume, const Action& callback);
    void StopSound(const std::string& key, float fade);
    void SetMusicEnable(bool isEnabled);
    void SetSoundsEnable(bool isEnabled);

    bool isMusicEnabled = true, isSoundsEnabled = true, isEnableManager = false, isMatchPaused = false;
    Dictionary<std::string, std::vector<Wrapper>> activeSounds;  // in the order in which they began
    std::vector<Action> actionQueue;
    std::set<std::string> startedThisFrame;
    struct Line {
        Action say;
        double requestTime;  // real time of the request
    };
    std::vector<Line> announcerQueue;
    Dictionary<std::string, double> lastRequested;  // real time of each line's last request
};
