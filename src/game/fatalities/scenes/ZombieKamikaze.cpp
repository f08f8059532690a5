/*
 * Drops a set of teeth beside the boots, lets it eat the nearer one and sends it after the other.
 * AnimateBoots runs these steps in order and sorts the boots first, since the rest relies on front
 * being the meal and back the prey. Chatter is awaited between the steps; Chase is a tween that is
 * left running at the end.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/Explode.h"
#include "sound/Sounds.h"

// The zombie has exploded before it could eat. Its teeth make up for that: they eat one of the victim's
// boots, and chase the other one.
class FatalityZombieKamikaze : public FatalityExplode {
    FIELDS(FatalityZombieKamikaze, FatalityExplode, teethBlueprint)
protected:
    Routine AnimateBoots(CollisionInfo hit, std::vector<Ref<RigidBody>> boots) override {
        constexpr float CLOSE = 215, WAITS = 0.5f, SKY = 700, BESIDE = 150, FALLS = 0.35f, LOOKS = 0.5f,
                        LEAPS = 0.3f, HIGH = 60, OFFSCREEN = 1500;
        if (boots.size() < 2) co_return;
        const float away = FlightSide(hit);
        // Orders the boots along `away`, so front is the one nearer to where the teeth land. With
        // away = -1 and boots at 10 and 40 the keys are -10 and -40: the boot at 40 comes first,
        // and the teeth land on the positive side.
        std::sort(boots.begin(), boots.end(), [away](const auto& one, const auto& other) {
            return one->Position().x * away < other->Position().x * away;
        });
        Frame(CLOSE);
        co_await Seconds(WAITS);
        const Vector3 ground = Floor(-away * BESIDE) + Vector3(0, LOW, 0);
        Ref<SceneObject> teeth = LeaveProp(teethBlueprint, ground + Vector3(0, SKY, 0), away < 0);
        if (!teeth) co_return;
        co_await MoveTo(teeth, ground, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        co_await Chatter(teeth, 2);
        co_await Seconds(LOOKS);

        co_await Toss(teeth, boots.front()->Position(), HIGH, 0, LEAPS);
        Resize(boots.front()->Name(), 0);
        Effect("effects/Scraps", teeth->Position());
        Sounds::PlayAudioWithKey("fatality_rip");
        co_await Chatter(teeth, 4);
        Sounds::PlayAudioWithKey("gulp");
        co_await Seconds(LOOKS);
        co_await Chatter(teeth, 1);
        EndSoon();
        Chase(teeth, &boots.back()->Object(), away * OFFSCREEN);
    }

private:
    static constexpr float LOW = 26;

    // Each bite takes 0.14 s and ends at the scale found at the start, so calls can follow one
    // another without the teeth shrinking.
    static Routine Chatter(Ref<SceneObject> teeth, int times) {
        constexpr float SHUT = 0.7f, SECONDS = 0.07f;
        const Vector3 open = teeth->LocalScale();
        for (int i = 0; i < times; ++i) {
            teeth->SetLocalScale({open.x, open.y * SHUT, 1});
            Sounds::Play("weapon_hit_wood", {.volume = 0.5f, .place = teeth->Position()});
            co_await Seconds(SECONDS);
            teeth->SetLocalScale(open);
            co_await Seconds(SECONDS);
        }
    }

    // The teeth chase the other boot off the stage. A tween, not a routine: it goes on when the scene is
    // over.
    static void Chase(const Ref<SceneObject>& teeth, const Ref<SceneObject>& boot, float way) {
        constexpr float SPEED = 700, HOP = 90, HIGH = 36, SHUT = 0.3f;
        const Vector3 from = boot->Position(), behind = teeth->Position(), open = teeth->LocalScale();
        // Captures by value, as the routine that called may be gone by then. A way of 1500 takes
        // about 2.1 s.
        Tween::Run(teeth, std::abs(way) / SPEED, [=](float t) {
            const float height = std::abs(std::sin(PI * t * way / HOP));
            // The boot may vanish during the chase; the teeth go on without it.
            if (boot) boot->SetPosition(from + Vector3(way * t, HIGH * height, 0));
            // Boot and teeth hop in turn: the teeth are lowest, and most shut, when the boot is
            // highest.
            teeth->SetPosition(behind + Vector3(way * t, HIGH * (1 - height), 0));
            teeth->SetLocalScale({open.x, open.y * (1 - SHUT * height), 1});
        }).SetEase(Ease::Linear);
    }

    Ref<SceneObject> teethBlueprint;
};
REGISTER(FatalityZombieKamikaze)
