#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// Acid turns the victim into a puddle. The puddle puts on his hat, so that everyone knows who it is, and
// creeps to the winner.
class FatalityAcidBottle : public FatalityAcid {
    FIELDS(FatalityAcidBottle, FatalityAcid, puddleBlueprint, eyesBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float LOOK = 0.18f, PUPILS = 5, ASIDE = 150, SKY = 260, FALLS = 0.4f, FLOWS = 0.25f,
                        LOW = -40, HIGH = 40, NEAR = 190, CREEP = 2.4f, WAVES = 8, WAVE = 0.16f;
        static constexpr Vector3 ON_THE_EYES{-6, 12, 0};
        co_await FatalityAcid::Play(hit);
        Ref<SceneObject> puddle = LeaveProp(puddleBlueprint, Floor());
        Unfold(puddle);
        // The eyes are a prop of their own, so that they are drawn in front of any hat or mask.
        Ref<SceneObject> hat = TakeFace(), gaze = LeaveProp(eyesBlueprint, Floor());
        if (!puddle || !hat || !gaze) co_return;
        Wear(puddle, gaze, {0, 0, 0}, 1);
        hat->SetAngle(0);
        const float side = FlightSide(hit);
        const Vector3 there = Floor(side * ASIDE);
        hat->SetPosition(there + Vector3(0, SKY, 0));
        StartRoutine(MoveTo(hat, there + Vector3(0, LOW, 0), FALLS, Ease::InQuad));
        After(FALLS, [] { Sounds::PlayAudioWithKey("weapon_ground_paper"); });
        Ref<Picture> eyes = gaze->Get<Picture>();
        for (float way : {-side, side}) {
            eyes->MovePart("pupils", {way * PUPILS, 0});
            co_await Seconds(LOOK);
        }
        co_await MoveTo(puddle, there, FLOWS);
        co_await Toss(hat, there + ON_THE_EYES, HIGH, 0, LOOK);
        Sounds::PlayAudioWithKey("water_splash");
        eyes->MovePart("pupils", {0, 0});
        eyes->ShowPart("lids", true);
        co_await Seconds(LOOK / 2);
        eyes->ShowPart("lids", false);
        eyes->MovePart("pupils", {-side * PUPILS, 0});
        co_await Seconds(LOOK);
        hat->SetParent(puddle);
        Tween::Run(puddle, CREEP, [puddle](float t) {
            const float wave = WAVE * std::sin(2 * PI * WAVES * t);
            puddle->SetLocalScale({1 + wave, 1 - wave, 1});
        }).SetEase(Ease::Linear);
        PlayLoop("candy_trident_bubbles");
        EndSoon();
        co_await MoveTo(puddle, PositionInView(NEAR), CREEP);
    }

private:
    Ref<SceneObject> puddleBlueprint, eyesBlueprint;
};
REGISTER(FatalityAcidBottle)
