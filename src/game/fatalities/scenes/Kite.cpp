// The shooter surfs over dry land, with her laundry as a kite, and dives into the victim. His head ends up in
// the laundry. Where there is surf, there are sharks: one chases her away.

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Play moves the board through all stages: glide, jump, dive, landing and ride away. The shooter
// sits on the board, so no stage moves her separately. GlideStep sets the height above the floor
// afresh at each step, while DiveStep moves freely in a straight line. The helpers need `board`
// and `victimSide`, which Play sets first.
class FatalityKite : public FatalityBase {
    FIELDS(FatalityKite, FatalityBase, kiteBlueprint, finBlueprint, fatalityStartDelay, maxOffsetXFromEnemy,
           offsetXToHitEnemy, moveSpeed, attackMoveSpeed, afterJumpOffsetY, jumpCurve, jumpTime,
           minDistanceToAttack, attackFinishingTime, attackFinishingCurve, shakeDuration, shakeAmplitude)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 550, AHEAD = 190, LOOKS = 0.7f, NOTICES = 0.5f, LEAVES = 0.15f, GUST = 5;
        // Multiplying by this mirrors the whole scene, so the code below is written once for both
        // directions.
        victimSide = Shooter().Position().x < Victim().Position().x ? 1 : -1;
        PlayDrum();
        Pose("finish_him");
        HideWeapon(hit);
        Frame(HEIGHT, victimSide * AHEAD);
        PlayLoop("bowkiter_wave_loop");
        co_await Seconds(fatalityStartDelay);

        board = BringProp(kiteBlueprint, Floor(-victimSide * maxOffsetXFromEnemy), victimSide < 0);
        if (!board) co_return BurstOpen();
        LookAt(board);
        Seat(Shooter(), board);
        PlayOnShooter("fatality_kite_ride");
        // The distance is signed, so a step that goes too far still ends the loop. It needs a
        // positive moveSpeed to end.
        while (DistanceToVictim() > offsetXToHitEnemy) {
            co_await NextPhysicsStep();
            GlideStep(0);
        }
        Sounds::StopAudioWithKey("bowkiter_wave_loop", 0);
        for (const char* sound : {"bowkiter_wave_end", "bowkiter_whoosh", "bowkiter_wohoo"})
            Sounds::PlayAudioWithKey(sound);
        PlayOnShooter("fatality_kite_jump");
        // Time advances by one physics step per pass, so the curve is read from 0 up to just below
        // 1. If jumpTime is 0, the loop is skipped and nothing is divided by it.
        for (float time = 0; time < jumpTime; time += Clock::STEP) {
            co_await NextPhysicsStep();
            GlideStep(afterJumpOffsetY * jumpCurve.At(time / jumpTime));
        }
        PlayOnShooter("fatality_kite_attack");
        while (!DiveStep()) co_await NextPhysicsStep();

        // The dive ends somewhere above the floor. The last glide sinks from this height, and the
        // head's target is corrected by it.
        const float height = board->Position().y - Floor().y;
        BurstOpen();
        KeepOnly(LIMBS);
        Shake(shakeDuration, shakeAmplitude);
        PlayOnShooter("fatality_kite_land");
        PlayLoop("bowkiter_wave_loop");
        StartRoutine(LandInLaundry(height));
        for (float time = 0; time < attackFinishingTime; time += Clock::STEP) {
            co_await NextPhysicsStep();
            // Sinks along the curve while the speed falls evenly from moveSpeed towards 0.
            GlideStep(height * (1 - attackFinishingCurve.At(time / attackFinishingTime)),
                      1 - time / attackFinishingTime);
        }
        co_await Seconds(LOOKS);
        Ref<SceneObject> fin = BringShark();
        co_await Seconds(NOTICES);
        Sounds::PlayAudioWithKey("bowkiter_whoosh");
        // Must be scheduled before the loop below, which has no exit of its own.
        After(LEAVES, [this] { EndSoon(); });
        Light(fin);
        // The share of moveSpeed grows by 5 per second: 0.75 when EndSoon is called, 1 after 0.2
        // seconds, and more from then on.
        for (float speed = 0;; speed += GUST * Clock::STEP) {
            co_await NextPhysicsStep();
            GlideStep(0, speed);
        }
    }

private:
    // The victim's head flies on, to where the shooter's laundry will be when she has stopped.
    Routine LandInLaundry(float height) {
        constexpr float WAIST = 72, MIDDLE = 20, SIZE = 1.4f, HIGH = 130, LATER = 0.25f;
        constexpr int BEHIND = -1;
        Ref<SceneObject> head = TakeHead();
        if (!head) co_return;
        // How far the board still glides. Its speed drops evenly to 0, so it covers half of what
        // full speed would: at 600 units per second for 1 second, 300 units.
        const float rest = victimSide * moveSpeed * attackFinishingTime / 2;
        head->Get<Picture>()->SetOrder(BEHIND);
        Light(head);
        head->SetLocalScale(head->LocalScale() * SIZE);
        head->SetLocalAngle(0);
        // The seat is measured while the board is still `height` above the floor, hence the
        // subtraction. The toss takes 0.25 seconds longer than the glide, so the laundry is there
        // first.
        co_await Toss(head, SeatOf(board, "sail") + Vector3(rest + victimSide * MIDDLE, WAIST - height, 0),
                      HIGH, -victimSide, attackFinishingTime + LATER);
        Sounds::PlayAudioWithKey("fatality_pop");
        // From now on the head rides along. This happens before she sets off again, as LOOKS alone
        // is longer than LATER.
        head->SetParent(board);
    }
    // A shark's fin follows her, and she leaves just in time.
    Ref<SceneObject> BringShark() {
        constexpr float BEHIND = 520, FAR = 1500, SECONDS = 2.6f;
        const float from = board->Position().x - victimSide * BEHIND;
        Ref<SceneObject> fin = BringProp(finBlueprint, FloorAt(from), victimSide < 0);
        // The fin covers 1500 units in 2.6 seconds. When she starts, NOTICES later, it has come
        // about 290 of the 520 units that separated them.
        StartRoutine(MoveTo(fin, FloorAt(from + victimSide * FAR), SECONDS, Ease::Linear));
        return fin;
    }
    void PlayOnShooter(const char* clip) { Shooter().SkeletonAnimation()->Play(0, clip, true); }
    // Positive until the board has passed the victim, whichever side it comes from. With the
    // victim at 500, a board at 100 (side 1) and one at 900 (side -1) both give 400.
    float DistanceToVictim() const { return (Victim().Position().x - board->Position().x) * victimSide; }
    void GlideStep(float height, float share = 1) {
        const float x = board->Position().x + victimSide * moveSpeed * share * Clock::STEP;
        board->SetPosition(FloorAt(x) + Vector3(0, height, 0));
    }
    // Moves the board one step straight towards the victim. Returns true if it has reached him.
    bool DiveStep() {
        const Vector3 way = Body()->Position() - board->Position();
        // Never longer than the way that is left, so the board can't shoot past him and turn back.
        // With 10 units left and a step of 16, it moves 10 and reports that it has arrived.
        const float step = std::min(attackMoveSpeed * Clock::STEP, Length(way));
        board->SetPosition(board->Position() + Normalized(way) * step);
        return Length(way) - step <= minDistanceToAttack;
    }

    Ref<SceneObject> kiteBlueprint, finBlueprint, board;
    float fatalityStartDelay = 0;
    // Units from the victim: where the shooter starts; where she jumps.
    float maxOffsetXFromEnemy = 0, offsetXToHitEnemy = 0;
    // Units per second.
    float moveSpeed = 0, attackMoveSpeed = 0;
    float afterJumpOffsetY = 0, jumpTime = 0;
    // Both are read with the share of time that has passed. jumpCurve gives the share of
    // afterJumpOffsetY, attackFinishingCurve the share of the height already lost, so it should
    // end at 1.
    Curve jumpCurve, attackFinishingCurve;
    float minDistanceToAttack = 0, attackFinishingTime = 0;
    float shakeDuration = 0, shakeAmplitude = 0;
    float victimSide = 1;
};
REGISTER(FatalityKite)
