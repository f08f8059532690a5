// The hatchet flies through the hanging victim again and again, and takes off part after part. Then breakfast
// is served: the hatchet is the croissant, and his head the egg.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Hoist.h"
#include "sound/Sounds.h"

class FatalityHatchetBrutality : public FatalityHoist {
    FIELDS(FatalityHatchetBrutality, FatalityHoist, hatchetBlueprint, fatalityAnimationDelay,
           raisePositionOffset, biteShakeDuration, biteShakeAmplitude, xOffsetToCharacter, rotationSpeed,
           timeMoveToCharacter, strokeTimes, chopped, cupBlueprint, lidBlueprint, friedBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        Victim().ApplyCharacterRagdoll(false);
        if (Ref<BoneFollower> struck = HitBone(hit); struck && struck != Body()) Chop(struck->BoneName());
        co_await LiftUp(fatalityAnimationDelay, raisePositionOffset, 330);
        Ref<SceneObject> hatchet = BringProp(hatchetBlueprint, hit.position);
        HideWeapon(hit);
        LookAt(hatchet);
        float side = hatchet->Position().x < Body()->Position().x ? -1 : 1;
        co_await Fly(hatchet, side, timeMoveToCharacter);
        PlayLoop("axe_upgraded_brutality_flying");
        for (std::size_t i = 0; i < chopped.size(); ++i) {
            side = -side;
            const float seconds = strokeTimes[std::min(i, strokeTimes.size() - 1)];
            Renderer::SetSortingLayerRecursively(*hatchet, side > 0 ? LIT_LAYER : "FatalityDimIgnore_Back");
            After(seconds / 2, [this, part = chopped[i]] { Chop(part); });
            co_await Fly(hatchet, side, seconds);
        }
        Sounds::StopAudioWithKey("axe_upgraded_brutality_flying", 0.2f);
        LetGo();
        if (TryCallStagehand()) {
            StartRoutine(Land(hatchet, Floor(side * xOffsetToCharacter)));
            co_return co_await PlayStagehand(hit);
        }
        co_await ServeBreakfast(hatchet, side);
    }

private:
    // The victim's head is the egg. The hatchet cuts off the top, but he puts it on again, and is fried
    // instead.
    Routine ServeBreakfast(Ref<SceneObject> hatchet, float side) {
        constexpr float VIEW_HEIGHT = 350, LARGE = 1.7f, STARES = 0.35f, HOPES = 0.15f;
        static constexpr Vector3 RIM{0, 100, 0};
        constexpr int IN_FRONT_OF_EGG = 66;
        Ref<SceneObject> head = TakeHead(), cup = LeaveProp(cupBlueprint, Floor());
        KeepOnly({});
        if (!head || !cup) co_return EndSoon();
        Frame(VIEW_HEIGHT);
        Light(cup);
        Renderer::SetSortingLayerRecursively(*hatchet, LIT_LAYER);
        Renderer::SetOrderRecursively(*hatchet, IN_FRONT_OF_EGG);
        hatchet->SetLocalScale(hatchet->LocalScale() * LARGE);
        Ref<SceneObject> lid = LeaveProp(lidBlueprint, cup->Position());
        Wear(cup, lid, RIM, 1);
        Unfold(cup);
        co_await CutEggOpen(lid, head, hatchet, side);
        co_await Seconds(STARES);
        co_await Hide(head, lid, cup->PointToWorld(RIM));
        co_await Seconds(HOPES);
        co_await Fry(cup, head, hatchet, side);
        EndSoon();
    }
    // The hatchet takes off the top with one stroke, as one does with eggs. His head looks out.
    Routine CutEggOpen(Ref<SceneObject> lid, Ref<SceneObject> head, Ref<SceneObject> hatchet, float side) {
        constexpr float RAISED = 0.3f, SWING = 50, CUTS = 0.14f, HIGH = 130, FAR = 230, SIZE = 0.95f,
                        CHIN = 118, DEEP = 40, RISES = 0.18f;
        const Vector3 beside = Floor(side * ASIDE) + Vector3(0, MIDDLE, 0);
        const float egg = side > 0 ? 180 : 0;  // direction from the hatchet to the egg
        head->SetActive(false);
        StartRoutine(PointTipTo(hatchet, egg + side * SWING, RAISED));
        co_await MoveTo(hatchet, beside, RAISED, Ease::OutQuad);
        StartRoutine(PointTipTo(hatchet, egg, CUTS, Ease::InQuad));
        co_await MoveTo(hatchet, beside - Vector3(side * ASIDE / 2, 0, 0), CUTS, Ease::InQuad);
        Sounds::PlayAudioWithKey("axe_brutality_collision");
        Sounds::PlayAudioWithKey("turkey_egg_hit");
        Shake(0.15f, 8);
        StartRoutine(Toss(lid, Floor(-side * FAR), HIGH, side, 2 * RAISED));
        StartRoutine(MoveTo(hatchet, beside, RAISED, Ease::OutQuad));
        head->SetActive(true);
        head->SetLocalScale({side * SIZE, SIZE, 1});
        head->SetPosition(Floor() + Vector3(0, CHIN - DEEP, 0));
        co_await MoveTo(head, Floor() + Vector3(0, CHIN, 0), RISES, Ease::OutBack);
    }
    Routine Hide(Ref<SceneObject> head, Ref<SceneObject> lid, Vector3 rim) {
        constexpr float DUCKS = 0.16f, FLIES = 0.3f, HIGH = 60;
        Victim().PlayVoice("gasp");
        Tween::Run(head, DUCKS, [head, size = head->LocalScale()](float t) {
            head->SetLocalScale(size * (1 - t));
        }).SetEase(Ease::InQuad);
        co_await Toss(lid, rim, HIGH, TurnsTo(lid, 0), FLIES);
        Sounds::PlayAudioWithKey("button");
    }
    // The hatchet cracks the egg, which is served fried: sunny side up, with a croissant.
    Routine Fry(Ref<SceneObject> cup, Ref<SceneObject> head, Ref<SceneObject> hatchet, float side) {
        constexpr float ABOVE = 350, RAISED = 0.25f, STRIKES = 0.12f, SPREADS = 0.16f, YOLK = 76,
                        LARGE = 1.3f, SERVED = 270, LOW = 110, DOWN = 0.3f;
        const Vector3 size(side * LARGE, LARGE, 1);
        StartRoutine(PointTipTo(hatchet, -90, RAISED));
        co_await MoveTo(hatchet, Floor() + Vector3(0, ABOVE, 0), RAISED, Ease::OutQuad);
        co_await MoveTo(hatchet, Floor() + Vector3(0, LOW, 0), STRIKES, Ease::InQuad);
        Sounds::PlayAudioWithKey("turkey_egg_hit");
        Sounds::PlayAudioWithKey("fatality_pop");
        Effect("effects/BurstEgg", hatchet->Position());
        Shake(0.3f, 14);
        cup->SetActive(false);
        Ref<SceneObject> fried = LeaveProp(friedBlueprint, Floor());
        if (!fried) co_return;
        head->SetPosition(Floor() + Vector3(0, YOLK, 0));
        Tween::Run(fried, SPREADS, [=, full = fried->LocalScale()](float t) {
            fried->SetLocalScale(full * t);
            head->SetLocalScale(size * t);
        }).SetEase(Ease::OutBack);
        co_await MoveTo(hatchet, Floor(side * SERVED) + Vector3(0, LOW, 0), DOWN, Ease::OutQuad);
    }
    // The hatchet flies to one side of the victim, spinning. `side`: 1 right, -1 left.
    Routine Fly(Ref<SceneObject> hatchet, float side, float seconds) {
        const Vector3 from = hatchet->Position();
        const float angle = hatchet->Angle();
        TweenHandle flight = Tween::Run(hatchet, seconds, [=, this](float t) {
            const Vector3 to = Body()->Position() + Vector3(side * xOffsetToCharacter, 30, 0);
            hatchet->SetPosition(from + (to - from) * t);
            hatchet->SetAngle(angle - side * rotationSpeed * seconds * t);
        });
        flight.SetEase(Ease::InOutQuad);
        co_await Seconds(seconds);
    }
    void Chop(const std::string& part) {
        Ref<BoneFollower> bone = Bone(part);
        const std::vector<Ref<RigidBody>> left = Manager().CharacterRagdoll()->AttachedRigidbodies();
        if (std::find(left.begin(), left.end(), BodyOf(bone)) == left.end()) return;
        TearOff(bone);
        Effect("effects/LooseBones", bone->Position());
        if (bone == Head()) {
            Gore(bone);
            ShowBrutalityEffect();
        }
        Shake(biteShakeDuration, biteShakeAmplitude);
        Sounds::PlayAudioWithKey("axe_brutality_collision");
    }

    static constexpr float ASIDE = 210, MIDDLE = 190;  // units from the egg to the hatchet; above the ground

    Ref<SceneObject> hatchetBlueprint, cupBlueprint, lidBlueprint, friedBlueprint;
    float fatalityAnimationDelay = 2;  // seconds until he is lifted
    float raisePositionOffset = 200;   // units that he is lifted
    float biteShakeDuration = 0.05f, biteShakeAmplitude = 0.1f;
    float xOffsetToCharacter = 0;  // units beside him, where the hatchet turns back
    float rotationSpeed = 0;       // degrees per second
    float timeMoveToCharacter = 0;
    std::vector<float> strokeTimes;    // seconds of each stroke; the last value repeats
    std::vector<std::string> chopped;  // the bones that come off, in this order
};
REGISTER(FatalityHatchetBrutality)
