// The shooter drives the victim into the ground with her skateboard, and kicks his head off like a ball. The
// head comes back on the board, and jumps onto his neck.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalitySkateboard : public FatalityBase {
    FIELDS(FatalitySkateboard, FatalityBase, delayBeforeStart, checkingGroundDistance, burialDepth,
           oneKickBuringDuration, headDirection, boardBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        PlayDrum();
        Pose("finish_him");
        const bool isRight = IsRightSide();
        const Vector3 home = Shooter().Position();
        Frame(410);
        Shooter().SetIsFlipped(isRight);
        co_await Seconds(delayBeforeStart);
        Shooter().Object().SetPosition(Victim().Position());
        buriedPosition = Victim().Object().LocalPosition();
        const Cues cues = {{"Skate_Hit", [this] { Bury(); }},
                           {"Football_Kick", [this, isRight] { Kick(isRight); }}};
        constexpr float BRISK = 1.75f;
        HideHeldWeapons();
        Shooter().SkeletonAnimation()->speed = BRISK;
        co_await PlayAnimation(Shooter().SkeletonAnimation(), "fatality_skateboard_final", cues);
        const float side = isRight ? 1 : -1;
        Frame(330);
        StartRoutine(RunOffscreen(side, home));
        co_await RollBack(side);
    }

private:
    Routine RunOffscreen(float side, Vector3 home) {
        constexpr float BESIDE = 220, OFFSCREEN = 640, RUNS = 0.6f;
        Shooter().Object().SetPosition(Floor(-side * BESIDE));
        Shooter().SkeletonAnimation()->speed = 1;
        Shooter().SkeletonAnimation()->Play(0, "brutality_run", true);
        Shooter().SetIsFlipped(side > 0);
        co_await MoveTo(&Shooter().Object(), Floor(-side * OFFSCREEN), RUNS, Ease::InQuad);
        Shooter().Object().SetPosition(home);
        Shooter().SetIsFlipped(home.x > Floor().x);
    }
    // His head rolls back to him and jumps onto his neck, board and all: as good as new. But the board isn't
    // his, so it rolls on to the winner.
    Routine RollBack(float side) {
        constexpr float OFFSCREEN = 760, BOARD = 30, ROLLS = 0.65f, TAKE_OFF = 170, HIGH = 170, JUMPS = 0.55f,
                        BALANCES = 0.12f, NEAR = 290, ROLLS_HOME = 1.5f;
        Ref<SceneObject> board = LeaveProp(boardBlueprint, Floor(side * OFFSCREEN), side > 0),
                         head = CutOut("head");
        if (!board || !head) co_return;
        head->SetParent(board);
        head->SetLocalPosition({0, BOARD, 0});
        head->SetLocalAngle(0);
        head->SetLocalScale(Vector3(1 / board->LocalScale().y));
        PlayLoop("turtle_shell_ground_roll1");
        co_await MoveTo(board, Floor(side * TAKE_OFF), ROLLS, Ease::Linear);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        co_await Toss(board, AboveHead(0), HIGH, side, JUMPS);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        Shake(0.2f, 6);
        Cheer();
        EndSoon();
        for (float lean : {13.f, -11.f, 0.f}) co_await Turn(board, lean, BALANCES);
        const Vector3 destination = PositionInView(NEAR);
        if ((destination.x < board->Position().x) != board->IsMirrored()) TurnRound(board);
        StartRoutine(MoveTo(board, destination, ROLLS_HOME));
    }
    // True if the shooter comes from the right. She chooses the side where the ground is level with him, else
    // the lower side. If both sides are equally high, she stays on her own.
    bool IsRightSide() const {
        const float x = Victim().Position().x;
        const float here = FloorAt(x).y, left = FloorAt(x - checkingGroundDistance).y,
                    right = FloorAt(x + checkingGroundDistance).y;
        if (left == right) return Shooter().Position().x >= x;
        return here == right || (here != left && right < left);
    }
    void Bury() {
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        Sounds::PlayAudioWithKey("brick_ground_hit");
        const Vector3 from = Victim().Object().LocalPosition();
        buriedPosition.y -= burialDepth;
        sinking.Kill();
        sinking = Tween::Run(this, oneKickBuringDuration, [this, from, to = buriedPosition](float t) {
            Victim().Object().SetLocalPosition(from + (to - from) * t);
        });
    }
    void Kick(bool isRight) {
        for (const Ref<Collider>& part : Shooter().PartsColliders()) part->SetEnabled(false);
        Victim().ApplyCharacterRagdoll(false);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Fling("head", {isRight ? headDirection.x : -headDirection.x, headDirection.y, 0});
        if (Ref<RigidBody> head = BodyOf(Head())) head->SetSpin(Random().Number(5, 15));
        if (Ref<RigidBody> body = BodyOf(Body())) body->SetKinematic(true);  // stays in the ground
    }

    float delayBeforeStart = 0, checkingGroundDistance = 0;
    float burialDepth = 0, oneKickBuringDuration = 0;
    Vector2 headDirection{0};  // units per second; x: to the side that the shooter came from
    Vector3 buriedPosition{0};
    Ref<SceneObject> boardBlueprint;
    TweenHandle sinking;
};
REGISTER(FatalitySkateboard)
