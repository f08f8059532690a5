#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// Even his ghost isn't safe from it. Nor when he has got away.
class FatalityMjolnir : public FatalityElectricity {
    FIELDS(FatalityMjolnir, FatalityElectricity, ghostBlueprint, anvilBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LOW = 40, HIGH = 150, RISES = 0.4f, SKY = 900, OVER_HIM = 250, COMES = 0.3f,
                        AIMS = 0.3f, HOPS = 170;
        co_await FatalityElectricity::Play(blow);
        PutAway(blow);
        Ref<SceneObject> ghost = Leave(ghostBlueprint, Floor() + Vector3(0, LOW, 0), Victim().IsFlipped());
        AudioManager::PlayAudioWithKey("magic_skull_fatality_ghost");
        Unfold(ghost);
        co_await MoveTo(ghost, Floor() + Vector3(0, HIGH, 0), RISES);
        if (!ghost) co_return;
        Ref<SceneObject> anvil = Leave(anvilBlueprint, Floor() + Vector3(0, SKY, 0));
        AudioManager::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(anvil, Floor() + Vector3(0, OVER_HIM, 0), COMES, Ease::OutQuad);
        co_await Seconds(AIMS);
        StartRoutine(MoveTo(anvil, Floor(), STAMPS, Ease::Linear));
        const Vector3 size = ghost->LocalScale();
        Flatten(ghost, Floor().y);
        co_await Seconds(STAMPS);
        Thud(Floor());
        for (const Ref<ParticleEffect>& bones : Object().GetAllBelow<ParticleEffect>()) bones->StopAndClear();
        co_await CreepOut(ghost, size);
        Curtain();
        co_await Toss(anvil, FloorAt(ghost->Position().x), HOPS, 0, AIMS);
        Flatten(ghost, Floor().y);
        Thud(ghost->Position());
    }

private:
    static constexpr float STAMPS = 0.12f;  // seconds

    static void Flatten(Ref<SceneObject> ghost, float ground) {
        constexpr float FLAT = 0.12f, WIDE = 3;
        const Vector3 size = ghost->LocalScale(), from = ghost->Position(), to(from.x, ground + 6, 0);
        Tween::Run(ghost, STAMPS, [=](float t) {
            ghost->SetPosition(from + (to - from) * t);
            ghost->SetLocalScale(size * Vector3(Lerp(1, WIDE, t), Lerp(1, FLAT, t), 1));
        });
    }
    // He creeps out at the side. He used to be taller, but it is over now.
    Routine CreepOut(Ref<SceneObject> ghost, Vector3 size) {
        constexpr float WAITS = 0.15f, TUG = 240, TUGS = 0.3f, RISES = 0.3f, SHORT = 0.42f, BROAD = 1.9f,
                        SIGHS = 0.3f, HEIGHT = 44, CLOSE = 360;
        const float side = Victim().IsFlipped() ? -1 : 1;
        co_await Seconds(WAITS);
        AudioManager::PlayAudioWithKey("character_ground_drag");
        Frame(CLOSE, -side * TUG / 2);
        co_await MoveTo(ghost, ghost->Position() - Vector3(side * TUG, 0, 0), TUGS, Ease::OutQuad);
        AudioManager::PlayAudioWithKey("fatality_pop");
        const Vector3 flat = ghost->LocalScale(), from = ghost->Position();
        Tween::Run(ghost, RISES, [=](float t) {
            ghost->SetPosition(from + Vector3(0, HEIGHT * t, 0));
            ghost->SetLocalScale({Lerp(flat.x, size.x * BROAD, t), Lerp(flat.y, size.y * SHORT, t), 1});
        }).SetEase(Ease::OutBack);
        co_await Seconds(RISES + SIGHS);
    }

    Ref<SceneObject> ghostBlueprint, anvilBlueprint;
};
REGISTER(FatalityMjolnir)
