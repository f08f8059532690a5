// The skull on the broom grows and opens its mouth above the victim, who floats in. It has no manners, but it
// knows what a broom is for: it brushes its teeth.

#include "engine/tween/Tween.h"
#include "game/fatalities/Hoist.h"
#include "sound/Sounds.h"

class FatalityBroom : public FatalityHoist {
    FIELDS(FatalityBroom, FatalityHoist, fatalityAnimationDelay, skullAnimationBlueprint, skullPositionOffset,
           skullMouthPositionOffset, broomBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float GROWS = 0.35f, HUNGRY = 2.5f;
        PlayDrum();
        Sounds::PlayAudioWithKey("witch_fatality");
        Frame(skullPositionOffset + 390);
        Ref<SceneObject> skull =
            LeaveProp(skullAnimationBlueprint, Body()->Position() + Vector3(0, skullPositionOffset, 0));
        Ref<Skeleton> jaws = skull->GetBelow<Skeleton>();
        LookAt(skull);
        // Speeds up "appear" and the bite alike; BrushTeeth sets it back to 1.
        jaws->speed = HUNGRY;
        // The skull already has its final place and size, and both are captured here before the
        // tween first moves it. It flies there from the point of the hit while its scale grows
        // from 0.12 to 1; at t = 0.5 it is 0.56.
        Tween::Run(skull, GROWS,
                   [skull, from = hit.position, to = skull->Position(), size = skull->LocalScale()](float t) {
                       skull->SetPosition(from + (to - from) * t);
                       skull->SetLocalScale(size * Lerp(AS_ON_BROOM, 1, t));
                   });
        co_await PlayAnimation(jaws, "appear");
        jaws->Play(0, "idle", true);
        co_await Seconds(fatalityAnimationDelay);
        Hook();
        jaws->AttachRenderer(jaws->Slot("seat"), Victim().SkeletonAnimation());
        // The rise is the height of the seat above the victim's root, plus the offset: a seat at
        // 600, a root at 150 and offset 0 give 450.
        co_await Raise(SeatOf(skull).y - Root()->Position().y + skullMouthPositionOffset);
        // Swallow hangs on a cue of the bite, so the body vanishes in time with the jaws and not
        // after them.
        co_await PlayAnimation(jaws, "bite", {{"Omnomnom", [this] { Swallow(); }}});
        HideWeapon(hit);
        // A stagehand takes the place of the tooth brushing: the skull folds up and BrushTeeth
        // isn't run.
        if (TryCallStagehand()) {
            FoldUp(skull);
            co_return co_await PlayStagehand(hit);
        }
        co_await BrushTeeth(skull, FlightSide(hit));
    }

private:
    static constexpr float AS_ON_BROOM = 0.12f;  // scale of the skull on the broom

    Routine BrushTeeth(Ref<SceneObject> skull, float side) {
        constexpr float VIEW_HEIGHT = 440, LANDS = 0.35f, STROKES = 8, WIDE = 48, ASIDE = 34, SECONDS = 0.1f,
                        LEAN = 75, TILT = 14, NEAR = 270, SHINES = 0.2f, GOES = 1.8f;
        constexpr int IN_FRONT_OF_CRUMBS = 1;
        static constexpr Vector3 TEETH{0, 42, 0}, TOOTH{78, 30, 0}, BESIDE{150, -60, 0};
        Light(skull);
        Frame(VIEW_HEIGHT, 0, LANDS);
        Ref<Skeleton> jaws = skull->GetBelow<Skeleton>();
        jaws->speed = 1;
        jaws->SetOrder(IN_FRONT_OF_CRUMBS);
        jaws->Play(0, "grin", true);
        // Offset from the pivot to the lowest drawn point, negative if that lies below: a pivot at
        // 500 and a lowest point at 420 give -80. Subtracting it puts that point, not the pivot,
        // on the floor, and the last move uses it in the same way.
        const float low = jaws->Bounds().min.y - skull->Position().y;
        co_await MoveTo(skull, Floor() - Vector3(0, low, 0), LANDS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        KeepOnly({});
        Ref<SceneObject> broom = LeaveProp(broomBlueprint, skull->PointToWorld(TEETH));
        if (!broom) co_return;
        Unfold(broom);
        broom->SetLocalAngle(side * LEAN);
        for (int stroke = 0; stroke < STROKES; ++stroke) {
            // The strokes swing about a point 34 units aside: with side 1, x alternates between
            // -14 and 82 in the skull's own coordinates.
            const Vector3 to = TEETH + Vector3(side * ASIDE + (stroke % 2 ? WIDE : -WIDE), 0, 0);
            Sounds::PlayAudioWithKey("weapon_whoosh");
            Effect("effects/ToothFoam", broom->Position());
            co_await MoveTo(broom, skull->PointToWorld(to), SECONDS);
        }
        StartRoutine(Turn(broom, side * TILT, SHINES));
        // Mirrored to the side opposite the lean: side 1 gives x = -150.
        co_await MoveTo(broom, skull->PointToWorld(BESIDE * Vector3(-side, 1, 1)), SHINES);
        // Attached once it has stopped moving by itself, so that it travels along in the skull's
        // last move.
        broom->SetParent(skull);
        Sounds::PlayAudioWithKey("play_button_shine");
        Effect(AssetLink("effects/Gleam"), skull, skull->PointToWorld(TOOTH));
        EndSoon();
        co_await Seconds(2 * SHINES);
        co_await MoveTo(skull, PositionInView(NEAR) - Vector3(0, low, 0), GOES);
    }
    // The skull swallows the victim, except for his legs.
    void Swallow() {
        // The body is cut down to the thighs before LetGo, so what is released is already just the
        // legs.
        KeepOnly({"thigh_l", "thigh_r"});
        Sounds::PlayAudioWithKey("candy_trident_shark_bite");
        Victim().stuck.DropFromBody();
        LetGo();
        Spill();
        Shake(0.5f, 12);
        Cheer();
    }

    float fatalityAnimationDelay = 2;
    Ref<SceneObject> skullAnimationBlueprint, broomBlueprint;
    float skullPositionOffset = 500;     // units above the victim's body
    float skullMouthPositionOffset = 0;  // units that the victim rises into the mouth
};
REGISTER(FatalityBroom)
