/*
 * Resolves a sound key to its config and records how many sounds with that key may play at once.
 * The provider reads added holders live at each lookup, but takes their limits just once, when
 * AddDictionary runs. Both holder types share one rule for adding, which keeps the first entry and
 * logs a warning.
 */
#include "sound/SoundDictionaryProvider.h"

// ----------------------------------------------------------------------------------------------- holders

static void AddUnlessTaken(SoundDictionary& sounds, const std::string& key,
                           const std::shared_ptr<SoundConfig>& config) {
    if (sounds.Contains(key)) return Log::Warning("Config Holder already has an entry with key: {}", key);
    sounds.Set(key, config);
}

REGISTER(SoundConfigsHolder)

void SoundConfigsHolder::Add(const std::string& key, const std::shared_ptr<SoundConfig>& config) {
    AddUnlessTaken(presetSoundConfigs, key, config);
}

// A null config counts as invalid; an empty dictionary passes.
bool SoundConfigsHolder::IsEveryEntryValid() const {
    return std::all_of(presetSoundConfigs.begin(), presetSoundConfigs.end(),
                       [](const auto& entry) { return entry.second && entry.second->IsValidConfig(); });
}

REGISTER(InterchangeableSoundConfigsHolder)

void InterchangeableSoundConfigsHolder::Add(const std::string& key,
                                            const std::shared_ptr<SoundConfig>& config) {
    AddUnlessTaken(presetSoundConfigs, key, config);
}

void InterchangeableSoundConfigsHolder::Remove(const std::string& key) {
    if (!presetSoundConfigs.Remove(key)) Log::Warning("There is no entry with this key: {}", key);
}

// ---------------------------------------------------------------------------------------------- provider

std::shared_ptr<SoundConfig> SoundDictionaryProvider::GetSoundConfig(const std::string& key) const {
    // The provider's own sounds win over added ones with the same key.
    if (const auto* found = soundConfigs.Find(key)) return *found;
    for (const Ref<InterchangeableSoundConfigsHolder>& holder : additionalDictionaries)
        if (holder)
            if (const auto* found = holder->PresetSoundConfigs().Find(key)) return *found;
    return {};
}

void SoundDictionaryProvider::AddSound(const std::string& key, const std::shared_ptr<SoundConfig>& config,
                                       bool replaceIfExists) {
    if (soundConfigs.Contains(key) && !replaceIfExists) return;
    soundConfigs.Set(key, config);
    SetLimit(key, *config);
}

void SoundDictionaryProvider::AddSound(const std::string& key, const Ref<AudioClip>& clip,
                                       std::optional<int> limit, bool replaceIfExists) {
    auto config = std::make_shared<SoundConfig>();
    config->Initialize(clip);
    // Without a limit, -1 is stored, which SetLimit ignores, so LimitOf falls back to 0: no limit.
    config->SetSoundLimit(limit.value_or(-1));
    AddSound(key, config, replaceIfExists);
}

void SoundDictionaryProvider::SetLimit(const std::string& key, const SoundConfig& config) {
    // A value of 0 or less writes nothing, so a limit recorded earlier for this key stays in
    // force.
    if (config.SoundLimit() > 0) soundsLimiter.Set(key, config.SoundLimit());
}

void SoundDictionaryProvider::AddDictionary(const Ref<InterchangeableSoundConfigsHolder>& holder) {
    if (!holder) return Log::Warning("ConfigsHolder is null");
    auto& all = additionalDictionaries;
    if (std::find(all.begin(), all.end(), holder) != all.end())
        return Log::Warning("SoundManager already contains dictionary {}", holder->Name());
    all.push_back(holder);
    // Needs a config in each entry, since it is dereferenced here. A sound put into the holder
    // later can be found, but its limit isn't recorded.
    for (const auto& [key, config] : holder->PresetSoundConfigs()) SetLimit(key, *config);
}

void SoundDictionaryProvider::RemoveDictionary(const Ref<InterchangeableSoundConfigsHolder>& holder) {
    if (!holder) return Log::Warning("ConfigsHolder is null");
    // AddDictionary refuses duplicates, so this erases one entry at most; 0 means that the holder
    // wasn't there.
    if (std::erase(additionalDictionaries, holder) == 0)
        Log::Warning("SoundManager doesn't have dictionary {}", holder->Name());
}
