#pragma once
// One match: two teams on the two sides of a place, whose turns alternate until the last one standing on the
// beaten side is finished off. Team 1 is the player's, on the left; team 2 stands on the right and looks
// left.
//
// A turn: the camera goes to the acting team, its weapons are made, somebody aims and releases. Every
// physical consequence (a weapon in flight, a body that must get up, a fire, a finishing scene) holds one
// pending action; when the last one is released the turn ends.
//
// The match has no hooks of its own: the levels manager steps it. Its .cpp files each tell one thing:
// LevelSetup, LevelTeams, LevelTurns, LevelWeapons, LevelCamera, LevelEnd. WeaponsInPlay keeps what is
// thrown.

#include <deque>

#include "engine/core/Curve.h"

#include "game/match/GameType.h"
#include "game/match/WeaponsInPlay.h"
#include "game/weapons/HitRecords.h"
#include "game/world/FloorSettings.h"

class AmountFx;
class ArrowDragger;
class AssetLink;
class CameraController;
class Character;
class CharacterBase;
class CharacterPlacer;
class DistanceMarkController;
class EmittedObject;
class IGameScreen;
class LevelConfiguration;
class Location;
class Managers;
class ObjectsSpawner;
class ResurrectionScreen;
class WeaponGeneral;
enum class CharacterVoiceType : int;
enum class BodyPartsType : int;

struct DimensionBounds {
    float min = 0, max = 0;
    bool Contains(float value) const { return value >= min && value <= max; }
    RECORD(DimensionBounds, min, max)
};

// How the camera behaves on a level; copied whole into the camera controller.
struct LevelCameraSettings {
    float size = 1;         // scale of the turn view
    bool isMoving = false;  // the camera moves and follows at all
    float minScale = 1, maxScale = 2;
    float minY = 300, maxY = 1800, maxInitialY = 700, minX = -1500, maxX = 1500;
    Vector2 characterOffset{0, 230};  // added when a fighter is framed
    float minOrthographicSize = 540, maxOrthographicSize = 1080;
    float minOrthoGraphicSizeFatality = 430, minOrthoGraphicSizeResults = 430;
    RECORD(LevelCameraSettings, size, isMoving, minScale, maxScale, minY, maxY, maxInitialY, minX, maxX,
           characterOffset, minOrthographicSize, maxOrthographicSize, minOrthoGraphicSizeFatality,
           minOrthoGraphicSizeResults)
};

ENUM(CameraFollowMode, None = 0, Character = 1, Weapon = 2)
ENUM(FatalityState, None = 0, FinishHimScreen = 1, FatalityOrKill = 2)

class Level : public Component, public WeaponsInPlay {
public:
    using CharacterList = std::vector<Ref<Character>>;

    static constexpr float TIME_TO_DESTROY_AMOUNT_FX = 2;
    static constexpr float gameEndCamerahorizontalOffset = 300;

    FIELDS(Level, Component, charactersTransfrom, weaponsTransform, fxsTransform, gameType,
           isSecondArcherEnabled, isForceTurnsChangeDisabled, isTurnable, isForcedSwitchPlayersEnabled,
           minEnemySpotDistance, maxEnemySpotDistance, cameraMoveToWinnerDuration, cameraMoveToWinnerCurve,
           cameraScaleToCurrentMinDuration, cameraScaleToFatalityMinDuration, drivenIntoWeaponsCacheSize,
           cameraSettings, allowCharacterColliderActivityChangeFromWeapon, arrowDraggerBlueprint, isUIEnabled,
           isLocationEnabled, isSoundAvailable, onStartNextTurnDelay, weaponsCacheSize,
           emittedWeaponsCacheSize, emittedObjectsCacheSize, floorSettings, turnTimerClockAnimationDuration,
           shouldUseGizmos, leftArchersCount, rightArchersCount, firstTeamDeflection, secondTeamDeflection,
           killDistanceRelative, killDistance)
    Level();
    ~Level() override;

    // --- What the match tells everybody.
    static Event<> OnStageLevelStart;
    static Event<> OnPlayerTurnStart;
    static Event<> OnCameraReachedPlayerOnTurnStart;
    static Event<> OnEnemyTurnStart;
    static Event<int> OnPlayerChanged;  // the number of the team that acts now
    static Event<> OnPlayerShoot;
    static Event<bool> OnStageLevelEnd;  // whether team 1 has won

    // --- Set-up (LevelSetup.cpp)
    virtual void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller);
    virtual std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped,
                                                                const Ref<Character>& selectedCharacter,
                                                                int count, float forcedHealth);
    virtual Vector3 LeftArcherPosition();
    virtual Vector3 RightArcherPosition();
    virtual const std::vector<FloorSettings>& LevelFloorSettings() const { return floorSettings; }
    virtual const FloorSettings* CurrentFloorSettings(int duelsCount);
    void RearrangeNext(bool isFirstTeam);
    void Rearrange(bool isFirstTeam);
    Ref<CharacterPlacer> GetCharacterPlacer(bool isFirstTeam) const;
    void SetFirstCharactersAsAi();
    void SetSecondCharactersAsAi();
    void RemoveLevel();

    // --- Turns (LevelTurns.cpp)
    virtual void UpdateLevel(float deltaTime);  // one physics step
    void UpdateLevelLocation(float deltaTime);  // after each frame
    virtual void NextTurn(bool switchArcher);   // at once; the running one ends here
    virtual void SwitchActiveArcher();
    virtual void EnableDragging();
    // Adds or releases pending actions; the component only names who does it. Prefer a TurnAction.
    void TurnActionsChangeCount(int exchangeCount, const Component* component);
    int TurnActiveActions() const { return turnActiveActions; }
    // Ends the turn, shot or no shot; the next one begins after so many seconds.
    void TurnFinished(float delay);
    void PlayerChanged(int number) { OnPlayerChanged(number); }

    // --- Weapons (LevelWeapons.cpp)
    virtual WeaponType CreateWeapon(const Ref<Character>& character, WeaponType type);
    virtual WeaponType CurrentWeaponType();
    virtual void ReleaseWeapon();
    void RegisterShoot();
    virtual void WeaponReparent(const Ref<WeaponGeneral>& weapon);
    virtual void WeaponWasActivatedByTap(const Ref<WeaponGeneral>&) {}
    void AddEmittedWeapon(const Ref<WeaponGeneral>& weapon);
    virtual void Explode(const ExplosionInfo& explosionInfo);
    virtual void ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo,
                                       bool checkIfAllWeaponsReleased);
    void ApplyPeriodicalDamageToCharacter(const Ref<Character>& character,
                                          const PeriodicalDamageInfo& damageInfo);
    void ShowDamageFx(Vector3 position, int value, bool isCritical, bool isKilled);
    void CreateWeaponEffect(const AssetLink& effectLink, bool isActivatable, Vector3 position,
                            const Ref<SceneObject>& parent);
    void OverrideDamages(const CharacterList& characters, float damage);
    void IncreaseShotStatisticsForBodyType(BodyPartsType type);
    Rect WeaponAliveBounds();

    // --- Camera (LevelCamera.cpp)
    void UpdateCameraFollow();
    void SetCameraFollowToWeapon();
    virtual void SetCameraFollowToCharacter(Vector3 startVelocity, float duration);
    void SetCameraFollowToPlace();
    void NavigateToCharacter(const Ref<CharacterBase>& character, float duration,
                             const Curve* curve = nullptr, float horizontalOffset = 0);
    bool CanFollowCharacter(const Ref<CharacterBase>& character) const;
    bool CanFollowWeapon(const Ref<WeaponGeneral>& weapon) const;
    bool IsKillDistance(const Ref<CharacterBase>& character) const;  // too far out to go on
    virtual DimensionBounds CameraCharacterFollowBounds() const;
    void UpdateCenterCharacters();
    Vector2 GetOriginPosition(const Ref<CharacterBase>& character) const;
    Vector2 GetOriginPosition(bool isFirstTeam) const;
    Vector2 GetOriginPosition(const void*) const = delete;  // would be taken for a team

    // --- End (LevelEnd.cpp)
    void KillFinishHimCharacter();
    virtual void OnCharacterDead(const Ref<Character>& character);
    virtual void EndLevel(const Ref<CharacterBase>& loserCharacter);

    // --- Who is who. Lists are in the order of the team.
    const CharacterList& ActiveCharacters() const { return Acting().characters; }
    const CharacterList& InactiveCharacters() const { return Waiting().characters; }
    CharacterList AliveActiveCharacters() const;    // without the frozen
    CharacterList AliveInactiveCharacters() const;  // the frozen too
    CharacterList AliveFirstCharacters() const;
    CharacterList AliveSecondCharacters() const;
    CharacterList AliveFrozenCharacters() const;  // of the acting team, alive or not
    CharacterList ShootingActiveCharacters() const;
    bool IsFatalityExecutingReady() const;
    Ref<Character> ActiveCharacter() const;
    Ref<Character> InactiveCharacter() const { return Waiting().center; }
    Ref<Character> AimTargetCharacter() const { return Waiting().center; }
    Ref<Character> ActiveShootingCharacter() const;
    Ref<Character> ActiveTeamCharacterAny() const;
    Ref<Character> SecondTeamCharacterAny() const;
    Ref<Character> CharacterFirst() const;   // first living one of team 1
    Ref<Character> CharacterSecond() const;  // of team 2
    Ref<Character> AnotherCharacter(const Ref<CharacterBase>& character) const;
    Ref<WeaponGeneral> ActiveWeapon() const;
    float ActiveCharactersHealthSum() const;
    float InActiveCharactersHealthSum() const;
    float FirstCharactersHealthSum() const;
    float SecondCharactersHealthSum() const;
    float FirstCharactersMaxHealthSum() const;
    float SecondCharactersMaxHealthSum() const;
    bool HasInactiveFinishHim() const;
    Ref<Character> GetFinishHimCharacter() const;
    bool IsAnyFinishHim() const;
    bool IsAllTeamArchersDefeated(const Ref<CharacterBase>& character) const;
    bool IsMainBattleFinished() const;
    bool IsActiveFirstTeam() const { return numberPlayer == 1; }
    bool IsFirstTeamCharacter(const Ref<CharacterBase>& character) const;
    bool IsSecondTeamCharacter(const Ref<CharacterBase>& character) const;
    bool IsDeadBody(const Ref<CharacterBase>& character) const;
    bool IsFatalityTarget(const Ref<CharacterBase>& character) const;
    bool IsAllWeaponsReleased() const;
    bool CanShowAbilitiesPanel() const;
    float GetRandomDeflection() const;
    virtual int MatchesForFloorSettings() const;
    virtual bool IsMultiplayerSecondaryPlayer() const { return false; }

    void UpdateHealthBar();
    virtual void IncreaseScore(int value);

    // --- Plain state.
    ::GameType GameType() const { return gameType; }
    Ref<::Location> Location() const { return location; }
    Ref<SceneObject> FXsTransform() const { return fxsTransform; }
    bool ShouldUseGizmos() const { return shouldUseGizmos; }
    bool IsTurnable() const { return isTurnable; }
    const LevelCameraSettings& CameraSettings() const { return cameraSettings; }
    float CameraMoveToWinnerDuration() const { return cameraMoveToWinnerDuration; }
    bool AllowCharacterColliderActivityChangeFromWeapon() const {
        return allowCharacterColliderActivityChangeFromWeapon;
    }
    bool IsSoundAvailable() const { return isSoundAvailable; }
    Ref<LevelConfiguration> LevelConfig() const { return levelConfig; }
    Ref<Managers> CachedManagers() const;
    int NumberPlayer() const { return numberPlayer; }

    float TurnTimer = 0;
    Ref<WeaponGeneral> CameraTargetWeapon;
    Ref<CharacterBase> CameraTargetCharacter;
    Ref<::ObjectsSpawner> ObjectsSpawner;
    Ref<::ArrowDragger> ArrowDragger;
    Ref<::CameraController> CameraController;
    IGameScreen* GameScreen() const;  // the display of the match, or null
    bool IsFirstTeamWin = false;
    bool IsLevelFinished = false;
    bool IsNeedFollowArcherOrWeapon = false;
    bool IsActiveForcedSwitchPlayerTimer = false;
    int FirstTeamShotsCount = 0, SecondTeamShotsCount = 0;
    bool IsSecondChanceUsed = false;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    static constexpr float NO_LIMIT = std::numeric_limits<float>::max();  // shares of it can be shown

    // What both teams have.
    struct TeamState {
        CharacterList characters;
        std::vector<Ref<CharacterPlacer>> placers;
        int placerIndex = 0;
        Ref<Character> center;
        DimensionBounds bounds;
    };
    TeamState& Team(int number) { return teams[number - 1]; }
    const TeamState& Team(int number) const { return teams[number - 1]; }
    const TeamState& Acting() const { return Team(numberPlayer); }
    const TeamState& Waiting() const { return Team(3 - numberPlayer); }
    int TeamOf(const Ref<CharacterBase>& character) const;  // 0 for strangers

    // Set-up
    void TakeCampaignNumbers();
    void BuildLocation();
    void InitCharacterPlacers();
    void UpdateCharacterPlacers();
    void ShowOpponentsThenBegin();
    void ResetPoolManager();
    void CalculateTeamBounds();

    // Turns
    Routine PlayTurns(bool switchArcher);
    void BeginTurn(bool switchArcher);
    virtual Routine CameraMove();  // to whoever acts; ends when it has arrived
    virtual void CreateObjectsForTurn() {}
    void SetCharactersDeflection();
    void RefreshActiveCharactersWeapons();
    void PrepareActingTeam();
    void LetPlayerAim();
    Routine WaitWhileFrozen();
    Routine EndTurn(double latest);
    bool IsCutShort(double latest) const;  // by somebody, or by the time
    void ShowMissedEmotion();
    void ForcePlayerSwitchTimerUpdate(float deltaTime);
    virtual void UpdateLevelWithForcedSwitchPlayer(float deltaTime, float timerDuration);
    void TimeOut();

    // Weapons
    Ref<SceneObject> GetPivotTransform();
    void PullOut(const Ref<WeaponGeneral>& weapon) override;

    // Camera
    bool FollowWhoeverIsStruck();
    Vector2 DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const;
    Ref<Character> ClosestToOrigin(const CharacterList& characters) const;
    Ref<Character> CalculateFatalityExecutorCharacter(const CharacterList& winners) const;
    void GameManager_OnGamePause(bool isPaused);
    void FatalityManager_OnFatalityStart();

    // End
    bool Finish();
    Routine ShowWinners(Ref<Character> deadCharacter);
    void CheckFatalityTarget();
    void StartFinishing();
    bool OfferResurrection();
    bool OfferSecondChance();
    void ActivateFinishHimScreen(CharacterVoiceType voiceType);
    void ContinueEndLevelLogic();
    void PlayEndLevelAudio();
    void SendLevelEndStatistics(int stageNumber, int levelNumber);
    bool IsCampaign() const;
    virtual void OnLastCharacterDead(const Ref<Character>& deadCharacter);
    virtual void SendLevelStartAnalytics();
    Dictionary<std::string, std::string> MatchParameters() const;  // of both sides, for analytics
    virtual void SendFirebaseLevelStartAnalytics();
    virtual void SendFirebaseLevelEndAnalytics();
    virtual void CustomGUI_OnDebugGUI();

    // Settings of the blueprint.
    Ref<SceneObject> charactersTransfrom, fxsTransform;
    ::GameType gameType = ::GameType::None;
    bool isSecondArcherEnabled = false;
    bool isForceTurnsChangeDisabled = true;  // the pending actions end a turn
    bool isTurnable = true;
    bool isForcedSwitchPlayersEnabled = false;
    float minEnemySpotDistance = 1040, maxEnemySpotDistance = 1240;
    float cameraMoveToWinnerDuration = 2;
    Curve cameraMoveToWinnerCurve;
    float cameraScaleToCurrentMinDuration = 0.3f, cameraScaleToFatalityMinDuration = 1;
    int drivenIntoWeaponsCacheSize = 1;
    LevelCameraSettings cameraSettings;
    bool allowCharacterColliderActivityChangeFromWeapon = true;
    Ref<::ArrowDragger> arrowDraggerBlueprint;
    bool isUIEnabled = true, isLocationEnabled = true, isSoundAvailable = true;
    float onStartNextTurnDelay = 2;
    std::vector<FloorSettings> floorSettings;
    float turnTimerClockAnimationDuration = 0;
    bool shouldUseGizmos = true;
    int leftArchersCount = 1, rightArchersCount = 1;
    float firstTeamDeflection = 0, secondTeamDeflection = 0;  // of those who don't stand in the middle
    bool killDistanceRelative = false;
    float killDistance = 100;
    TeamState teams[2];

    // The running match.
    int numberPlayer = 1;
    int turnActiveActions = 0;
    RoutineHandle turns;
    // What others have told of the running turn.
    struct {
        int shots = 0;               // weapons that have left the hands
        double shotDue = INFINITE;   // game time; without a shot the turn ends then
        std::optional<float> pause;  // somebody has ended it: seconds until the next one
    } turn;
    bool isEnded = false;
    // Seconds for a turn, and for one in which somebody waits to be finished off. No mode limits them.
    float cachedTurnTimerDuration = NO_LIMIT, cachedTurnTimerFinishHimDuration = NO_LIMIT;
    int headShots = 0, bodyShots = 0;
    CharacterList deadCharacters;
    Ref<CharacterBase> fatalityTarget;
    Ref<Character> fatalityExecutor;
    ::FatalityState fatalityState = ::FatalityState::None;
    CameraFollowMode cameraFollowMode = CameraFollowMode::None;
    bool isFinishHimScreenActive = false;
    Ref<::Location> location;
    Ref<LevelConfiguration> levelConfig;
    std::deque<Ref<SceneObject>> pivotTransforms;
    std::unique_ptr<class DistanceMarkController> distanceMarkController;
};

// One pending action of a turn: taken when made, released exactly once, at the latest when this goes.
class TurnAction {
public:
    TurnAction() = default;
    TurnAction(const Ref<Level>& level, const Component* component);
    TurnAction(TurnAction&& other) noexcept;
    TurnAction& operator=(TurnAction&& other) noexcept;
    ~TurnAction() { Release(); }
    void Release();
    explicit operator bool() const { return isHeld; }

private:
    Ref<Level> level;
    bool isHeld = false;
};
