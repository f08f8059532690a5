#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// Money rains on him, ever more of it. He has won! Last comes the suitcase. One bundle he keeps.
class FatalitySuiteCase : public FatalityDumpedSign {
    FIELDS(FatalitySuiteCase, FatalityDumpedSign, fatalitiesBricksBlueprints, moneyFlightEffectBlueprint,
           fatalityDelay, delayBetweenBricks, moneyEffectHeight, effectMultiplier, bundleBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 600;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        StartRoutine(RainMoney());
        co_await FatalityDumpedSign::Play(blow);
    }
    void StrikeVictim() override {
        constexpr float SECONDS = 0.6f, SHAKE = 16;
        FatalityDumpedSign::StrikeVictim();
        for (int i = 1; i < effectMultiplier; ++i) Gore(Body());
        Effect(moneyFlightEffectBlueprint, nullptr, Body()->Position());
        Shake(SECONDS, SHAKE);
        StartRoutine(Grab());
    }

private:
    static constexpr int BEHIND_SUITCASE = 1;

    // A hand comes out from under it, feels about, and takes what it finds.
    Routine Grab() {
        constexpr float SETTLES = 1.5f, SIZE = 2.4f, UNDER = 20, INSIDE = 80, OUT = 130, HALF = 70, LOW = 34,
                        HEIGHT = 380, CREEPS = 0.3f, FEELS = 0.16f, LEAN = 14, SNAPS = 0.1f, HAND = 78;
        co_await Seconds(SETTLES);
        const float side = Victim().IsFlipped() ? -1 : 1;
        Frame(HEIGHT, side * HALF);
        Ref<SceneObject> arm = CutOut("arm_r");
        KeepOnly({"arm_l", "thigh_l", "thigh_r", "head"});
        Ref<SceneObject> bundle =
            Bring(bundleBlueprint, Floor(side * (OUT + SIZE * HAND)) + Vector3(0, UNDER, 0));
        if (!arm || !bundle) co_return;
        arm->SetLocalScale({side * SIZE, SIZE, 1});
        arm->SetLocalAngle(0);
        Renderer::SetOrderBelow(*arm, BEHIND_SUITCASE);
        arm->SetPosition(Floor(-side * INSIDE) + Vector3(0, LOW, 0));
        for (float way : {HALF, OUT}) {
            AudioManager::PlayAudioWithKey("character_ground_drag");
            co_await MoveTo(arm, Floor(side * way) + Vector3(0, LOW, 0), CREEPS);
            for (float angle : {LEAN, -LEAN / 2, 0.f}) co_await Turn(arm, angle, FEELS);
        }
        AudioManager::PlayAudioWithKey("money_box_filling");
        Wear(arm, bundle, {HAND, 0, 0}, 1 / SIZE);
        co_await Seconds(FEELS);
        co_await MoveTo(arm, Floor(-side * OUT) + Vector3(0, LOW, 0), SNAPS, Ease::InQuad);
        arm->SetActive(false);
        AudioManager::PlayAudioWithKey("coins_get_little");
        Shake(SNAPS, 4);
        Curtain();
    }
    Routine RainMoney() {
        co_await Seconds(fatalityDelay);
        Effect(moneyFlightEffectBlueprint, nullptr, Body()->Position() + Vector3(0, moneyEffectHeight, 0));
        for (const Ref<FatalityBricks>& shower : fatalitiesBricksBlueprints) {
            co_await Seconds(delayBetweenBricks);
            Shower(shower);
        }
        Pose("win");
    }

    std::vector<Ref<FatalityBricks>> fatalitiesBricksBlueprints;  // one after the other
    AssetLink moneyFlightEffectBlueprint;
    float fatalityDelay = 0, delayBetweenBricks = 0, moneyEffectHeight = 0;
    int effectMultiplier = 1;
    Ref<SceneObject> bundleBlueprint;
};
REGISTER(FatalitySuiteCase)
