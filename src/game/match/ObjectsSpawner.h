#pragma once
// Registry and factory for everything that a match creates, and for the fighters' names and images on
// screens.

#include "utils/AssetLink.h"

class Character;
class CharacterPlacer;
class CharactersDatabase;
class LevelObject;
class WeaponGeneral;
enum class AbilityType : int;
enum class CharacterNameType : int;
enum class InGameCharactersVfxType : int;
enum class InGameUiVfxType : int;
enum class LevelObjectType : int;
enum class WeaponType : int;

// The image of a fighter or a weapon: a drawing, or one part of it.
struct CharacterSprite {
    std::string art, part;
    explicit operator bool() const { return !art.empty(); }
};

class ObjectsSpawner : public Component {
public:
    FIELDS(ObjectsSpawner, Component, objectsBlueprints, characters, weaponsDictionary,
           automaticCharacterPlacers, charactersDatabase, inGameUiVfxBlueprints,
           inGameCharactersVfxBlueprints, skillActivationsEffectBlueprints)
    void Init();

    // Get... returns a blueprint, Create... a new copy. Both throw if the type is missing.
    Ref<LevelObject> GetObject(LevelObjectType type) const;
    Ref<LevelObject> CreateObject(LevelObjectType type) const;
    Ref<WeaponGeneral> GetWeapon(WeaponType type) const;
    bool HasWeapons() const;
    std::vector<WeaponType> WeaponsTypes() const;
    // Returns a new copy, or one of another weapon if this one is missing.
    Ref<WeaponGeneral> WeaponByType(WeaponType type) const;

    // Blueprints of effects, or null. Only GetSkillVfx throws, as every ability has an effect.
    Ref<SceneObject> GetInGameUiVfxBlueprint(InGameUiVfxType kind) const;
    Ref<SceneObject> GetInGameCharacterVfxBlueprint(InGameCharactersVfxType kind) const;
    Ref<SceneObject> GetSkillVfx(AbilityType type) const;

    // Fighters.
    const std::vector<CharacterNameType>& CharactersNameTypes();
    Ref<::CharactersDatabase> CharactersDatabase() const { return charactersDatabase; }
    bool IsCharacterAvailable(CharacterNameType type) const { return bool(GetCharacter(type)); }
    Ref<Character> GetCharacter(CharacterNameType type) const;
    // Returns another fighter if this one is missing, so that the match can go on.
    Ref<Character> GetCharacterOrAnother(CharacterNameType type);
    WeaponType FirstWeaponOf(CharacterNameType type) const;  // None if he is missing or has no weapon
    std::string GetCharacterLocalizedName(CharacterNameType type) const;
    CharacterSprite GetCharacterSpritePortrait(CharacterNameType type) const;
    CharacterSprite GetCharacterSpriteFullBody(CharacterNameType type) const;
    CharacterSprite GetCharacterSpriteWeaponIcon(CharacterNameType type) const;

    // Formations: by name (empty: any), or by number of fighters. If there is none for that number, the next
    // smaller one is used, and its backyard takes the rest.
    Ref<CharacterPlacer> CreateCharacterPlacer(const Ref<SceneObject>& parent, const std::string& key) const;
    Ref<CharacterPlacer> CreateAutoCharacterPlacer(const Ref<SceneObject>& parent,
                                                   int charactersAmount) const;

    // --- Not used by the game yet.
    std::string GetCharacterLocalizedWeaponName(CharacterNameType type) const;
    std::string GetCharacterLocalizedDescription(CharacterNameType type) const;
    CharacterSprite GetCharacterSpriteDistancePortrait(CharacterNameType type) const;

private:
    std::vector<Ref<LevelObject>> objectsBlueprints;
    std::vector<AssetLink> characters;
    Dictionary<WeaponType, AssetLink> weaponsDictionary;
    Dictionary<int, std::vector<AssetLink>> automaticCharacterPlacers;
    Ref<::CharactersDatabase> charactersDatabase;
    Dictionary<InGameUiVfxType, AssetLink> inGameUiVfxBlueprints;
    Dictionary<InGameCharactersVfxType, AssetLink> inGameCharactersVfxBlueprints;
    Dictionary<AbilityType, AssetLink> skillActivationsEffectBlueprints;

    Dictionary<LevelObjectType, Ref<LevelObject>> objectsMap;
    std::vector<CharacterNameType> charactersNameTypes;
};
