#include "game/fatalities/LastWord.h"

// The good lid is for the good dish. Dinner is served.
class FatalityShield : public FatalityLastWord {
    FIELDS(FatalityShield, FatalityLastWord, dishBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float SKY = 800, COOKS = 0.8f, FACE = 0.8f, UNCOVERED = 0.25f, SEEN = 0.4f;
        const Vector3 place = Remains(), hat(0, 54, 0);
        Ref<SceneObject> dish = Leave(dishBlueprint, place + Vector3(0, SKY, 0));
        if (!dish) co_return;
        co_await Land(dish, place);
        PutAway(blow);
        HideBody();
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        co_await Seconds(COOKS);
        AudioManager::PlayAudioWithKey("chest_open");
        Ref<Skeleton> lid = dish->GetBelow<Skeleton>();
        After(UNCOVERED, [=, this] { Disguise(dish, hat, FACE); });
        After(SEEN, [this] { Curtain(); });
        co_await Act(lid, "open");
        lid->Play(0, "served", true);
    }

private:
    Ref<SceneObject> dishBlueprint;
};
REGISTER(FatalityShield)
