#include "engine/tween/Tween.h"
#include "game/fatalities/Breaking.h"

// The dog has found a ball to fetch. It screams. The dog brings it back to whoever has thrown: again!
class FatalityDog : public FatalityBreak {
    FIELDS(FatalityDog, FatalityBreak, dogBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LANDS = 0.35f, SNIFFS = 0.35f, BESIDE = 70, LEAVES = 0.35f;
        static constexpr Vector3 JAWS{96, 4, 0};
        co_await FatalityBreak::Play(blow);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        if (!Head()) co_return;
        // Home is where it was thrown from.
        Ref<SceneObject> dog = Leave(dogBlueprint, blow.position, Towards(blow) > 0);
        PutAway(blow);
        if (!dog) co_return;
        AudioManager::PlayAudioWithKey("nyan_cat_create_1");
        const float ball = Head()->Position().x - Victim().Position().x;
        co_await MoveTo(dog, Floor(ball + Towards(blow) * BESIDE), LANDS, Ease::InQuad);
        co_await Seconds(SNIFFS);
        Carry("head", dog, JAWS);
        if (Ref<RigidBody> held = BodyOf(Head())) held->Object().SetAngle(Victim().IsFlipped() ? 180 : 0);
        StartRoutine(Wake());
        co_await Seconds(SNIFFS);
        Light(dog);
        Curtain();
        co_await Seconds(LEAVES);
        BringBack(dog);
    }
    // A good way off: it wants to be fetched.
    void BreakFirst(const CollisionInfo& blow) override {
        constexpr float FAR = 170, HIGH = 430;
        Break(Head());
        if (Ref<RigidBody> ball = BodyOf(Head())) ball->SetVelocity({Towards(blow) * FAR, HIGH, 0});
    }

private:
    // A tween, no routine: it arrives together with the picture of the winner.
    void BringBack(const Ref<SceneObject>& dog) {
        constexpr float BESIDE = 290, SPEED = 1100, LENGTH = 130, HEIGHT = 45, HAPPY = 0.3f;
        const Vector3 from = dog->Position();
        const float winner = Actor().Position().x, side = from.x < winner ? -1 : 1;
        const Vector3 to = FloorAt(winner + side * BESIDE);
        const float way = std::abs(to.x - from.x), hops = std::ceil(way / LENGTH);
        AudioManager::PlayAudioWithKey("nyan_cat_create_1");
        auto hop = [dog, from, to](float way, float hops, float t) {
            dog->SetPosition(from + (to - from) * way +
                             Vector3(0, HEIGHT * std::abs(std::sin(PI * hops * t)), 0));
        };
        Tween::Run(dog, way / SPEED, [=](float t) { hop(t, hops, t); }).SetEase(Ease::Linear).OnComplete([=] {
            Tween::Run(dog, HAPPY, [=](float t) { hop(1, 1, t); }).SetEase(Ease::Linear).Loops(-1);
        });
    }
    Ref<SceneObject> dogBlueprint;
};
REGISTER(FatalityDog)
