#pragma once
// Sources that play sound files. Their positions and ends are computed from the clock alone, so they are the
// same with and without sound hardware. The time scale doesn't affect them.

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Resources.h"

struct Voice;

class AudioClip : public Referable {
public:
    // Example: "sounds/files/button.ogg". If the file is missing, logs an error and returns null.
    static Ref<AudioClip> Load(std::string_view path);
    float Duration() const;  // seconds; 0 when the file is damaged
    const std::string& Path() const { return path; }

private:
    explicit AudioClip(std::string path) : path(std::move(path)) {}
    std::string path;
    mutable float duration = -1;  // not read yet
};

// In content, the name of a file in assets/sounds/files: "button".
template <>
struct Value<Ref<AudioClip>> : PlainValue<Ref<AudioClip>> {
    static void Read(Ref<AudioClip>& value, const Json& json, Reader& reader);
    static Json Write(const Ref<AudioClip>& value);
};

// Plays a clip. Stops when it is disabled. Any number of sources can play at once, but only the loudest are
// heard.
class AudioSource : public Component {
public:
    FIELDS(AudioSource, Component, loop, volume, pitch)
    ~AudioSource() override;

    void SetClip(const Ref<AudioClip>& newClip);  // stops the old one
    Ref<AudioClip> Clip() const { return clip; }
    void SetLoop(bool on) { loop = on; }
    bool Loops() const { return loop; }
    void SetVolume(float value);  // 0 to 1
    float Volume() const { return volume; }
    void SetVolumeFactor(float value) { volumeFactor = value; }  // for distance and ducking
    float VolumeFactor() const { return volumeFactor; }
    void SetPitch(float value);  // playback speed, above 0; 2: an octave higher, in half the time
    float Pitch() const { return pitch; }
    void SetPan(float value) { pan = value; }  // -1 (left) to 1 (right); works for mono files only
    float Pan() const { return pan; }
    void SetMuted(bool on) { muted = on; }  // plays on silently
    bool IsMuted() const { return muted; }

    void Play();  // from the beginning, or from Position() if it was paused or set before
    void Pause();
    void Resume();  // does nothing unless it is paused
    void Stop();
    bool IsPlaying() const { return state == State::Playing; }
    bool IsPaused() const { return state == State::Paused; }
    bool HasEnded() const { return hasEnded; }  // true if the last Play reached the end, or had no clip
    // Seconds. Above 0 from the frame after Play, even for the shortest sound; 0 after the end.
    float Position() const { return float(position); }
    void SetPosition(float seconds);

    void OnDisable() override;

private:
    friend class AudioMixer;
    enum class State { Silent, Playing, Paused };
    void End();

    Ref<AudioClip> clip;
    bool loop = false, muted = false, hasEnded = false;
    float volume = 1, pitch = 1, volumeFactor = 1, pan = 0;
    State state = State::Silent;
    double position = 0;
    std::uint64_t run = 0;  // changes with each start and jump, so that Speakers restarts the sound
};

namespace Audio {
void Start(bool silent);             // silent: without hardware
void Step(double realSeconds);       // called every frame, after everything that may start a sound
void Suspend(bool suspended);        // for a minimised game: silences all sounds and halts their positions
std::vector<Voice> AudibleVoices();  // the sounds that are heard now; the same with and without hardware
void Stop();
}  // namespace Audio
