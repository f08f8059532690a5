/*
 * Runs as one chain of awaited moves: Play brings the crate down and strikes the victim, then
 * Unblock takes over with the plunger. For every entry in `blockages` the plunger pumps, rises
 * with a pop and goes back down, while the piece flies off on its own. The last pull brings up the
 * head, which is fastened to the plunger and from then on moves with it. Without a crate, the
 * victim just bursts.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// A balloon can hardly hold its crate. Then the crate falls and drives the victim into the ground. Luckily
// there was a plunger in it, which gets him out again.
class FatalityPlunger : public FatalityBase {
    FIELDS(FatalityPlunger, FatalityBase, crateBlueprint, crateSpawnOffsetY, hoverHeight, shakeDuration,
           shakeAmplitude, groundEffectBlueprint, plungerBlueprint, blockages)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float SINKING = 0.4f, HOLDING_ON = 0.1f, FALL = 0.2f, VIEW_HEIGHT = 630;
        BeginScene(VIEW_HEIGHT);
        Ref<SceneObject> crate = BringProp(crateBlueprint, Floor() + Vector3(0, crateSpawnOffsetY, 0));
        if (!crate) co_return BurstOpen();
        LookAt(crate);
        Ref<Skeleton> puppet = crate->GetBelow<Skeleton>();
        puppet->Play(0, "balloon_start", true);
        co_await MoveTo(crate, Floor() + Vector3(0, hoverHeight, 0), SINKING, Ease::OutQuad);
        co_await Seconds(HOLDING_ON);
        co_await MoveTo(crate, Floor(), FALL, Ease::InQuad);
        Burst();
        HideBody();
        Shake(shakeDuration, shakeAmplitude);
        Effect(groundEffectBlueprint, nullptr, Floor());
        Sounds::PlayAudioWithKey("crate_ground_collision");
        puppet->Play(0, "balloon_release", false);
        // Uses a second track, so that the box falls apart while the balloon's clip plays on track
        // 0.
        puppet->Play(1, "box_front_fall", false);
        Shooter().PlayWinAnimation();
        co_await Unblock(crate);
    }

private:
    // The plunger pulls out what blocks the hole, piece by piece, and the victim's head last.
    Routine Unblock(Ref<SceneObject> crate) {
        constexpr float PACKED = 40, OPENS = 0.4f, CLOSER = 400, FLIES_HIGH = 330, FLIES_OUT = 0.7f,
                        HIGH = 150, PULLS = 0.2f, RIM = 50, ASIDE = 190, FARTHER = 95, FLIES = 0.4f,
                        LOOKS = 0.2f, DEEP = 38, NEAR = 190;
        const float side = Victim().IsFlipped() ? -1 : 1;
        Frame(CLOSER);
        // Runs during the plunger's flight: 0.4 s is less than the 0.7 s it is in the air.
        After(OPENS, [crate] { FoldUp(crate); });
        const Vector3 place = Floor() - Vector3(0, DEEP, 0);
        Ref<SceneObject> plunger = LeaveProp(plungerBlueprint, Floor() + Vector3(0, PACKED, 0));
        if (!plunger) co_return;
        Sounds::PlayAudioWithKey("crate_fly_gun");
        PlayLoop("crate_fly_gun_loop");
        co_await Toss(plunger, place, FLIES_HIGH, side, FLIES_OUT);
        Sounds::StopAudioWithKey("crate_fly_gun_loop", 0);
        Sounds::PlayAudioWithKey("weapon_hit_wet");
        float aside = ASIDE;
        // Pieces land farther and farther out, at 190, 285, 380 units and so on, so they don't
        // pile up. With an empty list the head comes at once.
        for (const Ref<SceneObject>& blockage : blockages) {
            co_await Pump(plunger);
            Sounds::PlayAudioWithKey("fatality_pop");
            // Not awaited: the piece flies while the plunger is still rising.
            StartRoutine(Toss(LeaveProp(blockage, Floor()), Floor(side * aside), HIGH, -side, FLIES));
            co_await MoveTo(plunger, place + Vector3(0, HIGH / 2, 0), PULLS, Ease::OutBack);
            co_await Seconds(LOOKS);
            co_await MoveTo(plunger, place, PULLS, Ease::InQuad);
            aside += FARTHER;
        }
        co_await Pump(plunger);
        const float size = plunger->LocalScale().y;
        Ref<SceneObject> head = TakeHead();
        if (!head) co_return EndSoon();
        // How far the head hangs below the plunger. If its top is 120 units above its origin,
        // `under` is 70, and the top 50 units stick in the plunger.
        const float under = head->GetBelow<Picture>()->Bounds().max.y - head->Position().y - RIM;
        const float chin = ChinHeight(head);
        // The offset is in the plunger's local space, so its scale has to be divided out. With
        // size 2 and `under` 70, the head sits at -35 with scale 0.5, and looks as large as
        // before.
        Wear(plunger, head, {0, -under / size, 0}, 1 / size);
        Sounds::PlayAudioWithKey("fatality_pop");
        Effect("effects/SmallSplash", place);
        EndSoon();
        co_await MoveTo(plunger, place + Vector3(0, HIGH, 0), PULLS, Ease::OutBack);
        // Puts the chin on the ground: with `under` 70 and `chin` 40 the plunger stops at 110, and
        // the head's origin 70 below it, at 40.
        co_await MoveTo(plunger, Floor() + Vector3(0, under + chin, 0), PULLS, Ease::OutBounce);
        co_await HopIntoView(plunger, NEAR);  // the victim's head shows off its new hat: the plunger
    }
    // Two strokes up and down, 0.38 s in all. It ends where it started, which Unblock relies on
    // when it goes on from `place`.
    Routine Pump(Ref<SceneObject> plunger) {
        constexpr float STROKE = 30, SLOW = 0.12f, FAST = 0.07f;
        const Vector3 place = plunger->Position();
        for (int stroke = 0; stroke < 2; ++stroke) {
            co_await MoveTo(plunger, place + Vector3(0, STROKE, 0), SLOW);
            co_await MoveTo(plunger, place, FAST, Ease::InQuad);
            Sounds::PlayAudioWithKey("weapon_hit_wet");
            Shake(FAST, 5);
        }
    }

    Ref<SceneObject> crateBlueprint, plungerBlueprint;
    std::vector<Ref<SceneObject>> blockages;       // pulled out of the hole before the victim's head
    float crateSpawnOffsetY = 0, hoverHeight = 0;  // units above the ground
    float shakeDuration = 0, shakeAmplitude = 0;
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalityPlunger)
