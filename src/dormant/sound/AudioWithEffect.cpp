// Plays a sound when the effect on its object appears.

#include "engine/scene/Component.h"
#include "sound/Sounds.h"

// Requests the sound by its key when the component wakes. On destruction, it requests a stop with
// the same key and the fade-out time, but only if isStopOnEffectDestroy is set.
class AudioWithEffect : public Component {
public:
    FIELDS(AudioWithEffect, Component, soundName, volume, isStopOnEffectDestroy, fadeOutDuration)
    void OnWake() override;
    void OnDestroy() override;

private:
    std::string soundName;
    float volume = 1;
    bool isStopOnEffectDestroy = false;
    float fadeOutDuration = 0;  // seconds
};

REGISTER(AudioWithEffect)

void AudioWithEffect::OnWake() {
    Sounds::PlayAudioWithKey(soundName, volume);
}

void AudioWithEffect::OnDestroy() {
    if (isStopOnEffectDestroy) Sounds::StopAudioWithKey(soundName, fadeOutDuration);
}
