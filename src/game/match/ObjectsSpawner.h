#pragma once
// Registry and factory of all that a match places on a level, and of what screens show of the cast.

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

// A picture of somebody: a drawing, or a part of one.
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

    // Blueprints and new copies. A missing kind raises an error that names it.
    Ref<LevelObject> GetObject(LevelObjectType type) const;
    Ref<LevelObject> CreateObject(LevelObjectType type) const;
    Ref<WeaponGeneral> GetWeapon(WeaponType type) const;
    bool HasWeapons() const;  // any at all
    std::vector<WeaponType> WeaponsTypes() const;
    // A new copy; of another kind when this one is missing.
    Ref<WeaponGeneral> WeaponByType(WeaponType type) const;

    // Effects; none when there is none, but for abilities, which all have one.
    Ref<SceneObject> GetInGameUiVfxBlueprint(InGameUiVfxType kind) const;
    Ref<SceneObject> GetInGameCharacterVfxBlueprint(InGameCharactersVfxType kind) const;
    Ref<SceneObject> GetSkillVfx(AbilityType type) const;

    // The cast.
    const std::vector<CharacterNameType>& CharactersNameTypes();
    Ref<::CharactersDatabase> CharactersDatabase() const { return charactersDatabase; }
    bool IsCharacterAvailable(CharacterNameType type) const { return bool(GetCharacter(type)); }
    Ref<Character> GetCharacter(CharacterNameType type) const;
    // Another one when he is missing, so that the match goes on.
    Ref<Character> GetCharacterOrAnother(CharacterNameType type);
    WeaponType FirstWeaponOf(CharacterNameType type) const;  // None when he is missing, or has none
    std::string GetCharacterLocalizedName(CharacterNameType type) const;
    CharacterSprite GetCharacterSpritePortrait(CharacterNameType type) const;
    CharacterSprite GetCharacterSpriteFullBody(CharacterNameType type) const;
    CharacterSprite GetCharacterSpriteWeaponIcon(CharacterNameType type) const;

    // Formations: by name (empty: any), or for so many fighters. Without one for that number the largest
    // smaller one serves, and its backyard takes the rest.
    Ref<CharacterPlacer> CreateCharacterPlacer(const Ref<SceneObject>& parent, const std::string& key) const;
    Ref<CharacterPlacer> CreateAutoCharacterPlacer(const Ref<SceneObject>& parent,
                                                   int charactersAmount) const;

    // --- Asleep: nobody calls these yet.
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
