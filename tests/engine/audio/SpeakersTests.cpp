// Sound output, recorded to a file instead of played.

#include "engine/audio/Speakers.h"

#include <gtest/gtest.h>
#include <sndfile.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/TemporaryFolder.h"
#include "engine/audio/Audio.h"
#include "engine/audio/Recording.h"
#include "engine/scene/Resources.h"

namespace {

using namespace std::chrono_literals;

// Loudness of each tenth of a second so far, as a digit; '.' is silence.
std::string MeasureLoudness(const std::string& file) {
    std::ifstream recording(file, std::ios::binary);
    std::vector<std::int16_t> tenth(RECORDING_RATE / 10 * 2);
    // Skips the first tenth, which begins with the file's header.
    recording.ignore(long(tenth.size() * sizeof(tenth[0])));
    std::string heard;
    while (recording.read(reinterpret_cast<char*>(tenth.data()), long(tenth.size() * sizeof(tenth[0])))) {
        int peak = 0;
        for (int sample : tenth) peak = std::max(peak, std::abs(sample));
        heard += peak < 33 ? '.' : char('0' + std::min(9, peak / 3277));
    }
    return heard;
}

constexpr const char *SILENT = ".", *LOUD = "0123456789";

// Waits up to 30 seconds until the end of the recording sounds as expected: the last `tenths` characters of
// MeasureLoudness() must all occur in `loudness`. Returns "" on success, else what was heard.
std::string ListenFor(const char* loudness, std::size_t tenths, const std::string& file) {
    std::string heard;
    for (int tries = 0; tries < 300; ++tries) {
        std::this_thread::sleep_for(100ms);
        heard = MeasureLoudness(file);
        if (heard.size() < tenths) continue;
        if (heard.find_first_not_of(loudness, heard.size() - tenths) == std::string::npos) return "";
    }
    return "only " + heard;
}

void WriteHum(const std::string& file, float loudness) {
    SF_INFO info{};
    info.samplerate = RECORDING_RATE;
    info.channels = 2;
    info.format = SF_FORMAT_WAV | SF_FORMAT_PCM_16;
    std::vector<float> samples(RECORDING_RATE * 2);
    for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = i / 200 % 2 ? loudness : -loudness;
    SNDFILE* sound = sf_open(file.c_str(), SFM_WRITE, &info);
    sf_write_float(sound, samples.data(), sf_count_t(samples.size()));
    sf_close(sound);
}

TEST(Speakers, PlayStreamedLoopedAndCachedSounds) {
    TemporaryFolder folder;
    const std::string file = RecordSound();
    const std::string music = Resources::PathOf("sounds/files/theme_main.ogg");
    const std::string loop = Resources::PathOf("sounds/files/crowd_loop.ogg");

    Speakers::Start();
    Speakers::Play({{1, music, 60}});  // streamed, starting at 60 seconds
    EXPECT_EQ(ListenFor(LOUD, 8, file), "");
    Speakers::Play({});
    EXPECT_EQ(ListenFor(SILENT, 3, file), "");
    Speakers::Play({{2, loop, 9.9, 1, 1, true}, {3, "missing.ogg"}});  // loops past its end
    EXPECT_EQ(ListenFor(LOUD, 5, file), "");
    Speakers::Play({});
    EXPECT_EQ(ListenFor(SILENT, 3, file), "");

    // A short sound stays in memory until UnloadUnused: only then is its file read again.
    const std::string hum = folder / "hum.wav";
    const auto play = [&](std::uint64_t run, const char* loudness) {
        Speakers::Play({{run, hum, 0, 1, 1, true}});
        EXPECT_EQ(ListenFor(loudness, 3, file), "");
        Speakers::Play({});
        EXPECT_EQ(ListenFor(SILENT, 3, file), "");
    };
    WriteHum(hum, 0.2f);
    play(4, "123");
    WriteHum(hum, 0.7f);
    play(5, "123");
    Speakers::UnloadUnused();
    play(6, "6789");

    // A sound that has ended doesn't start again when another sound starts, although the game still lists it.
    Speakers::Play({{7, hum, 0, 1, 1, true}});
    EXPECT_EQ(ListenFor("6789", 3, file), "");
    Speakers::Play({{7, hum}});  // no loop any more: plays to its end
    EXPECT_EQ(ListenFor(SILENT, 3, file), "");
    const std::size_t end = MeasureLoudness(file).size();
    Speakers::Play({{7, hum}, {8, "missing.ogg"}});
    std::this_thread::sleep_for(500ms);
    EXPECT_EQ(MeasureLoudness(file).find_first_not_of(SILENT, end), std::string::npos);
    Speakers::Stop();
}

TEST(AudioClip, KnowsHowLongEveryFileLasts) {
    for (const std::string& path : Resources::List("sounds/files")) {
        SF_INFO info{};
        SNDFILE* sound = sf_open(Resources::PathOf(path).c_str(), SFM_READ, &info);
        ASSERT_TRUE(sound) << path;
        sf_close(sound);
        EXPECT_NEAR(AudioClip::Load(path)->Duration(), double(info.frames) / info.samplerate, 0.0001) << path;
    }
    EXPECT_FALSE(AudioClip::Load("sounds/files/nothing.ogg"));
    EXPECT_EQ(AudioClip::Load("sounds/sounds.json")->Duration(), 0);
}

}  // namespace
