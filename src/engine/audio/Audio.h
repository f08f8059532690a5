#pragma once
// Sources that play sound files. Without hardware sound runs on the virtual clock, so that it ends when it
// would. It doesn't heed the time scale.

#include <string>

#include "engine/scene/Scene.h"

class AudioClip : public Referable {
public:
    static Ref<AudioClip> Load(
        std::string_view path);  // "sounds/files/button.ogg"; missing: logged once, none
    float Duration() const { return duration; }
    const std::string& Path() const { return path; }

private:
    friend class AudioDevice;
    std::string path;
    float duration = 0;
    unsigned buffer = 0;
};

// A source in the scene. On an object that isn't live it is silent and doesn't play; it never starts by
// itself.
class AudioSource : public Component {
public:
    static void Describe(Class<AudioSource>& c);
    ~AudioSource() override;

    void SetClip(const Ref<AudioClip>& newClip);
    Ref<AudioClip> Clip() const { return clip; }
    void SetLoop(bool on);
    bool Loops() const { return loop; }
    void SetVolume(float value);  // 0 to 1
    float Volume() const { return volume; }
    void SetPitch(float value);  // a factor
    float Pitch() const { return pitch; }
    void SetMuted(bool on);  // plays on silently
    bool IsMuted() const { return muted; }

    void Play();
    void Pause();
    void Resume();
    void Stop();
    bool IsPlaying() const;
    bool HasEnded() const;   // was played to its natural end since the last Play
    float Position() const;  // seconds; 0 after a natural end
    void SetPosition(float seconds);

    void OnDisable() override;

private:
    friend class AudioDevice;
    Ref<AudioClip> clip;
    bool loop = false, muted = false, ended = false;
    float volume = 1, pitch = 1;
    unsigned source = 0;
};

namespace Audio {
// False: no device; everything works silently on the virtual clock.
bool Start(bool silent);
void Step(double realSeconds);  // the frame calls it
void Suspend(bool suspended);   // in the background positions stand still
void Stop();
}  // namespace Audio
