/*
 * Plays sounds by the clock: unless suspended, Audio::Step hands the loudest voices to Speakers
 * and then advances the playing sources, which end when their position reaches the clip's
 * duration. Nothing flows back from Speakers. A source is in the mixer's list exactly while its
 * state is Playing, and it has a clip then; code that changes the state or the clip must keep to
 * this. The list holds plain pointers, so the destructor of a source takes it out.
 */
#include "engine/audio/Audio.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <vector>

#include "engine/audio/Speakers.h"
#include "engine/core/Log.h"
#include "engine/scene/Resources.h"

REGISTER(AudioSource)

// Keeps the list of playing sources, and advances their positions.
class AudioMixer {
public:
    // Also serves a source that is playing already: the new run number makes Speakers start it
    // afresh, and the check of the state keeps it from entering the list twice.
    void Add(AudioSource& source) {
        source.run = ++runs;
        if (source.state != AudioSource::State::Playing) playing.push_back(&source);
        source.state = AudioSource::State::Playing;
    }
    void Remove(AudioSource& source) { std::erase(playing, &source); }

    void Step(double seconds) {
        for (std::size_t i = 0; i < playing.size();) {
            // Refers to the source itself, not to its place in the list, so it stays valid when
            // Advance removes it.
            AudioSource& source = *playing[i];
            Advance(source, seconds);
            if (source.IsPlaying()) ++i;  // otherwise Advance has removed it from the list
        }
    }

    std::vector<Voice> Loudest(std::size_t count) const {
        std::vector<Voice> voices;
        for (const AudioSource* source : playing)
            if (!source->muted && source->volume > 0)
                voices.push_back({source->run, Resources::PathOf(source->clip->Path()), source->position,
                                  source->volume * source->volumeFactor, source->pitch, source->loop,
                                  source->pan});
        if (voices.size() > count) {
            // The stable sort keeps equally loud voices in the order of the list, so that the
            // choice among them doesn't flicker from frame to frame.
            std::ranges::stable_sort(voices, std::greater(), &Voice::volume);
            voices.resize(count);
        }
        return voices;
    }

private:
    static void Advance(AudioSource& source, double seconds) {
        const double duration = source.clip ? source.clip->Duration() : 0;
        // With frames of 0.016 seconds, a sound of 0.01 seconds is held at 0.01 in its first step
        // and ends in the second.
        const bool isFirstStep = source.position == 0;
        source.position += seconds * source.pitch;
        if (source.position < duration) return;
        if (duration > 0 && source.loop) {
            // Keeps the overshoot: with a duration of 2 seconds, 2.04 becomes 0.04. The run number
            // stays the same, as Speakers loops the sound by itself.
            source.position = std::fmod(source.position, duration);
        } else if (duration > 0 && isFirstStep) {
            source.position = duration;  // even the shortest sound must count as playing for one frame
        } else {
            source.End();
            source.hasEnded = true;
        }
    }

    std::vector<AudioSource*> playing;
    std::uint64_t runs = 0;
};

namespace {

constexpr std::size_t MOST_VOICES = 64;

AudioMixer mixer;
bool hasSpeakers = false, isSuspended = false;

std::map<std::string, std::unique_ptr<AudioClip>, std::less<>>& Clips() {
    static auto* clips = new std::map<std::string, std::unique_ptr<AudioClip>, std::less<>>;
    return *clips;
}

// Reads the duration of a Vorbis file from its first page (sample rate) and its last page (number of the last
// sample). Opening the file with a decoder takes a millisecond, which is too long for a frame that starts
// several new sounds.
double DurationOf(const std::string& path) {
    // The first packet follows 27 bytes of page header and a segment table of one byte. Its type
    // (1 byte), "vorbis" (6), version (4) and channel count (1) put the sample rate at 28 + 12 =
    // 40. In a page, the sample number follows "OggS" and two single bytes, at 6.
    constexpr std::size_t USUAL_PAGE = 8192, LARGEST_PAGE = 65307, RATE_AT = 40, SAMPLE_AT = 6;
    std::ifstream file(path, std::ios::binary);
    std::string head(RATE_AT + 4, '\0'), tail;
    file.read(head.data(), std::streamsize(head.size())).seekg(0, std::ios::end);
    const auto size = std::size_t(std::max(std::streamoff(0), std::streamoff(file.tellg())));
    std::size_t page = tail.npos;
    // Tries the short tail first, and reads the longer one if no page starts in it.
    for (std::size_t most : {USUAL_PAGE, LARGEST_PAGE}) {
        if (page != tail.npos) break;
        tail.resize(std::min(most, size));
        file.seekg(std::streamoff(size - tail.size())).read(tail.data(), std::streamsize(tail.size()));
        page = tail.rfind("OggS");
    }
    if (!file || head.compare(29, 6, "vorbis") != 0 || page == std::string::npos ||
        page + SAMPLE_AT + 8 > tail.size())
        return 0;
    std::uint32_t rate;
    std::int64_t lastSample;
    std::memcpy(&rate, head.data() + RATE_AT, sizeof(rate));
    std::memcpy(&lastSample, tail.data() + page + SAMPLE_AT, sizeof(lastSample));
    return rate && lastSample > 0 ? double(lastSample) / rate : 0;
}

}  // namespace

// ----------------------------------------------------------------------------------------------- AudioClip

Ref<AudioClip> AudioClip::Load(std::string_view path) {
    auto found = Clips().find(path);
    if (found == Clips().end()) {
        std::unique_ptr<AudioClip> clip;
        if (Resources::Exists(path))
            clip.reset(new AudioClip(std::string(path)));
        else
            Log::Error("the sound {} is missing", path);
        // Keeps null for a missing file too, so that its error is logged once.
        found = Clips().emplace(path, std::move(clip)).first;
    }
    return found->second.get();
}

float AudioClip::Duration() const {
    if (duration < 0) {
        duration = float(DurationOf(Resources::PathOf(path)));
        if (duration == 0) Log::Error("the sound {} can't be read", path);
    }
    return duration;
}

void Value<Ref<AudioClip>>::Read(Ref<AudioClip>& value, const Json& json, Reader& reader) {
    value = nullptr;
    if (json.is_null()) return;
    if (!json.is_string())
        return reader.Complain("expected the name of a file in sounds/files/, without .ogg");
    value = AudioClip::Load("sounds/files/" + json.get<std::string>() + ".ogg");
    if (!value) reader.Complain("there is no sound file \"" + json.get<std::string>() + "\"");
}
Json Value<Ref<AudioClip>>::Write(const Ref<AudioClip>& value) {
    return value ? Json(std::filesystem::path(value->Path()).stem().string()) : Json();
}

// --------------------------------------------------------------------------------------------- AudioSource

AudioSource::~AudioSource() {
    End();
}

void AudioSource::SetClip(const Ref<AudioClip>& newClip) {
    if (clip == newClip) return;
    // The mixer reads the clip of a playing source without a null check, so the source must leave
    // the list before its clip changes.
    Stop();
    clip = newClip;
}
void AudioSource::SetVolume(float value) {
    volume = std::clamp(value, 0.f, 1.f);
}
void AudioSource::SetPitch(float value) {
    pitch = std::clamp(value, 0.01f, 100.f);
}

// A playing source starts over, while a silent or paused one goes on from its position. Without a
// clip it counts as ended at once, so code that waits for HasEnded doesn't wait forever.
void AudioSource::Play() {
    if (!IsRunning()) return;
    if (state == State::Playing) position = 0;
    hasEnded = !clip;
    if (clip) mixer.Add(*this);
}
void AudioSource::Pause() {
    if (state != State::Playing) return;
    mixer.Remove(*this);
    state = State::Paused;
}
void AudioSource::Resume() {
    if (state == State::Paused) mixer.Add(*this);
}
void AudioSource::Stop() {
    hasEnded = false;
    End();
}
// Leaves hasEnded alone, because Stop and Advance share this method and set different values.
void AudioSource::End() {
    mixer.Remove(*this);
    state = State::Silent;
    position = 0;
}
void AudioSource::SetPosition(float seconds) {
    const float duration = clip ? clip->Duration() : 0;
    position = std::clamp(seconds, 0.f, duration);
    // A new run number is needed here, since Speakers ignores a changed position within the same
    // run.
    if (state == State::Playing) mixer.Add(*this);
}
void AudioSource::OnDisable() {
    Stop();
}

// --------------------------------------------------------------------------------------------------- Audio

void Audio::Start(bool silent) {
    hasSpeakers = !silent;
    isSuspended = false;
    if (hasSpeakers) Speakers::Start();
}

void Audio::Step(double realSeconds) {
    if (isSuspended) return;
    // The speakers come first, so that new sounds start at position 0.
    if (hasSpeakers) Speakers::Play(mixer.Loudest(MOST_VOICES));
    mixer.Step(realSeconds);
}

std::vector<Voice> Audio::AudibleVoices() {
    return mixer.Loudest(MOST_VOICES);
}

// Speakers gets an empty list, but the sources stay in the mixer with their positions, so the
// first Step after the pause sends them again.
void Audio::Suspend(bool suspended) {
    isSuspended = suspended;
    if (suspended && hasSpeakers) Speakers::Play({});
}

void Audio::Stop() {
    if (hasSpeakers) Speakers::Stop();
    hasSpeakers = false;
}
