#pragma once
// Gives all effects below it, or those of its list, one colour.

#include "engine/render/Particles.h"

class ParticleSystemColor : public Component {
public:
    FIELDS(ParticleSystemColor, Component, isNeedApplyToAllChildrens, affectedParticleSystems)
    ::Color Color();  // white without effects
    void SetColor(::Color color);

private:
    const std::vector<Ref<ParticleEffect>>& ParticleSystems();

    bool isNeedApplyToAllChildrens = true;
    std::vector<Ref<ParticleEffect>> affectedParticleSystems, cachedParticleSystems;
};
