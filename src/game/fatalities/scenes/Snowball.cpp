#include "game/fatalities/Elements.h"
#include "sound/AudioManager.h"

// The rest of the snowman wants his head back. That is gone, so he takes what there is.
class FatalitySnowman : public FatalityFreeze {
    FIELDS(FatalitySnowman, FatalityFreeze, guest)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float WINGS = 620, LOOKS = 0.35f;
        co_await FatalityFreeze::Play(blow);
        const float side = Towards(blow);
        Ref<SceneObject> snowman = Bring(guest, Floor(-side * WINGS), side < 0);
        co_await Hop(snowman, WINGS);
        co_await Seconds(LOOKS);
        Disguise(snowman, {0, 70, 0}, 1.1f);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Curtain();  // falls while he leaves
        co_await Seconds(LOOKS);
        co_await Hop(snowman, WINGS);
    }

private:
    Ref<SceneObject> guest;
};
REGISTER(FatalitySnowman)
