#include "game/fatalities/Elements.h"

// He has danced until he was a heap of ash. Somebody liked it: a coin for the dancer.
class FatalityMolotov : public FatalityFire {
    FIELDS(FatalityMolotov, FatalityFire, ashBlueprint, coinBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LOOKS_ABOUT = 0.35f, LOOK = 4, SKY = 620, DROP = 0.55f, BESIDE = 52, TOUCHED = 0.7f;
        co_await FatalityFire::Play(blow);
        Ref<SceneObject> heap = Leave(ashBlueprint, Floor());
        Unfold(heap);
        ComeCloser();
        if (!heap) co_return;
        Ref<Picture> ash = heap->Get<Picture>();
        for (float way : {-1.f, 1.f, 0.f}) {
            co_await Seconds(LOOKS_ABOUT);
            ash->MovePart("pupils", {way * LOOK, 0});
        }
        ash->MovePart("pupils", {LOOK / 2, LOOK});
        Ref<SceneObject> coin = Leave(coinBlueprint, Floor(BESIDE) + Vector3(0, SKY, 0));
        co_await MoveTo(coin, Floor(BESIDE), DROP, Ease::InQuad);
        AudioManager::PlayAudioWithKey("coins_get_little");
        ash->MovePart("pupils", {LOOK, -LOOK});
        co_await Seconds(TOUCHED);
        ash->ShowPart("lids", true);
        Curtain();
    }

private:
    Ref<SceneObject> ashBlueprint, coinBlueprint;
};
REGISTER(FatalityMolotov)
