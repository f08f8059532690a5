#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// Bin day: it collects him itself. Boots go into another bin.
class FatalityTrashCan : public FatalityLastWord {
    FIELDS(FatalityTrashCan, FatalityLastWord, canBlueprint, bootBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WINGS = 620, NEAR = 130, TALL = 170, LEAP = 0.45f, RATTLES = 0.8f, OVER = 320,
                        ASIDE = 260;
        Ref<SceneObject> can = Leave(canBlueprint, Remains() - Vector3(away * WINGS, 0, 0), away < 0);
        if (!can) co_return;
        PutAway(blow);
        co_await Hop(can, WINGS - NEAR);
        // Over him, upside down, and up again.
        co_await Toss(can, Remains() + Vector3(0, TALL, 0), OVER - TALL, -away * 0.5f, LEAP);
        Bang(Remains());
        MissHead();
        HideBody();
        Shudder(can, RATTLES);
        co_await Seconds(RATTLES);
        co_await Toss(can, Remains(), OVER, -away * 0.5f, LEAP);
        Bang(Remains());
        co_await Seconds(RATTLES / 2);
        Ref<SceneObject> boot = Leave(bootBlueprint, Remains() + Vector3(0, TALL, 0));
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Curtain();
        co_await Toss(boot, Remains() + Vector3(away * ASIDE, 14, 0), OVER / 2, -away * 2);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
    }

private:
    // It stays where it is, if it has rolled too far to fit in.
    void MissHead() {
        constexpr float REACH = 110;
        if (!Head() || std::abs(Head()->Position().x - Remains().x) < REACH) return;
        const float angle = Head()->Object().Angle();
        if (Ref<SceneObject> head = CutOut("head")) head->SetAngle(angle);
    }
    void Bang(Vector3 place) {
        AudioManager::PlayAudioWithKey("trash_can_ground_hit_2");
        Effect(AssetLink("effects/Dust"), nullptr, place);
        Shake(0.25f, 8);
    }
    void Shudder(const Ref<SceneObject>& can, float seconds) {
        constexpr float LEAN = 9, TIMES = 7;
        const float angle = can->Angle();
        Tween::Run(can, seconds, [=](float t) {
            can->SetAngle(angle + LEAN * std::sin(2 * PI * TIMES * t) * (1 - t));
        }).SetEase(Ease::Linear);
    }
    Ref<SceneObject> canBlueprint, bootBlueprint;
};
REGISTER(FatalityTrashCan)
