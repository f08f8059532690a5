#pragma once
// Missions: tasks with a reward, in steps of rising difficulty, such as 3 wins against the computer, then 6.
// Each type of mission stores its current step, its progress, and whether the reward was claimed.
// MissionsManager starts them.

#include "engine/scene/Resources.h"
#include "utils/SingletonSceneBehaviour.h"

enum class CharacterNameType : int;

ENUM(MissionType, BirdHunt = 0, FruitSmash = 1, WinsByDifferentCharacters = 2, Headshots = 3,
     MultiplayerWins = 4, ShotsCount = 5, MatchesVsHuman = 6, TournamentWins = 7, WinsVsComputer = 8,
     OneWinByCharacters = 9, AppleShootMatches = 10, BirdHuntMatches = 11, ZombiesKilled = 12)

// One step of a mission type.
struct MissionParameters {
    int actionCount = 0, reward = 0;  // how often the action is needed; coins
    RECORD(MissionParameters, actionCount, reward)
    int ActionCount() const { return actionCount; }
    int Reward() const { return reward; }
    bool operator==(const MissionParameters&) const = default;
};
std::string ToText(const MissionParameters& missionStep);

struct MissionProgress {
    int neededValue = 0, currentValue = 0;
};
std::string ToText(const MissionProgress& progress);  // "0/5"

// A type of mission, from assets/settings/missions/. Each has its own class in Missions.cpp.
class MissionBase : public SettingsAsset {
public:
    FIELDS(MissionBase, SettingsAsset, type, parameters, descriptionStringStartKey, descriptionStringEndKey)

    MissionType Type() const { return type; }
    virtual bool IsAvailable() const { return false; }
    MissionProgress CurrentProgress() const;
    virtual std::vector<MissionParameters> Parameters() const { return parameters; }  // the reachable steps
    virtual std::string DescriptionString() const;                                    // "Win 5 duels"
    virtual std::string MissionKey() const = 0;                                       // prefix of stored keys
    virtual void ResetProgress();
    virtual void InitMission(int parametersIndex);  // starts that step; throws if there is none

    int Reward() const;                                                 // coins; grows as worlds are opened
    std::optional<MissionParameters> CurrentMissionParameters() const;  // empty: it hasn't started
    void SetCurrentMissionParameters(const std::optional<MissionParameters>& missionStep);
    bool WasRewardClaimed() const;
    void SetWasRewardClaimed(bool wasClaimed);
    bool IsCompleted() const;
    bool HasReward() const { return IsCompleted() && !WasRewardClaimed(); }

    // Counts one action of this type. `who` is the character that the player uses.
    void Count(CharacterNameType who);

protected:
    virtual bool TryRegisterCharacter(CharacterNameType) { return true; }
    std::string StartText() const;
    // Characters that the mission has to remember: those that have won, or that have yet to win.
    std::vector<CharacterNameType> Characters() const;
    void SetCharacters(const std::vector<CharacterNameType>& characters);

private:
    MissionType type = MissionType::BirdHunt;
    std::vector<MissionParameters> parameters;
    std::string descriptionStringStartKey, descriptionStringEndKey;
};

// Keeps three missions of different types running. When a reward is claimed, the next available type starts,
// one step further than the last time.
class MissionsManager : public SingletonSceneBehaviour<MissionsManager> {
public:
    static constexpr std::size_t ACTIVE_MISSIONS = 3;
    using Missions = std::vector<Ref<MissionBase>>;
    FIELDS(MissionsManager, SingletonSceneBehaviour<MissionsManager>, missions)

    Missions Current() const;
    bool HasReward() const;
    Ref<MissionBase> ClaimReward(MissionBase& mission);  // pays once; returns the mission that replaces it

    void OnEnable() override;
    void OnStart() override;

private:
    void Count(MissionType type);
    Ref<MissionBase> BeginNext(const Ref<MissionBase>& last);

    Missions missions;
};
