/*
 * Adds an epilogue to the hole fatality: the victim's head is tossed out, lands beside the hole,
 * is hooked and dragged back in. CrashCharacter first awaits the inherited crash and then goes
 * through the epilogue step by step, with Grow scaling the head alongside the moves. A missing
 * hole or head cuts it short.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/Hole.h"

// A hole has swallowed the victim, and spits his head out again. Free! Then comes the hook for bad actors,
// and pulls it back in.
class FatalityMagicArrow : public FatalityHole {
    FIELDS(FatalityMagicArrow, FatalityHole, holeBlueprint)
protected:
    Routine CrashCharacter() override {
        constexpr float HEIGHT = -40, MIDDLE = 90, WAITS = 0.1f, OPENS = 0.7f, REACH = 142, ARC = 90,
                        LANDS = 0.45f, FREE = 0.3f, CATCHES = 0.52f, PULLS = 0.24f, SIZE = 1.25f,
                        DIGESTS = 0.2f, BROW = -14, WORN = 1.5f;
        constexpr int BEHIND_HOOK = 59, IN_SIGHT = 62;
        co_await FatalityHole::CrashCharacter();
        co_await Seconds(WAITS);
        Ref<SceneObject> hole = LeaveProp(holeBlueprint, Floor() + Vector3(0, HEIGHT, 0));
        if (!hole) co_return;
        Ref<Skeleton> mouth = hole->GetBelow<Skeleton>();
        const Vector3 middle = Floor() + Vector3(0, MIDDLE, 0);
        Sounds::PlayAudioWithKey("magic_arrow_activation_1");
        co_await Seconds(OPENS);
        mouth->Play(0, "idle", true);
        Ref<SceneObject> head = TakeHead();
        if (!head) co_return EndSoon();
        Sounds::PlayAudioWithKey("fatality_pop");
        // The chin height is scaled too, since the head lands at 1.25 times its size.
        const Vector3 place = Floor(REACH) + Vector3(0, SIZE * ChinHeight(head), 0);
        head->SetPosition(middle);
        head->SetLocalScale(Vector3(SIZE));
        head->SetLocalAngle(0);
        // Grow returns at once, and its tween shares LANDS with the toss, so the head reaches full
        // size just as it lands.
        Grow(head, 0, SIZE, LANDS);
        co_await Toss(head, place, ARC, -1, LANDS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(FREE);
        Sounds::PlayAudioWithKey("weapon_whoosh");
        Renderer::SetOrderRecursively(*head, BEHIND_HOOK);
        mouth->Play(0, "hook", false);
        co_await Seconds(CATCHES);
        Renderer::SetOrderRecursively(*head, IN_SIGHT);
        Grow(head, SIZE, 0, PULLS);
        co_await MoveTo(head, middle, PULLS, Ease::InQuad);
        head->SetActive(false);
        Sounds::PlayAudioWithKey("magic_arrow_fatality_1");
        EndSoon();
        co_await Seconds(DIGESTS);
        Sounds::PlayAudioWithKey("belch");
        Effect("effects/BurstBones", middle);
        Shake(0.3f, 6);
        mouth->Play(0, "idle", true);
        // The hole's origin lies 40 below the floor, while MIDDLE counts from the floor: 90 + 40 -
        // 14 = 116 above the origin is 76 above the floor.
        Disguise(hole, {0, MIDDLE - HEIGHT + BROW, 0}, WORN);  // the hole wears his hat, which it can't chew
    }

private:
    // Captures by value, because the tween goes on after this method has returned.
    static void Grow(const Ref<SceneObject>& thing, float from, float to, float seconds) {
        Tween::Run(thing, seconds, [=](float t) { thing->SetLocalScale(Vector3(Lerp(from, to, t))); });
    }
    Ref<SceneObject> holeBlueprint;
};
REGISTER(FatalityMagicArrow)
