// Runes light up around the victim, who floats up among them until he bursts. They have called a giant cat,
// who plays with his head.

#include "engine/tween/Tween.h"
#include "game/fatalities/Hoist.h"
#include "sound/Sounds.h"

class FatalityKunaiUpgrade : public FatalityHoist {
    FIELDS(FatalityKunaiUpgrade, FatalityHoist, startFatalityDelay, runeAnimationBlueprint,
           runePositionOffset, bigEffectBlueprint, smallEffectBlueprint, pawBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        // Seconds until the sound starts, so that its last stroke falls on the burst.
        constexpr float UNTIL_SOUND = 0.05f;
        constexpr float TEMPO = 1.6f;
        PlayDrum();
        co_await Seconds(startFatalityDelay);
        Hook();
        HideWeapon(hit);  // the thrown kunai becomes the first rune
        Frame(runePositionOffset + 320);
        Ref<SceneObject> circle = BringProp(runeAnimationBlueprint, Root()->Position());
        Ref<Skeleton> runes = circle->GetBelow<Skeleton>();
        // Moves the circle so that its seat is where the victim hangs.
        circle->SetPosition(2.f * Root()->Position() - SeatOf(circle));
        circle->SetParent(Root());
        runes->AttachRenderer(runes->Slot("seat"), Manager().CharacterAnimation());
        Effect(bigEffectBlueprint, circle, circle->Position());
        After(UNTIL_SOUND, [] { Sounds::PlayAudioWithKey("neko_brutality"); });
        StartRoutine(Raise(runePositionOffset));
        StartRoutine(Quake());
        Cues cues = {{"fx_boom", [this] { Boom(); }}};
        for (const BoneData& bone : runes->Data()->Bones())
            if (bone.name.starts_with("fx_bone_"))
                cues["spawn_" + bone.name.substr(8)] = [this, runes, circle, name = bone.name] {
                    Effect(smallEffectBlueprint, circle, runes->BoneWorldPosition(runes->Bone(name)));
                };
        runes->speed = TEMPO;
        co_await PlayAnimation(runes, "runes", cues);
    }

private:
    Routine Quake() {
        constexpr float GROWTH = 0.02f;  // per physics step
        for (float amplitude = 0; !hasBurst; amplitude += GROWTH) {
            Shake(0.1f, amplitude);
            co_await NextPhysicsStep();
        }
    }
    void Boom() {
        hasBurst = true;
        LetGo();
        BurstOpen();
        HideBody();
        ShowBrutalityEffect();
        Shake(0.5f, 14);
        StartRoutine(PlayWithHim());
    }
    // The runes (fish, mouse, milk) have called a cat. Her paw plays with his head until it no longer
    // squeaks, but sticks to her.
    Routine PlayWithHim() {
        constexpr float CLEARS = 0.3f, SKY = 900, FALLS = 0.3f, VIEW_HEIGHT = 440, ABOVE = 70, COMES = 0.2f,
                        WAITS = 0.2f, SOFT = 0.55f, FLAT = 0.3f, HOLDS = 0.2f, RAISED = 170, LIFTS = 0.3f,
                        SHAKES = 0.11f, LEAN = 9;
        co_await Seconds(CLEARS);
        Ref<SceneObject> head = TakeHead();
        Ref<SceneObject> paw = LeaveProp(pawBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!head || !paw) co_return EndSoon();
        KeepOnly({});
        Frame(VIEW_HEIGHT);
        head->SetLocalAngle(0);
        SquashTo(head, 1);
        const Vector3 place = head->Position();
        head->SetPosition(place + Vector3(0, SKY, 0));
        co_await MoveTo(head, place, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Sounds::PlayAudioWithKey("nyan_cat_create_1");
        co_await MoveTo(paw, TopOfHead(head) + Vector3(0, ABOVE, 0), COMES);
        co_await Seconds(WAITS);
        co_await Pat(paw, head, SOFT);
        StartRoutine(MoveTo(paw, paw->Position() + Vector3(0, 2 * ABOVE, 0), COMES));
        Tween::Run(head, COMES, [=, this](float t) {
            SquashTo(head, SOFT + (1 - SOFT) * t);
        }).SetEase(Ease::OutBack);
        co_await Seconds(2 * WAITS);
        co_await Pat(paw, head, FLAT);
        Thud(Floor(), BODY);
        co_await Seconds(HOLDS);
        head->SetParent(paw);
        co_await MoveTo(paw, Floor() + Vector3(0, RAISED, 0), LIFTS, Ease::OutQuad);
        Sounds::PlayAudioWithKey("nyan_cat_activation_2");
        EndSoon();
        Wag(paw, 0, LEAN, SHAKES);
    }
    Routine Pat(Ref<SceneObject> paw, Ref<SceneObject> head, float height) {
        constexpr float COMES = 0.1f, SQUEAKS = 0.08f;
        co_await MoveTo(paw, TopOfHead(head), COMES, Ease::InQuad);
        Sounds::PlayAudioWithKey("balloon_puff");
        Tween::Run(head, SQUEAKS, [=, this](float t) {
            SquashTo(head, 1 - (1 - height) * t);
            paw->SetPosition(TopOfHead(head));
        });
        co_await Seconds(SQUEAKS);
    }
    // Flattens the head to that fraction of its height, with its chin on the ground.
    void SquashTo(const Ref<SceneObject>& head, float height) const {
        constexpr float SIZE = 1.3f, WIDER = 1;
        head->SetLocalScale({SIZE * (1 + WIDER * (1 - height)), SIZE * height, 1});
        head->SetPosition(Floor() + Vector3(0, ChinHeight(head), 0));
    }
    // The place where the paw touches the head: on top, but not on top of the tallest hats.
    Vector3 TopOfHead(const Ref<SceneObject>& head) const {
        constexpr float HAT = 140;
        const float top = head->GetBelow<Picture>()->Bounds().max.y - Floor().y;
        return Floor() + Vector3(0, std::min(top, HAT * head->LocalScale().y), 0);
    }

    float startFatalityDelay = 0, runePositionOffset = 500;  // seconds; units that the victim is lifted
    Ref<SceneObject> runeAnimationBlueprint, pawBlueprint;
    AssetLink bigEffectBlueprint, smallEffectBlueprint;
    bool hasBurst = false;
};
REGISTER(FatalityKunaiUpgrade)
