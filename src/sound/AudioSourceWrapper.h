#pragma once
// A reusable audio source, and the handle to the sound that it plays now. It can be muted or paused for
// several reasons at once: it stays so until the last reason is removed.

#include "sound/SoundConfig.h"

class AudioSourceWrapper : public Component {
public:
    using Callback = std::function<void(const Ref<AudioSourceWrapper>&)>;
    FIELDS(AudioSourceWrapper, Component, source)

    // Prepares the source for a sound. The callback is called when the sound has ended or was stopped.
    void Initialize(const std::shared_ptr<SoundConfig>& config, Vector3 position, Callback finishCallback);
    void ResetValues();  // clears the data of the last sound
    void Play() { source->Play(); }

    bool IsValid() const { return bool(source); }
    bool IsDone() const { return source->HasEnded(); }
    bool IsPlaying() const { return source->IsPlaying(); }
    float Time() const { return source->Position(); }  // seconds
    const Ref<AudioSource>& Source() const { return source; }
    const Callback& FinishPlayCallback() const { return finishPlayCallback; }
    SoundType TypeOfSound() const { return typeOfSound; }
    // The player's setting that applies: music or sounds.
    SoundType SettingType() const { return isSceneMusic ? SoundType::Music : typeOfSound; }
    int Priority() const { return priority; }
    bool IsSpeech() const { return isSpeech; }
    bool IsUiSound() const { return isUiSound; }
    bool IsSceneMusic() const { return isSceneMusic; }
    bool CanBeStoppedAutomatically() const { return canBeStoppedAutomatically; }
    bool Loop() const { return source->Loops(); }
    float Volume() const { return source->Volume(); }
    void SetVolume(float volume) {
        ++fade;
        source->SetVolume(volume);
    }
    int BeginFade() { return ++fade; }                               // returns a number for IsCurrentFade
    bool IsCurrentFade(int number) const { return fade == number; }  // false after a later fade or SetVolume
    bool IsInUse() const { return Object().IsActive(); }
    int PlayCount() const { return playCount; }  // changes with each new sound

    // With reason "", Mute and Pause don't store a reason, and Unmute and Unpause only work if no reason is
    // left.
    void Mute(const std::string& reason);
    void Unmute(const std::string& reason);
    void Pause(const std::string& reason);
    void Unpause(const std::string& reason);
    bool IsMuted() const { return source->IsMuted(); }
    void SetMuted(bool isMuted) { source->SetMuted(isMuted); }  // ignores the reasons

    std::string key;           // of the sound; "" if it was played without one
    float volumeFactor = 1;    // below 1 if the same sound plays several times
    float distanceFactor = 1;  // for the distance; included in volumeFactor

private:
    Ref<AudioSource> source;
    Callback finishPlayCallback;
    bool canBeStoppedAutomatically = true, isSpeech = false, isUiSound = false, isSceneMusic = false;
    std::vector<std::string> mutedReasons, pausedReasons;
    SoundType typeOfSound{};
    int playCount = 0, priority = 128, fade = 0;
};
