// How a match is built: numbers of the campaign, place, formations, both teams, the first turn.

#include "engine/physics/Physics.h"
#include "flow/GameManager.h"
#include "flow/Managers.h"
#include "flow/backstage/CustomGUI.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/CharacterPlacer.h"
#include "game/match/DistanceMarkController.h"
#include "game/match/IGameScreen.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/ArrowDragger.h"
#include "game/world/CameraController.h"
#include "game/world/Location.h"
#include "game/world/LocationsManager.h"
#include "meta/StatisticsManager.h"
#include "sound/AudioManager.h"
#include "utils/ObjectPool.h"
#include "utils/Scheduler.h"

void Level::OnEnable() {
    CustomGUI::OnDebugGUI.Subscribe(this, &Level::CustomGUI_OnDebugGUI);
    GameManager::OnGamePause.Subscribe(this, &Level::GameManager_OnGamePause);
    FatalityManager::OnFatalityStart.Subscribe(this, &Level::FatalityManager_OnFatalityStart);
}

void Level::OnDisable() {
    CustomGUI::OnDebugGUI.Unsubscribe(this, &Level::CustomGUI_OnDebugGUI);
    GameManager::OnGamePause.Unsubscribe(this, &Level::GameManager_OnGamePause);
    FatalityManager::OnFatalityStart.Unsubscribe(this, &Level::FatalityManager_OnFatalityStart);
}

void Level::OnDestroy() {
    if (CameraController) CameraController->RemoveBlurImmediately();
}

static void PlayMusicOfDuel() {
    AudioManager::StopAudioWithKey("theme_menu_screen", 0);
    AudioManager::SetVolumeForSound("theme_main", 1);
    AudioManager::SetVolumeForSound("theme_result_screen", 0);
}

void Level::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    ObjectsSpawner = spawner;
    CameraController = controller;
    TakeCampaignNumbers();

    CameraController->SetLevelSettings(cameraSettings);
    CameraController->SetCurrentMinScale(cameraSettings.minScale);
    CameraController->SetMinOrthographicSize(cameraSettings.minOrthographicSize);
    CameraController->SetMaxOrthographicSize(cameraSettings.maxOrthographicSize);
    Ref<StatisticsManager> profile = CachedManagers()->CachedStatisticsManager();
    profile->SetScore(0);

    if (arrowDraggerBlueprint) {
        ArrowDragger = Scene::Instantiate(arrowDraggerBlueprint, &Object());
        ArrowDragger->SetCharactersCount(leftArchersCount);
    }
    IGameScreen* screen = GameScreen();
    if (isUIEnabled && screen)
        distanceMarkController = std::make_unique<DistanceMarkController>(
            screen->DistanceMark(), cameraSettings.characterOffset, CameraController, this);
    ResetPoolManager();
    CameraController->SetScaleImmediately(cameraSettings.isMoving ? cameraSettings.maxScale
                                                                  : cameraSettings.minScale);
    if (isLocationEnabled) BuildLocation();
    InitCharacterPlacers();

    Ref<LevelsManager> levels = CachedManagers()->CachedLevelsManager();
    auto makeTeam = [this](int number, const Ref<Character>& blueprint, int count, float forcedHealth) {
        CharacterList& team = Team(number).characters;
        team.clear();
        for (const Ref<CharacterBase>& one : CreateBaseCharacter(number == 2, blueprint, count, forcedHealth))
            team.push_back(one.As<Character>());
        UpdateCenterCharacters();
    };
    makeTeam(1, levels->FirstSelectedCharacter, leftArchersCount,
             levelConfig ? float(levelConfig->Health()) : -1);

    if (CharacterFirst()) {
        profile->SetLastCharacterNameType(levels->FirstSelectedCharacter->CharacterNameType());
        if (isSecondArcherEnabled) {
            makeTeam(2, levels->SecondSelectedCharacter, rightArchersCount,
                     levelConfig ? CachedManagers()->CachedStagesManager()->EnemyHealthOverride() : -1);
            CalculateTeamBounds();
            if (CharacterSecond()) ShowOpponentsThenBegin();
        } else if (!cameraSettings.isMoving) {
            NavigateToCharacter(Team(1).center, 0);
        }
        if (cameraSettings.isMoving) CameraController->SetScaleWithDuration(cameraSettings.size, 2);
        if (isSoundAvailable) PlayMusicOfDuel();
        IsNeedFollowArcherOrWeapon = true;
        SendLevelStartAnalytics();
        SendFirebaseLevelStartAnalytics();
        UpdateHealthBar();
    }
    IsSecondChanceUsed = false;
    OnStageLevelStart();
}

void Level::TakeCampaignNumbers() {
    Ref<StagesManager> campaign = CachedManagers()->CachedStagesManager();
    if (!campaign || !campaign->IsActive) {
        Ref<LevelsManager> levels = CachedManagers()->CachedLevelsManager();
        if (levels->FirstSelectedCount > 0) leftArchersCount = levels->FirstSelectedCount;
        if (levels->SecondSelectedCount > 0) rightArchersCount = levels->SecondSelectedCount;
        return;
    }
    levelConfig = campaign->LevelConfig();
    if (!levelConfig) return;

    if (levelConfig->PlayerCount() > 0)
        leftArchersCount = levelConfig->PlayerCount() + campaign->AdditionalCharacters();
    const int fullTeam = leftArchersCount;
    // Who survived the last duel goes on; nobody left means a fresh start.
    if (campaign->LevelIndex() > 0 && campaign->ArchersLeftAlive() > 0)
        leftArchersCount = campaign->ArchersLeftAlive();
    if (levelConfig->EnemyCount() > 0) rightArchersCount = levelConfig->EnemyCount();
    if (std::exchange(campaign->NeedsRessurectingPlayers, false)) {
        leftArchersCount = fullTeam;
        if (campaign->EnemyArchersLeftAlive() > 0) rightArchersCount = campaign->EnemyArchersLeftAlive();
    }
}

void Level::BuildLocation() {
    Ref<LocationsManager> places = CachedManagers()->CachedLocationsManager();
    const LocationType place =
        levelConfig ? levelConfig->Location() : CachedManagers()->CachedLevelsManager()->SelectedPlace;
    location = place != LocationType::None ? places->GetLocation(place) : places->GetLocation();
    location->Object().SetParent(&Object());
    location->Init(CurrentFloorSettings(MatchesForFloorSettings()));
}

void Level::ShowOpponentsThenBegin() {
    NavigateToCharacter(Team(2).center, 0);
    if (onStartNextTurnDelay > 0)
        Scheduler::Instance()->CallMethodWithDelay(
            this, [this] { NextTurn(false); }, onStartNextTurnDelay, false);
    else
        NextTurn(false);
}

std::vector<Ref<CharacterBase>> Level::CreateBaseCharacter(bool flipped,
                                                           const Ref<Character>& selectedCharacter, int count,
                                                           float forcedHealth) {
    std::vector<Ref<CharacterBase>> made;
    if (!selectedCharacter) return made;
    int offset = 0;
    for (int i = 0; i < count; ++i) {
        Ref<Character> character = Scene::Instantiate(selectedCharacter, charactersTransfrom);
        SceneObject& object = character->Object();
        object.SetName(Format("{0}_{1}", object.Name(), i));
        character->SkeletonAnimation()->SetOrder(i + offset);
        offset += character->HorizontalSortingOrderIncreaseAmount() * (flipped ? -1 : 1);
        ICharacterPlace& place = GetCharacterPlacer(!flipped)->CheckIn(character);
        object.SetLocalScale(object.LocalScale() * place.GetScaleMultiplier());
        character->SetIsFlipped(flipped);
        character->SetDrivenIntoWeaponsCacheSize(drivenIntoWeaponsCacheSize);
        character->Init(this, forcedHealth);
        character->PlayRandomizedIdleAnimation();
        made.push_back(character);
    }
    return made;
}

void Level::InitCharacterPlacers() {
    auto setUp = [&](int side, Vector3 place, const std::string& key, int count) {
        const bool isAuto =
            !levelConfig || key == LevelConfiguration::AUTO_MATCH_PLAYER_NUMBER_NAME || key.empty();
        Ref<CharacterPlacer> placer = isAuto ? ObjectsSpawner->CreateAutoCharacterPlacer(&Object(), count)
                                             : ObjectsSpawner->CreateCharacterPlacer(&Object(), key);
        placer->Object().SetPosition(place);
        placer->SetSide(side);
        Team(side).placers.push_back(placer);
    };
    setUp(2, RightArcherPosition(), levelConfig ? levelConfig->EnemyPlacerName() : "", rightArchersCount);
    setUp(1, LeftArcherPosition(), levelConfig ? levelConfig->PlacerName() : "", leftArchersCount);
    UpdateCharacterPlacers();
}

void Level::UpdateCharacterPlacers() {
    for (TeamState& team : teams)
        for (int i = 0; i < int(team.placers.size()); ++i)
            team.placers[std::size_t(i)]->Object().SetActive(i == team.placerIndex);
}

Ref<CharacterPlacer> Level::GetCharacterPlacer(bool isFirstTeam) const {
    const TeamState& team = Team(isFirstTeam ? 1 : 2);
    return team.placers.empty() ? Ref<CharacterPlacer>() : team.placers[std::size_t(team.placerIndex)];
}

void Level::RearrangeNext(bool isFirstTeam) {
    TeamState& team = Team(isFirstTeam ? 1 : 2);
    if (team.placers.empty()) return;
    team.placerIndex = (team.placerIndex + 1) % int(team.placers.size());
    UpdateCharacterPlacers();
    Ref<CharacterPlacer> placer = GetCharacterPlacer(isFirstTeam);
    if (!placer->IsEmpty()) return Rearrange(isFirstTeam);
    for (const Ref<Character>& character : isFirstTeam ? AliveFirstCharacters() : AliveSecondCharacters())
        placer->CheckIn(character);
}

void Level::Rearrange(bool isFirstTeam) {
    GetCharacterPlacer(isFirstTeam)->Rearrange([](const CharacterBase& guest) { return !guest.IsDead(); });
}

Vector3 Level::LeftArcherPosition() {
    return location->GetPredefinedCharactersPosition(true);
}
Vector3 Level::RightArcherPosition() {
    return location->GetPredefinedCharactersPosition(false);
}

const FloorSettings* Level::CurrentFloorSettings(int duelsCount) {
    const FloorSettings* best = nullptr;
    for (const FloorSettings& settings : LevelFloorSettings())
        if (settings.winsCount <= duelsCount && (!best || settings.winsCount > best->winsCount))
            best = &settings;
    if (!best) CustomDebug::LogError("FloorSettings array in Level is empty or wrong!");
    return best;
}

void Level::SetFirstCharactersAsAi() {
    for (const Ref<Character>& character : Team(1).characters) character->SetIsAI(true);
}
void Level::SetSecondCharactersAsAi() {
    for (const Ref<Character>& character : Team(2).characters) character->SetIsAI(true);
}

// Effects of the last match go with their pools.
void Level::ResetPoolManager() {
    if (Ref<PoolManager> pools = CachedManagers()->CachedPoolManager()) pools->DestroyAll();
}

void Level::RemoveLevel() {
    turns.Stop();
    if (distanceMarkController) distanceMarkController->ForceDisable();
    if (ArrowDragger) ArrowDragger->CancelTouch();
}
