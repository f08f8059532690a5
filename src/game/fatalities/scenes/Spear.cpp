#include "engine/core/Clock.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// He stands, with a shaft as long as that sticking out of him. Such a shaft is a fine place to sit. One
// pigeon is fine, too. It is the third guest who has luggage.
class FatalitySpear : public FatalityBase {
    FIELDS(FatalitySpear, FatalityBase, pigeonBlueprint, gooseBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 360, REELS = 0.4f, LEANS = 0.2f, THINKS = 0.08f, LIES = 0.4f;
        const float away = Towards(blow);
        Announce();
        AudioManager::PlayAudioWithKey("fatality_break");
        Frame(HEIGHT, -away * 90);
        co_await Seconds(REELS);
        Pose("scare");
        Manager().CharacterAnimation()->speed = 0;  // if only he doesn't move
        StickOut(blow);
        for (float lean : {4.f, 11.f}) {
            co_await Perch(pigeonBlueprint, away);
            co_await Lean(away * lean, LEANS);
            co_await Seconds(THINKS);
        }
        co_await Perch(gooseBlueprint, away);
        co_await TipOver(away);
        co_await Seconds(THINKS);  // that would have held him
        std::vector<Ref<SceneObject>> guests = std::exchange(birds, {});
        for (const Ref<SceneObject>& bird : guests)
            if (bird != guests.back()) StartRoutine(FlyOff(bird));
        Manager().CharacterAnimation()->speed = 1;
        Thud(Floor(-away * 90), WOOD);
        Cheer();
        Limp();
        Pose("face_ko");
        if (spear) {
            spear->SetParent(stage);
            StartRoutine(Toss(spear, Floor(-away * 190) + Vector3(0, 6, 0), 30,
                              TurnsTo(spear, away < 0 ? 180 : 0), LEANS));
        }
        // It has sat worse. Not on his face, though.
        co_await Seconds(LIES);
        co_await ComeToRest(LIES);
        const float knees = 1.2f * Body()->Position().x - 0.2f * Head()->Position().x;
        Renderer::SetOrderBelow(*guests.back(), -1);
        Curtain();
        co_await Toss(guests.back(), {knees, TopOfRemains(), 0}, 60, 0, LEANS);
        AudioManager::PlayAudioWithKey("duck_quack");
    }

private:
    // Nearly level, at the height at which it has struck; and it goes where he leans.
    void StickOut(const CollisionInfo& blow) {
        constexpr float LOWEST = 95, DEEP = 130, TILT = 7, SIZE = 1.9f;
        const float away = Towards(blow);
        spear = TakeOver(blow, SIZE);
        if (!spear) return;
        stage = spear->Parent();
        Renderer::SetOrderBelow(*spear, -1);  // its point is inside him
        spear->SetLocalAngle(-away * TILT);
        const float height = std::max(blow.position.y, Floor().y + LOWEST);
        spear->SetPosition({Victim().Position().x - away * DEEP, height, 0});
        spear->SetParent(&Victim().Object());
    }
    // So far along the shaft, from where the hand holds it.
    Vector3 Seat(float along) const {
        constexpr float FEET = -4;  // below its joint
        return (spear ? spear->PointToWorld({along, 0, 0}) : AboveHead(0)) + Vector3(0, FEET, 0);
    }
    Routine Perch(Ref<SceneObject> blueprint, float away) {
        constexpr float WINGS = 700, HEIGHT = 260, ARRIVES = 0.35f, APART = 38, FIRST = 20;
        const float along = FIRST - APART * float(birds.size());
        Ref<SceneObject> pigeon = Bring(blueprint, Seat(along) + Vector3(-away * WINGS, HEIGHT, 0), away < 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, Seat(along), ARRIVES, Ease::OutSine);
        pigeon->GetBelow<Skeleton>()->Play(0, "sit", true);
        AudioManager::PlayAudioWithKey("button");
        StartRoutine([this, pigeon, along, place = birds.size()]() -> Routine {
            while (pigeon && birds.size() > place) {
                pigeon->SetPosition(Seat(along));
                co_await NextStep();
            }
        });
        birds.push_back(pigeon);
    }
    Routine Lean(float angle, float seconds) {
        AudioManager::PlayAudioWithKey("weapon_draw_bow");
        co_await Turn(&Victim().Object(), angle, seconds);
    }
    // Ever faster, until the end of the shaft is on the ground.
    Routine TipOver(float away) {
        constexpr float START = 8, FASTER = 190, FLAT = 78, TAIL = -72;
        float angle = std::remainder(Victim().Object().LocalEuler().z, 360.f), speed = START;
        AudioManager::PlayAudioWithKey("character_man_normal_scream");
        while (std::abs(angle) < FLAT && Seat(TAIL).y > Floor().y) {
            speed += FASTER * Clock::STEP;
            angle += away * speed * Clock::STEP;
            Victim().Object().SetLocalAngle(angle);
            co_await NextStep();
        }
    }
    Routine FlyOff(Ref<SceneObject> pigeon) {
        constexpr float SECONDS = 1.2f, UP = 700, WIDE = 500;
        pigeon->GetBelow<Skeleton>()->Play(0, "fly", true);
        const float side = pigeon->LocalScale().x < 0 ? -1 : 1;
        co_await MoveTo(pigeon, pigeon->Position() + Vector3(side * WIDE, UP, 0), SECONDS, Ease::InQuad);
    }

    Ref<SceneObject> pigeonBlueprint, gooseBlueprint;
    Ref<SceneObject> spear, stage;
    std::vector<Ref<SceneObject>> birds;
};
REGISTER(FatalitySpear)
