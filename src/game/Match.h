#pragma once
// The match, as its fighters, weapons and finishing scenes see it: who is on which team, where everything is,
// and the pending actions for which the turn waits. Level derives from it and runs the match.

#include "engine/scene/Scene.h"

class AmountFx;
class CameraController;
class Character;
class CharacterBase;
class Location;
class IGameScreen;
class ObjectsSpawner;
class Teams;
class WeaponGeneral;
class WeaponsInPlay;
enum class AbilityType : int;
enum class InGameCharactersVfxType : int;
enum class InGameUiVfxType : int;
struct ExplosionInfo;
struct MatchSettings;
struct PeriodicalDamageInfo;

class Match : public Component {
public:
    static Ref<Match> Running() { return running; }  // null between two matches

    // In these events, the player is team 1 and the enemy team 2, even if two people or two computers play.
    static inline Event<> OnStageLevelStart, OnPlayerTurnStart, OnEnemyTurnStart, OnPlayerShoot;
    // Raised for each team that the computer doesn't play.
    static inline Event<> OnCameraReachedPlayerOnTurnStart;
    static inline Event<> OnThrow;                        // the first weapon of a turn is on its way
    static inline Event<> OnWeaponTapped;                 // a tap has triggered the weapon's second stage
    static inline Event<int> OnPlayerChanged;             // number of the team whose turn begins
    static inline Event<bool> OnDecided;                  // whether team 1 wins, as soon as that is certain
    static inline Event<bool> OnStageLevelEnd;            // the same, at the end: opens the next screen
    static inline Event<AbilityType> OnAbilityActivated;  // the active team has used this ability
    static inline Event<int> OnScored;                    // points to add to the score
    static inline Event<int> OnCoinsFound;                // coins to give to the player at once

    // --- Parts of the match.
    const Teams& teams;
    WeaponsInPlay& inPlay;  // all weapons, held and thrown
    Ref<::ObjectsSpawner> ObjectsSpawner;
    Ref<::CameraController> CameraController;
    Ref<::Location> Location() const { return location; }
    Ref<SceneObject> FXsTransform() const { return fxsTransform; }  // parent of the effects
    virtual Ref<WeaponGeneral> ActiveWeapon() const = 0;            // of the active fighter: held or thrown

    // --- Kind and state of the match.
    virtual const MatchSettings& CurrentSettings() const = 0;
    virtual bool IsDuel() const { return true; }  // fighters stand on both sides
    // Returns true in the Zombies mode, where some weapons act differently.
    virtual bool IsAgainstCrowd() const { return false; }
    // Returns true while the player at another device has the turn. That device decides when it ends.
    virtual bool IsMultiplayerSecondaryPlayer() const { return false; }
    virtual float StrengthOf(AbilityType ability) const = 0;  // strength for the active team, as a factor
    bool IsTurnable() const { return isTurnable; }            // the teams take turns
    bool IsSoundAvailable() const { return isSoundAvailable; }
    bool AreAwardsEarned() const { return areAwardsEarned; }
    // Returns true if hitting the victim now counts for the player's awards.
    virtual bool CountsForAwards(const Ref<CharacterBase>& victim) const = 0;

    // --- Damage to an area.
    virtual std::vector<Ref<Character>> AliveTargets() const = 0;  // living targets of rays, fires and traps
    virtual void Explode(const ExplosionInfo& explosionInfo) = 0;
    virtual void ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo,
                                       bool checkIfAllWeaponsReleased) = 0;

    // --- The turn.
    // Adds pending actions, or releases them if `exchangeCount` is negative; the turn waits until none is
    // left. The component is unused. Prefer a TurnAction (TurnAction.h), which releases itself.
    void TurnActionsChangeCount(int exchangeCount, const Component*) {
        if (isForceTurnsChangeDisabled && !IsMultiplayerSecondaryPlayer()) turnActiveActions += exchangeCount;
    }
    int TurnActiveActions() const { return turnActiveActions; }
    virtual void WeaponReparent(const Ref<WeaponGeneral>& weapon) = 0;  // called when it leaves the hand
    virtual void RegisterShoot() = 0;                                   // called by each thrown weapon
    virtual bool IsAllWeaponsReleased() const = 0;
    virtual bool IsMainBattleFinished() const = 0;  // true once a team is beaten
    bool IsLevelFinished = false;
    int FirstTeamShotsCount = 0, SecondTeamShotsCount = 0;

    // --- Places of fighters.
    virtual bool IsKillDistance(const Ref<CharacterBase>& character) const = 0;  // too far out to survive
    virtual std::vector<Rect> Cover(bool isFirstTeam) const = 0;                 // bounds of remaining boxes

    // --- Camera and effects.
    // The fallen fighter or flying weapon at which the other fighters look.
    virtual Ref<SceneObject> GazeTarget() const = 0;
    // Follows a fighter of the other team, or moves to that team's formation.
    virtual void SetCameraFollowToCharacter(Vector3 startVelocity, float duration) = 0;
    virtual void SetCameraFollowToPlace() = 0;
    virtual IGameScreen* GameScreen() const = 0;  // the match's HUD, or null
    bool IsNeedFollowArcherOrWeapon = false;
    // Shows an effect and removes it after that many seconds (0: never).
    virtual Ref<SceneObject> ShowEffect(InGameCharactersVfxType kind, Vector3 place, float seconds) = 0;
    virtual void ShowLabel(InGameUiVfxType kind, Vector3 place) = 0;
    virtual Ref<AmountFx> ShowDamageFx(Vector3 position, int value, bool isCritical, bool isKilled) = 0;

protected:
    Match(const Teams& teams, WeaponsInPlay& inPlay) : teams(teams), inPlay(inPlay) {}

    static inline Ref<Match> running;
    Ref<::Location> location;
    int turnActiveActions = 0;

    // Settings of the blueprint.
    Ref<SceneObject> fxsTransform;
    bool isForceTurnsChangeDisabled = true;  // if false, turns don't wait for pending actions
    bool isTurnable = true, isSoundAvailable = true;
    bool areAwardsEarned = false;  // hits and wins count for the player's awards
};
