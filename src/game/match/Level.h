#pragma once
// One match: two teams take turns until the last fighter of the losing team is finished off. Team 1 is the
// player's and stands on the left; team 2 stands on the right and faces left.
//
// A turn: the camera moves to the active team, its weapons are created, the active fighter aims and throws.
// Everything that this causes (a weapon in flight, a fallen fighter who must get up, a fire, a finishing
// scene) holds one pending action. When the last one is released, the turn ends.
//
// Fighters, weapons and finishing scenes use a match through its base class, Match. LevelsManager updates it
// in each physics step. The code is split into LevelSetup, LevelTurns, LevelWeapons and LevelEnd.
// Game modes override the virtual functions.
//
// docs/architecture.md, "How a match runs", follows a throw and the end of a match from function to function.

#include <deque>

#include "engine/core/Curve.h"
#include "game/Match.h"
#include "game/MatchDirector.h"
#include "game/match/GameType.h"
#include "game/match/MatchAbilities.h"
#include "game/match/MatchCamera.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/LocationType.h"

class ArrowDragger;
class CharacterPlacer;
class DistanceMarkController;
enum class CharacterVoiceType : int;
struct FloorSettings;

class Level : public Match {
public:
    static constexpr float TIME_TO_DESTROY_AMOUNT_FX = 2;
    static constexpr float gameEndCamerahorizontalOffset = 300;
    using CharacterList = Teams::CharacterList;
    using WeaponList = WeaponsInPlay::WeaponList;

    // Match has no FIELDS: its settings are listed here, too.
    FIELDS(Level, Component, charactersTransfrom, inPlay.weaponsTransform, fxsTransform, gameType,
           isSecondArcherEnabled, isForceTurnsChangeDisabled, isTurnable, isForcedSwitchPlayersEnabled,
           minEnemySpotDistance, maxEnemySpotDistance, cameraMoveToWinnerDuration, cameraMoveToWinnerCurve,
           cameraScaleToFatalityMinDuration, drivenIntoWeaponsCacheSize, cameraSettings,
           arrowDraggerBlueprint, isUIEnabled, isLocationEnabled, isSoundAvailable, onStartNextTurnDelay,
           inPlay.weaponsCacheSize, inPlay.emittedWeaponsCacheSize, inPlay.emittedObjectsCacheSize,
           floorSettings, turnTimerClockAnimationDuration, shouldUseGizmos, areAwardsEarned, victorySound,
           defeatSound, usualLocation, leftArchersCount, rightArchersCount, firstTeamDeflection,
           secondTeamDeflection, killDistanceRelative, killDistance)
    Level();
    ~Level() override;

    // The parts of a match. Through Match, the teams are read-only.
    Teams teams;
    WeaponsInPlay inPlay;
    MatchCamera camera{*this, cameraSettings};
    MatchAbilities abilities{*this};

    // --- For its owner, the LevelsManager.
    void SetDirector(const Ref<MatchDirector>& newDirector) { director = newDirector; }  // call before Init
    virtual void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller);
    virtual void UpdateLevel(float deltaTime);  // one physics step
    void UpdateLevelLocation(float deltaTime);  // after each frame
    void RemoveLevel();

    // --- Aiming and throwing.
    virtual void MoveCameraForAim(float pull) { camera.MoveCameraForAim(pull); }  // 0 to 1
    virtual void ReleaseWeapon();       // plays the shot animation; its event "Shot_End" launches the weapons
    virtual void TapFlyingWeapons();    // a tap triggers their second stage
    virtual Vector3 AimTarget() const;  // end of the path that a tutorial shows
    bool ShouldUseGizmos() const { return shouldUseGizmos; }
    Ref<::ArrowDragger> ArrowDragger;

    // --- Turns.
    virtual void NextTurn(bool switchArcher);  // cuts the running turn short and starts the next one at once
    virtual void SwitchActiveArcher();
    void TurnFinished(float delay);  // ends the turn, even without a throw; `delay`: seconds until the next
    // Puts a weapon into the fighter's hand. If there is none for him, the active team loses the match.
    virtual WeaponType CreateWeapon(const Ref<Character>& character, WeaponType type);
    virtual WeaponType CurrentWeaponType();  // random in each call, from the active fighter's weapons
    bool CanShowAbilitiesPanel() const;

    // --- Abilities that give the active team more fighters or weapons.
    void Recruit(int count);
    void SpreadShots(int more, float range);  // adds `more` weapons per fighter, spread over `range` degrees

    // --- Formations.
    Ref<CharacterPlacer> GetCharacterPlacer(bool isFirstTeam) const;
    void RearrangeNext(bool isFirstTeam);  // moves the team to its next formation
    void Rearrange(bool isFirstTeam);      // gives the living fighters new places in the current one

    // --- State.
    ::GameType GameType() const { return gameType; }
    IGameScreen* GameScreen() const override { return director ? director->GameScreen() : nullptr; }
    bool IsFirstTeamWin = false, IsSecondChanceUsed = false;
    // True once the result is certain. That may be before IsLevelFinished, as the loser still has to fall.
    bool IsDecided() const { return isDecided; }

    // --- The interface of Match.
    const MatchSettings& CurrentSettings() const override { return matchSettings; }
    float StrengthOf(AbilityType ability) const override { return abilities.StrengthOf(ability); }
    Ref<WeaponGeneral> ActiveWeapon() const override;
    bool CountsForAwards(const Ref<CharacterBase>& victim) const override;
    CharacterList AliveTargets() const override;
    void Explode(const ExplosionInfo& explosionInfo) override;
    void ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo,
                               bool checkIfAllWeaponsReleased) override;
    void WeaponReparent(const Ref<WeaponGeneral>& weapon) override;
    void RegisterShoot() override;
    bool IsAllWeaponsReleased() const override;
    bool IsMainBattleFinished() const override;
    bool IsKillDistance(const Ref<CharacterBase>& character) const override;
    std::vector<Rect> Cover(bool isFirstTeam) const override;
    Ref<SceneObject> GazeTarget() const override { return camera.GazeTarget(); }
    // Until the active fighter has thrown, the camera stays with him.
    void SetCameraFollowToCharacter(Vector3 startVelocity, float duration) override {
        if (turn.shots > 0) camera.SetCameraFollowToCharacter(startVelocity, duration);
    }
    void SetCameraFollowToPlace() override {
        if (turn.shots > 0) camera.SetCameraFollowToPlace();
    }
    Ref<SceneObject> ShowEffect(InGameCharactersVfxType kind, Vector3 place, float seconds) override;
    void ShowLabel(InGameUiVfxType kind, Vector3 place) override;
    Ref<AmountFx> ShowDamageFx(Vector3 position, int value, bool isCritical, bool isKilled) override;

    void OnEnable() override;
    void OnDestroy() override;

protected:
    static constexpr float NO_LIMIT = std::numeric_limits<float>::max();  // finite: the timer divides by it

    // Set-up (LevelSetup.cpp)
    virtual std::vector<Ref<CharacterBase>> CreateBaseCharacter(bool flipped,
                                                                const Ref<Character>& selectedCharacter,
                                                                int count, float forcedHealth);
    virtual Vector3 LeftArcherPosition();
    virtual Vector3 RightArcherPosition();
    virtual const std::vector<FloorSettings>& LevelFloorSettings() const { return floorSettings; }
    virtual const FloorSettings* CurrentFloorSettings(int duelsCount);
    virtual int MatchesForFloorSettings() const { return matchSettings.matchesForFloor; }
    void SetCharactersAsAi(int team);
    void SetUpCamera();
    void BuildLocation();
    void MakeTeam(int number, const Ref<Character>& blueprint, int count, float forcedHealth);
    void InitCharacterPlacers();
    void UpdateCharacterPlacers();
    void ShowOpponentsThenBegin();
    void CalculateTeamBounds();
    void UpdateHealthBar();

    // Turns (LevelTurns.cpp)
    Routine PlayTurns(bool switchArcher);
    void BeginTurn(bool switchArcher);
    virtual Routine CameraMove();  // to the active fighter
    virtual void CreateObjectsForTurn() {}
    virtual void EnableDragging();                     // called when a fighter is ready to aim
    virtual bool HasMissed(float healthBefore) const;  // true if none of the turn's throws has hit
    float GetRandomDeflection() const;
    void SetCharactersDeflection();
    void RefreshActiveCharactersWeapons();
    void PrepareActingTeam();
    void LetPlayerAim();
    Routine PlayFrozenTurn();
    Routine EndTurn(double deadline);
    bool IsTurnFinished(double deadline) const;  // true after TurnFinished, or once `deadline` has passed
    // True after ReleaseWeapon. The weapons may still be in the hands: turn.shots counts those that fly.
    bool HasThrowBegun() const { return turn.releaseDeadline < INFINITE; }
    bool IsNobodyLeftToAimAt() const;
    bool IsComputerLate(double deadline) const;
    void CancelThrow();  // cancels the aim and removes the held weapons
    void ShowMissedEmotion();
    void LetInactiveTeamFlinch();
    void ForcePlayerSwitchTimerUpdate(float deltaTime);
    void TimeOut();
    void OnPause(bool isPaused);
    std::optional<ComputerAim> DirectedAim() const {
        return director ? director->AimOfComputer(SecondTeamShotsCount) : std::nullopt;
    }

    // Weapons (LevelWeapons.cpp)
    Ref<SceneObject> GetPivotTransform();
    Ref<WeaponGeneral> MakeWeapon(const Ref<Character>& character, WeaponType type);  // in the fighter's hand
    void OverrideDamages(const CharacterList& characters, float damage);
    void OverrideDamagesOfActingTeam();
    Ref<AmountFx> MakeLabel(InGameUiVfxType kind, Vector3 place);
    void ApplyPeriodicalDamageToCharacter(const Ref<Character>& character,
                                          const PeriodicalDamageInfo& damageInfo);

    // End (LevelEnd.cpp)
    void FatalityManager_OnFatalityStart();
    void CheckFatalityTarget();
    bool IsFinishingDue() const;  // true while a fatality target has yet to get up
    bool IsOthersTurnNext() const;
    Routine PlayFinishingTurn();
    void ScaleFatalityTargetColliders(float scale);
    void ActivateFinishHimScreen(CharacterVoiceType voiceType);
    Routine RepeatFinishHimPrompt(CharacterVoiceType voiceType);
    void ShowFinishHimPrompt(CharacterVoiceType voiceType);
    void KillFinishHimCharacter();
    virtual void OnCharacterDead(const Ref<Character>& character);
    virtual void OnLastCharacterDead(const Ref<Character>& deadCharacter);
    void Decide(bool isWon);
    bool Finish(bool isWon);
    virtual void ReportDecision() { OnDecided(IsFirstTeamWin); }
    virtual void EndLevel(const Ref<CharacterBase>& loserCharacter);
    Routine ShowWinners(Ref<Character> deadCharacter);
    Routine ReportResult();
    void PlayEndLevelAudio();
    virtual void IncreaseScore(int value) { OnScored(value); }
    virtual void CustomGUI_OnDebugGUI();

    // Settings of the blueprint.
    Ref<SceneObject> charactersTransfrom;
    ::GameType gameType = ::GameType::None;
    bool isSecondArcherEnabled = false;
    bool isForcedSwitchPlayersEnabled = false;
    float minEnemySpotDistance = 1040, maxEnemySpotDistance = 1240;
    float cameraMoveToWinnerDuration = 2;
    Curve cameraMoveToWinnerCurve;
    float cameraScaleToFatalityMinDuration = 1;
    int drivenIntoWeaponsCacheSize = 1;
    LevelCameraSettings cameraSettings;
    Ref<::ArrowDragger> arrowDraggerBlueprint;
    bool isUIEnabled = true, isLocationEnabled = true;
    float onStartNextTurnDelay = 2;
    std::vector<FloorSettings> floorSettings;
    float turnTimerClockAnimationDuration = 0;
    bool shouldUseGizmos = true;
    int leftArchersCount = 1, rightArchersCount = 1;
    // Largest random deviation of a throw, in degrees. The middle fighter always throws exactly as aimed.
    float firstTeamDeflection = 0, secondTeamDeflection = 0;
    bool killDistanceRelative = false;
    float killDistance = 100;
    std::string victorySound, defeatSound;
    LocationType usualLocation = LocationType::Village;

    // The running match.
    Ref<MatchDirector> director;
    MatchSettings matchSettings;
    RoutineHandle turns;
    // What has happened in the running turn.
    struct {
        int shots = 0;                      // weapons thrown so far
        double releaseDeadline = INFINITE;  // game time; the turn ends then if nothing was thrown
        std::optional<float> pause;         // set when the turn has ended: seconds until the next one
        bool isScaryDistanceChecked = false;
    } turn;
    bool isDecided = false, isEnded = false;
    // Time limits in seconds: for a normal turn, and while a fighter waits to be finished off. No mode sets
    // them.
    float cachedTurnTimerDuration = NO_LIMIT, cachedTurnTimerFinishHimDuration = NO_LIMIT;
    float TurnTimer = 0;
    bool IsActiveForcedSwitchPlayerTimer = false;
    bool isFinishHimScreenActive = false;
    std::deque<Ref<SceneObject>> pivotTransforms;
    std::unique_ptr<class DistanceMarkController> distanceMarkController;
};
