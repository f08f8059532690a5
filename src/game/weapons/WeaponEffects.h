#pragma once
// Small helpers on the particle effects of weapons and fighters.

#include "game/weapons/HitRecords.h"

class CharacterBase;
class CharacterReferenceHolder;
class ParticleEffect;
class ParticleSystemHandler;

// An effect on a fighter rests while that one gets up.
class PauseParticlesWhenGettingUp : public Component {
public:
    FIELDS(PauseParticlesWhenGettingUp, Component, particles)
    void OnEnable() override;
    void OnDisable() override;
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
    void OnDisable() override;

private:
    void GetUpStart(CharacterBase* character);
    void GetUpEnd(CharacterBase* character);
    bool IsMine(CharacterBase* character) const;
    Ref<ParticleSystemHandler> particles;
    Ref<CharacterReferenceHolder> characterReference;
};

// Points the flash of a ricochet to the next victim.
class RicochetEffectRotation : public Component {
public:
    FIELDS(RicochetEffectRotation, Component, rotatedObject)
    void RotateToFaceCharacter(Vector2 direction);

private:
    Ref<SceneObject> rotatedObject;
};

// From this part of an idle effect on, all parts are drawn two steps higher.
class WeaponVFXLayerChange : public Component {
public:
    FIELDS(WeaponVFXLayerChange, Component)
};
