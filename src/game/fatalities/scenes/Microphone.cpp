#include <algorithm>

#include "game/fatalities/Pulse.h"

// He bursts from below upwards, each part on a higher note. The microphone takes the bow.
class FatalityMicrophone : public FatalityPulse {
    FIELDS(FatalityMicrophone, FatalityPulse, applauseBlueprint, singerBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        Pose("face_scream");  // that is how one sings
        for (const Ref<BoneFollower>& bone : Manager().GetUtilityBones(FatalityParts::Arms))
            if (bone) score.push_back(bone);
        std::sort(score.begin(), score.end(),
                  [](const auto& a, const auto& b) { return a->Position().y < b->Position().y; });
        score.push_back(Head());
        co_await FatalityPulse::Play(blow);
        co_await TakeBow(blow);
    }
    float DelayOf(const Ref<BoneFollower>& bone) override {
        const auto place = std::find(score.begin(), score.end(), bone) - score.begin();
        return LongestDelay() * float(place) / float(score.size());
    }
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        static constexpr float SCALE[] = {1, 1.122f, 1.26f, 1.335f, 1.498f, 1.682f, 1.888f, 2};
        constexpr float NOTE = 0.5f;  // seconds
        AudioManager::PlaySoundForDuration("opera_note", 1, NOTE, SCALE[std::min(sung++, 7)]);
        Effect(AssetLink("effects/SungNote"), nullptr, bone->Position());
        FatalityPulse::ExplodePart(bone);
    }

private:
    Routine TakeBow(CollisionInfo blow) {
        constexpr float SILENCE = 0.7f, BESIDE = 110, UP = 0.35f, UPRIGHT = 90, BOW = 25, DOWN = 0.3f;
        co_await Seconds(SILENCE);
        ComeCloser();
        const float side = Towards(blow);
        PutAway(blow);
        Ref<SceneObject> singer = Leave(singerBlueprint, Floor(-side * BESIDE), side < 0);
        StartRoutine(Turn(singer, side * UPRIGHT, UP));
        co_await Seconds(UP);
        Effect(applauseBlueprint, nullptr, Floor() + Vector3(0, 300, 0));
        AudioManager::PlayAudioWithKey("win_additional");
        for (int bow = 0; bow < 2; ++bow) {
            co_await Turn(singer, side * BOW, DOWN);
            co_await Turn(singer, side * UPRIGHT, DOWN);
        }
        Curtain();
    }

    AssetLink applauseBlueprint;
    Ref<SceneObject> singerBlueprint;
    std::vector<Ref<BoneFollower>> score;  // in the order in which they burst
    int sung = 0;
};
REGISTER(FatalityMicrophone)
