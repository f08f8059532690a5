/*
 * Starts a sound when the component wakes, and can fade it out on destruction.
 */
#include "sound/AudioWithEffect.h"

#include "sound/AudioManager.h"

REGISTER(AudioWithEffect)

void AudioWithEffect::OnWake() {
    AudioManager::PlayAudioWithKey(soundName, volume);
}

void AudioWithEffect::OnDestroy() {
    if (isStopOnEffectDestroy) AudioManager::StopAudioWithKey(soundName, fadeOutDuration);
}
