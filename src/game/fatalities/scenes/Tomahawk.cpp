// Paper has two sides. The blade comes down between them, and the victim sees himself for the first time.
// Both run for their lives. The world is round, and so he is whole again. Nobody has thought of glue.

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
        constexpr float CAMERA_HEIGHT = 520, WAIT = 0.3f, DREAD = 0.3f, LIES = 0.2f;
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
        blood = Own(Effect(bloodEffectBlueprint, nullptr, Head()->Position()));
        Shake(0.4f, 12);
        const bool isOld = IsOldJoke();
        co_await Split(guillotine, !isOld);
        co_await Seconds(LIES);
        if (!isOld) co_return Curtain();
        co_await StagehandsWord(blow);
    }

private:
    Routine Split(Ref<SceneObject> guillotine, bool doTheyRun) {
        constexpr float APART = 75;
        constexpr Color BACK{0.6f, 0.58f, 0.66f, 1};  // of the paper: nobody has ever seen it in the light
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
        other->SkeletonAnimation()->SetTint(BACK);
        Pose("scare");
        const float side = Victim().IsFlipped() ? 1 : -1;  // they look at each other
        const Vector3 middle = Victim().Position();
        Tween::Run(this, 0.25f, [this, other, side, middle](float t) {
            Victim().Object().SetPosition(middle + Vector3(side * APART * t, 0, 0));
            if (other) other->Object().SetPosition(middle - Vector3(side * APART * t, 0, 0));
        });
        co_await Seconds(timeBeforeCharacterDivideUp);
        if (guillotine) FoldUp(guillotine);
        Scene::Destroy(blood);
        if (other && doTheyRun) co_await RunAway(*other, side, middle);
        Fall(Victim(), side);
        if (other) Fall(*other, -side);
        Gore(Head());
        Gore(Body());
        Cheer();
    }
    // Each from the other one, until they meet.
    Routine RunAway(CharacterBase& other, float side, Vector3 middle) {
        constexpr float SCREAMS = 0.3f, WINGS = 640, RUNS = 0.55f, QUIET = 0.1f, COMES = 0.5f, GLAD = 0.7f,
                        NEAR = 320;
        Ref<SceneObject> stage = Own(Scene::Create("Middle", &Manager().GetLevel()->Object()));
        stage->SetPosition(middle);
        Light(stage);
        AudioManager::PlayAudioWithKey("character_man_normal_scream");
        co_await Seconds(SCREAMS);
        for (CharacterBase* half : {&Victim(), &other}) {
            half->SetIsFlipped(!half->IsFlipped());
            half->SkeletonAnimation()->Play(0, "brutality_run", true);
        }
        const Vector3 wings(side * WINGS, 0, 0);
        StartRoutine(MoveTo(&Victim().Object(), middle + wings, RUNS, Ease::InQuad));
        co_await MoveTo(&other.Object(), middle - wings, RUNS, Ease::InQuad);
        co_await Seconds(QUIET);
        Victim().Object().SetPosition(middle - wings);
        other.Object().SetPosition(middle + wings);
        StartRoutine(MoveTo(&Victim().Object(), middle, COMES, Ease::Linear));
        co_await MoveTo(&other.Object(), middle, COMES, Ease::Linear);
        Thud(middle);
        Frame(NEAR);
        other.SkeletonAnimation()->Object().SetActive(false);
        Pose("win");
        AudioManager::PlayAudioWithKey("character_man_normal_cheer");
        co_await Seconds(GLAD);
        AudioManager::PlayAudioWithKey("fatality_rip");
        other.SkeletonAnimation()->Object().SetActive(true);
    }
    void Fall(CharacterBase& half, float side) {
        constexpr float BRAKE = 4;  // both stay in the picture
        half.StartDefaultAnimation();
        half.ApplyCharacterRagdoll(false);
        CollisionInfo push;
        push.boneName = "head";
        push.direction = {side, 0, 0};
        push.speedRatio = speedOfPushingHalfOfCharacter / 400;
        half.TakeBlow(push);
        if (Ref<RigidBody> trunk = half.RootRigidBody()) trunk->SetDrag(BRAKE, BRAKE);
    }

    Ref<SceneObject> guillotineBlueprint, blood;
    AssetLink bloodEffectBlueprint;
    float speedOfPushingHalfOfCharacter = 400, timeBeforeCharacterDivideUp = 0.6f;
    float bladeFallsAt = 0;  // seconds into its clip
};
REGISTER(FatalityTomahawk)
