/*
 * Looks up a fighter's data by type and gets the Character from its blueprint; without data, the
 * Ref is empty.
 */
#include "game/characters/CharactersDatabase.h"

#include "game/characters/AchievementType.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"

REGISTER(CharactersDatabase)

Ref<Character> CharactersDatabase::GetCharacterByType(CharacterNameType type) const {
    const CharacterData* data = Find(type);
    return data ? data->characterBlueprint.GetAsset<Character>() : Ref<Character>();
}
