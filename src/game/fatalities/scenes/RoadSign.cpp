#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// The place is marked, and the sign falls. Now he has time to read it: beware of the duck. All happens just
// as it is drawn there.
class FatalityRoadSign : public FatalitySatelite {
    FIELDS(FatalityRoadSign, FatalitySatelite, groundMask, duckBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HEIGHT = 460;
        Frame(HEIGHT);
        thrown = blow;
        if (groundMask) Own(Scene::Instantiate(groundMask, Marks()))->SetPosition(Floor());
        co_await FatalitySatelite::Play(blow);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
    }
    void StrikeVictim() override {
        FatalitySatelite::StrikeVictim();
        HideBody();
        StartRoutine(Beware());
    }

private:
    // His head comes down and reads. The duck is behind him.
    Routine Beware() {
        constexpr float WAITS = 0.45f, SKY = 620, FALLS = 0.35f, ASIDE = 210, CLOSE = 330, READS = 0.6f,
                        WINGS = 460, BEHIND = 150, COMES = 0.45f, STARES = 0.35f, FLEES = 400, SECONDS = 0.9f;
        co_await Seconds(WAITS);
        if (IsOldJoke()) co_return co_await StagehandsWord(thrown);
        Ref<SceneObject> head = TakeHead();
        if (!head || !Satelite()) co_return Curtain();
        const float sign = Satelite()->Position().x;
        const Vector3 place = FloorAt(sign - ASIDE) + Vector3(0, ChinOf(head), 0);
        Frame(CLOSE, FloorAt(sign));
        head->SetPosition(place + Vector3(0, SKY, 0));
        head->SetAngle(0);
        head->SetLocalScale(Vector3(1));  // it looks at the sign
        co_await MoveTo(head, place, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(READS);
        const Vector3 heels = FloorAt(sign - ASIDE) - Vector3(BEHIND, 0, 0);
        Ref<SceneObject> duck = Leave(duckBlueprint, heels - Vector3(WINGS, 0, 0));
        if (!duck) co_return Curtain();
        co_await MoveTo(duck, heels, COMES, Ease::OutSine);
        AudioManager::PlayAudioWithKey("duck_quack");
        TurnRound(head);
        co_await Seconds(STARES);
        TurnRound(head);
        AudioManager::PlayAudioWithKey("character_man_normal_scream");
        After(SECONDS / 2, [this] { Curtain(); });
        StartRoutine(Hop(head, FLEES));
        co_await MoveTo(duck, heels + Vector3(FLEES, 0, 0), SECONDS, Ease::Linear);
    }
    Ref<SceneObject> groundMask, duckBlueprint;
    CollisionInfo thrown;
};
REGISTER(FatalityRoadSign)
