// The victim gets up again, just in time for a log.

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityLumberUpgrade : public FatalityBase {
    FIELDS(FatalityLumberUpgrade, FatalityBase, fatalityStartDelay, restoreDelay, cameraShakeDuration,
           cameraShakeAmplitude, lumberBlueprint, beaverBlueprint, crashEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float SOUND_BEFORE_LOG = 0.28f;  // so that both strike together
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        co_await Seconds(restoreDelay);
        Victim().RestoreLumberBrutality();
        Frame(520);
        co_await Seconds(fatalityStartDelay - restoreDelay);
        AudioManager::PlayAudioWithKey("lumber_brutality");
        co_await Seconds(SOUND_BEFORE_LOG);
        Ref<SceneObject> log = Bring(lumberBlueprint, Floor(), Victim().Position().x < 0);
        if (!log) co_return;
        for (const char* place : {"beaver_1", "beaver_2"})
            if (Ref<SceneObject> beaver = Bring(beaverBlueprint, log->Position(), log->IsMirrored())) {
                beaver->Add<BoneFollower>()->Follow(log->GetBelow<Skeleton>(), place);
                beavers.push_back(beaver->GetBelow<Skeleton>());
            }
        co_await Act(log->GetBelow<Skeleton>(), "brutality", {{"Brutality_Effect", [this] { Crash(); }}});
    }

private:
    void Crash() {
        const float f = explodeForce;
        Effect(crashEffectBlueprint, nullptr, Body()->Position());
        Victim().ApplyCharacterRagdoll(false);
        Fling("head", {-0.15f * f, f, 0});
        for (const std::string part : {"arm", "forearm", "hand"}) {
            Fling(part + "_l", {-f, f, 0});
            Fling(part + "_r", {f, f, 0});
        }
        if (Ref<RigidBody> body = BodyOf(Body())) body->SetVelocity({0.15f * f, 1.5f * f, 0});
        Gore(Head());
        Gore(Body());
        Wound();
        Shake(cameraShakeDuration, cameraShakeAmplitude);
        ShowBrutalityEffect();
        for (const Ref<Skeleton>& beaver : beavers) {
            beaver->Play(0, "collision", false);
            beaver->Queue(0, "idle_result", true);
        }
    }

    float fatalityStartDelay = 4, restoreDelay = 2;
    float cameraShakeDuration = 0, cameraShakeAmplitude = 0;
    Ref<SceneObject> lumberBlueprint, beaverBlueprint;
    AssetLink crashEffectBlueprint;
    std::vector<Ref<Skeleton>> beavers;
};
REGISTER(FatalityLumberUpgrade)
