#pragma once
// The campaign: worlds hold stages, a stage is a run of duels against the computer. Knows where the player
// stands, whom he can take along, and what follows after each duel.

#include <utility>

#include "flow/campaign/Configurations.h"
#include "game/characters/CharacterAccessType.h"
#include "utils/SingletonSceneBehaviour.h"

class ObjectsSpawner;
struct MatchNumbers;
class StatisticsManager;

class StagesManager : public SingletonSceneBehaviour<StagesManager> {
public:
    FIELDS(StagesManager, SingletonSceneBehaviour<StagesManager>, worlds)
    static Event<> OnWorldChangedInUI;
    static constexpr int MOST_SURVIVORS = 7;  // who go on to the next duel: as the formations have it

    // --- Where the player stands.
    void SetWorld(int worldIndex);
    void SetCurrentWorld();                         // and its stage, as the player's data say
    void WorldChanged(int worldIndex);              // looked at in the menu; not stored
    void SetStage(int worldIndex, int stageIndex);  // past the last one of a world the next world opens
    void SetLevel(int newLevelIndex);               // a duel of the stage
    bool TrySetNextLevel();
    void ResetLevelProgress();
    void DeactivateStages();

    // --- Whom the player takes along.
    void ResetStageAvailableCharacters();
    ::CharacterAccessType CurrentCharacterAccessType() const;
    void SetCurrentCharacterAccessType(::CharacterAccessType access);
    CharacterNameType FreeCharacter() const { return freeCharacter; }
    CharacterNameType AdCharacter() const { return adCharacter; }
    CharacterNameType PaidCharacter() const { return paidCharacter; }
    int PaidCharacterPrice() const {
        return currentStageConfig ? currentStageConfig->PaidCharacterPrice() : 0;
    }
    // An offer of the stage was taken: this one fights, and is remembered.
    void ChooseCharacter(CharacterNameType character, ::CharacterAccessType access);
    // He comes from elsewhere, and goes on where the stage was left.
    void StepIn(CharacterNameType character, ::CharacterAccessType access);
    // He was bought just now, for coins or videos, and goes on next, after those who have begun a stage.
    void Welcome(CharacterNameType newcomer);
    // At once, in the world that is open.
    void FightWith(CharacterNameType character, ::CharacterAccessType access);

    // --- Starting. GameManager::StartGame then plays the duel that is set up.
    void Activate(bool keepStageSettings);  // a duel of the campaign comes next
    void ApplyStageSettings();              // who fights for the player, and with which abilities
    void ApplyLevelSettings();              // whom he meets in this duel
    void ResumeLastSavedGame();
    void LoadFirstLevelAfterTutorial();

    // --- What the match asks of the current duel.
    void SetUpMatch(MatchNumbers& numbers);
    std::pair<int, int> TeamSizes() const;  // how many are to fight on both sides; the player's first
    int FallenCount() const { return fallenCount; }  // of the player's, who are missing in this duel
    float DamageOverride() const;
    float EnemyDamageOverride() const;
    float EnemyAccuracyOverride(int shotNum) const;
    float EnemyHealthOverride() const;
    int AdditionalCharacters() const;  // for how the stage's character was taken

    Ref<StageConfiguration> StageConfig() const { return currentStageConfig; }
    Ref<LevelConfiguration> LevelConfig() const { return currentLevelConfig; }
    int LevelIndex() const { return levelIndex; }
    int CurrentWorldIndex() const { return currentWorldIndex; }
    const std::vector<Ref<WorldConfiguration>>& Worlds() const { return worlds; }
    // The name of the world and the number of the stage that first pay this; nothing where none does.
    std::vector<std::string> WhereWon(const std::function<bool(const StageRewardItem&)>& isIt) const;
    std::string CurrentWorldName() const {
        return currentWorldConfig ? currentWorldConfig->DisplayName() : "";
    }
    int CurrentWorldLevelsTotal() const {
        return currentWorldConfig ? int(currentWorldConfig->Stages().size()) : 0;
    }
    bool IsCurrentWorldComingSoon() const { return currentWorldConfig && currentWorldConfig->IsComingSoon(); }
    int CurrentWorldLevelProgress() const { return StageIndex() + 1; }
    bool IsCurrentWorldOpened() const;
    // The player has left the stage in its middle; or before, with somebody or abilities that he had paid
    // for.
    bool IsStageBegun() const;
    int StageIndex() const;
    int StageNumber() const;  // through all worlds; 0 is the tutorial
    bool HasNextLevel() const {
        return currentStageConfig && levelIndex + 1 < currentStageConfig->LevelsCount();
    }
    // Who waits in a duel of the current world. Nobody meets his double: for whoever was chosen from the
    // cast, or is a guest, somebody else of that world stands in.
    CharacterNameType Opponent(const LevelConfiguration& duel) const;
    std::vector<CharacterScreenInfo> CurrentStageEnemiesInfo() const;
    CharacterScreenInfo CurrentStagePlayerInfo() const;
    int ArchersLeftAlive() const;
    void SetArchersLeftAlive(int count);
    int EnemyArchersLeftAlive() const;
    void SetEnemyArchersLeftAlive(int count);

    bool IsActive = false;  // a stage of the campaign is being played
    CharacterNameType PlayerCharacterNameType{};
    Ref<StageConfiguration> StageConfigForAdReward;
    int LastDuelIndex = 0;                         // of that stage: the duel that was fought last
    std::vector<CharacterNameType> LastOpponents;  // there, with whoever stood in
    int StagesLostInARow = 0;                      // of this session
    bool IsStarResting = false;  // the player's own, who has lost twice: the next choice is without him
    bool IsResurrectionUsed = false, NeedsRessurectingPlayers = false;

    void OnWake() override;
    void OnEnable() override;

    // --- Asleep: nobody calls these yet.
    void ResetStagesProgress();
    void SetFatalityTestStage(const Ref<StageConfiguration>& stage);
    void EndStageLevelForce() {
        Level_OnDecided(false);
        OnStageLevelEnd(false);
    }

private:
    Ref<WorldConfiguration> World(int index) const;
    Ref<StageConfiguration> StageOf(int worldIndex, int stageIndex) const;
    Ref<StatisticsManager> Profile() const;
    Ref<::ObjectsSpawner> Spawner() const;
    bool IsAnyStageBegun() const;        // in whatever world
    bool HasAnythingToTakeOver() const;  // a duel that is won, or abilities that were paid for
    void Level_OnDecided(bool isWin);
    void OnStageLevelEnd(bool isWin);
    void ShowResult(bool isWin);
    void RegisterWin();
    void CheckAchievements();
    void CustomGUI_OnDebugGUI();

    enum class Outcome { None, NextDuel, StageOver };

    std::vector<Ref<WorldConfiguration>> worlds;
    Outcome outcome = Outcome::None;  // of the duel that everybody still looks at
    int levelIndex = 0, currentWorldIndex = 0, fallenCount = 0;
    Ref<WorldConfiguration> currentWorldConfig;
    Ref<StageConfiguration> currentStageConfig;
    Ref<LevelConfiguration> currentLevelConfig;
    CharacterNameType freeCharacter{}, adCharacter{}, paidCharacter{};
    ::CharacterAccessType currentCharacterAccessType = ::CharacterAccessType::Free;
};
