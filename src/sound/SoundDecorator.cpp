/*
 * Plays sounds on a pool of reusable sources and mixes them again in each frame. The Play methods
 * pack their arguments into a Command for PlaySound, which finds the config, makes room, prepares
 * a free source and adds it to activeSounds. Stopping only puts a sound in soundsToRemove; OnFrame
 * later takes it out of activeSounds, calls its callback and frees the source. Muting, pausing and
 * fades act on the wrappers, while the mix goes into a separate volume factor.
 */
#include "sound/SoundDecorator.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "framework/ioc/Services.h"
#include "framework/storage/StatisticsManager.h"
#include "sound/ChangeSoundStateEvent.h"

INIT_QUEUE_SERVICE(SoundDecorator, 21, ISoundManager)

void SoundDecorator::OnWake() {
    SingletonSceneBehaviour::OnWake();
    if (!sourceWrapperBlueprint) throw std::invalid_argument("audioSourceWrapperBlueprint cannot be null");
    if (!SoundConfigsHolder::DoesInstanceExist())
        throw std::runtime_error("There is no valid SoundConfigsHolder object");
    for (int i = 0; i < maxSoundsCount; ++i) CreateSource();
    for (const auto& [key, config] : SoundConfigsHolder::Instance()->PresetSoundConfigs())
        soundDictionaryProvider.AddSound(key, config, false);
    EventDispatcher::Subscribe<ChangeSoundStateEvent>(
        [self = Ref<SoundDecorator>(this)](const ChangeSoundStateEvent& event) {
            if (self) self->SetBlocked(event.IsMuted(), event.Reason());
        });
}

// These settings apply until AudioManager sets the player's own.
void SoundDecorator::InitializeService(IServiceContainer&, CompleteCallback onCompleteCallback,
                                       ErrorCallback) {
    Ref<IStatisticsManager> statistics = Services::StatisticsManager();
    SetIsSoundEnabled(!statistics || statistics->IsSoundEnabled());
    SetIsMusicEnabled(!statistics || statistics->IsMusicEnabled());
    // Reports completion before the files are preloaded, so the callback doesn't wait for them.
    if (onCompleteCallback) onCompleteCallback();
    for (const auto& [key, config] : soundDictionaryProvider.SoundConfigs())
        if (config->ShouldPreloadAddressable()) config->LoadAddressableAsset();
}

// ------------------------------------------------------------------------------------------------ playing

static std::shared_ptr<SoundConfig> ConfigOfClip(const Ref<AudioClip>& clip) {
    auto config = std::make_shared<SoundConfig>();
    config->Initialize(clip);
    return config;
}

SoundDecorator::Wrapper SoundDecorator::Play(const std::string& key, Vector3 position, Callback callback) {
    return PlaySound({key, {}, position, std::move(callback), {}});
}
SoundDecorator::Wrapper SoundDecorator::Play(const Ref<AudioClip>& clip, Vector3 position,
                                             Callback callback) {
    return Play(ConfigOfClip(clip), position, std::move(callback));
}
SoundDecorator::Wrapper SoundDecorator::Play(const std::shared_ptr<SoundConfig>& config, Vector3 position,
                                             Callback callback) {
    return PlaySound({"", config, position, std::move(callback), {}});
}
SoundDecorator::Wrapper SoundDecorator::PlayWithFade(const std::string& key, float targetVolume,
                                                     float duration, Callback callback) {
    return PlaySound({key, {}, {}, std::move(callback), targetVolume, duration});
}
SoundDecorator::Wrapper SoundDecorator::PlayWithFade(const Ref<AudioClip>& clip, float targetVolume,
                                                     float duration, Callback callback) {
    return PlayWithFade(ConfigOfClip(clip), targetVolume, duration, std::move(callback));
}
SoundDecorator::Wrapper SoundDecorator::PlayWithFade(const std::shared_ptr<SoundConfig>& config,
                                                     float targetVolume, float duration, Callback callback) {
    return PlaySound({"", config, {}, std::move(callback), targetVolume, duration});
}

SoundDecorator::Wrapper SoundDecorator::PlaySound(Command command) {
    const std::shared_ptr<SoundConfig> config = ConfigOf(command);
    if (!config) return {};
    // Both calls only mark sounds for OnFrame. Their sources aren't free yet, so GetAudioSource
    // may have to create one beyond maxSoundsCount.
    MakeRoom(maxSoundsCount, "");
    if (const int limit = soundDictionaryProvider.LimitOf(command.key); limit > 0)
        MakeRoom(limit, command.key);

    Wrapper wrapper = GetAudioSource();
    wrapper->Initialize(config, command.position, std::move(command.finishPlayCallback));
    wrapper->key = command.key;
    // Needs the key and the distance factor from Initialize, and must run before the wrapper joins
    // activeSounds, or the sound would count itself twice.
    wrapper->volumeFactor = UpdateVolumeFactors(wrapper);
    // ResetValues leaves the source's muted state alone, so it is set here in either case.
    wrapper->SetMuted(!(wrapper->SettingType() == SoundType::Music ? IsMusicEnabled() : IsSoundEnabled()));
    if (command.targetVolume) {
        wrapper->SetVolume(0);
        StartFade(*command.targetVolume, command.duration, wrapper, {});
    }
    wrapper->Play();
    activeSounds.push_back(wrapper);
    // Mixes at once, so that the new sound needn't wait for the next OnFrame to get its factor and
    // lower the others.
    MixSounds();
    if (Host::IsObserved()) Host::Report("SoundStarted", {{"key", command.key}});
    return wrapper;
}

std::shared_ptr<SoundConfig> SoundDecorator::ConfigOf(const Command& command) const {
    // A key takes precedence over a config in the command. With exceptions silenced, a fault is
    // logged and the config returned as it is; PlaySound gives up only if it is null.
    const bool hasKey = !command.key.empty();
    auto config = hasKey ? soundDictionaryProvider.GetSoundConfig(command.key) : command.soundConfig;
    std::string fault;
    if (!config)
        fault = hasKey ? "Sound with key " + command.key + " not found" : "SoundConfig is invalid";
    else if (!config->IsValidConfig())
        fault = hasKey ? "SoundConfig with key " + command.key + " has no sound" : "SoundConfig is invalid";
    if (fault.empty()) return config;
    if (!silenceNoSoundExceptions) throw std::invalid_argument(fault);
    Log::WriteOnce(Log::Level::Error, fault);
    return config;
}

// ------------------------------------------------------------------------------------------------- fading

void SoundDecorator::StartFade(float targetVolume, float duration, const Wrapper& wrapper, Action finish) {
    // Without a duration, or at the target volume already, finish runs before this method returns.
    // SetVolume then also ends a fade that is still under way.
    if (duration > 0 && wrapper->Volume() != targetVolume) {
        StartRoutine(ChangeSoundOverTime(targetVolume, duration, wrapper, std::move(finish)));
        return;
    }
    if (duration <= 0) Log::Error("Fade Duration cannot be less or equal to 0");
    wrapper->SetVolume(targetVolume);
    if (finish) finish();
}

// Fades in equal steps of real time, and waits while the sound is paused. The last step may overshoot.
Routine SoundDecorator::ChangeSoundOverTime(float targetVolume, float duration, Wrapper wrapper,
                                            Action finish) {
    // Two numbers identify this fade: the source may be reused for another sound, or a later fade
    // or SetVolume may take over. In either case the routine ends without calling finish.
    const int use = wrapper->PlayCount(), fade = wrapper->BeginFade();
    // From volume 1 to 0 in 0.5 s, steps of 0.02 s would each take off 0.04.
    const float changePerStep = (targetVolume - wrapper->Volume()) / (duration / Clock::STEP);
    float elapsed = 0;
    for (double next = Clock::RealTime(); elapsed < duration; next += Clock::STEP) {
        while (next > Clock::RealTime()) co_await NextFrame();
        if (!wrapper || wrapper->PlayCount() != use || !wrapper->IsCurrentFade(fade) || !wrapper->IsInUse() ||
            wrapper->IsDone())
            co_return;
        // While the sound is paused, next moves on but elapsed doesn't, so the fade resumes where
        // it was.
        if (!wrapper->IsPlaying()) continue;
        // Goes directly to the source, as the wrapper's SetVolume would raise the fade number and
        // end this very fade.
        wrapper->Source()->SetVolume(wrapper->Volume() + changePerStep);
        elapsed += Clock::STEP;
    }
    if (targetVolume == 0) wrapper->Source()->SetVolume(0);  // rounding errors may remain
    if (finish) finish();
}

void SoundDecorator::StopWithFade(const Wrapper& wrapper, float duration, Action callbackSoundFinishFadeOut) {
    if (!wrapper) return Log::Error("StopSoundWithFade error. Wrapper is null");
    // The sound is stopped only if the fade reaches its end; a later fade or SetVolume keeps it
    // playing. Until then it counts towards the limits.
    StartFade(0, duration, wrapper, [this, wrapper, callback = std::move(callbackSoundFinishFadeOut)] {
        soundsToRemove.push_back(wrapper);
        if (callback) callback();
    });
}

// ------------------------------------------------------------------------------------------------- limits

bool SoundDecorator::IsStopping(const Wrapper& wrapper) const {
    return std::find(soundsToRemove.begin(), soundsToRemove.end(), wrapper) != soundsToRemove.end();
}

// At the limit, stops the newest sound: one that has played for long would be missed more.
void SoundDecorator::MakeRoom(int limit, const std::string& key) {
    // An empty key counts sounds of any key. Sounds join activeSounds as they start, so the last
    // match is the newest. With a limit of 3 and three playing, the newest goes and the one about
    // to start becomes the third. Sounds that can't be stopped automatically are counted but not
    // chosen; if there are no others, the limit is exceeded.
    int count = 0;
    Wrapper newest;
    for (const Wrapper& wrapper : activeSounds) {
        if (!wrapper || IsStopping(wrapper) || (!key.empty() && wrapper->key != key)) continue;
        ++count;
        if (wrapper->CanBeStoppedAutomatically()) newest = wrapper;
    }
    if (count >= limit && newest) soundsToRemove.push_back(newest);
}

// Volume factor for a sound that plays several times. Sounds that start together are as loud as one, as when
// four fighters throw at once. A sound that starts while the last one is still playing is softer, as when an
// object rattles along the ground.
float SoundDecorator::UpdateVolumeFactors(const Wrapper& started) const {
    constexpr float TOGETHER = 0.05f;  // seconds
    constexpr float REPEAT_DECAY = 0.3f;
    std::vector<Wrapper> alike = {started};
    float again = 1;
    for (const Wrapper& wrapper : activeSounds) {
        if (!wrapper || started->key.empty() || wrapper->key != started->key) continue;
        // Two sounds that start together get 1 / 2 each. If one has played for 0.3 s, again is 1 +
        // exp(-1) = 1.37 and the new one gets 0.73. These examples leave out distance.
        if (wrapper->Time() < TOGETHER)
            alike.push_back(wrapper);
        else if (!wrapper->Loop())
            again += std::exp(-wrapper->Time() / REPEAT_DECAY);
    }
    for (const Wrapper& wrapper : alike)
        wrapper->volumeFactor = wrapper->distanceFactor / (again * float(alike.size()));
    return started->volumeFactor;
}

// Mixes the sounds. Important effects keep their volume and others are lowered: an explosion stays loud, and
// a splash beside it gets softer. An effect's weight is greatest when it starts, and then decays. The sum
// stays roughly within full scale, or the output limiter would lower everything. Music is lowered for hits,
// and more so for explosions; all sounds are lowered for the announcer.
void SoundDecorator::MixSounds() {
    constexpr float EFFECT_DECAY = 0.2f, MUSIC_DECAY = 0.8f;  // seconds for which an effect lowers others
    constexpr float TOGETHER = 1.8f;          // exponent of the sum: 1 suits identical waves, 2 noise
    constexpr float BLAST = 4, USUAL = 1;     // weights: BLAST halves the music, USUAL doesn't lower it
    constexpr float DUCKED_VOLUME = 0.2f;     // volume factor while the announcer speaks
    constexpr float DUCKED_UI_VOLUME = 0.5f;  // the same for UI sounds, which are soft already
    constexpr float TAKEOVER_SECONDS = 0.3f;  // seconds until a scene's music has replaced the theme
    auto isEffect = [](const Wrapper& wrapper) {
        return wrapper && wrapper->TypeOfSound() != SoundType::Music && !wrapper->Loop() &&
               !wrapper->IsSpeech();
    };
    // Priority 100 gives weight 1, 20 gives 4, and the default of 128 gives 0.62.
    auto weight = [](const Wrapper& wrapper) { return std::exp2(float(100 - wrapper->Priority()) / 40); };
    float sum = 0, musicReduction = 0, sceneMusic = 0;
    for (const Wrapper& wrapper : activeSounds) {
        if (!wrapper || wrapper->Source()->IsPaused()) continue;
        // The theme gives way only to scene music that is heard. After 0.15 s at full volume,
        // sceneMusic is 0.5.
        if (wrapper->IsSceneMusic() && wrapper->IsPlaying() && !wrapper->IsMuted())
            sceneMusic = wrapper->Volume() * std::min(1.f, wrapper->Time() / TAKEOVER_SECONDS);
        if (!isEffect(wrapper)) continue;
        const float level = wrapper->Volume() * wrapper->volumeFactor;
        // Weights of 4 and 1, both just started at full level, give a sum of 4^1.8 + 1 = 13.1, so
        // all is 4.18. The first keeps 4 / 4.18 = 0.96 of its volume and the second 0.24.
        sum += std::pow(weight(wrapper) * level * std::exp(-wrapper->Time() / EFFECT_DECAY), TOGETHER);
        // A weight of 2 gives an importance of 1/3, which leaves the music 0.75 of its volume. The
        // strongest effect counts, so many small ones don't add up to a blast.
        const float importance = std::clamp((weight(wrapper) - USUAL) / (BLAST - USUAL), 0.f, 1.f);
        musicReduction =
            std::max(musicReduction, importance * level * std::exp(-wrapper->Time() / MUSIC_DECAY));
    }
    const float all = std::pow(sum, 1 / TOGETHER);
    for (const Wrapper& wrapper : activeSounds) {
        if (!wrapper || wrapper->Source()->IsPaused()) continue;
        float left = 1;
        // The divisor is at least the effect's own weight, so the mix doesn't raise its volume.
        if (isEffect(wrapper))
            left = weight(wrapper) / std::max(all, weight(wrapper));
        else if (wrapper->TypeOfSound() == SoundType::Music)
            left = (1 - sceneMusic) / (1 + musicReduction);
        // At a ducking of 0.5, UI sounds keep 0.75 and others 0.6.
        if (!wrapper->IsSpeech())
            left *= 1 - (1 - (wrapper->IsUiSound() ? DUCKED_UI_VOLUME : DUCKED_VOLUME)) * ducking;
        wrapper->Source()->SetVolumeFactor(wrapper->volumeFactor * left);
    }
}

void SoundDecorator::UpdateDucking() {
    constexpr float SECONDS_TO_DUCK = 0.08f, SECONDS_TO_RETURN = 0.5f;
    const bool isSpeechPlaying = std::any_of(
        activeSounds.begin(), activeSounds.end(),
        [](const Wrapper& wrapper) { return wrapper && wrapper->IsSpeech() && wrapper->IsPlaying(); });
    // In a frame of 16 ms, ducking rises by 0.2 during speech and falls by 0.032 otherwise.
    ducking += Clock::UnscaledDeltaTime() / (isSpeechPlaying ? SECONDS_TO_DUCK : -SECONDS_TO_RETURN);
    ducking = std::clamp(ducking, 0.f, 1.f);
}

// ---------------------------------------------------------------------------------------- muting, pausing

void SoundDecorator::SetIsSoundEnabled(bool isEnabled) {
    // The field must change first: ApplySetting leads to Unmute, which reads it.
    isSoundEnabled = isEnabled;
    ApplySetting(SoundType::Common);
}
void SoundDecorator::SetIsMusicEnabled(bool isEnabled) {
    isMusicEnabled = isEnabled;
    ApplySetting(SoundType::Music);
}

void SoundDecorator::ApplySetting(SoundType type) {
    // No reason is passed below, so sounds muted for another reason stay muted when the setting is
    // switched on.
    const bool isHeard = type == SoundType::Music ? IsMusicEnabled() : IsSoundEnabled();
    for (const Wrapper& wrapper : activeSounds)
        if (wrapper && wrapper->SettingType() == type) SetMuted(wrapper, !isHeard, "");
}

void SoundDecorator::SetIsMutedGlobally(bool isMuted) {
    if (isMuted) return MuteAll("");
    // Ends the mute through the settings, so that whatever the player switched off stays silent.
    ApplySetting(SoundType::Common);
    ApplySetting(SoundType::Music);
}

void SoundDecorator::SetBlocked(bool isNowBlocked, const std::string& reason) {
    isBlocked = isNowBlocked;
    SetMutedAll(isBlocked, reason);
}

void SoundDecorator::Unmute(const Wrapper& wrapper, const std::string& reason) {
    // The wrapper knows reasons but not settings. If its last reason goes while music is off, it
    // would become audible, so it is muted again.
    wrapper->Unmute(reason);
    if (!(wrapper->SettingType() == SoundType::Music ? isMusicEnabled : isSoundEnabled))
        wrapper->SetMuted(true);
}
void SoundDecorator::SetMuted(const Wrapper& wrapper, bool isMuted, const std::string& reason) {
    if (isMuted)
        Mute(wrapper, reason);
    else
        Unmute(wrapper, reason);
}
void SoundDecorator::SetMutedAll(bool isMuted, const std::string& reason) {
    for (const Wrapper& wrapper : activeSounds)
        if (wrapper) SetMuted(wrapper, isMuted, reason);
}
void SoundDecorator::PauseAll(const std::string& reason) {
    for (const Wrapper& wrapper : activeSounds)
        if (wrapper) wrapper->Pause(reason);
}
void SoundDecorator::UnpauseAll(const std::string& reason) {
    for (const Wrapper& wrapper : activeSounds)
        if (wrapper) wrapper->Unpause(reason);
}

// ------------------------------------------------------------------------------------------------- ending

bool SoundDecorator::Stop(const Wrapper& wrapper) {
    // A sound may be queued twice before the next OnFrame, which allows for that.
    if (!wrapper || std::find(activeSounds.begin(), activeSounds.end(), wrapper) == activeSounds.end())
        return false;
    soundsToRemove.push_back(wrapper);
    return true;
}

void SoundDecorator::StopAll() {
    soundsToRemove.insert(soundsToRemove.end(), activeSounds.begin(), activeSounds.end());
}

void SoundDecorator::OnFrame() {
    std::erase(activeSounds, nullptr);
    for (const Wrapper& wrapper : activeSounds)
        if (wrapper->IsDone()) soundsToRemove.push_back(wrapper);

    // Callbacks may start and stop other sounds, so this list may grow.
    for (std::size_t i = 0; i < soundsToRemove.size(); ++i) {
        // A copy, since a callback that stops a sound may reallocate the list.
        Wrapper wrapper = soundsToRemove[i];
        // Skips duplicates, so the callback runs once per playing. The sound leaves activeSounds
        // before its callback, which can start a replacement without the old one counting towards
        // a limit.
        if (!wrapper || std::erase(activeSounds, wrapper) == 0) continue;
        const Callback callback = wrapper->FinishPlayCallback();
        if (callback) TryRun("the callback at the end of a sound", [&] { callback(wrapper); });
        if (Host::IsObserved()) Host::Report("SoundStopped", {{"key", wrapper->key}});
        // Comes after the callback and the report, as it clears the key. Only then is the object
        // deactivated, which frees the source for GetAudioSource.
        wrapper->ResetValues();
        wrapper->Object().SetActive(false);
    }
    soundsToRemove.clear();
    UpdateDucking();
    MixSounds();
}

SoundDecorator::Wrapper SoundDecorator::GetAudioSource() {
    std::erase(audioSourceWrappers, nullptr);
    // An inactive object marks a free source, and Initialize activates it. If none is free, the
    // pool grows by one and keeps the new source.
    for (const Wrapper& wrapper : audioSourceWrappers)
        if (!wrapper->IsInUse()) return wrapper;
    CreateSource();
    return audioSourceWrappers.back();
}

void SoundDecorator::CreateSource() {
    Wrapper wrapper = Scene::Instantiate(sourceWrapperBlueprint, &Object());
    wrapper->Object().SetActive(false);
    audioSourceWrappers.push_back(wrapper);
}
