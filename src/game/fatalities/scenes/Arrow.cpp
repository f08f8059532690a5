#include "game/fatalities/LastWord.h"

// He has fainted. Only now the apple comes down that was meant. It finds its place, and is the only one who
// doesn't know the story. But there are more apples, and somebody else has a head.
class FatalityArrow : public FatalityLastWord {
    FIELDS(FatalityArrow, FatalityLastWord, appleBlueprint, arrowBlueprint)
protected:
    Routine LastWord(CollisionInfo) override {
        constexpr float TUMBLES = 1, SKY = 700, DROP = 0.45f, CHEEK = 24, SITS = 0.5f, FAR = 1000,
                        FLIGHT = 0.16f, APPLE = 42, SHAFT = 84, INTO_HAT = 12;
        if (!BodyOf(Head())) co_return;
        co_await ComeToRest(TUMBLES, Head());
        const Vector3 place = BodyOf(Head())->CenterOfMass() + Vector3(0, CHEEK, 0);
        Ref<SceneObject> apple = Leave(appleBlueprint, place + Vector3(0, SKY, 0), away > 0);
        co_await MoveTo(apple, place, DROP, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        co_await Seconds(SITS);
        const Vector3 middle = place + Vector3(0, APPLE, 0);
        Ref<SceneObject> arrow = Leave(arrowBlueprint, middle - Vector3(away * FAR, -FAR / 5, 0));
        if (!arrow) co_return;
        Curtain();
        arrow->SetAngle(AngleOf(Flat(middle - arrow->Position())));
        co_await MoveTo(arrow, middle - Normalized(middle - arrow->Position()) * SHAFT, FLIGHT, Ease::Linear);
        AudioManager::PlayAudioWithKey("bullseye");
        Effect("effects/HitSmall", middle);
        Shake(0.2f, 6);
        CrownWinner(Leave(appleBlueprint, place), INTO_HAT);
    }

private:
    Ref<SceneObject> appleBlueprint, arrowBlueprint;
};
REGISTER(FatalityArrow)
