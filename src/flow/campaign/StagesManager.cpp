/*
 * Keeps the player's position in the campaign (world, stage, duel) in step with the stored
 * profile, prepares each duel and books its result. Activate() passes fighters and abilities to
 * the managers, and SetUpMatch() fills in team sizes, health and formations. When a duel is
 * decided, Level_OnDecided() stores everything and notes in outcome what comes next;
 * OnStageLevelEnd() later acts on that note. Both rely on IsActive being set only for campaign
 * duels.
 */
#include "flow/campaign/StagesManager.h"

#include <tuple>

#include "engine/ui/DebugGui.h"
#include "flow/GameManager.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/AbilitiesManager.h"
#include "meta/AchievementsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "services/analytics/CommonEvents.h"
#include "sound/Music.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/IResultScreen.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "utils/CustomGUI.h"

REGISTER(StagesManager)

Event<> StagesManager::OnWorldChangedInUI;

namespace {
constexpr int FIRST_REAL_WORLD = 1;  // world 0 is the tutorial's
constexpr int NONE_CHOSEN = -1;
constexpr float SECONDS_OF_VICTORY = 1.2f, SECONDS_OF_DEFEAT = 0.5f;
}  // namespace

void StagesManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    std::vector<int> stagesOfWorlds;
    // The profile gets the present number of stages in each world before any stored progress is
    // read below.
    for (const Ref<WorldConfiguration>& world : worlds) stagesOfWorlds.push_back(int(world->Stages().size()));
    Profile()->RepairWorldProgress(stagesOfWorlds);
    // The stored world or stage may not exist any more, or the world may be marked as coming soon.
    currentWorldIndex = std::clamp(Profile()->WorldIndex(), 0, std::max(0, int(worlds.size()) - 1));
    // Walks back to the nearest world that is ready and open. If world 3 is coming soon and world
    // 2 isn't open, this ends at world 1. World 0 is accepted in any case.
    if (World(currentWorldIndex) && World(currentWorldIndex)->IsComingSoon())
        while (currentWorldIndex > 0 &&
               (World(currentWorldIndex)->IsComingSoon() || !Profile()->IsWorldOpen(currentWorldIndex)))
            --currentWorldIndex;
    const int stages = World(currentWorldIndex) ? int(World(currentWorldIndex)->Stages().size()) : 0;
    // The limit matters, because SetStage takes an index after the last stage as a finished world.
    // If a world now has 5 stages and 5 is stored, the player gets stage 4 instead of the next
    // world.
    SetStage(currentWorldIndex,
             std::clamp(Profile()->GetWorldProgress(currentWorldIndex), 0, std::max(0, stages - 1)));
    if (!World(Profile()->FinishedWorld())) Profile()->SetFinishedWorld(0);
}

void StagesManager::OnEnable() {
    Subscribe(Level::OnDecided, &StagesManager::Level_OnDecided);
    Subscribe(Level::OnStageLevelEnd, &StagesManager::OnStageLevelEnd);
    Subscribe(CustomGUI::OnDebugGUI, &StagesManager::CustomGUI_OnDebugGUI);
}

Ref<StatisticsManager> StagesManager::Profile() const {
    return StatisticsManager::InstanceIfExist();
}
Ref<::ObjectsSpawner> StagesManager::Spawner() const {
    return LevelsManager::InstanceIfExist()->ObjectsSpawner();
}

// Gives an empty reference for an index out of range; other methods use this to ask whether a
// world exists.
Ref<WorldConfiguration> StagesManager::World(int index) const {
    return index >= 0 && index < int(worlds.size()) ? worlds[std::size_t(index)] : Ref<WorldConfiguration>();
}
// An index after the last stage returns the last one.
Ref<StageConfiguration> StagesManager::StageOf(int worldIndex, int stageIndex) const {
    // A negative index returns the first stage. The result is empty only if the world doesn't
    // exist or has no stages.
    Ref<WorldConfiguration> world = World(worldIndex);
    if (!world || world->Stages().empty()) return {};
    return world->Stages()[std::size_t(std::clamp(stageIndex, 0, int(world->Stages().size()) - 1))];
}

// --- The player's position

void StagesManager::SetWorld(int worldIndex) {
    // An unknown world leaves the current one in place and only takes the player out of the
    // campaign's duels.
    if (!World(worldIndex)) return DeactivateStages();
    currentWorldIndex = worldIndex;
    SetCurrentWorld();
}

void StagesManager::SetCurrentWorld() {
    currentWorldConfig = World(currentWorldIndex);
    currentStageConfig = StageOf(currentWorldIndex, Profile()->GetWorldProgress(currentWorldIndex));
    // Sets the duel directly instead of through SetLevel(), which would overwrite the stored stage
    // progress.
    if (currentStageConfig) {
        levelIndex = 0;
        currentLevelConfig = currentStageConfig->LevelConfig(levelIndex);
    }
    Profile()->SetWorldIndex(currentWorldIndex);
    // Defeats in a row count within one world only.
    if (currentWorldIndex != Profile()->LastPlayedWorld()) defeatsInARow = 0;
    Profile()->EnterWorld(currentWorldIndex);
    PlayerCharacterNameType = Profile()->LastCharacterNameType();
}

// For browsing in the menu: unlike SetCurrentWorld(), it writes nothing to the profile. A world
// that is coming soon has no stage to offer, so the previous stage stays set. ReplaceFighter()
// returns to the stored world if the one shown isn't open.
void StagesManager::WorldChanged(int worldIndex) {
    currentWorldConfig = World(worldIndex);
    if (!IsCurrentWorldComingSoon())
        currentStageConfig = StageOf(worldIndex, Profile()->GetWorldProgress(worldIndex));
    currentWorldIndex = worldIndex;
    // Called after all fields are set, so that listeners see the new world.
    OnWorldChangedInUI();
}

// Moves to a stage, or on to the next world if the index lies after the last stage: in a world of
// 3 stages, index 3 finishes it. The caller must pass the current world, because the step to the
// next one starts from currentWorldIndex.
void StagesManager::SetStage(int worldIndex, int stageIndex) {
    Ref<StatisticsManager> profile = Profile();
    auto startAllOver = [&](int world) {
        currentWorldIndex = world;
        profile->ResetWorldStagesProgress();
        profile->SetWorldIndex(world);
    };
    Ref<WorldConfiguration> world = World(worldIndex);
    const bool isWorldFinished = !world || stageIndex >= int(world->Stages().size());
    if (isWorldFinished) {
        profile->SetFinishedWorld(worldIndex);
        ResetLevelProgress();
        // The finished world starts at its first stage if it is played again.
        profile->SetWorldProgress(worldIndex, 0);
        ++currentWorldIndex;
        if (World(currentWorldIndex))
            profile->OpenWorld(currentWorldIndex);
        else
            startAllOver(0);
    }
    // If the world reached isn't ready yet, the campaign starts over, after the tutorial's world.
    if (World(currentWorldIndex) && World(currentWorldIndex)->IsComingSoon()) startAllOver(FIRST_REAL_WORLD);
    // A world that was played before continues at its stored stage.
    if (isWorldFinished) stageIndex = profile->GetWorldProgress(currentWorldIndex);
    currentStageConfig = StageOf(currentWorldIndex, stageIndex);
    currentWorldConfig = World(currentWorldIndex);
    profile->SetWorldProgress(currentWorldIndex, stageIndex);
    profile->SetWorldIndex(currentWorldIndex);
    // Has to come after currentStageConfig is set, because it takes the first duel from there.
    ResetLevelProgress();
}

void StagesManager::SetLevel(int newLevelIndex) {
    // An index out of range changes nothing, neither here nor in the profile.
    if (!currentStageConfig || newLevelIndex < 0 || newLevelIndex >= currentStageConfig->LevelsCount())
        return;
    levelIndex = newLevelIndex;
    currentLevelConfig = currentStageConfig->LevelConfig(levelIndex);
    Profile()->SetStageProgress(levelIndex);
}

bool StagesManager::TrySetNextLevel() {
    if (!HasNextLevel()) return false;
    SetLevel(levelIndex + 1);
    return true;
}

// Begins the stage again at its first duel and makes a resurrection available again. Without a
// stage, the flags keep their values too.
void StagesManager::ResetLevelProgress() {
    if (!currentStageConfig) return;
    IsResurrectionUsed = NeedsRessurectingPlayers = false;
    SetLevel(0);
}

// Leaves LastPlayedLevel in the profile alone, so ResumeLastSavedGame() can still return to the
// duel that was reached.
void StagesManager::DeactivateStages() {
    IsActive = false;
    ResetLevelProgress();
}

void StagesManager::ResetStagesProgress() {
    currentStageConfig = StageOf(0, 0);
    Profile()->SetWorldIndex(0);
    Profile()->ResetWorldStagesProgress();
    ResetLevelProgress();
}

void StagesManager::SetFatalityTestStage(const Ref<StageConfiguration>& stage) {
    DeactivateStages();
    currentStageConfig = stage;
    // DeactivateStages() has reset the duel within the old stage; this second reset takes the
    // first duel of the new one.
    ResetLevelProgress();
}

// --- The player's fighter

void StagesManager::ResetStageAvailableCharacters() {
    if (!currentStageConfig) return;
    freeCharacter = currentStageConfig->FreeCharacter();
    adCharacter = currentStageConfig->AdCharacter();
    paidCharacter = currentStageConfig->PaidCharacter();
    // The player's own fighter is offered as the free one, and hired fighters as those for an ad or for
    // coins. The stage's offers mustn't repeat them, nor the fighter who has just lost twice.
    const CharacterNameType last = Profile()->LastCharacterNameType(), own = Profile()->OwnFighter();
    // Reads the fields anew at each stage of the loop, so an offer that has become acceptable is
    // kept.
    const auto needsReplacing = [&](CharacterNameType one) {
        return one == own || Profile()->IsHired(one) || (one == last && HasLostTwice());
    };
    // Each stage of the world draws a substitute for every offer that still clashes. If all draws
    // clash, the last one stays.
    for (const Ref<StageConfiguration>& stage : currentWorldConfig->Stages()) {
        if (needsReplacing(freeCharacter)) freeCharacter = stage->FreeCharacter();
        if (needsReplacing(adCharacter)) adCharacter = stage->AdCharacter();
        if (needsReplacing(paidCharacter)) paidCharacter = stage->PaidCharacter();
    }
    // If the player's own fighter is hired at the moment, he already appears in one of the two
    // places below, and the stage's free fighter remains.
    if (own != CharacterNameType::None && !Profile()->IsHired(own)) freeCharacter = own;
    const auto hired = Profile()->HiredFighters();
    adCharacter = hired.Get(::CharacterAccessType::Ad, adCharacter);
    paidCharacter = hired.Get(::CharacterAccessType::Paid, paidCharacter);
}

::CharacterAccessType StagesManager::CurrentCharacterAccessType() const {
    // After a defeat with a free fighter the profile holds NONE_CHOSEN. The field bridges the gap
    // until ApplyStageSettings() stores the type again.
    const int stored = Profile()->LastSelectedCharacterAccessType();
    return stored == NONE_CHOSEN ? currentCharacterAccessType : ::CharacterAccessType(stored);
}
void StagesManager::SetCurrentCharacterAccessType(::CharacterAccessType access) {
    // If the active fighter is hired, only the old access type says so: store him with the other hired ones.
    Profile()->SetHiredFighters(Profile()->HiredFighters());
    currentCharacterAccessType = access;
    Profile()->SetLastSelectedCharacterAccessType(int(access));
}

// Starts the stage from its first duel with this fighter. The selection of abilities survives only
// if it was paid for, while the list of used ones is emptied in either case.
void StagesManager::ChooseCharacter(CharacterNameType character, ::CharacterAccessType access) {
    defeatsInARow = 0;
    SetCurrentCharacterAccessType(access);
    PlayerCharacterNameType = character;
    Profile()->SetLastCharacterNameType(character);
    Profile()->SetLastPlayedWorld(currentWorldIndex);
    Profile()->SetLastPlayedLevel(0);
    if (!Profile()->HasPaidForAbilities()) Profile()->SetSelectedPlayerAbilities({});
    Profile()->SetUsedPlayerAbilities({});
    CustomPlayerPrefs::Save();  // otherwise, after a crash, the last stage would go on
}

// Keeps the duels that were won. A hired fighter brings a full team; one that the player owns only replaces
// the fighters who are left.
void StagesManager::ReplaceFighter(CharacterNameType character, ::CharacterAccessType access) {
    Ref<StatisticsManager> profile = Profile();
    // The menu may be showing a world that isn't open; the fighter is then meant for the stored
    // world.
    if (!IsCurrentWorldOpened()) currentWorldIndex = profile->WorldIndex();
    SetCurrentWorld();
    const bool isFromCast = access == ::CharacterAccessType::Free;
    if (isFromCast) profile->SetOwnFighter(character);
    // With no duel won and nobody hired there is nothing to keep, so the stage simply starts
    // afresh.
    if (!IsStageBegun() || !currentStageConfig) return ChooseCharacter(character, access);
    defeatsInARow = 0;
    PlayerCharacterNameType = character;
    if (isFromCast && character == profile->LastCharacterNameType()) return;  // he already plays this stage
    const int places = currentStageConfig->LevelConfig(0)->PlayerCount();
    // With 2 of 3 fighters left, an owned replacement goes on with 2. A hired one stores 0, which
    // TeamSizes() takes as a complete team. The count comes straight from the profile, because
    // SetCurrentWorld() has set levelIndex to 0 and ArchersLeftAlive() would therefore report a
    // full team.
    SetArchersLeftAlive(isFromCast ? std::min(profile->ArchersLeftAlive(), places) : 0);
    // Must run before the new name is stored, because it first files the old fighter among the
    // hired ones.
    SetCurrentCharacterAccessType(access);
    profile->SetLastCharacterNameType(character);
}

void StagesManager::Welcome(CharacterNameType newcomer) {
    Profile()->SetOwnFighter(newcomer);
    // A stage in progress, in whatever world, keeps its fighter; the newcomer then only becomes
    // the player's own.
    if (!IsAnyStageBegun()) Profile()->SetLastCharacterNameType(newcomer);
}

// ReplaceFighter() has to come before the callback, because ResumeLastSavedGame() reads the
// fighter and the duel reached back from the profile.
void StagesManager::StartDuelAs(CharacterNameType character, ::CharacterAccessType access) {
    Profile()->SetFinishedWorld(0);  // skips the celebration in the menu
    ReplaceFighter(character, access);
    DeactivateStages();
    ScreenManager::Instance()->HideCurrentScreen(
        true,
        [this] {
            ResumeLastSavedGame();
            ScreenManager::Instance()->ShowScreen(GUIScreenType::Versus);
        },
        true);
}

// --- Starting

void StagesManager::Activate(bool keepStageSettings) {
    IsActive = true;
    GameManager::InstanceIfExist()->CurrentGameType = GameType::VSComputer;
    // With keepStageSettings the player's fighter and abilities stay as they are, and only the
    // opponent is set up.
    if (!keepStageSettings) ApplyStageSettings();
    ApplyLevelSettings();
}

void StagesManager::ApplyStageSettings() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    CharacterNameType type = Profile()->LastCharacterNameType();
    // A stored fighter who can't be used now is replaced for this match, but stays in the profile.
    if (!Spawner()->IsCharacterAvailable(type)) type = CharacterNameType::RobinHood;
    levels->FirstSelectedCharacter = Spawner()->GetCharacterOrAnother(type);
    if (PlayerCharacterNameType == CharacterNameType::None) PlayerCharacterNameType = type;
    SetCurrentCharacterAccessType(CurrentCharacterAccessType());  // a defeat has reset the stored value
    if (!currentStageConfig) return;
    Ref<AbilitiesManager> abilities = AbilitiesManager::InstanceIfExist();
    // Before the first match is counted, a player gets one ability; later the access type of the
    // fighter decides.
    if (Profile()->MatchesCount() <= 0)
        abilities->SetAvailableAbilitiesAmount(1);
    else
        abilities->SetAvailableAbilitiesAmount(CurrentCharacterAccessType());
    abilities->SetInitialPlayerAbilities(Profile()->HasPaidForAbilities()
                                             ? Profile()->SelectedPlayerAbilities()
                                             : currentStageConfig->PlayerAbilities());
}

void StagesManager::ApplyLevelSettings() {
    if (!currentLevelConfig) return;
    // Goes through Opponent(), so that the match shows the same fighter as the list of
    // CurrentStageEnemiesInfo().
    LevelsManager::InstanceIfExist()->SecondSelectedCharacter =
        Spawner()->GetCharacterOrAnother(Opponent(*currentLevelConfig));
    AbilitiesManager::InstanceIfExist()->SetEnemyAbilities(currentLevelConfig->EnemyAbilities());
    // These two values are what ResumeLastSavedGame() and IsStageBegun() later go by.
    Profile()->SetLastPlayedLevel(levelIndex);
    Profile()->SetLastPlayedWorld(currentWorldIndex);
}

void StagesManager::ResumeLastSavedGame() {
    ResetStageAvailableCharacters();
    const int last = currentStageConfig ? currentStageConfig->LevelsCount() - 1 : 0;
    // The stage may have fewer duels than when the value was stored: 5 in a stage of 4 duels
    // becomes 3, the last one.
    levelIndex = std::clamp(Profile()->LastPlayedLevel(), 0, std::max(0, last));
    if (currentStageConfig) currentLevelConfig = currentStageConfig->LevelConfig(levelIndex);
    Activate(false);
    // Comes after Activate(), which sets the initial abilities of the stage; in the reverse order
    // those would be set on top of the loaded ones.
    AbilitiesManager::InstanceIfExist()->LoadPlayerAbilities();
}

void StagesManager::LoadFirstLevelAfterTutorial() {
    Profile()->OpenWorld(FIRST_REAL_WORLD);
    SetWorld(FIRST_REAL_WORLD);
    // If stored data were lost, MatchesCount may be too low although the player has got far in this world:
    // keep the stored stage.
    SetStage(FIRST_REAL_WORLD, Profile()->GetWorldProgress(FIRST_REAL_WORLD));
    SetLevel(0);
    // Must precede Activate(), which takes the player's fighter from the profile.
    ChooseCharacter(CharacterNameType::Magician, ::CharacterAccessType::Free);
    Activate(false);
    ScreenManager::InstanceIfExist()->ShowScreen(GUIScreenType::Versus, {}, false, true);
}

// --- Settings for the match

void StagesManager::SetUpMatch(MatchSettings& matchSettings) {
    auto& [own, others] = matchSettings.sides;
    // Outside a duel of the campaign the settings stay as the caller made them.
    if (!currentLevelConfig) return;
    auto formation = [](const std::string& name) {
        // An empty formation stands for the automatic choice.
        return name == LevelConfiguration::AUTO_MATCH_PLAYER_NUMBER_NAME ? "" : name;
    };
    matchSettings.place = currentLevelConfig->Location();
    own.health = float(currentLevelConfig->Health());
    own.formation = formation(currentLevelConfig->PlacerName());
    others.health = EnemyHealthOverride();
    others.formation = formation(currentLevelConfig->EnemyPlacerName());
    others.abilities = currentLevelConfig->EnemyAbilities();
    std::tie(own.count, others.count) = TeamSizes();
    const int whole = currentLevelConfig->PlayerCount();
    // Fighters lost in earlier duels: a team of 3 with 1 additional fighter, of whom 2 go on,
    // gives 3 + 1 - 2 = 2.
    fallenCount = whole > 0 ? std::max(0, whole + AdditionalCharacters() - own.count) : 0;
    // Cleared only now, because TeamSizes() above needs it. Cleared earlier, a resurrected team
    // would shrink to its survivors again.
    NeedsRessurectingPlayers = false;
}

// A resurrected team is complete again, and meets the opponents who are left. Otherwise the survivors of the
// last duel go on. If none are stored, the team is complete.
std::pair<int, int> StagesManager::TeamSizes() const {
    if (!currentLevelConfig) return {};
    int own = currentLevelConfig->PlayerCount(), others = currentLevelConfig->EnemyCount();
    // Additional fighters only strengthen an existing team; a side planned with 0 stays empty.
    if (own > 0) own += AdditionalCharacters();
    if (NeedsRessurectingPlayers) {
        // A stored 0 is no valid number of opponents, so the full team stays.
        if (EnemyArchersLeftAlive() > 0) others = EnemyArchersLeftAlive();
    } else if (levelIndex > 0 && ArchersLeftAlive() > 0) {
        // In the first duel stored survivors belong to an earlier run and are ignored. Later, 2
        // survivors of a team of 3 give 2.
        own = ArchersLeftAlive();
    }
    return {own, others};
}

std::vector<std::string> StagesManager::WhereToWin(
    const std::function<bool(const StageRewardItem&)>& isIt) const {
    // Searches in the order of the campaign and returns the world's name and the stage's number,
    // counted from 1, of the first match. Only rewards for a first win are considered. The list is
    // empty if no stage has a match.
    for (const Ref<WorldConfiguration>& world : worlds)
        for (std::size_t i = 0; i < world->Stages().size(); ++i)
            if (std::ranges::any_of(world->Stages()[i]->GetReward(true, true), isIt))
                return {world->DisplayName(), ToText(i + 1)};
    return {};
}

float StagesManager::DamageOverride() const {
    return currentLevelConfig ? currentLevelConfig->DamageOverride(CurrentCharacterAccessType()) : 0;
}
float StagesManager::EnemyDamageOverride() const {
    return currentLevelConfig ? currentLevelConfig->EnemyDamageOverride(CurrentCharacterAccessType()) : 0;
}
// Without a duel this returns 1, at which every throw hits.
float StagesManager::EnemyAccuracyOverride(int shotNum) const {
    return currentLevelConfig
               ? currentLevelConfig->EnemyAccuracyOverride(CurrentCharacterAccessType(), shotNum)
               : 1;
}
// Values of 0 or less keep the health of the blueprint, hence -1 when there is no duel.
float StagesManager::EnemyHealthOverride() const {
    return currentLevelConfig ? float(currentLevelConfig->EnemyHealthOverride(CurrentCharacterAccessType()))
                              : -1;
}
int StagesManager::AdditionalCharacters() const {
    if (!currentStageConfig) return 0;
    switch (CurrentCharacterAccessType()) {
        case ::CharacterAccessType::Paid:
            return currentStageConfig->AdditionalPaidCharacters();
        case ::CharacterAccessType::Ad:
            return currentStageConfig->AdditionalAdCharacters();
        default:
            return 0;
    }
}

bool StagesManager::IsCurrentWorldOpened() const {
    return currentWorldConfig && !currentWorldConfig->IsComingSoon() &&
           Profile()->IsWorldOpen(currentWorldConfig->Id());
}
bool StagesManager::IsStageBegun() const {
    return currentWorldIndex == Profile()->LastPlayedWorld() && IsAnyStageBegun();
}
// Hiring a fighter begins a stage even before its first duel is won; a free fighter begins it only
// with a win.
bool StagesManager::IsAnyStageBegun() const {
    return Profile()->LastPlayedLevel() > 0 ||
           Profile()->LastSelectedCharacterAccessType() > int(::CharacterAccessType::Free);
}
int StagesManager::StageIndex() const {
    // Reads by the world's id what SetStage() stores by its index, so the id of each world must
    // equal its position in worlds.
    return currentWorldConfig ? Profile()->GetWorldProgress(currentWorldConfig->Id()) : 0;
}
// Counts from 0 through the whole campaign. With 1 stage in world 0 and 5 in world 1, stage index
// 3 of world 2 gives 3 + 1 + 5 = 9. The tutorial's first stage is 0.
int StagesManager::StageNumber() const {
    int number = StageIndex();
    for (int i = 0; i < currentWorldIndex && World(i); ++i) number += int(World(i)->Stages().size());
    return number;
}

// Keeps the player from meeting his own double. The substitute is the first opponent in the world
// who is neither the player's fighter nor in this stage. No chance is involved, so repeated calls
// agree as long as fighter and stage stay the same. If nobody is left, the double fights after
// all.
CharacterNameType StagesManager::Opponent(const LevelConfiguration& duel) const {
    const CharacterNameType own = Profile()->LastCharacterNameType();
    if (duel.Enemy() != own || !currentWorldConfig) return duel.Enemy();
    std::vector<CharacterNameType> here{own};
    for (int i = 0; currentStageConfig && i < currentStageConfig->LevelsCount(); ++i)
        here.push_back(currentStageConfig->LevelConfig(i)->Enemy());
    for (const Ref<StageConfiguration>& stage : currentWorldConfig->Stages())
        for (int i = 0; i < stage->LevelsCount(); ++i)
            if (const CharacterNameType other = stage->LevelConfig(i)->Enemy();
                std::find(here.begin(), here.end(), other) == here.end())
                return other;
    return duel.Enemy();
}

std::vector<CharacterScreenInfo> StagesManager::CurrentStageEnemiesInfo() const {
    if (!currentStageConfig) return {};
    std::vector<CharacterScreenInfo> infos = currentStageConfig->GetEnemiesInfo();
    for (int i = 0; i < int(infos.size()); ++i) {
        infos[std::size_t(i)].nameType = Opponent(*currentStageConfig->LevelConfig(i));
        // Duels are fought in order, so those before the current one are won.
        infos[std::size_t(i)].isDefeated = i < levelIndex;
    }
    return infos;
}
CharacterScreenInfo StagesManager::CurrentStagePlayerInfo() const {
    CharacterScreenInfo info;
    info.nameType = PlayerCharacterNameType != CharacterNameType::None ? PlayerCharacterNameType
                                                                       : Profile()->LastCharacterNameType();
    info.abilities = AbilitiesManager::InstanceIfExist()->AvailablePlayerAbilities();
    return info;
}

int StagesManager::ArchersLeftAlive() const {
    // The first duel starts with a full team whatever the profile holds.
    if (levelIndex == 0 && currentLevelConfig) return currentLevelConfig->PlayerCount();
    return std::min(Profile()->ArchersLeftAlive(), MAX_SURVIVORS);
}
void StagesManager::SetArchersLeftAlive(int count) {
    Profile()->SetArchersLeftAlive(count);
}
int StagesManager::EnemyArchersLeftAlive() const {
    return Profile()->EnemyArchersLeftAlive();
}
void StagesManager::SetEnemyArchersLeftAlive(int count) {
    Profile()->SetEnemyArchersLeftAlive(count);
}

// --- After a duel

// Stores all results as soon as the duel is decided, so that they count even if the game ends during the
// finishing scene.
void StagesManager::Level_OnDecided(bool isWin) {
    // Cleared before the check, so that a duel outside the campaign can't leave an old outcome for
    // OnStageLevelEnd().
    outcome = Outcome::None;
    if (!IsActive) return;
    CustomPlayerPrefs::Save();  // saves at the end of the frame, including all values set below
    // These values describe the duel just fought. They have to be taken here, because a win moves
    // stage and duel on further down.
    StageConfigForAdReward = currentStageConfig;
    LastDuelIndex = levelIndex;
    LastOpponents.clear();
    for (const CharacterScreenInfo& one : CurrentStageEnemiesInfo()) LastOpponents.push_back(one.nameType);
    Ref<StatisticsManager> profile = Profile();
    if (Ref<Level> match = LevelsManager::Instance()->CurrentLevel(); match && isWin)
        // If the player's last fighter fell together with the last opponent, a single fighter goes on to the
        // next duel.
        SetArchersLeftAlive(std::max(1, int(match->teams.AliveFirstCharacters().size())));
    // TrySetNextLevel() has already moved levelIndex when the body runs, so the next duel is
    // stored. A defeat ends the stage at any duel.
    if (isWin && TrySetNextLevel()) {
        profile->SetLastPlayedLevel(levelIndex);
        AbilitiesManager::Instance()->SavePlayerAbilities();  // abilities that were used stay used
        outcome = Outcome::NextDuel;
    } else {
        outcome = Outcome::StageOver;
        defeatsInARow = isWin ? 0 : defeatsInARow + 1;
        // The number and isFirst must be read before RegisterWin(), which counts the win and moves
        // to the next stage.
        const int number = StageNumber();
        const bool isFirst =
            profile->StagesInfo().StageWinsCount(profile->GetWorldProgress(currentWorldIndex)) == 0;
        RewardsManager::Instance()->SetStageReward(currentStageConfig->GetReward(isWin, isFirst));
        CommonEvents::SendLevelFinish(number, profile->StageTime(),
                                      isWin ? LevelResult::Complete : LevelResult::Fail,
                                      number == 0 ? GameManager::TutorialLevelId : "");
        if (isWin) {
            RegisterWin();
        } else {
            // Hired fighters and abilities that were paid for stay until the stage is won, and start afresh.
            ResetLevelProgress();
            profile->SetLastPlayedLevel(0);
            // Without a stored type the stage no longer counts as begun. For a hired fighter the
            // type stays, so he can try again.
            if (CurrentCharacterAccessType() == ::CharacterAccessType::Free)
                profile->SetLastSelectedCharacterAccessType(NONE_CHOSEN);
            profile->SetUsedPlayerAbilities({});
            profile->SetConsecutiveWins(0);
        }
    }
}

void StagesManager::OnStageLevelEnd(bool isWin) {
    // Takes the outcome and clears it in one step, so that a second event can't show the result or
    // start a duel twice.
    const Outcome what = std::exchange(outcome, Outcome::None);
    if (what == Outcome::None) return;  // a duel outside the campaign
    Sounds::StopAudioWithKey("crowd_loop", 1);
    if (what == Outcome::StageOver) return ShowResult(isWin);
    // Set up the next duel while the screen transition hides the match.
    ScreenManager::Instance()->ChangeDuringTransition([this] {
        GameManager::Instance()->StopGame();
        // Level_OnDecided() has already moved to the next duel; this passes its opponent on. It
        // must happen between stopping the old match and starting the new one.
        ApplyLevelSettings();
        GameManager::Instance()->StartGame();
    });
}

// Shows the result popup. If the game has none, pays the reward and leaves the match.
void StagesManager::ShowResult(bool isWin) {
    PlayMusic(Theme::Break);
    Ref<PopupManager> popups = PopupManager::Instance();
    if (popups->HasPopup(PopupType::Result))
        if (auto* result = dynamic_cast<IResultScreen*>(popups->ShowPopup(PopupType::Result).Get()))
            return result->Init(isWin);
    // Also reached if the popup exists but isn't an IResultScreen.
    StartRoutine([isWin]() -> Routine {
        co_await Seconds(isWin ? SECONDS_OF_VICTORY : SECONDS_OF_DEFEAT);
        // Pays what Level_OnDecided() set with SetStageReward(), before the match is left.
        RewardsManager::Instance()->EnrollReward();
        ScreenManager::Instance()->ChangeDuringTransition([] {
            GameManager::Instance()->StopGame();
            GameManager::Instance()->StartMenu();
        });
    });
}

void StagesManager::RegisterWin() {
    CheckAchievements();
    Ref<StatisticsManager> profile = Profile();
    // Kept in a variable, because SetStage() below changes the stored progress and may change the
    // world.
    const int stage = profile->GetWorldProgress(currentWorldIndex);
    profile->RegisterWin(stage);
    // After the last stage this index lies past the end, which makes SetStage() go on to the next
    // world.
    SetStage(currentWorldIndex, stage + 1);
    currentCharacterAccessType = ::CharacterAccessType::Free;  // hired fighters stay for one stage only
    profile->ResetLevelsProgress();
}

void StagesManager::CheckAchievements() {
    Ref<StatisticsManager> profile = Profile();
    Ref<AchievementsManager> awards = AchievementsManager::Instance();
    if (profile->DaysSinceLastFirstWin() >= 1) {
        awards->RegisterEvent(AchievementType::FirstWin, 1);
        profile->SetLastFirstDailyWin(DateTime::Now().Date());  // date without time: days begin at midnight
    }
    const int before = profile->ConsecutiveWins();
    profile->SetConsecutiveWins(before + 1);
    // The count before this win picks the achievement: 2 means the third win in a row and gives
    // WinARow3, and 6 means the seventh and gives the value 4 places further on. These enum values
    // must therefore follow each other without gaps. Longer series register nothing here.
    if (before >= 2 && before <= 6)
        awards->RegisterEvent(AchievementType(int(AchievementType::WinARow3) + before - 2), 1);
}

void StagesManager::CustomGUI_OnDebugGUI() {
    // Opens the world that is current, which may be one only browsed in the menu; the player's
    // position doesn't change.
    if (DebugGui::Button(0, 350, 200, 100, "UnlockWorld")) Profile()->OpenWorld(currentWorldIndex);
}
