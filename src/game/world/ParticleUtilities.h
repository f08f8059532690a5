#pragma once
// Handles for several effects at once, and what ends them.

#include "engine/render/Particles.h"

// Plays and stops the effects of its list together.
class ParticleSystemHandler : public Component {
public:
    static void Describe(Class<ParticleSystemHandler>& c);
    void Play(bool withChildren = true);
    void Stop();
    void Pause();
    void Clear();
    bool IsAlive() const;
    void SetPlayDelay(float delay);
    bool IsPlaying() const;  // of the first; without one: no
    bool IsPaused() const;
    bool IsStopped() const;
    const std::vector<Ref<ParticleEffect>>& ParticleSystems() const { return particleSystems; }
    void OnWake() override;

private:
    std::vector<Ref<ParticleEffect>> particleSystems;
    bool isPlayOnAwake = true, isLooping = false;
};

// Gives its object back to its pool when its effect has ended.
class ParticleSystemAutoDestroy : public Component {
public:
    static void Describe(Class<ParticleSystemAutoDestroy>& c);
    void OnFrame() override;

private:
    Ref<ParticleEffect> systemRoot;  // none: the first on or below this object
};
