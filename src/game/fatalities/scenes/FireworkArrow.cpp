#include "engine/core/Random.h"
#include "game/fatalities/Explode.h"
#include "sound/AudioManager.h"

// His boots are still to come: one after the other they lift off, and are stars.
class FatalityFireworkArrow : public FatalityExplode {
    FIELDS(FatalityFireworkArrow, FatalityExplode, jetBlueprint, starsBlueprint)
protected:
    Routine Outlive(CollisionInfo, std::vector<Ref<RigidBody>> boots) override {
        constexpr float WAITS = 1, APART = 0.7f, BOOTS = 280, SKY = 480;
        Frame(BOOTS);
        co_await Seconds(WAITS);
        Frame(SKY);
        for (const Ref<RigidBody>& boot : boots) {
            StartRoutine(LiftOff(boot));
            co_await Seconds(APART);
        }
        co_await Seconds(APART);
    }

private:
    Routine LiftOff(Ref<RigidBody> boot) {
        constexpr float FIZZES = 0.3f, HEIGHT = 330, SECONDS = 0.75f, ASIDE = 70;
        AudioManager::PlayAudioWithKey("arrow_firework_idle");
        Ref<SceneObject> jet = Own(Effect(jetBlueprint, &boot->Object(), boot->Position()));
        co_await Seconds(FIZZES);
        AudioManager::PlayAudioWithKey("rocket_shoot");
        const Vector3 top = boot->Position() + Vector3(Random().Number(-ASIDE, ASIDE), HEIGHT, 0);
        co_await MoveTo(&boot->Object(), top, SECONDS, Ease::InQuad);
        FoldUp(jet);
        Effect(starsBlueprint, nullptr, top);
        AudioManager::PlayAudioWithKey("arrow_firework_main_explosion");
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        puppet->SetBoneScale(puppet->Bone(boot->Name()), Vector2(0));
    }
    AssetLink jetBlueprint, starsBlueprint;
};
REGISTER(FatalityFireworkArrow)
