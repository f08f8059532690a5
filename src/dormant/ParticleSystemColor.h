#pragma once
// Sets one colour for several particle effects: all on and below its object, or only affectedParticleSystems.

#include "engine/render/Particles.h"

class ParticleSystemColor : public Component {
public:
    FIELDS(ParticleSystemColor, Component, isNeedApplyToAllChildrens, affectedParticleSystems)
    ::Color Color();  // that of the first effect; white if there is none
    void SetColor(::Color color);

private:
    const std::vector<Ref<ParticleEffect>>& ParticleSystems();

    bool isNeedApplyToAllChildrens = true;
    std::vector<Ref<ParticleEffect>> affectedParticleSystems, cachedParticleSystems;
};
