#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// A rocket lands on the victim, and a goldfish gets out. One small step for a goldfish: it takes his head for
// the moon and plants a flag in it. The moon says ouch.
class FatalityGoldfish : public FatalityBase {
    FIELDS(FatalityGoldfish, FatalityBase, rocketBlueprint, pilotBlueprint, flagBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 620, CLOSER = 400, SEES_IT = 0.5f, SILENCE = 0.8f, SKY = 1000,
                        HIGH = 260, FLIES = 0.7f;
        BeginScene(VIEW_HEIGHT);
        Ref<SceneObject> rocket = LeaveProp(rocketBlueprint, Floor() + Vector3(0, SKY, 0));
        if (!rocket) co_return BurstOpen();
        LookAt(rocket);
        co_await Seconds(SEES_IT);
        co_await Land(rocket, Floor());
        const float side = -FlightSide(hit);
        Ref<SceneObject> moon = TakeHead();
        BurstOpen();
        HideBody();
        const Vector3 place = Floor(side * (ASIDE + FARTHER)) + Vector3(0, moon ? ChinHeight(moon) : 0, 0);
        StartRoutine(Toss(moon, place, HIGH, -side, FLIES));
        After(FLIES, [] { Sounds::PlayAudioWithKey("weapon_ground_soft"); });
        co_await Seconds(SILENCE);
        Frame(CLOSER, side * (ASIDE + FARTHER) / 2);
        co_await PlantFlag(side, moon);
    }

private:
    // The goldfish jumps out of the window, looks around and plants its flag.
    Routine PlantFlag(float side, Ref<SceneObject> moon) {
        constexpr float WINDOW = 160, HIGH = 70, JUMPS = 0.55f, RIM = 24, GLANCE = 0.35f, GULP = 0.12f,
                        LEAN = 14, DEEP = 34, SKY = 700, FALLS = 0.3f, HOP = 40, OUCH = 0.35f,
                        SALUTES = 0.35f;
        const Vector3 ground = Floor(side * ASIDE) + Vector3(0, RIM, 0);
        Ref<SceneObject> pilot = LeaveProp(pilotBlueprint, Floor() + Vector3(0, WINDOW, 0), side < 0);
        co_await Toss(pilot, ground, HIGH, 0, JUMPS);
        Sounds::PlayAudioWithKey("water_splash");
        Effect("effects/Dust", ground);
        co_await Seconds(GLANCE);
        if (!moon) co_return EndSoon();
        const Vector3 pole(moon->Position().x, moon->GetBelow<Picture>()->Bounds().max.y - DEEP, 0);
        Ref<SceneObject> flag = LeaveProp(flagBlueprint, pole + Vector3(0, SKY, 0));
        co_await MoveTo(flag, pole, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Victim().PlayVoice("gasp");
        Shake(0.15f, 6);
        if (flag) flag->SetParent(moon);
        co_await Toss(moon, moon->Position(), HOP, 0, OUCH);
        co_await Seconds(SALUTES);
        Sounds::PlayAudioWithKey("tutorial_congratulations");
        EndSoon();
        for (float angle : {LEAN, -LEAN, LEAN, -LEAN, LEAN, 0.f}) co_await Turn(pilot, angle, GULP);
    }
    static constexpr float ASIDE = 130, FARTHER = 120;  // units from rocket to goldfish, and on to the head
    Ref<SceneObject> rocketBlueprint, pilotBlueprint, flagBlueprint;
};
REGISTER(FatalityGoldfish)
