// Arrows hit the hanging victim from all sides, until he bursts. Then his head is put on a target, and a
// knife thrower's act begins: the arrows just miss it.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Hoist.h"
#include "sound/Sounds.h"

class FatalityArrowSimpleUpgrade : public FatalityHoist {
    FIELDS(FatalityArrowSimpleUpgrade, FatalityHoist, fatalityAnimationDelay, maxInterruptedArrowsCount,
           additionalInterruptedArrowsCount, sideShotWeight, bottomShotWeight, sideShotAngle, bottomShotAngle,
           shotRadius, arrowFlyTime, additionalInterruptedArrowsDelay, arrowBlueprint, totalShotingTime,
           shotingWeights, biteShakeDuration, biteShakeAmplitude, biteEffectBlueprint, hitForce,
           targetBlueprint, toyBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float CLEARS = 0.35f;
        co_await LiftUp(fatalityAnimationDelay, 160, 280);
        const int single = maxInterruptedArrowsCount - additionalInterruptedArrowsCount;
        for (float weight : shotingWeights) {
            const int count = int(std::ceil(weight * float(single)));
            for (int i = 0; i < count && arrowsReleased < single; ++i) {
                Shoot(hitForce);
                co_await Seconds(totalShotingTime / float(shotingWeights.size()) / float(count));
            }
        }
        co_await Seconds(arrowFlyTime + additionalInterruptedArrowsDelay);
        for (int i = 0; i < additionalInterruptedArrowsCount; ++i) Shoot(0);
        co_await Seconds(arrowFlyTime);
        for (int step = 0; step < 2; ++step)
            co_await NextPhysicsStep();  // until the last arrows have hit him
        LetGo();
        BurstOpen();
        ShowBrutalityEffect();
        Shake(0.5f, 12);
        Sounds::PlayAudioWithKey("green_arrow_brutality_explode");
        co_await Seconds(CLEARS);
        co_await ShootAroundHead();
    }

private:
    // The knife thrower's act: four arrows hit the target all around his head, and not a hair is harmed.
    Routine ShootAroundHead() {
        constexpr float VIEW_HEIGHT = 330, MIDDLE = 130, NECK = -34, AROUND = 66, FAR = 900, FLIES = 0.13f,
                        SHAFT = 60, READY = 0.2f, NEXT = 0.1f, RELIEVED = 0.4f, NOSE = 116;
        constexpr int IN_FRONT_OF_FACE = 64;
        Ref<SceneObject> target = LeaveProp(targetBlueprint, Floor());
        if (!target) co_return;
        KeepOnly({});
        for (const Ref<SceneObject>& spent : owned)
            if (spent) spent->SetActive(false);
        for (const Ref<RigidBody>& spilt : Object().GetAllBelow<RigidBody>())
            spilt->Object().SetActive(false);
        Frame(VIEW_HEIGHT);
        Light(target);
        Wear(target, TakeHead(), {0, MIDDLE + NECK, 0}, 1);
        Unfold(target);
        co_await Seconds(READY);
        for (float angle : {160.f, 20.f, 200.f, -20.f}) {
            const Vector3 way(Direction(angle), 0),
                stuck = target->Position() + Vector3(0, MIDDLE, 0) + way * AROUND;
            Ref<SceneObject> arrow = LeaveProp(arrowBlueprint, stuck + way * FAR);
            if (!arrow) break;
            arrow->SetAngle(AngleOf(Flat(-way)));
            co_await MoveTo(arrow, stuck + way * SHAFT, FLIES, Ease::Linear);
            arrow->SetParent(target);
            Sounds::PlayAudioWithKey("green_arrow_collision");
            Shake(biteShakeDuration, 5);
            co_await Seconds(NEXT);
        }
        co_await Seconds(RELIEVED);
        // One more, for the children: a toy arrow sticks to his nose.
        const Vector3 from(Direction(Victim().IsFlipped() ? 155 : 25), 0),
            nose = target->Position() + Vector3(0, NOSE, 0);
        Ref<SceneObject> toy = LeaveProp(toyBlueprint, nose + from * FAR);
        if (!toy) co_return EndSoon();
        toy->SetAngle(AngleOf(Flat(from)) - 90);
        Renderer::SetOrderRecursively(*toy, IN_FRONT_OF_FACE);
        co_await MoveTo(toy, nose, 2 * FLIES, Ease::Linear);
        Sounds::PlayAudioWithKey("fatality_pop");
        Shake(0.2f, 6);
        EndSoon();
    }
    // Shoots an arrow at him from the side or from below, alternately from the left and from the right.
    void Shoot(float force) {
        ++arrowsReleased;
        side = side != 0 ? -side : Random().Number() > 0.5f ? -1 : 1;
        const bool isFromSide = Random().Number(0, bottomShotWeight + sideShotWeight) > bottomShotWeight;
        const float angle = isFromSide ? Random().Number(bottomShotAngle, bottomShotAngle + sideShotAngle)
                                       : 180 - Random().Number(0, bottomShotAngle);
        const Vector3 from(Direction(90 - side * angle), 0);  // from the victim to where the arrow starts
        std::vector<Ref<RigidBody>> parts = Bodies();
        if (parts.empty()) return;
        Ref<RigidBody> part = Random().Element(parts);
        Ref<SceneObject> arrow = BringProp(arrowBlueprint, part->Position() + from * shotRadius);
        arrow->SetAngle(AngleOf(Flat(-from)));
        Sounds::PlayAudioWithKey("green_arrow_brutality_flying");
        Tween::Run(arrow, arrowFlyTime,
                   [=, this](float t) {
                       if (part) arrow->SetPosition(part->CenterOfMass() + from * shotRadius * (1 - t));
                   })
            .SetEase(Ease::Linear)
            .OnComplete([=, this] {
                if (part) Stick(arrow, part, -from * force);
            });
    }
    void Stick(const Ref<SceneObject>& arrow, const Ref<RigidBody>& part, Vector3 push) {
        arrow->SetParent(&part->Object());
        Effect(biteEffectBlueprint, &part->Object(), arrow->Position());
        part->AddForce(push, ForceMode::VelocityChange);
        Shake(biteShakeDuration, biteShakeAmplitude);
        Sounds::PlayAudioWithKey("green_arrow_collision");
    }

    float fatalityAnimationDelay = 2;
    // Number of all arrows, and of those that come last, all at once.
    int maxInterruptedArrowsCount = 15, additionalInterruptedArrowsCount = 4;
    float sideShotWeight = 3, bottomShotWeight = 1;
    // Degrees. Arrows from below start at most bottomShotAngle from straight down. Those from the side start
    // between bottomShotAngle and bottomShotAngle + sideShotAngle from straight up.
    float sideShotAngle = 60, bottomShotAngle = 60;
    float shotRadius = 1000, arrowFlyTime = 1;
    float additionalInterruptedArrowsDelay = 0.5f;
    Ref<SceneObject> arrowBlueprint, targetBlueprint, toyBlueprint;
    float totalShotingTime = 0;         // seconds, for the arrows that come one by one
    std::vector<float> shotingWeights;  // share of the single arrows in each equal part of totalShotingTime
    float biteShakeDuration = 0.05f, biteShakeAmplitude = 0.1f;
    AssetLink biteEffectBlueprint;
    float hitForce = 0;  // units per second that an arrow adds to the part it hits
    int arrowsReleased = 0;
    float side = 0;
};
REGISTER(FatalityArrowSimpleUpgrade)
