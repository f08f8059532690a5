#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// Even his ghost isn't safe from it.
class FatalityMjolnir : public FatalityElectricity {
    FIELDS(FatalityMjolnir, FatalityElectricity, ghostBlueprint, anvilBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LOW = 40, HIGH = 150, RISES = 0.4f, FLAT = 0.12f, WIDE = 3, SKY = 900, OVER_HIM = 250,
                        COMES = 0.3f, AIMS = 0.35f, STAMPS = 0.12f;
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
        const Vector3 size = ghost->LocalScale(), from = ghost->Position(), to = Floor() + Vector3(0, 6, 0);
        Tween::Run(ghost, STAMPS, [=](float t) {
            ghost->SetPosition(from + (to - from) * t);
            ghost->SetLocalScale(size * Vector3(Lerp(1, WIDE, t), Lerp(1, FLAT, t), 1));
        });
        co_await Seconds(STAMPS);
        Thud(Floor());
        for (const Ref<ParticleEffect>& bones : Object().GetAllBelow<ParticleEffect>()) bones->StopAndClear();
        co_await CreepOut(ghost, size, anvil);
    }

private:
    // He creeps out at the side. He used to be taller.
    Routine CreepOut(Ref<SceneObject> ghost, Vector3 size, Ref<SceneObject> anvil) {
        constexpr float WAITS = 0.15f, TUG = 115, TUGS = 0.2f, REST = 0.08f, RISES = 0.35f, SHORT = 0.42f,
                        BROAD = 1.9f, LOOKS = 0.15f, LEAVES = 2.4f, SKY = 620, HEIGHT = 44, CLOSE = 330;
        const float side = Victim().IsFlipped() ? -1 : 1;
        co_await Seconds(WAITS);
        for (int tug = 0; tug < 2; ++tug) {
            AudioManager::PlayAudioWithKey("character_ground_drag");
            co_await MoveTo(ghost, ghost->Position() - Vector3(side * TUG, 0, 0), TUGS, Ease::OutQuad);
            co_await Seconds(REST);
        }
        AudioManager::PlayAudioWithKey("fatality_pop");
        const Vector3 flat = ghost->LocalScale(), from = ghost->Position();
        Frame(CLOSE, (from.x - Victim().Position().x) / 2);
        Tween::Run(ghost, RISES, [=](float t) {
            ghost->SetPosition(from + Vector3(0, HEIGHT * t, 0));
            ghost->SetLocalScale({Lerp(flat.x, size.x * BROAD, t), Lerp(flat.y, size.y * SHORT, t), 1});
        }).SetEase(Ease::OutBack);
        StartRoutine(TapFoot(anvil));
        co_await Seconds(RISES + LOOKS);
        Curtain();
        co_await MoveTo(ghost, ghost->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad);
    }

    // It is a shoe as well. Is he still there?
    Routine TapFoot(Ref<SceneObject> anvil) {
        constexpr float LIFTS = 9, UP = 0.14f, DOWN = 0.07f;
        for (;;) {
            co_await Turn(anvil, LIFTS, UP);
            co_await Turn(anvil, 0, DOWN, Ease::InQuad);
            AudioManager::PlayAudioWithKey("weapon_ground_metal");
        }
    }

    Ref<SceneObject> ghostBlueprint, anvilBlueprint;
};
REGISTER(FatalityMjolnir)
