#pragma once
// The sound service: plays sounds by key, clip or SoundConfig, limits their number, and mutes or pauses them.
// Game code calls AudioManager instead.

#include "framework/startup/InitializableService.h"
#include "sound/AudioSourceWrapper.h"
#include "sound/SoundDictionaryProvider.h"
#include "utils/SingletonSceneBehaviour.h"

class SoundDecorator : public SingletonSceneBehaviour<SoundDecorator>, public IInitializableService {
public:
    using Wrapper = Ref<AudioSourceWrapper>;
    using Callback = AudioSourceWrapper::Callback;  // called when the sound has ended or was stopped
    using Action = std::function<void()>;
    FIELDS(SoundDecorator, SingletonSceneBehaviour<SoundDecorator>, sourceWrapperBlueprint, maxSoundsCount,
           silenceNoSoundExceptions)

    // --- The available sounds.
    SoundDictionaryProvider& Sounds() { return soundDictionaryProvider; }

    // --- Playing. Returns null if there is no such sound.
    Wrapper Play(const std::string& key, Vector3 position = {}, Callback callback = {});
    Wrapper Play(const Ref<AudioClip>& clip, Vector3 position = {}, Callback callback = {});
    Wrapper Play(const std::shared_ptr<SoundConfig>& config, Vector3 position = {}, Callback callback = {});
    // Fades in from silence to targetVolume; the duration is in real seconds.
    Wrapper PlayWithFade(const std::string& key, float targetVolume, float duration, Callback callback = {});
    Wrapper PlayWithFade(const Ref<AudioClip>& clip, float targetVolume, float duration,
                         Callback callback = {});
    Wrapper PlayWithFade(const std::shared_ptr<SoundConfig>& config, float targetVolume, float duration,
                         Callback callback = {});
    // Adds a sound and plays it. If the key is taken, plays the existing sound instead.
    template <class Sound>  // a clip or a SoundConfig
    Wrapper AddSoundAndPlay(const std::string& key, const Sound& sound, Callback callback = {});

    // --- Stopping, in the next frame. Returns false if the sound has already ended.
    bool Stop(const Wrapper& wrapper);
    void StopAll();
    void StopWithFade(const Wrapper& wrapper, float duration, Action callbackSoundFinishFadeOut = {});
    // Fades to another volume. The sound plays on, even at volume 0.
    void Fade(const Wrapper& wrapper, float volume, float duration) {
        StartFade(volume, duration, wrapper, {});
    }

    // --- The player's settings. Both getters return false while all sound is blocked.
    bool IsSoundEnabled() const { return isSoundEnabled && !isBlocked; }
    bool IsMusicEnabled() const { return isMusicEnabled && !isBlocked; }
    void SetIsSoundEnabled(bool isEnabled);
    void SetIsMusicEnabled(bool isEnabled);
    void ToggleSoundAvailability(bool isEnabled) { SetIsSoundEnabled(isEnabled); }
    void SetIsMutedGlobally(bool isMuted);
    void SetBlocked(bool isBlocked, const std::string& reason);

    // --- Muting and pausing. Undo each call with the same reason; "": no reason.
    void Mute(const Wrapper& wrapper, const std::string& reason) { wrapper->Mute(reason); }
    void Unmute(const Wrapper& wrapper, const std::string& reason);  // unless the player's settings mute it
    void SetMuted(const Wrapper& wrapper, bool isMuted, const std::string& reason);
    void SetMutedAll(bool isMuted, const std::string& reason);
    void MuteAll(const std::string& reason) { SetMutedAll(true, reason); }
    void UnmuteAll(const std::string& reason) { SetMutedAll(false, reason); }
    void Pause(const Wrapper& wrapper, const std::string& reason) { wrapper->Pause(reason); }
    void Unpause(const Wrapper& wrapper, const std::string& reason) { wrapper->Unpause(reason); }
    void PauseAll(const std::string& reason);
    void UnpauseAll(const std::string& reason);

    void OnWake() override;
    void OnFrame() override;
    void InitializeService(IServiceContainer& container, CompleteCallback onCompleteCallback,
                           ErrorCallback onErrorCallback) override;

private:
    struct Command {
        std::string key;
        std::shared_ptr<SoundConfig> soundConfig;
        Vector3 position;
        Callback finishPlayCallback;
        std::optional<float> targetVolume;  // set if the sound fades in
        float duration = 0;
    };
    Wrapper PlaySound(Command command);
    std::shared_ptr<SoundConfig> ConfigOf(const Command& command) const;
    Routine ChangeSoundOverTime(float targetVolume, float duration, Wrapper wrapper, Action finish);
    void StartFade(float targetVolume, float duration, const Wrapper& wrapper, Action finish);

    void MakeRoom(int limit, const std::string& key);  // for one more sound with this key; "": any key
    float UpdateVolumeFactors(const Wrapper& started) const;
    void MixSounds();
    void UpdateDucking();
    bool IsStopping(const Wrapper& wrapper) const;
    void ApplySetting(SoundType type);

    Wrapper GetAudioSource();
    void CreateSource();

    Ref<AudioSourceWrapper> sourceWrapperBlueprint;
    int maxSoundsCount = 10;
    bool silenceNoSoundExceptions = true;

    SoundDictionaryProvider soundDictionaryProvider;
    std::vector<Wrapper> audioSourceWrappers;  // all, in use or not
    std::vector<Wrapper> activeSounds;         // in the order in which they began
    std::vector<Wrapper> soundsToRemove;       // stopped in the next frame
    float ducking = 0;                         // 0 to 1: how far sounds are lowered for the announcer
    bool isSoundEnabled = false, isMusicEnabled = false, isBlocked = false;
};

using ISoundManager = SoundDecorator;  // services get it from the container by this name

template <class Sound>
SoundDecorator::Wrapper SoundDecorator::AddSoundAndPlay(const std::string& key, const Sound& sound,
                                                        Callback callback) {
    if constexpr (std::is_convertible_v<Sound, Ref<AudioClip>>)
        soundDictionaryProvider.AddSound(key, sound, std::nullopt, false);
    else
        soundDictionaryProvider.AddSound(key, sound, false);
    return Play(key, Position(), std::move(callback));
}
