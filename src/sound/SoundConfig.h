#pragma once
// How each sound is played: its files, and fifteen properties. Each property comes from a template that
// similar sounds share, or is the sound's own.

#include <memory>

#include "engine/audio/Audio.h"
#include "engine/scene/Resources.h"

ENUM(SoundType, Common, Music)

// The properties that a sound doesn't take from its template, in the order of the fields of SoundProperties.
FLAGS(SoundConfigPropertyFlags, SoundType = 1, OutputGroup = 2, Loop = 4, Priority = 8, Volume = 16,
      Pitch = 32, StereoPan = 64, SpatialBlend = 128, DopplerLevel = 256, Spread = 512, RolloffMode = 1024,
      MinDistance = 2048, MaxDistance = 4096, CanBeStoppedAutomatically = 8192, SoundLimit = 16384)

// The game is 2D: the position of a sound only pans it to the left or right, by spatialBlend. If the sound
// has a minDistance of its own, it also gets softer with distance.
struct SoundProperties {
    RECORD(SoundProperties, soundType, outputGroup, loop, priority, volume, pitch, stereoPan, spatialBlend,
           dopplerLevel, spread, rolloffMode, minDistance, maxDistance, canBeStoppedAutomatically, soundLimit)

    ::SoundType soundType = ::SoundType::Common;
    std::string outputGroup;
    bool loop = false;
    int priority = 128;  // 0 (most important) to 255
    float volume = 1, pitch = 1, stereoPan = 0, spatialBlend = 0, dopplerLevel = 1;
    int spread = 0;       // degrees
    int rolloffMode = 0;  // see LoudnessAt
    float minDistance = 1, maxDistance = 500;
    bool canBeStoppedAutomatically = true;  // if too many sounds play at once
    // Number of sounds with the same key that may play at once; 0 or less: no limit.
    int soundLimit = -1;
};

// Volume factor for a distance: 1 up to minDistance. Beyond that, mode 0 halves it whenever the distance
// doubles; other modes lower it evenly, to 0 at maxDistance.
float LoudnessAt(float distance, float minDistance, float maxDistance, int rolloffMode = 0);

// The properties that similar sounds share: assets/settings/sounds/.
class SoundConfigTemplate : public SettingsAsset, public SoundProperties {
public:
    FIELDS(SoundConfigTemplate, SoundProperties, pitchVariation)
    static void DescribeMore(Class<SoundConfigTemplate>& c) { c.Extends<SettingsAsset>(); }
    float pitchVariation = 0;  // 0.1: the pitch varies by up to 10 % at each playing
};

// A sound file that is loaded on first use.
class SoundAddressableModel {
public:
    RECORD(SoundAddressableModel, assetReference, onlyManualUnload, shouldBePreloaded)
    bool OnlyManualUnload() const { return onlyManualUnload; }
    bool ShouldBePreloaded() const { return shouldBePreloaded; }
    bool IsValid() const { return !assetReference.empty(); }
    Ref<AudioClip> GetClip();
    void UnloadAddressable() { audioClip = nullptr; }

private:
    std::string assetReference;  // "sounds/files/button.ogg"
    bool onlyManualUnload = false, shouldBePreloaded = false;
    Ref<AudioClip> audioClip;
};

class SoundConfig : public SettingsAsset, private SoundProperties {
public:
    FIELDS(SoundConfig, SoundProperties, isAddressableAsset, clip, playRandomClip, randomClips,
           soundAddressableModel, overrideMask)
    static void DescribeMore(Class<SoundConfig>& c) {
        c.Extends<SettingsAsset>();
        c.Field("template", &SoundConfig::sharedTemplate);
    }

    // Getters return the template's property, unless overrideMask says that the sound has its own. Setters
    // add the property to the mask.
    SoundType TypeOfSound() const { return Of(Flag::SoundType).soundType; }
    const std::string& OutputGroup() const { return Of(Flag::OutputGroup).outputGroup; }
    bool Loop() const { return Of(Flag::Loop).loop; }
    int Priority() const { return Of(Flag::Priority).priority; }
    float Volume() const { return Of(Flag::Volume).volume; }
    float Pitch() const { return Of(Flag::Pitch).pitch; }
    float StereoPan() const { return Of(Flag::StereoPan).stereoPan; }
    float SpatialBlend() const { return Of(Flag::SpatialBlend).spatialBlend; }
    float DopplerLevel() const { return Of(Flag::DopplerLevel).dopplerLevel; }
    int Spread() const { return Of(Flag::Spread).spread; }
    int RolloffMode() const { return Of(Flag::RolloffMode).rolloffMode; }
    float MinDistance() const { return Of(Flag::MinDistance).minDistance; }
    float MaxDistance() const { return Of(Flag::MaxDistance).maxDistance; }
    bool CanBeStoppedAutomatically() const {
        return Of(Flag::CanBeStoppedAutomatically).canBeStoppedAutomatically;
    }
    int SoundLimit() const { return Of(Flag::SoundLimit).soundLimit; }
    bool IsSpeech() const { return OutputGroup() == "announcer"; }  // lowers all other sounds while it plays
    bool IsUiSound() const { return OutputGroup() == "page"; }      // lowered less for the announcer
    // Music that is part of a finishing scene: the theme is silent meanwhile.
    bool IsSceneMusic() const { return OutputGroup() == "music" && TypeOfSound() == ::SoundType::Common; }
    float LoudnessAt(float distance) const;

    void SetTypeOfSound(SoundType value) { Override(Flag::SoundType).soundType = value; }
    void SetOutputGroup(std::string value) { Override(Flag::OutputGroup).outputGroup = std::move(value); }
    void SetLoop(bool value) { Override(Flag::Loop).loop = value; }
    void SetPriority(int value) { Override(Flag::Priority).priority = value; }
    void SetVolume(float value) { Override(Flag::Volume).volume = value; }
    void SetPitch(float value) { Override(Flag::Pitch).pitch = value; }
    void SetStereoPan(float value) { Override(Flag::StereoPan).stereoPan = value; }
    void SetSpatialBlend(float value) { Override(Flag::SpatialBlend).spatialBlend = value; }
    void SetDopplerLevel(float value) { Override(Flag::DopplerLevel).dopplerLevel = value; }
    void SetSpread(int value) { Override(Flag::Spread).spread = value; }
    void SetRolloffMode(int value) { Override(Flag::RolloffMode).rolloffMode = value; }
    void SetMinDistance(float value) { Override(Flag::MinDistance).minDistance = value; }
    void SetMaxDistance(float value) { Override(Flag::MaxDistance).maxDistance = value; }
    void SetSoundLimit(int value) { Override(Flag::SoundLimit).soundLimit = value; }

    Ref<SoundConfigTemplate> Template() const { return sharedTemplate; }
    SoundConfigPropertyFlags Mask() const { return overrideMask; }
    void SetMask(SoundConfigPropertyFlags mask) { overrideMask = mask; }
    float PitchVariation() const { return sharedTemplate ? sharedTemplate->pitchVariation : 0; }

    bool IsValidConfig() const { return clip || soundAddressableModel.IsValid(); }
    void Initialize(const Ref<AudioClip>& newClip) { clip = newClip; }
    Ref<AudioClip> GetClip();  // clip for the next playing, or null
    bool IsAddressableAsset() const { return isAddressableAsset; }
    bool ShouldPreloadAddressable() const { return soundAddressableModel.ShouldBePreloaded(); }
    bool OnlyManualUnloadAddressable() const { return soundAddressableModel.OnlyManualUnload(); }
    void LoadAddressableAsset() { soundAddressableModel.GetClip(); }
    void UnloadAddressableAsset() { soundAddressableModel.UnloadAddressable(); }

private:
    friend class Class<SoundConfig>;
    friend class SoundDictionary;
    using Flag = SoundConfigPropertyFlags;
    const SoundProperties& Of(Flag property) const;
    SoundProperties& Override(Flag property);

    bool isAddressableAsset = false;
    Ref<SoundConfigTemplate> sharedTemplate;
    Ref<AudioClip> clip;
    bool playRandomClip = false;
    std::vector<Ref<AudioClip>> randomClips;
    SoundAddressableModel soundAddressableModel;
    SoundConfigPropertyFlags overrideMask{};
};

// Sounds by key. In assets/: an object, or the name of a file with one ("sounds/sounds.json"). Properties
// that are written there override the template's.
class SoundDictionary : public Dictionary<std::string, std::shared_ptr<SoundConfig>> {
public:
    void Read(const Json& json, Reader& reader);
};
template <>
struct Value<SoundDictionary> : PlainValue<SoundDictionary> {
    static void Read(SoundDictionary& value, const Json& json, Reader& reader) { value.Read(json, reader); }
    static Json Write(const SoundDictionary& value);
};
