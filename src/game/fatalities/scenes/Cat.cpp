/*
 * Plays the whole ending in one coroutine: the base class goes first, then either a stagehand
 * takes over or the pedestal, the head and the cat come in one after the other. Places are counted
 * from the pedestal along `front`, so the scene mirrors itself with the direction of the hit.
 * Moves are awaited in turn, and only those that must overlap are started without waiting.
 */
#include "game/fatalities/Breaking.h"

// The victim's head stands on a pedestal. The cat pushes it a little, and a little more, until it falls down
// and rolls away. Cats do that.
class FatalityCat : public FatalityBreak {
    FIELDS(FatalityCat, FatalityBreak, catBlueprint, pedestalBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        // EDGE, HEAD and the length of a push belong together. The head lands 40 units from the
        // middle, and two pushes of 33 bring it to 73 and then 106, just past the edge at 104.
        constexpr float ASIDE = 150, VIEW_HEIGHT = 330, TOP = 124, EDGE = 104, HEAD = 40, BESIDE = -88,
                        ARC = 90, JUMPS = 0.4f, SITS = 0.2f, NEAR = 150, ROLLS = 2;
        co_await FatalityBreak::Play(hit);
        if (TryCallStagehand()) {
            co_await Seconds(LIES_STILL);
            co_return co_await PlayStagehand(hit);
        }
        const float front = -FlightSide(hit);  // the shooter's side; the victim falls to the other side
        Ref<SceneObject> pedestal = LeaveProp(pedestalBlueprint, Floor(front * ASIDE));
        if (!pedestal) co_return;
        const Vector3 top = pedestal->Position() + Vector3(0, TOP, 0);
        Unfold(pedestal);
        Ref<SceneObject> head = TakeHead();
        // Without a head the height counts as 0, and the view keeps its usual 330 units. A head
        // 230 units tall needs 124 + 230 = 354.
        const float tall = head ? head->Get<Picture>()->Bounds().Size().y : 0;
        Frame(std::max(VIEW_HEIGHT, TOP + tall), front * ASIDE);
        Light(pedestal);
        co_await Toss(head, top + Vector3(front * HEAD, head ? ChinHeight(head) : 0, 0), ARC, 0, JUMPS);
        if (!head) co_return;
        head->SetLocalAngle(0);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Ref<SceneObject> cat = LeaveProp(catBlueprint, hit.position, front < 0);
        HideWeapon(hit);
        co_await Toss(cat, top + Vector3(front * BESIDE, 0, 0), ARC, 0, JUMPS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(SITS);
        for (int push = 0; push < 2; ++push) co_await Nudge(cat, head, front);
        Sounds::PlayAudioWithKey("weapon_whoosh");
        co_await Toss(head, pedestal->Position() + Vector3(front * (EDGE + 2 * HEAD), HEAD, 0), 8, -front / 4,
                      JUMPS);
        Thud(head->Position() - Vector3(0, HEAD, 0), BODY);
        EndSoon();
        // Not awaited, so that the cat jumps down while the head still rolls, which takes five
        // times as long as the jump.
        StartRoutine(Toss(head, PositionInView(NEAR) + Vector3(0, HEAD, 0), 0, -front * 3, ROLLS));
        Sounds::PlayAudioWithKey("nyan_cat_create_1");
        co_await Toss(cat, Floor(front * 2 * ASIDE), ARC, 0, JUMPS);
        co_await HopIntoView(cat, 2 * NEAR);
    }
    void BreakFirst(const CollisionInfo&) override { Break(Head()); }

private:
    // The cat pushes the head, and sits back as if nothing had happened.
    Routine Nudge(Ref<SceneObject> cat, Ref<SceneObject> head, float front) {
        constexpr float PAW = 0.1f, FAR = 33, INNOCENT = 0.22f;
        // Both of the cat's moves count from where it sat before the push. With front = 1 it goes
        // from -88 to -55 and back to -71.5, so it follows the head by half a push each time.
        const Vector3 way(front * FAR, 0, 0), place = cat->Position();
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        StartRoutine(MoveTo(head, head->Position() + way, PAW));
        co_await MoveTo(cat, place + way, PAW);
        co_await MoveTo(cat, place + way / 2.f, PAW);
        co_await Seconds(INNOCENT);
    }

    Ref<SceneObject> catBlueprint, pedestalBlueprint;
};
REGISTER(FatalityCat)
