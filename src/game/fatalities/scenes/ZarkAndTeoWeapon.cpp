// He gets a like, and is glad of it. Then he gets it from above. It wipes its thumb on the grass,
// and the picture goes to all his friends.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityTeoZarkWeapon : public FatalityBase {
    FIELDS(FatalityTeoZarkWeapon, FatalityBase, delayBeforeStart, likeAnimation, likeEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        constexpr float HEIGHT = 560, BESIDE = 190, BRISK = 1.4f, LIKES = 1 / BRISK, OVER_HIM = 0.25f,
                        CLOSER = 380, SIZE = 1.7f;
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
                                Frame(CLOSER);
                            }}};
        Ref<Skeleton> thumb = sign->GetBelow<Skeleton>();
        thumb->speed = BRISK;
        co_await Act(thumb, "like_fatality", cues);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await TakeSelfie(TakeOver(blow, SIZE), Floor(-before));
    }

private:
    // With the thumb, and with what is left of him.
    Routine TakeSelfie(Ref<SceneObject> phone, Vector3 place) {
        constexpr float RISES = 0.3f, HIGH = 130, POSES = 0.2f;
        if (!phone) co_return Curtain();
        StartRoutine(Point(phone, 90, RISES, Ease::OutBack));
        co_await MoveTo(phone, place + Vector3(0, HIGH, 0), RISES);
        Curtain();
        co_await Seconds(POSES);
        Effect("effects/CameraFlash", phone->Position() + Vector3(0, HIGH / 2, 0));
        AudioManager::PlayAudioWithKey("ability_card_turn");
    }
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
