/*
 * Plays voices through OpenAL on a separate thread. Play stores the wanted voices; Run copies them
 * and lets Output match them with its Players by run number, so that known runs are adjusted, new
 * ones begin and unwanted ones are dropped. Short sounds are decoded whole and shared, while long
 * ones are streamed through buffers that Continue refills. The lock guards wanted and the three
 * flags; the Output belongs to the thread alone. Stop must join the thread before the program
 * ends, because destroying a joinable std::thread terminates the program.
 */
#include "engine/audio/Speakers.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <sndfile.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <cstdlib>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <thread>
#include <utility>

#include "engine/core/Log.h"
#include "engine/scene/Resources.h"

namespace {

using Seconds = std::chrono::duration<double>;

constexpr double STREAMED_FROM = 12;      // seconds; shorter sounds are decoded once and kept
constexpr double BUFFER_SECONDS = 0.25;   // seconds in each of a stream's buffers
constexpr double UNCUT_SECONDS = 0.3;     // seconds; a sound with less than this left isn't cut off
constexpr double ATTACK_SECONDS = 0.1;    // below this position, a sound starts at 0 to keep its attack
constexpr Seconds REFILL_INTERVAL{0.05};  // how often streams are refilled
constexpr Seconds DEVICE_CHECK_INTERVAL{1};

class SoundFile {
public:
    explicit SoundFile(const std::string& path) : file(sf_open(path.c_str(), SFM_READ, &info)) {}
    ~SoundFile() { sf_close(file); }
    SoundFile(const SoundFile&) = delete;
    SoundFile& operator=(const SoundFile&) = delete;

    bool IsOpen() const { return file && (info.channels == 1 || info.channels == 2); }
    double Duration() const { return double(info.frames) / info.samplerate; }
    void Seek(double seconds) { sf_seek(file, sf_count_t(seconds * info.samplerate), SEEK_SET); }

    // Decodes the next part of the file into an OpenAL buffer. False at the end.
    bool ReadInto(ALuint buffer, double seconds) {
        if (!IsOpen()) return false;  // the file has disappeared since its duration was read
        // For stereo at 44100 Hz, 0.25 seconds are 11025 frames, or 22050 floats. Rounding up
        // saves the last frame when a duration times the rate comes out slightly below a whole
        // number.
        std::vector<float> read(std::size_t(std::ceil(seconds * info.samplerate)) *
                                std::size_t(info.channels));
        sf_count_t frames = sf_readf_float(file, read.data(), sf_count_t(read.size()) / info.channels);
        if (frames <= 0) return false;
        // Decoded peaks may lie a little above 1.
        std::vector<short> samples(std::size_t(frames) * std::size_t(info.channels));
        std::transform(read.begin(), read.begin() + std::ptrdiff_t(samples.size()), samples.begin(),
                       [](float value) { return short(std::lrint(std::clamp(value, -1.f, 1.f) * 32767)); });
        alBufferData(buffer, info.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     ALsizei(samples.size() * sizeof(short)), info.samplerate);
        return true;
    }

private:
    // Must be declared before file: sf_open fills it while file is initialised, and in the other
    // order its own initialiser would wipe the result.
    SF_INFO info{};
    SNDFILE* file;
};

// An OpenAL source that plays one sound.
class Player {
public:
    Player(const Voice& voice, ALuint whole, double duration) : voice(voice), duration(duration) {
        alGenSources(1, &source);
        alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(source, AL_ROLLOFF_FACTOR, 0);
        double from = voice.position < ATTACK_SECONDS ? 0 : voice.position;
        if (whole) {
            alSourcei(source, AL_BUFFER, ALint(whole));
            alSourcef(source, AL_SEC_OFFSET, float(from));
        } else {
            // A streaming Player has its own decoder and buffers, so two of them can play the same
            // file at different positions. At normal pitch, four buffers hold 4 * 0.25 = 1 second,
            // far more than the 0.05 seconds between refills.
            stream = std::make_unique<SoundFile>(voice.file);
            stream->Seek(from);
            streamStart = from;
            alGenBuffers(ALsizei(buffers.size()), buffers.data());
            for (ALuint buffer : buffers) Queue(buffer);
        }
        Follow(voice);
        alSourcePlay(source);
    }
    ~Player() {
        // The source goes first, because OpenAL doesn't delete buffers that are attached to one.
        // The buffer of a whole sound belongs to Output and stays.
        alDeleteSources(1, &source);
        if (stream) alDeleteBuffers(ALsizei(buffers.size()), buffers.data());
    }
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    std::uint64_t Run() const { return voice.run; }
    const std::string& File() const { return voice.file; }

    void Follow(const Voice& wanted) {
        voice = wanted;
        alSourcef(source, AL_GAIN, voice.volume);
        alSourcef(source, AL_PITCH, voice.pitch);
        // Puts the sound on a half circle in front of the listener: pan 0 gives (0, 0, -1), and
        // pan 0.6 gives (0.6, 0, -0.8). The pan must be within -1 to 1, or the root is NaN.
        alSource3f(source, AL_POSITION, voice.pan, 0, -std::sqrt(1 - voice.pan * voice.pan));
        // Not for a stream, where OpenAL would repeat the queued buffers instead of the file;
        // Queue rewinds the file instead.
        if (!stream) alSourcei(source, AL_LOOPING, voice.loop);
    }

    // Refills the buffers of a stream. Returns false when the sound is over.
    bool Continue() {
        ALint done = 0, state = 0;
        if (stream) {
            alGetSourcei(source, AL_BUFFERS_PROCESSED, &done);
            for (; done > 0; --done) {
                ALuint buffer = 0;
                alSourceUnqueueBuffers(source, 1, &buffer);
                // OpenAL counts a source's offset from the first buffer in the queue, so the start
                // of the queue moves on with each buffer taken out.
                streamStart += BUFFER_SECONDS;
                Queue(buffer);
            }
        }
        alGetSourcei(source, AL_SOURCE_STATE, &state);
        if (state != AL_STOPPED) return true;
        // A stopped source with an empty queue is at its end, because Queue adds nothing after the
        // end of a file. For a whole sound this stays 0.
        ALint queued = 0;
        if (stream) alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
        if (queued > 0) alSourcePlay(source);  // restarts the source after a buffer underrun
        return queued > 0;
    }

    // Lets a sound finish if Audio's clock ends it a little before the speakers do. The margin
    // grows with the pitch: with a duration of 2 seconds and pitch 2, it begins at 2 - 0.3 * 2 =
    // 1.4.
    bool IsNearlyOver() const {
        float offset = 0;
        alGetSourcef(source, AL_SEC_OFFSET, &offset);
        return !voice.loop && (streamStart + offset) + UNCUT_SECONDS * voice.pitch > duration;
    }

private:
    // At the end of a looping file, fills the buffer from the beginning. Without a loop the buffer
    // stays out of the queue, which then runs dry.
    void Queue(ALuint buffer) {
        bool isRead = stream->ReadInto(buffer, BUFFER_SECONDS);
        if (!isRead && voice.loop) {
            stream->Seek(0);
            isRead = stream->ReadInto(buffer, BUFFER_SECONDS);
        }
        if (isRead) alSourceQueueBuffers(source, 1, &buffer);
    }

    Voice voice;
    double duration, streamStart = 0;
    ALuint source = 0;
    std::unique_ptr<SoundFile> stream;
    std::array<ALuint, 4> buffers{};
};

struct Sound {
    ALuint buffer = 0;  // the whole decoded sound; 0 if it is streamed
    double duration = 0;
};

class Output {
public:
    bool Open() {
        device = alcOpenDevice(nullptr);
        // A high refresh rate, so that a hit is heard when it is seen. The limiter lowers the volume of
        // sounds that are too loud together, instead of clipping them.
        constexpr ALCint ATTRIBUTES[] = {ALC_REFRESH, 94, ALC_HRTF_SOFT, ALC_FALSE, ALC_OUTPUT_LIMITER_SOFT,
                                         ALC_TRUE,    0};
        if (device) context = alcCreateContext(device, ATTRIBUTES);
        return context && alcMakeContextCurrent(context);
    }
    // False when the headset was pulled out, or the sound server ended.
    bool IsConnected() const {
        ALCint isConnected = ALC_TRUE;
        if (context && alcIsExtensionPresent(device, "ALC_EXT_disconnect"))
            alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
        return context && isConnected;
    }
    ~Output() {
        // The order matters: Players use the buffers, both need the context, and a context can't
        // be destroyed while it is current. Streamed sounds have buffer 0, which OpenAL ignores.
        players.clear();
        for (const auto& [file, sound] : sounds) alDeleteBuffers(1, &sound.buffer);
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }

    void Follow(const std::vector<Voice>& voices) {
        std::map<std::uint64_t, const Voice*> byRun;
        for (const Voice& voice : voices) byRun[voice.run] = &voice;
        // Forgets runs that Audio has ended too, so that the set doesn't keep growing.
        std::erase_if(endedRuns, [&](std::uint64_t run) { return !byRun.contains(run); });
        // Takes the runs that have a Player out of byRun, so that those left over are new. A jump
        // or restart changes the number: the old Player goes, unless it is nearly over, and
        // another one begins.
        std::erase_if(players, [&](const auto& player) {
            auto found = byRun.find(player->Run());
            if (found == byRun.end()) return !player->IsNearlyOver();
            player->Follow(*found->second);
            byRun.erase(found);
            return false;
        });
        for (const auto& [run, voice] : byRun)
            if (!endedRuns.contains(run)) Begin(*voice);
    }
    void Continue() {
        std::erase_if(players, [this](const auto& player) {
            bool goesOn = player->Continue();
            if (!goesOn) endedRuns.insert(player->Run());
            return !goesOn;
        });
    }
    bool IsSounding() const { return !players.empty(); }
    void UnloadUnused() {
        // A buffer that a Player uses can't be deleted, so its sound stays. Without its entry, a
        // sound is decoded again by the next Begin.
        std::erase_if(sounds, [this](const auto& one) {
            const auto& [file, sound] = one;
            if (std::ranges::any_of(players, [&](const auto& player) { return player->File() == file; }))
                return false;
            alDeleteBuffers(1, &sound.buffer);
            return true;
        });
    }

private:
    void Begin(const Voice& voice) {
        Sound& sound = sounds[voice.file];
        // 0 marks a sound that isn't loaded yet. One of 11 seconds is then decoded into a buffer;
        // one of 12 seconds keeps buffer 0, which makes its Player stream it.
        if (sound.duration == 0) {
            SoundFile file(voice.file);
            if (!file.IsOpen()) {
                Log::WriteOnce(Log::Level::Error, "the sound " + voice.file + " can't be played");
                // Keeps Follow from opening the file again for this run. The next Play has a new
                // number and tries once more.
                endedRuns.insert(voice.run);
                return;
            }
            sound.duration = file.Duration();
            if (sound.duration < STREAMED_FROM) {
                alGenBuffers(1, &sound.buffer);
                file.ReadInto(sound.buffer, sound.duration);
            }
        }
        players.push_back(std::make_unique<Player>(voice, sound.buffer, sound.duration));
    }

    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::map<std::string, Sound> sounds;
    std::vector<std::unique_ptr<Player>> players;
    // The `run` numbers of sounds that OpenAL has finished, but Audio's clock hasn't. These sounds mustn't
    // start again.
    std::set<std::uint64_t> endedRuns;
};

std::mutex lock;
std::condition_variable hasChanged;
std::vector<Voice> wanted;
bool isNew = false, isUnloading = false, isStopping = false;
std::thread thread;

void Run() {
    auto output = std::make_unique<Output>();
    if (!output->Open()) return Log::Error("there is no sound device: the game is silent");
    auto lastDeviceCheck = std::chrono::steady_clock::now();
    bool isLost = false;
    for (;;) {
        std::vector<Voice> voices;
        bool unloads = false;
        {
            std::unique_lock guard(lock);
            auto isCalled = [] { return isNew || isUnloading || isStopping; };
            // With a lost device, just isStopping cuts the wait short, so that attempts to reopen
            // it stay a second apart. While something sounds, the thread wakes up in time for
            // refills; otherwise it sleeps until it is called.
            if (isLost)
                hasChanged.wait_for(guard, DEVICE_CHECK_INTERVAL, [] { return isStopping; });
            else if (output->IsSounding())
                hasChanged.wait_for(guard, REFILL_INTERVAL, isCalled);
            else
                hasChanged.wait(guard, isCalled);
            if (isStopping) return;
            isNew = false;
            unloads = std::exchange(isUnloading, false);
            // Copied in every round, even without news, because a reopened device starts with no
            // Players and needs the voices with their latest positions.
            voices = wanted;
        }
        if (const auto now = std::chrono::steady_clock::now();
            now - lastDeviceCheck >= DEVICE_CHECK_INTERVAL) {
            lastDeviceCheck = now;
            if (isLost || !output->IsConnected()) {
                output.reset();  // closes the lost device before another one is opened
                output = std::make_unique<Output>();
                isLost = !output->Open();
            }
        }
        if (isLost) continue;
        if (unloads) output->UnloadUnused();
        output->Follow(voices);
        output->Continue();
    }
}

// Leaves out the position, which changes from frame to frame and would wake the thread each time;
// a Player needs it just when it starts. The file needn't be compared, as a new clip comes with a
// new run number.
bool SoundsTheSame(const Voice& a, const Voice& b) {
    return a.run == b.run && a.volume == b.volume && a.pitch == b.pitch && a.pan == b.pan && a.loop == b.loop;
}

}  // namespace

void Speakers::Start() {
    if (thread.joinable()) return;
    // By default, OpenAL stays with the speakers when the player connects a headset. openal.conf changes
    // that.
    setenv("ALSOFT_CONF", Resources::PathOf("openal.conf").c_str(), false);
    // Starts after setenv, so that the variable is there when the thread opens the device. The
    // false above keeps a value that the environment has set already.
    thread = std::thread(Run);
}

void Speakers::Play(std::vector<Voice> voices) {
    std::lock_guard guard(lock);
    // Stays true until the thread has taken the list, even if a later call brings no further
    // change.
    isNew = isNew || !std::equal(voices.begin(), voices.end(), wanted.begin(), wanted.end(), SoundsTheSame);
    wanted = std::move(voices);
    if (isNew) hasChanged.notify_one();
}

void Speakers::UnloadUnused() {
    std::lock_guard guard(lock);
    isUnloading = true;
    hasChanged.notify_one();
}

void Speakers::Stop() {
    {
        std::lock_guard guard(lock);
        // Set under the lock, so that the thread can't miss it between checking the flags and
        // falling asleep.
        isStopping = true;
        hasChanged.notify_one();
    }
    // Joins without the lock, which the thread needs to wake up and see isStopping.
    if (thread.joinable()) thread.join();
    isStopping = false;
    wanted.clear();
}
