#include "game/fatalities/LastWord.h"

// The machete came with a snake, who swallows the victim. His head comes out at her other end and screams.
// She flees, but can't get away from it.
class FatalityMachete : public FatalityLastWord {
    FIELDS(FatalityMachete, FatalityLastWord, snakeBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float MOUTH = 75, CRAWLS = 0.45f, BITES = 0.42f, QUIET = 0.1f, STARES = 0.25f,
                        OFFSCREEN = 1100, VIEW_HEIGHT = 330, LENGTH = 130, FLEES = 1.1f;
        Ref<SceneObject> blade = WeaponProp(hit);
        Ref<BoneFollower> meal = Head();
        if (!blade || !meal) co_return;
        if (Ref<Picture> drawn = blade->GetBelow<Picture>()) drawn->ShowPart("snake", false);
        const float side = meal->Position().x < blade->Position().x ? -1 : 1;
        Ref<SceneObject> snake = LeaveProp(snakeBlueprint, FloorAt(blade->Position().x), side < 0);
        if (!snake) co_return;
        Ref<Skeleton> body = snake->GetBelow<Skeleton>();
        Unfold(snake);
        Light(snake);
        Frame(VIEW_HEIGHT, meal->Position() - Vector3(side * LENGTH, 0, 0));
        Sounds::PlayAudioWithKey("character_ground_drag");
        co_await MoveTo(snake, FloorAt(meal->Position().x - side * MOUTH), CRAWLS);
        Sounds::PlayAudioWithKey("joker_grenade_fatality_eat");
        After(BITES, [this] {
            swallowed = TakeHead();
            if (swallowed) swallowed->SetActive(false);
            HideBody();  // she has swallowed all of him
        });
        co_await PlayAnimation(body, "swallow");
        ShowSwallowedHead(body);
        co_await Seconds(QUIET);
        co_await PlayAnimation(body, "look_back");
        Victim().PlayVoice("scream");
        EndSoon();
        co_await Seconds(STARES);
        body->Play(0, "crawl", true);
        co_await MoveTo(snake, snake->Position() + Vector3(side * OFFSCREEN, 0, 0), FLEES, Ease::InQuad);
    }
    void BreakFirst(const CollisionInfo&) override {
        constexpr float FASTEST = 450;  // units per second; a faster head isn't down yet when she bites
        Break(Head());                  // the snake can't swallow him in one piece
        if (Ref<RigidBody> meal = BodyOf(Head()))
            meal->SetVelocity({meal->Velocity().x, std::min(meal->Velocity().y, FASTEST), 0});
    }

private:
    // His head comes out at the snake's other end, looking backwards.
    void ShowSwallowedHead(const Ref<Skeleton>& snake) {
        constexpr float CHIN = 14, SIZE = 1.1f;
        if (!swallowed) return;
        swallowed->SetActive(true);
        Wear(CreateBoneAnchor(snake, "link_9"), swallowed, {0, CHIN, 0}, SIZE);
        TurnRound(swallowed);
        Sounds::PlayAudioWithKey("fatality_pop");
    }
    Ref<SceneObject> snakeBlueprint, swallowed;
};
REGISTER(FatalityMachete)
