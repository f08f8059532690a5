#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The guitar grabs the victim by the feet and smashes him on the stage, as rock stars smash guitars. Then it
// throws his boots to a fan: the winner.
class FatalityAxeGuitar : public FatalityBase {
    FIELDS(FatalityAxeGuitar, FatalityBase, chordBlueprint, guitarBlueprint, armsBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 590, REELS = 0.4f, ENTERS = 0.3f, LIFTS = 0.3f, POSES = 0.4f, DOWN = 118,
                        STRIKES = 0.14f, UP = 0.22f, TRIUMPHS = 0.3f, NEAR = 105;
        constexpr int BLOWS = 3;
        BeginScene(HEIGHT);
        co_await Seconds(REELS);
        Ref<SceneObject> guitar = LeaveProp(guitarBlueprint, Floor());
        HideWeapon(hit);
        co_await Drop(guitar, WOOD);
        PlayChord(Floor());
        co_await Seconds(ENTERS);
        arms = LeaveProp(armsBlueprint, Floor() + Vector3(0, SHOULDERS, 0));
        if (!guitar || !arms) co_return BurstOpen();
        // The guitar holds him by the feet, as players hold a guitar by its neck.
        Pose("scare");
        co_await Swing(0, LIFTS);
        co_await Seconds(POSES);
        const float side = FlightSide(hit);
        for (int i = 0; i < BLOWS; ++i) {
            const float way = i % 2 ? side : -side;
            co_await Swing(way * DOWN, STRIKES);
            const Vector3 place = Floor(-way * REACH);
            Thud(place, WOOD);
            PlayChord(place);
            if (i < BLOWS - 1) co_await Swing(0, UP);
        }
        const std::vector<Ref<SceneObject>> boots = {CutOut("shin_l"), CutOut("shin_r")};
        BurstOpen({0, explodeForce, 0});
        for (std::size_t i : {0, 1}) KeepInHand(boots[i], i == 0 ? -1.f : 1.f);
        co_await Swing(0, UP);
        Victim().PlayVoice("cheer");
        co_await Seconds(TRIUMPHS);
        EndSoon();
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        for (std::size_t i : {0, 1}) Throw(boots[i], i == 0 ? NEAR : 2 * NEAR);
    }

private:
    static constexpr float SHOULDERS = 150, GRIP = 96, REACH = 250, KNEE = 72;

    // Swings the guitar's arms to that angle (0 is upright), and the victim with them while they hold him.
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
    // One of his boots stays in the guitar's hand.
    void KeepInHand(const Ref<SceneObject>& boot, float hand) {
        constexpr float APART = 34, LARGE = 1.7f;
        if (!boot) return;
        Wear(arms, boot, {hand * APART, GRIP + KNEE, 0}, LARGE);
        boot->SetLocalAngle(-90);
    }
    void Throw(const Ref<SceneObject>& boot, float ahead) {
        constexpr float HIGH = 420, SECONDS = 0.9f;
        if (!boot) return;
        boot->SetParent(arms->Parent());
        StartRoutine(Toss(boot, PositionInView(ahead) + Vector3(0, KNEE, 0), HIGH, 3, SECONDS));
    }
    void PlayChord(Vector3 place) {
        Effect(chordBlueprint, nullptr, place);
        Sounds::PlayAudioWithKey("dubstep_grenade_explosion");
    }
    AssetLink chordBlueprint;
    Ref<SceneObject> guitarBlueprint, armsBlueprint, arms;
    bool isLifted = false;
};
REGISTER(FatalityAxeGuitar)
