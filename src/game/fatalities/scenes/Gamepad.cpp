#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// He blinks like a lost life, and is gone. Somebody has one more coin. It doesn't last long.
class FatalityGamepad : public FatalityBase {
    FIELDS(FatalityGamepad, FatalityBase, coinBlueprint, padBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 460, REELS = 0.5f, CONTINUE = 0.7f, COIN_HEIGHT = 110, HAPPY = 0.9f;
        Present(HEIGHT);
        co_await Seconds(REELS);
        AudioManager::PlayAudioWithKey("lose");
        co_await Blink(false);
        Ref<SceneObject> coin = Bring(coinBlueprint, Floor() + Vector3(0, COIN_HEIGHT, 0));
        co_await Seconds(CONTINUE);
        AudioManager::PlayAudioWithKey("coins_get_little");
        Effect(AssetLink("effects/Activate"), nullptr, Floor() + Vector3(0, COIN_HEIGHT, 0));
        co_await Blink(true);
        if (coin) coin->SetActive(false);
        AudioManager::PlayAudioWithKey("respawn");
        Pose("winning_2");
        co_await Seconds(HAPPY);
        co_await Drop(Leave(padBlueprint, Floor()));
        BurstOpen();
    }

private:
    Routine Blink(bool isThereAtLast) {
        constexpr float SECONDS = 0.09f;
        constexpr int TIMES = 4;
        SceneObject& body = Manager().CharacterAnimation()->Object();
        for (int i = 0; i < 2 * TIMES; ++i) {
            body.SetActive((i % 2 == 0) == isThereAtLast);
            co_await Seconds(SECONDS);
        }
        body.SetActive(isThereAtLast);
    }
    Ref<SceneObject> coinBlueprint, padBlueprint;
};
REGISTER(FatalityGamepad)
