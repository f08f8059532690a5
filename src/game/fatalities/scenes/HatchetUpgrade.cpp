// The hatchet has tasted blood: it pulls itself out, and goes through the victim again and again, while he
// hangs in the air and has less and less to hang. It is a croissant, after all: breakfast is served.

#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Hoist.h"
#include "sound/AudioManager.h"

class FatalityHatchetBrutality : public FatalityHoist {
    FIELDS(FatalityHatchetBrutality, FatalityHoist, hatchetBlueprint, fatalityAnimationDelay,
           raisePositionOffset, biteShakeDuration, biteShakeAmplitude, xOffsetToCharacter, rotationSpeed,
           timeMoveToCharacter, strokeTimes, chopped, cupBlueprint, lidBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float DROP_SECONDS = 0.35f, LIES = 0.2f;
        Victim().ApplyCharacterRagdoll(false);
        if (Ref<BoneFollower> struck = HitBone(blow); struck && struck != Body()) Chop(struck->BoneName());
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
        co_await MoveTo(hatchet, Floor(side * xOffsetToCharacter) + Vector3(0, 30, 0), DROP_SECONDS,
                        Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_metal");
        co_await Seconds(LIES);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        co_await Breakfast(hatchet, side);
    }

private:
    // Soft-boiled. Two taps, as one does, off with the lid, and in with the croissant.
    Routine Breakfast(Ref<SceneObject> hatchet, float side) {
        constexpr float PICTURE = 330, ASIDE = 130, RIM = 100, CHIN = 122, SIZE = 0.9f, INTO = 0.3f,
                        SPOON = 112, TOP = 170, TAP = 0.1f, RAISED = 60, STRUCK = -5, HIGH = 130, FAR = 190,
                        WAITS = 0.2f, RISES = 0.18f, LOOKS = 0.5f, DIPS = 46, ABOVE = 300, IN_IT = 205;
        constexpr int BEFORE_EGG = 66, IN_THE_EGG = 61;
        const Vector3 table = Floor(side * ASIDE);
        const float egg = side > 0 ? 180 : 0;  // where it is from there
        Frame(PICTURE, side * ASIDE);
        Ref<SceneObject> head = TakeHead(), cup = Leave(cupBlueprint, table),
                         lid = Leave(lidBlueprint, table);
        if (!head || !cup || !lid) co_return Curtain();
        head->SetActive(false);
        Light(cup);
        Wear(cup, lid, {0, RIM, 0}, 1);
        Unfold(cup);
        Renderer::SetOrderBelow(*hatchet, BEFORE_EGG);
        StartRoutine(Point(hatchet, egg - side * RAISED, INTO));
        co_await MoveTo(hatchet, table + Vector3(side * SPOON, TOP, 0), INTO, Ease::OutQuad);
        co_await Seconds(WAITS);
        for (int tap = 0; tap < 2; ++tap) {
            co_await Point(hatchet, egg - side * STRUCK, TAP, Ease::InQuad);
            AudioManager::PlayAudioWithKey("turkey_egg_hit");
            co_await Point(hatchet, egg - side * RAISED, 2 * TAP);
        }
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
        StartRoutine(Toss(lid, table - Vector3(side * FAR, 0, 0), HIGH, side, INTO));
        head->SetActive(true);
        head->SetLocalScale(Vector3(SIZE));
        head->SetPosition(table + Vector3(0, CHIN - DIPS, 0));
        co_await MoveTo(head, table + Vector3(0, CHIN, 0), RISES, Ease::OutBack);
        co_await Seconds(LOOKS);
        Renderer::SetOrderBelow(*hatchet, IN_THE_EGG);
        StartRoutine(Point(hatchet, -90, RISES));
        co_await MoveTo(hatchet, table + Vector3(side * DIPS, ABOVE, 0), RISES, Ease::OutQuad);
        co_await MoveTo(hatchet, table + Vector3(side * DIPS, IN_IT, 0), TAP, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_wet");
        Shake(0.2f, 6);
        Curtain();
    }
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
        Ref<BoneFollower> bone = Bone(part);
        const std::vector<Ref<RigidBody>> left = Manager().CharacterRagdoll()->WholeRigidbodies();
        if (std::find(left.begin(), left.end(), BodyOf(bone)) == left.end()) return;
        TearOff(bone);
        Effect("effects/LooseBones", bone->Position());
        if (bone == Head()) {
            Gore(bone);
            ShowBrutalityEffect();
        }
        Shake(biteShakeDuration, biteShakeAmplitude);
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
    }

    Ref<SceneObject> hatchetBlueprint, cupBlueprint, lidBlueprint;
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
