#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The door lands on him, and stands. Somebody knocks, from inside.
class FatalityDoor : public FatalityLastWord {
    FIELDS(FatalityDoor, FatalityLastWord, doorBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WAITS = 0.5f, KNOCK = 0.2f, JUMP = 7;
        PutAway(blow);
        Ref<SceneObject> door = Leave(doorBlueprint, Remains());
        co_await Drop(door);
        KeepOnly({});
        co_await Seconds(WAITS);
        for (int knock = 0; knock < 3 && door; ++knock) {
            AudioManager::PlayAudioWithKey("weapon_hit_wood");
            Tween::To(
                door, KNOCK / 2, [door](Vector3 place) { door->SetPosition(place); }, door->Position(),
                door->Position() + Vector3(0, JUMP, 0))
                .Loops(2, true);
            co_await Seconds(KNOCK);
        }
    }

private:
    Ref<SceneObject> doorBlueprint;
};
REGISTER(FatalityDoor)
