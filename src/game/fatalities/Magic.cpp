// The skull, the plasma grenade and the boomerang.

#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A ghost at his head, his soul leaves him, and what is left bursts into flames.
class FatalityMagicSkull : public FatalityBase {
    FIELDS(FatalityMagicSkull, FatalityBase, delayBeforeStart, explodeDelay, runeEffectBlueprint,
           soulStealingEffectBlueprint, burningBodyEffectBlueprint)
protected:
    // The collision counts only at the end, where HitBone(blow) picks the bone that bleeds. Before
    // that the scene is a chain of waits: the rune over his head, delayBeforeStart, a part of the
    // death clip, the soul, explodeDelay, the burst.
    Routine Play(CollisionInfo blow) override {
        AudioManager::PlayAudioWithKey("fatality_start");
        AudioManager::PlayAudioWithKey("magic_skull_fatality_ghost");
        Frame(460);
        Own(Effect(runeEffectBlueprint, &Object(), AboveHead(0)));
        co_await Seconds(delayBeforeStart);
        // DeathClip gives back a number of seconds, and the scene goes on after a quarter of it.
        // For a clip of 2 seconds the soul would leave him after 0.5.
        co_await Seconds(DeathClip("death_by_skull") / 4);
        AudioManager::PlayAudioWithKey("magic_skull_fatality_explode");
        Own(Effect(soulStealingEffectBlueprint, &Object(), Body()->Position()));
        co_await Seconds(explodeDelay);
        Burst();
        // Each ragdoll part gets a fire of its own, placed at that part and tied to its object.
        // Empty entries in the array are skipped.
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
            if (part) Effect(burningBodyEffectBlueprint, &part->Object(), part->Position());
        Gore(HitBone(blow));
        Wound();
        AudioManager::StopAudioWithKey("magic_skull_fatality_explode", 0);
        AudioManager::PlayAudioWithKey("rocket_explosion");
        Cheer();
    }

private:
    float delayBeforeStart = 0, explodeDelay = 0;
    AssetLink runeEffectBlueprint, soulStealingEffectBlueprint, burningBodyEffectBlueprint;
};
REGISTER(FatalityMagicSkull)

// All above the belt flies off; the legs stay where they stood. Then the head comes back to them, and fits.
class FatalityPlasmaGrenade : public FatalityBase {
    FIELDS(FatalityPlasmaGrenade, FatalityBase, explodeCharacterForce)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float NECK = 12, STAND = 1.1f, SPIN = 3;
        const float f = explodeCharacterForce;
        Announce();
        Manager().CharacterRagdoll()->Deactivate();  // the blast has bent his knees
        // The order matters from here on: with the ragdoll off the pose can take hold, one
        // animation step brings the bones into it, and only then does the ragdoll start again,
        // from straight legs.
        Pose("death_by_guillotine_pose");
        Manager().CharacterAnimation()->Step(1);
        Victim().ApplyCharacterRagdoll(false);
        std::vector<Ref<RigidBody>> standing;
        for (const char* leg : {"shin_l", "thigh_l", "shin_r", "thigh_r"})
            if (Ref<RigidBody> part = BodyOf(Manager().GetUtilityBone(leg))) {
                // Kinematic parts are not moved by forces, so the shins and thighs stay upright
                // while the rest is flung away. They are collected in `standing` to be released
                // together at the end.
                part->SetKinematic(true);
                standing.push_back(part);
            }
        // Read before anything is flung, because the body itself flies off below. This is the
        // place the head has to come back to, 12 units above the body's position.
        const Vector3 hips = Body()->Position() + Vector3(0, NECK, 0);
        Fling("head", {0, f, 0});
        // Arms fly outwards and up, each to its own side. With a force of 100 the left parts get
        // (-100, 100), the right ones (100, 100), and the trunk further down only (40, 50).
        for (const std::string part : {"arm", "forearm", "hand"}) {
            Fling(part + "_l", {-f, f, 0});
            Fling(part + "_r", {f, f, 0});
        }
        Fling("body", {0.4f * f, 0.5f * f, 0});
        Gore(Head());
        Gore(Body());
        Wound();
        Ref<RigidBody> head = BodyOf(Head());
        if (!head) co_return;
        // Both conditions are needed: a head that is still rising does not count, even when it is
        // lower than the stump.
        co_await Until([&] { return head->Velocity().y < 0 && head->Position().y < hips.y; });
        // Physics has to let go of the head before it is set on the stump, or it would go on
        // falling. It then joins `standing`, so that it topples together with the legs.
        head->SetKinematic(true);
        head->Object().SetPosition(hips);
        standing.push_back(head);
        co_await Seconds(STAND);
        for (const Ref<RigidBody>& part : standing) {
            part->SetKinematic(false);
            part->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
        }
    }

private:
    float explodeCharacterForce = 0;
};
REGISTER(FatalityPlasmaGrenade)

// It flies on. He shows the shooter what he thinks of that, and it comes back from the other side.
class FatalityBoomerang : public FatalityBase {
    FIELDS(FatalityBoomerang, FatalityBase, boomerangBlueprint)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float THINKS = 0.7f, RETURNS = 0.6f;  // seconds
        constexpr float FAR = 900, TURNS = 4, SIZE = 1.7f;
        Announce();
        Pose("taunt");
        co_await Seconds(THINKS);
        // The offset points away from the shooter. If he stands at 100 and the victim at 500, it
        // is (900, 225), so the boomerang enters from beyond the victim, and from above.
        const Vector3 behind(Actor().Position().x < Victim().Position().x ? FAR : -FAR, FAR / 4, 0);
        Ref<SceneObject> boomerang = Bring(boomerangBlueprint, Body()->Position() + behind);
        if (boomerang) {
            boomerang->SetLocalScale(SIZE);
            // The flight takes twice RETURNS and passes through the victim halfway: 1 - 2t is 1 at
            // the start, 0 at t = 0.5 and -1 at the end, as far off on the other side. `to` is
            // fixed at the throw, so later movements of the body don't bend the path.
            Tween::Run(boomerang, 2 * RETURNS, [=, to = Body()->Position()](float t) {
                boomerang->SetPosition(to + behind * (1 - 2 * t));
                boomerang->SetAngle(360 * TURNS * t);
            }).SetEase(Ease::Linear);
        }
        AudioManager::PlayAudioWithKey("boomerang_activation_flying");
        // Half of the flight, which is when the boomerang reaches him. This holds only while the
        // tween above is linear and lasts 2 * RETURNS.
        co_await Seconds(RETURNS);
        // The flag is read after the waits, as it may have changed meanwhile. Without it the
        // boomerang just flies through, with no burst and no shaking.
        if (!Victim().IsFinishHim) co_return;
        BurstOpen();
        Shake(0.5f, 10);
    }

private:
    Ref<SceneObject> boomerangBlueprint;
};
REGISTER(FatalityBoomerang)
