#pragma once
// A duel between two devices: what any kind of connection needs. The one whose fighter acts plays the turn;
// the other one waits for what it is told.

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
    virtual void SwitchCharacter();                          // the turn is over, on both devices

    // One device chooses where both stand.
    float GenerateLeftCharacterXPosition() const;
    float GenerateRightCharacterXPosition(float leftCharacterXPosition) const;
    const FloorSettings* MultiplayerFloorSetings() { return CurrentFloorSettings(MatchesForFloorSettings()); }

    virtual Ref<Character> LocalPlayerCharacter() const = 0;
    Ref<Character> EnemyCharacter() const;
    void MultiplayerManager_OnPlayerDisconnected(bool isLocalPlayerDisconnected);

    // --- What the other device is to hear.
    virtual void WeaponAiming() = 0;
    virtual void ApplyCharacterRagdoll(const Ref<Character>& character) = 0;
    virtual void ObjectsWasEmitted(const std::vector<EmissionSettings>& emissionSettings,
                                   const std::vector<int>& trashCanEmissionObjectsNumbers) = 0;
    virtual void IncreaseTurnCountTemporally(float duration) = 0;
    virtual void HealthChanged(const Ref<Character>& currentCharacter, float health) = 0;
    virtual void CharacterWasRestored(const Ref<Character>& restoredCharacter, float restoreXPosition) = 0;
    virtual void RagdollPositionChanged(const Ref<Character>& currentCharacter,
                                        const std::vector<Vector3>& ragdollPositions,
                                        const std::vector<float>& ragdollRotations) = 0;
    std::vector<Ref<LevelObject>> LastEmittedObjectsBlueprints;

    void Init(const Ref<::ObjectsSpawner>& spawner, const Ref<::CameraController>& controller) override;
    void EnableDragging() override;
    void DisableDragging();
    void OnDestroy() override;

protected:
    virtual void SetMenuSelectedCharacterID() = 0;  // the menu shows again whom the player had chosen
    void EndLevel(const Ref<CharacterBase>& loserCharacter) override;

private:
    float leftCharacterPositionLeftBorder = -2500, leftCharacterPositionRightBorder = -1500;
    MultiplayerType currentMultiplayerType = MultiplayerType::None;
    bool isMultiplayerSecondaryPlayer = false;
};
