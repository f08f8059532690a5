// A log swings in and misses the victim, who lies on the ground. He gets up and laughs at it, until it swings
// back.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Stages two swings of a log: the first misses the ragdolled victim, the second comes from the
// other side and blows him apart. Play runs the timeline and gets both logs from BringLog, which
// also seats the beavers and remembers them in a field. The second log's animation calls Crash
// through an event, while TakeSeat runs beside it on its own clock and drops the flung head onto
// the log. TakeSeat also calls for the ending, so it has to be started for the second log.
class FatalityLumberUpgrade : public FatalityBase {
    FIELDS(FatalityLumberUpgrade, FatalityBase, fatalityStartDelay, restoreDelay, cameraShakeDuration,
           cameraShakeAmplitude, lumberBlueprint, beaverBlueprint, crashEffectBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float FALLS = 0.6f, OVER_HIM = 0.7f, BACK_ON_HIS_FEET = 0.4f, CLOSE = 300, WIDE = 520,
                        WIDENS = 0.35f, SOUND_BEFORE_LOG = 0.28f;
        const bool isLeft = Victim().Position().x < 0;
        PlayDrum();
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(hit);
        Frame(WIDE);
        co_await Seconds(FALLS);
        Ref<SceneObject> log = BringLog(isLeft);
        if (!log) co_return;
        After(OVER_HIM - 0.1f, [] { Sounds::PlayAudioWithKey("weapon_whoosh_heavy"); });
        // The delay fields count from the start of Play, and FALLS has already passed here: with
        // the default of 2 he is restored 2 - 0.6 = 1.4 seconds from now.
        After(restoreDelay - FALLS, [this, log] {
            Victim().RestoreLumberBrutality();
            LookAt(log);
            Frame(CLOSE);  // shows only the victim, who has the stage to himself
        });
        After(restoreDelay - FALLS + BACK_ON_HIS_FEET, [this] { Pose("taunt"); });
        StartRoutine(PlayAnimation(log->GetBelow<Skeleton>(), "miss"));
        co_await Seconds(fatalityStartDelay - FALLS);
        Sounds::PlayAudioWithKey("lumber_brutality");
        co_await Seconds(SOUND_BEFORE_LOG);
        log->SetActive(false);
        Frame(WIDE, 0, WIDENS);
        Ref<SceneObject> back = BringLog(!isLeft);
        // Started before the animation is awaited, so that its 1.5 seconds run alongside the
        // swing; the other way round, the animation would hold the head back.
        StartRoutine(TakeSeat(back));
        co_await PlayAnimation(back->GetBelow<Skeleton>(), "brutality",
                               {{"Brutality_Effect", [this] { Crash(); }}});
    }

private:
    Ref<SceneObject> BringLog(bool fromRight) {
        Ref<SceneObject> log = BringProp(lumberBlueprint, Floor(), fromRight);
        // Forgets the beavers of the previous log, so that Crash animates those on the newest one.
        beavers.clear();
        for (const char* place : {"beaver_1", "beaver_2"})
            if (Ref<SceneObject> beaver =
                    log ? BringProp(beaverBlueprint, log->Position(), fromRight) : nullptr) {
                beaver->SetParent(log);
                beaver->Add<BoneFollower>()->Follow(log->GetBelow<Skeleton>(), place);
                beavers.push_back(beaver->GetBelow<Skeleton>());
            }
        return log;
    }
    // His head falls on the log: beside the beavers, one seat is free.
    Routine TakeSeat(Ref<SceneObject> log) {
        constexpr float COMES_DOWN = 1.5f, SKY = 700, FALLS = 0.35f;
        co_await Seconds(COMES_DOWN);
        Ref<SceneObject> head = TakeHead();
        if (!head) co_return EndSoon();
        Wear(Own(CreateBoneAnchor(log->GetBelow<Skeleton>(), "seat")), head, {0, SKY, 0}, 1);
        // InQuad squares the time, so the head speeds up like a falling thing: halfway through it
        // is still at 700 * (1 - 0.25) = 525 units, and at the end it is on the seat.
        Tween::Run(head, FALLS, [head](float t) {
            head->SetLocalPosition({0, SKY * (1 - t), 0});
        }).SetEase(Ease::InQuad);
        co_await Seconds(FALLS);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        EndSoon();
    }
    void Crash() {
        const float f = explodeForce;
        Effect(crashEffectBlueprint, nullptr, Body()->Position());
        Victim().ApplyCharacterRagdoll(false);
        Fling("head", {0, 2 * f, 0});  // out of view, until TakeSeat
        // A std::string, because a suffix is added to each name to reach both sides; left parts
        // fly left, right ones right.
        for (const std::string part : {"arm", "forearm", "hand"}) {
            Fling(part + "_l", {-f, f, 0});
            Fling(part + "_r", {f, f, 0});
        }
        if (Ref<RigidBody> body = BodyOf(Body())) body->SetVelocity({0.15f * f, 1.5f * f, 0});
        Spill();
        Shake(cameraShakeDuration, cameraShakeAmplitude);
        ShowBrutalityEffect();
        for (const Ref<Skeleton>& beaver : beavers) {
            beaver->Play(0, "collision", false);
            beaver->Queue(0, "idle_result", true);
        }
    }

    float fatalityStartDelay = 4, restoreDelay = 2;
    float cameraShakeDuration = 0, cameraShakeAmplitude = 0;
    Ref<SceneObject> lumberBlueprint, beaverBlueprint;
    AssetLink crashEffectBlueprint;
    std::vector<Ref<Skeleton>> beavers;
};
REGISTER(FatalityLumberUpgrade)
