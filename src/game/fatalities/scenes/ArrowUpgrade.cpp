// The victim hangs in the air like a target; arrows come from all sides, one after the other, then a handful
// at once.

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityArrowSimpleUpgrade : public FatalityHoist {
    FIELDS(FatalityArrowSimpleUpgrade, FatalityHoist, fatalityAnimationDelay, maxInterruptedArrowsCount,
           additionalInterruptedArrowsCount, sideShotWeight, bottomShotWeight, sideShotAngle, bottomShotAngle,
           shotRadius, arrowFlyTime, additionalInterruptedArrowsDelay, arrowBlueprint, totalShotingTime,
           shotingWeights, biteShakeDuration, biteShakeAmplitude, biteEffectBlueprint, hitForce,
           paperBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PRESS = 1.3f;  // seconds until it is out
        co_await LiftUp(fatalityAnimationDelay, 160, 280);
        const int single = maxInterruptedArrowsCount - additionalInterruptedArrowsCount;
        for (float weight : shotingWeights) {
            const int count = int(std::ceil(weight * float(single)));
            for (int i = 0; i < count && released < single; ++i) {
                Shoot(hitForce);
                co_await Seconds(totalShotingTime / float(shotingWeights.size()) / float(count));
            }
        }
        co_await Seconds(arrowFlyTime + additionalInterruptedArrowsDelay);
        for (int i = 0; i < additionalInterruptedArrowsCount; ++i) Shoot(0);
        co_await Seconds(arrowFlyTime);
        LetGo();
        BurstOpen();
        ShowBrutalityEffect();
        Shake(0.5f, 12);
        AudioManager::PlayAudioWithKey("green_arrow_brutality_explode");
        co_await Seconds(PRESS);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await Print();
    }

private:
    // The evening edition has it already, with a picture.
    Routine Print() {
        constexpr float HIGH = 236, ARRIVES = 0.6f, TURNS = 3, SIZE = 1.3f;
        constexpr float NECK = -34, PORTRAIT = 0.8f;
        Ref<SceneObject> paper = Leave(paperBlueprint, Floor() + Vector3(0, HIGH, 0));
        if (!paper) co_return;
        Wear(paper, TakeHead(), {0, NECK, 0}, PORTRAIT);
        AudioManager::PlayAudioWithKey("roulette_spin");
        Tween::Run(paper, ARRIVES, [paper](float t) {
            paper->SetLocalScale(Vector3(SIZE * t));
            paper->SetAngle(360 * TURNS * (1 - t));
        }).SetEase(Ease::OutQuad);
        co_await Seconds(ARRIVES);
        AudioManager::PlayAudioWithKey("weapon_ground_paper");
        Curtain();
    }
    // From the sides and from below, by turns from the left and from the right.
    void Shoot(float force) {
        ++released;
        side = side != 0 ? -side : Random().Number() > 0.5f ? -1 : 1;
        const bool isFromSide = Random().Number(0, bottomShotWeight + sideShotWeight) > bottomShotWeight;
        const float angle = isFromSide ? Random().Number(bottomShotAngle, bottomShotAngle + sideShotAngle)
                                       : 180 - Random().Number(0, bottomShotAngle);
        const Vector3 from(Direction(90 - side * angle), 0);  // seen from the victim
        std::vector<Ref<RigidBody>> parts = Manager().CharacterRagdoll()->GetRigidbodyArray();
        std::erase(parts, nullptr);
        if (parts.empty()) return;
        Ref<RigidBody> part = Random().Element(parts);
        Ref<SceneObject> arrow = Bring(arrowBlueprint, part->Position() + from * shotRadius);
        arrow->SetAngle(AngleOf(Flat(-from)));
        AudioManager::PlayAudioWithKey("green_arrow_brutality_flying");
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
        AudioManager::PlayAudioWithKey("green_arrow_collision");
    }

    float fatalityAnimationDelay = 2;
    int maxInterruptedArrowsCount = 15, additionalInterruptedArrowsCount = 4;  // in all; of these at once
    float sideShotWeight = 3, bottomShotWeight = 1;
    float sideShotAngle = 60, bottomShotAngle = 60;  // widths; the sides begin at the latter, from the top
    float shotRadius = 1000, arrowFlyTime = 1;
    float additionalInterruptedArrowsDelay = 0.5f;
    Ref<SceneObject> arrowBlueprint, paperBlueprint;
    float totalShotingTime = 0;         // for those that come one by one
    std::vector<float> shotingWeights;  // their shares of equal pieces of that time
    float biteShakeDuration = 0.05f, biteShakeAmplitude = 0.1f;
    AssetLink biteEffectBlueprint;
    float hitForce = 0;  // units a second
    int released = 0;
    float side = 0;
};
REGISTER(FatalityArrowSimpleUpgrade)
