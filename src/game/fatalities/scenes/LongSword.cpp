#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// His head is off, so it may as well become a sword swallower. Down it goes, hilt and all. But where to?
class FatalityLongSword : public FatalityLastWord {
    FIELDS(FatalityLongSword, FatalityLastWord)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float PICTURE = 370, PROUD = 0.4f, SEES = 0.15f;
        Ref<SceneObject> sword = Thing(blow), head = TakeHead();
        if (!sword || !head) co_return;
        trunk = FloorAt(Body()->Position().x);
        Frame(PICTURE, trunk - Vector3(away * ASIDE, 0, 0));
        Light(head);
        StartRoutine(Offer(sword));
        co_await SitUp(head);
        co_await Swallow(sword, head);
        co_await Seconds(PROUD);
        co_await ComeOut(sword);
        co_await Seconds(SEES);
        TurnRound(head);
    }
    void BreakFirst(const CollisionInfo&) override { Break(Head()); }

private:
    Routine SitUp(Ref<SceneObject> head) {
        constexpr float SIZE = 1.5f, HIGH = 60;
        head->SetLocalScale({-away * SIZE, SIZE, 1});
        head->SetLocalAngle(0);
        co_await Toss(head, trunk + Vector3(-away * ASIDE, ChinOf(head), 0), HIGH, 0, RISES);
    }
    Routine Offer(Ref<SceneObject> sword) {
        constexpr float FAR = 330, HEIGHT = 90;
        const float angle = sword->Angle();
        sword->SetLocalScale({LONG, LONG, 1});
        sword->SetAngle(angle);
        StartRoutine(Point(sword, away > 0 ? 0 : 180, RISES));
        co_await MoveTo(sword, trunk + Vector3(-away * (ASIDE + FAR), HEIGHT, 0), RISES);
    }
    // In three gulps.
    Routine Swallow(Ref<SceneObject> sword, Ref<SceneObject> head) {
        constexpr float GULPS = 0.18f, BULGE = 0.2f;
        static constexpr Vector3 MOUTH{17, 10, 0};
        const Vector3 mouth = head->PointToWorld(MOUTH), size = head->LocalScale();
        auto stickOut = [=, this](float share) {
            sword->SetLocalScale({LONG * share, LONG, 1});
            sword->SetPosition(mouth - Vector3(away * BLADE * share, 0, 0));
        };
        co_await MoveTo(sword, mouth - Vector3(away * BLADE, 0, 0), GULPS, Ease::InQuad);
        for (int left = 2; left >= 0; --left) {
            AudioManager::PlayAudioWithKey("gulp");
            Tween::Run(head, GULPS, [=](float t) {
                stickOut((float(left) + 1 - t) / 3);
                head->SetLocalScale(size * (1 + BULGE * std::sin(PI * t)));
            });
            co_await Seconds(GULPS);
        }
    }
    // The rest of him knows.
    Routine ComeOut(Ref<SceneObject> sword) {
        constexpr float SECONDS = 0.14f, SPITTED = 42;
        constexpr int BEHIND_HIM = -1;
        Renderer::SetOrderBelow(*sword, BEHIND_HIM);
        sword->SetAngle(90);
        Carry("body", sword, {SPITTED, 0, 0});
        AudioManager::PlayAudioWithKey("weapon_hit_blade");
        AudioManager::PlayAudioWithKey("fatality_pop");
        Shake(0.3f, 14);
        Tween::Run(sword, SECONDS, [=, this](float t) {
            sword->SetLocalScale({LONG * t, LONG, 1});
            sword->SetPosition(trunk + Vector3(0, HILT * t, 0));
        }).SetEase(Ease::OutBack);
        co_await Seconds(SECONDS);
    }

    static constexpr float ASIDE = 210;                          // where his head sits, from the rest of him
    static constexpr float LONG = 1.9f, BLADE = 215, HILT = 62;  // the sword's size, and how long it is then
    static constexpr float RISES = 0.35f;

    Vector3 trunk{0};  // the ground below it
};
REGISTER(FatalityLongSword)
