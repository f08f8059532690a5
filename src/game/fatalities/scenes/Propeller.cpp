#include "game/fatalities/LastWord.h"

// The plane has noticed by now. It comes down where it finds the missing part, and has one passenger more
// when it leaves.
class FatalityPropeller : public FatalityLastWord {
    FIELDS(FatalityPropeller, FatalityLastWord, planeBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WINGS = 800, HEIGHT = 460, SINKS = 1.1f, NOSE = 182, MIDDLE = 62, SITS = 0.5f,
                        FITS = 0.45f, STARTS = 0.5f, LEAVES = 1.3f, BEFORE = 330, ASIDE = 130, BEHIND = 60,
                        SIZE = 0.8f;
        static constexpr Vector3 SEAT{-45, 100, 0};
        Ref<SceneObject> plane =
            Bring(planeBlueprint, Remains() + Vector3(-away * WINGS, HEIGHT, 0), away < 0);
        if (!plane) co_return;
        Frame(HEIGHT, Remains() - Vector3(away * ASIDE, 0, 0));
        Ref<Skeleton> puppet = plane->GetBelow<Skeleton>();
        const int nose = puppet->Slot("propeller");
        puppet->HideSlot(nose);
        Ref<SceneObject> propeller = Thing(blow);
        Hum("air_strike_plane");
        StartRoutine(Cough(plane));
        StartRoutine(Turn(plane, -away * 14, SINKS / 2));
        co_await MoveTo(plane, Remains() + Vector3(-away * BEFORE, 24, 0), SINKS, Ease::InQuad);
        StartRoutine(Turn(plane, 0, 0.1f));
        AudioManager::StopAudioWithKey("air_strike_plane", 0.1f);
        Thud(plane->Position());
        co_await Seconds(SITS);
        co_await Toss(propeller, plane->Position() + Vector3(away * NOSE, MIDDLE, 0), 120, -away, FITS);
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        if (propeller) propeller->SetActive(false);
        puppet->HideSlot(nose, false);
        Hum("air_strike_plane");
        co_await Seconds(STARTS);
        Ref<SceneObject> passenger = TakeHead();
        if (passenger) {
            co_await Toss(passenger, plane->Position() + SEAT * Vector3(away, 1, 1), 120, -away, FITS);
            AudioManager::PlayAudioWithKey("weapon_ground_soft");
            Renderer::SetOrderBelow(*passenger, BEHIND);
            Wear(plane, passenger, SEAT, SIZE);
        }
        StartRoutine(Turn(plane, away * 16, LEAVES / 2));
        Curtain();
        co_await MoveTo(plane, plane->Position() + Vector3(away * WINGS, HEIGHT, 0), LEAVES, Ease::InQuad);
    }

private:
    Routine Cough(Ref<SceneObject> plane) {
        constexpr float BETWEEN = 0.24f;
        for (int puff = 0; puff < 4; ++puff) {
            Effect("effects/Dust", plane->Position() + Vector3(0, 60, 0));
            co_await Seconds(BETWEEN);
        }
    }
    Ref<SceneObject> planeBlueprint;
};
REGISTER(FatalityPropeller)
