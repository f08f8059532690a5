/*
 * Gives a reusable source its next sound and clears it afterwards. Initialize copies what the
 * mixer later asks for out of the config, activates the object and sets the clip, so it has to
 * come before Play; ResetValues drops the clip, callback, key and reasons when the sound is over.
 * Muting and pausing each keep a list of reasons.
 */
#include "sound/AudioSourceWrapper.h"

#include "engine/core/Random.h"

REGISTER(AudioSourceWrapper)

void AudioSourceWrapper::Initialize(const std::shared_ptr<SoundConfig>& config, Vector3 position,
                                    Callback finishCallback) {
    // A fade that still runs for the last sound sees the new number and ends.
    ++playCount;
    typeOfSound = config->TypeOfSound();
    priority = config->Priority();
    isSpeech = config->IsSpeech();
    isUiSound = config->IsUiSound();
    isSceneMusic = config->IsSceneMusic();
    canBeStoppedAutomatically = config->CanBeStoppedAutomatically();
    source->SetLoop(config->Loop());
    source->SetVolume(config->Volume());
    const float variation = config->PitchVariation();
    source->SetPitch(config->Pitch() * CosmeticRandom().Number(1 - variation, 1 + variation));
    Object().SetPosition(position);
    constexpr float SIDE = 700;  // world units from the centre to where a team stands
    // At x = 350, side is 0.5; with a spatial blend of 0.8 and no stereo pan, the pan becomes 0.4.
    const float side = std::clamp(position.x / SIDE, -1.f, 1.f);
    source->SetPan(std::clamp(config->StereoPan() + config->SpatialBlend() * side, -1.f, 1.f));
    distanceFactor = config->LoudnessAt(std::abs(position.x));
    Object().SetActive(true);
    finishPlayCallback = std::move(finishCallback);
    if (config->IsAddressableAsset() && !config->OnlyManualUnloadAddressable())
        finishPlayCallback = [config, finish = std::move(finishPlayCallback)](const auto& wrapper) {
            // The caller's callback runs first, while the config still holds its clip.
            if (finish) finish(wrapper);
            config->UnloadAddressableAsset();
        };
    source->SetClip(config->GetClip());
}

void AudioSourceWrapper::ResetValues() {
    source->SetClip(nullptr);
    finishPlayCallback = {};
    mutedReasons.clear();
    pausedReasons.clear();
    key.clear();
}

void AudioSourceWrapper::Mute(const std::string& reason) {
    if (!reason.empty()) mutedReasons.push_back(reason);
    SetMuted(true);
}
void AudioSourceWrapper::Unmute(const std::string& reason) {
    // Removes every copy of the reason, so one Unmute undoes several Mutes for it.
    std::erase(mutedReasons, reason);
    if (mutedReasons.empty()) SetMuted(false);
}
void AudioSourceWrapper::Pause(const std::string& reason) {
    if (!reason.empty()) pausedReasons.push_back(reason);
    source->Pause();
}
void AudioSourceWrapper::Unpause(const std::string& reason) {
    std::erase(pausedReasons, reason);
    if (pausedReasons.empty()) source->Resume();
}
