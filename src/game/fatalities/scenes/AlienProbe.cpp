#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// They come in peace, and have brought everything for tea but the biscuit. And the sugar. Two lumps, please.
class FatalityAlienProbe : public FatalityBase {
    FIELDS(FatalityAlienProbe, FatalityBase, saucerBlueprint, cup)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 560, SKY = 900, SEES_IT = 0.6f, STEEPS = 0.15f, FACE = 0.34f, LEAN = 8,
                        DUNKS = 0.3f, HOVERS = 230, RISES = 0.5f, THINKS = 0.45f;
        Present(HEIGHT);
        Ref<SceneObject> saucer = Bring(saucerBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!saucer) co_return BurstOpen();
        LookAt(saucer);
        co_await Seconds(SEES_IT);
        AudioManager::PlayAudioWithKey("devouer_brutality_ufo");
        co_await Land(saucer, Floor());
        const std::vector<Ref<SceneObject>> lumps = {CutOut("shin_l"), CutOut("shin_r")};
        Burst();
        HideBody();
        for (std::size_t i : {0, 1}) PutDown(lumps[i], i == 0 ? -1.f : 1.f);
        co_await Seconds(STEEPS);
        Disguise(saucer, cup, FACE);
        Splash(saucer);
        for (float angle : {LEAN, -LEAN, LEAN, 0.f}) co_await Turn(saucer, angle, DUNKS);
        co_await MoveTo(saucer, Floor() + Vector3(0, HOVERS, 0), RISES);
        co_await Seconds(THINKS);
        for (const Ref<SceneObject>& lump : lumps) co_await Sweeten(saucer, lump);
        Curtain();
        co_await Turn(saucer, LEAN, DUNKS);
        co_await Turn(saucer, 0, DUNKS);
    }

private:
    // A boot, where he stood.
    void PutDown(const Ref<SceneObject>& boot, float side) {
        constexpr float ASIDE = 34, KNEE = 75, LARGE = 1.7f;
        if (!boot) return;
        boot->SetPosition(Floor(side * ASIDE) + Vector3(0, KNEE, 0));
        boot->SetLocalScale(boot->LocalScale() * LARGE);
        boot->SetLocalAngle(boot->IsMirrored() ? 90 : -90);
    }
    Routine Sweeten(Ref<SceneObject> saucer, Ref<SceneObject> lump) {
        constexpr float TURNS = 0.75f, SECONDS = 0.4f, OVER = 130;
        if (!lump) co_return;
        AudioManager::PlayAudioWithKey("alien_probe_shot");
        co_await Toss(lump, saucer->PointToWorld(cup), OVER, TURNS, SECONDS);
        lump->SetActive(false);
        Splash(saucer);
    }
    void Splash(const Ref<SceneObject>& saucer) {
        AudioManager::PlayAudioWithKey("water_splash");
        Effect("effects/BurstTea", saucer->PointToWorld(cup));
    }

    Ref<SceneObject> saucerBlueprint;
    Vector3 cup{0};  // where in it the tea is
};
REGISTER(FatalityAlienProbe)
