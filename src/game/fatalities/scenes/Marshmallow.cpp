#include "game/fatalities/LastWord.h"

// The victim burns. Two hands roast marshmallows over the fire, and a third one his head.
class FatalityMarshmallow : public FatalityLastWord {
    FIELDS(FatalityMarshmallow, FatalityLastWord, fireBlueprint, guestBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float CATCHES = 0.35f, BETWEEN = 0.25f, ENJOYS = 0.6f;
        const Vector3 fire(Remains().x, TopOfRemains() - 14, 0);
        HideWeapon(hit);
        Sounds::PlayAudioWithKey("fire_start");
        Effect(fireBlueprint, nullptr, fire);  // burns on after the scene
        co_await Seconds(CATCHES);
        for (float side : {-1.f, 1.f}) {
            StartRoutine(Roast(BringHand(fire, side), fire + Vector3(side * NEAR, HEIGHT, 0)));
            co_await Seconds(BETWEEN);
        }
        co_await Skewer(fire);
        co_await Seconds(ENJOYS);
    }

private:
    static constexpr float HEIGHT = 95, NEAR = 210, ARRIVES = 0.4f;  // above the fire; beside it; seconds

    // Adds a hand with a stick, still hidden in the ground.
    Ref<SceneObject> BringHand(Vector3 fire, float side) {
        constexpr float BELOW = 260;
        return LeaveProp(guestBlueprint, {fire.x + side * NEAR, fire.y - BELOW, 0}, side > 0);
    }
    // The hand rises to that place above the fire, and turns its stick there for the rest of the scene.
    Routine Roast(Ref<SceneObject> guest, Vector3 place) {
        constexpr float TURNS = 0.4f, LEAN = 8;
        if (!guest) co_return;
        co_await MoveTo(guest, place, ARRIVES, Ease::OutBack);
        Sounds::PlayAudioWithKey("character_woman_cheer");
        for (float lean = LEAN;; lean = -lean) co_await Turn(guest->Find("Stick"), lean, TURNS);
    }
    Routine Skewer(Vector3 fire) {
        constexpr float SIZE = 0.5f, ABOVE = 95, DIPS = 0.16f, OVER = 60;
        static constexpr Vector3 TIP{59, 2, 0};
        Ref<SceneObject> guest = BringHand(fire, 1);
        if (!guest || !Head()) co_return;
        Ref<SceneObject> stick = guest->Find("Stick");
        Ref<Skeleton> puppet = stick->GetBelow<Skeleton>();
        puppet->HideSlot(puppet->Slot("base_2"));
        const Vector3 reach = guest->Position() - stick->PointToWorld(TIP), head = Head()->Position() + reach;
        co_await MoveTo(guest, head + Vector3(0, ABOVE, 0), ARRIVES, Ease::OutQuad);
        co_await MoveTo(guest, head, DIPS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Shake(DIPS, 6);
        Wear(stick, TakeHead(), TIP, SIZE);
        StartRoutine(Roast(guest, fire + reach + Vector3(0, HEIGHT + OVER, 0)));
        co_await Seconds(ARRIVES);
    }
    AssetLink fireBlueprint;
    Ref<SceneObject> guestBlueprint;
};
REGISTER(FatalityMarshmallow)
