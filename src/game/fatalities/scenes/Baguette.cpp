#include "game/fatalities/LastWord.h"

// There are crumbs all over him. Two pigeons land, peck, and fly off, each with a piece of him.
class FatalityBaguette : public FatalityLastWord {
    FIELDS(FatalityBaguette, FatalityLastWord, pigeonBlueprint, crumbsBlueprint)
protected:
    Routine LastWord(CollisionInfo) override {
        constexpr float APART = 0.5f, MEAL = 1.5f;
        Effect(crumbsBlueprint, nullptr, Body()->Position());
        for (const std::string part : {"thigh_r", "head"}) {
            StartRoutine(Dine(part));
            co_await Seconds(APART);
        }
        co_await Seconds(MEAL);
    }

private:
    Routine Dine(std::string part) {
        constexpr float LANDING = 0.55f, PECK = 0.13f, AWAY = 1.3f;
        static constexpr Vector3 SKY{520, 620, 0}, CLAWS{0, -14, 0};
        Ref<BoneFollower> prey = Manager().GetUtilityBone(part);
        if (!prey) co_return;
        const float side = part == "head" ? -1 : 1;
        const Vector3 seat = prey->Position() + Vector3(0, 26, 0), sky = SKY * Vector3(side, 1, 1);
        Ref<SceneObject> bird = Bring(pigeonBlueprint, seat + sky, side > 0);
        if (!bird) co_return;
        co_await MoveTo(bird, seat, LANDING, Ease::OutQuad);
        for (int peck = 0; peck < 3; ++peck) {
            AudioManager::PlayAudioWithKey("weapon_hit_wood");
            co_await Turn(bird, -side * -28, PECK);
            co_await Turn(bird, 0, PECK);
        }
        TearOff(prey, Vector3(0));
        Carry(part, bird, CLAWS);
        co_await MoveTo(bird, seat + sky * Vector3(-1, 1, 1), AWAY, Ease::InQuad);
    }

    Ref<SceneObject> pigeonBlueprint;
    AssetLink crumbsBlueprint;
};
REGISTER(FatalityBaguette)
