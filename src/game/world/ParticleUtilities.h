#pragma once
// Handles for several effects at once, and what ends them.

#include "engine/render/Particles.h"

// Plays and stops the effects of its list together.
class ParticleSystemHandler : public Component {
public:
    FIELDS(ParticleSystemHandler, Component, particleSystems)
    static void DescribeMore(Class<ParticleSystemHandler>& c) {
        c.Field("isPlayOnAwake", &ParticleSystemHandler::IsPlayOnAwake);
        c.Field("isLooping", &ParticleSystemHandler::IsLooping);
    }
    void Play(bool withChildren = true);
    void Stop();
    void Pause();
    void Clear();
    // So many seconds at once, from the beginning or from where they are.
    void Simulate(float seconds, bool withChildren = true, bool restart = true);
    bool IsAlive() const;
    void SetPlayDelay(float delay);
    bool IsPlaying() const;  // of the first; without one: no
    bool IsPaused() const;
    bool IsStopped() const;
    const std::vector<Ref<ParticleEffect>>& ParticleSystems() const { return particleSystems; }
    void OnWake() override;
    bool IsPlayOnAwake = true, IsLooping = false;

private:
    std::vector<Ref<ParticleEffect>> Chosen(bool withChildren) const;

    std::vector<Ref<ParticleEffect>> particleSystems;
};

// Gives its object back to its pool when its effect has ended.
class ParticleSystemAutoDestroy : public Component {
public:
    FIELDS(ParticleSystemAutoDestroy, Component, systemRoot)
    void OnFrame() override;

private:
    Ref<ParticleEffect> systemRoot;  // none: the first on or below this object
};
