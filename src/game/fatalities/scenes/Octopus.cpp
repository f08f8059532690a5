#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A small tentacle taps the victim on the shoulder. He turns round, and the big one comes down. When all is
// quiet, the small one has the last slap.
class FatalityJellyFishUpgraded : public FatalityBase {
    FIELDS(FatalityJellyFishUpgraded, FatalityBase, tentacleBlueprint, smallTentacleBlueprint, embraceSeconds,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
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
        ShowBrutalityEffect();
        Shake(0.5f, 16);
        Effect(groundEffectBlueprint, nullptr, Floor());
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        co_await Seconds(0.5f);
        co_await Turn(big, 0, 3 * STRIKE);
        FoldUp(big);
        FoldUp(small);
        co_await SlapOnceMore(blow);
    }

private:
    Routine SlapOnceMore(CollisionInfo blow) {
        constexpr float QUIET = 0.8f, BESIDE = 105, LEAN = -70, SLAP = 0.12f, HOP = 260, PICTURE = 330,
                        SIZE = 1.25f, BRISK = 2;
        co_await Seconds(QUIET);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Ref<SceneObject> small = Bring(smallTentacleBlueprint, Remains() - Vector3(BESIDE, 0, 0), true);
        if (!small) co_return;
        Frame(PICTURE, Remains().x - Victim().Position().x);
        small->SetLocalScale(small->LocalScale() * SIZE);
        small->GetBelow<Skeleton>()->speed = BRISK;
        co_await Act(small->GetBelow<Skeleton>(), "appear");
        co_await Turn(small, LEAN, SLAP, Ease::InQuad);
        AudioManager::PlayAudioWithKey("meat_character_hit");
        Shake(0.15f, 6);
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetVelocity({0, HOP, 0});
        co_await Turn(small, 0, 2 * SLAP);
        FoldUp(small);
        Curtain();
    }

    Ref<SceneObject> tentacleBlueprint, smallTentacleBlueprint;
    float embraceSeconds = 0;  // of attention
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalityJellyFishUpgraded)
