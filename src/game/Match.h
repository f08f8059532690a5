#pragma once
// A match as those know it who take part in it: fighters, weapons, finishing scenes. They ask who is who and
// where they are, and say what the turn is to wait for. How the match goes on is told in Level.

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
struct MatchNumbers;
struct PeriodicalDamageInfo;

class Match : public Component {
public:
    static Ref<Match> Running() { return running; }  // none between two matches

    // --- What it tells everybody.
    static inline Event<> OnStageLevelStart, OnPlayerTurnStart, OnCameraReachedPlayerOnTurnStart,
        OnEnemyTurnStart, OnPlayerShoot;
    static inline Event<> OnThrow;                        // the first weapon of a turn is on its way
    static inline Event<> OnTapped;                       // a weapon in flight, and it answered
    static inline Event<int> OnPlayerChanged;             // the number of the team that acts now
    static inline Event<bool> OnDecided;                  // at the last blow: whether team 1 has won
    static inline Event<bool> OnStageLevelEnd;            // the same, when all have seen it
    static inline Event<AbilityType> OnAbilityActivated;  // of the acting team
    static inline Event<int> OnScored;                    // points of the running match
    static inline Event<int> OnCoinsFound;                // the player's at once

    // --- Its parts.
    const Teams& teams;     // who is who
    WeaponsInPlay& inPlay;  // what is thrown
    Ref<::ObjectsSpawner> ObjectsSpawner;
    Ref<::CameraController> CameraController;
    Ref<::Location> Location() const { return location; }
    Ref<SceneObject> FXsTransform() const { return fxsTransform; }  // effects hang below it
    virtual Ref<WeaponGeneral> ActiveWeapon() const = 0;            // of who acts: held, or thrown last

    // --- What it is.
    virtual const MatchNumbers& Numbers() const = 0;
    virtual bool IsDuel() const { return true; }           // fighters stand on both sides
    virtual bool IsAgainstCrowd() const { return false; }  // blasts strike harder then
    virtual bool IsMultiplayerSecondaryPlayer() const { return false; }
    virtual float PercentOf(AbilityType trick) const = 0;  // its strength for the acting team, as a factor
    bool IsTurnable() const { return isTurnable; }
    bool IsSoundAvailable() const { return isSoundAvailable; }
    bool AreAwardsEarned() const { return areAwardsEarned; }
    bool IsEarnedBy(const Ref<CharacterBase>& victim) const;  // by striking him now

    // --- Whom something reaches.
    virtual std::vector<Ref<Character>> Exposed() const = 0;  // by itself, as a ray, a fire or a trap does
    virtual void Explode(const ExplosionInfo& explosionInfo) = 0;
    virtual void ApplyPeriodicalDamage(const PeriodicalDamageInfo& damageInfo,
                                       bool checkIfAllWeaponsReleased) = 0;

    // --- The turn.
    // Adds or releases pending actions; the component only names who does it. Prefer a TurnAction (its own
    // header).
    void TurnActionsChangeCount(int exchangeCount, const Component*) {
        if (isForceTurnsChangeDisabled && !IsMultiplayerSecondaryPlayer()) turnActiveActions += exchangeCount;
    }
    int TurnActiveActions() const { return turnActiveActions; }
    virtual void WeaponReparent(const Ref<WeaponGeneral>& weapon) = 0;  // it leaves the hand
    virtual void RegisterShoot() = 0;
    virtual bool IsAllWeaponsReleased() const = 0;
    virtual bool IsMainBattleFinished() const = 0;
    bool IsLevelFinished = false;
    int FirstTeamShotsCount = 0, SecondTeamShotsCount = 0;

    // --- Places of fighters.
    virtual bool IsKillDistance(const Ref<CharacterBase>& character) const = 0;  // too far out to go on
    virtual std::vector<Rect> Cover(bool isFirstTeam) const = 0;                 // what still stands of it

    // --- What is seen.
    virtual Ref<SceneObject> Sight() const = 0;                                          // what all look at
    virtual void SetCameraFollowToCharacter(Vector3 startVelocity, float duration) = 0;  // of who waits
    virtual void SetCameraFollowToPlace() = 0;                                           // where they stand
    virtual IGameScreen* GameScreen() const = 0;  // the display of the match, or null
    bool IsNeedFollowArcherOrWeapon = false;
    // Gone after so many seconds (0: never).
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
    bool isForceTurnsChangeDisabled = true;  // the pending actions end a turn
    bool isTurnable = true, isSoundAvailable = true;
    bool areAwardsEarned = false;  // by the player
};
