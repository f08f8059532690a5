#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The door lands on him, and stands. Somebody knocks, from inside. Oh. He slams it. Now he has no door.
class FatalityDoor : public FatalityLastWord {
    FIELDS(FatalityDoor, FatalityLastWord, doorBlueprint, doorwayBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WAITS = 0.25f, KNOCK = 0.16f, JUMP = 14, OPENS = 0.3f, AJAR = 0.28f, LOOKS = 0.65f,
                        SLAMS = 0.09f, SIZE = 1.25f, PICTURE = 340, STARES = 0.4f;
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
        AudioManager::PlayAudioWithKey("weapon_ground_wood");
        Shake(0.2f, 9);
        co_await Seconds(WAITS);
        co_await FallOut(door);
        co_await Seconds(STARES);
        Curtain();
        for (int side = 0; side < 2; ++side) {  // has anybody seen that?
            TurnRound(head);
            co_await Seconds(STARES);
        }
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
    // Off its hinges, towards us.
    Routine FallOut(Ref<SceneObject> door) {
        constexpr float FALLS = 0.4f, FLAT = 0.14f, NEARER = 16;
        const Vector3 size = door->LocalScale();
        AudioManager::PlayAudioWithKey("slingshot_fatality_door_creak");
        Tween::Run(door, FALLS, [=, place = place](float t) {
            door->SetLocalScale({size.x, size.y * Lerp(1, FLAT, t), 1});
            door->SetPosition(place - Vector3(0, NEARER * t, 0));
        }).SetEase(Ease::InQuad);
        co_await Seconds(FALLS);
        Thud(place);
    }
    Ref<SceneObject> doorBlueprint, doorwayBlueprint;
    Vector3 place{0};  // where it stands
};
REGISTER(FatalityDoor)
