/*
 * Works out how a sound is played and which clip it uses. Each property is looked up through a
 * mask, which decides between the sound's own value and the template's. Reading a dictionary
 * builds one config per key and fills in that mask from the fields that were written. Clips are
 * fixed, picked at random, or loaded on demand.
 */
#include "sound/SoundConfig.h"

#include "engine/core/Random.h"

REGISTER(SoundConfigTemplate)

// ------------------------------------------------------------------------------------------- SoundConfig

Ref<AudioClip> SoundAddressableModel::GetClip() {
    if (audioClip || !IsValid()) return audioClip;
    audioClip = AudioClip::Load(assetReference);
    // A clip without length is dropped, so the next call tries to load the file again.
    if (audioClip && audioClip->Duration() == 0) {
        Log::Error("Incorrect addressable type for sound AssetReference");
        audioClip = nullptr;
    }
    return audioClip;
}

REGISTER(SoundConfig)

float LoudnessAt(float distance, float minDistance, float maxDistance, int rolloffMode) {
    if (distance <= minDistance || maxDistance <= minDistance) return 1;
    // With distances of 100 and 500, a sound at 200 gets 0.5 here and 0.75 in the other modes.
    // Here the factor stays at 0.2 beyond 500.
    if (rolloffMode == 0) return minDistance / std::min(distance, maxDistance);
    return std::max(0.f, (maxDistance - distance) / (maxDistance - minDistance));
}

float SoundConfig::LoudnessAt(float distance) const {
    // A minDistance from the template doesn't count: without its own, the sound is equally loud at
    // any distance.
    if (!Has(overrideMask, Flag::MinDistance)) return 1;
    return Lerp(1, ::LoudnessAt(distance, MinDistance(), MaxDistance(), RolloffMode()), SpatialBlend());
}

const SoundProperties& SoundConfig::Of(Flag property) const {
    if (sharedTemplate && !Has(overrideMask, property)) return *sharedTemplate;
    return *this;
}

SoundProperties& SoundConfig::Override(Flag property) {
    overrideMask = overrideMask | property;
    return *this;
}

Ref<AudioClip> SoundConfig::GetClip() {
    if (isAddressableAsset) return soundAddressableModel.GetClip();
    if (!playRandomClip) return clip;
    // Never plays the same clip twice in a row: the last one is at the end of the list, where the random
    // index can't reach it.
    const int others = int(randomClips.size()) - 1;
    // A single clip has nothing to swap with, and is played each time.
    if (others > 0)
        std::swap(randomClips[std::size_t(CosmeticRandom().Integer(0, others))], randomClips.back());
    return randomClips.empty() ? nullptr : randomClips.back();
}

// --------------------------------------------------------------------------------------- SoundDictionary

void SoundDictionary::Read(const Json& json, Reader& reader) {
    Clear();
    if (json.is_string()) return Read(Resources::ReadJson(json.get<std::string>()), reader);
    if (!json.is_object()) return reader.Complain("expected an object with a sound for each key");
    const std::vector<FieldInfo>& properties = ClassOf<SoundProperties>().fields;
    for (const auto& [key, members] : json.items()) {
        Reader::PathScope inside(reader, key);
        if (!members.is_object()) {
            reader.Complain("expected an object with the fields of a sound");
            continue;
        }
        auto config = std::make_shared<SoundConfig>();
        ClassOf<SoundConfig>().Read(config.get(), members, reader);
        // Without a written mask, the properties present in the JSON become the sound's own. The
        // bit follows from the field's position: loop is third, so 1 << 2 gives 4.
        if (!members.contains("overrideMask"))
            for (std::size_t i = 0; i < properties.size(); ++i)
                if (members.contains(properties[i].name)) config->Override(SoundConfigPropertyFlags(1 << i));
        Set(key, config);
    }
}

Json Value<SoundDictionary>::Write(const SoundDictionary& value) {
    Json json = Json::object();
    for (const auto& [key, config] : value) json[key] = ClassOf<SoundConfig>().Write(config.get());
    return json;
}
