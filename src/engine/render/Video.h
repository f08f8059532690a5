#pragma once
// A video of what the game draws, thirty pictures a second. ffmpeg writes it.

#include <cstdio>
#include <string>

#include "engine/render/Device.h"

class Video {
public:
    // Throws a message where ffmpeg is missing.
    Video(const std::string& file, int width, int height);
    ~Video() { Close(); }
    Video(const Video&) = delete;
    Video& operator=(const Video&) = delete;

    void Add(const Device::Pixels& picture);
    bool Close();  // false when the file couldn't be written

private:
    std::FILE* pipe = nullptr;
    bool isWhole = true;
};
