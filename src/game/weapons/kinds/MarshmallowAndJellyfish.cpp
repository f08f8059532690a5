#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// Sticks in a body, and does damage over time to everyone near it.
class Marshmallow : public WeaponGeneral {
public:
    FIELDS(Marshmallow, WeaponGeneral)
    // Keeps the turn from ending between the end of the flight and the start of the damage over time.
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        TurnAction bridge(level, this);
        WeaponGeneral::DriveInto(collidedObject, info, depth);
        if (collidedObject.As<CharacterBase>() || IsBird(collidedObject)) HurtAllNear(info.position, true);
    }

protected:
    // `position` is the point of the hit, not the weapon's own position, which may be too far away.
    void HurtAllNear(Vector3 position, bool checkIfAllWeaponsReleased) {
        periodicalDamageInfo.position = position;
        level->ApplyPeriodicalDamage(periodicalDamageInfo, checkIfAllWeaponsReleased);
        isActivated = true;
    }
};
REGISTER(Marshmallow)

// Like Marshmallow, but with electric shocks. Bursts into drops on the ground.
class JellyFish : public Marshmallow {
public:
    FIELDS(JellyFish, Marshmallow, reflectionSpeed, isExplodeByHit, destroySound)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = Marshmallow::Collided(info);
        if (!receiver) return {};
        RemoveAllActivations();
        if (!IsGround(receiver)) return receiver;
        if (isExplodeByHit)
            BreakUp();
        else
            EmitObjects();
        Sounds::PlayAudioWithKey(destroySound);
        return receiver;
    }
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        if (!collidedObject.As<CharacterBase>() && !IsBird(collidedObject)) return;
        TurnAction bridge(level, this);
        WeaponGeneral::DriveInto(collidedObject, info, depth);
        HurtAllNear(info.position, false);
        isStinging = true;
        Sounds::PlayAudioWithKey("jellyfish_shock");
    }
    void EmitObjects() override {
        if (hasExploded) return;
        hasExploded = true;
        if (CachedEmission()) emission->EmitObjects(level, Position(), 90, reflectionSpeed);
        Remove();
    }
    void UpdateWeapon(float deltaTime) override {
        Marshmallow::UpdateWeapon(deltaTime);
        if (!isStinging) return;
        jellyLifeTime += deltaTime;
        if (jellyLifeTime < periodicalDamageInfo.duration) return;
        isStinging = false;
        BreakUp();
        Sounds::PlayAudioWithKey(destroySound);
    }

private:
    float reflectionSpeed = 0;  // of the drops, straight up
    bool isExplodeByHit = false, isStinging = false;
    std::string destroySound;
    float jellyLifeTime = 0;
};
REGISTER(JellyFish)

class Octopus : public JellyFish {
public:
    FIELDS(Octopus, JellyFish)
};
REGISTER(Octopus)
