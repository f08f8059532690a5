// The hatchet has tasted blood: it pulls itself out, and goes through the victim again and again, while he
// hangs in the air and has less and less to hang.

#include "engine/tween/Tween.h"
#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityHatchetBrutality : public FatalityHoist {
    FIELDS(FatalityHatchetBrutality, FatalityHoist, hatchetBlueprint, fatalityAnimationDelay,
           raisePositionOffset, biteShakeDuration, biteShakeAmplitude, xOffsetToCharacter, rotationSpeed,
           timeMoveToCharacter, strokeTimes, chopped)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float DROP_SECONDS = 0.35f;
        co_await LiftUp(fatalityAnimationDelay, raisePositionOffset, 330);
        Ref<SceneObject> hatchet = Bring(hatchetBlueprint, blow.position);
        PutAway(blow);
        LookAt(hatchet);
        float side = hatchet->Position().x < Body()->Position().x ? -1 : 1;
        co_await Fly(hatchet, side, timeMoveToCharacter);
        Hum("axe_upgraded_brutality_flying");
        for (std::size_t i = 0; i < chopped.size(); ++i) {
            side = -side;
            const float seconds = strokeTimes[std::min(i, strokeTimes.size() - 1)];
            Renderer::SetSortingLayerBelow(*hatchet, side > 0 ? LIT : "FatalityDimIgnore_Back");
            After(seconds / 2, [this, part = chopped[i]] { Chop(part); });
            co_await Fly(hatchet, side, seconds);
        }
        AudioManager::StopAudioWithKey("axe_upgraded_brutality_flying", 0.2f);
        LetGo();
        Gore(Body());
        const Vector3 from = hatchet->Position(), to = Floor(side * xOffsetToCharacter) + Vector3(0, 30, 0);
        Tween::Run(hatchet, DROP_SECONDS, [=](float t) { hatchet->SetPosition(from + (to - from) * t); })
            .SetEase(Ease::InQuad)
            .OnComplete([] { AudioManager::PlayAudioWithKey("weapon_ground_metal"); });
    }

private:
    // To one side of the victim, turning.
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
        Ref<BoneFollower> bone = Manager().GetUtilityBone(part);
        TearOff(bone);
        if (bone == Head()) {
            Gore(bone);
            ShowBrutalityEffect();
        }
        Shake(biteShakeDuration, biteShakeAmplitude);
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
    }

    Ref<SceneObject> hatchetBlueprint;
    float fatalityAnimationDelay = 2;  // seconds until he is lifted
    float raisePositionOffset = 200;   // so high
    float biteShakeDuration = 0.05f, biteShakeAmplitude = 0.1f;
    float xOffsetToCharacter = 0;  // from where it turns back
    float rotationSpeed = 0;       // degrees a second
    float timeMoveToCharacter = 0;
    std::vector<float> strokeTimes;    // seconds of each; the last one goes on
    std::vector<std::string> chopped;  // in this order
};
REGISTER(FatalityHatchetBrutality)
