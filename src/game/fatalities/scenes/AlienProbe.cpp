#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// They come in peace, and have brought everything for tea but the biscuit.
class FatalityAlienProbe : public FatalityBase {
    FIELDS(FatalityAlienProbe, FatalityBase, saucerBlueprint, cup)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 560, SKY = 900, SEES_IT = 0.6f, STEEPS = 0.4f, FACE = 0.34f, LEAN = 8,
                        DUNKS = 0.35f, LEAVES = 0.9f;
        Present(HEIGHT);
        Ref<SceneObject> saucer = Bring(saucerBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!saucer) co_return BurstOpen();
        LookAt(saucer);
        co_await Seconds(SEES_IT);
        AudioManager::PlayAudioWithKey("devouer_brutality_ufo");
        co_await Land(saucer, Floor());
        BurstOpen({}, Remnant::Nothing);
        co_await Seconds(STEEPS);
        Disguise(saucer, cup, FACE);
        AudioManager::PlayAudioWithKey("water_splash");
        Effect(AssetLink("effects/BurstTea"), nullptr, saucer->PointToWorld(cup));
        for (float angle : {LEAN, -LEAN, LEAN, 0.f}) co_await Turn(saucer, angle, DUNKS);
        co_await MoveTo(saucer, saucer->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad);
        Curtain();
    }

private:
    Ref<SceneObject> saucerBlueprint;
    Vector3 cup{0};  // where in it the tea is
};
REGISTER(FatalityAlienProbe)
