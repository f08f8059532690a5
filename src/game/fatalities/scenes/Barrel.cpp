#include "engine/tween/Tween.h"
#include "game/fatalities/Explode.h"
#include "sound/AudioManager.h"

// His boots have drunk the barrel. They totter, lean on each other, hiccup, and fall.
class FatalityBarrel : public FatalityExplode {
    FIELDS(FatalityBarrel, FatalityExplode)
protected:
    Routine Outlive(CollisionInfo blow, std::vector<Ref<RigidBody>> boots) override {
        constexpr float TOTTER = 1.5f, SWAY = 17, WAY = 16, LEAN = 20, FALLS_AGAINST = 0.2f, REST = 0.45f,
                        JUMP = 22, HICCUP = 0.24f, UPRIGHT = -90, TOP = 40;
        constexpr float CLOSE = 230, UP = 30;
        if (boots.size() < 2) co_return;
        Frame(CLOSE);
        PutAway(blow);  // it is empty
        // The one on the left is the first.
        if (boots[0]->Position().x > boots[1]->Position().x) std::swap(boots[0], boots[1]);
        std::vector<Vector3> stood;
        for (std::size_t i = 0; i < 2; ++i) {
            stood.push_back(boots[i]->Position() + Vector3(i == 0 ? -WAY : WAY, UP, 0));
            Tween::Run(boots[i], TOTTER, [boot = boots[i], place = stood[i], i](float t) {
                const float swing = std::sin(3 * PI * t + float(i));
                boot->Object().SetPosition(place + Vector3(WAY * swing, 0, 0));
                boot->Object().SetLocalAngle(UPRIGHT + SWAY * swing);
            }).SetEase(Ease::Linear);
        }
        co_await Seconds(TOTTER);
        for (std::size_t i = 0; i < 2; ++i)
            Tween::To(
                boots[i], FALLS_AGAINST,
                [boot = boots[i]](float angle) { boot->Object().SetLocalAngle(angle); }, UPRIGHT,
                UPRIGHT + (i == 0 ? -LEAN : LEAN));
        co_await Seconds(FALLS_AGAINST + REST);
        Effect(AssetLink("effects/Hiccup"), nullptr, (stood[0] + stood[1]) / 2.f + Vector3(0, TOP, 0));
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        for (const Ref<RigidBody>& boot : boots)
            Tween::To(
                boot, HICCUP / 2, [boot](Vector3 place) { boot->Object().SetPosition(place); },
                boot->Position(), boot->Position() + Vector3(0, JUMP, 0))
                .Loops(2, true);
        co_await Seconds(HICCUP + REST);
        for (std::size_t i = 0; i < 2; ++i) {
            boots[i]->SetKinematic(false);
            boots[i]->SetSpin(i == 0 ? 3 : -3);
        }
        Curtain();
    }
};
REGISTER(FatalityBarrel)
