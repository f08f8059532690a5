#pragma once
// Every fighter's keeper of finishing scenes: knows those for the weapons in this match, starts the right one
// when he is hit while he waits to be finished off, and tells when it is over.

#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"
#include "game/IFatalityManager.h"
#include "game/TurnAction.h"

class CharacterBase;
class MaskManager;
class SkeletonRagdoll;

FLAGS(FatalityParts, None = 0, Head = 1, Arms = 2, Legs = 4, AllExceptBody = 7, Body = 8, All = 15)

// The scenes that a fighter can fall victim to, in order of preference, and the stagehands of the house, who
// have another last word for a scene that was seen a short while ago. All fighters share them.
class Fatalities : public Component {
public:
    FIELDS(Fatalities, Component, fatalityBlueprints, stagehandBlueprints)
    const std::vector<Ref<FatalityBase>>& FatalityBlueprints() const { return fatalityBlueprints; }
    const std::vector<Ref<FatalityBase>>& StagehandBlueprints() const { return stagehandBlueprints; }

    // Who has the last word after the scene of that weapon; none: the scene itself.
    Ref<FatalityBase> StagehandFor(WeaponType weapon);
    // For a scene that is looked at alone: all were seen long ago, but that stagehand, if any, has the next
    // last word. False when there is no such one.
    bool Prepare(std::string_view stagehand);
    bool IsPrepared() const { return bool(prepared); }  // he hasn't come yet

private:
    std::vector<Ref<FatalityBase>> fatalityBlueprints, stagehandBlueprints;
    Dictionary<WeaponType, int> lastTold;  // the number of the scene
    int told = 0, called = 0;
    Ref<FatalityBase> prepared;
};

class FatalityManager : public IFatalityManager {
public:
    // A scene that waits for something that never comes ends so many seconds after its own time.
    static constexpr float LONGEST_SCENE = 30;

    // Clips of the fighters.
    static constexpr const char* DEATH_ACID = "death_by_fire";
    static constexpr const char* DEATH_SHOCK = "death_by_shock";
    static constexpr const char* DEATH_FIRE = "death_by_fire";
    static constexpr const char* DEATH_GRENADE = "death_by_grenade";
    static constexpr const char* DEATH_FREEZE = "death_by_freeze";
    static constexpr const char* DEATH_HOLE = "death_by_hole";
    static constexpr const char* DEATH_END = "Death_End";  // an event in them

    FIELDS(FatalityManager, Component, fatalities, character, characterRagdoll, characterAnimation, boneHead,
           boneBody, bonesLeg, bonesArm)

    static Event<> OnFatalityStart;
    static Event<bool> OnFatalityShown;  // to the player's honour; whether it was a brutality

    void Init(const Ref<Match>& newLevel) override { level = newLevel; }
    void StartFatality(CollisionInfo& info) override;
    void Cut(CollisionInfo& info) override;
    void UpdateFatality(float deltaTime) override;
    void StopFatality();

    Ref<FatalityBase> ActiveFatality() const override { return activeFatality; }
    Ref<::Fatalities> Fatalities() const { return fatalities; }
    Ref<CharacterBase> CurrentCharacter() const { return character; }
    Ref<Skeleton> CharacterAnimation() const { return characterAnimation; }
    Ref<SkeletonRagdoll> CharacterRagdoll() const { return characterRagdoll; }
    Ref<MaskManager> CharacterMaskManager() const;
    Ref<Match> GetLevel() const { return level; }

    // --- Bones by the followers that stand for them. None when there is no such one.
    const std::vector<Ref<BoneFollower>>& CachedUtilityBones();
    Ref<BoneFollower> GetUtilityBone(const Ref<Collider>& collider);
    Ref<BoneFollower> GetUtilityBone(std::string_view name);
    std::vector<Ref<BoneFollower>> GetUtilityBone(const std::vector<std::string>& names);
    Ref<BoneFollower> GetUtilityBoneHead() { return GetUtilityBone(boneHead); }
    Ref<BoneFollower> GetUtilityBoneBody() { return GetUtilityBone(boneBody); }
    std::vector<Ref<BoneFollower>> GetUtilityBonesArms() { return GetUtilityBone(bonesArm); }
    std::vector<Ref<BoneFollower>> GetUtilityBonesLegs() { return GetUtilityBone(bonesLeg); }
    std::vector<Ref<BoneFollower>> GetUtilityBones(FatalityParts parts);
    Ref<BoneFollower> GetUtilityBoneByPosition(Vector3 position);
    Ref<SceneObject> GetBone(std::string_view name);
    Ref<Collider> GetCollider(const Ref<BoneFollower>& bone) const;
    bool WithCharacterCollision(const Ref<Collider>& collider) { return bool(GetUtilityBone(collider)); }

    void OnStart() override;
    void OnDisable() override { StopFatality(); }  // whoever leaves in the middle ends it too

private:
    void CreateFatality(const Ref<FatalityBase>& blueprint);
    void FatalityBase_OnFatalityFinish(FatalityBase* sender);
    void End();
    void ReportScene(const char* event, float seconds) const;
    void Announce(bool hasWord);

    Ref<::Fatalities> fatalities;
    Ref<CharacterBase> character;
    Ref<SkeletonRagdoll> characterRagdoll;
    Ref<Skeleton> characterAnimation;
    std::string boneHead, boneBody;
    std::vector<std::string> bonesLeg, bonesArm;

    Ref<Match> level;
    Dictionary<WeaponType, std::vector<Ref<FatalityBase>>> currentFatality;
    Ref<FatalityBase> activeFatality;
    std::optional<WeaponType> playing;  // what the scene answers; outlives it, should it be lost
    std::string playingClass;
    float secondsPlayed = 0;
    TurnAction turnAction;  // the turn waits for the scene
};
