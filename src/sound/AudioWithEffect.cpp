#include "sound/AudioWithEffect.h"

#include "sound/AudioManager.h"

void AudioWithEffect::Describe(Class<AudioWithEffect>& c) {
    c.Extends<Component>();
    c.Field("soundName", &AudioWithEffect::soundName);
    c.Field("volume", &AudioWithEffect::volume);
    c.Field("isStopOnEffectDestroy", &AudioWithEffect::isStopOnEffectDestroy);
    c.Field("fadeOutDuration", &AudioWithEffect::fadeOutDuration);
}
REGISTER(AudioWithEffect)

void AudioWithEffect::OnWake() {
    AudioManager::PlayAudioWithKey(soundName, volume);
}

void AudioWithEffect::OnDestroy() {
    if (isStopOnEffectDestroy) AudioManager::StopAudioWithKey(soundName, fadeOutDuration);
}
