#include "engine/tween/Tween.h"
#include "game/fatalities/Explode.h"
#include "sound/AudioManager.h"

// A seed has got into his boot.
class FatalityWatermelon : public FatalityExplode {
    FIELDS(FatalityWatermelon, FatalityExplode, sproutBlueprint, melonBlueprint)
protected:
    Routine Outlive(CollisionInfo, std::vector<Ref<RigidBody>> boots) override {
        constexpr float WAITS = 0.8f, SPROUTS = 0.5f, LOOKS = 0.35f, SWELLS = 0.9f, OPENING = 40,
                        LAUGHS = 0.11f, CLOSE = 300;
        if (boots.empty()) co_return;
        Frame(CLOSE);
        const Vector3 top = boots.front()->Position() + Vector3(0, 4, 0);
        co_await Seconds(WAITS);
        AudioManager::PlayAudioWithKey("weapon_create");
        Ref<SceneObject> sprout = Leave(sproutBlueprint, top);
        Unfold(sprout);
        co_await Seconds(SPROUTS + LOOKS);
        Ref<SceneObject> melon = Leave(melonBlueprint, top);
        if (!melon) co_return;
        const Vector3 size = melon->LocalScale();
        AudioManager::PlayAudioWithKey("fatality_pulse");
        Tween::Run(melon, SWELLS, [=](float t) { melon->SetLocalScale(size * t); }).SetEase(Ease::OutElastic);
        Tween::Run(sprout, SWELLS / 2,
                   [=](float t) { sprout->SetPosition(top + Vector3(0, OPENING * t, 0)); });
        co_await Seconds(SWELLS);
        AudioManager::PlayAudioWithKey("joker_grenade_flying");
        Curtain();  // it has the last laugh
        for (float angle : {20.f, -20.f, 20.f, -20.f, 20.f, -20.f, 20.f, 0.f})
            co_await Turn(melon, angle, LAUGHS);
    }

private:
    Ref<SceneObject> sproutBlueprint, melonBlueprint;
};
REGISTER(FatalityWatermelon)
