/*
 * Turns shots, headshots and wins into progress of stored missions, pays for finished ones and
 * starts others in their place. MissionsManager listens to match events and passes them to the
 * missions of the matching type; MissionBase::Count then decides whether the action counts. Step,
 * progress, claimed flag and characters lie in CustomPlayerPrefs under MissionKey() plus a suffix,
 * so changing a key loses what is stored there. The last step stays stored after the claim until
 * InitMission replaces it, because NextMissionStep reads it to find the one that follows.
 */
#include "meta/Missions.h"

#include "engine/core/Random.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "game/characters/BodyParts.h"
#include "game/characters/Character.h"
#include "game/characters/CharactersDatabase.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/RewardsManager.h"
#include "meta/ShopManager.h"
#include "meta/StatisticsManager.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/CustomDebug.h"

DEFINE_FIELDS(MissionBase)
REGISTER(MissionsManager)

std::string ToText(const MissionParameters& missionStep) {
    return Format("MissionParameters: ActionCount={0}, Reward={1}", missionStep.actionCount,
                  missionStep.reward);
}
std::string ToText(const MissionProgress& progress) {
    return Format("{0}/{1}", progress.currentValue, progress.neededValue);
}

// ---------------------------------------------------------------------------------------------- all missions

static const std::string PARAMETERS = "_parameters", CLAIMED = "_claimed", PROGRESS = "_progress",
                         CHARACTERS = "_characters";

// Empty until the mission is first started. The step itself is stored rather than its index, so a
// running mission keeps its numbers when the settings change.
std::optional<MissionParameters> MissionBase::CurrentMissionParameters() const {
    return CustomPlayerPrefs::GetObjectValue<std::optional<MissionParameters>>(MissionKey() + PARAMETERS);
}
// Scaled anew at each call, so the amount can still change between the start of a mission and its
// claim.
int MissionBase::Reward() const {
    return RewardsManager::ScaleReward(CurrentMissionParameters().value_or(MissionParameters()).reward);
}
void MissionBase::SetCurrentMissionParameters(const std::optional<MissionParameters>& missionStep) {
    CustomPlayerPrefs::SetObjectValue(MissionKey() + PARAMETERS, missionStep);
}
bool MissionBase::WasRewardClaimed() const {
    return CustomPlayerPrefs::GetBool(MissionKey() + CLAIMED);
}
void MissionBase::SetWasRewardClaimed(bool wasClaimed) {
    CustomPlayerPrefs::SetBool(MissionKey() + CLAIMED, wasClaimed);
}

MissionProgress MissionBase::CurrentProgress() const {
    return {CurrentMissionParameters().value_or(MissionParameters()).actionCount,
            CustomPlayerPrefs::GetCount(MissionKey() + PROGRESS)};
}
// The check for a step is needed: without one, needed and current value can both be 0, and 0 <= 0
// would make a mission that never started look finished.
bool MissionBase::IsCompleted() const {
    const MissionProgress progress = CurrentProgress();
    return CurrentMissionParameters() && progress.neededValue <= progress.currentValue;
}

// TryRegisterCharacter has to come last, since its overrides store the character as they accept
// it, and a finished mission must not take in more. Nothing is added once the needed value is
// reached: a mission for 5 stops at 5/5.
void MissionBase::Count(CharacterNameType who) {
    if (!CurrentMissionParameters() || IsCompleted() || !TryRegisterCharacter(who)) return;
    CustomPlayerPrefs::SetCount(MissionKey() + PROGRESS, CurrentProgress().currentValue + 1);
}

std::vector<CharacterNameType> MissionBase::Characters() const {
    return CustomPlayerPrefs::GetObjectValue<std::vector<CharacterNameType>>(MissionKey() + CHARACTERS);
}
void MissionBase::SetCharacters(const std::vector<CharacterNameType>& characters) {
    CustomPlayerPrefs::SetObjectValue(MissionKey() + CHARACTERS, characters);
}

std::string MissionBase::StartText() const {
    return LocalisationManager::LocalizedStringOrSource(descriptionStringStartKey);
}
std::string MissionBase::DescriptionString() const {
    return Format("{0} {1} {2}", StartText(), CurrentProgress().neededValue,
                  LocalisationManager::LocalizedStringOrSource(descriptionStringEndKey));
}

// Forgets the step as well, which puts the mission back to "not started"; NextMissionStep would
// then begin again at the first step.
void MissionBase::ResetProgress() {
    SetCurrentMissionParameters({});
    SetWasRewardClaimed(false);
    CustomPlayerPrefs::SetCount(MissionKey() + PROGRESS, 0);
    SetCharacters({});
}
void MissionBase::InitMission(int parametersIndex) {
    // at() throws before anything stored is changed; a negative index turns into a huge one and
    // throws too. Callers may take the index from Parameters(), since MissionByCharacters cuts
    // steps off the end only and so leaves the other indices valid here.
    const MissionParameters& missionStep = parameters.at(std::size_t(parametersIndex));
    CustomPlayerPrefs::Save();
    // The reset must come first, as it would erase the new step.
    ResetProgress();
    SetCurrentMissionParameters(missionStep);
}

// ------------------------------------------------------------------------------------------------ each type

#define MISSION(TYPE, KEY, IS_AVAILABLE)          \
    class TYPE : public MissionBase {             \
        FIELDS(TYPE, MissionBase)                 \
        std::string MissionKey() const override { \
            return KEY;                           \
        }                                         \
        bool IsAvailable() const override {       \
            return IS_AVAILABLE;                  \
        }                                         \
    };                                            \
    REGISTER(TYPE)

// The last argument tells BeginNext whether it may start the type. With false, a mission whose
// step is already stored still appears in Current() and can be claimed once completed.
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
    // Leaves out the number and the closing text that the base class adds.
    std::string DescriptionString() const override { return StartText(); }
};
REGISTER(MissionTournamentWins)

// Missions that need different characters. Leaves out steps that need more characters than the player owns,
// but always keeps the first step.
class MissionByCharacters : public MissionBase {
public:
    FIELDS(MissionByCharacters, MissionBase)
    bool IsAvailable() const override { return true; }
    // Expects the steps in ascending order and drops everything from the first one that is out of
    // reach: with steps of 3, 5 and 8 and 6 characters owned, 3 and 5 remain. The shortened size
    // also ends the loop.
    std::vector<MissionParameters> Parameters() const override {
        std::vector<MissionParameters> missionSteps = MissionBase::Parameters();
        const int owned = int(ShopManager::Instance()->AvailableForMissionsCharacters().size());
        for (std::size_t i = 1; i < missionSteps.size(); ++i)
            if (missionSteps[i].actionCount > owned) missionSteps.resize(i);
        return missionSteps;
    }
};
DEFINE_FIELDS(MissionByCharacters)

class MissionWinsByDifferentCharacters : public MissionByCharacters {
    FIELDS(MissionWinsByDifferentCharacters, MissionByCharacters)
    std::string MissionKey() const override { return "mission_wins_by_different_characters"; }

    // A further win with the same character returns false and isn't counted, so the progress
    // equals the number of stored winners.
    bool TryRegisterCharacter(CharacterNameType who) override {
        std::vector<CharacterNameType> winners = Characters();
        if (std::find(winners.begin(), winners.end(), who) != winners.end()) return false;
        winners.push_back(who);
        SetCharacters(winners);
        return true;
    }
};
REGISTER(MissionWinsByDifferentCharacters)

// Asks for one win with each of several characters, drawn at random from those that the player owns.
class MissionOneWinByCharacters : public MissionByCharacters {
    FIELDS(MissionOneWinByCharacters, MissionByCharacters)
    std::string MissionKey() const override { return "mission_one_win_by_characters"; }

    // Returns a text such as "Win once with each of these (Chips, Kelp)", which names the characters that
    // have yet to win.
    std::string DescriptionString() const override {
        Ref<CharactersDatabase> cast = LevelsManager::Instance()->ObjectsSpawner()->CharactersDatabase();
        const auto text = LocalisationManager::LocalizedStringOrSource;
        std::string names;
        for (CharacterNameType type : Characters()) {
            const std::string name = text(cast->GetShortNameByType(type));
            // The names grow from the left: "Chips", then "Chips, Kelp". The pattern is looked up
            // like any text, so a language can have its own separator.
            names = names.empty() ? name : Format(text("{0}, {1}"), names, name);
        }
        return names.empty() ? StartText() : Format(text("{0} ({1})"), StartText(), names);
    }

    // Each of the characters counts once.
    bool TryRegisterCharacter(CharacterNameType who) override {
        // The list holds those who are still missing and shrinks with each win, the reverse of
        // MissionWinsByDifferentCharacters. std::erase returns 0 for a character that wasn't drawn
        // or has already won, and such a win doesn't count.
        std::vector<CharacterNameType> missing = Characters();
        if (std::erase(missing, who) == 0) return false;
        SetCharacters(missing);
        return true;
    }

    void InitMission(int parametersIndex) override {
        // Comes first, because it empties the character list and stores the step from which the
        // needed number is read.
        MissionBase::InitMission(parametersIndex);
        // Without the lower limit, a negative number would become a huge std::size_t.
        const std::size_t wanted = std::size_t(std::max(CurrentProgress().neededValue, 0));

        ShopManager::Characters candidates = ShopManager::Instance()->AvailableForMissionsCharacters();
        std::vector<CharacterNameType> drawn;
        // Draws without putting back: a candidate is removed whether or not its type is taken, so
        // the loop ends even when several candidates have the same current character.
        while (drawn.size() < wanted && !candidates.empty()) {
            const auto pick = candidates.begin() + Random().Integer(0, int(candidates.size()));
            const CharacterNameType type = (*pick)->CurrentCharacter();
            if (std::find(drawn.begin(), drawn.end(), type) == drawn.end()) drawn.push_back(type);
            candidates.erase(pick);
        }
        // Possible at the first step, which Parameters() keeps even if the player owns too few
        // characters.
        if (drawn.size() < wanted)
            CustomDebug::LogWarningFormat("{}: {} characters are wanted, the player has {}", MissionKey(),
                                          wanted, drawn.size());
        SetCharacters(drawn);
    }
};
REGISTER(MissionOneWinByCharacters)

// ------------------------------------------------------------------------------- starting and counting them

void MissionsManager::OnEnable() {
    Subscribe(Level::OnPlayerShoot, [this] { Count(MissionType::ShotsCount); });
    Subscribe(CharacterBase::OnStruck, [this](CharacterBase* victim, const CollisionInfo& hit) {
        if (victim->GetLevel()->CountsForAwards(victim) &&
            BodyPartsHelper::TypeByName(hit.boneName) == BodyPartsType::BodyPartsTypeHead)
            Count(MissionType::Headshots);
    });
    // One win can advance all three missions. The two that depend on characters still check who
    // has won.
    Subscribe(Level::OnDecided, [this](bool isWon) {
        if (!isWon) return;
        for (MissionType type : {MissionType::WinsVsComputer, MissionType::WinsByDifferentCharacters,
                                 MissionType::OneWinByCharacters})
            Count(type);
    });
}

// Without a running match that earns awards, or without a selected character, the action is lost.
// Missions of this type that haven't started or are already completed ignore the call.
void MissionsManager::Count(MissionType type) {
    Ref<Match> match = Match::Running();
    Ref<Character> own = LevelsManager::Instance()->FirstSelectedCharacter;
    if (!match || !match->AreAwardsEarned() || !own) return;
    for (const Ref<MissionBase>& mission : missions)
        if (mission->Type() == type) mission->Count(own->CharacterNameType());
}

// Also true for a completed mission that waits for its claim: it keeps its place among the
// ACTIVE_MISSIONS until the player takes the reward.
static bool IsGoingOn(const MissionBase& mission) {
    return mission.CurrentMissionParameters() && !mission.WasRewardClaimed();
}

// Filters a copy, so `missions` keeps the types that wait for their turn.
MissionsManager::Missions MissionsManager::Current() const {
    Missions current = missions;
    std::erase_if(current, [](const Ref<MissionBase>& one) { return !IsGoingOn(*one); });
    return current;
}
bool MissionsManager::HasReward() const {
    return std::any_of(missions.begin(), missions.end(), [](const auto& one) { return one->HasReward(); });
}

void MissionsManager::OnStart() {
    Ref<MissionBase> last;
    // Each started mission adds one to Current(), and passing it back as `last` moves the search
    // on to the types behind it. An empty result means that no type can be started, and ends the
    // loop with fewer missions. After a restart, stored missions count too, so only free places
    // are filled.
    while (Current().size() < ACTIVE_MISSIONS && (last = BeginNext(last))) {
    }
}

Ref<MissionBase> MissionsManager::ClaimReward(MissionBase& mission) {
    if (!mission.HasReward()) return {};
    // Must be set before BeginNext, which skips missions that are going on: this type may be the
    // only one available, and then it starts again.
    mission.SetWasRewardClaimed(true);
    // Paid before BeginNext, which may restart this same mission and replace the step that
    // Reward() reads.
    StatisticsManager::Instance()->AddCoins(mission.Reward());
    return BeginNext(&mission);
}

// Returns the index of the step after the last one that was started. The highest step repeats.
static int NextMissionStep(const MissionBase& mission) {
    const std::optional<MissionParameters> last = mission.CurrentMissionParameters();
    const std::vector<MissionParameters> missionSteps = mission.Parameters();
    int next = 0;
    // Compares action counts, since no index is stored. With steps of 3, 6 and 9, a last step of 3
    // gives index 1, and 9 stays at index 2. Without a last step the result is 0.
    while (last && next + 1 < int(missionSteps.size()) &&
           missionSteps[std::size_t(next)].actionCount <= last->actionCount)
        ++next;
    return next;
}

// Starts the next available type after `last`, so that all of them get their turn.
Ref<MissionBase> MissionsManager::BeginNext(const Ref<MissionBase>& last) {
    Missions order = missions;
    const auto place = std::find(order.begin(), order.end(), last);
    // Puts `last` at the end: with A, B, C, D and B as the last one, the order is C, D, A, B. If
    // `last` is empty or unknown, the order of the settings stays.
    if (place != order.end()) std::rotate(order.begin(), std::next(place), order.end());
    for (const Ref<MissionBase>& mission : order) {
        if (!mission->IsAvailable() || IsGoingOn(*mission)) continue;
        // The step is worked out before InitMission runs, because that clears the stored step on
        // which it depends.
        mission->InitMission(NextMissionStep(*mission));
        return mission;
    }
    return {};
}
