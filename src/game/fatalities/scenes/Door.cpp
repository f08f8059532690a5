#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The door lands on him, and stands. Somebody knocks, from inside. Oh. He would rather stay there.
class FatalityDoor : public FatalityLastWord {
    FIELDS(FatalityDoor, FatalityLastWord, doorBlueprint, doorwayBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WAITS = 0.4f, KNOCK = 0.2f, JUMP = 7, OPENS = 0.45f, AJAR = 0.28f, LOOKS = 0.8f,
                        SLAMS = 0.09f, SIZE = 1.25f, PICTURE = 340;
        static constexpr Vector3 FACE{-14, 96, 0};
        PutAway(blow);
        place = Remains();
        Frame(PICTURE, place);
        Ref<SceneObject> door = Leave(doorBlueprint, place);
        Light(door);
        co_await Drop(door);
        Ref<SceneObject> head = TakeHead();
        KeepOnly({});
        if (!door || !head) co_return;
        head->SetActive(false);
        co_await Seconds(WAITS);
        for (int knock = 0; knock < 3; ++knock) {
            AudioManager::PlayAudioWithKey("weapon_hit_wood");
            co_await Toss(door, door->Position(), JUMP, 0, KNOCK);
        }
        co_await Seconds(WAITS);
        Leave(doorwayBlueprint, place);
        head->SetActive(true);
        head->SetPosition(place + FACE);
        head->SetLocalScale(Vector3(SIZE));
        head->Get<Picture>()->SetOrder(INSIDE);
        AudioManager::PlayAudioWithKey("slingshot_fatality_door_creak");
        co_await Swing(door, AJAR, OPENS);
        co_await Seconds(LOOKS);
        co_await Swing(door, 1, SLAMS);
        head->SetActive(false);
        AudioManager::PlayAudioWithKey("weapon_ground_wood");
        Shake(0.2f, 7);
        co_await Seconds(WAITS);
    }

private:
    static constexpr int INSIDE = 59;  // between the dark and the door

    // On its hinges, until it looks so wide.
    Routine Swing(Ref<SceneObject> door, float wide, float seconds) {
        constexpr float HINGES = -105;
        const float now = door->LocalScale().x, size = door->LocalScale().y;
        Tween::Run(door, seconds, [=, place = place](float t) {
            const float width = Lerp(now / size, wide, t);
            door->SetLocalScale({size * width, size, 1});
            door->SetPosition(place + Vector3(HINGES * (1 - width), 0, 0));
        });
        co_await Seconds(seconds);
    }
    Ref<SceneObject> doorBlueprint, doorwayBlueprint;
    Vector3 place{0};  // where it stands
};
REGISTER(FatalityDoor)
