// He gets a like, and is glad of it. Then he gets it from above. It wipes its thumb on the grass.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityTeoZarkWeapon : public FatalityBase {
    FIELDS(FatalityTeoZarkWeapon, FatalityBase, delayBeforeStart, likeAnimation, likeEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        constexpr float HEIGHT = 560, BESIDE = 190, BRISK = 1.25f, LIKES = 1 / BRISK, OVER_HIM = 0.25f,
                        CLOSER = 360;
        Frame(HEIGHT);
        co_await Seconds(delayBeforeStart);
        const float before = Victim().IsFlipped() ? -BESIDE : BESIDE;
        Ref<SceneObject> sign = Bring(likeAnimation, Floor(before), Victim().IsFlipped());
        if (!sign) co_return;
        LookAt(sign);
        Pose("winning_1");
        After(LIKES, [this, sign] { StartRoutine(MoveTo(sign, Floor(), OVER_HIM)); });
        const Cues cues = {{"Crash", [this] { Crash(); }},
                           {"Leave", [=, this] {
                                StartRoutine(MoveTo(sign, Floor(before), OVER_HIM));
                                Frame(CLOSER, before / 2);
                            }}};
        Ref<Skeleton> thumb = sign->GetBelow<Skeleton>();
        thumb->speed = BRISK;
        co_await Act(thumb, "like_fatality", cues);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Curtain();
    }

private:
    void Crash() {
        BurstOpen();
        Effect(likeEffectBlueprint, nullptr, Floor());
        Shake(0.5f, 12);
        AudioManager::PlayAudioWithKey("satellite_character_collision");
    }

    float delayBeforeStart = 0;
    Ref<SceneObject> likeAnimation;
    AssetLink likeEffectBlueprint;
};
REGISTER(FatalityTeoZarkWeapon)
