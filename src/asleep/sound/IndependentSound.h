#pragma once
// Plays one WAV file on the device itself, beside all that the engine plays. It does so from a copy in the
// player's folder, which is made once.

#include <string>

namespace ZQIndependentSound {
// A file of assets/ by its name: "Sounds/intro.ogg" is intro.wav there. Ends the one before.
void PlaySound(const std::string& filePath);
void StopSound();
std::string GetFileNameWithExtension(const std::string& fileName);
// False, and a message, when there is nothing to copy.
bool TryCopyFileToPersistentStorage(const std::string& streamingAssetsFilePath,
                                    const std::string& persistentDataFilePath);
}  // namespace ZQIndependentSound
