#pragma once
// Finds the sound that belongs to a key: first in the game's own dictionary, then in those attached to it.

#include "sound/SoundConfig.h"
#include "utils/AssetBackedSingleton.h"

// The game's sounds: assets/settings/SoundConfigsHolder.json.
class SoundConfigsHolder : public AssetBackedSingleton<SoundConfigsHolder> {
public:
    FIELDS(SoundConfigsHolder, AssetBackedSingleton<SoundConfigsHolder>, presetSoundConfigs)
    const SoundDictionary& PresetSoundConfigs() const { return presetSoundConfigs; }
    int Size() const { return int(presetSoundConfigs.Size()); }
    void Add(const std::string& key, const std::shared_ptr<SoundConfig>& config);  // unless the key is taken
    bool IsEveryEntryValid() const;

private:
    SoundDictionary presetSoundConfigs;
};

// Sounds that come and go with something.
class InterchangeableSoundConfigsHolder : public SettingsAsset {
public:
    FIELDS(InterchangeableSoundConfigsHolder, SettingsAsset, presetSoundConfigs)
    const SoundDictionary& PresetSoundConfigs() const { return presetSoundConfigs; }
    int Size() const { return int(presetSoundConfigs.Size()); }
    void Add(const std::string& key, const std::shared_ptr<SoundConfig>& config);  // unless the key is taken
    void Remove(const std::string& key);

private:
    SoundDictionary presetSoundConfigs;
};

class SoundDictionaryProvider {
public:
    std::shared_ptr<SoundConfig> GetSoundConfig(const std::string& key) const;  // or none
    // Not in what is attached.
    bool ContainsSound(const std::string& key) const { return soundConfigs.Contains(key); }
    const SoundDictionary& SoundConfigs() const { return soundConfigs; }
    // How many of a key may sound at once; 0: as many as there are.
    int LimitOf(const std::string& key) const { return soundsLimiter.Get(key, 0); }

    // A key that is taken keeps its sound unless told otherwise.
    void AddSound(const std::string& key, const std::shared_ptr<SoundConfig>& config, bool replaceIfExists);
    void AddSound(const std::string& key, const Ref<AudioClip>& clip, std::optional<int> limit,
                  bool replaceIfExists);
    // What is attached first is found first. The limits stay when a dictionary goes.
    void AddDictionary(const Ref<InterchangeableSoundConfigsHolder>& holder);
    void RemoveDictionary(const Ref<InterchangeableSoundConfigsHolder>& holder);

private:
    void SetLimit(const std::string& key, const SoundConfig& config);

    SoundDictionary soundConfigs;
    Dictionary<std::string, int> soundsLimiter;
    std::vector<Ref<InterchangeableSoundConfigsHolder>> additionalDictionaries;
};
