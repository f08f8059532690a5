#include "game/fatalities/Falling.h"

// Money rains on him, ever more of it. He has won! Last comes the suitcase.
class FatalitySuiteCase : public FatalityDumpedSign {
    FIELDS(FatalitySuiteCase, FatalityDumpedSign, fatalitiesBricksBlueprints, moneyFlightEffectBlueprint,
           fatalityDelay, delayBetweenBricks, moneyEffectHeight, effectMultiplier)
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
    }

private:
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
};
REGISTER(FatalitySuiteCase)
