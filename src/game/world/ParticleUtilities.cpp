/*
 * Runs a list of particle effects as one. Play and Simulate act on what CollectEffects returns,
 * which can also take in effects below the listed ones, while the other commands call the listed
 * effects directly. IsAlive asks the whole list, but the remaining queries judge by its first
 * entry alone. Empty references in the list are skipped.
 */
#include "game/world/ParticleUtilities.h"

REGISTER(ParticleSystemHandler)

void ParticleSystemHandler::OnWake() {
    if (IsPlayOnAwake) Play();
}

std::vector<Ref<ParticleEffect>> ParticleSystemHandler::CollectEffects(bool withChildren) const {
    std::vector<Ref<ParticleEffect>> chosen;
    for (const Ref<ParticleEffect>& effect : particleSystems) {
        if (!effect) continue;
        if (withChildren)
            for (const auto& each : effect->Object().GetAllBelow<ParticleEffect>()) chosen.push_back(each);
        else
            chosen.push_back(effect);
    }
    return chosen;
}

void ParticleSystemHandler::Play(bool withChildren) {
    for (const Ref<ParticleEffect>& effect : CollectEffects(withChildren)) effect->Play();
}
void ParticleSystemHandler::Simulate(float seconds, bool withChildren, bool restart) {
    for (const Ref<ParticleEffect>& effect : CollectEffects(withChildren)) {
        // The restart has to come before the step. In the other order it would discard the time
        // just advanced.
        if (restart) effect->Play();
        effect->Step(seconds);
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

// Gives an empty reference for an empty list and also when the first entry itself is empty, as
// later entries aren't tried. One null check in the callers covers both cases.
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
// Asks IsAlive rather than IsPlaying, so an effect that no longer plays but is still alive doesn't
// count as stopped.
bool ParticleSystemHandler::IsStopped() const {
    Ref<ParticleEffect> first = First(particleSystems);
    return !first || !first->IsAlive();
}
