#pragma once
// A source that plays one sound after another, and the handle to what it plays now. It may be muted and
// paused for several reasons at once, and is heard again when the last one is gone.

#include "sound/SoundConfig.h"

class AudioSourceWrapper : public Component {
public:
    using Callback = std::function<void(const Ref<AudioSourceWrapper>&)>;
    FIELDS(AudioSourceWrapper, Component, source)

    // Gets ready for a sound. The callback runs when it has been played to its end or was stopped.
    void Initialize(const std::shared_ptr<SoundConfig>& config, Vector3 position, Callback finishCallback);
    void ResetValues();  // for the next one; nothing of the old sound stays
    void Play() { source->Play(); }

    bool IsValid() const { return bool(source); }
    bool IsDone() const { return source->HasEnded(); }
    bool IsPlaying() const { return source->IsPlaying(); }
    float Time() const { return source->Position(); }  // seconds
    const Ref<AudioSource>& Source() const { return source; }
    const Callback& FinishPlayCallback() const { return finishPlayCallback; }
    SoundType TypeOfSound() const { return typeOfSound; }
    // Which of the player's switches it obeys.
    SoundType Switch() const { return isSong ? SoundType::Music : typeOfSound; }
    int Priority() const { return priority; }
    bool IsSpeech() const { return isSpeech; }
    bool IsOfPage() const { return isOfPage; }
    bool IsSong() const { return isSong; }
    bool CanBeStoppedAutomatically() const { return canBeStoppedAutomatically; }
    bool Loop() const { return source->Loops(); }
    float Volume() const { return source->Volume(); }
    void SetVolume(float volume) {
        ++fade;
        source->SetVolume(volume);
    }
    int BeginFade() { return ++fade; }                          // answers its number
    bool IsFading(int number) const { return fade == number; }  // no: a later one, or a volume, took over
    bool IsInUse() const { return Object().IsActive(); }
    int Uses() const { return uses; }  // another number for each sound

    // Without a reason they leave no trace, and the opposite works only when no reason is left.
    void Mute(const std::string& reason);
    void Unmute(const std::string& reason);
    void Pause(const std::string& reason);
    void Unpause(const std::string& reason);
    bool IsMuted() const { return source->IsMuted(); }
    void SetMuted(bool isMuted) { source->SetMuted(isMuted); }  // whatever the reasons

    std::string key;     // by which it was asked for, or empty
    float Share = 1;     // of its volume, beside those of its kind that began with it
    float Nearness = 1;  // what its distance leaves of that

private:
    Ref<AudioSource> source;
    Callback finishPlayCallback;
    bool canBeStoppedAutomatically = true, isSpeech = false, isOfPage = false, isSong = false;
    std::vector<std::string> mutedReasons, pausedReasons;
    SoundType typeOfSound{};
    int uses = 0, priority = 128, fade = 0;
};
