#pragma once
// Finds the sound for a key: first in the game's own dictionary, then in those that were added.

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

// Sounds that are available only for a while: see AddDictionary.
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
    std::shared_ptr<SoundConfig> GetSoundConfig(const std::string& key) const;  // or null
    // Doesn't look in added dictionaries.
    bool ContainsSound(const std::string& key) const { return soundConfigs.Contains(key); }
    const SoundDictionary& SoundConfigs() const { return soundConfigs; }
    // How many sounds with this key may play at once; 0: no limit.
    int LimitOf(const std::string& key) const { return soundsLimiter.Get(key, 0); }

    // If the key is taken, the old sound stays, unless replaceIfExists is set.
    void AddSound(const std::string& key, const std::shared_ptr<SoundConfig>& config, bool replaceIfExists);
    void AddSound(const std::string& key, const Ref<AudioClip>& clip, std::optional<int> limit,
                  bool replaceIfExists);
    // Dictionaries are searched in the order in which they were added. Removing one leaves its limits in
    // place.
    void AddDictionary(const Ref<InterchangeableSoundConfigsHolder>& holder);
    void RemoveDictionary(const Ref<InterchangeableSoundConfigsHolder>& holder);

private:
    void SetLimit(const std::string& key, const SoundConfig& config);

    SoundDictionary soundConfigs;
    Dictionary<std::string, int> soundsLimiter;
    std::vector<Ref<InterchangeableSoundConfigsHolder>> additionalDictionaries;
};
