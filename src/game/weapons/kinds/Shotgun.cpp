#include "engine/scene/Resources.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "sound/AudioManager.h"
#include "utils/AssetLink.h"

// Each tap is a shot.
class Shotgun : public WeaponGeneral {
public:
    Shotgun() { isTapClipLooped = false; }
    FIELDS(Shotgun, WeaponGeneral, maxTapCount, bulletSpeed, shootEffectBlueprint)
    static void DescribeMore(Class<Shotgun>& c) { c.Method("OnTap", &Shotgun::OnTap); }
    void EmitObjects() override {
        if (CachedEmission()) emission->EmitObjects(level, Position(), Object().Angle(), bulletSpeed);
    }
    void OnTap() {
        if (currentTapCount >= maxTapCount) return;
        EmitObjects();
        ++currentTapCount;
        EffectsManager::Instance()->CreateEffect(shootEffectBlueprint, &Object(), Position(),
                                                 {0, 0, Object().Angle()});
        AudioManager::PlayAudioWithKey("shotgun_activation");
    }

private:
    int maxTapCount = 0, currentTapCount = 0;
    float bulletSpeed = 0;
    AssetLink shootEffectBlueprint;
};
REGISTER(Shotgun)
