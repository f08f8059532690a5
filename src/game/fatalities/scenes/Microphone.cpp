#include "game/fatalities/Pulse.h"

// He bursts from below upwards, each part on a higher note. What is left takes a bow.
class FatalityMicrophone : public FatalityPulse {
    FIELDS(FatalityMicrophone, FatalityPulse, applauseBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float SILENCE = 0.45f, BOW = 4;
        Pose("face_scream");  // that is how one sings
        lowest = INFINITE;
        for (const Ref<BoneFollower>& bone : Manager().GetUtilityBones(FatalityParts::Arms))
            if (bone) lowest = std::min(lowest, bone->Position().y);
        co_await FatalityPulse::Play(blow);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!trunk) co_return;
        trunk->SetKinematic(true);
        co_await Seconds(SILENCE);
        trunk->SetKinematic(false);
        trunk->SetSpin(Victim().IsFlipped() ? BOW : -BOW);
        Effect(applauseBlueprint, nullptr, Floor() + Vector3(0, 420, 0));
        AudioManager::PlayAudioWithKey("win_additional");
        co_await Seconds(1);
        Curtain();
    }
    float DelayOf(const Ref<BoneFollower>& bone) override {
        return LongestDelay() * (bone->Position().y - lowest) / (Head()->Position().y - lowest);
    }
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        static constexpr float SCALE[] = {1, 1.122f, 1.26f, 1.335f, 1.498f, 1.682f, 1.888f, 2};
        constexpr float NOTE = 0.5f;  // seconds
        AudioManager::PlaySoundForDuration("opera_note", 1, NOTE, SCALE[std::min(sung++, 7)]);
        Effect(AssetLink("effects/SungNote"), nullptr, bone->Position());
        FatalityPulse::ExplodePart(bone);
    }

private:
    AssetLink applauseBlueprint;
    int sung = 0;
    float lowest = 0;  // of the parts that burst
};
REGISTER(FatalityMicrophone)
