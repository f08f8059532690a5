#pragma once
// A drop, a flame or a puddle that a weapon emits. It is moved by the physics, and does damage over time
// (fire, acid, electricity) to the first fighter that it touches, in flight or on the ground.

#include "game/HitRecords.h"
#include "game/LevelObject.h"
#include "game/TurnAction.h"
#include "utils/AssetLink.h"

class CharacterBase;
class ParticleSystemHandler;

class EmittedObject : public LevelObject {
public:
    FIELDS(EmittedObject, LevelObject, weaponType, damageInfo, emitEffectBlueprint, emitRadius,
           objectCollider, characterCollisionDelay)

    void Init(const Ref<Match>& newLevel, Vector3 velocity);
    void SetWeaponType(WeaponType type) { weaponType = type; }  // credited with the damage; call before Init
    virtual void UpdateObject(float deltaTime);                 // each physics step
    virtual void RemoveObject();                                // fades out, and is destroyed after that

    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    virtual void Activate(const Ref<CharacterBase>& character, const Ref<Collider>& collider);
    virtual void OnGroundCollided(const Ref<Collider>& collider, Vector3 position);
    virtual void AffectCharacters(Vector3 position, float radius);
    void AffectCharacter(const Ref<CharacterBase>& character, Vector3 position, float radius);
    void AffectAtPosition(Vector2 position);
    void TouchCharacter(const Ref<CharacterBase>& character, const Ref<Collider>& collider);
    void DestroyColliders();

    WeaponType weaponType{};
    PeriodicalDamageInfo damageInfo;
    AssetLink emitEffectBlueprint;
    float emitRadius = 0;
    Ref<Collider> objectCollider;
    float characterCollisionDelay = 0.1f;  // seconds until it can hit a fighter

    Ref<Match> level;
    TurnAction flight;         // the turn waits until it has landed or gone out
    bool isActivated = false;  // has hit a fighter or the ground, or flown for too long
    bool isNeedDestroy = false;
    float lifeTime = 0;
    Ref<ParticleSystemHandler> emitEffect;
};
