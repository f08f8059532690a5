#pragma once
// Loads long sounds for SoundsManager on demand, and keeps them by name. When their files exceed a total
// size, those that aren't playing are unloaded, the least recently requested first. Only the sizes are
// counted here: the engine itself streams the files from disk.

#include "engine/audio/Audio.h"
#include "utils/AssetBackedSingleton.h"

class ZQSoundsSettings : public AssetBackedSingleton<ZQSoundsSettings> {
public:
    FIELDS(ZQSoundsSettings, AssetBackedSingleton<ZQSoundsSettings>, maxBufferSize, clipsSizeToUnload)
    float MaxBufferSize() const { return maxBufferSize; }
    float ClipsSizeToUnload() const { return clipsSizeToUnload; }

private:
    float maxBufferSize = 10, clipsSizeToUnload = 5;  // megabytes
};

struct BufferItem {
    Ref<AudioClip> Clip;
    float MemorySize = 0;     // megabytes
    double LastLoadTime = 0;  // real time of the last request
    void UpdateLastLoadTime();
};

class StreamingAudioBuffer : public Component {
public:
    FIELDS(StreamingAudioBuffer, Component)
    static constexpr std::string_view STREAMING_ASSETS_FOLDER = "StreamingAssets";
    static constexpr float MB_MULTIPLIER = 9.7e-7f;  // megabytes per byte
    using Callback = std::function<void(const Ref<AudioClip>&)>;

    // Calls back with the clip, or with null if it can't be read: at once if it is already loaded, otherwise
    // in a later frame. The path may contain the folder StreamingAssets, which stands for assets/:
    // "Assets/StreamingAssets/Music/theme.ogg" is assets/Music/theme.ogg.
    void LoadClip(const std::string& clipName, const std::string& clipPath, const Callback& onFinish);
    void UnloadClip(const std::string& clipName);
    void UnloadAssets();
    float CurrentBufferSize() const { return currentBufferSize; }
    bool IsCached(const std::string& clipName) const { return cachedClips.Contains(clipName); }

private:
    Routine Load(std::string clipName, std::string file);
    void IncreaseBufferSize(float megabytes);

    Dictionary<std::string, BufferItem> cachedClips;
    Dictionary<std::string, std::vector<Callback>> loadingClips;
    float currentBufferSize = 0;
};
