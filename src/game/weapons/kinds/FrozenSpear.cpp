/*
 * Two icy weapons. The spear counts its emissions, sends them out along its own flight and gives
 * up its activation with the last one; its hits choose their sounds by the part that struck. The
 * shard takes a random look when enabled and a random speed when shot, and explodes when it hits.
 */
#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponColliders.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// Each tap emits splinters of ice, and the spear flies on.
class FrozenSpear : public WeaponGeneral {
public:
    FIELDS(FrozenSpear, WeaponGeneral, emissionCount)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        Sounds::StopAudioWithKey(shootSound, 0);
        // The piercing sounds are only for a hit with a part that has a drive-into collider at or
        // below it; other hits just silence the flight.
        if (!info.collider->Object().GetBelow<WeaponDriveIntoCollider>()) return receiver;
        if (receiver.As<CharacterBase>() || IsBird(receiver))
            for (const char* crack : {"frozen_spear_character_pierce_1", "frozen_spear_character_pierce_2",
                                      "frozen_spear_character_pierce_3"})
                Sounds::PlayAudioWithKey(crack);
        Sounds::PlayAudioWithKey("frozen_spear_pierce");
        return receiver;
    }
    void EmitObjects() override {
        // With an emissionCount of 3, the third call removes the activation and still emits, since
        // the test below lets 3 through. A fourth call would emit nothing.
        if (++currentEmissionCount == emissionCount)
            if (Ref<WeaponActivation> activation = Get<WeaponActivation>()) RemoveActivation(activation);
        if (currentEmissionCount <= emissionCount && CachedEmission())
            emission->EmitObjects(level, Position(), AngleOf(Flat(velocity)), Length(velocity));
    }

private:
    int emissionCount = 0, currentEmissionCount = 0;
};
REGISTER(FrozenSpear)

// A splinter of ice. At a hit, the explosion comes before the damage of the hit itself.
class EmittedFrozenShard : public WeaponGeneral {
public:
    FIELDS(EmittedFrozenShard, WeaponGeneral, minSpeedRelativeDeviation, maxSpeedRelativeDeviation,
           possibleShards)
    void Shoot() override {
        WeaponGeneral::Shoot();
        // Scales the velocity left by the base's Shoot, keeping its direction: 1000 with
        // deviations of 0.8 and 1.2 ends between 800 and 1200.
        SetFlightVelocity(velocity * Random().Number(minSpeedRelativeDeviation, maxSpeedRelativeDeviation));
    }
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        OnHitActivation();
        return WeaponGeneral::Collided(info);
    }
    void OnHitActivation() override { ExplodeOnce(); }
    void OnEnable() override {
        WeaponGeneral::OnEnable();
        if (possibleShards.empty()) return;
        Ref<SceneObject> shard = Random().Element(possibleShards);
        shard->SetActive(true);
        // From here on weaponMesh stands for the chosen shard. With an empty list it stays as it
        // was.
        weaponMesh = shard->Get<Renderer>();
    }

private:
    float minSpeedRelativeDeviation = 1, maxSpeedRelativeDeviation = 1;
    std::vector<Ref<SceneObject>> possibleShards;
};
REGISTER(EmittedFrozenShard)
