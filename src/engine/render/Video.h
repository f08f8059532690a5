#pragma once
// Records a video of the game with ffmpeg, at 30 frames per second.

#include <cstdio>
#include <string>

#include "engine/render/Device.h"

class Video {
public:
    // Throws std::runtime_error if ffmpeg is missing or can't be started.
    Video(const std::string& file, int width, int height);
    ~Video() { Close(); }
    Video(const Video&) = delete;
    Video& operator=(const Video&) = delete;

    void Add(const Device::Pixels& picture);
    bool Close();  // false if the file couldn't be written

private:
    std::FILE* pipe = nullptr;
    bool hasSucceeded = true;
};
