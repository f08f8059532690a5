#pragma once
// Each fighter has one FatalityManager. It holds the finishing scenes for the weapons in this match, starts
// the right one when the fighter is hit while he waits to be finished off, and reports when it is over.

#include "engine/skeleton/Skeleton.h"
#include "game/HitRecords.h"
#include "game/IFatalityManager.h"
#include "game/TurnAction.h"

class CharacterBase;
class MaskManager;
class SkeletonRagdoll;

FLAGS(FatalityParts, None = 0, Head = 1, Arms = 2, Legs = 4, AllExceptBody = 7, Body = 8, All = 15)

// All finishing scenes, in order of preference, and the stagehands: other endings for scenes that were played
// a short while ago. Shared by all fighters.
class Fatalities : public Component {
public:
    FIELDS(Fatalities, Component, fatalityBlueprints, stagehandBlueprints)
    const std::vector<Ref<FatalityBase>>& FatalityBlueprints() const { return fatalityBlueprints; }
    const std::vector<Ref<FatalityBase>>& StagehandBlueprints() const { return stagehandBlueprints; }

    // Returns the stagehand who has the last word in the scene of that weapon, or nothing if the scene has
    // its own.
    Ref<FatalityBase> ChooseStagehand(WeaponType weapon);
    // For playing a single scene (see FatalityCommands.cpp): clears the record of scenes that were played.
    // The next scene ends with that stagehand, or with its own last word if the name is empty. Returns false
    // if there is no such stagehand.
    bool Prepare(std::string_view stagehand);
    bool IsPrepared() const { return bool(prepared); }  // true until the prepared stagehand appears

private:
    std::vector<Ref<FatalityBase>> fatalityBlueprints, stagehandBlueprints;
    Dictionary<WeaponType, int> lastPlayed;  // scenesPlayed when the weapon's scene last had its own ending
    int scenesPlayed = 0, stagehandsSent = 0;
    Ref<FatalityBase> prepared;
};

class FatalityManager : public IFatalityManager {
public:
    // Seconds beyond its own time after which a scene that doesn't end is stopped.
    static constexpr float LONGEST_OVERRUN = 30;

    // Animations of the fighters.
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
    static Event<bool> OnFatalityShown;  // a finishing scene that the player has earned; true: a brutality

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

    // --- Access to the fighter's bones through their BoneFollowers. Null or empty if there is no such bone.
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
    void OnDisable() override { StopFatality(); }  // also if the match is left during the scene

private:
    void CreateFatality(const Ref<FatalityBase>& blueprint);
    void FatalityBase_OnFatalityFinish(FatalityBase* sender);
    void End();
    void ReportScene(const char* event, float seconds) const;
    void Announce(bool hasAnnouncerSpoken);

    Ref<::Fatalities> fatalities;
    Ref<CharacterBase> character;
    Ref<SkeletonRagdoll> characterRagdoll;
    Ref<Skeleton> characterAnimation;
    std::string boneHead, boneBody;
    std::vector<std::string> bonesLeg, bonesArm;

    Ref<Match> level;
    Dictionary<WeaponType, std::vector<Ref<FatalityBase>>> currentFatality;
    Ref<FatalityBase> activeFatality;
    std::optional<WeaponType> playingWeapon;  // weapon of the running scene; stays set if that is destroyed
    std::string playingClass;
    float secondsPlayed = 0;
    TurnAction turnAction;  // the turn waits for the scene
};
