// Paper has two sides. The blade comes down between them, and the victim sees himself for the first time. A
// bit of tape will do it. Only they can't agree on the way home.

#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "game/match/ObjectsSpawner.h"
#include "sound/AudioManager.h"

class FatalityTomahawk : public FatalityBase {
    FIELDS(FatalityTomahawk, FatalityBase, guillotineBlueprint, bloodEffectBlueprint,
           speedOfPushingHalfOfCharacter, timeBeforeCharacterDivideUp, bladeFallsAt, tapeBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 520, WAIT = 0.5f, DREAD = 0.6f, LIES = 1;
        Present(CAMERA_HEIGHT);
        co_await Seconds(WAIT);
        Ref<SceneObject> guillotine = Bring(guillotineBlueprint, Floor(), Victim().IsFlipped());
        if (!guillotine) co_return BurstOpen();
        Unfold(guillotine);
        Ref<Skeleton> puppet = guillotine->GetBelow<Skeleton>();
        puppet->DrawWith(puppet->Slot("seat"), Victim().SkeletonAnimation());
        Pose("death_by_guillotine_pose");
        co_await Seconds(DREAD);
        puppet->Play(0, "fall", false);
        co_await Seconds(bladeFallsAt);
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_explode_1");
        Own(Effect(bloodEffectBlueprint, nullptr, Head()->Position()));
        Shake(0.4f, 12);
        const bool isOld = IsOldJoke();
        co_await Split(!isOld);
        if (!isOld) co_return Curtain();
        co_await Seconds(LIES);
        FoldUp(guillotine);
        co_await StagehandsWord(blow);
    }

private:
    Routine Split(bool isMended) {
        constexpr float APART = 55;
        Victim().SkeletonAnimation()->DrawBy(nullptr);
        Ref<Match> level = Manager().GetLevel();
        Ref<Character> other =
            Scene::Instantiate(level->ObjectsSpawner->GetCharacter(
                                   Manager().CurrentCharacter().As<Character>()->CharacterNameType()),
                               Victim().Object().Parent());
        Own(&other->Object());
        other->Object().SetPosition(Victim().Position());
        other->Init(level, 1);
        other->SetIsFlipped(!Victim().IsFlipped());
        other->PrepareForFinishHimScreen();
        other->SkeletonAnimation()->SetManual(false);  // the match knows nothing of him
        other->SkeletonAnimation()->Play(0, "scare", true);
        Pose("scare");
        const float side = Victim().IsFlipped() ? 1 : -1;  // they look at each other
        const Vector3 middle = Victim().Position();
        Tween::Run(this, 0.25f, [this, other, side, middle](float t) {
            Victim().Object().SetPosition(middle + Vector3(side * APART * t, 0, 0));
            if (other) other->Object().SetPosition(middle - Vector3(side * APART * t, 0, 0));
        });
        co_await Seconds(timeBeforeCharacterDivideUp);
        if (other && isMended) co_await Mend(*other, side, middle);
        Fall(Victim(), side);
        if (other) Fall(*other, -side);
        Gore(Head());
        Gore(Body());
        Cheer();
    }
    // Back to back, as they were.
    Routine Mend(CharacterBase& other, float side, Vector3 middle) {
        constexpr float BACK = 24, JOINS = 0.2f, HEIGHT = 82, RELIEF = 0.7f, STEP = 16, PULL = 0.14f,
                        STRETCH = 0.1f, RIPS = 0.1f, FREE = 150;
        constexpr int PULLS = 6;
        for (CharacterBase* half : {&Victim(), &other}) half->SetIsFlipped(!half->IsFlipped());
        auto stand = [&](CharacterBase& half, float x, float seconds) {
            StartRoutine(MoveTo(&half.Object(), middle + Vector3(x, 0, 0), seconds));
        };
        stand(Victim(), side * BACK, JOINS);
        stand(other, -side * BACK, JOINS);
        co_await Seconds(JOINS);
        Ref<SceneObject> tape = Leave(tapeBlueprint, middle + Vector3(0, HEIGHT, 0));
        if (!tape) co_return;
        AudioManager::PlayAudioWithKey("weapon_ground_paper");
        Shake(JOINS, 4);
        for (CharacterBase* half : {&Victim(), &other}) half->SkeletonAnimation()->Play(0, "relief", false);
        co_await Seconds(RELIEF);
        for (CharacterBase* half : {&Victim(), &other})
            half->SkeletonAnimation()->Play(0, "brutality_run", true);
        for (int pull = 0; pull < PULLS; ++pull) {
            const float way = pull % 2 ? STEP : -STEP, wide = BACK + 3 * float(pull);
            AudioManager::PlayAudioWithKey("character_ground_drag");
            stand(Victim(), way + side * wide, PULL);
            stand(other, way - side * wide, PULL);
            StartRoutine(MoveTo(tape, middle + Vector3(way, HEIGHT, 0), PULL));
            tape->SetLocalScale({1 + STRETCH * float(pull), 1 - STRETCH / 2 * float(pull), 1});
            co_await Seconds(PULL);
        }
        AudioManager::PlayAudioWithKey("fatality_pop");
        tape->SetActive(false);
        stand(Victim(), side * FREE, RIPS);
        stand(other, -side * FREE, RIPS);
        co_await Seconds(RIPS);
    }
    void Fall(CharacterBase& half, float side) {
        half.StartDefaultAnimation();
        half.ApplyCharacterRagdoll(false);
        CollisionInfo push;
        push.boneName = "head";
        push.direction = {side, 0, 0};
        push.speedRatio = speedOfPushingHalfOfCharacter / 400;
        half.TakeBlow(push);
    }

    Ref<SceneObject> guillotineBlueprint, tapeBlueprint;
    AssetLink bloodEffectBlueprint;
    float speedOfPushingHalfOfCharacter = 400, timeBeforeCharacterDivideUp = 0.6f;
    float bladeFallsAt = 0;  // seconds into its clip
};
REGISTER(FatalityTomahawk)
