/*
 * Chooses between two endings. A hit with a collider plays ShootApple, unless TryCallStagehand
 * succeeds; otherwise the inherited breaking scene runs, followed by the stagehand's part if there
 * was such a hit. ShootApple calls Strike for both arrows, the first by way of ShootOff, and sets
 * the direction they share before either flies.
 */
#include "game/fatalities/Breaking.h"

// The first arrow misses the apple on the victim's hat, and takes his head off. The apple drops on his neck,
// and he dances, until the second arrow hits it. If a zombie has bitten him, he only loses his head.
class FatalityArrow : public FatalityBreak {
    FIELDS(FatalityArrow, FatalityBreak, appleBlueprint, arrowBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        const bool isShot = bool(hit.collider);
        if (isShot && !TryCallStagehand()) co_return co_await ShootApple(hit);
        co_await FatalityBreak::Play(hit);
        if (isShot) co_return co_await PlayStagehand(hit);
        co_await Seconds(LIES_STILL);
        EndSoon();
    }

private:
    Routine ShootApple(CollisionInfo hit) {
        constexpr float VIEW_HEIGHT = 380, CLOSER = 280, WAITS = 0.25f, FALLS = 0.35f, LOOKS = 0.35f,
                        KNOWS = 0.4f, INTO_HAT = 20, HANGS = 0.15f, SETTLES = 0.16f, BREATH = 0.3f,
                        DANCES = 1.1f, PINNED = 0.3f;
        away = FlightSide(hit);
        BeginScene(VIEW_HEIGHT);
        co_await Seconds(WAITS);
        Ref<SceneObject> apple = LeaveProp(appleBlueprint, Floor(), away > 0);
        if (!apple || !arrowBlueprint) co_return co_await Succumb();
        Pose("face_default");
        DropOnHead(Victim(), apple, INTO_HAT);
        // DropOnHead isn't awaited, so this pause of 0.7 s has to cover the apple's fall as well
        // as the look.
        co_await Seconds(FALLS + LOOKS);
        Pose("face_scream");
        co_await Seconds(KNOWS);

        Ref<Skeleton> puppet = Victim().SkeletonAnimation();
        // The neck is measured and the apple moved to the skeleton's object before TakeHead, so
        // that neither depends on the head once it is gone.
        const Vector3 neck = puppet->BoneWorldPosition(puppet->Bone("head"));
        apple->SetParent(&puppet->Object());
        // Waits only until the arrow strikes. Head and arrow fly on in routines of their own while
        // the apple hangs in the air.
        co_await ShootOff(TakeHead());
        Frame(CLOSER);
        co_await Seconds(HANGS);
        co_await MoveTo(apple, neck, SETTLES, Ease::InQuad);
        Sounds::PlayAudioWithKey("fatality_pop");
        // Tied to the body bone, the apple follows the dance.
        apple->SetParent(CreateBoneAnchor(puppet, "body"));
        co_await Seconds(BREATH);
        Sounds::PlayAudioWithKey("character_snigger");
        Pose("winning_1");
        co_await Seconds(DANCES);

        Ref<SceneObject> arrow = LeaveProp(arrowBlueprint, neck);
        co_await Strike(arrow, apple->Position() + Vector3(0, MIDDLE, 0));
        arrow->SetParent(apple);
        Sounds::PlayAudioWithKey("bullseye");
        Effect("effects/AppleBurst", apple->Position() + Vector3(0, MIDDLE, 0));
        Shake(0.3f, 8);
        GoLimp();
        co_await Seconds(PINNED);
        EndSoon();
        DropOnWinnersHead(LeaveProp(appleBlueprint, Floor()), INTO_HAT);
    }

    static constexpr float MIDDLE = 42, SHAFT = 84;

    // The arrow flies in from the shooter's side, until its tip is at `place`.
    Routine Strike(Ref<SceneObject> arrow, Vector3 place) {
        constexpr float FAR = 1000, FLIES = 0.16f;
        if (!arrow) co_return;
        Sounds::PlayAudioWithKey("weapon_shoot_bow");
        // Starts FAR behind the target and FAR / 8 above it, then stops SHAFT short, because the
        // arrow's position is that far behind its tip. For a target at (0, 100) and away = 1, it
        // flies from (-1000, 225) to about (-83, 110).
        arrow->SetPosition(place - Vector3(away * FAR, -FAR / 8, 0));
        const Vector3 way = Normalized(place - arrow->Position());
        arrow->SetAngle(AngleOf(Flat(way)));
        co_await MoveTo(arrow, place - way * SHAFT, FLIES, Ease::Linear);
    }
    Routine ShootOff(Ref<SceneObject> head) {
        constexpr float BROW = 40, FAR = 1100, LEAVES = 0.35f;
        if (!head) co_return;
        Ref<SceneObject> arrow = BringProp(arrowBlueprint, head->Position());
        co_await Strike(arrow, head->Position() + Vector3(0, BROW, 0));
        Sounds::PlayAudioWithKey("fatality_rip");
        Blood(Body(), AboveHead(0), 90);
        Shake(0.3f, 10);
        Cheer();
        // Head and arrow cover the same distance in the same time, so they leave together.
        StartRoutine(Toss(head, head->Position() + Vector3(away * FAR, 0, 0), 40, -away, LEAVES));
        StartRoutine(MoveTo(arrow, arrow->Position() + Vector3(away * FAR, 0, 0), LEAVES, Ease::Linear));
    }

    Ref<SceneObject> appleBlueprint, arrowBlueprint;
    float away = 1;  // direction of the arrows: 1 right, -1 left
};
REGISTER(FatalityArrow)
