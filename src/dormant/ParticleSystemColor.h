#pragma once
// Sets one colour for several particle effects: either all effects of its object and of the object's
// descendants, or only affectedParticleSystems.

#include "engine/render/Particles.h"

class ParticleSystemColor : public Component {
public:
    FIELDS(ParticleSystemColor, Component, isNeedApplyToAllChildrens, affectedParticleSystems)
    ::Color Color();  // returns the first effect's colour, or white without effects
    void SetColor(::Color color);

private:
    const std::vector<Ref<ParticleEffect>>& ParticleSystems();

    bool isNeedApplyToAllChildrens = true;
    std::vector<Ref<ParticleEffect>> affectedParticleSystems, cachedParticleSystems;
};
