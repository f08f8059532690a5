#pragma once
// Scenes that take the body apart at once.

#include "game/fatalities/FatalityBase.h"

// Tears off what was hit, and more with each further blow.
class FatalityBreak : public FatalityBase {
public:
    static void Describe(Class<FatalityBreak>& c);
    void StartFatality(CollisionInfo& info) override;
    void PlayFatalityStartSound() override;
    void BreakPart(const CollisionInfo& info);
    virtual void BreakPart(const Ref<Collider>& partCollider, const Ref<BoneFollower>& bone);

protected:
    virtual void BreakPartOnStart(const CollisionInfo& info) { BreakPart(info); }

private:
    std::vector<std::string> breakBonesNames;
};

// Bursts the whole body.
class FatalityExplode : public FatalityBase {
public:
    static void Describe(Class<FatalityExplode>& c);
    void StartFatality(CollisionInfo& info) override;

private:
    bool isExplodeCollidedObject = true;  // gore from the part that was hit, or from body and head
};
