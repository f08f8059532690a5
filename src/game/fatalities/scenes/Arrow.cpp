#include "game/fatalities/LastWord.h"

// He has fainted. Only now the apple comes down that was meant, and the next arrow doesn't miss it.
class FatalityArrow : public FatalityLastWord {
    FIELDS(FatalityArrow, FatalityLastWord, appleBlueprint, arrowBlueprint)
protected:
    Routine LastWord(CollisionInfo) override {
        constexpr float SKY = 700, DROP = 0.5f, SITS = 0.6f, FAR = 1000, FLIGHT = 0.2f, APPLE = 42,
                        SHAFT = 84;
        const Vector3 place(Remains().x, TopOfRemains(), 0);
        Ref<SceneObject> apple = Leave(appleBlueprint, place + Vector3(0, SKY, 0), away > 0);
        co_await MoveTo(apple, place, DROP, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        co_await Seconds(SITS);
        const Vector3 middle = place + Vector3(0, APPLE, 0);
        Ref<SceneObject> arrow = Leave(arrowBlueprint, middle - Vector3(away * FAR, -FAR / 5, 0));
        if (!arrow) co_return;
        arrow->SetAngle(AngleOf(Flat(middle - arrow->Position())));
        co_await MoveTo(arrow, middle - Normalized(middle - arrow->Position()) * SHAFT, FLIGHT, Ease::Linear);
        AudioManager::PlayAudioWithKey("bullseye");
        Effect(AssetLink("effects/HitSmall"), nullptr, middle);
        Shake(0.2f, 6);
    }

private:
    Ref<SceneObject> appleBlueprint, arrowBlueprint;
};
REGISTER(FatalityArrow)
