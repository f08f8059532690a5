#pragma once
// Sound output is recorded to a file instead of played. OpenAL reads its settings only once per process, so
// all tests that open a sound device must share them.

#include <cstdlib>
#include <fstream>

#include "engine/TemporaryFolder.h"

constexpr int RECORDING_RATE = 44100;

// Returns the path of the recording. Call this before OpenAL is used. Each sound device begins a new
// recording.
inline const std::string& RecordSound() {
    static const TemporaryFolder folder;
    static const std::string file = [] {
        std::ofstream(folder / "conf")
            << "[general]\ndrivers=wave\nsample-type=int16\nchannels=stereo\nfrequency=" << RECORDING_RATE
            << "\n[wave]\nfile=" << folder / "heard.wav" << "\n";
        setenv("ALSOFT_CONF", (folder / "conf").c_str(), 1);
        unsetenv("ALSOFT_DRIVERS");  // it would override that file
        return folder / "heard.wav";
    }();
    return file;
}
