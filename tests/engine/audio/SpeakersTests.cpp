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

constexpr int RATE = 44100;

// Loudness of each tenth of a second so far, as a digit; '.' is silence.
std::string Heard(const std::string& file) {
    std::ifstream recording(file, std::ios::binary);
    std::vector<std::int16_t> tenth(RATE / 10 * 2);
    recording.ignore(long(tenth.size() * sizeof(tenth[0])));  // the first one begins with the file's head
    std::string heard;
    while (recording.read(reinterpret_cast<char*>(tenth.data()), long(tenth.size() * sizeof(tenth[0])))) {
        int peak = 0;
        for (int sample : tenth) peak = std::max(peak, std::abs(sample));
        heard += peak < 33 ? '.' : char('0' + std::min(9, peak / 3277));
    }
    return heard;
}

// Until the last so many tenths were all silent, or all weren't. A busy machine takes its time.
std::string ListenFor(bool isLoud, std::size_t tenths, const std::string& file) {
    std::string heard;
    for (int tries = 0; tries < 300; ++tries) {
        std::this_thread::sleep_for(100ms);
        heard = Heard(file);
        if (heard.size() < tenths) continue;
        const std::string last = heard.substr(heard.size() - tenths);
        if (last.find_first_of(isLoud ? "." : "0123456789") == std::string::npos) return "";
    }
    return "only " + heard;
}

TEST(Speakers, PlayWhatTheyAreTold) {
    TemporaryFolder folder;
    const std::string file = folder / "heard.wav";
    std::ofstream(folder / "conf")
        << "[general]\ndrivers=wave\nsample-type=int16\nchannels=stereo\nfrequency=" << RATE
        << "\n[wave]\nfile=" << file << "\n";
    setenv("ALSOFT_CONF", (folder / "conf").c_str(), 1);
    const std::string music = Resources::PathOf("sounds/files/theme_main.ogg");
    const std::string loop = Resources::PathOf("sounds/files/crowd_loop.ogg");

    Speakers::Start();
    Speakers::Play({{1, music, 60}});  // streamed, from its middle
    EXPECT_EQ(ListenFor(true, 8, file), "");
    Speakers::Play({});
    EXPECT_EQ(ListenFor(false, 3, file), "");
    Speakers::Play({{2, loop, 9.9, 1, 1, true}, {3, "missing.ogg"}});  // over its end and on
    EXPECT_EQ(ListenFor(true, 5, file), "");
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
