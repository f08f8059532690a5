// Sets up a match: the director's settings, location, formations, both teams, the first turn.

#include "engine/physics/Physics.h"
#include "engine/tween/Tween.h"
#include "game/GameTime.h"
#include "game/IGameScreen.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/match/CharacterPlacer.h"
#include "game/match/DistanceMarkController.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/FloorSettings.h"
#include "game/world/Location.h"
#include "game/world/LocationsManager.h"
#include "sound/Music.h"
#include "sound/Sounds.h"
#include "utils/CustomDebug.h"
#include "utils/CustomGUI.h"
#include "utils/ObjectPool.h"

// Builds a match and keeps its teams in place. Init takes the director's settings, if there are
// any, then readies the camera, the location, the placers and both teams, and at last hands over
// to the turn routine. Opening fighters and later recruits alike come from CreateBaseCharacter,
// which checks each one into his side's current placer. The remaining methods work on the state
// this leaves in the teams: they switch formations, test how far a fighter has strayed, and turn
// health sums into bars.
REGISTER(Level)

Level::Level() : Match(teams, inPlay) {}
Level::~Level() = default;

void Level::OnEnable() {
    Subscribe(CustomGUI::OnDebugGUI, &Level::CustomGUI_OnDebugGUI);
    Subscribe(GameTime::OnPause, &Level::OnPause);
    Subscribe(FatalityManager::OnFatalityStart, &Level::FatalityManager_OnFatalityStart);
    Subscribe(Character::OnReadyToAim, [this] {
        if (!HasThrowBegun()) EnableDragging();  // too late if the team is throwing already
    });
    Subscribe(Character::OnDead, [this](Character* fallen) { OnCharacterDead(fallen); });
    Subscribe(CharacterBase::OnHealthChanged, &Level::UpdateHealthBar);
    Subscribe(OnAbilityActivated, [this](AbilityType ability) { abilities.Activate(ability); });
    // Puts the trajectory back to a reach of 1 whenever the acting team changes, so that a reach
    // set during one turn does not carry over into the next.
    Subscribe(OnPlayerChanged, [this](int) {
        if (ArrowDragger) ArrowDragger->SetTrajectoryReach(1);
    });
}

// The controller was handed in from outside, so a blur left on it would not vanish with the level.
// It is null if Init has never run.
void Level::OnDestroy() {
    if (CameraController) CameraController->RemoveBlurImmediately();
}

// The controller must be set and a LevelsManager must exist already, as neither is tested here. A
// missing director, dragger blueprint or screen is allowed: the steps that need them are skipped.
void Level::Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) {
    running = this;
    ObjectsSpawner = spawner;
    CameraController = controller;
    if (director) matchSettings = director->CurrentSettings();
    // The first entry of sides belongs to team 1 and the second to team 2, which matches
    // sides[number - 1] in the other methods.
    const auto& [own, others] = matchSettings.sides;
    // A count of 0 means that the settings leave it open. With counts of 3 and 0, the left team
    // gets 3 fighters and the right one keeps the number its field already holds.
    if (own.count > 0) leftArchersCount = own.count;
    if (others.count > 0) rightArchersCount = others.count;

    SetUpCamera();
    if (arrowDraggerBlueprint) {
        ArrowDragger = Scene::Instantiate(arrowDraggerBlueprint, &Object());
        ArrowDragger->SetCharactersCount(leftArchersCount);
    }
    IGameScreen* screen = GameScreen();
    if (isUIEnabled && screen)
        distanceMarkController = std::make_unique<DistanceMarkController>(
            screen->DistanceMark(), cameraSettings.characterOffset, CameraController, this);
    EffectsManager::Instance()->MatchParent = fxsTransform;
    PoolManager::Instance()->DestroyAll();  // also removes effects that are left from the last match
    if (isLocationEnabled) BuildLocation();
    // Has to come after the location, which supplies the places of both sides, and before
    // MakeTeam, because each new fighter is checked into a placer.
    InitCharacterPlacers();

    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    MakeTeam(1, levels->FirstSelectedCharacter, leftArchersCount, own.health);

    // Empty if no character was selected or the count is 0. Then no turn begins and no music
    // starts, but OnStageLevelStart is still raised below.
    if (teams.CharacterFirst()) {
        if (isSecondArcherEnabled) {
            MakeTeam(2, levels->SecondSelectedCharacter, rightArchersCount, others.health);
            // Needs both teams, as it reads the centre fighters that MakeTeam has just determined.
            CalculateTeamBounds();
            if (teams.CharacterSecond()) ShowOpponentsThenBegin();
        } else if (!cameraSettings.isMoving) {
            // Without opponents, only a still camera is put on the first team here. A moving one
            // gets its scale change below instead.
            camera.NavigateToCharacter(teams.Team(1).center, 0);
        }
        if (cameraSettings.isMoving) CameraController->SetScaleWithDuration(cameraSettings.size, 2);
        if (isSoundAvailable) PlayMusicOfPlace(location ? location->MusicBars() : std::vector<int>());
        IsNeedFollowArcherOrWeapon = true;
        UpdateHealthBar();
    }
    IsSecondChanceUsed = false;
    OnStageLevelStart();
}

void Level::SetUpCamera() {
    CameraController->SetLevelSettings(cameraSettings);
    CameraController->SetCurrentMinScale(cameraSettings.minScale);
    CameraController->SetMinOrthographicSize(cameraSettings.minOrthographicSize);
    CameraController->SetMaxOrthographicSize(cameraSettings.maxOrthographicSize);
    // A moving camera starts at maxScale because Init then takes it gradually to its playing size.
    // A still one stays at minScale.
    CameraController->SetScaleImmediately(cameraSettings.isMoving ? cameraSettings.maxScale
                                                                  : cameraSettings.minScale);
}

void Level::BuildLocation() {
    Ref<LocationsManager> places = LocationsManager::Instance();
    places->DefaultLocation = usualLocation;
    // None means that the settings ask for no particular place, so the choice is left to the
    // manager.
    location = matchSettings.place != LocationType::None ? places->GetLocation(matchSettings.place)
                                                         : places->GetLocation();
    location->Object().SetParent(&Object());
    location->Init(CurrentFloorSettings(MatchesForFloorSettings()));
}

// Replaces the whole list of the team. Without a blueprint the list ends up empty, which Init
// notices through CharacterFirst and CharacterSecond.
void Level::MakeTeam(int number, const Ref<Character>& blueprint, int count, float forcedHealth) {
    CharacterList& team = teams.Team(number).characters;
    team.clear();
    for (const Ref<CharacterBase>& one : CreateBaseCharacter(number == 2, blueprint, count, forcedHealth))
        team.push_back(one.As<Character>());
    // The centre must be renewed at once: the camera and CalculateTeamBounds read it right after
    // the teams are made.
    teams.UpdateCenterCharacters();
}

void Level::ShowOpponentsThenBegin() {
    camera.NavigateToCharacter(teams.Team(2).center, 0);
    StartRoutine([this]() -> Routine {
        if (onStartNextTurnDelay > 0) co_await Seconds(onStartNextTurnDelay);
        // False means no switch of sides, so the team that is already the acting one gets the
        // first turn, although the camera has just shown the opponents.
        NextTurn(false);
    });
}

// Only creates and places the fighters; the caller has to add them to a team. The result is empty
// if no character is selected.
std::vector<Ref<CharacterBase>> Level::CreateBaseCharacter(bool flipped,
                                                           const Ref<Character>& selectedCharacter, int count,
                                                           float forcedHealth) {
    std::vector<Ref<CharacterBase>> made;
    if (!selectedCharacter) return made;
    int offset = 0;
    for (int i = 0; i < count; ++i) {
        Ref<Character> character = Scene::Instantiate(selectedCharacter, charactersTransfrom);
        SceneObject& object = character->Object();
        // Counting starts at 0 in each call, so a recruit can get the same name as an earlier
        // teammate. Names don't identify a fighter.
        object.SetName(Format("{0}_{1}", object.Name(), i));
        // Gives each fighter his own range of sorting orders. With an increase of 10, three
        // fighters get 0, 11 and 22 on the left, but 0, -9 and -18 when flipped, so on the right
        // later ones are drawn further back.
        character->SkeletonAnimation()->SetOrder(i + offset);
        offset += character->HorizontalSortingOrderIncreaseAmount() * (flipped ? -1 : 1);
        ICharacterPlace& place = GetCharacterPlacer(!flipped)->CheckIn(character);
        // Multiplies the blueprint's own scale instead of replacing it: a scale of 2 at a place
        // with multiplier 0.9 becomes 1.8.
        object.SetLocalScale(object.LocalScale() * place.GetScaleMultiplier());
        character->SetIsFlipped(flipped);
        character->stuck.most = drivenIntoWeaponsCacheSize;
        character->Init(this, forcedHealth);
        character->PlayRandomizedIdleAnimation();
        made.push_back(character);
    }
    return made;
}

// Recruits are cut out of paper and folded in half: they unfold to their full width.
static void Unfold(const Ref<Character>& recruit) {
    constexpr float SECONDS = 0.4f;
    Sounds::PlayAudioWithKey("ability_card_turn");
    SceneObject* paper = &recruit->Object();
    // Read only now, after the placer's multiplier has been applied, so the recruit unfolds to his
    // final size.
    const Vector3 scale = paper->LocalScale();
    // Only the width changes. OutBack overshoots its goal, so the recruit is a little too wide for
    // a moment before he settles.
    Tween::Run(recruit, SECONDS, [paper, scale](float t) {
        paper->SetLocalScale(Vector3(scale.x * t, scale.y, scale.z));
    }).SetEase(Ease::OutBack);
}

// Adds fighters to the acting team during its turn. PrepareActingTeam runs just once a turn, so
// the loop below gives each newcomer his weapon, deflection and preparation itself.
void Level::Recruit(int count) {
    const bool isFirst = teams.IsActiveFirstTeam();
    const std::vector<Ref<CharacterBase>> recruits =
        CreateBaseCharacter(!isFirst, LevelsManager::Instance()->SelectedCharacter(teams.numberPlayer), count,
                            matchSettings.sides[teams.numberPlayer - 1].health);

    // Taken before the recruits join, or in an empty team it would be one of them. They follow
    // this teammate in being played by the computer or not; with no teammate they are not.
    const Ref<Character> comrade = teams.ActiveTeamCharacterAny();
    CharacterList& team = teams.Team(teams.numberPlayer).characters;
    (isFirst ? leftArchersCount : rightArchersCount) += int(recruits.size());
    for (const Ref<CharacterBase>& one : recruits) {
        Ref<Character> recruit = one.As<Character>();
        recruit->SetIsAI(comrade && comrade->IsAI());
        team.push_back(recruit);
        // A teammate may have been knocked onto this place.
        if (const float x = recruit->FindFreeX(true); x != recruit->Position().x)
            recruit->Object().SetPosition(location->GetPositionOnFloor(x));
        CreateWeapon(recruit, WeaponType::None);
        // Random for each recruit: only the centre fighter throws exactly as aimed, and the centre
        // is not chosen anew here.
        recruit->Deflection = GetRandomDeflection();
        recruit->UpdateColliders();
        recruit->PrepareToTurn();
        Unfold(recruit);
    }
    // Has to follow the loop, since the recruits are now in the lists. It counts those who can
    // throw, not the whole team, so frozen fighters are left out.
    if (ArrowDragger) ArrowDragger->SetCharactersCount(int(teams.ShootingActiveCharacters().size()));
    OverrideDamagesOfActingTeam();
    // Relies on the team's count having been raised above. With 100 health each, going from 3 to 4
    // fighters keeps the length at 400 / 400; with the old count it would grow to 400 / 300.
    UpdateHealthBar();
    camera.ShowActiveTeam(teams.ActiveCharacter());
}

void Level::InitCharacterPlacers() {
    auto setUp = [&](int side, Vector3 place, int count) {
        // An empty key means no named formation, so a placer is made to suit the number of
        // fighters.
        const std::string& key = matchSettings.sides[side - 1].formation;
        Ref<CharacterPlacer> placer = key.empty()
                                          ? ObjectsSpawner->CreateAutoCharacterPlacer(&Object(), count)
                                          : ObjectsSpawner->CreateCharacterPlacer(&Object(), key);
        placer->Object().SetPosition(place);
        placer->SetSide(side);
        teams.Team(side).placers.push_back(placer);
    };
    setUp(2, RightArcherPosition(), rightArchersCount);
    setUp(1, LeftArcherPosition(), leftArchersCount);
    UpdateCharacterPlacers();
}

// Keeps just the chosen placer of each team active and takes the team's origin from it. Must be
// called after any change of placerIndex or of the placers.
void Level::UpdateCharacterPlacers() {
    for (Teams::TeamState& team : teams.sides)
        for (int i = 0; i < int(team.placers.size()); ++i) {
            SceneObject& placer = team.placers[std::size_t(i)]->Object();
            placer.SetActive(i == team.placerIndex);
            if (i == team.placerIndex) team.origin = Flat(placer.Position());
        }
}

// Empty if the team has no placers yet. Otherwise placerIndex must lie within the list, as it is
// not checked.
Ref<CharacterPlacer> Level::GetCharacterPlacer(bool isFirstTeam) const {
    const Teams::TeamState& team = teams.Team(isFirstTeam ? 1 : 2);
    return team.placers.empty() ? Ref<CharacterPlacer>() : team.placers[std::size_t(team.placerIndex)];
}

std::vector<Rect> Level::Cover(bool isFirstTeam) const {
    Ref<CharacterPlacer> placer = GetCharacterPlacer(isFirstTeam);
    return placer ? placer->Cover() : std::vector<Rect>();
}

void Level::RearrangeNext(bool isFirstTeam) {
    Teams::TeamState& team = teams.Team(isFirstTeam ? 1 : 2);
    if (team.placers.empty()) return;
    // Wraps round: with three placers, index 2 is followed by 0. With a single placer the index
    // stays 0 and the same formation is arranged again.
    team.placerIndex = (team.placerIndex + 1) % int(team.placers.size());
    UpdateCharacterPlacers();
    Ref<CharacterPlacer> placer = GetCharacterPlacer(isFirstTeam);
    // A formation that already has guests only moves them. One without guests takes in all
    // fighters of the team who are still in play, frozen ones included.
    if (!placer->IsEmpty()) return Rearrange(isFirstTeam);
    for (const Ref<Character>& character :
         isFirstTeam ? teams.AliveFirstCharacters() : teams.AliveSecondCharacters())
        placer->CheckIn(character);
}

void Level::Rearrange(bool isFirstTeam) {
    GetCharacterPlacer(isFirstTeam)->Rearrange([](const CharacterBase& guest) { return !guest.IsDead(); });
}

// The bounds are fixed when this is called and don't follow the team later. A centre at x = -1200
// with a killDistance of 800 gives -2000 to -400. A team without a centre keeps its old bounds.
void Level::CalculateTeamBounds() {
    for (Teams::TeamState& team : teams.sides)
        if (team.center) {
            const float x = team.center->Position().x;
            team.bounds = {x - killDistance, x + killDistance};
        }
}

bool Level::IsKillDistance(const Ref<CharacterBase>& character) const {
    const float x = character->BodyTransform()->Position().x;
    const int number = teams.TeamNumberOf(character);
    // A fighter is measured against his own team's bounds. Someone who belongs to no team has
    // number 0 and falls through to the limits of the location.
    if (killDistanceRelative && number) return !teams.Team(number).bounds.Contains(x);
    return !location->CameraFollowCharacterLimits().Contains(x);
}

void Level::UpdateLevelLocation(float deltaTime) {
    if (location) location->UpdateLocation(deltaTime);
}

Vector3 Level::LeftArcherPosition() {
    return location->GetPredefinedCharactersPosition(true);
}
Vector3 Level::RightArcherPosition() {
    return location->GetPredefinedCharactersPosition(false);
}

// Picks the entry with the highest winsCount that has been reached, whatever the order of the
// array. With entries for 0, 5 and 20, a count of 12 gives the one for 5. Of equal entries the
// first wins. The result is null if none fits.
const FloorSettings* Level::CurrentFloorSettings(int duelsCount) {
    const FloorSettings* best = nullptr;
    for (const FloorSettings& settings : LevelFloorSettings())
        if (settings.winsCount <= duelsCount && (!best || settings.winsCount > best->winsCount))
            best = &settings;
    if (!best) CustomDebug::LogError("FloorSettings array in Level is empty or wrong!");
    return best;
}

// Affects only those who are in the team now. Later recruits copy the setting from the team's
// first member.
void Level::SetCharactersAsAi(int team) {
    for (const Ref<Character>& character : teams.Team(team).characters) character->SetIsAI(true);
}

void Level::UpdateHealthBar() {
    IGameScreen* screen = GameScreen();
    if (!screen) return;
    // The length of the bar shows the fighters' average maximum health, as a fraction of the first one's
    // initial health.
    auto show = [&](const Teams::TeamState& team, int count, auto fill) {
        if (team.characters.empty() || !team.characters.front()) return;
        const float most = teams.MaxHealthSum(team),
                    first = team.characters.front()->InitialHealth() * float(count);
        // The first value is the filled part, the second the length. Three fighters with 100
        // initial health, a maximum sum of 330 and 165 left give 0.5 and 1.1. The test avoids a
        // division by zero and leaves the bar as it was.
        if (most > 0 && first > 0) (screen->*fill)(teams.HealthSum(team) / most, most / first, false);
    };
    show(teams.Team(1), leftArchersCount, &IGameScreen::SetFirstPlayerHealthFill);
    if (isSecondArcherEnabled)
        show(teams.Team(2), rightArchersCount, &IGameScreen::SetSecondPlayerHealthFill);
}

// The routine is stopped first, so that no further turn begins while the mark and the touch are
// cleared away.
void Level::RemoveLevel() {
    turns.Stop();
    if (distanceMarkController) distanceMarkController->ForceDisable();
    if (ArrowDragger) ArrowDragger->CancelTouch();
}
