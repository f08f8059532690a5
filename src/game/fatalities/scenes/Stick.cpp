/*
 * Brings a dog in from out of view, lets the victim's cut-out arm throw its stick, and sends the
 * dog after it. LastWord leads the dog and waits for Throw, which returns while the stick is still
 * in the air, so the chase starts during the flight. Positions are measured from the remains, with
 * the sign of away choosing the side.
 */
#include "game/fatalities/LastWord.h"

// A dog brings the stick back, to have it thrown again. The victim may be dead, but his arm can't say no to a
// dog.
class FatalityStick : public FatalityLastWord {
    FIELDS(FatalityStick, FatalityLastWord, dogBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float OFFSCREEN = 640, BESIDE = 300, VIEW_HEIGHT = 340, HOP = 44, LEAPS = 0.26f;
        Ref<SceneObject> dog = LeaveProp(dogBlueprint, Remains() - Vector3(away * OFFSCREEN, 0, 0), away < 0);
        HideWeapon(hit);
        const Vector3 between = Remains() - Vector3(away * BESIDE / 2, 0, 0);
        Frame(VIEW_HEIGHT, between);
        // An empty object halfway between dog and victim, so that Light has something to aim at
        // that covers both.
        Ref<SceneObject> middle = Own(Scene::Create("Middle", Stage()));
        middle->SetPosition(between);
        Light(middle);
        co_await Hop(dog, OFFSCREEN - BESIDE);
        if (!dog) co_return;
        Sounds::PlayAudioWithKey("dog_bark");
        co_await Toss(dog, dog->Position(), HOP, 0, LEAPS);
        co_await Throw(dog->Find("Thing"));
        Sounds::PlayAudioWithKey("dog_bark");
        StartRoutine(HopIntoView(dog, NEAR + NOSE));
    }

private:
    static constexpr float NEAR = 110, NOSE = 170;  // from the winner to the stick; from there to the dog
    Routine Throw(Ref<SceneObject> stick) {
        constexpr float RISES = 0.2f, DEEP = 14, SIZE = 1.5f, REACH = 105, SWINGS = 0.14f, BACK = 50,
                        HIGH = 190, FLIES = 0.7f;
        Ref<SceneObject> arm = CutOut("arm_r");
        if (!stick || !arm) co_return;
        const Vector3 shoulder(Remains().x, TopOfRemains() - DEEP, 0);
        arm->SetLocalScale(arm->LocalScale() * SIZE);
        arm->SetPosition(shoulder);
        co_await PointTipTo(arm, 90, RISES);
        // The stick was a part of the dog. Under the arm's parent it no longer moves along with
        // the dog.
        stick->SetParent(arm->Parent());
        co_await Toss(stick, shoulder + Vector3(0, REACH, 0), REACH / 2, 0, RISES);
        // Draws back before the throw: with away = 1 the arm goes from 90 to 40 degrees, then
        // swings through to 140.
        co_await PointTipTo(arm, 90 - away * BACK, SWINGS);
        StartRoutine(Toss(stick, PositionInView(NEAR), HIGH, away * 2, FLIES));
        Sounds::PlayAudioWithKey("weapon_whoosh");
        EndSoon();
        co_await PointTipTo(arm, 90 + away * BACK, SWINGS);
    }
    Ref<SceneObject> dogBlueprint;
};
REGISTER(FatalityStick)
