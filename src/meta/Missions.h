#pragma once
// Tasks with a prize, on a ladder for each kind: beat the management 5 times, then 10 times. A mission
// remembers its rung, how far it has come and whether the prize was taken. MissionsManager hands them out.

#include "engine/scene/Resources.h"
#include "utils/SingletonSceneBehaviour.h"

enum class CharacterNameType : int;

ENUM(MissionType, BirdHunt = 0, FruitSmash = 1, WinsByDifferentCharacters = 2, Headshots = 3,
     MultiplayerWins = 4, ShotsCount = 5, MatchesVsHuman = 6, TournamentWins = 7, WinsVsComputer = 8,
     OneWinByCharacters = 9, AppleShootMatches = 10, BirdHuntMatches = 11, ZombiesKilled = 12)

// A rung.
struct MissionParameters {
    int actionCount = 0, reward = 0;  // how often, for how many coins
    RECORD(MissionParameters, actionCount, reward)
    int ActionCount() const { return actionCount; }
    int Reward() const { return reward; }
    bool operator==(const MissionParameters&) const = default;
};
std::string ToText(const MissionParameters& rung);

struct MissionProgress {
    int neededValue = 0, currentValue = 0;
};
std::string ToText(const MissionProgress& progress);  // "0/5"

// assets/settings/missions/. Each kind has a class, in Missions.cpp.
class MissionBase : public SettingsAsset {
public:
    FIELDS(MissionBase, SettingsAsset, type, parameters, descriptionStringStartKey, descriptionStringEndKey)

    MissionType Type() const { return type; }
    virtual bool IsAvailable() const { return false; }
    MissionProgress CurrentProgress() const;
    virtual std::vector<MissionParameters> Parameters() const { return parameters; }  // that can be reached
    virtual std::string DescriptionString() const;                                    // "Win 5 duels"
    virtual std::string MissionKey() const = 0;                                       // in the player's data
    virtual void ResetProgress();
    virtual void InitMission(int parametersIndex);  // begins that rung; raises an error when there is none

    int Reward() const;                                                 // in coins, as they are worth now
    std::optional<MissionParameters> CurrentMissionParameters() const;  // none: it hasn't begun
    void SetCurrentMissionParameters(const std::optional<MissionParameters>& rung);
    bool WasRewardClaimed() const;
    void SetWasRewardClaimed(bool wasClaimed);
    bool IsCompleted() const;
    bool HasReward() const { return IsCompleted() && !WasRewardClaimed(); }  // that waits to be taken

    // What it asks for has been done, by that member of the cast.
    void Count(CharacterNameType who);

protected:
    virtual bool DoesCount(CharacterNameType) { return true; }
    std::string StartText() const;
    // For those missions that ask who it was.
    std::vector<CharacterNameType> Characters() const;
    void SetCharacters(const std::vector<CharacterNameType>& characters);

private:
    MissionType type = MissionType::BirdHunt;
    std::vector<MissionParameters> parameters;
    std::string descriptionStringStartKey, descriptionStringEndKey;
};

// Three missions at a time, each of another kind. Whose prize is taken makes room for a kind that has waited,
// a rung higher than it was before.
class MissionsManager : public SingletonSceneBehaviour<MissionsManager> {
public:
    static constexpr std::size_t AT_A_TIME = 3;
    using Missions = std::vector<Ref<MissionBase>>;
    FIELDS(MissionsManager, SingletonSceneBehaviour<MissionsManager>, missions)

    Missions Current() const;
    bool HasReward() const;
    Ref<MissionBase> ClaimReward(MissionBase& mission);  // pays once; the one that begins in its place

    void OnEnable() override;
    void OnStart() override;

private:
    void Count(MissionType type);
    Ref<MissionBase> BeginNext(const Ref<MissionBase>& last);

    Missions missions;
};
