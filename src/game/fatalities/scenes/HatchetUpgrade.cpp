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
        if (IsOldJoke()) {
            StartRoutine(Land(hatchet, Floor(side * xOffsetToCharacter)));
            co_return co_await StagehandsWord(blow);
        }
        co_await Breakfast(hatchet, side);
    }

private:
    // He is the egg, and he is hungry. What goes with eggs? But it is still a hatchet.
    Routine Breakfast(Ref<SceneObject> hatchet, float side) {
        constexpr float PICTURE = 350, LARGE = 1.7f, LOOKS = 0.3f;
        constexpr int BEFORE_EGG = 66;
        Ref<SceneObject> head = TakeHead(), cup = Leave(cupBlueprint, Floor());
        KeepOnly({});
        if (!head || !cup) co_return Curtain();
        Frame(PICTURE);
        Light(cup);
        Renderer::SetSortingLayerBelow(*hatchet, LIT);
        Renderer::SetOrderBelow(*hatchet, BEFORE_EGG);
        hatchet->SetLocalScale(hatchet->LocalScale() * LARGE);
        co_await Behead(cup, head, hatchet, side);
        co_await Seconds(LOOKS);
        co_await Eat(head, hatchet, side);
        co_await Seconds(LOOKS);
        co_await ComeOut(head, hatchet);
        Curtain();
    }
    // With one stroke, as one does with eggs. It is him, and he looks at the hatchet.
    Routine Behead(Ref<SceneObject> cup, Ref<SceneObject> head, Ref<SceneObject> hatchet, float side) {
        constexpr float RIM = 100, RAISED = 0.3f, SWINGS = 50, CUTS = 0.14f, HIGH = 130, FAR = 230,
                        SIZE = 0.95f, CHIN = 118, DIPS = 40, RISES = 0.18f;
        const Vector3 table = cup->Position(), beside = table + Vector3(side * ASIDE, MIDDLE, 0);
        const float egg = side > 0 ? 180 : 0;  // where it is from there
        head->SetActive(false);
        Ref<SceneObject> lid = Leave(lidBlueprint, table);
        Wear(cup, lid, {0, RIM, 0}, 1);
        Unfold(cup);
        StartRoutine(Point(hatchet, egg + side * SWINGS, RAISED));
        co_await MoveTo(hatchet, beside, RAISED, Ease::OutQuad);
        StartRoutine(Point(hatchet, egg, CUTS, Ease::InQuad));
        co_await MoveTo(hatchet, beside - Vector3(side * ASIDE / 2, 0, 0), CUTS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
        AudioManager::PlayAudioWithKey("turkey_egg_hit");
        Shake(0.15f, 8);
        StartRoutine(Toss(lid, table - Vector3(side * FAR, 0, 0), HIGH, side, 2 * RAISED));
        StartRoutine(MoveTo(hatchet, beside, RAISED, Ease::OutQuad));
        head->SetActive(true);
        head->SetLocalScale({side * SIZE, SIZE, 1});
        head->SetPosition(table + Vector3(0, CHIN - DIPS, 0));
        co_await MoveTo(head, table + Vector3(0, CHIN, 0), RISES, Ease::OutBack);
    }
    // In three bites.
    Routine Eat(Ref<SceneObject> head, Ref<SceneObject> hatchet, float side) {
        constexpr float BITES = 0.11f, LEAN = 16, FACE = 34, MOUTH = 14, FAR = 150;
        const Vector3 size = hatchet->LocalScale(), mouth = head->Position() + Vector3(side * FACE, MOUTH, 0);
        for (float left : {0.7f, 0.4f, 0.f}) {
            StartRoutine(Turn(head, -side * LEAN, BITES));
            co_await MoveTo(hatchet, mouth + Vector3(side * FAR * left, 0, 0), BITES);
            hatchet->SetLocalScale(size * left);
            AudioManager::PlayAudioWithKey("candy_trident_shark_bite");
            Effect("effects/Crumbs", mouth);
            co_await Turn(head, 0, BITES);
        }
        hatchet->SetActive(false);
        hatchet->SetLocalScale(size);
    }
    // On both sides.
    Routine ComeOut(Ref<SceneObject> head, Ref<SceneObject> hatchet) {
        constexpr float SECONDS = 0.14f, TREMBLES = 5;
        constexpr int BEHIND_EGG = 59;
        const Vector3 size = hatchet->LocalScale();
        Renderer::SetOrderBelow(*hatchet, BEHIND_EGG);
        hatchet->SetActive(true);
        hatchet->SetAngle(hatchet->IsMirrored() ? 90 : -90);
        hatchet->SetPosition(Floor() + Vector3(0, MIDDLE, 0));
        AudioManager::PlayAudioWithKey("weapon_hit_blade");
        AudioManager::PlayAudioWithKey("fatality_pop");
        Effect("effects/BurstEgg", Floor() + Vector3(0, MIDDLE / 2, 0));
        Shake(0.3f, 12);
        Wag(head, 0, TREMBLES, SECONDS / 2);
        Tween::Run(hatchet, SECONDS, [hatchet, size](float t) {
            hatchet->SetLocalScale(size * t);
        }).SetEase(Ease::OutBack);
        co_await Seconds(SECONDS);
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

    static constexpr float ASIDE = 210, MIDDLE = 190;  // where it hangs, from the egg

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
