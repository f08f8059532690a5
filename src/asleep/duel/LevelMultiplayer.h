#pragma once
// A duel between two devices: what any kind of connection needs. Both play each throw, from the same aim and
// with the same chances. What comes of it is decided on the device of whoever acts; the other one repeats it.

#include "game/match/Level.h"
#include "game/weapons/Emission.h"

ENUM(MultiplayerType, None = 0, GameCenter = 1, Websockets = 2)

class LevelMultiplayer : public Level {
public:
    FIELDS(LevelMultiplayer, Level, leftCharacterPositionLeftBorder, leftCharacterPositionRightBorder,
           currentMultiplayerType)

    MultiplayerType CurrentMultiplayerType() const { return currentMultiplayerType; }
    bool IsMultiplayerSecondaryPlayer() const override { return isMultiplayerSecondaryPlayer; }
    void SetIsMultiplayerSecondaryPlayer(bool isSecondary);  // it waits
    virtual void SwitchCharacter();                          // the turn is over

    // One device chooses these for both: the chances, before the first turn, and where they stand.
    unsigned Chances = 0;
    float GenerateLeftCharacterXPosition() const;
    float GenerateRightCharacterXPosition(float leftCharacterXPosition) const;
    const FloorSettings* MultiplayerFloorSetings() { return CurrentFloorSettings(MatchesForFloorSettings()); }

    virtual Ref<Character> LocalPlayerCharacter() const = 0;
    Ref<Character> EnemyCharacter() const;
    void MultiplayerManager_OnPlayerDisconnected(bool isLocalPlayerDisconnected);

    // --- What the device that acts tells. Of OnTapped and OnPlayerChanged the other one is to hear, too.
    virtual void WeaponAiming() = 0;  // as he lets go
    ShootingInfo Aim() const;         // of that moment
    virtual void HealthChanged(const Ref<Character>& currentCharacter, float health) = 0;
    virtual void CharacterWasRestored(const Ref<Character>& restoredCharacter, float restoreXPosition) = 0;
    virtual void ApplyCharacterRagdoll(const Ref<Character>& character) = 0;  // he falls
    // In each physics step until he gets up: where his limbs are, and their degrees.
    virtual void RagdollPositionChanged(const Ref<Character>& currentCharacter,
                                        const std::vector<Vector3>& ragdollPositions,
                                        const std::vector<float>& ragdollRotations) = 0;

    // --- For a connection that tells what weapons send out, too. Nothing calls these: both devices send out
    // the same.
    virtual void ObjectsWasEmitted(const std::vector<EmissionSettings>& emissionSettings,
                                   const std::vector<int>& trashCanEmissionObjectsNumbers) = 0;
    virtual void IncreaseTurnCountTemporally(float duration) = 0;
    std::vector<Ref<LevelObject>> LastEmittedObjectsBlueprints;

    // --- What the other one does then; besides, there are TapFlyingWeapons, SwitchCharacter and ForceHealth.
    void RepeatThrow(const ShootingInfo& aim);
    void RepeatPose(const Ref<Character>& character, const std::vector<Vector3>& positions,
                    const std::vector<float>& rotations);
    void RepeatGettingUp(const Ref<Character>& character, float x);

    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void UpdateLevel(float deltaTime) override;
    void ReleaseWeapon() override;
    void EnableDragging() override;
    void DisableDragging();
    void OnEnable() override;
    void OnDestroy() override;

protected:
    void CreateObjectsForTurn() override;
    virtual void SetMenuSelectedCharacterID() = 0;  // the menu shows again whom the player had chosen
    void EndLevel(const Ref<CharacterBase>& loserCharacter) override;

private:
    float leftCharacterPositionLeftBorder = -2500, leftCharacterPositionRightBorder = -1500;
    MultiplayerType currentMultiplayerType = MultiplayerType::None;
    bool isMultiplayerSecondaryPlayer = false;
    std::vector<Ref<Character>> fallen;
};
