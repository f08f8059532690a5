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
// LevelSetup, LevelTurns, LevelWeapons, LevelAbilities, LevelCamera, LevelEnd. Teams knows who is who,
// WeaponsInPlay keeps what is thrown, and a MatchDirector says what the match is to be.

#include <deque>

#include "engine/core/Curve.h"
#include "game/match/GameType.h"
#include "game/match/MatchDirector.h"
#include "game/match/Teams.h"
#include "game/match/TurnAction.h"
#include "game/match/WeaponsInPlay.h"
#include "game/weapons/HitRecords.h"
#include "game/world/FloorSettings.h"

class AmountFx;
class ArrowDragger;
class AssetLink;
class CameraController;
class DistanceMarkController;
class IGameScreen;
class Location;
class ObjectsSpawner;
enum class CharacterVoiceType : int;
enum class BodyPartsType : int;

ENUM(CameraFollowMode, None = 0, Character = 1, Weapon = 2)

class Level : public Component {
public:
    using CharacterList = Teams::CharacterList;
    using WeaponList = WeaponsInPlay::WeaponList;
    static constexpr float TIME_TO_DESTROY_AMOUNT_FX = 2;
    static constexpr float gameEndCamerahorizontalOffset = 300;

    FIELDS(Level, Component, charactersTransfrom, inPlay.weaponsTransform, fxsTransform, gameType,
           isSecondArcherEnabled, isForceTurnsChangeDisabled, isTurnable, isForcedSwitchPlayersEnabled,
           minEnemySpotDistance, maxEnemySpotDistance, cameraMoveToWinnerDuration, cameraMoveToWinnerCurve,
           cameraScaleToCurrentMinDuration, cameraScaleToFatalityMinDuration, drivenIntoWeaponsCacheSize,
           cameraSettings, allowCharacterColliderActivityChangeFromWeapon, arrowDraggerBlueprint, isUIEnabled,
           isLocationEnabled, isSoundAvailable, onStartNextTurnDelay, inPlay.weaponsCacheSize,
           inPlay.emittedWeaponsCacheSize, inPlay.emittedObjectsCacheSize, floorSettings,
           turnTimerClockAnimationDuration, shouldUseGizmos, areAwardsEarned, victorySound, defeatSound,
           usualLocation, leftArchersCount, rightArchersCount, firstTeamDeflection, secondTeamDeflection,
           killDistanceRelative, killDistance)
    Level();
    ~Level() override;

    // --- What the match tells everybody.
    static Ref<Level> Running() { return running; }  // none between two matches
    static Event<> OnStageLevelStart;
    static Event<> OnPlayerTurnStart;
    static Event<> OnCameraReachedPlayerOnTurnStart;
    static Event<> OnEnemyTurnStart;
    static Event<int> OnPlayerChanged;  // the number of the team that acts now
    static Event<> OnPlayerShoot;
    static Event<bool> OnDecided;        // at the last blow: whether team 1 has won
    static Event<bool> OnStageLevelEnd;  // the same, when all have seen it
    static Event<int> OnScored;          // points of the running match
    static Event<int> OnCoinsFound;      // the player's at once

    Teams teams;           // who is who
    WeaponsInPlay inPlay;  // what is thrown

    // --- Set-up (LevelSetup.cpp)
    void SetDirector(const Ref<MatchDirector>& newDirector) { director = newDirector; }  // before Init
    const MatchNumbers& Numbers() const { return numbers; }
    virtual void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller);
    virtual std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped,
                                                                const Ref<Character>& selectedCharacter,
                                                                int count, float forcedHealth);
    virtual Vector3 LeftArcherPosition();
    virtual Vector3 RightArcherPosition();
    virtual const std::vector<FloorSettings>& LevelFloorSettings() const { return floorSettings; }
    virtual const FloorSettings* CurrentFloorSettings(int duelsCount);
    Ref<CharacterPlacer> GetCharacterPlacer(bool isFirstTeam) const;
    void RearrangeNext(bool isFirstTeam);
    void Rearrange(bool isFirstTeam);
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

    // --- Tricks (LevelAbilities.cpp). Each does nothing for any other than its own.
    void AbilitiesManager_OnAbilityActivated(AbilityType abilityType);
    void ActivateRecruitAbility(AbilityType abilityType);
    void ActivateDoubleArrowsAbility(AbilityType abilityType);
    void ActivateDiagonalArrowsAbility(AbilityType abilityType);
    void ActivateDodgeAbility(AbilityType abilityType);
    void ActivatePreciseShotAbility(AbilityType abilityType);
    // More in each acting hand, fanned out over an angle in degrees.
    void CreateAdditionalWeapons(float angleRange, int countWeapons, WeaponType currentType);
    void PlaySkillActivationVfxPlayer(AbilityType abilityType);
    void PlaySkillActivationVfxEnemy(AbilityType abilityType);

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

    // --- End (LevelEnd.cpp)
    float PlaceOfHeld() const;  // x
    void KillFinishHimCharacter();
    virtual void OnCharacterDead(const Ref<Character>& character);
    virtual void EndLevel(const Ref<CharacterBase>& loserCharacter);

    // --- What others ask.
    Ref<WeaponGeneral> ActiveWeapon() const;
    bool IsMainBattleFinished() const;
    bool IsAllWeaponsReleased() const;
    bool CanShowAbilitiesPanel() const;
    float GetRandomDeflection() const;
    virtual int MatchesForFloorSettings() const { return numbers.experience; }
    virtual bool IsMultiplayerSecondaryPlayer() const { return false; }
    void UpdateHealthBar();
    virtual void IncreaseScore(int value) { OnScored(value); }

    // --- What a kind of match may have otherwise.
    virtual bool IsDuel() const { return true; }           // fighters stand on both sides
    virtual bool IsAgainstCrowd() const { return false; }  // blasts strike harder then
    // Whom a ray, a fire or a trap can reach by itself: both sides; of a crowd, that alone.
    virtual CharacterList Exposed() const;
    virtual Vector3 AimTarget() const;  // of the good shot that a lesson shows
    virtual void Aimed(float zoom);     // the pull of whoever aims, 0 to 1
    virtual void TapFlyingWeapons();    // second stages, by a touch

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
    bool AreAwardsEarned() const { return areAwardsEarned; }
    bool IsEarnedBy(const Ref<CharacterBase>& victim) const {  // when he is struck now
        return areAwardsEarned && teams.IsActiveFirstTeam() && teams.IsSecondTeamCharacter(victim);
    }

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
    void OnDestroy() override;

protected:
    static constexpr float NO_LIMIT = std::numeric_limits<float>::max();  // shares of it can be shown

    // Set-up
    void BuildLocation();
    void InitCharacterPlacers();
    void UpdateCharacterPlacers();
    void ShowOpponentsThenBegin();
    void CalculateTeamBounds();

    // Turns
    Routine PlayTurns(bool switchArcher);
    void BeginTurn(bool switchArcher);
    virtual Routine CameraMove();  // to whoever acts; ends when it has arrived
    virtual void CreateObjectsForTurn() {}
    virtual bool HasMissed(float healthBefore) const;  // the turn's shots, all of them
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
    Ref<WeaponGeneral> MakeWeapon(const Ref<Character>& character, WeaponType type);  // in the hand
    void OverrideDamagesOfActingTeam();
    virtual void PullOut(const Ref<WeaponGeneral>& weapon);  // of whomever it sticks in, before it leaves

    // Tricks
    void HearAbilities();
    void FanOut(AbilityType abilityType);
    void LetDodgersDuck();
    void PlaySkillActivationVfx(AbilityType abilityType);

    // Camera
    void FollowThrow();
    Vector2 DefaultCameraPositionForCharacter(const Ref<CharacterBase>& character) const;
    void OnPause(bool isPaused);
    void FatalityManager_OnFatalityStart();
    DimensionBounds BothSides() const;
    float SizeFor(DimensionBounds seen, float least) const;
    Routine FollowHeld();
    void FrameLastBlow();

    // End
    void CheckFatalityTarget();
    Routine PlayFinishingTurn();
    void WidenFatalityTarget(float scale);
    void ActivateFinishHimScreen(CharacterVoiceType voiceType);
    void AnnounceFinish(CharacterVoiceType voiceType);
    bool Finish();
    virtual void OnLastCharacterDead(const Ref<Character>& deadCharacter);
    std::optional<ComputerAim> DirectedAim() const {
        return director ? director->AimOfComputer(SecondTeamShotsCount) : std::nullopt;
    }
    virtual void Decide() { OnDecided(IsFirstTeamWin); }
    Routine ShowWinners(Ref<Character> deadCharacter);
    Routine TellResult();
    void PlayEndLevelAudio();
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
    bool areAwardsEarned = false;  // by the player
    std::string victorySound, defeatSound;
    LocationType usualLocation = LocationType::Village;

    // The running match.
    Ref<MatchDirector> director;
    static inline Ref<Level> running;
    MatchNumbers numbers;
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
    CameraFollowMode cameraFollowMode = CameraFollowMode::None;
    CharacterList thrownAt;  // who stood there when the weapon left
    bool isFinishHimScreenActive = false;
    Ref<::Location> location;
    std::deque<Ref<SceneObject>> pivotTransforms;
    std::unique_ptr<class DistanceMarkController> distanceMarkController;
};
