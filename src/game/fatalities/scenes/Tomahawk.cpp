// Paper has two sides. The blade comes down between them, and the victim sees himself for the first time.

#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityBase.h"
#include "game/match/ObjectsSpawner.h"
#include "sound/AudioManager.h"

class FatalityTomahawk : public FatalityBase {
    FIELDS(FatalityTomahawk, FatalityBase, guillotineBlueprint, bloodEffectBlueprint,
           speedOfPushingHalfOfCharacter, timeBeforeCharacterDivideUp, bladeFallsAt)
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
        co_await Split();
        co_await Seconds(LIES);
        if (!IsOldJoke()) co_return;
        FoldUp(guillotine);
        co_await StagehandsWord(blow);
    }

private:
    Routine Split() {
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
        Fall(Victim(), side);
        if (other) Fall(*other, -side);
        Gore(Head());
        Gore(Body());
        Cheer();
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

    Ref<SceneObject> guillotineBlueprint;
    AssetLink bloodEffectBlueprint;
    float speedOfPushingHalfOfCharacter = 400, timeBeforeCharacterDivideUp = 0.6f;
    float bladeFallsAt = 0;  // seconds into its clip
};
REGISTER(FatalityTomahawk)
