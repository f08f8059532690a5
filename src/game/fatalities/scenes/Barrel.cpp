#include "engine/tween/Tween.h"
#include "game/fatalities/Explode.h"
#include "sound/AudioManager.h"

// His boots are still standing there, so the next barrel comes down on them. It suits him. He hiccups, sways,
// and rolls home.
class FatalityBarrel : public FatalityExplode {
    FIELDS(FatalityBarrel, FatalityExplode, barrelBlueprint)
protected:
    Routine Outlive(CollisionInfo blow, std::vector<Ref<RigidBody>>) override {
        constexpr float STAND = 0.8f, HEIGHT = 400, UP = 46, INSIDE = 0.35f, BETWEEN = 0.16f;
        const float away = Towards(blow);
        PutAway(blow);  // it is empty
        co_await Seconds(STAND);
        Frame(HEIGHT);
        Ref<SceneObject> barrel = Leave(barrelBlueprint, Floor() + Vector3(0, UP, 0));
        if (!barrel) co_return;
        Ref<SceneObject> head = TakeHead();
        const std::vector<Ref<SceneObject>> arms = {CutOut("arm_l"), CutOut("arm_r")},
                                            boots = {CutOut("shin_l"), CutOut("shin_r")};
        for (const Ref<SceneObject>& part : {head, arms[0], arms[1], boots[0], boots[1]})
            if (part) part->SetActive(false);
        HideBody();
        co_await Drop(barrel);
        co_await Seconds(INSIDE);
        for (std::size_t i : {0, 1}) Stick(boots[i], barrel, {i == 0 ? -24 : 24, 14, 0}, -90, 1.2f);
        co_await Seconds(BETWEEN);
        for (std::size_t i : {0, 1}) {
            Stick(arms[i], barrel, {i == 0 ? -56 : 56, 92, 0}, i == 0 ? 160 : 20, 1.2f);
            co_await Seconds(BETWEEN);
        }
        Stick(head, barrel, {0, 130, 0}, 0, 1.25f);
        co_await RollHome(barrel, away);
    }

private:
    // Out it comes.
    void Stick(const Ref<SceneObject>& part, const Ref<SceneObject>& barrel, Vector3 place, float angle,
               float size) {
        if (!part) return;
        part->SetActive(true);
        part->SetParent(barrel);
        part->SetLocalScale(Vector3(size));
        part->SetLocalPosition(place);
        part->SetLocalAngle(angle);
        AudioManager::PlayAudioWithKey("fatality_pop");
        Shake(0.1f, 4);
    }
    Routine RollHome(Ref<SceneObject> barrel, float away) {
        constexpr float LEAN = 13, SWAY = 0.32f, TOP = 250, JUMP = 26, HICCUP = 0.12f, TIPS = 0.4f,
                        ROUND = 66, ROLLS = 1.5f, WAY = 950, TURNS = 2.5f;
        co_await Turn(barrel, LEAN, SWAY);
        co_await Turn(barrel, -LEAN, 2 * SWAY);
        co_await Turn(barrel, LEAN / 2, SWAY);
        Effect(AssetLink("effects/Hiccup"), nullptr, barrel->PointToWorld({0, TOP, 0}));
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        const Vector3 stood = barrel->Position();
        co_await MoveTo(barrel, stood + Vector3(0, JUMP, 0), HICCUP, Ease::OutQuad);
        co_await MoveTo(barrel, stood, HICCUP, Ease::InQuad);
        co_await Turn(barrel, -LEAN * away, SWAY);
        StartRoutine(Turn(barrel, -90 * away, TIPS, Ease::InQuad));
        co_await MoveTo(barrel, Floor(away * ROUND) + Vector3(-away * ROUND, ROUND, 0), TIPS, Ease::InQuad);
        Thud(Floor(away * ROUND));
        AudioManager::PlayAudioWithKey("turtle_shell_ground_roll1");
        // About its own middle.
        const Vector3 middle = barrel->PointToWorld({0, ROUND, 0});
        Tween::Run(barrel, ROLLS, [=](float t) {
            const float angle = -away * (90 + 360 * TURNS * t * t);
            barrel->SetLocalAngle(angle);
            const Vector3 from = barrel->PointToWorld({0, ROUND, 0}) - barrel->Position();
            barrel->SetPosition(middle + Vector3(away * WAY * t * t, 0, 0) - from);
        }).SetEase(Ease::Linear);
        Curtain();
    }
    Ref<SceneObject> barrelBlueprint;
};
REGISTER(FatalityBarrel)
