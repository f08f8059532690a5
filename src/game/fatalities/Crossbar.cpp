// The shooter jumps to the victim, strikes him up into the air, freezes him there, and takes him apart.

#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"

// Runs the whole scene as one routine, in which each step waits for the one before. The victim
// goes limp only at the cue in the first animation, which calls ThrowUp; the routine then watches
// his root body to choose the moment to freeze him. Freeze serves both to lock the parts and to
// release them.
class FatalityCrossbarArrow : public FatalityBase {
    FIELDS(FatalityCrossbarArrow, FatalityBase, delayBeforeStart, breakUpDelay, throwUpDirection,
           smokeEffectBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float HANGING_SPEED = 10;
        Announce();
        Pose("finish_him");
        co_await Seconds(delayBeforeStart);
        Actor().Object().SetPosition(Victim().Position());
        const Cues cues = {{"Fatallity_Down", [this] { ThrowUp(); }}};
        co_await Act(Actor().SkeletonAnimation(), "fatality_appear", cues);
        Ref<RigidBody> root = Victim().RootRigidBody();
        // Near the top of the flight: a throw at 500 upwards gets past this once gravity has
        // slowed it below 10.
        co_await Until([&root] { return root->Velocity().y < HANGING_SPEED; });
        Freeze(FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation);
        Actor().Object().SetPosition(Victim().Position());
        co_await Act(Actor().SkeletonAnimation(), "fatality");
        co_await Seconds(breakUpDelay);
        // The release comes before Burst, or the parts would stay locked in the air.
        Freeze(FreezeAxes::None);
        Burst();
        Wound();
        Actor().PlayWinAnimation();
    }

private:
    void ThrowUp() {
        Effect(smokeEffectBlueprint, &Object(), Victim().Position());
        Victim().ApplyCharacterRagdoll(false);
        // All parts get the same velocity, so that he rises as a whole.
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
            if (part) part->SetVelocity(throwUpDirection);
    }
    void Freeze(FreezeAxes axes) {
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
            if (part) part->SetFrozen(axes);
    }

    float delayBeforeStart = 0, breakUpDelay = 0;
    Vector3 throwUpDirection{0};
    AssetLink smokeEffectBlueprint;
};
REGISTER(FatalityCrossbarArrow)
