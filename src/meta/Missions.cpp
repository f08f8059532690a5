#include "meta/Missions.h"

#include "engine/core/Random.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "game/match/LevelsManager.h"
#include "meta/ShopManager.h"
#include "ui/toolkit/LocalisationManager.h"

UNNAMED(MissionBase)

std::string ToText(const MissionParameters& rung) {
    return Format("MissionParameters: ActionCount={0}, Reward={1}", rung.actionCount, rung.reward);
}
std::string ToText(const MissionProgress& progress) {
    return Format("{0}/{1}", progress.currentValue, progress.neededValue);
}

// ---------------------------------------------------------------------------------------------- all missions

static const std::string PARAMETERS = "_parameters", CLAIMED = "_claimed", CHARACTERS = "_characters";

std::optional<MissionParameters> MissionBase::CurrentMissionParameters() const {
    return CustomPlayerPrefs::GetObjectValue<std::optional<MissionParameters>>(MissionKey() + PARAMETERS);
}
void MissionBase::SetCurrentMissionParameters(const std::optional<MissionParameters>& rung) {
    CustomPlayerPrefs::SetObjectValue(MissionKey() + PARAMETERS, rung);
}
bool MissionBase::WasRewardClaimed() const {
    return CustomPlayerPrefs::GetBool(MissionKey() + CLAIMED);
}
void MissionBase::SetWasRewardClaimed(bool wasClaimed) {
    CustomPlayerPrefs::SetBool(MissionKey() + CLAIMED, wasClaimed);
}

MissionProgress MissionBase::CurrentProgress() const {
    return {CurrentMissionParameters().value_or(MissionParameters()).actionCount, 0};
}
bool MissionBase::IsCompleted() const {
    const MissionProgress progress = CurrentProgress();
    return CurrentMissionParameters() && progress.neededValue <= progress.currentValue;
}

std::string MissionBase::StartText() const {
    return LocalisationManager::LocalizedStringOrSource(descriptionStringStartKey);
}
std::string MissionBase::DescriptionString() const {
    return Format("{0} {1} {2}", StartText(), CurrentProgress().neededValue,
                  LocalisationManager::LocalizedStringOrSource(descriptionStringEndKey));
}

void MissionBase::ResetProgress() {
    SetCurrentMissionParameters({});
    SetWasRewardClaimed(false);
}
void MissionBase::InitMission(int parametersIndex) {
    const MissionParameters& rung = parameters.at(std::size_t(parametersIndex));
    const CustomPlayerPrefs::Together stored;
    ResetProgress();
    SetCurrentMissionParameters(rung);
}

// --------------------------------------------------------------------------------------------- each of them

#define MISSION(TYPE, KEY, IS_AVAILABLE)                           \
    class TYPE : public MissionBase {                              \
        FIELDS(TYPE, MissionBase)                                  \
        std::string MissionKey() const override { return KEY; }    \
        bool IsAvailable() const override { return IS_AVAILABLE; } \
    };                                                             \
    REGISTER(TYPE)

MISSION(MissionAppleShootMatches, "mission_apple_shoot_matches", false)
MISSION(MissionBirdHuntMatches, "mission_bird_hunt_matches", false)
MISSION(MissionBirdsHunt, "mission_bird_hunt", false)
MISSION(MissionFruitSmash, "mission_fruit_smash", false)
MISSION(MissionHeadshots, "mission_headshots", true)
MISSION(MissionMatchesVsHuman, "mission_matches_vs_human", false)
MISSION(MissionMultiplayerWins, "mission_multiplayer_wins", false)
MISSION(MissionShotsCount, "mission_shots_count_parameters", true)
MISSION(MissionWinsVsComputer, "mission_wins_vs_computer", true)
MISSION(MissionZombiesKilled, "mission_zombies_killed", false)

class MissionTournamentWins : public MissionBase {
    FIELDS(MissionTournamentWins, MissionBase)
    std::string MissionKey() const override { return "mission_tournament_wins"; }
    std::string DescriptionString() const override { return StartText(); }
};
REGISTER(MissionTournamentWins)

// Nobody is asked to win with more characters than he has; the first rung is for everybody.
class MissionWinsByDifferentCharacters : public MissionBase {
    FIELDS(MissionWinsByDifferentCharacters, MissionBase)
    std::string MissionKey() const override { return "mission_wins_by_different_characters"; }
    bool IsAvailable() const override { return true; }
    std::vector<MissionParameters> Parameters() const override {
        std::vector<MissionParameters> rungs = MissionBase::Parameters();
        const int owned = int(ShopManager::Instance()->AvailableForMissionsCharacters().size());
        for (std::size_t i = 1; i < rungs.size(); ++i)
            if (rungs[i].actionCount > owned) rungs.resize(i);
        return rungs;
    }
};
REGISTER(MissionWinsByDifferentCharacters)

// One win with each of some characters, who are drawn from those that the player has.
class MissionOneWinByCharacters : public MissionBase {
    FIELDS(MissionOneWinByCharacters, MissionBase)
    std::string MissionKey() const override { return "mission_one_win_by_characters"; }
    bool IsAvailable() const override { return true; }

    std::string DescriptionString() const override {  // "Win once with each of these (Chips, King Kelp)"
        Ref<CharactersDatabase> cast = LevelsManager::Instance()->ObjectsSpawner()->CharactersDatabase();
        std::vector<std::string> names;
        for (CharacterNameType type : Drawn())
            names.push_back(LocalisationManager::LocalizedStringOrSource(cast->GetNameByType(type)));
        return StartText() + " (" + Join(names, ", ") + ")";
    }

    void ResetProgress() override {
        MissionBase::ResetProgress();
        CustomPlayerPrefs::SetString(MissionKey() + CHARACTERS, "");
    }
    void InitMission(int parametersIndex) override {
        const CustomPlayerPrefs::Together stored;
        MissionBase::InitMission(parametersIndex);
        const std::size_t wanted = std::size_t(std::max(CurrentProgress().neededValue, 0));

        ShopManager::Characters candidates = ShopManager::Instance()->AvailableForMissionsCharacters();
        std::vector<CharacterNameType> drawn;
        while (drawn.size() < wanted && !candidates.empty()) {
            const auto pick = candidates.begin() + Random().Integer(0, int(candidates.size()));
            const CharacterNameType type = (*pick)->CurrentCharacter();
            if (std::find(drawn.begin(), drawn.end(), type) == drawn.end()) drawn.push_back(type);
            candidates.erase(pick);
        }
        if (drawn.size() < wanted)
            CustomDebug::LogWarningFormat("{}: {} characters are wanted, the player has {}", MissionKey(),
                                          wanted, drawn.size());
        CustomPlayerPrefs::SetObjectValue(MissionKey() + CHARACTERS, drawn);
    }

private:
    std::vector<CharacterNameType> Drawn() const {
        return CustomPlayerPrefs::GetObjectValue<std::vector<CharacterNameType>>(MissionKey() + CHARACTERS);
    }
};
REGISTER(MissionOneWinByCharacters)
