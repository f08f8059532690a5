#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A small step for a goldfish. There it is soft.
class FatalityGoldfish : public FatalityBase {
    FIELDS(FatalityGoldfish, FatalityBase, rocketBlueprint, pilotBlueprint, flagBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 620, CLOSER = 400, SEES_IT = 0.5f, SILENCE = 0.7f, SKY = 1000;
        Present(PICTURE);
        Ref<SceneObject> rocket = Leave(rocketBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!rocket) co_return BurstOpen();
        LookAt(rocket);
        co_await Seconds(SEES_IT);
        co_await Land(rocket, Floor());
        BurstOpen(Vector3(0), Remnant::Nothing);
        co_await Seconds(SILENCE);
        const float side = -Towards(blow);
        Frame(CLOSER, side * ASIDE / 2);
        co_await GetOut(side);
    }

private:
    // Out of the window, and the flag is planted.
    Routine GetOut(float side) {
        constexpr float WINDOW = 160, HIGH = 70, JUMP = 0.55f, RIM = 24, POLE = 80, GLANCE = 0.3f,
                        GULP = 0.12f, LEAN = 14;
        const Vector3 ground = Floor(side * ASIDE) + Vector3(0, RIM, 0);
        Ref<SceneObject> pilot = Leave(pilotBlueprint, Floor() + Vector3(0, WINDOW, 0), side < 0);
        co_await Toss(pilot, ground, HIGH, 0, JUMP);
        AudioManager::PlayAudioWithKey("water_splash");
        Effect(AssetLink("effects/Dust"), nullptr, ground);
        co_await Seconds(GLANCE);
        Ref<SceneObject> flag = Leave(flagBlueprint, Floor(side * (ASIDE + POLE)));
        Unfold(flag);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
        AudioManager::PlayAudioWithKey("tutorial_congratulations");
        Curtain();
        for (float angle : {LEAN, -LEAN, LEAN, -LEAN, LEAN, 0.f}) co_await Turn(pilot, angle, GULP);
    }
    static constexpr float ASIDE = 130;  // where it gets out
    Ref<SceneObject> rocketBlueprint, pilotBlueprint, flagBlueprint;
};
REGISTER(FatalityGoldfish)
