// A crab crawls out of a hole above the victim. It levers his head off with a crowbar, and moves into it like
// a hermit crab.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Runs in three steps: Play opens the hole and lets the crab attack, LeverOffHead takes the head
// off, and WearHeadAsShell puts it on the crab. The head passes from the second step to the third
// in `stolenHead`, which LoseHead fills, so their order matters.
class FatalityCrowbar : public FatalityBase {
    FIELDS(FatalityCrowbar, FatalityBase, delayCrabAppear, timeBeforeHeadExplode, holeFatalityEffectBlueprint,
           explodeEffectBlueprint, portalOffset, crabBlueprint, barBlueprint, eulersAngles)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HURRY = 3.4f, CLOSES = 0.3f;
        BeginScene(500);
        HideWeapon(hit);  // the thrown crowbar is gone: it has opened the hole above the victim
        PlayDeath("death_by_headcrab");
        Manager().CharacterAnimation()->speed = HURRY;
        const Vector3 hole = AboveHead(0) + portalOffset;
        Ref<SceneObject> edge = Own(Effect(holeFatalityEffectBlueprint, Stage(), hole));
        Sounds::PlayAudioWithKey("fire_shuriken_fatality_explode");
        // The victim's animation runs 3.4 times as fast, so the delay shrinks with it to keep the
        // crab on cue: the default of 2 seconds becomes about 0.59.
        co_await Seconds(delayCrabAppear / HURRY);
        Sounds::StopAudioWithKey("fire_shuriken_fatality_explode", 0);
        Ref<SceneObject> crab = LeaveProp(crabBlueprint, hole, Victim().IsFlipped());
        if (!crab) co_return;
        if (edge) FoldUp(edge, CLOSES);
        Sounds::PlayAudioWithKey("crowbar_fatality_crab_crawl");
        crab->GetBelow<Skeleton>()->speed = HURRY;
        co_await PlayAnimation(crab->GetBelow<Skeleton>(), "attack");
        Manager().CharacterAnimation()->speed = 1;
        // Not divided by HURRY like the first delay, because the victim's animation is back at its
        // normal speed.
        co_await Seconds(timeBeforeHeadExplode);
        co_await LeverOffHead(crab);
        // Asked only after the head is off: a stagehand replaces the crab's walk with its new
        // shell, not the levering.
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        co_await WearHeadAsShell(crab);
    }

private:
    static constexpr int BEHIND_CRAB = 1;

    // The crab puts the crowbar under his chin and jumps on the other end, which levers his head off.
    Routine LeverOffHead(Ref<SceneObject> crab) {
        constexpr float VIEW_HEIGHT = 400, LENGTH = 100, LARGE = 1.5f, ARC = 90, JUMPS = 0.4f, UP = 62,
                        DOWN = 128, LEVERS = 0.1f, CROWN = 60;
        const float front = Victim().IsFlipped() ? -1 : 1;
        const Vector3 neck = Head()->Position();
        Frame(VIEW_HEIGHT, neck + Vector3(front * LENGTH, 0, 0), JUMPS);
        Ref<SceneObject> bar = LeaveProp(barBlueprint, neck);
        if (!bar) co_return;
        Renderer::SetOrderRecursively(*bar, BEHIND_CRAB);
        bar->SetLocalAngle(-front * UP);
        // Read after the bar has been tilted, since the far end moves with the angle. At 62
        // degrees from upright, a bar of 100 units at normal scale ends about 88 units to the side
        // and 47 up. The crab jumps to this point.
        const Vector3 end = bar->PointToWorld({0, LENGTH, 0});
        Unfold(bar);
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        // The crab attacked at HURRY and would otherwise walk just as fast.
        crab->GetBelow<Skeleton>()->speed = 1;
        crab->GetBelow<Skeleton>()->Play(0, "walk", true);
        crab->SetPosition(neck + Vector3(0, CROWN, 0));
        crab->SetLocalScale(crab->LocalScale() * LARGE);
        Light(crab);
        co_await Toss(crab, end, ARC, 0, JUMPS);
        // The bar swings from 62 to 128 degrees, past the horizontal, in the same time as the crab
        // drops to the floor, so its weight seems to press the end down. The head comes off only
        // when both have finished.
        StartRoutine(Turn(bar, -front * DOWN, LEVERS, Ease::InQuad));
        co_await MoveTo(crab, FloorAt(crab->Position().x), LEVERS, Ease::InQuad);
        LoseHead();
    }
    void LoseHead() {
        Sounds::PlayAudioWithKey("frozen_spear_fatality_explode_4");
        Sounds::PlayAudioWithKey("fatality_pop");
        Effect(explodeEffectBlueprint, nullptr, Head()->Position());
        Blood(Head(), Head()->Position(), eulersAngles.z);
        // Kept in a field because the head is needed again in WearHeadAsShell, after this method
        // has returned.
        stolenHead = TakeHead();
        GoLimp();
        Victim().Faint();
        Shake(1, 5);
        Cheer();
    }
    Routine WearHeadAsShell(Ref<SceneObject> crab) {
        constexpr float HIGH = 260, FLIES = 0.7f, SIZE = 0.8f, NEAR = 190, SETTLES = 0.25f;
        // In the crab's own coordinates. It is both the target of the throw and the place where
        // the head is fastened, so the head doesn't jump when it is attached. The target is worked
        // out once, before the throw, so the crab has to stand still until the head lands.
        static constexpr Vector3 ON_BACK{-46, 40, 0};
        co_await Toss(stolenHead, crab->PointToWorld(ON_BACK), HIGH, 1, FLIES);
        Wear(crab, stolenHead, ON_BACK, SIZE);
        TurnRound(stolenHead);  // his face looks backwards
        Renderer::SetOrderRecursively(*stolenHead, BEHIND_CRAB);
        Sounds::PlayAudioWithKey("weapon_hit_wet");
        co_await Seconds(SETTLES);
        EndSoon();
        Sounds::PlayAudioWithKey("crowbar_fatality_crab_crawl");
        co_await HopIntoView(crab, NEAR, "");
    }

    float delayCrabAppear = 2, timeBeforeHeadExplode = 2;
    AssetLink holeFatalityEffectBlueprint, explodeEffectBlueprint;
    Vector3 portalOffset{0};  // offset from the victim's neck to the hole
    // The blueprints are listed in FIELDS. `stolenHead` isn't: it is filled while the scene runs.
    Ref<SceneObject> crabBlueprint, barBlueprint, stolenHead;
    Vector3 eulersAngles{0, 0, 90};  // z: direction of the blood, in degrees
};
REGISTER(FatalityCrowbar)
