#pragma once
// Scenes in which the victim dies dancing: in fire, acid, lightning or ice, until nothing is left of him.

#include "game/fatalities/FatalityBase.h"

// What an element leaves out there on the victim's bones while he dies.
struct BoneParticleSystem {
    std::string boneName;
    AssetLink particleEffectBlueprint;
    static void Describe(Class<BoneParticleSystem>& c);
};

// The last clip plays; shortly before its end the element takes the body.
class FatalityElement : public FatalityBase {
public:
    static void Describe(Class<FatalityElement>& c);
    void StartFatality(CollisionInfo& info) override;
    void StopFatality() override;
    void AnimationEnd(const std::string& animation) override;

protected:
    using Effect = void (FatalityEffect::*)(CharacterType, const Ref<SceneObject>&, Vector3, float);
    virtual const char* Clip() const = 0;
    virtual float SecondsToLive() const;
    virtual void TakeBody() = 0;
    void Show(Effect effect);  // where the victim stands

    std::vector<Ref<SceneObject>> particleSystems;

private:
    void PlayBoneSystems();
    std::vector<BoneParticleSystem> boneSystems;
};

class FatalityAcid : public FatalityElement {
public:
    static void Describe(Class<FatalityAcid>& c) { c.Extends<FatalityElement>(); }
    void PlayFatalityStartSound() override;

protected:
    const char* Clip() const override { return FatalityManager::DEATH_ACID; }
    void TakeBody() override;
};

class FatalityElectricity : public FatalityElement {
public:
    static void Describe(Class<FatalityElectricity>& c) { c.Extends<FatalityElement>(); }
    void StartFatality(CollisionInfo& info) override;
    void PlayFatalityStartSound() override;

protected:
    const char* Clip() const override { return FatalityManager::DEATH_SHOCK; }
    void TakeBody() override;
};

class FatalityFire : public FatalityElement {
public:
    static void Describe(Class<FatalityFire>& c) { c.Extends<FatalityElement>(); }
    void StartFatality(CollisionInfo& info) override;
    void PlayFatalityStartSound() override;

protected:
    const char* Clip() const override { return FatalityManager::DEATH_FIRE; }
    void TakeBody() override;
};

// Freezes, stands for a moment, and shatters. The time of the scene begins when the ice is closed.
class FatalityFreeze : public FatalityElement {
public:
    static void Describe(Class<FatalityFreeze>& c);
    void StartFatality(CollisionInfo& info) override;
    void UpdateFatality(float deltaTime) override;
    void StopFatality() override;
    void PlayCrowdHappySound() override {}  // not before it shatters
    void AnimationEnd(const std::string&) override {}

protected:
    const char* Clip() const override { return FatalityManager::DEATH_FREEZE; }
    float SecondsToLive() const override;
    void TakeBody() override;

private:
    void Shatter();
    float freezeExplodeDelay = 1;
    bool isFreezing = false;
};
