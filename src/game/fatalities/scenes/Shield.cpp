#include "game/fatalities/LastWord.h"

// The good lid is for the good dish. Dinner is served, with an apple in its mouth.
class FatalityShield : public FatalityLastWord {
    FIELDS(FatalityShield, FatalityLastWord, dishBlueprint, appleBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float SKY = 800, COOKS = 0.8f, HEAD = 0.9f, APPLE = 0.4f, UNCOVERED = 0.25f, SEEN = 0.4f;
        const Vector3 place = Remains(), chin(-6, 18, 0), mouth(24, 26, 0);
        Ref<SceneObject> dish = Leave(dishBlueprint, place + Vector3(0, SKY, 0));
        if (!dish) co_return;
        co_await Land(dish, place);
        PutAway(blow);
        HideBody();
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        co_await Seconds(COOKS);
        AudioManager::PlayAudioWithKey("chest_open");
        Ref<Skeleton> lid = dish->GetBelow<Skeleton>();
        After(UNCOVERED, [=, this] {
            Wear(dish, TakeHead(), chin, HEAD);
            Wear(dish, Leave(appleBlueprint, place), mouth, APPLE);
        });
        After(SEEN, [this] { Curtain(); });
        co_await Act(lid, "open");
        lid->Play(0, "served", true);
    }

private:
    Ref<SceneObject> dishBlueprint, appleBlueprint;
};
REGISTER(FatalityShield)
