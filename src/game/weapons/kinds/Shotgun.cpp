/*
 * Fires bullets along the weapon's own angle, one EmitObjects call for each tap until maxTapCount
 * is reached. OnTap counts the shot, then shows the effect at the muzzle and plays the sound.
 */
#include "engine/scene/Resources.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"
#include "utils/AssetLink.h"

// Each tap is a shot.
class Shotgun : public WeaponGeneral {
public:
    Shotgun() { isTapClipLooped = false; }
    FIELDS(Shotgun, WeaponGeneral, maxTapCount, bulletSpeed, shootEffectBlueprint)
    static void DescribeMore(auto& c) { c.Method("OnTap", &Shotgun::OnTap); }
    void EmitObjects() override {
        if (CachedEmission()) emission->EmitObjects(level, Position(), Object().Angle(), bulletSpeed);
    }
    void OnTap() {
        // With the default maxTapCount of 0, no tap shoots.
        if (currentTapCount >= maxTapCount) return;
        EmitObjects();
        ++currentTapCount;
        EffectsManager::Instance()->CreateEffect(shootEffectBlueprint, &Object(), Muzzle(),
                                                 {0, 0, Object().Angle()});
        Sounds::PlayAudioWithKey("shotgun_activation");
    }

private:
    // Returns the colliders' farthest point in the direction of the barrels.
    Vector3 Muzzle() {
        // Corners are measured along this direction only: facing right, one that lies 40 to the
        // right and 5 up counts as 40. Those behind give negative numbers, so length stays at
        // least 0 and the result falls back to Position().
        const Vector2 barrels = Flat(Object().Right());
        float length = 0;
        for (const Ref<Collider>& part : Colliders())
            for (Vector2 corner : part->Outline())
                length = std::max(length, glm::dot(corner - Flat(Position()), barrels));
        return Position() + Vector3(barrels * length, 0);
    }

    int maxTapCount = 0, currentTapCount = 0;
    float bulletSpeed = 0;
    AssetLink shootEffectBlueprint;
};
REGISTER(Shotgun)
