#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A small tentacle taps the victim on the shoulder. He turns round, and the big one comes down.
class FatalityJellyFishUpgraded : public FatalityBase {
    FIELDS(FatalityJellyFishUpgraded, FatalityBase, tentacleBlueprint, smallTentacleBlueprint, embraceSeconds,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float ASIDE = 300, SMALL_ASIDE = -150, CAMERA_HEIGHT = 520;
        static constexpr float STRIKE = 0.2f, LEAN = 72;  // seconds, degrees
        Present(CAMERA_HEIGHT);
        Shake(0.8f, 4);
        Ref<SceneObject> big = Bring(tentacleBlueprint, Floor(ASIDE)),
                         small = Bring(smallTentacleBlueprint, Floor(SMALL_ASIDE), true);
        if (!big || !small) co_return BurstOpen();
        Ref<Skeleton> puppet = big->GetBelow<Skeleton>();
        small->GetBelow<Skeleton>()->Play(0, "appear", false);
        small->GetBelow<Skeleton>()->Queue(0, "idle", true);
        co_await Act(puppet, "appear");
        puppet->Play(0, "idle", true);
        LookAt(small);
        Victim().SetIsFlipped(true);
        co_await Seconds(embraceSeconds);
        big->SetLocalScale({1, 1.1f, 1});
        Tween::Run(big, STRIKE, [big](float t) { big->SetAngle(LEAN * t); }).SetEase(Ease::InQuad);
        co_await Seconds(STRIKE);
        BurstOpen();
        Shake(0.5f, 16);
        Effect(groundEffectBlueprint, nullptr, Floor());
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        co_await Seconds(0.5f);
        Tween::Run(big, 3 * STRIKE, [big](float t) { big->SetAngle(LEAN * (1 - t)); });
        ShowBrutalityEffect(1, true, true);
    }

private:
    Ref<SceneObject> tentacleBlueprint, smallTentacleBlueprint;
    float embraceSeconds = 0;  // of attention
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalityJellyFishUpgraded)
