#pragma once
// What lets the effects on fighters and in their hands rest while they get up.

#include "engine/scene/Component.h"

class CharacterBase;
class CharacterReferenceHolder;
class ParticleEffect;
class ParticleSystemHandler;

// An effect on a fighter rests while that one gets up.
class PauseParticlesWhenGettingUp : public Component {
public:
    FIELDS(PauseParticlesWhenGettingUp, Component, particles)
    void OnEnable() override;
    void OnStart() override;

private:
    void GetUpStart(CharacterBase* character);
    void GetUpEnd(CharacterBase* character);
    bool IsMine(CharacterBase* character) const;
    Ref<ParticleEffect> particles;
    Ref<CharacterReferenceHolder> characterReference;
};

// An effect on a held weapon rests while its fighter gets up.
class PauseWeaponParticlesWhenGettingUp : public Component {
public:
    FIELDS(PauseWeaponParticlesWhenGettingUp, Component, particles)
    void OnEnable() override;

private:
    void GetUpStart(CharacterBase* character);
    void GetUpEnd(CharacterBase* character);
    bool IsMine(CharacterBase* character) const;
    Ref<ParticleSystemHandler> particles;
    Ref<CharacterReferenceHolder> characterReference;
};
