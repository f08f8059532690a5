#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// It flies on. He shows the shooter what he thinks of that, and it comes back from the other side. It always
// comes back, whatever it has taken along.
class FatalityBoomerang : public FatalityBase {
    FIELDS(FatalityBoomerang, FatalityBase, boomerangBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float THINKS = 0.7f, RETURNS = 0.6f;  // seconds
        constexpr float FAR = 900, TURNS = 4, SIZE = 1.7f, HEAD = 0.8f, AWAY = 0.1f;
        Announce();
        Pose("taunt");
        co_await Seconds(THINKS);
        const Vector3 behind(Actor().Position().x < Victim().Position().x ? FAR : -FAR, FAR / 4, 0);
        Ref<SceneObject> boomerang = Leave(boomerangBlueprint, Body()->Position() + behind);
        if (boomerang) {
            boomerang->SetLocalScale(SIZE);
            Tween::Run(boomerang, 2 * RETURNS, [=, to = Body()->Position()](float t) {
                boomerang->SetPosition(to + behind * (1 - 2 * t));
                boomerang->SetAngle(360 * TURNS * t);
            }).SetEase(Ease::Linear);
        }
        AudioManager::PlayAudioWithKey("boomerang_activation_flying");
        co_await Seconds(RETURNS);
        if (!Victim().IsFinishHim) co_return;
        BurstOpen();
        Shake(0.5f, 10);
        if (IsOldJoke()) {
            co_await Seconds(RETURNS);
            co_return co_await StagehandsWord(blow);
        }
        Ref<SceneObject> head = TakeHead();
        KeepOnly({"arm_l", "arm_r", "thigh_l", "thigh_r"});
        Wear(boomerang, head, {0, 0, 0}, HEAD);
        co_await Seconds(RETURNS + AWAY);
        if (boomerang) co_await BringBack(boomerang, head, behind.x > 0 ? -FAR : FAR);
    }

private:
    // Twice over him, ever lower, and it puts him down.
    Routine BringBack(Ref<SceneObject> boomerang, Ref<SceneObject> head, float from) {
        constexpr float HEIGHT = 420, HIGH = 300, LOW = 150, PASS = 0.75f, PROUD = 0.1f, UP = 44;
        constexpr int SPINS = 3;
        Frame(HEIGHT);
        AudioManager::PlayAudioWithKey("boomerang_activation_flying");
        for (float side : {1.f, -1.f}) {
            boomerang->SetPosition(Floor(side * from) + Vector3(0, side > 0 ? HIGH : LOW, 0));
            const Vector3 there = Floor(side > 0 ? -from : 0) + Vector3(0, side > 0 ? HIGH : UP, 0);
            co_await Toss(boomerang, there, 0, side * SPINS, PASS);
        }
        boomerang->SetAngle(0);
        AudioManager::PlayAudioWithKey("weapon_ground_wood");
        Effect(AssetLink("effects/Dust"), nullptr, Floor());
        Shake(0.2f, 6);
        if (head) {
            head->SetParent(boomerang->Parent());
            head->SetAngle(0);
        }
        co_await Seconds(PROUD);
        Curtain();
    }

    Ref<SceneObject> boomerangBlueprint;
};
REGISTER(FatalityBoomerang)
