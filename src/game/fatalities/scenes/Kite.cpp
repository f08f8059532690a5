// The shooter surfs over dry land, leaps, and lands where the victim was. It was washing day, and one piece
// is still in the air.

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityKite : public FatalityBase {
    FIELDS(FatalityKite, FatalityBase, kiteBlueprint, fatalityStartDelay, maxOffsetXFromEnemy,
           offsetXToHitEnemy, moveSpeed, attackMoveSpeed, afterJumpOffsetY, jumpCurve, jumpTime,
           laundryBlueprint, minDistanceToAttack, attackFinishingTime, attackFinishingCurve, shakeDuration,
           shakeAmplitude)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float CAMERA_HEIGHT = 620;
        Present(CAMERA_HEIGHT);
        towards = Actor().Position().x < Victim().Position().x ? 1 : -1;
        Hum("bowkiter_wave_loop");
        co_await Seconds(fatalityStartDelay);

        board = Bring(kiteBlueprint, Floor(-towards * maxOffsetXFromEnemy), towards < 0);
        if (!board) co_return BurstOpen();
        LookAt(board);
        Seat(Actor(), board);
        Surf("fatality_kite_ride");
        while (Ahead() > offsetXToHitEnemy) {
            co_await NextStep();
            Glide(0);
        }
        Sounds::StopAudioWithKey("bowkiter_wave_loop", 0);
        for (const char* sound : {"bowkiter_wave_end", "bowkiter_whoosh", "bowkiter_wohoo"})
            Sounds::PlayAudioWithKey(sound);
        Surf("fatality_kite_jump");
        for (float time = 0; time < jumpTime; time += Clock::STEP) {
            co_await NextStep();
            Glide(afterJumpOffsetY * jumpCurve.At(time / jumpTime));
        }
        Surf("fatality_kite_attack");
        while (!Dive()) co_await NextStep();

        const float height = board->Position().y - Floor().y;
        BurstOpen();
        Push({towards * explodeForce * 0.5f, 0, 0});
        Shake(shakeDuration, shakeAmplitude);
        Surf("fatality_kite_land");
        StartRoutine(DropLaundry());
        Hum("bowkiter_wave_loop");
        for (float time = 0; time < attackFinishingTime; time += Clock::STEP) {
            co_await NextStep();
            Glide(height * (1 - attackFinishingCurve.At(time / attackFinishingTime)),
                  1 - time / attackFinishingTime);
        }
    }

private:
    // It is several sizes too large for him.
    Routine DropLaundry() {
        constexpr float WAITS = 0.4f, SKY = 620, SINKS = 0.8f, WIDE = 90, LEAN = 14, SWAYS = 1.5f,
                        HEIGHT = 76, PICTURE = 400, WAIST = 62, FEELS = 0.2f, RISES = 0.16f, DEEP = 60,
                        SIZE = 1.2f, LOOKS = 0.4f, RISES_AGAIN = 0.45f, LEAVES = 1.1f, NEAR = 220, HIGH = 130;
        co_await Seconds(WAITS);
        KeepOnly(HEAD_AND_LIMBS);
        Frame(PICTURE);
        const Vector3 to = Floor() + Vector3(0, HEIGHT, 0);
        Ref<SceneObject> pants = Leave(laundryBlueprint, to + Vector3(0, SKY, 0));
        if (!pants) co_return Curtain();
        co_await Sink(pants, to, {WIDE, LEAN, SWAYS}, SINKS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Effect("effects/Dust", Floor());
        co_await Seconds(FEELS);
        if (Ref<SceneObject> head = TakeHead()) {
            head->Get<Picture>()->SetOrder(pants->Get<Picture>()->Order() - 1);
            head->SetLocalScale(Vector3(SIZE));
            head->SetLocalAngle(0);
            head->SetPosition(to + Vector3(0, WAIST - DEEP, 0));
            Sounds::PlayAudioWithKey("fatality_pop");
            co_await MoveTo(head, to + Vector3(0, WAIST, 0), RISES, Ease::OutBack);
            co_await Seconds(LOOKS);
            head->SetParent(pants);
        }
        // There is still some wind, and somebody wants them back.
        Sounds::PlayAudioWithKey("bowkiter_whoosh");
        Curtain();
        co_await MoveTo(pants, to + Vector3(0, HIGH, 0), RISES_AGAIN);
        co_await Toss(pants, BeforeStar(NEAR) + Vector3(0, HEIGHT, 0), HIGH, 0, LEAVES);
    }
    void Surf(const char* clip) { Actor().SkeletonAnimation()->Play(0, clip, true); }
    float Ahead() const { return (Victim().Position().x - board->Position().x) * towards; }
    void Glide(float height, float share = 1) {
        const float x = board->Position().x + towards * moveSpeed * share * Clock::STEP;
        board->SetPosition(FloorAt(x) + Vector3(0, height, 0));
    }
    // Straight at him; true when he is reached.
    bool Dive() {
        const Vector3 way = Body()->Position() - board->Position();
        const float step = std::min(attackMoveSpeed * Clock::STEP, Length(way));
        board->SetPosition(board->Position() + Normalized(way) * step);
        return Length(way) - step <= minDistanceToAttack;
    }

    Ref<SceneObject> kiteBlueprint, laundryBlueprint, board;
    float fatalityStartDelay = 0;
    float maxOffsetXFromEnemy = 0, offsetXToHitEnemy = 0;  // where he starts, and leaps
    float moveSpeed = 0, attackMoveSpeed = 0;
    float afterJumpOffsetY = 0, jumpTime = 0;
    Curve jumpCurve, attackFinishingCurve;
    float minDistanceToAttack = 0, attackFinishingTime = 0;
    float shakeDuration = 0, shakeAmplitude = 0;
    float towards = 1;
};
REGISTER(FatalityKite)
