#include "game/fatalities/FatalityBase.h"

// The current makes him throw up his own head, for as long as he can.
class FatalityJellyFishBrutality : public FatalityBase {
    FIELDS(FatalityJellyFishBrutality, FatalityBase)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float TWITCHES = 1.7f, TEMPO = 1.5f;
        Announce();
        Victim().StartElectricityEffect();
        Pose("winning_2");
        Manager().CharacterAnimation()->speed = TEMPO;
        co_await Seconds(TWITCHES);
        Manager().CharacterAnimation()->speed = 1;
        Victim().StopElectricityEffect(0);
        Effect(AssetLink("effects/Smoulder"), &Body()->Object(), Head()->Position());
        Limp();
        Victim().Faint();
        Wound();
    }
};
REGISTER(FatalityJellyFishBrutality)
