/*
 * Runs a scene in which a skull sucks in the victim's ghost, blows up his body and carries the
 * ghost away. Play awaits Drink, Belch and RideOff one after another and hands the same skull and
 * ghost along. Drink only hides the ghost, so RideOff can show it again. If the skull can't be
 * made, the victim just bursts open; if the ghost can't, Drink and RideOff return early and the
 * skull still belches.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The skull drinks the victim's ghost, hat and all, and belches, which blows his body apart. But the ghost
// comes up again, and rides off on the skull.
class FatalityMagicSkull : public FatalityBase {
    FIELDS(FatalityMagicSkull, FatalityBase, delayBeforeStart, explodeDelay, skullBlueprint, ghostBlueprint,
           runeEffectBlueprint, burningBodyEffectBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 420, ABOVE = 130, RISE = 0.4f, FALL = 0.25f, QUIET = 0.2f, MIDDLE = 62;
        BeginScene(VIEW_HEIGHT);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        HideWeapon(hit);
        Ref<SceneObject> skull = LeaveProp(skullBlueprint, hit.position, Victim().IsFlipped());
        if (!skull) co_return BurstOpen();
        LookAt(skull);
        const Vector3 above = AboveHead(ABOVE);
        co_await MoveTo(skull, above, RISE, Ease::OutBack);
        Own(Effect(runeEffectBlueprint, &Object(), AboveHead(0)));
        co_await Seconds(delayBeforeStart);
        PlayDeath("death_by_skull");
        Sounds::PlayAudioWithKey("magic_skull_fatality_explode");
        Ref<SceneObject> ghost = LeaveProp(ghostBlueprint, AboveHead(0));
        Disguise(ghost, {0, -14, 0}, 1);
        // The ghost may be null, and it is dereferenced here, hence the check; Drink and RideOff
        // do their own.
        if (ghost) Renderer::SetOrderRecursively(*ghost, BEHIND);
        co_await Drink(ghost, above);
        co_await Belch(skull, hit);
        co_await Seconds(QUIET);
        Frame(CLOSER);
        co_await MoveTo(skull, Floor() + Vector3(0, MIDDLE, 0), FALL, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        co_await Seconds(QUIET);
        co_await RideOff(skull, ghost, FlightSide(hit));
    }

private:
    static constexpr int BEHIND = 60;  // drawing order: behind the skull
    static constexpr float CLOSER = 390;

    // The skull sucks in his ghost, which gets long and thin, and holds on to him by its tail.
    Routine Drink(Ref<SceneObject> ghost, Vector3 mouth) {
        constexpr float THIN = 0.4f, LONG = 1.9f, SWALLOWED = 0.16f;
        if (!ghost) co_return;
        const Vector3 from = ghost->Position();
        // Covers half the way to the mouth while the ghost is stretched: for a mouth 130 units up
        // it ends 65 units up, 0.4 times as wide and 1.9 times as tall.
        Tween::Run(ghost, explodeDelay, [=](float t) {
            ghost->SetPosition(from + (mouth - from) * t * 0.5f);
            ghost->SetLocalScale({Lerp(1, THIN, t), Lerp(0.2f, LONG, t), 1});
        }).SetEase(Ease::InOutSine);
        co_await Seconds(explodeDelay);
        // now is read when this second tween is created, after the first has had its time, so the
        // pull goes on from where the ghost is. Width and height shrink to 0 on the way.
        Tween::Run(ghost, SWALLOWED, [=, now = ghost->Position()](float t) {
            ghost->SetPosition(now + (mouth - now) * t);
            ghost->SetLocalScale(Vector3(THIN * (1 - t), LONG * (1 - t), 1));
        });
        co_await Seconds(SWALLOWED);
        Sounds::PlayAudioWithKey("weapon_hit_wet");
        ghost->SetActive(false);
    }
    // The skull has drunk too fast. It belches, and that blows his body apart.
    Routine Belch(Ref<SceneObject> skull, CollisionInfo hit) {
        constexpr float SWELLS = 0.2f, LARGE = 1.3f;
        const Vector3 size = skull->LocalScale();
        Tween::Run(skull, SWELLS, [=](float t) {
            skull->SetLocalScale(size * Vector3(Lerp(1, LARGE, t), Lerp(1, LARGE, t), 1));
        });
        co_await Seconds(SWELLS);
        skull->SetLocalScale(size);
        Sounds::PlayAudioWithKey("belch");
        Shake(SWELLS, 10);
        if (Ref<SceneObject> belch = Effect("effects/TapDash", skull->Position())) belch->SetAngle(-90);
        Wound();
        Burst();
        Gore(HitBone(hit));
        KeepOnly(LIMBS);
        // KeepOnly has just been given the same list. Bone may find nothing for a part, which then
        // simply gets no fire.
        for (std::string_view part : LIMBS)
            if (Ref<BoneFollower> limb = Bone(part))
                Own(Effect(burningBodyEffectBlueprint, &limb->Object(), limb->Position()));
        // This sound was started in Play, before the ghost was drunk; the explosion takes over
        // from it.
        Sounds::StopAudioWithKey("magic_skull_fatality_explode", 0);
        Sounds::PlayAudioWithKey("rocket_explosion");
        Sounds::PlayAudioWithKey("frozen_spear_fatality_explode_4");
    }
    // The skull hiccups, and his ghost comes out on top. It looks around, and spurs the skull on.
    Routine RideOff(Ref<SceneObject> skull, Ref<SceneObject> ghost, float side) {
        constexpr float HOP = 22, UP = 0.1f, DOWN = 0.14f, OUTSIDE = 68, LOOKS = 0.5f, SIZE = 0.78f,
                        INSIDE = 24, FAR = 900, SEEN = 0.3f;
        const Vector3 place = skull->Position();
        if (!ghost) co_return;
        Sounds::Play("balloon_puff", {.pitch = 1.6f});
        ghost->SetActive(true);
        Wear(skull, ghost, {0, INSIDE, 0}, SIZE);
        Tween::To(
            ghost, UP, [ghost](float y) { ghost->SetLocalPosition({0, y, 0}); }, INSIDE, OUTSIDE)
            .SetEase(Ease::OutBack);
        // UP is also the time the ghost takes to rise from 24 to 68, so both go up together; place
        // then brings the skull back down to where it began.
        co_await MoveTo(skull, place + Vector3(0, HOP, 0), UP);
        co_await MoveTo(skull, place, DOWN, Ease::InQuad);
        co_await Seconds(LOOKS);
        Sounds::PlayAudioWithKey("magic_skull_fatality_ghost");
        Light(skull);
        Frame(CLOSER, side * FAR / 3);
        TurnRound(skull);
        // Scheduled before the ride is awaited, so the ending is called for 0.3 seconds into it,
        // not after it.
        After(SEEN, [this] { EndSoon(); });
        co_await Hop(skull, FAR, "weapon_ground_wood");
    }

    float delayBeforeStart = 0, explodeDelay = 0;
    Ref<SceneObject> skullBlueprint, ghostBlueprint;
    AssetLink runeEffectBlueprint, burningBodyEffectBlueprint;
};
REGISTER(FatalityMagicSkull)
