#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// The place is marked, and the sign falls. Now he has time to read it: beware of the duck.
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
        HideBody();
        StartRoutine(Beware());
    }

private:
    // His head comes down, reads, and looks up. It does just what is written there.
    Routine Beware() {
        constexpr float WAITS = 0.6f, SKY = 620, FALLS = 0.5f, ASIDE = 215, CLOSE = 330, READS = 0.65f,
                        LOOKS = 0.2f, UP = 24, WINGS = 700, COMES = 0.8f, SITS = 0.5f, DEEP = 42, ABOVE = 90;
        co_await Seconds(WAITS);
        if (IsOldJoke()) co_return co_await StagehandsWord(thrown);
        Ref<SceneObject> head = TakeHead();
        if (!head || !Satelite()) co_return Curtain();
        const float sign = Satelite()->Position().x, side = Victim().IsFlipped() ? 1 : -1;
        const Vector3 place = FloorAt(sign + side * ASIDE) + Vector3(0, ChinOf(head), 0);
        Frame(CLOSE, FloorAt(sign + side * ASIDE / 2));
        head->SetPosition(place + Vector3(0, SKY, 0));
        head->SetAngle(0);
        head->SetLocalScale({-side, 1, 1});  // it looks at the sign
        co_await MoveTo(head, place, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(READS);
        co_await Turn(head, -side * UP, LOOKS);
        AudioManager::PlayAudioWithKey("turkey_idle");
        const Vector3 nest(place.x, head->GetBelow<Picture>()->Bounds().max.y - DEEP, 0);
        Ref<SceneObject> duck = Leave(duckBlueprint, nest + Vector3(side * WINGS, SKY / 2, 0), side > 0);
        if (!duck) co_return Curtain();
        co_await MoveTo(duck, nest + Vector3(0, ABOVE, 0), COMES, Ease::OutSine);
        StartRoutine(Turn(head, 0, SITS));
        co_await MoveTo(duck, nest, SITS, Ease::InQuad);
        duck->GetBelow<Skeleton>()->Play(0, "sit", true);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        AudioManager::PlayAudioWithKey("turkey_hit");
        co_await Seconds(READS);
        Curtain();
    }
    Ref<SceneObject> groundMask, duckBlueprint;
    CollisionInfo thrown;
};
REGISTER(FatalityRoadSign)
