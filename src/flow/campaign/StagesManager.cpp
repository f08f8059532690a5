#include "flow/campaign/StagesManager.h"

#include "engine/ui/DebugGui.h"
#include "flow/GameManager.h"
#include "flow/Managers.h"
#include "flow/backstage/CustomGUI.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"
#include "meta/AchievementsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "services/analytics/CommonEvents.h"
#include "sound/AudioManager.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "utils/Scheduler.h"

REGISTER(StagesManager)

Event<> StagesManager::OnWorldChangedInUI;

namespace {
constexpr int FIRST_REAL_WORLD = 1;  // world 0 is the tutorial's
constexpr int NONE_CHOSEN = -1;
constexpr float SECONDS_OF_VICTORY = 2, SECONDS_OF_DEFEAT = 0.7f;
constexpr int MOST_SURVIVORS = 7;  // as the formations have it
}  // namespace

void StagesManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    // Stored places may lie beyond what there is now, or in a world that is still to come.
    currentWorldIndex = std::clamp(Profile()->WorldIndex(), 0, std::max(0, int(worlds.size()) - 1));
    if (World(currentWorldIndex) && World(currentWorldIndex)->IsComingSoon())
        while (currentWorldIndex > 0 &&
               (World(currentWorldIndex)->IsComingSoon() || !Profile()->IsWorldOpen(currentWorldIndex)))
            --currentWorldIndex;
    const int stages = World(currentWorldIndex) ? int(World(currentWorldIndex)->Stages().size()) : 0;
    SetStage(currentWorldIndex,
             std::clamp(Profile()->GetWorldProgress(currentWorldIndex), 0, std::max(0, stages - 1)));
}

void StagesManager::OnEnable() {
    Level::OnStageLevelEnd.Subscribe(this, &StagesManager::OnStageLevelEnd);
    CustomGUI::OnDebugGUI.Subscribe(this, &StagesManager::CustomGUI_OnDebugGUI);
}
void StagesManager::OnDisable() {
    Level::OnStageLevelEnd.Unsubscribe(this, &StagesManager::OnStageLevelEnd);
    CustomGUI::OnDebugGUI.Unsubscribe(this, &StagesManager::CustomGUI_OnDebugGUI);
}

Ref<StatisticsManager> StagesManager::Profile() const {
    return Managers::Instance()->CachedStatisticsManager();
}
Ref<::ObjectsSpawner> StagesManager::Spawner() const {
    return Managers::Instance()->CachedLevelsManager()->ObjectsSpawner();
}

Ref<WorldConfiguration> StagesManager::World(int index) const {
    return index >= 0 && index < int(worlds.size()) ? worlds[std::size_t(index)] : Ref<WorldConfiguration>();
}
// A stage past the end of its world is its last one.
Ref<StageConfiguration> StagesManager::StageOf(int worldIndex, int stageIndex) const {
    Ref<WorldConfiguration> world = World(worldIndex);
    if (!world || world->Stages().empty()) return {};
    return world->Stages()[std::size_t(std::clamp(stageIndex, 0, int(world->Stages().size()) - 1))];
}

// --- Where the player stands

void StagesManager::SetWorld(int worldIndex) {
    if (!World(worldIndex)) return DeactivateStages();
    currentWorldIndex = worldIndex;
    SetCurrentWorld();
}

void StagesManager::SetCurrentWorld() {
    currentWorldConfig = World(currentWorldIndex);
    currentStageConfig = StageOf(currentWorldIndex, Profile()->GetWorldProgress(currentWorldIndex));
    Profile()->SetWorldIndex(currentWorldIndex);
}

void StagesManager::WorldChanged(int worldIndex) {
    currentWorldConfig = World(worldIndex);
    if (!IsCurrentWorldComingSoon())
        currentStageConfig = StageOf(worldIndex, Profile()->GetWorldProgress(worldIndex));
    currentWorldIndex = worldIndex;
    OnWorldChangedInUI();
}

void StagesManager::SetStage(int worldIndex, int stageIndex) {
    Ref<StatisticsManager> profile = Profile();
    auto startAllOver = [&](int world) {
        currentWorldIndex = world;
        profile->ResetWorldStagesProgress();
        profile->SetWorldIndex(world);
    };
    Ref<WorldConfiguration> world = World(worldIndex);
    if (!world || stageIndex >= int(world->Stages().size())) {  // the world is finished
        IsActive = false;
        ResetLevelProgress();
        profile->SetWorldProgress(worldIndex, 0);
        if (World(++currentWorldIndex))
            profile->OpenWorld(currentWorldIndex);
        else
            startAllOver(0);
        stageIndex = 0;
    }
    if (World(currentWorldIndex) && World(currentWorldIndex)->IsComingSoon())
        startAllOver(FIRST_REAL_WORLD);
    else
        currentStageConfig = StageOf(currentWorldIndex, stageIndex);
    currentWorldConfig = World(currentWorldIndex);
    profile->SetWorldProgress(currentWorldIndex, stageIndex);
    profile->SetWorldIndex(currentWorldIndex);
    ResetLevelProgress();
}

void StagesManager::SetLevel(int newLevelIndex) {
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

void StagesManager::ResetLevelProgress() {
    if (!currentStageConfig) return;
    IsResurrectionUsed = NeedsRessurectingPlayers = false;
    SetLevel(0);
}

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
    ResetLevelProgress();
}

// --- Whom the player takes along

void StagesManager::ResetStageAvailableCharacters() {
    if (!currentStageConfig) return;
    freeCharacter = currentStageConfig->FreeCharacter();
    adCharacter = currentStageConfig->AdCharacter();
    paidCharacter = currentStageConfig->PaidCharacter();
}

::CharacterAccessType StagesManager::CurrentCharacterAccessType() const {
    const int stored = Profile()->LastSelectedCharacterAccessType();
    return stored == NONE_CHOSEN ? currentCharacterAccessType : ::CharacterAccessType(stored);
}
void StagesManager::SetCurrentCharacterAccessType(::CharacterAccessType access) {
    currentCharacterAccessType = access;
    Profile()->SetLastSelectedCharacterAccessType(int(access));
}

void StagesManager::ChooseCharacter(CharacterNameType character, ::CharacterAccessType access) {
    SetCurrentCharacterAccessType(access);
    PlayerCharacterNameType = character;
    Profile()->SetLastCharacterNameType(character);
    Managers::Instance()->CachedAbilitiesManager()->SetAvailableAbilitiesAmount(access);
}

// --- Starting

void StagesManager::Activate(bool keepStageSettings) {
    IsActive = true;
    if (!keepStageSettings) ApplyStageSettings();
    ApplyLevelSettings();
}

void StagesManager::ApplyStageSettings() {
    Ref<LevelsManager> levels = Managers::Instance()->CachedLevelsManager();
    CharacterNameType type = Profile()->LastCharacterNameType();
    if (!Spawner()->IsCharacterAvailable(type)) type = CharacterNameType::RobinHood;
    levels->FirstSelectedCharacter = Spawner()->GetCharacterOrAnother(type);
    if (PlayerCharacterNameType == CharacterNameType::None) PlayerCharacterNameType = type;
    if (currentStageConfig)
        Managers::Instance()->CachedAbilitiesManager()->SetInitialPlayerAbilities(
            currentStageConfig->PlayerAbilities());
}

void StagesManager::ApplyLevelSettings() {
    Managers::Instance()->CachedGameManager()->CurrentGameType = GameType::VSComputer;
    if (!currentLevelConfig) return;
    Managers::Instance()->CachedLevelsManager()->SecondSelectedCharacter =
        Spawner()->GetCharacterOrAnother(currentLevelConfig->Enemy());
    Managers::Instance()->CachedAbilitiesManager()->SetEnemyAbilities(currentLevelConfig->EnemyAbilities());
    Profile()->SetLastPlayedLevel(levelIndex);
}

void StagesManager::ResumeLastSavedGame() {
    ResetStageAvailableCharacters();
    SetCurrentCharacterAccessType(CurrentCharacterAccessType());
    const int last = currentStageConfig ? currentStageConfig->LevelsCount() - 1 : 0;
    levelIndex = std::clamp(Profile()->LastPlayedLevel(), 0, std::max(0, last));
    if (currentStageConfig) currentLevelConfig = currentStageConfig->LevelConfig(levelIndex);
    Activate(false);
    Ref<AbilitiesManager> abilities = Managers::Instance()->CachedAbilitiesManager();
    abilities->SetAvailableAbilitiesAmount(CurrentCharacterAccessType());
    abilities->LoadPlayerAbilities();
}

void StagesManager::LoadFirstLevelAfterTutorial() {
    Profile()->OpenWorld(FIRST_REAL_WORLD);
    SetWorld(FIRST_REAL_WORLD);
    SetStage(FIRST_REAL_WORLD, 0);
    SetLevel(0);
    ChooseCharacter(CharacterNameType::Magician, ::CharacterAccessType::Free);
    Activate(false);
    Managers::Instance()->CachedScreenManager()->ShowScreen(GUIScreenType::Versus, {}, false, true);
}

// --- What the match asks

float StagesManager::DamageOverride() const {
    return currentLevelConfig ? currentLevelConfig->DamageOverride(CurrentCharacterAccessType()) : 0;
}
float StagesManager::EnemyDamageOverride() const {
    return currentLevelConfig ? currentLevelConfig->EnemyDamageOverride(CurrentCharacterAccessType()) : 0;
}
float StagesManager::EnemyAccuracyOverride(int shotNum) const {
    return currentLevelConfig
               ? currentLevelConfig->EnemyAccuracyOverride(CurrentCharacterAccessType(), shotNum)
               : 1;
}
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
int StagesManager::StageIndex() const {
    return currentWorldConfig ? Profile()->GetWorldProgress(currentWorldConfig->Id()) : 0;
}
int StagesManager::StageNumber() const {
    int number = StageIndex();
    for (int i = 0; i < currentWorldIndex && World(i); ++i) number += int(World(i)->Stages().size());
    return number;
}

std::vector<CharacterScreenInfo> StagesManager::CurrentStageEnemiesInfo() const {
    if (!currentStageConfig) return {};
    std::vector<CharacterScreenInfo> infos = currentStageConfig->GetEnemiesInfo();
    for (int i = 0; i < int(infos.size()); ++i) infos[std::size_t(i)].isDefeated = i < levelIndex;
    return infos;
}
CharacterScreenInfo StagesManager::CurrentStagePlayerInfo() const {
    CharacterScreenInfo info;
    info.nameType = PlayerCharacterNameType != CharacterNameType::None ? PlayerCharacterNameType
                                                                       : Profile()->LastCharacterNameType();
    info.abilities = Managers::Instance()->CachedAbilitiesManager()->AvailablePlayerAbilities();
    return info;
}

int StagesManager::ArchersLeftAlive() const {
    if (levelIndex == 0 && currentLevelConfig) return currentLevelConfig->PlayerCount();
    return std::min(Profile()->ArchersLeftAlive(), MOST_SURVIVORS);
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

void StagesManager::OnStageLevelEnd(bool isWin) {
    if (!IsActive) return;  // a duel outside the campaign
    AudioManager::StopAudioWithKey("crowd_loop", 1);
    StageConfigForAdReward = currentStageConfig;
    const int number = StageNumber();
    Ref<GameManager> game = Managers::Instance()->CachedGameManager();
    if (isWin && TrySetNextLevel()) {
        Profile()->SetLastPlayedLevel(levelIndex);  // stored with the victory, whatever ends the game now
        // Nobody sees the empty stage.
        Managers::Instance()->CachedScreenManager()->ChangeBehindCurtain([this, game] {
            const GameType type = game->CurrentGameType;  // a stage that plays itself goes on doing so
            game->StopGame();
            IsActive = true;
            ApplyLevelSettings();
            game->CurrentGameType = type;
            game->StartGame();
        });
        return;
    }
    Ref<StatisticsManager> profile = Profile();
    const bool isFirst =
        profile->StagesInfo().StageWinsCount(profile->GetWorldProgress(currentWorldIndex)) == 0;
    Managers::Instance()->CachedRewardsManager()->SetStageReward(
        currentStageConfig->GetReward(isWin, isFirst));
    ShowResult(isWin);
    CommonEvents::SendLevelFinish(number, profile->StageTime(),
                                  isWin ? LevelResult::Complete : LevelResult::Fail,
                                  number == 0 ? GameManager::TutorialLevelId : "");
    if (isWin) return RegisterWin();
    ResetLevelProgress();
    profile->ResetLevelsProgress();
    profile->SetConsecutiveWins(0);
}

// Without a page that shows the result, the campaign simply goes on.
void StagesManager::ShowResult(bool isWin) {
    AudioManager::SetVolumeForSound("theme_main", 0);
    AudioManager::SetVolumeForSound("theme_result_screen", 1);
    Ref<PopupManager> popups = Managers::Instance()->CachedPopupManager();
    if (popups->HasPopup(PopupType::Result) && popups->ShowPopup(PopupType::Result)) return;
    auto goOn = [] {
        Managers::Instance()->CachedRewardsManager()->EnrollReward();
        Managers::Instance()->CachedScreenManager()->ChangeBehindCurtain([] {
            Ref<GameManager> game = Managers::Instance()->CachedGameManager();
            game->StopGame();
            game->StartMenu();
        });
    };
    Scheduler::Instance()->CallMethodWithDelay(this, goOn, isWin ? SECONDS_OF_VICTORY : SECONDS_OF_DEFEAT,
                                               false);
}

void StagesManager::RegisterWin() {
    CheckAchievements();
    Ref<StatisticsManager> profile = Profile();
    const int stage = profile->GetWorldProgress(currentWorldIndex);
    profile->RegisterWin(stage);
    SetStage(currentWorldIndex, stage + 1);
    profile->ResetLevelsProgress();
}

void StagesManager::CheckAchievements() {
    Ref<StatisticsManager> profile = Profile();
    Ref<AchievementsManager> awards = Managers::Instance()->CachedAchievementsManager();
    if (profile->DaysSinceLastFirstWin() >= 1) awards->RegisterEvent(AchievementType::FirstWin, 1);
    const int before = profile->ConsecutiveWins();
    profile->SetConsecutiveWins(before + 1);
    if (before >= 2 && before <= 6)
        awards->RegisterEvent(AchievementType(int(AchievementType::WinARow3) + before - 2), 1);
}

void StagesManager::CustomGUI_OnDebugGUI() {
    if (DebugGui::Button(0, 350, 200, 100, "UnlockWorld")) Profile()->OpenWorld(currentWorldIndex);
}
