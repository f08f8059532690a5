#pragma once
// The campaign: a world has stages, a stage is a series of duels against the computer. Keeps the player's
// position, offers fighters for a stage, sets up its duels, and decides what follows after each of them.

#include <utility>

#include "flow/campaign/Configurations.h"
#include "game/characters/CharacterAccessType.h"
#include "utils/SingletonSceneBehaviour.h"

class ObjectsSpawner;
struct MatchSettings;
class StatisticsManager;

class StagesManager : public SingletonSceneBehaviour<StagesManager> {
public:
    FIELDS(StagesManager, SingletonSceneBehaviour<StagesManager>, worlds)
    static Event<> OnWorldChangedInUI;
    static constexpr int MAX_SURVIVORS = 7;  // limit of ArchersLeftAlive: the largest formation has 7 places

    // --- The player's position.
    void SetWorld(int worldIndex);
    void SetCurrentWorld();             // goes to the world's stored stage
    void WorldChanged(int worldIndex);  // called when the menu shows a world; not stored
    // Goes to a stage of the current world, or opens the next world if `worldIndex` has no such stage. To go
    // to another world, call SetWorld first: `worldIndex` doesn't change it.
    void SetStage(int worldIndex, int stageIndex);
    void SetLevel(int newLevelIndex);  // index of a duel in the stage
    bool TrySetNextLevel();
    void ResetLevelProgress();
    void DeactivateStages();

    // --- The player's fighter. Each stage offers a free one, one for an ad and one for coins.
    void ResetStageAvailableCharacters();
    ::CharacterAccessType CurrentCharacterAccessType() const;
    void SetCurrentCharacterAccessType(::CharacterAccessType access);
    // True if the player has lost twice in a row since choosing the fighter, entering the world or starting
    // the game.
    bool HasLostTwice() const { return defeatsInARow >= 2; }
    CharacterNameType FreeCharacter() const { return freeCharacter; }
    CharacterNameType AdCharacter() const { return adCharacter; }
    CharacterNameType PaidCharacter() const { return paidCharacter; }
    int PaidCharacterPrice() const {
        return currentStageConfig ? currentStageConfig->PaidCharacterPrice() : 0;
    }
    // Chooses a fighter that the stage offers. The stage starts from its first duel.
    void ChooseCharacter(CharacterNameType character, ::CharacterAccessType access);
    // Replaces the player's fighter with one that they own, or with a hired one: in the selected world or, if
    // that isn't open, in the stored one. Continues a stage in progress.
    void ReplaceFighter(CharacterNameType character, ::CharacterAccessType access);
    // Makes a newly unlocked character the player's fighter. A stage that was begun is finished with its
    // current fighter first.
    void Welcome(CharacterNameType newcomer);
    // Replaces the fighter in the same way, and starts the next duel at once.
    void StartDuelAs(CharacterNameType character, ::CharacterAccessType access);

    // --- Starting. GameManager::StartGame then plays the duel that is set up.
    void Activate(bool keepStageSettings);  // makes the next match a duel of the campaign
    void ApplyStageSettings();              // the player's fighter and abilities
    void ApplyLevelSettings();              // the opponent and his abilities
    void ResumeLastSavedGame();
    void LoadFirstLevelAfterTutorial();

    // --- Settings of the current duel. Director passes them to the match.
    void SetUpMatch(MatchSettings& matchSettings);
    std::pair<int, int> TeamSizes() const;  // number of fighters in both teams; the player's is the first
    int FallenCount() const { return fallenCount; }  // fighters of the player who fell in earlier duels
    float DamageOverride() const;
    float EnemyDamageOverride() const;
    float EnemyAccuracyOverride(int shotNum) const;
    float EnemyHealthOverride() const;
    int AdditionalCharacters() const;  // extra fighters for a character who cost an ad or coins

    Ref<StageConfiguration> StageConfig() const { return currentStageConfig; }
    Ref<LevelConfiguration> LevelConfig() const { return currentLevelConfig; }
    int LevelIndex() const { return levelIndex; }
    int CurrentWorldIndex() const { return currentWorldIndex; }
    const std::vector<Ref<WorldConfiguration>>& Worlds() const { return worlds; }
    // Where a reward can be won first: the world's name and the stage's number. Empty if no stage gives it.
    std::vector<std::string> WhereToWin(const std::function<bool(const StageRewardItem&)>& isIt) const;
    std::string CurrentWorldName() const {
        return currentWorldConfig ? currentWorldConfig->DisplayName() : "";
    }
    int CurrentWorldLevelsTotal() const {
        return currentWorldConfig ? int(currentWorldConfig->Stages().size()) : 0;
    }
    bool IsCurrentWorldComingSoon() const { return currentWorldConfig && currentWorldConfig->IsComingSoon(); }
    int CurrentWorldLevelProgress() const { return StageIndex() + 1; }
    bool IsCurrentWorldOpened() const;
    // True if the player has begun the current stage: has won a duel in it, or plays as a hired fighter.
    bool IsStageBegun() const;
    int StageIndex() const;
    int StageNumber() const;  // counted through all worlds; 0 is the tutorial
    bool HasNextLevel() const {
        return currentStageConfig && levelIndex + 1 < currentStageConfig->LevelsCount();
    }
    // The opponent in a duel of the current world. If the player uses the same character, another one from
    // that world replaces him.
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
    int LastDuelIndex = 0;                         // index of the last decided duel in StageConfigForAdReward
    std::vector<CharacterNameType> LastOpponents;  // that stage's opponents, with replacements (see Opponent)
    bool IsResurrectionUsed = false, NeedsRessurectingPlayers = false;

    void OnWake() override;
    void OnEnable() override;

    // --- Not used by the game yet.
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
    bool IsAnyStageBegun() const;  // in any world
    void Level_OnDecided(bool isWin);
    void OnStageLevelEnd(bool isWin);
    void ShowResult(bool isWin);
    void RegisterWin();
    void CheckAchievements();
    void CustomGUI_OnDebugGUI();

    enum class Outcome { None, NextDuel, StageOver };

    std::vector<Ref<WorldConfiguration>> worlds;
    Outcome outcome = Outcome::None;  // of the last decided duel; None again after OnStageLevelEnd
    int levelIndex = 0, currentWorldIndex = 0, fallenCount = 0, defeatsInARow = 0;
    Ref<WorldConfiguration> currentWorldConfig;
    Ref<StageConfiguration> currentStageConfig;
    Ref<LevelConfiguration> currentLevelConfig;
    CharacterNameType freeCharacter{}, adCharacter{}, paidCharacter{};
    ::CharacterAccessType currentCharacterAccessType = ::CharacterAccessType::Free;
};
