#include "game/match/ObjectsSpawner.h"

#include "engine/core/Random.h"
#include "game/WeaponType.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/characters/CharactersDatabase.h"
#include "game/match/CharacterPlacer.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectType.h"
#include "ui/toolkit/LocalisationManager.h"

REGISTER(ObjectsSpawner)

void ObjectsSpawner::Init() {
    // A filled map means that Init has already run. Without this check a second call would report
    // the blueprints as duplicates of themselves.
    if (!objectsMap.IsEmpty()) return;
    for (const Ref<LevelObject>& blueprint : objectsBlueprints) {
        if (!blueprint) continue;
        // The first blueprint of a type wins and a later one is ignored, so the order of
        // objectsBlueprints matters.
        if (objectsMap.Contains(blueprint->Type()))
            Log::Error("Duplicate object type");
        else
            objectsMap[blueprint->Type()] = blueprint;
    }
}

Ref<LevelObject> ObjectsSpawner::GetObject(LevelObjectType type) const {
    if (const Ref<LevelObject>* found = objectsMap.Find(type)) return *found;
    throw std::runtime_error("Missing object with TYPE : " + ToText(type));
}
Ref<LevelObject> ObjectsSpawner::CreateObject(LevelObjectType type) const {
    return Scene::Instantiate(GetObject(type));
}

Ref<WeaponGeneral> ObjectsSpawner::GetWeapon(WeaponType type) const {
    // Being listed is not enough: a link that yields no weapon ends in the same exception as an
    // unlisted type, so callers never get null.
    if (const AssetLink* link = weaponsDictionary.Find(type))
        if (Ref<WeaponGeneral> weapon = link->GetAsset<WeaponGeneral>()) return weapon;
    throw std::runtime_error("Missing weapon with TYPE : " + ToText(type));
}
std::vector<WeaponType> ObjectsSpawner::WeaponsTypes() const {
    std::vector<WeaponType> types;
    // Types are listed whether or not their assets load, so GetWeapon can still throw for one of
    // them.
    for (const auto& [type, link] : weaponsDictionary) types.push_back(type);
    return types;
}
bool ObjectsSpawner::HasWeapons() const {
    // One weapon that loads is enough, because WeaponByType can then create something for whatever
    // type is asked.
    return std::any_of(weaponsDictionary.begin(), weaponsDictionary.end(),
                       [](const auto& one) { return bool(one.second.template GetAsset<WeaponGeneral>()); });
}
Ref<WeaponGeneral> ObjectsSpawner::WeaponByType(WeaponType type) const {
    const AssetLink* wanted = weaponsDictionary.Find(type);
    if (wanted && wanted->GetAsset<WeaponGeneral>()) return Scene::Instantiate(GetWeapon(type));
    for (const auto& [other, link] : weaponsDictionary)
        if (Ref<WeaponGeneral> weapon = link.GetAsset<WeaponGeneral>()) {
            Log::WriteOnce(Log::Level::Error,
                           Format("the weapon {} is missing; {} stands in for it", type, other));
            return Scene::Instantiate(weapon);
        }
    // Reached when no listed weapon loads. GetWeapon then throws, so this method does not return
    // null.
    return Scene::Instantiate(GetWeapon(type));
}

Ref<SceneObject> ObjectsSpawner::GetInGameUiVfxBlueprint(InGameUiVfxType kind) const {
    return inGameUiVfxBlueprints.Get(kind).GetAsset();
}
Ref<SceneObject> ObjectsSpawner::GetInGameCharacterVfxBlueprint(InGameCharactersVfxType kind) const {
    return inGameCharactersVfxBlueprints.Get(kind).GetAsset();
}
Ref<SceneObject> ObjectsSpawner::GetSkillVfx(AbilityType type) const {
    return skillActivationsEffectBlueprints.At(type).GetAsset();
}

const std::vector<CharacterNameType>& ObjectsSpawner::CharactersNameTypes() {
    // The list is built on first use and then kept, so later changes to `characters` don't show in
    // it. If no link yields a fighter, it stays empty and the next call goes through the links
    // again.
    if (charactersNameTypes.empty())
        for (const AssetLink& link : characters)
            if (Ref<Character> character = link.GetAsset<Character>())
                charactersNameTypes.push_back(character->CharacterNameType());
    return charactersNameTypes;
}

Ref<Character> ObjectsSpawner::GetCharacter(CharacterNameType type) const {
    return charactersDatabase ? charactersDatabase->GetCharacterByType(type) : Ref<Character>();
}

Ref<Character> ObjectsSpawner::GetCharacterOrAnother(CharacterNameType type) {
    if (Ref<Character> wanted = GetCharacter(type)) return wanted;
    // The names come from `characters` but the fighters from the database, so a listed name may
    // still have no fighter, and the loop moves on. This call may fill the cached list, which is
    // why the method isn't const.
    for (CharacterNameType other : CharactersNameTypes())
        if (Ref<Character> character = GetCharacter(other)) {
            Log::WriteOnce(Log::Level::Error, Format("{} is missing; {} stands in", type, other));
            return character;
        }
    // Neither the wanted fighter nor a listed one was found, so callers still have to check for
    // null.
    return {};
}

WeaponType ObjectsSpawner::FirstWeaponOf(CharacterNameType type) const {
    Ref<Character> character = GetCharacter(type);
    return character && !character->AvailableWeapons().empty() ? character->AvailableWeapons().front()
                                                               : WeaponType::None;
}

std::string ObjectsSpawner::GetCharacterLocalizedName(CharacterNameType type) const {
    return LocalisationManager::LocalizedStringOrSource(charactersDatabase->GetNameByType(type));
}
std::string ObjectsSpawner::GetCharacterLocalizedWeaponName(CharacterNameType type) const {
    return LocalisationManager::LocalizedStringOrSource(charactersDatabase->GetWeaponByType(type));
}
std::string ObjectsSpawner::GetCharacterLocalizedDescription(CharacterNameType type) const {
    return LocalisationManager::LocalizedStringOrSource(charactersDatabase->GetDescriptionByType(type));
}

// A portrait is the head of the fighter's own drawing.
static CharacterSprite FigureOf(CharacterNameType type, std::string part) {
    // The empty sprite tests as false, which tells callers that there is no image. Without this
    // line None would get a non-empty art path and pass for a drawing.
    if (type == CharacterNameType::None) return {};
    return {"figures/" + ToText(type), std::move(part)};
}
CharacterSprite ObjectsSpawner::GetCharacterSpritePortrait(CharacterNameType type) const {
    return FigureOf(type, "head");
}
CharacterSprite ObjectsSpawner::GetCharacterSpriteDistancePortrait(CharacterNameType type) const {
    return FigureOf(type, "head");
}
CharacterSprite ObjectsSpawner::GetCharacterSpriteFullBody(CharacterNameType type) const {
    return FigureOf(type, "");
}
CharacterSprite ObjectsSpawner::GetCharacterSpriteWeaponIcon(CharacterNameType type) const {
    const WeaponType weapon = FirstWeaponOf(type);
    if (weapon == WeaponType::None) return {};
    return {"weapons/" + ToText(weapon), ""};
}

Ref<CharacterPlacer> ObjectsSpawner::CreateCharacterPlacer(const Ref<SceneObject>& parent,
                                                           const std::string& key) const {
    // Formations for all numbers of fighters share one pool, so one that is listed under two
    // numbers is in it twice. Links that yield no placer are left out.
    std::vector<Ref<CharacterPlacer>> pool;
    for (const auto& [count, links] : automaticCharacterPlacers)
        for (const AssetLink& link : links)
            if (Ref<CharacterPlacer> placer = link.GetAsset<CharacterPlacer>())
                if (key.empty() || placer->Object().Name() == key) pool.push_back(placer);
    if (pool.empty()) throw std::runtime_error("there is no formation called \"" + key + "\"");
    // With a key, the first match is taken even if several formations share the name.
    return Scene::Instantiate(key.empty() ? Random().Element(pool) : pool.front(), parent);
}

Ref<CharacterPlacer> ObjectsSpawner::CreateAutoCharacterPlacer(const Ref<SceneObject>& parent,
                                                               int charactersAmount) const {
    const std::vector<AssetLink>* best = automaticCharacterPlacers.Find(charactersAmount);
    if (!best) {
        Log::Error("No placer found for {0} characters.", charactersAmount);
        int largest = -1;
        // Finds the largest number below the one asked for, whatever the dictionary's order. With
        // formations for 1, 3 and 5 fighters and 4 asked for, `largest` goes from -1 to 1 to 3,
        // and 5 is passed over because it is not below 4.
        for (const auto& [count, links] : automaticCharacterPlacers)
            if (count < charactersAmount && count > largest) {
                largest = count;
                best = &links;
            }
    }
    // `best` is still null here if all the listed numbers are larger than the one asked for.
    if (!best || best->empty())
        throw std::runtime_error(Format("No placer found for {0} characters.", charactersAmount));
    return Scene::Instantiate(Random().Element(*best).GetAsset<CharacterPlacer>(), parent);
}
