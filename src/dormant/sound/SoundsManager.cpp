/*
 * Plays sounds by name: a SoundItem picks one of its clips, PlaySubItem combines its settings and
 * volumes, and a pooled SoundObject plays the result. Link must run before that, as playing needs
 * its pointers and probabilities. The manager lists the objects it started, for stopping, pausing
 * and searching. Each object handles its own delay, fades and pauses in routines, follows volume
 * changes in OnFrame and goes back to the pool in OnAfterFrame. Its subclasses control the actual
 * audio.
 */
#include "dormant/sound/SoundsManager.h"

#include "dormant/SceneObjectExtensions.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "sound/SoundConfig.h"
#include "utils/CustomDebug.h"
#include "utils/ObjectPool.h"

REGISTER(SoundObject)
REGISTER(SingleSoundObject)
REGISTER(StreamingSoundObject)
REGISTER(NativeSoundObject)
REGISTER(SoundsManager)

// ------------------------------------------------------------------------------------------ choosing a sound

SoundClipType SoundSubItem::SubItemType() const {
    // An assigned clip has priority over clipref. PlaySubItem has no blueprint for Unknown and
    // logs an error.
    if (clip) return SoundClipType::Clip;
    return clipref.IsStreamingAsset() ? SoundClipType::StreamingClip : SoundClipType::Unknown;
}

SoundSubItem* SoundItem::ChooseSubItem() {
    if (subItems.empty()) return nullptr;
    // A single clip is returned in every mode, even Disabled, and lastChosen stays as it is.
    if (subItems.size() == 1) return &subItems[0];
    switch (SubItemPickMode) {
        case SoundPickSubItemMode::Disabled:
            return nullptr;
        case SoundPickSubItemMode::Random:
            lastChosen = Pick(true);
            break;
        case SoundPickSubItemMode::RandomNotSameTwice:
            lastChosen = Pick(false);
            break;
        default:
            // Takes the clips in turn. From -1, which Play sets for Simultaneously, three clips
            // give 0, 1, 2 and then 0 again.
            lastChosen = (lastChosen + 1) % int(subItems.size());
    }
    return &subItems[std::size_t(lastChosen)];
}

// Picks a clip at random, weighted by Probability. If mayRepeat is false, the last clip is left out, and the
// others share its probability.
int SoundItem::Pick(bool mayRepeat) const {
    const int count = int(subItems.size()), avoided = mayRepeat ? -1 : lastChosen;
    const auto summed = [this](int i) { return i < 0 ? 0 : subItems[std::size_t(i)].SummedProbability; };
    // The avoided clip's share is cut out of the range, and the sums after it move down by as
    // much. With sums of 0.25, 0.5 and 1 and clip 1 avoided, the share is 0.25 and the draw goes
    // up to 0.75: clip 0 wins below 0.25, clip 2 above.
    const float share = avoided < 0 ? 0 : summed(avoided) - summed(avoided - 1);
    const float drawn = CosmeticRandom().Number(0, 1 - share);
    int last = 0;
    for (int i = 0; i < count; ++i) {
        if (i == avoided) continue;
        // Remembers the latest candidate, so that a draw at the very end of the range still gives
        // a valid clip.
        last = i;
        if (summed(i) - (avoided >= 0 && i > avoided ? share : 0) > drawn) break;
    }
    return last;
}

// Prepares the items for playing. The pointers set here lead into the vectors of AudioCategories,
// so adding or removing entries afterwards can leave them dangling.
void SoundsManager::Link() {
    for (SoundsCategory& category : AudioCategories)
        for (SoundItem& item : category.AudioItems) {
            item.Category = &category;
            float all = 0, sum = 0;
            for (const SoundSubItem& one : item.subItems) all += one.Probability;
            for (SoundSubItem& one : item.subItems) {
                one.Item = &item;
                // Running sums, scaled to end at 1: probabilities of 1, 1 and 2 become 0.25, 0.5
                // and 1. If they are all zero, each clip gets 1 instead of a division by zero.
                one.SummedProbability = all > 0 ? (sum += one.Probability) / all : 1;
            }
            // The search returns the first item with this name, so another result means that the
            // name is used twice.
            if (GetAudioItem(item.Name) != &item) CustomDebug::LogError(item.Name + " " + category.Name);
        }
}

SoundsCategory* SoundsManager::GetCategory(const std::string& name) {
    for (SoundsCategory& category : AudioCategories)
        if (category.Name == name) return &category;
    return nullptr;
}
SoundItem* SoundsManager::GetAudioItem(const std::string& id) {
    for (SoundsCategory& category : AudioCategories)
        for (SoundItem& item : category.AudioItems)
            if (item.Name == id) return &item;
    CustomDebug::LogWarning("Audio item with name '" + id + "' does not exist");
    return nullptr;
}
// Multiplies the category's volume by those of its parents: 0.5 below a parent with 0.8 gives 0.4.
// A parent name that isn't found ends the chain.
float SoundsManager::VolumeTotal(const SoundsCategory& category) {
    float volume = category.volume;
    const SoundsCategory* at = &category;
    for (std::size_t i = 0; i < AudioCategories.size(); ++i) {  // limited, as parents may form a cycle
        at = at->parentCategoryName.empty() ? nullptr : GetCategory(at->parentCategoryName);
        if (!at) break;
        volume *= at->volume;
    }
    return volume;
}
void SoundsManager::SetCategoryVolume(const std::string& categoryName, float volume) {
    if (SoundsCategory* category = GetCategory(categoryName))
        category->volume = volume;
    else
        CustomDebug::LogWarning("No audio category with name " + categoryName);
}
float SoundsManager::GetCategoryVolume(const std::string& categoryName) {
    if (SoundsCategory* category = GetCategory(categoryName)) return category->volume;
    CustomDebug::LogWarning("No audio category with name " + categoryName);
    return 0;
}

// --------------------------------------------------------------------------------------------------- playing

void SoundsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    Link();
}
void SoundsManager::OnDestroy() {
    StopAllSounds();
    // The sub-items belong to this manager's categories, so objects that outlive it must not keep
    // pointers to them.
    for (const Sound& sound : sounds)
        if (sound) sound->SetSubItem(nullptr);
    SingletonSceneBehaviour::OnDestroy();
}

// Returns an empty sound if audio is disabled, the name is unknown, the item was played too
// recently, or its limit is reached and SkipWhenExeeded is set. PlaySubItem can refuse too, so
// callers must check the result.
SoundsManager::Sound SoundsManager::Play(const std::string& audioID, Vector3 position, const Place& parent) {
    SoundItem* item = audioDisabled ? nullptr : GetAudioItem(audioID);
    if (!item) return {};
    // A time of 0 stands for an item that hasn't been played. With a minimum of 0.1 s, a sound
    // played at 5 s blocks further ones until 5.1 s.
    if (item->lastPlayedTime > 0 && Clock::RealTime() < item->lastPlayedTime + item->MinTimeBetweenPlays)
        return {};
    // Paused sounds aren't included, so they don't count towards MaxInstanceCount.
    const std::vector<Sound> playing = GetPlayingAudioObjects(audioID);
    if (item->MaxInstanceCount > 0 && int(playing.size()) >= item->MaxInstanceCount) {
        if (item->SkipWhenExeeded) return {};
        const Sound oldest = *std::min_element(
            playing.begin(), playing.end(),
            [](const Sound& a, const Sound& b) { return a->StartPlayingTime() < b->StartPlayingTime(); });
        oldest->Stop(oldest->SubItem()->FadeOut);
    }
    const bool areTogether = item->SubItemPickMode == SoundPickSubItemMode::Simultaneously;
    // Makes ChooseSubItem begin with clip 0. PlayOthers then plays the rest, and the caller gets
    // only the first sound.
    if (areTogether) item->lastChosen = -1;
    const Sound first = PlayItem(*item, position, parent);
    if (areTogether && item->subItems.size() > 1) StartRoutine(PlayOthers(audioID, position, parent));
    return first;
}

Routine SoundsManager::PlayOthers(std::string audioID, Vector3 position, Place parent) {
    // A parent that was given but is empty after the wait no longer exists. The remaining clips
    // are then dropped, as PlaySubItem would attach them to the manager instead.
    const bool hadParent = bool(parent);
    SoundItem* item = GetAudioItem(audioID);
    for (std::size_t i = 1; item && i < item->subItems.size(); ++i) {
        // A negative delay skips the wait, so the clips start together.
        if (item->delayBetweenSubItemsInSequence >= 0) co_await Seconds(item->delayBetweenSubItemsInSequence);
        if (hadParent && !parent) co_return;
        PlayItem(*item, position, parent);
    }
}

SoundsManager::Sound SoundsManager::PlayItem(SoundItem& item, Vector3 position, const Place& parent) {
    SoundSubItem* subItem = item.ChooseSubItem();
    if (!subItem) return {};
    // Stored before PlaySubItem, so the minimum interval also runs after an attempt that ends
    // there without a sound.
    item.lastPlayedTime = Clock::RealTime();
    return PlaySubItem(*subItem, position, parent);
}

SoundsManager::Sound SoundsManager::PlaySubItem(SoundSubItem& subItem, Vector3 position,
                                                const Place& parent) {
    const SoundItem& item = *subItem.Item;
    const SoundClipType type = subItem.SubItemType();
    const Place blueprint = type == SoundClipType::Clip            ? SimpleSoundBlueprint
                            : type == SoundClipType::StreamingClip ? StreamingSoundBlueprint
                            : type == SoundClipType::Native        ? NativeSoundBlueprint
                                                                   : nullptr;
    if (!blueprint || !blueprint->Get<SoundObject>()) {
        CustomDebug::LogErrorFormat("missing blueprint for sound : {}/{}   with type : {}{}",
                                    item.Category->Name, item.Name, type, subItem.clipref.FullPath());
        return {};
    }
    const auto about = [](float range) { return range != 0 ? CosmeticRandom().Number(-range, range) : 0; };
    const float volume = std::clamp(subItem.Volume + about(subItem.RandomVolume), 0.f, 1.f);
    // Kept apart from the clip's own volume, because OnFrame recalculates this part while the
    // sound plays. A main volume of 0.8, a category at 0.5 and an item at 0.5 give 0.2.
    const float master = mainVolume * VolumeTotal(*item.Category) * item.Volume;
    if (!PlayWithZeroVolume && volume * master <= 0) return {};

    // The pool may hand out an object that was used before, so its settings, volumes, loop and
    // IsMusic are all written anew below.
    Place object = ObjectPoolHelper::Clone(blueprint);
    object->SetParent(parent ? parent : Place(&Object()));
    object->SetPosition(position);
    object->SetName("SoundObject:" + subItem.Name());
    Sound sound = object->Get<SoundObject>();
    sound->SetSubItem(&subItem);
    SoundSettings& settings = sound->settings;
    // The item's override comes before the category's, and that before the default. The item's own
    // distances are then applied to whichever was chosen.
    settings = item.SoundSettingsOverride             ? *item.SoundSettingsOverride
               : item.Category->SoundSettingsOverride ? *item.Category->SoundSettingsOverride
                                                      : DefaultSettings;
    if (item.overrideAudioSourceSettings) {
        settings.minDistance = item.audioSource_MinDistance;
        settings.maxDistance = item.audioSource_MaxDistance;
    }
    settings.volume = volume;
    settings.pan = subItem.Pan2D;
    settings.pitch = SoundUtility::TransformPitch(subItem.PitchShift + about(subItem.RandomPitch));
    sound->masterVolume = master;
    sound->loop = item.Loop == SoundLoopMode::LoopSubitem;
    sound->IsMusic = false;

    // A reused object may still be in the list from its last sound and must not be listed twice.
    std::erase_if(sounds, [&](const Sound& one) { return !one || one == sound; });
    sounds.push_back(sound);
    const float late = subItem.RandomDelay > 0 ? CosmeticRandom().Number(0, subItem.RandomDelay) : 0;
    // The delays add up: 0.5 s for the clip, 0.2 s for the item and up to 0.3 s at random start
    // the sound after 0.7 to 1 s.
    sound->Play(subItem.Delay + item.Delay + late, subItem.FadeIn);
    return sound;
}

SoundsManager::Place SoundsManager::GetCurrentAudioListener() const {
    if (AudioListenerReference) return AudioListenerReference;
    Ref<Camera> camera = Camera::Main();
    return camera ? Place(&camera->Object()) : nullptr;
}
SoundsManager::Sound SoundsManager::Play(const std::string& audioID) {
    const Place listener = GetCurrentAudioListener();
    if (listener) return Play(audioID, listener->Position() + Vector3(0, 0, 1));
    CustomDebug::LogWarning("No AudioListener found in the scene");
    return {};
}
StreamingAudioBuffer& SoundsManager::StreamingBuffer() {
    Ref<StreamingAudioBuffer> buffer;
    return *SceneObjectExtension::GetRequiredComponent(&Object(), buffer);
}

// ----------------------------------------------------------------------------------- sounds that are playing

std::vector<SoundsManager::Sound> SoundsManager::GetPlayingAudioObjects(const std::string& soundID,
                                                                        bool includePausedAudio) {
    // Filters a copy, so callers can stop sounds in a loop whatever happens to the list. Without a
    // soundID, sounds of every name match.
    std::vector<Sound> found = sounds;
    std::erase_if(found, [&](const Sound& one) {
        return !one || !one->SubItem() || !(one->IsPlaying() || (includePausedAudio && one->IsPaused())) ||
               (!soundID.empty() && one->SoundID() != soundID);
    });
    return found;
}
std::vector<std::string> SoundsManager::GetUsedAudioClipNames() {
    std::vector<std::string> names;
    for (const Sound& sound : GetPlayingAudioObjects("", true))
        if (sound->SubItem()->SubItemType() == SoundClipType::StreamingClip)
            names.push_back(sound->SubItem()->Name());
    return names;
}

// Leaves paused sounds alone, unlike StopAllSounds. The result is false if the item is unknown,
// and also if none of its sounds is playing.
bool SoundsManager::Stop(const std::string& audioID, float fadeOut) {
    if (!GetAudioItem(audioID)) return false;
    const std::vector<Sound> playing = GetPlayingAudioObjects(audioID);
    for (const Sound& sound : playing) sound->Stop(fadeOut);
    return !playing.empty();
}
bool SoundsManager::Stop(const std::string& audioID, const Place& parent, float fadeOut) {
    if (!GetAudioItem(audioID)) return false;
    bool hasStopped = false;
    for (const Sound& sound : GetPlayingAudioObjects(audioID)) {
        if (sound->Object().Parent() != parent) continue;
        sound->Stop(fadeOut);
        hasStopped = true;
    }
    return hasStopped;
}
void SoundsManager::StopAllSounds(float fadeOut) {
    for (const Sound& sound : GetPlayingAudioObjects("", true)) sound->Stop(fadeOut);
}
void SoundsManager::PauseAllSounds(bool isPaused, const std::string& pauseSource) {
    for (const Sound& sound : GetPlayingAudioObjects("", true)) sound->Pause(isPaused, pauseSource);
}
void SoundsManager::PauseCategory(const std::string& categoryName, const std::string& pauseSource) {
    for (const Sound& sound : GetPlayingAudioObjects()) {
        const SoundsCategory* at = sound->SubItem()->Item->Category;
        // Climbs from the sound's category through its parents, so pausing a category also pauses
        // the sounds of those below it. The number of steps is limited, in case the parents form a
        // cycle.
        for (std::size_t i = 0; at && i < AudioCategories.size() && at->Name != categoryName; ++i)
            at = GetCategory(at->parentCategoryName);
        if (at && at->Name == categoryName) sound->Pause(true, pauseSource);
    }
}
void SoundsManager::SetDisableAudio(bool isDisabled) {
    // Acts only on a change. The separate pause source keeps sounds paused that something else has
    // paused too.
    if (std::exchange(audioDisabled, isDisabled) != isDisabled) PauseAllSounds(isDisabled, "DisableAudio");
}

SoundsManager::Sound SoundsManager::PlayMusic(const std::string& audioID) {
    if (!GetCurrentAudioListener()) return Play(audioID);  // without a listener, Play only logs a warning
    const Sound before = GetCurrentMusic();
    if (before && before->IsPlaying()) before->Stop(before->SubItem()->FadeOut);
    // If Play refuses, there is no current music any more, although the previous one has already
    // been told to stop.
    currentMusic = Play(audioID);
    if (currentMusic) currentMusic->IsMusic = true;
    return currentMusic;
}
bool SoundsManager::StopMusic(float fadeOut) {
    const Sound music = GetCurrentMusic();
    currentMusic = nullptr;
    if (music) music->Stop(fadeOut);
    return bool(music);
}
// The result says whether there is any current music, not whether this call paused it.
bool SoundsManager::PauseMusic(float fadeOut) {
    if (GetCurrentMusic()) currentMusic->Pause(true, "", fadeOut);
    return bool(GetCurrentMusic());
}
bool SoundsManager::UnpauseMusic() {
    // Must name the same source as PauseMusic, or SoundObject::Pause ignores the call.
    if (IsMusicPaused()) currentMusic->Pause(false, "");
    return bool(GetCurrentMusic());
}

// ------------------------------------------------------------------------------------------------- one sound

float SoundFader::Fade() const {
    // Also avoids a division by zero. Otherwise the value moves evenly: from 0 to 1 over 2 s, it
    // is 0.25 after 0.5 s.
    if (fadeDuration <= 0) return targetValue;
    return std::clamp(Lerp(initialValue, targetValue, Elapsed / fadeDuration), 0.f, 1.f);
}
void SoundFader::Begin(float seconds, float from, float to) {
    // A fade that interrupts another begins at the current value, so the volume doesn't jump. This
    // must be calculated before the fields below are overwritten.
    initialValue = Elapsed < fadeDuration ? Fade() : from;
    targetValue = to;
    fadeDuration = seconds;
    Elapsed = 0;
}

void SoundObject::SetVolume(float volume) {
    if (settings.volume == volume) return;
    settings.volume = volume;
    Apply();
}

void SoundObject::Play(float delay, float fadeIn) {
    StopRoutines();
    // Set before the delay, so OnFrame already counts playing time while the sound waits to start.
    isPlaying = true;
    isStopped = isPaused = scheduledNextItem = false;
    pauseSources.clear();
    playingTime = totalPlayingTime = 0;
    startPlayingTime = Clock::RealTime();
    StartRoutine(Begin(delay, fadeIn));
}
Routine SoundObject::Begin(float delay, float fadeIn) {
    if (delay > 0) co_await RealSeconds(delay);
    fader.Reset();
    fader.FadeIn(fadeIn);
    // Sets the volume before the audio starts, so that a fade-in isn't preceded by a moment at
    // another volume.
    Apply();
    OnPlay();
    co_await RunFader(fadeIn);
}
Routine SoundObject::RunFader(float seconds) {
    // Without a duration, the volume is applied once and no frame is awaited. Otherwise the Apply
    // after the loop runs with the time exceeded, and the clamp in Fade removes the overshoot.
    for (fader.Elapsed = 0; fader.Elapsed <= seconds; fader.Elapsed += Clock::DeltaTime()) {
        Apply();
        if (seconds <= 0) co_return;
        co_await NextFrame();
    }
    Apply();
}

// Each pause is held by its source, and the sound resumes only when the last one is lifted. If
// "DisableAudio" and another source have paused it, lifting one of them changes nothing yet. After
// Stop, pauses are ignored.
void SoundObject::Pause(bool pause, const std::string& source, float fadeTime) {
    if (isStopped) return;
    if (pause)
        pauseSources.insert(source);
    else if (pauseSources.erase(source) == 0 || !pauseSources.empty())
        return;
    // Cancels a running fade, and also a start that is still waiting for its delay.
    StopRoutines();
    pause ? fader.FadeOut(fadeTime) : fader.FadeIn(fadeTime);
    const auto apply = [this, pause] {
        isPaused = pause;
        ApplyPause();
    };
    if (!pause) apply();  // resumes first, so that the fade-in is heard
    StartRoutine([this, pause, fadeTime, apply]() -> Routine {
        co_await RunFader(fadeTime);
        if (pause) apply();
    });
}

void SoundObject::Stop(float fadeOut) {
    // Further calls are ignored, so they can't restart or shorten a fade-out that is under way.
    if (std::exchange(isStopped, true)) return;
    StopRoutines();
    fader.FadeOut(fadeOut);
    // Stops at once if there is no fade to run, if the object isn't live, or if the sound is
    // paused and there is nothing to hear.
    if (fadeOut <= 0 || !Object().IsLive() || isPaused) return StopSound();
    StartRoutine([this, fadeOut]() -> Routine {
        co_await RunFader(fadeOut);
        StopSound();
    });
}
void SoundObject::StopSound() {
    playingTime = 0;
    isPaused = isPlaying = scheduledNextItem = false;
    pauseSources.clear();
}

void SoundObject::OnFrame() {
    Ref<SoundsManager> manager = SoundsManager::InstanceIfExist();
    if (!isPlaying || isPaused) return;
    if (subItem && manager) {
        // The same product as in PlaySubItem. Comparing it every frame brings changes of the main,
        // item and category volumes to sounds that are already playing.
        const float master =
            manager->Volume() * subItem->Item->Volume * manager->VolumeTotal(*subItem->Item->Category);
        if (std::exchange(masterVolume, master) != master) Apply();
    }
    playingTime += Clock::UnscaledDeltaTime();
    totalPlayingTime += Clock::UnscaledDeltaTime();
    if (playingDuration > 0 && totalPlayingTime > playingDuration) StopSound();
}

void SoundObject::OnAfterFrame() {
    Ref<SoundsManager> manager = SoundsManager::InstanceIfExist();
    const float overlap = subItem ? subItem->Item->OverlapTime : 0;
    // Overlaps a sound with its own repetition: with an OverlapTime of 10, the next one starts
    // once this one has played for over 10 s. The flag is set last in the condition, so it changes
    // only when the rest holds, and the next one is requested once.
    if (manager && overlap > 0 && !isStopped && playingTime > overlap &&
        !std::exchange(scheduledNextItem, true)) {
        const float fadeOut = subItem->FadeOut;
        IsMusic ? manager->PlayMusic(SoundID()) : manager->Play(SoundID(), Position(), Object().Parent());
        // Returns at once if PlayMusic has already stopped this sound as the current music.
        Stop(fadeOut);
    }
    if (!subItem || !IsFinish()) return;  // sounds without a subItem were placed by hand: they stay
    // Emptied before the call, so the callback runs once and doesn't stay on the object for its
    // next use from the pool.
    if (onStopCallback) std::exchange(onStopCallback, nullptr)();
    ObjectPoolHelper::ReturnToPool(&Object());
}

// ------------------------------------------------------------------------------------------- types of sounds

AudioSource& SingleSoundObject::Source() {
    return *SceneObjectExtension::GetRequiredComponent(&Object(), source);
}
void SingleSoundObject::Apply() {
    Source().SetVolume(TotalVolume());
    Source().SetPitch(settings.pitch);
    Source().SetPan(settings.pan);
    Source().SetMuted(settings.mute);
    Source().SetLoop(loop);
}
void SingleSoundObject::ApplyDistance() {
    const Ref<SoundsManager> manager = SoundsManager::InstanceIfExist();
    const Ref<SceneObject> listener = manager ? manager->GetCurrentAudioListener() : nullptr;
    if (!listener) return;
    const float distance = Distance(Flat(Position()), Flat(listener->Position()));
    // A factor of its own, so that distance and fades don't overwrite each other. A spatialBlend
    // of 0 ignores the distance; with 0.5, a loudness of 0.4 becomes 0.7.
    Source().SetVolumeFactor(
        Lerp(1, LoudnessAt(distance, settings.minDistance, settings.maxDistance), settings.spatialBlend));
}
void SingleSoundObject::OnPlay() {
    ApplyDistance();
    // The fallback is the clip that StreamingSoundObject has loaded. Without a sub-item, the
    // source keeps the clip it has.
    if (SubItem()) Source().SetClip(SubItem()->clip ? SubItem()->clip : clip);
    Source().Play();
    hasBegun = true;
}
void SingleSoundObject::ApplyPause() {
    if (IsPaused()) return Source().Pause();
    hasBegun ? Source().Resume() : OnPlay();  // the pause may have cancelled a delayed start
}
void SingleSoundObject::StopSound() {
    SoundObject::StopSound();
    hasBegun = false;
    if (source) source->Stop();
}
void SingleSoundObject::OnFrame() {
    // The source tells when the clip has ended. Before the start and during a pause it isn't
    // asked, as its silence would then pass for the end.
    if (hasBegun && !IsPaused()) {
        isPlaying = Source().IsPlaying();
        ApplyDistance();
    }
    SoundObject::OnFrame();
}

// Postpones the normal start until the clip is loaded, so the delay and the fade-in count from
// then on.
void StreamingSoundObject::Play(float delay, float fadeIn) {
    waitForLoading = true;
    const std::string name = SubItem()->Name();
    SoundsManager::Instance()->StreamingBuffer().LoadClip(
        name, SubItem()->clipref.FullPath(),
        [self = Ref<StreamingSoundObject>(this), name, delay, fadeIn](const Ref<AudioClip>& loaded) {
            // The object may be gone by the time loading ends.
            if (!self) return;
            self->waitForLoading = false;
            self->clip = loaded;
            if (loaded) return self->SingleSoundObject::Play(delay, fadeIn);
            CustomDebug::LogWarning("Loaded audio clip is null. Name : " + name);
            self->StopSound();
        });
}

// Reports the error and then the end of the sound, so that whoever waits for this uid doesn't wait
// forever.
void ZQSoundManager::PlaySound(const std::string& uid) {
    const std::string error = "there is no native sound library";
    CustomDebug::Log(error);
    OnErrorSound(error);
    OnStoppedSound(uid);
}
void NativeSoundObject::OnEnable() {
    Subscribe(ZQSoundManager::OnStoppedSound, [this](const std::string& uid) {
        if (uid == uniqueID) isPlaying = false;
    });
}
void NativeSoundObject::OnPlay() {
    static int counter = 0;
    // Stored before PlaySound, which raises OnStoppedSound during the call; the handler compares
    // this id. The counter tells repeated plays of one clip apart.
    uniqueID = (SubItem() ? SubItem()->clipref.Id() : "") + "__" + ToText(++counter);
    ZQSoundManager::PlaySound(uniqueID);
}
