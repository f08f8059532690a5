// The shooter jumps to the victim, strikes him up into the air, and cuts him to pieces. He doesn't fall apart
// before he is shown the red card.

#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityCrossbarArrow : public FatalityBase {
    FIELDS(FatalityCrossbarArrow, FatalityBase, delayBeforeStart, breakUpDelay, throwUpDirection,
           smokeEffectBlueprint, slashEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HANGING_SPEED = 10, CAMERA_HEIGHT = 520, BRISK = 1.5f;
        Present(CAMERA_HEIGHT);
        Actor().SkeletonAnimation()->speed = BRISK;
        co_await Seconds(delayBeforeStart);
        Actor().Object().SetPosition(Victim().Position());
        const Cues cues = {{"Fatallity_Down", [this] { ThrowUp(); }}};
        co_await Act(Actor().SkeletonAnimation(), "fatality_appear", cues);
        Ref<RigidBody> root = Victim().RootRigidBody();
        co_await Until([&root] { return root->Velocity().y < HANGING_SPEED; });
        Freeze(FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation);
        Actor().Object().SetPosition(Victim().Position());
        co_await Act(Actor().SkeletonAnimation(), "fatality", {{"Fatallity_Sword_Hit", [this] { Slash(); }}});
        co_await Seconds(breakUpDelay);
        Freeze(FreezeAxes::None);
        Burst();
        Gore(Head());
        Gore(Body());
        Wound();
        Shake(0.5f, 12);
        Actor().PlayWinAnimation();
    }

private:
    void ThrowUp() {
        Effect(smokeEffectBlueprint, &Object(), Victim().Position());
        Victim().ApplyCharacterRagdoll(false);
        Hurl(throwUpDirection);
    }
    void Slash() {
        Effect(slashEffectBlueprint, nullptr, Body()->Position());
        Effect(AssetLink("effects/Hit"), nullptr, Body()->Position());
        Gore(Body());
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
        Shake(0.15f, 6);
    }
    void Freeze(FreezeAxes axes) {
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
            if (part) part->SetFrozen(axes);
    }

    float delayBeforeStart = 0, breakUpDelay = 0;
    Vector3 throwUpDirection{0};
    AssetLink smokeEffectBlueprint, slashEffectBlueprint;
};
REGISTER(FatalityCrossbarArrow)
