/*
 * Reads the tint of the first effect that still exists, and writes a tint to all that do.
 */
#include "dormant/ParticleSystemColor.h"

REGISTER(ParticleSystemColor)

const std::vector<Ref<ParticleEffect>>& ParticleSystemColor::ParticleSystems() {
    if (!isNeedApplyToAllChildrens) return affectedParticleSystems;
    // Searches again while nothing is found; after that, effects added later are not noticed.
    if (cachedParticleSystems.empty()) cachedParticleSystems = Object().GetAllBelow<ParticleEffect>(true);
    return cachedParticleSystems;
}

Color ParticleSystemColor::Color() {
    for (const Ref<ParticleEffect>& effect : ParticleSystems())
        if (effect) return effect->Tint();
    return {1, 1, 1, 1};
}
void ParticleSystemColor::SetColor(::Color color) {
    for (const Ref<ParticleEffect>& effect : ParticleSystems())
        if (effect) effect->SetTint(color);
}
