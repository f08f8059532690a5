#include "engine/tween/Tween.h"
#include "game/fatalities/Explode.h"
#include "sound/Sounds.h"

// A melon grows out of a seed in the victim's boot. It puts on his boots and walks to the winner, who has
// sown it.
class FatalityWatermelon : public FatalityExplode {
    FIELDS(FatalityWatermelon, FatalityExplode, sproutBlueprint, melonBlueprint)
protected:
    Routine AnimateBoots(CollisionInfo, std::vector<Ref<RigidBody>> boots) override {
        constexpr float WAITS = 0.5f, OFFSCREEN = 300, SPROUTS = 0.3f, LOOKS = 0.25f, SWELLS = 0.7f,
                        OPENING = 40, CLOSE = 320, LOOKS_DOWN = 0.2f, LEAPS = 0.35f, HIGH = 50, DEEP = 12,
                        NEAR = 300;
        if (boots.empty()) co_return;
        Frame(CLOSE);
        const Vector3 top = boots.front()->Position() + Vector3(0, 4, 0);
        co_await Seconds(WAITS);
        Sounds::PlayAudioWithKey("weapon_create");
        Ref<SceneObject> sprout = LeaveProp(sproutBlueprint, top);
        Unfold(sprout);
        co_await Seconds(SPROUTS + LOOKS);
        Ref<SceneObject> melon = LeaveProp(melonBlueprint, top);
        if (!melon) co_return;
        const Vector3 size = melon->LocalScale();
        Sounds::PlayAudioWithKey("fatality_pulse");
        Tween::Run(melon, SWELLS, [=](float t) { melon->SetLocalScale(size * t); }).SetEase(Ease::OutElastic);
        Tween::Run(sprout, SWELLS / 2,
                   [=](float t) { sprout->SetPosition(top + Vector3(0, OPENING * t, 0)); });
        co_await Seconds(SWELLS);
        Sounds::StopAudioWithKey("fatality_pulse", 0.1f);
        sprout->SetParent(melon);
        co_await Turn(melon, -24, LOOKS_DOWN);
        co_await Seconds(LOOKS);
        co_await Turn(melon, 0, LOOKS_DOWN);
        const Vector3 hips = (boots.front()->Position() + boots.back()->Position()) * 0.5f;
        co_await Toss(melon, hips - Vector3(0, DEEP, 0), HIGH, 0, LEAPS);
        Sounds::PlayAudioWithKey("fatality_pop");
        // Hide a head that lies far off: it would be in the way, and nobody sees it go.
        if (Head() && std::abs(Head()->Position().x - hips.x) > OFFSCREEN) Resize("head", 0);
        EndSoon();
        Walk(melon, std::move(boots), PositionInView(NEAR).x - melon->Position().x);
    }

private:
    // The melon walks away in his boots. A tween, not a routine: it goes on when the scene is over.
    static void Walk(const Ref<SceneObject>& melon, std::vector<Ref<RigidBody>> boots, float way) {
        constexpr float SPEED = 380, STEP = 44, STRIDE = 22, LIFT = 20, LEAN = 9, APART = 17,
                        CLOSE_UP = 0.15f;  // fraction of the way until the boots are right below it
        const Vector3 from = melon->Position();
        std::vector<Vector3> places;
        for (const Ref<RigidBody>& boot : boots) places.push_back(boot->Position());
        const float steps = std::abs(way) / STEP, side = way < 0 ? -1 : 1;
        Tween::Run(melon, std::abs(way) / SPEED, [=, trodden = 0.f](float t) mutable {
            const float step = steps * PI * t;
            if (std::exchange(trodden, std::floor(steps * t / 2)) < std::floor(steps * t / 2))
                Sounds::Play("weapon_ground_soft", {.volume = 0.4f, .place = melon->Position()});
            melon->SetPosition(from + Vector3(way * t, LIFT / 2 * std::abs(std::sin(step)), 0));
            melon->SetAngle(LEAN * std::sin(step));
            for (std::size_t i = 0; i < boots.size(); ++i) {
                const float leg = step + PI * float(i),
                            under = from.x + (places[i].x < from.x ? -APART : APART);
                const Vector3 place(Lerp(places[i].x, under, std::min(1.f, t / CLOSE_UP)), places[i].y, 0);
                if (boots[i])
                    boots[i]->Object().SetPosition(place + Vector3(way * t + side * STRIDE * std::sin(leg),
                                                                   LIFT * std::max(0.f, std::cos(leg)), 0));
            }
        }).SetEase(Ease::Linear);
    }

    Ref<SceneObject> sproutBlueprint, melonBlueprint;
};
REGISTER(FatalityWatermelon)
