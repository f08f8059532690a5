// The victim catches the ball, and sees who is coming for it. After the tackle the winner runs home with what
// he has got hold of. It isn't the ball: that one stands there, on legs of its own.

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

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
        constexpr float REACH = 30, HEIGHT = 420;
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        PutAway(blow);
        Ref<SceneObject> ball = Bring(ballBlueprint, blow.position);
        Give(ball, Manager().CharacterAnimation(), "body");
        float untilRun = fooballerRunDelay;
        if (!brutalitySounds.empty()) {
            const FatalityBurningBallUpgradeSound& call = Random().Element(brutalitySounds);
            const float called = call.touchdownTime - xStartDistance / xSpeed;  // before he runs
            untilRun = std::max(untilRun, called);
            After(untilRun - called, [sound = call.soundName] { Sounds::Play(sound, {}); });  // on time
        }
        co_await Seconds(restoreDelay);
        Victim().RestoreBurningBall();
        Give(ball, Manager().CharacterAnimation(), "ball_brutality");
        const float side = Actor().Position().x < Victim().Position().x ? -1 : 1;
        Frame(HEIGHT, side * 150);
        co_await Seconds(std::max(untilRun - restoreDelay, 0.f));
        FreeHands();
        Actor().SetIsFlipped(side > 0);
        Actor().SkeletonAnimation()->Play(0, "brutality_run", true);
        for (float way = xStartDistance; way > REACH; way -= xSpeed * Clock::STEP) {
            Actor().Object().SetPosition(Floor(side * way));
            co_await NextStep();
        }
        Ref<SceneObject> head = TakeHead();
        const std::vector<Ref<SceneObject>> boots = {CutOut("shin_l"), CutOut("shin_r")};
        Tackle(side);
        Actor().SkeletonAnimation()->Play(0, "brutality_collision", false);
        co_await Confuse(ball, head, boots, side);
    }

private:
    // Both are about as round.
    Routine Confuse(Ref<SceneObject> held, Ref<SceneObject> head, std::vector<Ref<SceneObject>> boots,
                    float side) {
        constexpr float HEIGHT = 330, ASIDE = 190, SKY = 600, SIZE = 2.2f, BOOTS = 0.7f, APART = 13,
                        MIDDLE = 16, HIP = -14, STANDS = 92, TRIUMPH = 0.65f, LANDS = 0.3f, LOOKS = 0.4f,
                        LEAN = 9, SHIFTS = 0.13f, CARRIED = 0.8f, ROOM = 75;
        static constexpr Vector3 UNDER_HIS_ARM{16, -6, 0};
        const Vector3 place = Floor(-side * ASIDE) + Vector3(0, STANDS, 0);
        held->SetActive(false);
        Ref<SceneObject> ball = Leave(ballBlueprint, place + Vector3(0, SKY, 0), side < 0);
        if (!head || !ball) co_return Curtain();
        ball->SetLocalScale(ball->LocalScale() * SIZE);
        for (std::size_t i : {0, 1}) {
            Wear(ball, boots[i], {MIDDLE + (i == 0 ? APART : -APART), HIP, 0}, BOOTS);
            if (boots[i]) boots[i]->SetLocalAngle(-90);
        }
        const float tall = head->GetBelow<Picture>()->Bounds().Size().y;  // some wear towers
        Wear(PlaceOn(Actor().SkeletonAnimation(), "body"), head, UNDER_HIS_ARM, std::min(CARRIED, ROOM / tall));
        Frame(HEIGHT, -side * ASIDE / 2);
        co_await Seconds(TRIUMPH);
        KeepOnly({});
        co_await MoveTo(ball, place, LANDS, Ease::InQuad);
        Sounds::PlayAudioWithKey("burning_ball_ground_hit");
        Shake(0.2f, 8);
        Wag(ball, 0, LEAN, SHIFTS);
        co_await Seconds(LOOKS);
        Actor().SetIsFlipped(side < 0);
        Actor().SkeletonAnimation()->Play(0, "brutality_run", true);
        GoHome();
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
        Sounds::PlayAudioWithKey("burning_ball_upgrade_boom");
        ShowBrutalityEffect();
    }

    float xSpeed = 1500, xStartDistance = 1000;  // of his run
    float restoreDelay = 1.5f;                   // seconds until the victim stands again
    float fooballerRunDelay = 3;                 // and until the run
    Ref<SceneObject> ballBlueprint;
    std::vector<FatalityBurningBallUpgradeSound> brutalitySounds;
};
REGISTER(FatalityBurningBallUpgrade)
