#include "game/world/ParticleUtilities.h"

#include "utils/ObjectPool.h"

REGISTER(ParticleSystemHandler)
REGISTER(ParticleSystemAutoDestroy)

void ParticleSystemHandler::Describe(Class<ParticleSystemHandler>& c) {
    c.Extends<Component>();
    c.Field("particleSystems", &ParticleSystemHandler::particleSystems);
    c.Field("isPlayOnAwake", &ParticleSystemHandler::isPlayOnAwake);
    c.Field("isLooping", &ParticleSystemHandler::isLooping);
}

void ParticleSystemHandler::OnWake() {
    if (isPlayOnAwake) Play();
}

void ParticleSystemHandler::Play(bool withChildren) {
    for (const Ref<ParticleEffect>& effect : particleSystems) {
        if (!effect) continue;
        if (!withChildren) {
            effect->Play();
            continue;
        }
        for (const Ref<ParticleEffect>& each : effect->Object().GetAllBelow<ParticleEffect>()) each->Play();
    }
}
void ParticleSystemHandler::Stop() {
    for (const Ref<ParticleEffect>& effect : particleSystems)
        if (effect) effect->Stop();
}
void ParticleSystemHandler::Pause() {
    for (const Ref<ParticleEffect>& effect : particleSystems)
        if (effect) effect->Pause();
}
void ParticleSystemHandler::Clear() {
    for (const Ref<ParticleEffect>& effect : particleSystems)
        if (effect) effect->StopAndClear();
}
void ParticleSystemHandler::SetPlayDelay(float delay) {
    for (const Ref<ParticleEffect>& effect : particleSystems)
        if (effect) effect->delay = delay;
}
bool ParticleSystemHandler::IsAlive() const {
    return std::any_of(particleSystems.begin(), particleSystems.end(),
                       [](const auto& effect) { return effect && effect->IsAlive(); });
}

static Ref<ParticleEffect> First(const std::vector<Ref<ParticleEffect>>& list) {
    return list.empty() ? Ref<ParticleEffect>() : list.front();
}
bool ParticleSystemHandler::IsPlaying() const {
    Ref<ParticleEffect> first = First(particleSystems);
    return first && first->IsPlaying();
}
bool ParticleSystemHandler::IsPaused() const {
    Ref<ParticleEffect> first = First(particleSystems);
    return !first || first->IsPaused();
}
bool ParticleSystemHandler::IsStopped() const {
    Ref<ParticleEffect> first = First(particleSystems);
    return !first || !first->IsAlive();
}

void ParticleSystemAutoDestroy::Describe(Class<ParticleSystemAutoDestroy>& c) {
    c.Extends<Component>();
    c.Field("systemRoot", &ParticleSystemAutoDestroy::systemRoot);
}

void ParticleSystemAutoDestroy::OnFrame() {
    if (!systemRoot) systemRoot = Object().GetBelow<ParticleEffect>();
    if (systemRoot && !systemRoot->IsAlive()) ObjectPoolHelper::ReturnToPool(&Object());
}
