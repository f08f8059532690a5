#include "game/fatalities/LastWord.h"

// It came with the snake, and she is hungry.
class FatalityMachete : public FatalityLastWord {
    FIELDS(FatalityMachete, FatalityLastWord, snakeBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float MOUTH = 75, CRAWLS = 0.7f, BITES = 0.42f, WINGS = 900, LEAVES = 1.5f;
        Ref<SceneObject> blade = Thing(blow);
        Ref<BoneFollower> meal = Head();
        if (!blade || !meal) co_return;
        if (Ref<Picture> drawn = blade->GetBelow<Picture>()) drawn->ShowPart("snake", false);
        const float side = meal->Position().x < blade->Position().x ? -1 : 1;
        Ref<SceneObject> snake = Bring(snakeBlueprint, FloorAt(blade->Position().x), side < 0);
        if (!snake) co_return;
        Unfold(snake);
        co_await MoveTo(snake, FloorAt(meal->Position().x - side * MOUTH), CRAWLS);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat");
        After(BITES, [puppet = Manager().CharacterAnimation(), meal] {
            puppet->SetBoneScale(puppet->Bone(meal->BoneName()), Vector2(0));
        });
        Ref<Skeleton> body = snake->GetBelow<Skeleton>();
        co_await Act(body, "swallow");
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        body->Play(0, "full", true);
        After(LEAVES / 3, [this] { Curtain(); });
        co_await MoveTo(snake, snake->Position() + Vector3(side * WINGS, 0, 0), LEAVES, Ease::InQuad);
    }
    void BreakFirst(const CollisionInfo&) override { Break(Head()); }  // more than a mouthful

private:
    Ref<SceneObject> snakeBlueprint;
};
REGISTER(FatalityMachete)
