// The victim catches the ball, and the shooter knocks him out of his boots. While the shooter cheers, the
// ball comes down in the boots. Now it has legs, and chases the shooter.

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// A sports commentator's call, played during the shooter's run.
struct FatalityBurningBallUpgradeSound {
    std::string soundName;
    float touchdownTime = 0;  // seconds into the sound at which the shooter reaches the victim
    RECORD(FatalityBurningBallUpgradeSound, soundName, touchdownTime)
};

class FatalityBurningBallUpgrade : public FatalityBase {
    FIELDS(FatalityBurningBallUpgrade, FatalityBase, xSpeed, xStartDistance, restoreDelay, fooballerRunDelay,
           ballBlueprint, brutalitySounds)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float REACH = 30, HEIGHT = 380, PAST = 250, CHEERS = 1.4f, SEES = 0.5f, SPEED = 850,
                        AWAY = 750, STRIDE = 40, STEP = 0.1f;
        PlayDrum();
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(hit);
        HideWeapon(hit);
        Ref<SceneObject> ball = LeaveProp(ballBlueprint, hit.position);
        AttachToBone(ball, Manager().CharacterAnimation(), "body");
        float untilRun = fooballerRunDelay;
        if (!brutalitySounds.empty()) {
            const FatalityBurningBallUpgradeSound& call = Random().Element(brutalitySounds);
            // Seconds that the sound plays before the shooter starts to run.
            const float soundLeadTime = call.touchdownTime - xStartDistance / xSpeed;
            untilRun = std::max(untilRun, soundLeadTime);
            After(untilRun - soundLeadTime, [sound = call.soundName] { Sounds::Play(sound, {}); });
        }
        co_await Seconds(restoreDelay);
        Victim().RestoreBurningBall();
        AttachToBone(ball, Manager().CharacterAnimation(), "ball_brutality");
        const float side = Shooter().Position().x < Victim().Position().x ? -1 : 1;
        Frame(HEIGHT, -side * PAST / 2);
        co_await Seconds(std::max(untilRun - restoreDelay, 0.f));
        HideHeldWeapons();
        Shooter().SetIsFlipped(side > 0);
        Shooter().SkeletonAnimation()->Play(0, "brutality_run", true);
        co_await Run(side * xStartDistance, side * REACH, xSpeed);
        StartRoutine(LandOnBoots(ball, side));
        Tackle(side);
        co_await Run(side * REACH, -side * PAST, xSpeed);
        Shooter().SkeletonAnimation()->Play(0, "brutality_collision", false);
        co_await Seconds(CHEERS);
        Shooter().SetIsFlipped(side < 0);
        TurnRound(ball);
        co_await Seconds(SEES);
        Shooter().SetIsFlipped(side > 0);
        Shooter().SkeletonAnimation()->Play(0, "brutality_run", true);
        Wag(ball->Find("shin_l"), HANGING, STRIDE, STEP);
        Wag(ball->Find("shin_r"), HANGING, -STRIDE, STEP);
        StartRoutine(MoveTo(ball, ball->Position() - Vector3(side * AWAY, 0, 0), AWAY / SPEED, Ease::Linear));
        EndSoon();
        co_await Run(-side * PAST, -side * (PAST + AWAY), SPEED);
    }

private:
    static constexpr float HANGING = -90;  // angle of a leg that hangs down

    // The shooter runs between two places, both in units beside the victim. Not a tween: the run must stop
    // with the scene, which puts the shooter back in place.
    Routine Run(float from, float to, float speed) {
        const float seconds = std::abs(to - from) / speed;
        for (float time = 0; time < seconds; time += Clock::STEP) {
            Shooter().Object().SetPosition(Floor(Lerp(from, to, time / seconds)));
            co_await NextPhysicsStep();
        }
    }
    // The ball flies up out of the victim's hands, and comes down on his boots.
    Routine LandOnBoots(Ref<SceneObject> ball, float side) {
        constexpr float SKY = 600, SIZE = 2.2f, BOOTS = 0.7f, APART = 13, MIDDLE = 16, HIP = -14, HIGH = 92,
                        RISES = 0.35f, STAYS = 0.35f, LANDS = 0.3f, LEAN = 9, SHIFTS = 0.13f;
        const Vector3 held = ball->Position(), size = ball->LocalScale(),
                      place = Floor() + Vector3(0, HIGH, 0), large(side < 0 ? -SIZE : SIZE, SIZE, 1);
        ball->Get<BoneFollower>()->SetEnabled(false);
        ball->SetPosition(place);
        ball->SetLocalAngle(0);
        ball->SetLocalScale(large);
        const std::vector<Ref<SceneObject>> boots = {CutOut("shin_l"), CutOut("shin_r")};
        for (std::size_t i : {0, 1}) {
            if (!boots[i]) continue;
            Wear(ball, boots[i], {MIDDLE + (i == 0 ? APART : -APART), HIP, 0}, BOOTS);
            boots[i]->SetLocalAngle(HANGING);
            boots[i]->SetParent(Leftovers());
        }
        ball->SetPosition(held);
        ball->SetLocalScale(size);
        co_await MoveTo(ball, place + Vector3(0, SKY, 0), RISES, Ease::OutQuad);
        ball->SetLocalScale(large);
        co_await Seconds(STAYS);
        co_await MoveTo(ball, place, LANDS, Ease::InQuad);
        ball->SetPosition(place);
        for (const Ref<SceneObject>& boot : boots)
            if (boot) boot->SetParent(ball);
        Sounds::PlayAudioWithKey("burning_ball_ground_hit");
        Shake(0.2f, 8);
        Wag(ball, 0, LEAN, SHIFTS);
    }
    static void AttachToBone(const Ref<SceneObject>& ball, const Ref<Skeleton>& who, std::string bone) {
        Ref<BoneFollower> follower = ball->Get<BoneFollower>();
        (follower ? follower : ball->Add<BoneFollower>())->Follow(who, std::move(bone));
    }
    // The victim bursts, and his parts fly on in the direction of the run.
    void Tackle(float side) {
        constexpr float BALL_IS_BACK = 0.9f;  // delay of the sign "Brutality", which would hide the scene
        Burst();
        for (const Ref<RigidBody>& part : Bodies())
            part->SetVelocity({-side * explodeForce * Random().Number(0.6f, 1.2f),
                               explodeForce * Random().Number(0.2f, 0.7f), 0});
        Wound();
        Shake(0.5f, 14);
        Sounds::PlayAudioWithKey("burning_ball_upgrade_boom");
        ShowBrutalityEffect(BALL_IS_BACK);
    }

    float xSpeed = 1500, xStartDistance = 1000;  // the shooter's speed; distance from the victim at the start
    float restoreDelay = 1.5f;                   // seconds until the victim stands again
    float fooballerRunDelay = 3;                 // seconds until the shooter runs, at least
    Ref<SceneObject> ballBlueprint;
    std::vector<FatalityBurningBallUpgradeSound> brutalitySounds;
};
REGISTER(FatalityBurningBallUpgrade)
