#include "engine/core/Clock.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The spear sticks out of the victim. Two pigeons sit down on its shaft; when a goose with luggage joins
// them, he tips over. The birds fly off with the spear and him, but he is too heavy, and falls.
class FatalitySpear : public FatalityBase {
    FIELDS(FatalitySpear, FatalityBase, pigeonBlueprint, gooseBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 360, TALLER = 430, REELS = 0.4f, LEANS = 0.2f, THINKS = 0.08f, HOLDS = 0.4f,
                        QUIET = 0.15f, LIES = 0.3f;
        const float away = FlightSide(hit);
        startPosition = Floor();
        PlayDrum();
        Sounds::PlayAudioWithKey("fatality_break");
        Frame(HEIGHT, -away * 90);
        co_await Seconds(REELS);
        Pose("scare");
        Manager().CharacterAnimation()->speed = 0;  // he holds still
        StickOut(hit);
        for (float lean : {4.f, 11.f}) {
            co_await Perch(pigeonBlueprint, away);
            co_await Lean(away * lean, LEANS);
            co_await Seconds(THINKS);
        }
        co_await Perch(gooseBlueprint, away);
        co_await TipOver(away);
        Thud(Floor(-away * 90), WOOD);
        co_await Seconds(HOLDS);  // the spear props him up
        Sounds::PlayAudioWithKey("duck_quack");
        co_await TakeOff(away);
        Frame(TALLER);
        co_await Seconds(QUIET);
        co_await FallOnBack(away);
        co_await Seconds(LIES);
        Manager().CharacterAnimation()->speed = 0;
        co_await SeatGoose(away);
        EndSoon();
    }

private:
    // The spear sticks out of him, nearly level, at the height where it hit. From now on it leans as he does.
    void StickOut(const CollisionInfo& hit) {
        constexpr float LOWEST = 95, DEEP = 130, TILT = 7, SIZE = 1.9f;
        const float away = FlightSide(hit);
        spear = TakeWeapon(hit, SIZE);
        if (!spear) return;
        Renderer::SetOrderRecursively(*spear, -1);  // drawn behind the victim: its point is inside him
        spear->SetLocalAngle(-away * TILT);
        const float height = std::max(hit.position.y, Floor().y + LOWEST);
        spear->SetPosition({Victim().Position().x - away * DEEP, height, 0});
        spear->SetParent(&Victim().Object());
    }
    // A place on the shaft, `along` units from where a hand would hold it.
    Vector3 PointOnShaft(float along) const {
        constexpr float FEET = -4;  // birds sit a little below the middle of the shaft
        return (spear ? spear->PointToWorld({along, 0, 0}) : AboveHead(0)) + Vector3(0, FEET, 0);
    }
    Routine Perch(Ref<SceneObject> blueprint, float away) {
        constexpr float OFFSCREEN = 700, HEIGHT = 260, ARRIVES = 0.35f, APART = 38, FIRST = 20;
        const float along = FIRST - APART * float(birds.size());
        Ref<SceneObject> pigeon =
            BringProp(blueprint, PointOnShaft(along) + Vector3(-away * OFFSCREEN, HEIGHT, 0), away < 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, PointOnShaft(along), ARRIVES, Ease::OutSine);
        pigeon->GetBelow<Skeleton>()->Play(0, "sit", true);
        Sounds::PlayAudioWithKey("button");
        birds.push_back(pigeon);
        StartRoutine([this, pigeon, along]() -> Routine {
            while (pigeon && !birds.empty()) {
                pigeon->SetPosition(PointOnShaft(along));
                co_await NextPhysicsStep();
            }
        });
    }
    Routine Lean(float angle, float seconds) {
        Sounds::PlayAudioWithKey("weapon_draw_bow");
        co_await Turn(&Victim().Object(), angle, seconds);
    }
    // He tips over, faster and faster, until the end of the shaft touches the ground.
    Routine TipOver(float away) {
        constexpr float START = 8, FASTER = 190, FLAT = 78;
        float angle = std::remainder(Victim().Object().LocalEuler().z, 360.f), speed = START;
        Victim().PlayVoice("scream");
        while (std::abs(angle) < FLAT && PointOnShaft(TAIL).y > Floor().y) {
            speed += FASTER * Clock::STEP;
            angle += away * speed * Clock::STEP;
            Victim().Object().SetLocalAngle(angle);
            co_await NextPhysicsStep();
        }
    }
    // The birds fly off with the spear and him. He runs in the air.
    Routine TakeOff(float away) {
        constexpr float SECONDS = 0.9f, UP = 650, WIDE = 120, LEAN = 14;
        Ref<SceneObject> him = &Victim().Object();
        for (const Ref<SceneObject>& bird : birds) bird->GetBelow<Skeleton>()->Play(0, "fly", true);
        Manager().CharacterAnimation()->speed = 1;
        Pose("brutality_run");
        Victim().PlayVoice("scream");
        StartRoutine(Turn(him, -away * LEAN, SECONDS / 2));
        co_await MoveTo(him, him->Position() + Vector3(away * WIDE, UP, 0), SECONDS, Ease::InQuad);
        goose = birds.back();
        birds.clear();
    }
    // He falls on his back, with the shaft upright.
    Routine FallOnBack(float away) {
        constexpr float THICK = 48, SECONDS = 0.3f, DEEPER = 38;
        Ref<SceneObject> him = &Victim().Object();
        Pose("default");
        him->SetLocalAngle(-away * 90);
        him->SetPosition({startPosition.x, him->Position().y, 0});
        if (spear) spear->SetPosition(spear->Position() - Vector3(0, DEEPER, 0));
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        co_await MoveTo(him, startPosition + Vector3(0, THICK, 0), SECONDS, Ease::InQuad);
        Thud(startPosition, BODY);
        Cheer();
        Victim().StartFaceKOAnimation();
        if (spear) spear->SetParent(Leftovers());
    }
    // The goose sits down on the end of the shaft again, and pushes it deeper into him.
    Routine SeatGoose(float away) {
        constexpr float OFFSCREEN = 420, HEIGHT = 330, ARRIVES = 0.45f, SINKS = 0.15f, DEEP = 55;
        if (!goose || !spear) co_return;
        goose->SetPosition(PointOnShaft(TAIL) + Vector3(-away * OFFSCREEN, HEIGHT, 0));
        co_await MoveTo(goose, PointOnShaft(TAIL), ARRIVES, Ease::OutSine);
        goose->GetBelow<Skeleton>()->Play(0, "sit", true);
        Sounds::PlayAudioWithKey("weapon_hit_wet");
        StartRoutine(MoveTo(goose, goose->Position() - Vector3(0, DEEP, 0), SINKS, Ease::OutQuad));
        co_await MoveTo(spear, spear->Position() - Vector3(0, DEEP, 0), SINKS, Ease::OutQuad);
        Sounds::PlayAudioWithKey("duck_quack");
    }

    static constexpr float TAIL = -72;  // the end of the shaft
    Ref<SceneObject> pigeonBlueprint, gooseBlueprint;
    Ref<SceneObject> spear, goose;
    Vector3 startPosition{0};  // where he stood
    std::vector<Ref<SceneObject>> birds;
};
REGISTER(FatalitySpear)
