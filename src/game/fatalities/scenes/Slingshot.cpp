// A locker comes down around the victim. When it opens again, there is a slingshot on his neck, loaded with
// his head. It is aimed at the audience.

#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Play closes the locker, Load swaps in the slingshot behind the door, and Shoot and SlideDown
// move the head afterwards. They share `head`, which stays empty if Load isn't reached or can't
// take it.
class FatalitySlingshot : public FatalityBase {
    FIELDS(FatalitySlingshot, FatalityBase, lockerBlueprint, lockerAppearDelay, lockerFallingHeight,
           lockerFallDuration, delayBeforeHeadSeparationNormal, groundEffectBlueprint, forkBlueprint,
           paneBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        // DOOR_OPEN is one second of the animation at the raised speed: 1 / 1.8, about 0.56 s.
        constexpr float INSIDE = 0.3f, VIEW_HEIGHT = 420, BRISK = 1.8f, DOOR_OPEN = 1 / BRISK;
        BeginScene(VIEW_HEIGHT);
        co_await Seconds(lockerAppearDelay);
        Ref<SceneObject> locker =
            LeaveProp(lockerBlueprint, Floor() + Vector3(0, lockerFallingHeight, 0), !Victim().IsFlipped());
        if (!locker) co_return BurstOpen();
        LookAt(locker);
        Sounds::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(locker, Floor(), lockerFallDuration, Ease::InQuad);
        LookAt(nullptr);
        Sounds::PlayAudioWithKey("satellite_character_collision");
        Effect(groundEffectBlueprint, nullptr, Floor());
        Shake(0.4f, 10);
        Ref<Skeleton> puppet = locker->GetBelow<Skeleton>();
        // Draws him through the locker's seat slot, so that he takes his place among its parts.
        // Load does the same with fork and head.
        puppet->AttachRenderer(puppet->Slot("seat"), Victim().SkeletonAnimation());
        Ref<Skeleton> victimPuppet = Victim().SkeletonAnimation();
        victimPuppet->HideSlot(victimPuppet->Slot("back"));  // a tail wouldn't fit into the locker
        Victim().StartDefaultAnimation();
        // Asked once, while the door is shut, and kept: the answer decides both what is loaded now
        // and what happens after the door opens.
        const bool hasStagehand = TryCallStagehand();
        if (!hasStagehand) {
            HideWeapon(hit);
            Load(puppet);
        }
        co_await Seconds(INSIDE);
        Sounds::PlayAudioWithKey("slingshot_fatality_door_creak");
        puppet->speed = BRISK;
        puppet->Play(0, "open", false);
        co_await Seconds(DOOR_OPEN + delayBeforeHeadSeparationNormal);
        // The stagehand gets a victim without a slingshot. The locker is folded up and the body
        // released first, and the shot is skipped.
        if (hasStagehand) {
            FoldUp(locker);
            Victim().ApplyCharacterRagdoll(false);
            TearOff(Head(), 60, 100);
            Collapse();
            co_return co_await PlayStagehand(hit);
        }
        co_await Shoot();
        if (head) co_await SlideDown();
    }

private:
    // Puts a slingshot on his neck, with his head in it like a stone.
    void Load(const Ref<Skeleton>& puppet) {
        constexpr float POUCH = 70;
        Stiffen();
        head = TakeHead();
        fork = LeaveProp(forkBlueprint, AboveHead(0));
        if (!head || !fork) return;
        head->SetPosition(AboveHead(POUCH));
        for (const Ref<SceneObject>& part : {fork, head})
            puppet->AttachRenderer(puppet->Slot("seat"), part->GetBelow<Renderer>());
    }
    Routine Shoot() {
        constexpr float DRAWS = 0.3f, DOWN = 40, SMALL = 0.75f, AIMS = 0.15f, FLIES = 0.2f, SHARE = 0.75f;
        Ref<Camera> camera = Camera::Main();
        if (!head || !camera) co_return;
        Sounds::PlayAudioWithKey("weapon_draw_bow");
        // Not awaited: the head shrinks during the move below, which takes the same time.
        Grow(SMALL, DRAWS);
        co_await MoveTo(head, head->Position() - Vector3(0, DOWN, 0), DRAWS);
        co_await Seconds(AIMS);
        Sounds::PlayAudioWithKey("weapon_shoot_bow");
        Ref<Renderer> seen = head->GetBelow<Renderer>();
        // Must leave the locker's slot first, to be drawn on its own in the layer set next.
        seen->SetDrawnBy(nullptr);
        seen->SetSortingLayer("Overlayer");  // in front of everything else
        const Rect picture = camera->VisibleArea(), drawn = seen->Bounds();
        // Scales the head to three quarters of the view's height: with a view of 420 and a head
        // drawn 60 high, 0.75 * 420 / 60 = 5.25. The lower bound of 1 prevents a division by zero.
        const float grows = SHARE * picture.Size().y / std::max(1.f, drawn.Size().y);
        // From the middle of the drawn head to its origin. This gap grows with the head, so it is
        // multiplied by `grows` below; otherwise the enlarged head would land off centre.
        const Vector3 fromMiddle = head->Position() - Vector3(drawn.Center(), 0);
        // Same duration and easing as the move below, so size and place stay in step.
        Grow(head->LocalScale().y * grows, FLIES);
        co_await MoveTo(head, Vector3(picture.Center(), 0) + fromMiddle * grows, FLIES, Ease::InQuad);
        Crack(camera, LeaveProp(paneBlueprint, Vector3(picture.Center(), 0)));
        Sounds::PlayAudioWithKey("weapon_hit_glass");
        Sounds::PlayAudioWithKey("headshot");
        Shake(0.3f, 16);
        Cheer();
        Squash();
    }
    // The cracked glass covers the view, wherever the camera looks. In the end it falls out.
    static void Crack(Ref<Camera> camera, Ref<SceneObject> pane) {
        constexpr float SECONDS = 3, FALL_START = 0.8f, FAR = 1.4f;
        // Pane scale per unit of view height. A pane of scale 1 at height 420 shrinks to about
        // 0.79 at 330, so it covers the same share after a zoom.
        const float size = pane->LocalScale().y / camera->VisibleArea().Size().y;
        Tween::Run(pane, SECONDS, [=](float t) {
            const Rect picture = camera->VisibleArea();
            // `falls` stays 0 for the first 2.4 s, then runs to 1. At t = 0.9 it is 0.5, and
            // squared it lowers the pane by 0.35 view heights; at the end by 1.4, out of sight.
            const float height = picture.Size().y, falls = std::max(0.f, t - FALL_START) / (1 - FALL_START);
            pane->SetLocalScale(Vector3(size * height));
            pane->SetPosition(Vector3(picture.Center(), 0) - Vector3(0, FAR * height * falls * falls, 0));
        }).SetEase(Ease::Linear);
    }
    // Starts wide and low, and springs back to the full size. The elastic easing overshoots 1,
    // which makes the head wobble. It captures its own reference to the head and the size at
    // impact.
    void Squash() {
        constexpr float SECONDS = 0.5f;
        static constexpr Vector3 FLAT{1.3f, 0.75f, 1};
        Tween::Run(head, SECONDS, [head = head, size = head->LocalScale()](float t) {
            head->SetLocalScale(size * (FLAT + (Vector3(1) - FLAT) * t));
        }).SetEase(Ease::OutElastic);
    }
    // `size` is the final scale, not a factor. The start is read from the y scale and applied to
    // every axis.
    void Grow(float size, float seconds) {
        Tween::To(
            head, seconds, [head = head](float now) { head->SetLocalScale(now); }, head->LocalScale().y, size)
            .SetEase(Ease::InQuad);
    }
    // His head slowly slides down the glass.
    Routine SlideDown() {
        constexpr float STICKS = 0.5f, SLIDES = 1.6f, FAR = 1100;
        co_await Seconds(STICKS);
        // Called before the slide, so the ending doesn't wait for the head to be gone.
        EndSoon();
        co_await MoveTo(head, head->Position() - Vector3(0, FAR, 0), SLIDES, Ease::InSine);
    }
    // `head` and `fork` are filled in by Load; the other three are blueprints.
    Ref<SceneObject> lockerBlueprint, forkBlueprint, paneBlueprint, head, fork;
    float lockerAppearDelay = 2, lockerFallingHeight = 700, lockerFallDuration = 0.5f;
    float delayBeforeHeadSeparationNormal = 1;  // seconds from the opened door to the shot
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalitySlingshot)
