#pragma once
// Controls several particle effects together.

#include "engine/render/Particles.h"

class ParticleSystemHandler : public Component {
public:
    FIELDS(ParticleSystemHandler, Component, particleSystems)
    static void DescribeMore(auto& c) {
        c.Field("isPlayOnAwake", &ParticleSystemHandler::IsPlayOnAwake);
        c.Field("isLooping", &ParticleSystemHandler::IsLooping);
    }
    void Play(bool withChildren = true);
    void Stop();
    void Pause();
    void Clear();
    // Advances the effects by that many seconds at once, from the beginning or from where they are.
    void Simulate(float seconds, bool withChildren = true, bool restart = true);
    bool IsAlive() const;
    void SetPlayDelay(float delay);
    bool IsPlaying() const;  // of the first effect; false if there is none
    bool IsPaused() const;   // of the first effect; true if there is none
    bool IsStopped() const;
    const std::vector<Ref<ParticleEffect>>& ParticleSystems() const { return particleSystems; }
    void OnWake() override;
    bool IsPlayOnAwake = true, IsLooping = false;

private:
    std::vector<Ref<ParticleEffect>> CollectEffects(bool withChildren) const;

    std::vector<Ref<ParticleEffect>> particleSystems;
};
