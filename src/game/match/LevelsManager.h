#pragma once
// Owns the running match: creates it from the blueprint of its game mode, updates it and removes it.

#include "utils/SingletonSceneBehaviour.h"

class CameraController;
class Character;
class Level;
class MatchDirector;
class ObjectsSpawner;
enum class GameType : int;
enum class LocationType : int;
enum class WeaponType : int;
struct CharacterSprite;

// The blueprints of all game modes. If there are several for a mode, the first one is used.
class LevelsData : public Component {
public:
    FIELDS(LevelsData, Component, levelsBlueprints)
    Ref<Level> GetLevel(GameType type) const;     // throws if there is no blueprint for the type
    Ref<Level> CreateLevel(GameType type) const;  // a new copy

private:
    std::vector<Ref<Level>> levelsBlueprints;
};

class LevelsManager : public SingletonSceneBehaviour<LevelsManager> {
public:
    FIELDS(LevelsManager, SingletonSceneBehaviour<LevelsManager>, objectsSpawnerBlueprint, levelsData)

    Ref<::ObjectsSpawner> ObjectsSpawner();  // made on first use
    Ref<Level> CurrentLevel() const { return currentLevel; }
    void CreateLevel(GameType type, const Ref<CameraController>& cameraController,
                     const Ref<MatchDirector>& director = nullptr);
    GameType LastGameType() const { return lastGameType; }  // as passed to the last CreateLevel
    void UpdateLevel(float deltaTime);                      // each physics step
    void UpdateLevelLocation(float deltaTime);              // after each frame
    // Also cancels the match's delayed calls, even those that are due in this frame.
    void RemoveLevel();

    CharacterSprite FirstCharacterSpritePortrait();
    CharacterSprite SecondCharacterSpritePortrait();

    Ref<Character> FirstSelectedCharacter, SecondSelectedCharacter;  // blueprints
    const Ref<Character>& SelectedCharacter(int team) const {
        return team == 1 ? FirstSelectedCharacter : SecondSelectedCharacter;
    }
    // For matches outside the campaign. 0 and None: the game mode decides.
    int FirstSelectedCount = 0, SecondSelectedCount = 0;
    LocationType SelectedPlace{};
    // For LevelFatalities, which plays only a finishing scene.
    WeaponType SelectedWeapon{};  // None: the winner's own weapon
    bool IsLeftSideBeaten = false;

    // --- Not used by the game yet.
    CharacterSprite FirstCharacterSpriteDistancePortrait();
    CharacterSprite SecondCharacterSpriteDistancePortrait();
    CharacterSprite FirstCharacterSpriteFullBody();
    CharacterSprite SecondCharacterSpriteFullBody();

private:
    Ref<::ObjectsSpawner> objectsSpawnerBlueprint, objectsSpawner;
    Ref<LevelsData> levelsData;
    Ref<Level> currentLevel;
    GameType lastGameType{};
};
