#pragma once
// Owns the match that is being played: makes it from the blueprint of its kind, steps it, removes it.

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

// The blueprints of all kinds of match. The first of a kind counts.
class LevelsData : public Component {
public:
    FIELDS(LevelsData, Component, levelsBlueprints)
    Ref<Level> GetLevel(GameType type) const;     // a missing kind raises an error that names it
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
    GameType LastGameType() const { return lastGameType; }  // that was asked for
    void UpdateLevel(float deltaTime);                      // each physics step
    void UpdateLevelLocation(float deltaTime);              // after each frame
    // No delayed call of the match runs any more, even if it is due in this frame.
    void RemoveLevel();

    CharacterSprite FirstCharacterSpritePortrait();
    CharacterSprite SecondCharacterSpritePortrait();

    Ref<Character> FirstSelectedCharacter, SecondSelectedCharacter;  // blueprints
    const Ref<Character>& SelectedCharacter(int team) const {
        return team == 1 ? FirstSelectedCharacter : SecondSelectedCharacter;
    }
    // For duels outside the campaign. 0 and None: as the kind of duel has it.
    int FirstSelectedCount = 0, SecondSelectedCount = 0;
    LocationType SelectedPlace{};
    // For a finishing scene alone.
    WeaponType SelectedWeapon{};  // None: what the winner has by nature
    bool IsLeftSideBeaten = false;

    // --- Asleep: nobody calls these yet.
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
