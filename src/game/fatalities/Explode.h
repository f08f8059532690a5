#pragma once
// The victim bursts. Only his smoking boots stay where he stood, until they tip over one after the other.

#include "game/fatalities/FatalityBase.h"

class FatalityExplode : public FatalityBase {
    FIELDS(FatalityExplode, FatalityBase, isExplodeCollidedObject, smoulderEffectBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float DRIFT = 200;
        const float away = FlightSide(hit);  // the parts fly this way, or they would land on the boots
        PlayDrum();
        Burst();
        Push({away * DRIFT, 0, 0});
        const std::vector<Ref<RigidBody>> boots = LeaveBoots();
        for (const Ref<RigidBody>& boot : boots) Effect(smoulderEffectBlueprint, &Object(), boot->Position());
        for (const Ref<BoneFollower>& bone :
             isExplodeCollidedObject ? std::vector{HitBone(hit)} : std::vector{Body(), Head()})
            Gore(bone, Normalized(Vector3(away, 1, 0)));
        Wound();
        if (TryCallStagehand()) {
            constexpr float COMES_DOWN = 0.9f;
            StartRoutine(Topple(boots));
            co_await Seconds(COMES_DOWN);
            co_return co_await PlayStagehand(hit);
        }
        co_await AnimateBoots(hit, boots);
    }
    // What the boots do after the explosion.
    virtual Routine AnimateBoots(CollisionInfo, std::vector<Ref<RigidBody>> boots) {
        return Topple(std::move(boots));
    }

private:
    bool isExplodeCollidedObject = true;  // true: gore from the part that was hit; false: from body and head
    AssetLink smoulderEffectBlueprint;    // smoke from the boots
};
