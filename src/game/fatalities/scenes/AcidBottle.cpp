#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// A puddle is left, and looks about. His hat comes down on it; now it knows who it is, and goes home.
class FatalityAcidBottle : public FatalityAcid {
    FIELDS(FatalityAcidBottle, FatalityAcid, puddleBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LOOK = 0.4f, PUPILS = 5, SKY = 200, SINK = 0.7f, WINGS = 580, CREEP = 2, WAVES = 7,
                        WAVE = 0.16f;
        static constexpr Vector3 ON_THE_EYES{-14, -16, 0};
        co_await FatalityAcid::Play(blow);
        Ref<SceneObject> puddle = Bring(puddleBlueprint, Floor());
        Unfold(puddle);
        Ref<SceneObject> hat = TakeFace();
        if (!puddle || !hat) co_return;
        hat->SetAngle(0);
        hat->SetPosition(puddle->Position() + ON_THE_EYES + Vector3(0, SKY, 0));
        Ref<Picture> eyes = puddle->Get<Picture>();
        for (float way : {-1.f, 1.f}) {
            eyes->MovePart("pupils", {way * PUPILS, 0});
            co_await Seconds(LOOK);
        }
        eyes->MovePart("pupils", {0, -PUPILS});
        co_await MoveTo(hat, puddle->Position() + ON_THE_EYES, SINK, Ease::InQuad);
        AudioManager::PlayAudioWithKey("water_splash");
        eyes->MovePart("pupils", {0, 0});
        eyes->ShowPart("lids", true);
        co_await Seconds(LOOK / 2);
        eyes->ShowPart("lids", false);
        co_await Seconds(LOOK);
        const float side = Towards(blow);
        eyes->MovePart("pupils", {side * PUPILS, 0});
        hat->SetParent(puddle);
        Tween::Run(puddle, CREEP, [puddle](float t) {
            const float wave = WAVE * std::sin(2 * PI * WAVES * t);
            puddle->SetLocalScale({1 + wave, 1 - wave, 1});
        }).SetEase(Ease::Linear);
        AudioManager::PlayAudioWithKey("candy_trident_bubbles");
        After(CREEP / 4, [this] { Curtain(); });
        co_await MoveTo(puddle, Floor(side * WINGS), CREEP, Ease::InQuad);
        AudioManager::StopAudioWithKey("candy_trident_bubbles", 0.3f);
    }

private:
    Ref<SceneObject> puddleBlueprint;
};
REGISTER(FatalityAcidBottle)
