#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// Bin day: it collects him itself. Boots go into another bin, and the teeth after the winner.
class FatalityTrashCan : public FatalityLastWord {
    FIELDS(FatalityTrashCan, FatalityLastWord, canBlueprint, teethBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float WINGS = 520, NEAR = 130, TALL = 170, LEAP = 0.4f, RATTLES = 0.45f, BREATH = 0.1f,
                        OVER = 320, ASIDE = 270, APART = 46, KNEE = 40, TEETH = 20, HEEL = 120;
        Ref<SceneObject> can = Leave(canBlueprint, Remains() - Vector3(away * WINGS, 0, 0), away < 0);
        if (!can) co_return;
        PutAway(blow);
        co_await Hop(can, WINGS - NEAR);
        // Over him, upside down, and up again.
        co_await Toss(can, Remains() + Vector3(0, TALL, 0), OVER - TALL, -away * 0.5f, LEAP);
        Bang(Remains());
        MissHead();
        Ref<SceneObject> boots[] = {CutOut("shin_l"), CutOut("shin_r")};
        for (const Ref<SceneObject>& boot : boots) {
            if (!boot) continue;
            boot->SetAngle(-90);
            boot->SetActive(false);
        }
        HideBody();
        Shudder(can, RATTLES);
        co_await Seconds(RATTLES);
        co_await Toss(can, Remains(), OVER, -away * 0.5f, LEAP);
        Bang(Remains());
        float aside = ASIDE;
        for (const Ref<SceneObject>& boot : boots) {
            co_await Seconds(BREATH);
            StartRoutine(Spit(boot, Vector3(away * aside, KNEE, 0)));
            aside -= APART;
        }
        co_await Seconds(LEAP + BREATH);
        Ref<SceneObject> teeth = Leave(teethBlueprint, Remains());
        Curtain();
        co_await Spit(teeth, Vector3(-away * NEAR, TEETH, 0));
        StartRoutine(HopToStar(teeth, HEEL));
    }

private:
    Routine Spit(Ref<SceneObject> what, Vector3 place) {
        constexpr float MOUTH = 170, ARC = 150, SECONDS = 0.45f;
        if (!what) co_return;
        what->SetActive(true);
        what->SetPosition(Remains() + Vector3(0, MOUTH, 0));
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        co_await Toss(what, Remains() + place, ARC, -away, SECONDS);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
    }
    // It stays where it is, if it has rolled too far to fit in.
    void MissHead() {
        constexpr float REACH = 110;
        if (!Head() || std::abs(Head()->Position().x - Remains().x) < REACH) return;
        const float angle = Head()->Object().Angle();
        if (Ref<SceneObject> head = CutOut("head")) head->SetAngle(angle);
    }
    void Bang(Vector3 place) {
        AudioManager::PlayAudioWithKey("trash_can_ground_hit_2");
        Effect("effects/Dust", place);
        Shake(0.25f, 8);
    }
    void Shudder(const Ref<SceneObject>& can, float seconds) {
        constexpr float LEAN = 9, TIMES = 7;
        const float angle = can->Angle();
        Tween::Run(can, seconds, [=](float t) {
            can->SetAngle(angle + LEAN * std::sin(2 * PI * TIMES * t) * (1 - t));
        }).SetEase(Ease::Linear);
    }
    Ref<SceneObject> canBlueprint, teethBlueprint;
};
REGISTER(FatalityTrashCan)
