/*
 * Holds the spike animation at its first frame from OnEnable until the first collision, which lets
 * it run and plays a sound. Collided also hands the seed's velocity to a character's root body, or
 * plays a second animation when his IsFinishHim is set.
 */
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/weapons/WeaponGeneral.h"
#include "sound/Sounds.h"

// Its spikes come out at the first hit.
class SpikySeed : public WeaponGeneral {
public:
    FIELDS(SpikySeed, WeaponGeneral, spikySeedAnimation)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        // Read before the base class handles the hit, in case that changes velocity.
        const Vector3 flight = velocity;
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        if (!receiver) return {};
        if (!std::exchange(isFirstCollide, true)) {
            if (spikySeedAnimation) spikySeedAnimation->SetManual(false);
            Sounds::PlayAudioWithKey("watermelon_collision_1");
        }
        Ref<Character> character = receiver.As<Character>();
        if (!character) return receiver;
        if (character->IsFinishHim) {
            if (spikySeedAnimation) spikySeedAnimation->Play(0, "seed_spikes_scale", false);
        } else if (Ref<RigidBody> body = character->RootRigidBody()) {
            // Replaces the body's velocity, whatever its mass: a seed flying at 600 sends him off
            // at 600.
            body->SetVelocity(flight);
        }
        return receiver;
    }
    void OnEnable() override {
        if (spikySeedAnimation) {
            spikySeedAnimation->SetManual(true);
            spikySeedAnimation->Play(0, "seed_spikes", false);
            spikySeedAnimation->Step(0);
        }
        WeaponGeneral::OnEnable();
    }

private:
    Ref<Skeleton> spikySeedAnimation;
    // True from the first hit on, so later hits leave the animation alone.
    bool isFirstCollide = false;
};
REGISTER(SpikySeed)
