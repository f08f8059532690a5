#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// It flies on. He shows the shooter what he thinks of that, and it comes back from the other side.
class FatalityBoomerang : public FatalityBase {
    FIELDS(FatalityBoomerang, FatalityBase, boomerangBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float THINKS = 0.7f, RETURNS = 0.6f;  // seconds
        constexpr float FAR = 900, TURNS = 4, SIZE = 1.7f;
        Announce();
        Pose("taunt");
        co_await Seconds(THINKS);
        const Vector3 behind(Actor().Position().x < Victim().Position().x ? FAR : -FAR, FAR / 4, 0);
        Ref<SceneObject> boomerang = Bring(boomerangBlueprint, Body()->Position() + behind);
        if (boomerang) {
            boomerang->SetLocalScale(SIZE);
            Tween::Run(boomerang, 2 * RETURNS, [=, to = Body()->Position()](float t) {
                boomerang->SetPosition(to + behind * (1 - 2 * t));
                boomerang->SetAngle(360 * TURNS * t);
            }).SetEase(Ease::Linear);
        }
        AudioManager::PlayAudioWithKey("boomerang_activation_flying");
        co_await Seconds(RETURNS);
        if (!Victim().IsFinishHim) co_return;
        BurstOpen();
        Shake(0.5f, 10);
    }

private:
    Ref<SceneObject> boomerangBlueprint;
};
REGISTER(FatalityBoomerang)
