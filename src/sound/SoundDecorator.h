#pragma once
// The sound service: plays sounds by key, file or description, keeps their number within limits, and mutes or
// pauses them. The game's own code asks AudioManager instead.

#include "framework/startup/InitializableService.h"
#include "sound/AudioSourceWrapper.h"
#include "sound/SoundDictionaryProvider.h"
#include "utils/SingletonSceneBehaviour.h"

class SoundDecorator : public SingletonSceneBehaviour<SoundDecorator>, public IInitializableService {
public:
    using Wrapper = Ref<AudioSourceWrapper>;
    using Callback = AudioSourceWrapper::Callback;  // when the sound has ended, for whatever reason
    using Action = std::function<void()>;
    FIELDS(SoundDecorator, SingletonSceneBehaviour<SoundDecorator>, sourceWrapperBlueprint, maxSoundsCount,
           silenceNoSoundExceptions)

    // --- Which sounds there are.
    SoundDictionaryProvider& Sounds() { return soundDictionaryProvider; }

    // --- Playing. None when there is no such sound.
    Wrapper Play(const std::string& key, Vector3 position = {}, Callback callback = {});
    Wrapper Play(const Ref<AudioClip>& clip, Vector3 position = {}, Callback callback = {});
    Wrapper Play(const std::shared_ptr<SoundConfig>& config, Vector3 position = {}, Callback callback = {});
    // From silence to the volume, in so many real seconds.
    Wrapper PlayWithFade(const std::string& key, float targetVolume, float duration, Callback callback = {});
    Wrapper PlayWithFade(const Ref<AudioClip>& clip, float targetVolume, float duration,
                         Callback callback = {});
    Wrapper PlayWithFade(const std::shared_ptr<SoundConfig>& config, float targetVolume, float duration,
                         Callback callback = {});
    // A key that is taken plays the sound that it has.
    template <class Sound>  // a clip or a description
    Wrapper AddSoundAndPlay(const std::string& key, const Sound& sound, Callback callback = {});

    // --- Stopping, with the next frame. False when it has ended already.
    bool Stop(const Wrapper& wrapper);
    void StopAll();
    void StopWithFade(const Wrapper& wrapper, float duration, Action callbackSoundFinishFadeOut = {});
    // To another volume; it goes on, though unheard.
    void Fade(const Wrapper& wrapper, float volume, float duration) {
        StartFade(volume, duration, wrapper, {});
    }

    // --- The player's switches. Both read false while all sound is blocked.
    bool IsSoundEnabled() const { return isSoundEnabled && !isBlocked; }
    bool IsMusicEnabled() const { return isMusicEnabled && !isBlocked; }
    void SetIsSoundEnabled(bool isEnabled);
    void SetIsMusicEnabled(bool isEnabled);
    void ToggleSoundAvailability(bool isEnabled) { SetIsSoundEnabled(isEnabled); }
    void SetIsMutedGlobally(bool isMuted);
    void SetBlocked(bool isBlocked, const std::string& reason);

    // --- For a reason, which the opposite names again; none: "".
    void Mute(const Wrapper& wrapper, const std::string& reason) { wrapper->Mute(reason); }
    void Unmute(const Wrapper& wrapper, const std::string& reason);  // unless its switch is off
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
        std::optional<float> targetVolume;  // when it fades in
        float duration = 0;
    };
    Wrapper PlaySound(Command command);
    std::shared_ptr<SoundConfig> ConfigOf(const Command& command) const;
    Routine ChangeSoundOverTime(float targetVolume, float duration, Wrapper wrapper, Action finish);
    void StartFade(float targetVolume, float duration, const Wrapper& wrapper, Action finish);

    void MakeRoom(int limit, const std::string& key);  // for one more with this key; "": of all sounds
    float ShareOf(const Wrapper& started) const;
    void KeepWithinScale();
    void HushForSpeech();
    bool IsLeaving(const Wrapper& wrapper) const;
    void ApplySwitch(SoundType type);

    Wrapper GetAudioSource();
    void CreateSource();

    Ref<AudioSourceWrapper> sourceWrapperBlueprint;
    int maxSoundsCount = 10;
    bool silenceNoSoundExceptions = true;

    SoundDictionaryProvider soundDictionaryProvider;
    std::vector<Wrapper> audioSourceWrappers;  // all there are
    std::vector<Wrapper> activeSounds;         // in the order in which they began
    std::vector<Wrapper> soundsToRemove;       // with the next frame
    float hush = 0;                            // 1 while the announcer speaks
    bool isSoundEnabled = false, isMusicEnabled = false, isBlocked = false;
};

using ISoundManager = SoundDecorator;  // as services ask the container for it

template <class Sound>
SoundDecorator::Wrapper SoundDecorator::AddSoundAndPlay(const std::string& key, const Sound& sound,
                                                        Callback callback) {
    if constexpr (std::is_convertible_v<Sound, Ref<AudioClip>>)
        soundDictionaryProvider.AddSound(key, sound, std::nullopt, false);
    else
        soundDictionaryProvider.AddSound(key, sound, false);
    return Play(key, Position(), std::move(callback));
}
