#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Breaking.h"

// One part is off. Three more chops, and nothing drops. He breathes out: now the rest does.
class FatalityCleaver : public FatalityBreak {
    FIELDS(FatalityCleaver, FatalityBreak)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float STARTLED = 0.45f, CHOP = 0.13f, WAITS = 0.75f, RELIEVED = 0.55f;
        Announce();
        Victim().ApplyCharacterRagdoll(false);
        Break(Manager().GetUtilityBone("arm_r"));
        co_await NextStep();  // then it is off
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->WholeRigidbodies())
            part->SetKinematic(true);
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
        Pose("face_scream");
        co_await Seconds(STARTLED);
        for (int chop = 0; chop < 3; ++chop) {
            for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->WholeRigidbodies())
                Effect(AssetLink("effects/Sparks"), nullptr, part->Position());
            AudioManager::PlayAudioWithKey("axe_brutality_collision");
            Shake(CHOP, 4);
            co_await Seconds(CHOP);
        }
        co_await Seconds(WAITS);
        Pose("face_default");  // still all there!
        co_await Seconds(RELIEVED);
        Collapse();
        for (const char* part :
             {"head", "arm_l", "arm_r", "forearm_l", "forearm_r", "thigh_l", "thigh_r", "shin_l", "shin_r"})
            BreakSelfJoint(BodyOf(Manager().GetUtilityBone(part)));
        AudioManager::PlayAudioWithKey("fatality_pop");
        AudioManager::PlayAudioWithKey("character_hit_bones");
        co_await Seconds(LIES_STILL);
        Curtain();
    }
};
REGISTER(FatalityCleaver)
