#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// Even his ghost isn't safe from it.
class FatalityMjolnir : public FatalityElectricity {
    FIELDS(FatalityMjolnir, FatalityElectricity, ghostBlueprint, anvilBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float WAITS = 0.3f, LOW = 40, HIGH = 170, RISES = 1.1f, FLAT = 0.12f, WIDE = 1.7f,
                        SQUEEZED = 0.05f;
        co_await FatalityElectricity::Play(blow);
        co_await Seconds(WAITS);
        Ref<SceneObject> ghost = Leave(ghostBlueprint, Floor() + Vector3(0, LOW, 0), Victim().IsFlipped());
        AudioManager::PlayAudioWithKey("magic_skull_fatality_ghost");
        Unfold(ghost);
        co_await MoveTo(ghost, Floor() + Vector3(0, HIGH, 0), RISES);
        if (!ghost) co_return;
        StartRoutine(Drop(Leave(anvilBlueprint, Floor())));
        co_await Seconds(0.4f);
        const Vector3 size = ghost->LocalScale(), from = ghost->Position(), to = Floor() + Vector3(0, 6, 0);
        Tween::Run(ghost, SQUEEZED, [=](float t) {
            ghost->SetPosition(from + (to - from) * t);
            ghost->SetLocalScale(size * Vector3(Lerp(1, WIDE, t), Lerp(1, FLAT, t), 1));
        });
    }

private:
    Ref<SceneObject> ghostBlueprint, anvilBlueprint;
};
REGISTER(FatalityMjolnir)
