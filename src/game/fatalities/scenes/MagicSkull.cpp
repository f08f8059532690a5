#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

// A ghost at his head, his soul leaves him, and what is left bursts into flames.
class FatalityMagicSkull : public FatalityBase {
    FIELDS(FatalityMagicSkull, FatalityBase, delayBeforeStart, explodeDelay, runeEffectBlueprint,
           soulStealingEffectBlueprint, burningBodyEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        AudioManager::PlayAudioWithKey("fatality_start");
        AudioManager::PlayAudioWithKey("magic_skull_fatality_ghost");
        Frame(460);
        Own(Effect(runeEffectBlueprint, &Object(), AboveHead(0)));
        co_await Seconds(delayBeforeStart);
        co_await Seconds(DeathClip("death_by_skull") / 4);
        AudioManager::PlayAudioWithKey("magic_skull_fatality_explode");
        Own(Effect(soulStealingEffectBlueprint, &Object(), Body()->Position()));
        co_await Seconds(explodeDelay);
        Burst();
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
