#include "game/fatalities/LastWord.h"

// It is only one half of a pair. Over what is left of him the two find each other, and have a future.
class FatalityHatchet : public FatalityLastWord {
    FIELDS(FatalityHatchet, FatalityLastWord, halfBlueprint)
protected:
    Routine LastWord(CollisionInfo blow) override {
        constexpr float GETS_UP = 0.5f, APART = 62, WINGS = 620, TALL = 40, SEES = 0.35f, KISS = 0.25f,
                        LEAN = 20, LOVES = 0.6f, SMALL = 0.4f, ONE_BY_ONE = 0.14f;
        std::vector<Ref<SceneObject>> children;
        Ref<SceneObject> one = Thing(blow);
        if (!one) co_return;
        const Vector3 place = Remains();
        Ref<SceneObject> first = Bring(halfBlueprint, one->Position(), away < 0);
        one->SetActive(false);
        StartRoutine(Toss(first, place - Vector3(away * APART, 0, 0), TALL, 0, GETS_UP));
        Ref<SceneObject> second = Bring(halfBlueprint, FloorAt(place.x + away * WINGS), away > 0);
        co_await Hop(second, WINGS - APART - 40);
        co_await Toss(second, place + Vector3(away * APART, 0, 0), TALL, 0, SEES);
        co_await Seconds(SEES);
        StartRoutine(Turn(first, -away * LEAN, KISS));
        co_await Turn(second, away * LEAN, KISS);
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        Effect("effects/ExplosionHearts", place + Vector3(0, 90, 0));
        co_await Seconds(LOVES);
        StartRoutine(Turn(first, 0, KISS));
        co_await Turn(second, 0, KISS);
        TurnRound(second);
        for (float behind : {0.f, 60.f, 115.f}) {
            Ref<SceneObject> small = Bring(halfBlueprint, place - Vector3(away * behind, 0, 0), away < 0);
            if (!small) continue;
            small->SetLocalScale(small->LocalScale() * SMALL);
            Unfold(small);
            AudioManager::PlayAudioWithKey("egg_create");
            children.push_back(small);
            co_await Seconds(ONE_BY_ONE);
        }
        for (const Ref<SceneObject>& small : children) StartRoutine(Hop(small, WINGS));
        StartRoutine(Hop(first, WINGS));
        Curtain();
        co_await Hop(second, WINGS);
    }

private:
    Ref<SceneObject> halfBlueprint;
};
REGISTER(FatalityHatchet)
