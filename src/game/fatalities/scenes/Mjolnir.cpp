/*
 * Plays the hammer scene as a chain of coroutines that follows the inherited electric one. Play
 * brings a first ghost, drops the hammer on it, tosses the hammer aside onto a second, smaller
 * ghost, and hands over to SitOn. The hammer's flights are started without waiting and matched by
 * timed pauses, so the constants in seconds depend on one another. BringGhost and Flatten serve
 * both stamps.
 */
#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// The hammer stamps on the victim's ghost, and on the ghost's ghost. The next ghost sits down on the hammer,
// where it is safe.
class FatalityMjolnir : public FatalityElectricity {
    FIELDS(FatalityMjolnir, FatalityElectricity, ghostBlueprint, hammerBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float LARGE = 1.6f, SMALL = 1, SKY = 900, COMES = 0.25f, ASIDE = 260, HIGH = 170,
                        AIMS = 0.3f, VIEW_HEIGHT = 420;
        co_await FatalityElectricity::Play(hit);
        HideWeapon(hit);
        const float side = Victim().IsFlipped() ? -1 : 1;
        // Centres the view between the two places of stamping: with side 1 the ghosts stand at 0
        // and -260, and the centre is at -130.
        Frame(VIEW_HEIGHT, -side * ASIDE / 2);
        Ref<SceneObject> ghost = BringGhost(Floor(), LARGE);
        Ref<SceneObject> hammer = LeaveProp(hammerBlueprint, Floor() + Vector3(0, SKY, 0), side > 0);
        if (!ghost || !hammer) co_return EndSoon();
        co_await Seconds(RISES + LOOKS);
        Sounds::PlayAudioWithKey("satellite_flying");
        StartRoutine(MoveTo(hammer, Floor(), COMES, Ease::InQuad));
        // The hammer falls for 0.25 s. Flatten starts after 0.17 s and takes 0.08 s, so the ghost
        // is flat just as the hammer reaches the floor. The toss below is timed the same way, so
        // COMES and AIMS must stay longer than STAMPS.
        co_await Seconds(COMES - STAMPS);
        co_await Flatten(ghost);
        for (const Ref<ParticleEffect>& bones : Object().GetAllBelow<ParticleEffect>()) bones->StopAndClear();
        ghost = BringGhost(Floor(-side * ASIDE), SMALL);
        co_await Seconds(RISES + LOOKS);
        StartRoutine(Toss(hammer, Floor(-side * ASIDE), HIGH, 0, AIMS));
        co_await Seconds(AIMS - STAMPS);
        co_await Flatten(ghost);
        co_await SitOn(hammer);
    }

private:
    static constexpr float STAMPS = 0.08f, RISES = 0.25f, LOOKS = 0.15f;  // seconds

    // Returns while the ghost is still rising (80 units at size 1.6, 50 at size 1). Callers must
    // let RISES pass before Flatten, or two movements would set its position at once.
    Ref<SceneObject> BringGhost(Vector3 place, float size) {
        constexpr float HEIGHT = 50;
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, place, Victim().IsFlipped());
        if (!ghost) return {};
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        ghost->SetLocalScale(ghost->LocalScale() * size);
        Unfold(ghost);
        StartRoutine(MoveTo(ghost, place + Vector3(0, HEIGHT * size, 0), RISES, Ease::OutBack));
        return ghost;
    }
    Routine Flatten(Ref<SceneObject> ghost) {
        constexpr float FLAT = 0.1f, WIDE = 2;
        // Size and place are read once, before the tween, so each step scales from the start
        // values and not from the last step. The ghost ends twice as wide and a tenth as high.
        const Vector3 size = ghost->LocalScale(), from = ghost->Position(), to = FloorAt(from.x);
        Tween::Run(ghost, STAMPS, [=](float t) {
            ghost->SetPosition(from + (to - from) * t);
            ghost->SetLocalScale(size * Vector3(Lerp(1, WIDE, t), Lerp(1, FLAT, t), 1));
        });
        co_await Seconds(STAMPS);
        Thud(to, "mjolnir_ground_collision");
    }
    // The last ghost appears on the hammer's handle and can't be shaken off, so they hop away together.
    Routine SitOn(Ref<SceneObject> hammer) {
        constexpr float SIZE = 0.55f, SHAFT = -11, TOP = 106, ABOVE = 22, LEAN = 14, SHAKES = 0.1f,
                        NEAR = 190;
        co_await Seconds(LOOKS);
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, hammer->Position());
        Wear(hammer, ghost, {SHAFT, TOP + ABOVE, 0}, SIZE);
        Unfold(ghost);
        Sounds::PlayAudioWithKey("fatality_pop");
        co_await Seconds(RISES);
        // The routine goes on after EndSoon(): three turns of 0.1 s and the hop still follow.
        EndSoon();
        for (float angle : {LEAN, -LEAN, 0.f}) co_await Turn(hammer, angle, SHAKES);
        co_await HopIntoView(hammer, NEAR, "weapon_ground_metal");
    }

    Ref<SceneObject> ghostBlueprint, hammerBlueprint;
};
REGISTER(FatalityMjolnir)
