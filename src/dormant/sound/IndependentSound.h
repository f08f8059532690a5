#pragma once
// Plays a single WAV file directly on the audio device, independently of the engine's sounds. Before its
// first use, the file is copied to the player's folder.

#include <string>

namespace ZQIndependentSound {
// Plays a WAV file from assets/ and stops the previous one. Ignores folders and the extension in the path:
// "Sounds/intro.ogg" plays assets/intro.wav.
void PlaySound(const std::string& filePath);
void StopSound();
std::string GetFileNameWithExtension(const std::string& fileName);
// Does nothing if the copy exists. If the source can't be read, logs an error and returns false.
bool TryCopyFileToPersistentStorage(const std::string& streamingAssetsFilePath,
                                    const std::string& persistentDataFilePath);
}  // namespace ZQIndependentSound
