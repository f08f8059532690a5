#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// It lands on him, and takes off. Three seconds on, the pilot has forgotten that, and finds a fine place to
// land.
class FatalityGoldfish : public FatalityBase {
    FIELDS(FatalityGoldfish, FatalityBase, rocketBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 620, SEES_IT = 0.5f, PROUD = 0.7f, TAKES_OFF = 0.7f, FORGETS = 0.6f,
                        JUMP = 420;
        const Vector3 sky(0, 1000, 0);
        Present(HEIGHT);
        Ref<SceneObject> rocket = Leave(rocketBlueprint, Floor() + sky);
        if (!rocket) co_return BurstOpen();
        LookAt(rocket);
        co_await Seconds(SEES_IT);
        co_await Land(rocket, Floor());
        BurstOpen();
        co_await Seconds(PROUD);
        AudioManager::PlayAudioWithKey("rocket_activation");
        co_await MoveTo(rocket, Floor() + sky, TAKES_OFF, Ease::InQuad);
        co_await Seconds(FORGETS);
        co_await Land(rocket, Floor());
        Push({0, JUMP, 0});
        Curtain();
    }

private:
    Ref<SceneObject> rocketBlueprint;
};
REGISTER(FatalityGoldfish)
