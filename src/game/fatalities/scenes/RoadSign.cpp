#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// The place is marked, and the sign falls. Some keep to it.
class FatalityRoadSign : public FatalitySatelite {
    FIELDS(FatalityRoadSign, FatalitySatelite, groundMask, driverBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 520;
        Frame(HEIGHT);
        if (groundMask)
            Own(Scene::Instantiate(groundMask, Manager().GetLevel()->FXsTransform()))->SetPosition(Floor());
        co_await FatalitySatelite::Play(blow);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
    }
    void StrikeVictim() override {
        FatalitySatelite::StrikeVictim();
        StartRoutine(DriveBy());
    }

private:
    // Somebody careful, who stops, looks left, looks right, and drives on over what lies there.
    Routine DriveBy() {
        constexpr float WAITS = 0.9f, WINGS = 700, LINE = 150, LOOKS = 0.35f;
        co_await Seconds(WAITS);
        const float side = Victim().IsFlipped() ? 1 : -1;
        Ref<SceneObject> driver = Bring(driverBlueprint, Floor(side * WINGS), side > 0);
        AudioManager::PlayAudioWithKey("turtle_shell_ground_roll1");
        co_await MoveTo(driver, Floor(side * LINE), 0.9f, Ease::OutSine);
        for (int look = 0; look < 4; ++look) {
            co_await Seconds(LOOKS);
            TurnRound(driver);
        }
        co_await Hop(driver, WINGS + LINE);
        Curtain();
    }
    Ref<SceneObject> groundMask, driverBlueprint;
};
REGISTER(FatalityRoadSign)
