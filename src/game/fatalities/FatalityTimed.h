#pragma once
// Scenes in several steps: into a hole in the air and out in pieces; or swelling until one bursts.

#include "engine/core/Curve.h"
#include "game/fatalities/FatalityBase.h"

class FatalityHole : public FatalityBase {
public:
    static void Describe(Class<FatalityHole>& c);
    void StartFatality(CollisionInfo& info) override;
    void StopFatality() override;
    void PlayCrowdHappySound() override {}  // not before he comes out again

protected:
    virtual void TimedTaskAnimationFinished(float delayAnimation, float delayFatalityEffect);
    virtual void CrashCharacter();

private:
    void OpenHole();
    float delayBeforeStart = 5;  // seconds until he comes out
    AssetLink holeEffectBlueprint;
    int bloodEffectMultiplier = 5;
    Ref<SceneObject> holeEffect;
};

class FatalityPulse : public FatalityBase {
public:
    static void Describe(Class<FatalityPulse>& c);
    void StartFatality(CollisionInfo& info) override;
    void UpdateFatality(float deltaTime) override;
    void StopFatality() override;
    void PlayFatalityStartSound() override;
    void PlayCrowdHappySound() override {}  // not before the first part bursts

protected:
    virtual void ExplodePart(const Ref<BoneFollower>& bone);
    virtual void CreateBloodEffects();

private:
    struct BoneInfo {
        Ref<BoneFollower> bone;
        float currentTime;  // of its pulse; below 0 it waits
    };
    void Scale(const Ref<BoneFollower>& bone, float scale);

    Curve pulseCurve;  // size of a part over its pulse
    float timePulse = 1, randomDelay = 0;
    FatalityParts pulseParts = FatalityParts::None;
    std::vector<BoneInfo> currentPartsUpdate;
    bool shouldCrowdHappySoundPlay = false;
};
