#pragma once
// A drop, a flame or a puddle: flies by the physics and gives one burning, biting or shocking to the first
// fighter that it meets, in flight or where it lies.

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
    void CountAs(WeaponType type) { weaponType = type; }  // as the weapon that has sent it out; before Init
    virtual void UpdateObject(float deltaTime);           // each physics step
    virtual void RemoveObject();                          // goes out, and asks to be destroyed when it has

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
    float characterCollisionDelay = 0.1f;  // seconds in which it can't touch who has thrown it

    Ref<Match> level;
    TurnAction flight;         // held until it has landed or gone out
    bool isActivated = false;  // has touched somebody or the ground
    bool isNeedDestroy = false;
    float lifeTime = 0;
    Ref<ParticleSystemHandler> emitEffect;
};
