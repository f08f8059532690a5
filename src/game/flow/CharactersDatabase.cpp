/*
 * Binds the fields of the character entries and their list to names for the settings asset, and
 * looks up a character's blueprint by its type. The lookup goes through Find.
 */
#include "game/flow/CharactersDatabase.h"

#include "game/characters/Character.h"

REGISTER(CharactersDatabase)

void CharacterData::Describe(Class<CharacterData>& c) {
    c.Field("nameKey", &CharacterData::nameKey);
    c.Field("descriptionKey", &CharacterData::descriptionKey);
    c.Field("weaponKey", &CharacterData::weaponKey);
    c.Field("characterBlueprint", &CharacterData::characterBlueprint);
    c.Field("unlockType", &CharacterData::unlockType);
    c.Field("rarity", &CharacterData::rarity);
    c.Field("unlockCoins", &CharacterData::unlockCoins);
    c.Field("unlockAdsCount", &CharacterData::unlockAdsCount);
    c.Field("unlockWorldNumber", &CharacterData::unlockWorldNumber);
    c.Field("unlockAchivementType", &CharacterData::unlockAchivementType);
}

void CharactersDatabase::Describe(Class<CharactersDatabase>& c) {
    c.Extends<SettingsAsset>();
    c.Field("characterDatas", &CharactersDatabase::characterDatas);
}

// Gives the blueprint itself, not a new character in the scene. A type without an entry gives an
// empty Ref, so check it before use.
Ref<Character> CharactersDatabase::GetCharacterByType(CharacterNameType type) const {
    const CharacterData* data = Find(type);
    return data ? data->characterBlueprint.GetAsset<Character>() : Ref<Character>();
}
