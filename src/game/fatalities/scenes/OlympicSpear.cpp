#include "engine/tween/Tween.h"
#include "game/fatalities/PaperFigure.h"
#include "sound/Sounds.h"

// A podium rises under the victim, and he is proud. Then he sees that the spear has come first, and falls
// over.
class FatalityOlympicSpear : public FatalityPaperFigure {
    FIELDS(FatalityOlympicSpear, FatalityPaperFigure, podiumBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 520, CLOSER = 370, REELS = 0.35f, SECOND = 68, RISES = 0.3f, PROUD = 0.7f,
                        AGHAST = 0.6f, LIES = 0.25f;
        PlayDrum();
        Frame(HEIGHT, FIRST_ASIDE);
        co_await Seconds(REELS);
        Unfold(LeaveProp(podiumBlueprint, Floor()));
        Sounds::PlayAudioWithKey("reward_received");
        Tween::Run(this, RISES, [this, floor = Victim().Position()](float t) {
            Victim().Object().SetPosition(floor + Vector3(0, SECOND * t, 0));
        }).SetEase(Ease::OutBack);
        Pose("winning_1");
        co_await Seconds(PROUD);
        Ref<SceneObject> spear = TakeWeapon(hit);
        co_await LeapOntoPodium(spear);
        LookAt(spear);
        Pose("scare");
        co_await Seconds(AGHAST);
        co_await FallFlat(-1);  // to the left: the rest of the podium is on the right
        Frame(CLOSER);
        co_await Seconds(LIES);
        EndSoon();
    }

private:
    static constexpr float FIRST_ASIDE = 100;

    // The spear leaps out of him onto the highest step, and sticks there point down.
    Routine LeapOntoPodium(Ref<SceneObject> spear) {
        constexpr float FIRST = 100, POINT = 98, LEAPS = 0.5f, ARC = 90;
        if (!spear) co_return;
        const Vector3 top = Floor(FIRST_ASIDE) + Vector3(0, FIRST, 0);
        Sounds::PlayAudioWithKey("weapon_whoosh");
        co_await Toss(spear, top + Vector3(0, POINT, 0), ARC, TurnsTo(spear, -90), LEAPS);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Sounds::PlayAudioWithKey("bullseye");
        Effect("effects/Party", top + Vector3(0, 2 * POINT, 0));
    }

    Ref<SceneObject> podiumBlueprint;
};
REGISTER(FatalityOlympicSpear)
