#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// He blinks like a lost life, and is hardly there. Somebody has one more coin. It doesn't last long.
// The next one buys less.
class FatalityGamepad : public FatalityBase {
    FIELDS(FatalityGamepad, FatalityBase, coinBlueprint, padBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HEIGHT = 460, REELS = 0.5f, CONTINUE = 0.6f, COIN_HEIGHT = 270, HAPPY = 0.9f,
                        LOW = 420;  // he stays in the picture
        Present(HEIGHT);
        co_await Seconds(REELS);
        AudioManager::PlayAudioWithKey("lose");
        co_await Blink(false);
        Ref<SceneObject> coin = Bring(coinBlueprint, Floor() + Vector3(0, COIN_HEIGHT, 0));
        co_await Seconds(CONTINUE);
        AudioManager::PlayAudioWithKey("coins_get_little");
        Effect("effects/Activate", Floor() + Vector3(0, COIN_HEIGHT, 0));
        co_await Blink(true);
        if (coin) coin->SetActive(false);
        AudioManager::PlayAudioWithKey("respawn");
        Pose("winning_2");
        co_await Seconds(HAPPY);
        co_await Drop(Leave(padBlueprint, Floor()));
        BurstOpen({0, LOW, 0});
        co_await ContinueOnTop(coin);
        Curtain();
    }

private:
    Routine ContinueOnTop(Ref<SceneObject> coin) {
        constexpr float SETTLES = 1, TOP = 98, COIN_HEIGHT = 330, CONTINUE = 0.5f, BLINKS = 0.09f,
                        SIZE = 1.2f, PROUD = 0.6f;
        constexpr int TIMES = 7;
        co_await Seconds(SETTLES);
        Ref<SceneObject> head = TakeHead();
        if (!coin || !head) co_return;
        KeepOnly({});
        head->SetAngle(0);
        head->SetLocalScale(head->LocalScale() * SIZE);
        const float chin = head->Position().y - head->GetBelow<Picture>()->Bounds().min.y;
        head->SetPosition(Floor() + Vector3(0, TOP + chin, 0));
        head->SetActive(false);
        coin->SetPosition(Floor() + Vector3(0, COIN_HEIGHT, 0));
        coin->SetActive(true);
        co_await Seconds(CONTINUE);
        AudioManager::PlayAudioWithKey("coins_get_little");
        Effect("effects/Activate", coin->Position());
        for (int i = 1; i <= TIMES; ++i) {
            head->SetActive(i % 2 == 1);
            co_await Seconds(BLINKS);
        }
        coin->SetActive(false);
        AudioManager::PlayAudioWithKey("respawn");
        co_await Seconds(PROUD);
    }
    Routine Blink(bool isThereAtLast) {
        constexpr float SECONDS = 0.09f, FAINT = 0.25f;
        constexpr int TIMES = 4;
        for (int i = 1; i <= 2 * TIMES; ++i) {
            const bool isThere = (i % 2 == 0) == isThereAtLast;
            Manager().CharacterAnimation()->SetTint({1, 1, 1, isThere ? 1 : FAINT});
            co_await Seconds(SECONDS);
        }
    }
    Ref<SceneObject> coinBlueprint, padBlueprint;
};
REGISTER(FatalityGamepad)
