#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"

// Plays an effect of fluttering banknotes before the finishing scene's bricks fall.
class FatalityDollarsPiles : public FatalityBricks {
    FIELDS(FatalityDollarsPiles, FatalityBricks, moneyFlightEffectBlueprint, delayBeforeMainPile,
           delayBetweenMainPile)
protected:
    Routine CreateBricks(Ref<FatalityBase> scene) override {
        constexpr float HEIGHT = 500;
        co_await Seconds(delayBeforeMainPile);
        if (scene) scene->Effect(moneyFlightEffectBlueprint, &Object(), Position() + Vector3(0, HEIGHT, 0));
        co_await Seconds(delayBetweenMainPile);
        co_await FatalityBricks::CreateBricks(scene);
    }

private:
    AssetLink moneyFlightEffectBlueprint;
    float delayBeforeMainPile = 0, delayBetweenMainPile = 0;  // seconds before and after the banknotes
};
REGISTER(FatalityDollarsPiles)
