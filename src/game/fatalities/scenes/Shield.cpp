/*
 * Plays one awaited chain, from the falling dish to the opened lid, with two strands started
 * beside it: a timed callback that lays head and apple on the dish, and a routine that drops the
 * cutlery. All of them work from the one place taken at the start.
 */
#include "game/fatalities/LastWord.h"

// The shield is the lid of a dish. Dinner is served: the victim, with an apple in his mouth. Knife and fork
// can hardly wait.
class FatalityShield : public FatalityLastWord {
    FIELDS(FatalityShield, FatalityLastWord, dishBlueprint, appleBlueprint, cutlery)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float SKY = 800, COOKS = 0.4f, HEAD_SIZE = 0.9f, APPLE_SIZE = 0.4f, UNCOVERED = 0.25f;
        const Vector3 place = Remains(), chin(-6, 18, 0), mouth(24, 26, 0);
        Ref<SceneObject> dish = LeaveProp(dishBlueprint, place + Vector3(0, SKY, 0));
        if (!dish) co_return;
        HideWeapon(hit);
        co_await Land(dish, place);
        HideBody();
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        co_await Seconds(COOKS);
        Sounds::PlayAudioWithKey("chest_open");
        Ref<Skeleton> lid = dish->GetBelow<Skeleton>();
        // Fires 0.25 s after this line, while the lid is already moving, so the head isn't seen
        // popping into a closed dish. The captures are copies, as the callback runs later.
        After(UNCOVERED, [=, this] {
            Wear(dish, TakeHead(), chin, HEAD_SIZE);
            Wear(dish, LeaveProp(appleBlueprint, place), mouth, APPLE_SIZE);
        });
        // Started, not awaited: its 0.6 s wait runs alongside the lid's animation.
        StartRoutine(LayTheTable(place));
        co_await PlayAnimation(lid, "open");
        lid->Play(0, "served", true);
    }

private:
    Routine LayTheTable(Vector3 place) {
        constexpr float UNTIL_SEEN = 0.6f, SKY = 600, FALLS = 0.18f, ASIDE = 185;
        co_await Seconds(UNTIL_SEEN);
        EndSoon();
        float side = -1;  // forks go to the left
        for (const Ref<SceneObject>& piece : cutlery) {
            const Vector3 beside = place + Vector3(side * ASIDE, 0, 0);
            co_await MoveTo(LeaveProp(piece, beside + Vector3(0, SKY, 0)), beside, FALLS, Ease::InQuad);
            Sounds::PlayAudioWithKey("weapon_ground_pierce");
            Effect("effects/Dust", beside);
            Shake(FALLS, 8);
            // Pieces land at x -185, +185, then -185 again, each after the last.
            side = -side;
        }
    }

    Ref<SceneObject> dishBlueprint, appleBlueprint;
    std::vector<Ref<SceneObject>> cutlery;
};
REGISTER(FatalityShield)
