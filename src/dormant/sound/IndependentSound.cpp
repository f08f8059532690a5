/*
 * Plays one WAV file at a time through SDL. PlaySound reduces the path to a file name, closes the
 * previous device, makes sure of the copy in the user's folder and queues the whole file on a new
 * device. The device handle is the only shared state, and 0 means that none is open.
 */
#include "dormant/sound/IndependentSound.h"

#include <SDL.h>

#include <filesystem>

#include "engine/host/Files.h"
#include "utils/CustomDebug.h"
#include "utils/PathUtils.h"

static SDL_AudioDeviceID device = 0;

std::string ZQIndependentSound::GetFileNameWithExtension(const std::string& fileName) {
    return std::filesystem::path(fileName).stem().string() + ".wav";
}

bool ZQIndependentSound::TryCopyFileToPersistentStorage(const std::string& source,
                                                        const std::string& target) {
    if (Files::Exists(target)) return true;
    const auto content = Files::Exists(source) ? Files::Read(source) : std::nullopt;
    if (content) return Files::WriteAtomically(target, *content);
    CustomDebug::LogError("UWR Error: " + source + " can't be read");
    return false;
}

// Returns false and logs an error if the file can't be played.
static bool PlayOnDevice(const std::string& file) {
    SDL_AudioSpec format{};
    Uint8* samples = nullptr;
    Uint32 length = 0;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_LoadWAV(file.c_str(), &format, &samples, &length)) {
        device = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
        // The queue takes its own copy of the samples, so they can be freed right away.
        if (device) SDL_QueueAudio(device, samples, length);
        SDL_FreeWAV(samples);
    }
    // Relies on device being 0 on entry, which PlaySound ensures by calling StopSound first.
    if (!device) {
        CustomDebug::LogError(file + " can't be played: " + SDL_GetError());
        return false;
    }
    // SDL opens a device paused, so playback begins only here.
    SDL_PauseAudioDevice(device, 0);
    return true;
}

void ZQIndependentSound::PlaySound(const std::string& filePath) {
    const std::string name = GetFileNameWithExtension(filePath);
    const std::string copy = PathUtils::AppendPathComponent(Files::UserFolder(), name);
    StopSound();
    if (TryCopyFileToPersistentStorage(PathUtils::GetStreamingAssetsFile(name), copy)) PlayOnDevice(copy);
}
void ZQIndependentSound::StopSound() {
    if (device) SDL_CloseAudioDevice(std::exchange(device, 0));
}
