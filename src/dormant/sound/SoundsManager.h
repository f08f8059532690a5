#pragma once
// Plays sounds that are grouped in categories. Each sound can have several clips to choose from, and plays on
// a pooled object. The game itself uses the sound service in sound/SoundDecorator.h instead.

#include <set>

#include "dormant/sound/StreamingAudioBuffer.h"
#include "engine/render/Renderer.h"
#include "utils/AssetLink.h"
#include "utils/SingletonSceneBehaviour.h"

ENUM(SoundLoopMode, DoNotLoop = 0, LoopSubitem = 1, LoopSequence = 2)
ENUM(SoundPickSubItemMode, Disabled = 0, Random = 1, RandomNotSameTwice = 2, Sequence = 3, Simultaneously = 4)
ENUM(SoundClipType, Unknown = 0, Clip = 1, StreamingClip = 2, Native = 3)

namespace SoundUtility {
inline float TransformPitch(float semitones) {
    return std::exp2(semitones / 12);
}
}  // namespace SoundUtility

// How a sound is played. Only `pan` moves it to the left or right. spatialBlend is how much its volume
// depends on the distance: 0 not at all, 1 fully.
struct SoundSettings {
    bool mute = false;
    int priority = 128;
    float volume = 1, pitch = 1, pan = 0, spatialBlend = 0, spread = 0, minDistance = 1, maxDistance = 500;
    bool overrideZAxis = false;
    float zAxisPosition = 0;
    RECORD(SoundSettings, mute, priority, volume, pitch, pan, spatialBlend, spread, minDistance, maxDistance,
           overrideZAxis, zAxisPosition)
};

struct SoundItem;
struct SoundsCategory;

struct SoundSubItem {  // one clip of a SoundItem
    Ref<AudioClip> clip;
    AssetLink clipref;  // if `clip` is null: a file that is loaded when it is played
    float Probability = 1, Volume = 1;
    float PitchShift = 0;  // semitones
    float Pan2D = 0, Delay = 0;
    float RandomPitch = 0, RandomVolume = 0, RandomDelay = 0;  // largest deviation; RandomDelay is only added
    float FadeIn = 0, FadeOut = 0;                             // seconds
    RECORD(SoundSubItem, clip, clipref, Probability, Volume, PitchShift, Pan2D, Delay, RandomPitch,
           RandomVolume, RandomDelay, FadeIn, FadeOut)
    std::string Name() const { return clip ? clip->Path() : clipref.Name(); }
    SoundClipType SubItemType() const;

    SoundItem* Item = nullptr;    // set by SoundsManager
    float SummedProbability = 0;  // sum up to this clip, as a fraction of the total
};

struct SoundItem {  // a sound that can be played by its name
    std::string Name;
    SoundLoopMode Loop = SoundLoopMode::DoNotLoop;
    float Volume = 1;
    SoundPickSubItemMode SubItemPickMode = SoundPickSubItemMode::RandomNotSameTwice;
    int MaxInstanceCount = 0;      // 0: any number
    bool SkipWhenExeeded = false;  // false: stops the oldest one instead
    float Delay = 0;
    float OverlapTime = 0;  // seconds after which it starts again while the old sound fades out; 0: never
    float MinTimeBetweenPlays = 0.05f;
    bool overrideAudioSourceSettings = false;
    float audioSource_MinDistance = 1, audioSource_MaxDistance = 500;
    // Only for SoundPickSubItemMode::Simultaneously: seconds between the starts of the clips; negative: all
    // start at once.
    float delayBetweenSubItemsInSequence = -1;
    std::optional<SoundSettings> SoundSettingsOverride;
    std::vector<SoundSubItem> subItems;
    RECORD(SoundItem, Name, Loop, Volume, SubItemPickMode, MaxInstanceCount, SkipWhenExeeded, Delay,
           OverlapTime, MinTimeBetweenPlays, overrideAudioSourceSettings, audioSource_MinDistance,
           audioSource_MaxDistance, delayBetweenSubItemsInSequence, SoundSettingsOverride, subItems)
    SoundSubItem* ChooseSubItem();  // null if there is nothing to play

    SoundsCategory* Category = nullptr;
    int lastChosen = -1;
    double lastPlayedTime = -1;

private:
    int Pick(bool mayRepeat) const;
};

struct SoundsCategory {
    std::string Name;
    float volume = 1;
    std::string parentCategoryName;
    std::optional<SoundSettings> SoundSettingsOverride;
    std::vector<SoundItem> AudioItems;
    RECORD(SoundsCategory, Name, volume, parentCategoryName, SoundSettingsOverride, AudioItems)
};

class SoundFader {
public:
    float Fade() const;
    void FadeIn(float seconds) { Begin(seconds, 0, 1); }
    void FadeOut(float seconds) { Begin(seconds, 1, 0); }
    void Reset() { *this = {}; }
    float Elapsed = 0;

private:
    void Begin(float seconds, float from, float to);  // if a fade is running, starts at its current value
    float fadeDuration = 0, initialValue = 1, targetValue = 1;
};

// A sound that is playing. Each of SoundsManager's blueprints needs one of the subclasses.
class SoundObject : public Component {
public:
    FIELDS(SoundObject, Component, settings, loop, playingDuration)
    SoundSettings settings;
    bool loop = false;
    float masterVolume = 1;
    float playingDuration = 0;  // seconds after which it is stopped; 0: plays to its end
    bool IsMusic = false;
    std::function<void()> onStopCallback;

    const SoundSubItem* SubItem() const { return subItem; }
    void SetSubItem(const SoundSubItem* newSubItem) { subItem = newSubItem; }
    std::string SoundID() const { return subItem ? subItem->Item->Name : ""; }
    float TotalVolume() const { return settings.volume * masterVolume * fader.Fade(); }
    void SetVolume(float volume);
    bool IsPlaying() const { return isPlaying && !isPaused; }
    bool IsPaused() const { return isPaused; }
    double StartPlayingTime() const { return startPlayingTime; }

    virtual void Play(float delay, float fadeIn);
    // Each pause has a source. The sound resumes when all sources have ended their pauses.
    void Pause(bool pause, const std::string& source, float fadeTime = 0);
    void Stop(float fadeOut = 0);
    virtual bool IsFinish() const { return !isPlaying && !isPaused; }

    void OnFrame() override;
    void OnAfterFrame() override;
    void OnDisable() override { StopSound(); }

protected:
    virtual void Apply() {}  // passes volume, pitch etc. to the audio source
    virtual void OnPlay() {}
    virtual void ApplyPause() {}
    virtual void StopSound();
    bool isPlaying = true;

private:
    Routine Begin(float delay, float fadeIn);
    Routine RunFader(float seconds);

    const SoundSubItem* subItem = nullptr;
    SoundFader fader;
    std::set<std::string> pauseSources;
    bool isPaused = false, isStopped = false, scheduledNextItem = false;
    float playingTime = 0, totalPlayingTime = 0;
    double startPlayingTime = 0;
};

class SingleSoundObject : public SoundObject {
public:
    FIELDS(SingleSoundObject, SoundObject)
    void OnFrame() override;

protected:
    AudioSource& Source();
    void Apply() override;
    void OnPlay() override;
    void ApplyPause() override;
    void StopSound() override;
    Ref<AudioClip> clip;  // used if the sub-item has none

private:
    void ApplyDistance();
    Ref<AudioSource> source;
    bool hasBegun = false;
};

class StreamingSoundObject : public SingleSoundObject {
public:
    FIELDS(StreamingSoundObject, SingleSoundObject)
    void Play(float delay, float fadeIn) override;
    bool IsFinish() const override { return !waitForLoading && SingleSoundObject::IsFinish(); }

private:
    bool waitForLoading = false;
};

// Interface to a native sound library. There is none here, so each sound reports an error and ends at once.
namespace ZQSoundManager {
inline constexpr int SOURCE_AMOUNT = 28;
inline Event<std::string> OnStoppedSound, OnErrorSound;
void PlaySound(const std::string& uid);
}  // namespace ZQSoundManager

class NativeSoundObject : public SoundObject {
public:
    FIELDS(NativeSoundObject, SoundObject)
    void OnEnable() override;

protected:
    void OnPlay() override;

private:
    std::string uniqueID;
};

class SoundsManager : public SingletonSceneBehaviour<SoundsManager> {
public:
    FIELDS(SoundsManager, SingletonSceneBehaviour<SoundsManager>, AudioListenerReference, AudioCategories,
           DefaultSettings, SimpleSoundBlueprint, NativeSoundBlueprint, StreamingSoundBlueprint,
           PlayWithZeroVolume)
    using Sound = Ref<SoundObject>;
    using Place = Ref<SceneObject>;

    // Returns null if the sound can't be played, or not now: see MinTimeBetweenPlays and MaxInstanceCount.
    Sound Play(const std::string& audioID, Vector3 position, const Place& parent = nullptr);
    Sound Play(const std::string& audioID, const Place& parent) {
        return Play(audioID, parent->Position(), parent);
    }
    Sound Play(const std::string& audioID);  // in front of the listener
    bool Stop(const std::string& audioID, float fadeOut = 0);
    bool Stop(const std::string& audioID, const Place& parent, float fadeOut);
    void StopAllSounds(float fadeOut = 0);
    void PauseAllSounds(bool isPaused, const std::string& pauseSource);
    void PauseCategory(const std::string& categoryName, const std::string& pauseSource);
    bool IsPlaying(const std::string& audioID) { return !GetPlayingAudioObjects(audioID).empty(); }
    std::vector<Sound> GetPlayingAudioObjects(const std::string& soundID = "",
                                              bool includePausedAudio = false);
    std::vector<std::string> GetUsedAudioClipNames();

    // Only one piece of music plays at a time.
    Sound PlayMusic(const std::string& audioID);
    bool StopMusic(float fadeOut = 0);
    bool PauseMusic(float fadeOut = 0);
    bool UnpauseMusic();
    bool IsMusicPaused() const { return GetCurrentMusic() && currentMusic->IsPaused(); }
    Sound GetCurrentMusic() const {  // null if its pooled object now plays another sound
        return currentMusic && currentMusic->IsMusic ? currentMusic : nullptr;
    }

    float Volume() const { return mainVolume; }
    void SetVolume(float volume) { mainVolume = volume; }  // playing sounds follow in the next frame
    bool DisableAudio() const { return audioDisabled; }
    void SetDisableAudio(bool isDisabled);
    void SetCategoryVolume(const std::string& categoryName, float volume);
    float GetCategoryVolume(const std::string& categoryName);
    SoundsCategory* GetCategory(const std::string& name);
    SoundItem* GetAudioItem(const std::string& id);
    float VolumeTotal(const SoundsCategory& category);  // includes the volumes of all parent categories
    Place GetCurrentAudioListener() const;              // by default the main camera
    StreamingAudioBuffer& StreamingBuffer();

    void OnWake() override;
    void OnAppPause(bool isPaused) override { PauseAllSounds(isPaused, "OnApplicationPause"); }
    void OnDestroy() override;

private:
    void Link();
    Sound PlayItem(SoundItem& item, Vector3 position, const Place& parent);
    Sound PlaySubItem(SoundSubItem& subItem, Vector3 position, const Place& parent);
    Routine PlayOthers(std::string audioID, Vector3 position, Place parent);

    Place AudioListenerReference;
    std::vector<SoundsCategory> AudioCategories;
    SoundSettings DefaultSettings;
    Place SimpleSoundBlueprint, NativeSoundBlueprint, StreamingSoundBlueprint;
    bool PlayWithZeroVolume = false;
    bool audioDisabled = false;
    float mainVolume = 1;
    Sound currentMusic;
    std::vector<Sound> sounds;
};
