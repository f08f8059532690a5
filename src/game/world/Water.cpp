// The water of a location: splashes when a fighter or a weapon falls in.

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "game/LevelObject.h"
#include "game/Match.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"

// The name and layer of the fallen object choose the splash, and Splash then creates it through
// the effects manager that OnStart looked up.
class Water : public Component {
public:
    enum class SplashType { None, Small, Medium, Large };
    FIELDS(Water, Component, splashSmallBlueprint, splashMediumBlueprint, splashLargeBlueprint,
           splashVerticalRangeOffsetMax)
    void OnStart() override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void Splash(SplashType splashType, float x, float y);  // at the surface; y is ignored

private:
    static SplashType SplashTypeOf(const SceneObject& fallen);

    Ref<SceneObject> splashSmallBlueprint, splashMediumBlueprint, splashLargeBlueprint;
    float splashVerticalRangeOffsetMax = 10;
    Ref<class EffectsManager> fxManager;
    Ref<SceneObject> fxParent;
};

// Also splashes when a fighter jumps out of the water.
class WaterSplashOnJumpingOutOfWater : public Water {
public:
    FIELDS(WaterSplashOnJumpingOutOfWater, Water)
    void OnEnable() override {
        // Uses the same size as for a fighter falling in. The height is passed on only because
        // Splash takes one.
        Subscribe(LevelObject::OnJumpingOtOfWaterSplash,
                  [this](Vector3 place) { Splash(SplashType::Medium, place.x, place.y); });
    }
};

REGISTER(Water)
REGISTER(WaterSplashOnJumpingOutOfWater)

namespace {
constexpr const char *CharacterLayerName = "CharacterParts", *WeaponLayerName = "Weapon",
                     *CharacterBodyPartName = "body";
constexpr float SURFACE_BELOW = 150, SPLASH_SECONDS = 2;  // units from the object to the surface; seconds
}  // namespace

void Water::OnStart() {
    // Both may stay empty. Without an effects manager Splash does nothing, and without a running
    // match the effect is created with an empty parent.
    fxManager = EffectsManager::InstanceIfExist();
    if (Ref<Match> level = Match::Running()) fxParent = level->FXsTransform();
}

Water::SplashType Water::SplashTypeOf(const SceneObject& fallen) {
    // Other objects in the layer of the character's parts give None, so a fighter made of several
    // parts doesn't splash once for each of them.
    if (fallen.Name() == CharacterBodyPartName && fallen.LayerName() == CharacterLayerName)
        return SplashType::Medium;
    return fallen.LayerName() == WeaponLayerName ? SplashType::Small : SplashType::None;
}

void Water::OnTriggerBegin(const Contact& contact) {
    const SceneObject& fallen = contact.other->Object();
    Splash(SplashTypeOf(fallen), fallen.Position().x, fallen.Position().y);
}

void Water::Splash(SplashType splashType, float x, float) {
    // None also ends up at the large blueprint here, which is why the type is tested again before
    // the blueprint is used.
    const Ref<SceneObject>& blueprint = splashType == SplashType::Small    ? splashSmallBlueprint
                                        : splashType == SplashType::Medium ? splashMediumBlueprint
                                                                           : splashLargeBlueprint;
    if (splashType == SplashType::None || !blueprint || !fxManager) return;
    // The random part varies the height of the splashes. With the water at y = 500 and a random 4,
    // the depth is 154 and the effect appears at y = 346.
    const float depth = SURFACE_BELOW + CosmeticRandom().Number(0, splashVerticalRangeOffsetMax);
    fxManager->CreateEffect(blueprint, fxParent, {x, Position().y - depth, 0}, SPLASH_SECONDS, true);
    // Reached only if there was something to show, so a fall without a splash is silent too.
    Sounds::PlayAudioWithKey("water_splash");
}
