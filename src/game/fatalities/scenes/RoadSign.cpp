#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// The place is marked, and the sign falls: beware of the duck. One should have read it.
class FatalityRoadSign : public FatalitySatelite {
    FIELDS(FatalityRoadSign, FatalitySatelite, groundMask, duckBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 460;
        Frame(HEIGHT);
        thrown = blow;
        if (groundMask)
            Own(Scene::Instantiate(groundMask, Manager().GetLevel()->FXsTransform()))->SetPosition(Floor());
        co_await FatalitySatelite::Play(blow);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
    }
    void StrikeVictim() override {
        FatalitySatelite::StrikeVictim();
        StartRoutine(Beware());
    }

private:
    // It does just what is written there.
    Routine Beware() {
        constexpr float WAITS = 1.5f, WINGS = 760, SKY = 260, COMES = 0.8f, BITES = 0.12f, TUGS = 0.14f,
                        TUG = 26, LEAVES = 1.3f, HIGH = 60;
        static constexpr Vector3 BEAK{62, 48, 0};
        co_await Seconds(WAITS);
        if (IsOldJoke()) co_return co_await StagehandsWord(thrown);
        const float side = Victim().IsFlipped() ? 1 : -1;
        const Vector3 prey = Remains() + Vector3(0, HIGH / 2, 0);
        Ref<SceneObject> duck = Bring(duckBlueprint, prey + Vector3(side * WINGS, SKY, 0), side > 0);
        if (!duck) co_return;
        AudioManager::PlayAudioWithKey("turkey_idle");
        const Vector3 beak = duck->PointToWorld(BEAK) - duck->Position();
        co_await MoveTo(duck, prey - beak + Vector3(0, HIGH, 0), COMES, Ease::OutSine);
        co_await MoveTo(duck, prey - beak, BITES, Ease::InQuad);
        AudioManager::PlayAudioWithKey("meat_character_hit");
        Shake(0.2f, 8);
        Gore(Body());
        TurnRound(duck);
        Carry("body", duck, BEAK);
        for (int tug = 0; tug < 3; ++tug) {
            co_await MoveTo(duck, duck->Position() + Vector3(side * TUG, TUG / 2, 0), TUGS);
            co_await MoveTo(duck, duck->Position() - Vector3(side * TUG / 2, TUG / 4, 0), TUGS / 2);
        }
        AudioManager::PlayAudioWithKey("turkey_hit");
        Curtain();
        co_await MoveTo(duck, duck->Position() + Vector3(side * WINGS, 1.6f * SKY, 0), LEAVES, Ease::InQuad);
    }
    Ref<SceneObject> groundMask, duckBlueprint;
    CollisionInfo thrown;
};
REGISTER(FatalityRoadSign)
