// He gets a like, from above.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityTeoZarkWeapon : public FatalityBase {
    FIELDS(FatalityTeoZarkWeapon, FatalityBase, delayBeforeStart, likeAnimation, likeEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        Frame(500);
        co_await Seconds(delayBeforeStart);
        Ref<SceneObject> sign = Bring(likeAnimation, Floor(), Victim().IsFlipped());
        if (!sign) co_return;
        LookAt(sign);
        Effect(likeEffectBlueprint, sign, sign->Position());
        co_await Act(sign->GetBelow<Skeleton>(), "like_fatality", {{"Crash", [this] { Crash(); }}});
        sign->SetActive(false);
    }

private:
    void Crash() {
        BurstOpen();
        Shake(0.5f, 12);
        AudioManager::PlayAudioWithKey("satellite_character_collision");
    }

    float delayBeforeStart = 0;
    Ref<SceneObject> likeAnimation;
    AssetLink likeEffectBlueprint;
};
REGISTER(FatalityTeoZarkWeapon)
