#pragma once
// Long sounds for SoundsManager, loaded when they are asked for. When their files grow too large together,
// those that nothing plays are given up, the one first that was not asked for longest. The engine streams
// them from the disk by itself: here they are only counted and kept by name.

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
    double LastLoadTime = 0;  // when it was last asked for; real time
    void UpdateLastLoadTime();
};

class StreamingAudioBuffer : public Component {
public:
    FIELDS(StreamingAudioBuffer, Component)
    static constexpr std::string_view STREAMING_ASSETS_FOLDER = "StreamingAssets";
    static constexpr float MB_MULTIPLIER = 9.7e-7f;  // megabytes in a byte
    using Callback = std::function<void(const Ref<AudioClip>&)>;

    // Everybody who asks is called back, with none when it can't be read: at once when it is there, else in
    // a later frame. "Assets/StreamingAssets/Music/theme.ogg" is Music/theme.ogg in the assets.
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
