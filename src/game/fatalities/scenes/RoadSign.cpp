#include "game/fatalities/Falling.h"
#include "sound/Sounds.h"

// A road sign falls on the victim. His head lands beside it and reads: beware of the duck. Then a duck chases
// the head to the winner, just as it is drawn on the sign.
class FatalityRoadSign : public FatalitySatelite {
    FIELDS(FatalityRoadSign, FatalitySatelite, groundMask, duckBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 460;
        Frame(HEIGHT);
        weaponHit = hit;
        if (groundMask) Own(Scene::Instantiate(groundMask, Marks()))->SetPosition(Floor());
        co_await FatalitySatelite::Play(hit);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
        winnerSide = -FlightSide(weaponHit);
        if (Ref<Picture> drawn = Satelite()->GetBelow<Picture>()) drawn->SetFlipped(winnerSide < 0);
    }
    void StrikeVictim() override {
        FatalitySatelite::StrikeVictim();
        HideBody();
        StartRoutine(ReadSign());
    }

private:
    // His head reads the sign, while the duck comes up behind it.
    Routine ReadSign() {
        constexpr float WAITS = 0.45f, SKY = 620, FALLS = 0.35f, ASIDE = 210, CLOSE = 330, READS = 0.6f,
                        OFFSCREEN = 460, BEHIND = 190, COMES = 0.4f, STARES = 0.3f, SNAPS = 0.1f, GRIP = 24,
                        NEAR = 150, RUNS = 0.5f;
        co_await Seconds(WAITS);
        Ref<SceneObject> head = TakeHead();
        if (!head || !Satelite()) co_return EndSoon();
        const float sign = Satelite()->Position().x;
        const Vector3 place = FloorAt(sign - winnerSide * ASIDE) + Vector3(0, ChinHeight(head), 0);
        Frame(CLOSE, FloorAt(sign));
        Light(head);
        head->SetPosition(place + Vector3(0, SKY, 0));
        head->SetLocalAngle(0);
        head->SetLocalScale({winnerSide, 1, 1});  // it looks at the sign
        co_await MoveTo(head, place, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(READS);
        const Vector3 heels = FloorAt(sign - winnerSide * (ASIDE + BEHIND));
        Ref<SceneObject> duck =
            LeaveProp(duckBlueprint, heels - Vector3(winnerSide * OFFSCREEN, 0, 0), winnerSide < 0);
        if (!duck) co_return EndSoon();
        co_await MoveTo(duck, heels, COMES, Ease::OutSine);
        Sounds::PlayAudioWithKey("duck_quack");
        TurnRound(head);
        co_await Seconds(STARES);
        TurnRound(head);
        // The duck bites into his hair, and doesn't let go.
        const Rect bird = duck->GetBelow<Renderer>()->Bounds(), hair = head->Get<Picture>()->Bounds();
        const float gap = winnerSide > 0 ? hair.min.x - bird.max.x : bird.min.x - hair.max.x;
        co_await MoveTo(duck, duck->Position() + Vector3(winnerSide * (gap + GRIP), 0, 0), SNAPS,
                        Ease::InQuad);
        Sounds::PlayAudioWithKey("duck_quack");
        Effect("effects/HitSmall", {winnerSide > 0 ? hair.min.x : hair.max.x, hair.Center().y, 0});
        Victim().PlayVoice("scream");
        duck->SetParent(head);
        StartRoutine(Hop(head, std::abs(PositionInView(NEAR).x - head->Position().x)));
        co_await Seconds(RUNS);
        EndSoon();
    }
    Ref<SceneObject> groundMask, duckBlueprint;
    CollisionInfo weaponHit;
    float winnerSide = 1;  // direction to the winner, 1 or -1: the head runs there, as on the sign
};
REGISTER(FatalityRoadSign)
