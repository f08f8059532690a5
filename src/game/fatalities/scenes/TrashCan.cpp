/*
 * Drops a bin upside down over what is left of the victim, clears the remains away under it, and
 * turns it upright again. LastWord then hands the head, hidden since the bin came down, to Spit,
 * which fits it to the fishbones and throws both out. Bang and Shudder supply the knocks and the
 * rattling. The place of the remains is read once at the start, and the bin and the bones are
 * placed relative to it.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The bin swallows the victim, and spits out what it can't eat: fishbones, with his head on them.
class FatalityTrashCan : public FatalityLastWord {
    FIELDS(FatalityTrashCan, FatalityLastWord, canBlueprint, bonesBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float SKY = 700, TALL = 170, FALLS = 0.35f, RATTLES = 0.5f, OVER = 200, LEAPS = 0.35f,
                        FULL = 0.2f;
        const Vector3 place = Remains();
        Ref<SceneObject> can = LeaveProp(canBlueprint, place + Vector3(0, SKY, 0));
        if (!can) co_return;
        HideWeapon(hit);
        Light(can);
        can->SetAngle(180);
        // Upside down, the bin has its origin at the upper end, so it rests TALL above the ground.
        // The later toss of half a turn sets it upright, with the origin at the place itself.
        co_await MoveTo(can, place + Vector3(0, TALL, 0), FALLS, Ease::InQuad);
        Bang(place);
        Ref<SceneObject> head = TakeHead();
        if (head) head->SetActive(false);
        KeepOnly({});
        Shudder(can, RATTLES);
        co_await Seconds(RATTLES);
        co_await Toss(can, place, OVER, -away * 0.5f, LEAPS);
        Bang(place);
        co_await Seconds(FULL);
        co_await Spit(head, place);
    }

private:
    Routine Spit(Ref<SceneObject> head, Vector3 place) {
        constexpr float MOUTH = 170, ASIDE = 210, VIEW_HEIGHT = 380, ARC = 130, SECONDS = 0.5f, LOW = 50,
                        SIZE = 0.26f, FLAP = 12, WAGS = 3;
        static constexpr Vector3 NECK{17, -4, 0};
        Ref<SceneObject> bones = LeaveProp(bonesBlueprint, place + Vector3(0, MOUTH, 0), away > 0);
        if (!bones || !head) co_return;
        Frame(VIEW_HEIGHT, place - Vector3(away * ASIDE / 2, 0, 0));
        Light(bones);
        head->SetActive(true);
        Wear(bones, head, NECK, SIZE);
        Sounds::PlayAudioWithKey("belch");
        co_await Toss(bones, place + Vector3(-away * ASIDE, LOW, 0), ARC, away, SECONDS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Wag(bones, 0, FLAP, WAGS);
    }
    void Bang(Vector3 place) {
        Sounds::PlayAudioWithKey("trash_can_ground_hit_2");
        Effect("effects/Dust", place);
        Shake(0.25f, 8);
    }
    void Shudder(const Ref<SceneObject>& can, float seconds) {
        constexpr float LEAN = 9, TIMES = 7;
        const float angle = can->Angle();
        Tween::Run(can, seconds, [=](float t) {
            // Seven swings that fade out: a quarter of the way through, the lean is -9 * 0.75 =
            // -6.75 degrees. At t = 1 it is zero, so the bin is back at its starting angle.
            can->SetAngle(angle + LEAN * std::sin(2 * PI * TIMES * t) * (1 - t));
        }).SetEase(Ease::Linear);
    }
    Ref<SceneObject> canBlueprint, bonesBlueprint;
};
REGISTER(FatalityTrashCan)
