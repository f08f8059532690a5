#include "game/fatalities/LastWord.h"

// A dog brings the stick back, drops it on him, and turns round: once more!
class FatalityStick : public FatalityLastWord {
    FIELDS(FatalityStick, FatalityLastWord, dogBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WINGS = 620, BESIDE = 190, SITS = 0.35f, PICTURE = 380, BEGS = 44, LEAPS = 0.26f;
        Ref<SceneObject> dog = Leave(dogBlueprint, Remains() - Vector3(away * WINGS, 0, 0), away < 0);
        PutAway(blow);
        const Vector3 between = Remains() - Vector3(away * BESIDE / 2, 0, 0);
        Frame(PICTURE, between);
        Ref<SceneObject> middle = Own(Scene::Create("Middle", &Manager().GetLevel()->Object()));
        middle->SetPosition(between);
        Light(middle);
        StartRoutine(Wake());
        co_await Hop(dog, WINGS - BESIDE);
        if (Ref<SceneObject> stick = dog ? dog->Find("Thing") : nullptr) {
            stick->SetParent(dog->Parent());
            stick->Add<RigidBody>()->SetVelocity({away * 60, 160, 0});
        }
        co_await Seconds(SITS);
        TurnRound(dog);
        Curtain();
        for (int leap = 0; leap < 2 && dog; ++leap) {
            AudioManager::PlayAudioWithKey("nyan_cat_create_1");
            co_await Toss(dog, dog->Position(), BEGS, 0, LEAPS);
        }
    }

private:
    Ref<SceneObject> dogBlueprint;
};
REGISTER(FatalityStick)
