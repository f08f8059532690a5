/*
 * Sends four ducks, one after another, each to fetch one body part. LastWord only starts the
 * FetchPart routines and waits a fixed time, so ducks can still be walking when it returns. Waddle
 * does the walking both ways.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// Old bread attracts ducks. A mother and her children come for the crumbs, and carry off the victim instead,
// piece by piece.
class FatalityBaguette : public FatalityLastWord {
    FIELDS(FatalityBaguette, FatalityLastWord, duckBlueprint, crumbsBlueprint)
protected:
    Routine LastWord(CollisionInfo) override {
        constexpr float WAITS = 0.24f, MEAL = 1.1f;
        Effect(crumbsBlueprint, nullptr, Body()->Position());
        float ahead = 3;
        for (const std::string part : {"head", "arm_r", "thigh_r", "arm_l"}) {
            // Ducks that start earlier walk farther: 745, 650, 555 and 460 units past the remains,
            // which keeps them apart at the end.
            StartRoutine(FetchPart(part, ahead--));
            co_await Seconds(WAITS);
        }
        co_await Seconds(MEAL);
    }

private:
    // Takes the name by value, because the routine outlives the loop variable it came from.
    Routine FetchPart(std::string part, float ahead) {
        constexpr float OFFSCREEN = 460, LENGTH = 95, MOTHER = 1.7f, CHILD = 1.05f, NECK = 34, PECK = 0.09f,
                        LEAN = 30;
        static constexpr Vector3 BEAK{52, 52, 0};
        Ref<BoneFollower> prey = Bone(part);
        Ref<SceneObject> duck =
            LeaveProp(duckBlueprint, Remains() + Vector3(away * OFFSCREEN, 0, 0), away > 0);
        if (!duck || !prey) co_return;
        const float size = part == "head" ? MOTHER : CHILD;
        duck->SetLocalScale(duck->LocalScale() * Vector3(size, size, 1));
        // Stops short of the part on the side the duck came from, 58 units for the mother and 36
        // for a child.
        co_await Waddle(duck, prey->Position().x + away * NECK * size);
        Sounds::Play("duck_quack", {.pitch = MOTHER / size, .place = duck->Position()});
        for (int peck = 0; peck < 2; ++peck) {
            Sounds::PlayAudioWithKey("weapon_hit_wood", 0.5f);
            co_await Turn(duck, away * LEAN, PECK);
            co_await Turn(duck, 0, PECK);
        }
        Sounds::PlayAudioWithKey("fatality_rip");
        AttachPart(part, duck, BEAK);
        co_await Waddle(duck, Remains().x - away * (OFFSCREEN + LENGTH * ahead));
    }
    // The duck walks to `x`, swaying from one foot to the other.
    Routine Waddle(Ref<SceneObject> duck, float x) {
        constexpr float SPEED = 430, STEP = 46, ROLL = 7, HEIGHT = 5;
        const float from = duck->Position().x, seconds = std::abs(x - from) / SPEED;
        Tween::Run(duck, seconds, [=, this](float t) {
            // Half a sine wave for each STEP walked. After 23 units it is 1, after 69 it is -1:
            // the duck is 5 units up both times, but tilted to opposite sides.
            const float step = std::sin(PI * std::abs(x - from) * t / STEP);
            duck->SetPosition(FloorAt(from + (x - from) * t) + Vector3(0, HEIGHT * std::abs(step), 0));
            duck->SetLocalAngle(ROLL * step);
        }).SetEase(Ease::Linear);
        co_await Seconds(seconds);
    }

    Ref<SceneObject> duckBlueprint;
    AssetLink crumbsBlueprint;
};
REGISTER(FatalityBaguette)
