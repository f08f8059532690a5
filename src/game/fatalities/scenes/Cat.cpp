#include "game/fatalities/Breaking.h"

// She sits beside his head, looks at us, and pushes it a little. And a little more. Then she lies down on
// him.
class FatalityCat : public FatalityBreak {
    FIELDS(FatalityCat, FatalityBreak, catBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float JUMPS = 0.35f, INNOCENT = 0.4f, NUDGE = 130, LAST_PUSH = 900, BESIDE = 74,
                        PAW = 0.12f, FUR = 22, SPIN = 9;
        co_await FatalityBreak::Play(blow);
        if (IsOldJoke()) {
            co_await Seconds(LIES_STILL);
            co_return co_await StagehandsWord(blow);
        }
        Ref<RigidBody> head = BodyOf(Head());
        const float away = Towards(blow);
        Ref<SceneObject> cat = Leave(catBlueprint, blow.position, away < 0);
        PutAway(blow);
        if (!cat || !head) co_return;
        auto beside = [&] { return Floor(head->Position().x - away * BESIDE - Victim().Position().x); };
        co_await MoveTo(cat, beside(), JUMPS, Ease::InQuad);
        head->SetVelocity(Vector3(0));
        head->SetSpin(0);
        for (float push : {NUDGE, NUDGE, LAST_PUSH}) {
            co_await Seconds(INNOCENT);
            AudioManager::PlayAudioWithKey("weapon_hit_soft");
            StartRoutine(MoveTo(cat, cat->Position() + Vector3(away * 20, 0, 0), PAW));
            head->SetVelocity({away * push, push / 4, 0});
            head->SetSpin(-away * SPIN);
            co_await Seconds(INNOCENT);
            if (push != LAST_PUSH) co_await MoveTo(cat, beside(), PAW);
        }
        TurnRound(cat);
        co_await MoveTo(cat, {Remains().x, TopOfRemains() - FUR, 0}, JUMPS);
        AudioManager::PlayAudioWithKey("nyan_cat_create_1");
        Curtain();
    }
    void BreakFirst(const CollisionInfo&) override { Break(Head()); }

private:
    Ref<SceneObject> catBlueprint;
};
REGISTER(FatalityCat)
