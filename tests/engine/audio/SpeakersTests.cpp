// What the sound hardware gets to hear, written into a file instead.

#include "engine/audio/Speakers.h"

#include <gtest/gtest.h>
#include <sndfile.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/TemporaryFolder.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Resources.h"

namespace {

using namespace std::chrono_literals;

// Loudness of each tenth of a second, as a digit; '.' is silence.
std::string Heard(const std::string& file) {
    SF_INFO info{};
    SNDFILE* sound = sf_open(file.c_str(), SFM_READ, &info);
    if (!sound) return "nothing was written";
    std::vector<float> tenth(std::size_t(info.samplerate / 10 * info.channels));
    std::string heard;
    while (sf_count_t got = sf_read_float(sound, tenth.data(), sf_count_t(tenth.size()))) {
        float peak = 0;
        for (sf_count_t i = 0; i < got; ++i) peak = std::max(peak, std::abs(tenth[std::size_t(i)]));
        heard += peak < 0.001f ? '.' : char('0' + std::min(9, int(peak * 10)));
    }
    sf_close(sound);
    return heard;
}

TEST(Speakers, PlayWhatTheyAreTold) {
    TemporaryFolder folder;
    std::ofstream(folder / "conf") << "[general]\ndrivers=wave\n[wave]\nfile=" << folder / "heard.wav"
                                   << "\n";
    setenv("ALSOFT_CONF", (folder / "conf").c_str(), 1);
    const std::string music = Resources::PathOf("sounds/files/theme_main.ogg");
    const std::string loop = Resources::PathOf("sounds/files/crowd_loop.ogg");

    Speakers::Start();
    Speakers::Play({{1, music, 60}});  // streamed, from its middle
    std::this_thread::sleep_for(1200ms);
    Speakers::Play({});
    std::this_thread::sleep_for(600ms);
    Speakers::Play({{2, loop, 9.9, 1, 1, true}, {3, "missing.ogg"}});  // over its end and on
    std::this_thread::sleep_for(900ms);
    Speakers::Stop();

    std::string heard = Heard(folder / "heard.wav");
    std::size_t silence = heard.find("...", heard.find_first_not_of('.'));
    ASSERT_NE(silence, std::string::npos) << heard;
    EXPECT_GE(silence, 8u) << heard;
    std::size_t again = heard.find_first_not_of('.', silence);
    ASSERT_NE(again, std::string::npos) << heard;
    EXPECT_GE(heard.find_last_not_of('.') - again, 5u) << heard;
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
