#include "game/fatalities/Breaking.h"

// The dog fetches the victim's head like a ball, and brings it to the winner, to have it thrown again. The
// ball screams.
class FatalityDog : public FatalityBreak {
    FIELDS(FatalityDog, FatalityBreak, dogBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float LANDS = 0.35f, SNIFFS = 0.35f, BESIDE = 70, JAWS = 96, LOW = 4, LEAVES = 0.2f,
                        NEAR = 290;
        co_await FatalityBreak::Play(hit);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        if (!Head()) co_return;
        // The dog faces the shooter's side: it will carry the head there.
        Ref<SceneObject> dog = LeaveProp(dogBlueprint, hit.position, FlightSide(hit) > 0);
        HideWeapon(hit);
        if (!dog) co_return;
        Sounds::PlayAudioWithKey("dog_bark");
        const float ball = Head()->Position().x - Victim().Position().x;
        co_await MoveTo(dog, Floor(ball + FlightSide(hit) * BESIDE), LANDS, Ease::InQuad);
        co_await Seconds(SNIFFS);
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        const float chin = -puppet->BoneBounds(puppet->Bone("head")).min.y;
        AttachPart("head", dog, {JAWS, std::max(LOW, chin / dog->LocalScale().y), 0});
        if (Ref<RigidBody> held = BodyOf(Head())) held->Object().SetAngle(Victim().IsFlipped() ? 180 : 0);
        StartRoutine(WakeAndFaint());
        co_await Seconds(SNIFFS);
        Light(dog);
        EndSoon();
        co_await Seconds(LEAVES);
        Sounds::PlayAudioWithKey("dog_bark");
        co_await HopIntoView(dog, NEAR);
    }
    // Tears off his head, and throws it far enough for the dog to fetch it.
    void BreakFirst(const CollisionInfo& hit) override {
        constexpr float FAR = 170, HIGH = 430;
        Break(Head());
        if (Ref<RigidBody> ball = BodyOf(Head())) ball->SetVelocity({FlightSide(hit) * FAR, HIGH, 0});
    }

private:
    Ref<SceneObject> dogBlueprint;
};
REGISTER(FatalityDog)
