/*
 * Answers a request from the cache, or queues its callback and runs a single loading routine per
 * clip name. When a load ends, its callbacks run first; then the file's size joins a running
 * total, and a total above the configured maximum starts an unloading pass. That pass asks
 * SoundsManager which clip names are in use and spares them.
 */
#include "dormant/sound/StreamingAudioBuffer.h"

#include <filesystem>

#include "dormant/sound/SoundsManager.h"
#include "engine/core/Clock.h"

REGISTER(ZQSoundsSettings)
REGISTER(StreamingAudioBuffer)

void BufferItem::UpdateLastLoadTime() {
    LastLoadTime = Clock::RealTime();
}

void StreamingAudioBuffer::LoadClip(const std::string& clipName, const std::string& clipPath,
                                    const Callback& onFinish) {
    if (cachedClips.Contains(clipName)) {
        BufferItem& item = cachedClips[clipName];
        item.UpdateLastLoadTime();
        return onFinish(item.Clip);
    }
    // Read before the next line, which creates the entry. Later requests for the same name only
    // join its list.
    const bool isLoading = loadingClips.Contains(clipName);
    loadingClips[clipName].push_back(onFinish);
    if (isLoading) return;
    const std::size_t folder = clipPath.find(STREAMING_ASSETS_FOLDER);
    std::string file =
        folder == clipPath.npos ? clipPath : clipPath.substr(folder + STREAMING_ASSETS_FOLDER.size());
    file.erase(0, file.find_first_not_of('/'));
    StartRoutine(Load(clipName, file));
}

Routine StreamingAudioBuffer::Load(std::string clipName, std::string file) {
    co_await NextFrame();
    Ref<AudioClip> clip = AudioClip::Load(file);
    if (clip && clip->Duration() <= 0) clip = nullptr;  // damaged; already logged
    // The list is copied and removed before any callback runs, so a callback may request the same
    // name again without changing the list being walked.
    const std::vector<Callback> callbacks = loadingClips.Get(clipName);
    loadingClips.Remove(clipName);
    float megabytes = 0;
    if (clip) {
        std::error_code error;
        const auto bytes = std::filesystem::file_size(Resources::PathOf(file), error);
        // A file of 5,000,000 bytes counts as 4.85. If its size can't be read, the clip is still
        // cached but adds nothing to the total.
        megabytes = error ? 0 : float(bytes) * MB_MULTIPLIER;
        cachedClips.Set(clipName, {clip, megabytes, Clock::RealTime()});
    }
    for (const Callback& callback : callbacks) callback(clip);
    // Comes after the callbacks, so that a clip they have just put to use can be reported as used.
    IncreaseBufferSize(megabytes);
}

void StreamingAudioBuffer::IncreaseBufferSize(float megabytes) {
    currentBufferSize += megabytes;
    if (currentBufferSize > ZQSoundsSettings::Instance()->MaxBufferSize()) UnloadAssets();
}

void StreamingAudioBuffer::UnloadAssets() {
    Ref<SoundsManager> manager = SoundsManager::InstanceIfExist();
    const std::vector<std::string> used =
        manager ? manager->GetUsedAudioClipNames() : std::vector<std::string>();
    std::vector<std::pair<double, std::string>> unused;
    // Names are gathered first because UnloadClip changes cachedClips.
    for (const auto& [name, item] : cachedClips)
        if (std::find(used.begin(), used.end(), name) == used.end())
            unused.emplace_back(item.LastLoadTime, name);
    std::sort(unused.begin(), unused.end());

    float freed = 0;
    for (const auto& [time, name] : unused) {
        freed += cachedClips[name].MemorySize;
        UnloadClip(name);
        // With a limit of 5, unused clips of 3, 2 and 4 all go: 3 + 2 only equals the limit.
        if (freed > ZQSoundsSettings::Instance()->ClipsSizeToUnload()) return;
    }
}

void StreamingAudioBuffer::UnloadClip(const std::string& clipName) {
    if (!cachedClips.Contains(clipName)) return;
    currentBufferSize -= cachedClips[clipName].MemorySize;
    cachedClips.Remove(clipName);
}
