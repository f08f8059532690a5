#pragma once
// Base of a match between two devices, for any kind of connection. Both devices simulate each throw, with the
// same aim and the same random seed. The active player's device decides the outcome; the other repeats it.

#include "game/match/Level.h"
#include "game/weapons/Emission.h"

ENUM(MultiplayerType, None = 0, GameCenter = 1, Websockets = 2)

class LevelMultiplayer : public Level {
public:
    FIELDS(LevelMultiplayer, Level, leftCharacterPositionLeftBorder, leftCharacterPositionRightBorder,
           currentMultiplayerType)

    MultiplayerType CurrentMultiplayerType() const { return currentMultiplayerType; }
    bool IsMultiplayerSecondaryPlayer() const override { return isMultiplayerSecondaryPlayer; }
    void SetIsMultiplayerSecondaryPlayer(bool isSecondary);  // true: the other device's player has the turn
    virtual void SwitchCharacter();                          // ends the turn

    // One device chooses these for both: the random seed, before the first turn, and the fighters' positions.
    unsigned RandomSeed = 0;
    float GenerateLeftCharacterXPosition() const;
    float GenerateRightCharacterXPosition(float leftCharacterXPosition) const;
    const FloorSettings* MultiplayerFloorSetings() { return CurrentFloorSettings(MatchesForFloorSettings()); }

    virtual Ref<Character> LocalPlayerCharacter() const = 0;
    Ref<Character> EnemyCharacter() const;
    void MultiplayerManager_OnPlayerDisconnected(bool isLocalPlayerDisconnected);

    // --- Called on the active player's device. Subclasses send these calls to the other device, and also the
    // events OnWeaponTapped and OnPlayerChanged.
    virtual void WeaponAiming() = 0;  // when the weapon is released
    ShootingInfo Aim() const;         // to be sent by WeaponAiming
    virtual void HealthChanged(const Ref<Character>& currentCharacter, float health) = 0;
    virtual void CharacterWasRestored(const Ref<Character>& restoredCharacter, float restoreXPosition) = 0;
    virtual void ApplyCharacterRagdoll(const Ref<Character>& character) = 0;  // when a fighter falls
    // Called every physics step until the fighter gets up, with the world positions of his limbs and their
    // angles in degrees.
    virtual void RagdollPositionChanged(const Ref<Character>& currentCharacter,
                                        const std::vector<Vector3>& ragdollPositions,
                                        const std::vector<float>& ragdollRotations) = 0;

    // --- For connections that also send the objects that weapons emit. Not used here, as both devices emit
    // the same ones.
    virtual void ObjectsWasEmitted(const std::vector<EmissionSettings>& emissionSettings,
                                   const std::vector<int>& trashCanEmissionObjectsNumbers) = 0;
    virtual void IncreaseTurnCountTemporally(float duration) = 0;
    std::vector<Ref<LevelObject>> LastEmittedObjectsBlueprints;

    // --- To be called on the other device when these messages arrive. For taps, turns and health, call
    // TapFlyingWeapons, SwitchCharacter and ForceHealth.
    void ApplyRemoteThrow(const ShootingInfo& aim);
    void ApplyRemotePose(const Ref<Character>& character, const std::vector<Vector3>& positions,
                         const std::vector<float>& rotations);
    void ApplyRemoteGettingUp(const Ref<Character>& character, float x);

    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void UpdateLevel(float deltaTime) override;
    void ReleaseWeapon() override;
    void EnableDragging() override;
    void DisableDragging();
    void OnEnable() override;
    void OnDestroy() override;

protected:
    void CreateObjectsForTurn() override;
    virtual void SetMenuSelectedCharacterID() = 0;  // selects the player's own fighter in the menu again
    void EndLevel(const Ref<CharacterBase>& loserCharacter) override;

private:
    float leftCharacterPositionLeftBorder = -2500, leftCharacterPositionRightBorder = -1500;
    MultiplayerType currentMultiplayerType = MultiplayerType::None;
    bool isMultiplayerSecondaryPlayer = false;
    std::vector<Ref<Character>> fallen;
};
