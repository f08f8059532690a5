#include "engine/tween/Tween.h"
#include "game/fatalities/LastWord.h"

// The propeller sits down on the victim's torn-off head and lifts it. Then it comes loose, and the head
// falls. But the propeller comes back, and flies the head to the winner.
class FatalityPropeller : public FatalityLastWord {
    FIELDS(FatalityPropeller, FatalityLastWord)
    void Cut(const CollisionInfo&) override {}  // the head is off: that is enough

protected:
    void BreakFirst(const CollisionInfo&) override { Break(Head()); }
    Routine LastWord(CollisionInfo hit) override {
        constexpr float STANDS_UP = 0.25f, HIGH = 60, FITS = 0.35f, STARTS = 0.2f, SKY = 190, RISES = 0.5f,
                        LEAN = 12, SWAYS = 0.14f, LOOSE = 330, FLIES_ON = 0.3f, HANGS = 0.3f, FALLS = 0.28f,
                        LIES = 0.2f, LEAVES = 0.5f, NEAR = 170, EYE_LEVEL = 75, FLIES_HOME = 1.7f;
        propeller = WeaponProp(hit);
        head = TakeHead();
        if (!head || !propeller) co_return;
        Light(head);
        head->SetLocalAngle(0);
        propeller->SetLocalScale(Vector3(SIZE));
        const Rect drawn = head->GetBelow<Picture>()->Bounds();
        const Vector3 hat = Vector3(drawn.Center().x, drawn.max.y, 0) - head->Position();
        localHub = hat * head->LocalScale();  // in the head's local space
        const Vector3 ground = FloorAt(head->Position().x) + Vector3(0, ChinHeight(head), 0),
                      sky = ground + Vector3(0, SKY, 0);
        co_await Toss(head, ground, HIGH, 0, STANDS_UP);
        Sounds::PlayAudioWithKey("weapon_whoosh");
        co_await Toss(propeller, ground + hat - Vector3(SIZE * MIDDLE, 0, 0), HIGH, TurnsTo(propeller, 0),
                      FITS);
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        Spin();
        PlayLoop("crate_fly_gun_loop");
        co_await Seconds(STARTS);
        Sounds::PlayAudioWithKey("bowkiter_wohoo");
        StartRoutine(MoveTo(head, sky, RISES, Ease::OutBack));
        for (float lean : {LEAN, -LEAN, LEAN, 0.f}) co_await Turn(head, lean, SWAYS);
        isOn = false;
        Sounds::PlayAudioWithKey("fatality_pop");
        Tween::To(this, FLIES_ON, [this](Vector3 at) { hub = at; }, hub, hub + Vector3(0, LOOSE, 0));
        co_await Seconds(HANGS);
        Victim().PlayVoice("gasp");
        co_await MoveTo(head, ground, FALLS, Ease::InQuad);
        Thud(FloorAt(ground.x), BODY);
        co_await Seconds(LIES);
        Tween::To(this, FLIES_ON, [this](Vector3 at) { hub = at; }, hub, ground + hat).SetEase(Ease::InQuad);
        co_await Seconds(FLIES_ON);
        isOn = true;
        Sounds::PlayAudioWithKey("weapon_hit_metal");
        co_await MoveTo(head, sky, LEAVES, Ease::InQuad);
        EndSoon();
        const Vector3 home = PositionInView(NEAR) + Vector3(0, EYE_LEVEL, 0);
        if ((home.x < head->Position().x) != head->IsMirrored()) TurnRound(head);
        StartRoutine(MoveTo(head, home, FLIES_HOME));
    }

private:
    static constexpr float MIDDLE = 43, SIZE = 1.9f;  // local x of the propeller's hub; scale

    // Spins the propeller from now on: on his head, or on its own if not isOn.
    void Spin() {
        constexpr float TURN = 0.3f, LEAST = 0.35f;
        isOn = true;
        Tween::Run(this, TURN,
                   [this](float t) {
                       if (!head || !propeller) return;
                       if (isOn) hub = head->PointToWorld(localHub);
                       const float wide = Lerp(1, LEAST, std::abs(std::sin(2 * PI * t)));
                       propeller->SetLocalScale({SIZE * wide, SIZE, 1});
                       propeller->SetAngle(isOn ? head->LocalEuler().z : 0);
                       propeller->SetPosition(propeller->PointToWorld({-MIDDLE, 0, 0}) + hub -
                                              propeller->Position());
                   })
            .SetEase(Ease::Linear)
            .Loops(-1);
    }

    Ref<SceneObject> head, propeller;
    Vector3 localHub{0}, hub{0};  // the hub's place: in the head's local space; in the world
    bool isOn = false;
};
REGISTER(FatalityPropeller)
