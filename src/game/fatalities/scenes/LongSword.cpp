#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The victim's torn-off head performs as a sword swallower. The sword goes down, hilt and all, and comes out
// through his body.
class FatalityLongSword : public FatalityLastWord {
    FIELDS(FatalityLongSword, FatalityLastWord)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 400, BOWS = 0.16f, PROUD = 0.45f, SEES = 0.2f;
        Ref<SceneObject> sword = WeaponProp(hit), head = TakeHead();
        if (!sword || !head) co_return;
        groundBelowBody = FloorAt(Body()->Position().x);
        Frame(VIEW_HEIGHT, groundBelowBody - Vector3(away * ASIDE / 2, 0, 0));
        Light(head);
        StartRoutine(RaiseSword(sword));
        co_await SitUp(head);
        co_await TipBack(head);
        co_await Swallow(sword, head);
        StartRoutine(MoveTo(head, UprightHeadPosition(), BOWS));
        co_await Turn(head, 0, BOWS);
        Victim().PlayVoice("cheer");
        co_await Seconds(PROUD);
        co_await PierceBody(sword);
        co_await Seconds(SEES);
        TurnRound(head);
        Victim().PlayVoice("gasp");
    }
    void BreakFirst(const CollisionInfo&) override { Break(Head()); }

private:
    Vector3 UprightHeadPosition() const { return groundBelowBody + Vector3(-away * ASIDE, chinHeight, 0); }
    Routine SitUp(Ref<SceneObject> head) {
        constexpr float SIZE = 1.5f, HIGH = 60;
        head->SetLocalScale({-away * SIZE, SIZE, 1});
        head->SetLocalAngle(0);
        chinHeight = ChinHeight(head);
        co_await Toss(head, UprightHeadPosition(), HIGH, 0, RISES);
    }
    // The sword rises above his head, point down.
    Routine RaiseSword(Ref<SceneObject> sword) {
        constexpr float HEIGHT = 360;
        const float angle = sword->Angle();
        sword->SetLocalScale(Vector3(1));
        sword->SetAngle(angle);
        Tween::Run(sword, RISES, [sword](float t) {
            const float size = Lerp(1, LONG, t);
            sword->SetLocalScale({size, size, 1});
        });
        StartRoutine(PointTipTo(sword, -90, RISES));
        co_await MoveTo(sword, groundBelowBody + Vector3(-away * ASIDE, HEIGHT, 0), RISES);
    }
    // Tips his head backwards until it lies, with the mouth on top.
    Routine TipBack(Ref<SceneObject> head) {
        constexpr float SECONDS = 0.22f;
        head->SetLocalAngle(-away * 90);
        const Vector3 lying = groundBelowBody + Vector3(-away * ASIDE, ChinHeight(head), 0);
        head->SetLocalAngle(0);
        StartRoutine(MoveTo(head, lying, SECONDS));
        co_await Turn(head, -away * 90, SECONDS);
    }
    // His head swallows the sword in three gulps.
    Routine Swallow(Ref<SceneObject> sword, Ref<SceneObject> head) {
        constexpr float GULPS = 0.2f, BULGE = 0.2f;
        static constexpr Vector3 MOUTH{17, 10, 0};
        const Vector3 mouth = head->PointToWorld(MOUTH), size = head->LocalScale();
        auto stickOut = [=](float share) {
            sword->SetLocalScale({LONG * share, LONG, 1});
            sword->SetPosition(mouth + Vector3(0, BLADE * share, 0));
        };
        co_await MoveTo(sword, mouth + Vector3(0, BLADE, 0), GULPS, Ease::InQuad);
        for (int left = 2; left >= 0; --left) {
            Sounds::PlayAudioWithKey("gulp");
            Tween::Run(head, GULPS, [=](float t) {
                stickOut((float(left) + 1 - t) / 3);
                head->SetLocalScale(size * (1 + BULGE * std::sin(PI * t)));
            });
            co_await Seconds(GULPS);
        }
    }
    // The sword comes out of the ground, point up, through his body.
    Routine PierceBody(Ref<SceneObject> sword) {
        constexpr float SECONDS = 0.14f, SPITTED = 42;
        constexpr int BEHIND_HIM = -1;
        Renderer::SetOrderRecursively(*sword, BEHIND_HIM);
        sword->SetAngle(90);
        AttachPart("body", sword, {SPITTED, 0, 0});
        Sounds::PlayAudioWithKey("weapon_hit_blade");
        Sounds::PlayAudioWithKey("fatality_pop");
        Shake(0.3f, 14);
        Tween::Run(sword, SECONDS, [=, this](float t) {
            sword->SetLocalScale({LONG * t, LONG, 1});
            sword->SetPosition(groundBelowBody + Vector3(0, HILT * t, 0));
        }).SetEase(Ease::OutBack);
        co_await Seconds(SECONDS);
    }

    static constexpr float ASIDE = 210;                          // units between his body and his head
    static constexpr float LONG = 1.9f, BLADE = 215, HILT = 62;  // scale of the sword; lengths at that scale
    static constexpr float RISES = 0.35f;

    Vector3 groundBelowBody{0};
    float chinHeight = 0;  // units from the upright head's origin down to its chin
};
REGISTER(FatalityLongSword)
