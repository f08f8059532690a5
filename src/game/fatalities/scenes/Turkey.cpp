// Turkeys come down on the victim and eat him. They leave an egg, from which his head hatches: he can start
// all over again.

#include <set>

#include "engine/core/Random.h"
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityTurkeys : public FatalityBase {
    FIELDS(FatalityTurkeys, FatalityBase, turkeyBlueprint, numberOfTurkeys, breakProbability, gutsProbability,
           turkeySpawnPoint, delayBeforeStart, maxDelayBetweenTurkeys, leftBorder, rightBorder,
           brainLocalPosition, effectMultiplier, eggBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float BRAKE = 14, FOR_THE_WAY_HOME = 4.8f, VIEW_HEIGHT = 380, LEAVING = 0.5f;
        PlayDrum();
        Victim().ForceNotRestore = true;
        GoLimp();
        Victim().KnockBack(hit);
        Frame(VIEW_HEIGHT);
        co_await Seconds(delayBeforeStart);
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetDrag(BRAKE, BRAKE);  // or he may slide away
        Sounds::PlayAudioWithKey("turkeys_fatality");
        for (int i = 0; i < numberOfTurkeys; ++i) {
            StartRoutine(PlayTurkey(i));
            co_await Seconds(Random().Number(0, maxDelayBetweenTurkeys));
        }
        Frame(VIEW_HEIGHT, Remains());
        co_await Until([this] { return currentTime < FOR_THE_WAY_HOME; });
        isMealOver = true;
        Sounds::PlayAudioWithKey("fatality_pop");
        for (int i = 0; i < effectMultiplier; ++i) Gore(Body(), {Random().Number(-0.5f, 0.5f), 1, 0});
        Cheer();
        co_await Seconds(LEAVING);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        co_await Hatch();
    }

private:
    // The turkeys have left only an egg. His head hatches from it.
    Routine Hatch() {
        constexpr float SEEN = 0.7f, HATCHES = 0.4f, WOBBLE = 14, LID = 90, LOOKS = 0.4f, NEAR = 320,
                        INSIDE = 30, SHELL = 12, SIZE = 0.9f;
        Ref<SceneObject> egg = LeaveProp(eggBlueprint, Remains());
        HideBody();
        if (!egg) co_return;
        Unfold(egg);
        Sounds::PlayAudioWithKey("egg_create");
        co_await Seconds(SEEN);
        Tween::Punch(egg, HATCHES, [egg](float t) { egg->SetAngle(t); }, WOBBLE, 6);
        co_await Seconds(HATCHES);
        Sounds::PlayAudioWithKey("turkey_egg_hit");
        egg->Get<Picture>()->ShowPart("top", false);
        Effect("effects/BurstEgg", egg->Position() + Vector3(0, LID, 0));
        Ref<SceneObject> chick = TakeHead();
        if (!chick) co_return EndSoon();
        Wear(egg, chick, {0, std::max(INSIDE, SHELL + SIZE * ChinHeight(chick)), 0}, SIZE);
        EndSoon();
        co_await Seconds(LOOKS);
        StartRoutine(HopIntoView(egg, NEAR));  // it takes the winner for its mother
    }

    // One turkey, from landing to leaving.
    Routine PlayTurkey(int number) {
        constexpr float FALL = 0.55f, LEAVES = 2, ROOM = 75, LONGEST_LINGER = 0.4f;
        const bool isOnTheRight = number % 2;
        const float seat = ROOM * (float(number / 2) + 0.7f) * (isOnTheRight ? 1.f : -1.f);
        const Vector3 plate = Manager().CharacterRagdoll()->RootRigidbody()->Position();
        const Vector3 floor = FloorAt(plate.x + seat);
        const Vector3 sky = floor + Vector3(turkeySpawnPoint.x + Random().Number(leftBorder, rightBorder),
                                            turkeySpawnPoint.y, 0);
        Ref<SceneObject> bird = BringProp(turkeyBlueprint, sky, isOnTheRight);
        Ref<Skeleton> puppet = bird ? bird->GetBelow<Skeleton>() : nullptr;
        if (!puppet) co_return;
        co_await MoveTo(bird, floor, FALL, Ease::InQuad);
        Sounds::PlayAudioWithKey("turkey_hit");
        Shake(0.15f, 4);
        co_await PlayAnimation(puppet, "landing");

        bool hasPrey = false;
        const Cues cues = {{"Bite", [this, bird, &hasPrey] { hasPrey |= Bite(bird); }}};
        while (!isMealOver && !hasPrey)
            co_await PlayAnimation(puppet, Random().Chance(0.8f) ? "bite" : "idle", cues);
        if (!hasPrey) co_await Seconds(Random().Number(0, LONGEST_LINGER));

        co_await PlayAnimation(puppet, "start_fly_end");
        puppet->Play(0, "fly_end", true);
        co_await MoveTo(bird, bird->Position() + Vector3(isOnTheRight ? -900 : 900, 1100, 0), LEAVES,
                        Ease::InQuad);
    }

    // Returns true if the turkey now has something to take home.
    bool Bite(const Ref<SceneObject>& bird) {
        Ref<SceneObject> beak = bird->Find("beak");
        const bool isForTheBody = Random().Chance(gutsProbability);
        Ref<BoneFollower> bone =
            isForTheBody ? Body()
                         : Manager().GetUtilityBoneByPosition(beak ? beak->Position() : bird->Position());
        if (!bone || !Random().Chance(breakProbability)) return false;
        Blood(bone, bone->Position(), 90);
        if (bone == Body()) {
            Gore(bone, {Random().Number(-0.5f, 0.5f), 1, 0});
            return TryPutInBeak("Guts", beak);
        }
        if (!eaten.insert(bone->BoneName()).second) return false;
        TearOff(bone, 350, 500);
        if (bone != Head()) return false;
        Gore(bone, {Random().Number(-1, 1), 1, 0});
        return TryPutInBeak("Brain", beak);
    }

    // Puts a piece that has come out of the victim into the beak. Returns false if there is none.
    bool TryPutInBeak(std::string_view kind, const Ref<SceneObject>& beak) {
        if (!beak) return false;
        for (SceneObject* piece : Object().Children())
            if (Ref<RigidBody> body = piece->Get<RigidBody>(); body && piece->Name() == kind) {
                body->SetKinematic(true);
                piece->SetParent(beak);
                piece->SetLocalPosition(brainLocalPosition);
                return true;
            }
        return false;
    }

    Ref<SceneObject> turkeyBlueprint, eggBlueprint;
    int numberOfTurkeys = 0;
    // Probabilities: that a bite has an effect; that it goes for the body.
    float breakProbability = 0.2f, gutsProbability = 0.1f;
    Vector2 turkeySpawnPoint{0};            // offset from the turkey's place beside the victim
    float leftBorder = 0, rightBorder = 0;  // range of a random offset added to turkeySpawnPoint.x
    float delayBeforeStart = 0, maxDelayBetweenTurkeys = 0.1f;
    Vector3 brainLocalPosition{0};  // place of the piece in the beak
    int effectMultiplier = 8;       // number of gut effects when the turkeys have finished
    std::set<std::string> eaten;
    bool isMealOver = false;
};
REGISTER(FatalityTurkeys)
