#include "game/fatalities/LastWord.h"

// His hat burns nicely. That calls for marshmallows.
class FatalityMarshmallow : public FatalityLastWord {
    FIELDS(FatalityMarshmallow, FatalityLastWord, fireBlueprint, guestBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float CATCHES = 0.6f, BETWEEN = 0.35f, ENJOYS = 1.2f;
        const Vector3 fire(Remains().x, TopOfRemains() - 14, 0);
        PutAway(blow);
        AudioManager::PlayAudioWithKey("fire_start");
        Effect(fireBlueprint, nullptr, fire);  // it goes on burning
        co_await Seconds(CATCHES);
        for (float side : {-1.f, 1.f, 0.1f}) {
            StartRoutine(Roast(fire, side));
            co_await Seconds(BETWEEN);
        }
        co_await Seconds(ENJOYS);
    }

private:
    // On its stick, out of the wings and over the flame, where it turns.
    Routine Roast(Vector3 fire, float side) {
        constexpr float WINGS = 560, HEIGHT = 95, NEAR = 115, ARRIVES = 0.5f, TURNS = 0.5f, LEAN = 16;
        const Vector3 place = fire + Vector3(side * NEAR, HEIGHT + 80 * (1 - std::abs(side)), 0);
        Ref<SceneObject> guest =
            Leave(guestBlueprint, place + Vector3(side < 0 ? -WINGS : WINGS, 60, 0), side > 0);
        co_await MoveTo(guest, place, ARRIVES, Ease::OutBack);
        AudioManager::PlayAudioWithKey("character_woman_cheer");
        for (float lean = LEAN;; lean = -lean) co_await Turn(guest, lean, TURNS);
    }
    AssetLink fireBlueprint;
    Ref<SceneObject> guestBlueprint;
};
REGISTER(FatalityMarshmallow)
