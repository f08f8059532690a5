// The victim catches the ball, sees who is coming for it, and can't let go. Not even then.

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A call that is heard from the stand.
struct FatalityBurningBallUpgradeSound {
    std::string soundName;
    float touchdownTime = 0;  // seconds into it at which he arrives
    RECORD(FatalityBurningBallUpgradeSound, soundName, touchdownTime)
};

class FatalityBurningBallUpgrade : public FatalityBase {
    FIELDS(FatalityBurningBallUpgrade, FatalityBase, xSpeed, xStartDistance, restoreDelay, fooballerRunDelay,
           ballBlueprint, brutalitySounds)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float REACH = 30, COMES_DOWN = 0.7f, HEIGHT = 420;
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        PutAway(blow);
        Ref<SceneObject> ball = Bring(ballBlueprint, blow.position);
        Give(ball, Manager().CharacterAnimation(), "body");
        co_await Seconds(restoreDelay);
        Victim().RestoreBurningBall();
        Give(ball, Manager().CharacterAnimation(), "ball_brutality");
        const float side = Actor().Position().x < Victim().Position().x ? -1 : 1;
        Frame(HEIGHT, side * 150);

        const float run = xStartDistance / xSpeed;
        float called = 0;  // seconds of the call before he runs
        if (!brutalitySounds.empty()) {
            const FatalityBurningBallUpgradeSound& call = Random().Element(brutalitySounds);
            called = std::max(call.touchdownTime - run, 0.f);
            co_await Seconds(std::max(fooballerRunDelay - restoreDelay - called, 0.f));
            AudioManager::PlayAudioWithKey(call.soundName);
        }
        co_await Seconds(called);
        FreeHands();
        Actor().SetIsFlipped(side > 0);
        Actor().SkeletonAnimation()->Play(0, "brutality_run", true);
        for (float way = xStartDistance; way > REACH; way -= xSpeed * Clock::STEP) {
            Actor().Object().SetPosition(Floor(side * way));
            co_await NextStep();
        }
        Tackle(side);
        Actor().SkeletonAnimation()->Play(0, "brutality_collision", false);
        Actor().SkeletonAnimation()->Queue(0, "win", true);
        Give(ball, Actor().SkeletonAnimation(), "ball_idle_out");
        co_await Seconds(COMES_DOWN);
        if (!IsOldJoke()) co_return co_await HoldOn(ball, side);
        Frame(HEIGHT, Remains());
        co_await StagehandsWord(blow);
    }

private:
    // The winner throws it on the ground, as one does. There is somebody who has waited for that.
    Routine HoldOn(Ref<SceneObject> held, float side) {
        constexpr float HEIGHT = 340, ASIDE = 150, HIGH = 60, SPIKES = 0.3f, BOUNCES = 0.5f, SIZE = 1.9f,
                        GROWS = 0.2f, HAND = 76;
        Ref<SceneObject> arm = CutOut("arm_r");
        if (!arm) co_return Curtain();
        KeepOnly({});
        const Vector3 place = Floor(-side * ASIDE), palm = place + Vector3(0, HAND * SIZE, 0);
        Frame(HEIGHT, -side * ASIDE / 2);
        Ref<SceneObject> ball = Leave(ballBlueprint, held->Position());
        held->SetActive(false);
        co_await Toss(ball, place + Vector3(0, 20, 0), HIGH, -side, SPIKES);
        AudioManager::PlayAudioWithKey("burning_ball_ground_hit");
        Shake(0.2f, 8);
        arm->SetPosition(place);
        arm->SetAngle(90);
        const Vector3 full = arm->LocalScale() * SIZE;
        arm->SetLocalScale(Vector3(0));
        StartRoutine(Toss(ball, palm, HIGH, -side, BOUNCES));
        co_await Seconds(BOUNCES - GROWS);
        Tween::Run(arm, GROWS, [arm, full](float t) { arm->SetLocalScale(full * t); }).SetEase(Ease::OutBack);
        Curtain();
        co_await Seconds(GROWS);
        AudioManager::PlayAudioWithKey("fatality_pop");
        Actor().SetIsFlipped(side < 0);
        Actor().SkeletonAnimation()->Play(0, "scare", true);
    }
    static void Give(const Ref<SceneObject>& ball, const Ref<Skeleton>& who, std::string bone) {
        Ref<BoneFollower> follower = ball->Get<BoneFollower>();
        (follower ? follower : ball->Add<BoneFollower>())->Follow(who, std::move(bone));
    }
    // All that he was flies on with the blow.
    void Tackle(float side) {
        Burst();
        for (const Ref<RigidBody>& part : Bodies())
            part->SetVelocity({-side * explodeForce * Random().Number(0.6f, 1.2f),
                               explodeForce * Random().Number(0.2f, 0.7f), 0});
        Spill();
        Shake(0.5f, 14);
        AudioManager::PlayAudioWithKey("burning_ball_upgrade_boom");
        ShowBrutalityEffect();
    }

    float xSpeed = 1500, xStartDistance = 1000;  // of his run
    float restoreDelay = 1.5f;                   // seconds until the victim stands again
    float fooballerRunDelay = 3;                 // and until the run
    Ref<SceneObject> ballBlueprint;
    std::vector<FatalityBurningBallUpgradeSound> brutalitySounds;
};
REGISTER(FatalityBurningBallUpgrade)
