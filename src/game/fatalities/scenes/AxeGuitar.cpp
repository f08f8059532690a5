#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// At the end of a great evening the guitar smashes its player.
class FatalityAxeGuitar : public FatalityBase {
    FIELDS(FatalityAxeGuitar, FatalityBase, chordBlueprint, guitarBlueprint, armsBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 590, REELS = 0.6f, ENTERS = 0.35f, LIFTS = 0.3f, POSES = 0.5f, DOWN = 118,
                        STRIKES = 0.14f, UP = 0.22f, PROUD = 0.5f, BOWS = 28;
        constexpr int BLOWS = 3;
        Present(HEIGHT);
        co_await Seconds(REELS);
        Ref<SceneObject> guitar = Leave(guitarBlueprint, Floor());
        PutAway(blow);
        co_await Drop(guitar);
        Strike(Floor());
        co_await Seconds(ENTERS);
        arms = Leave(armsBlueprint, Floor() + Vector3(0, SHOULDERS, 0));
        if (!guitar || !arms) co_return BurstOpen();
        // By the feet, like any guitar.
        Pose("scare");
        co_await Swing(0, LIFTS);
        co_await Seconds(POSES);
        const float side = Towards(blow);
        for (int i = 0; i < BLOWS; ++i) {
            const float way = i % 2 ? side : -side;
            co_await Swing(way * DOWN, STRIKES);
            const Vector3 place = Floor(-way * REACH);
            Thud(place);
            Strike(place);
            if (i < BLOWS - 1) co_await Swing(0, UP);
        }
        BurstOpen({0, explodeForce, 0});
        co_await Swing(0, UP);
        AudioManager::PlayAudioWithKey("character_man_normal_cheer");
        co_await Seconds(PROUD);
        arms->SetParent(guitar);  // thank you, good night
        co_await Turn(guitar, side * BOWS, LIFTS);
        co_await Seconds(UP);
        co_await Turn(guitar, 0, LIFTS);
        Curtain();
    }

private:
    static constexpr float SHOULDERS = 150, GRIP = 96, REACH = 250;

    // 0 is upright. He goes where the hands are, for as long as they hold him.
    Routine Swing(float angle, float seconds) {
        const float from = std::remainder(arms->Angle(), 360.f);
        Ref<SceneObject> held = Victim().IsInRagdoll() ? nullptr : Ref<SceneObject>(&Victim().Object());
        const Vector3 stood = held ? held->Position() : Vector3(0);
        const bool isHeld = std::exchange(isLifted, true);
        Tween::Run(arms, seconds, [=, hands = arms](float t) {
            hands->SetAngle(Lerp(from, angle, t));
            if (!held) return;
            const Vector3 place = hands->PointToWorld({0, GRIP, 0});
            held->SetPosition(isHeld ? place : stood + (place - stood) * t);
            held->SetAngle(hands->Angle());
        }).SetEase(Ease::InQuad);
        co_await Seconds(seconds);
    }
    void Strike(Vector3 place) {
        Effect(chordBlueprint, nullptr, place);
        AudioManager::PlayAudioWithKey("dubstep_grenade_explosion");
    }
    AssetLink chordBlueprint;
    Ref<SceneObject> guitarBlueprint, armsBlueprint, arms;
    bool isLifted = false;
};
REGISTER(FatalityAxeGuitar)
