/*
 * Maps each fighter type to a record of text keys, blueprint and unlock conditions. Find gives
 * access to the whole record, while the Get methods for names, weapon and description return one
 * key as a string. The short name has no field of its own: it is derived from the name key.
 */
#pragma once
// All fighters that the player can get: names, blueprints, and how to unlock each.

#include "utils/AssetLink.h"

class Character;
// The fixed underlying type makes these enums complete here, so CharacterData can hold one by
// value.
enum class AchievementType : int;
enum class CharacterNameType : int;

ENUM(CharacterRarity, Common = 0, Rare = 1, Epic = 2, Legend = 3)
FLAGS(CharacterUnlockType, None = 0, Coins = 1, Ads = 2, Invite = 4, Achievement = 8, WorldCompletion = 16,
      Chest = 32)

struct CharacterData {
    std::string nameKey, descriptionKey, weaponKey;
    AssetLink characterBlueprint;
    // Flags can be combined: Coins with Ads is 1 + 2 = 3.
    CharacterUnlockType unlockType = CharacterUnlockType::None;
    CharacterRarity rarity = CharacterRarity::Common;
    int unlockCoins = 0, unlockAdsCount = 0, unlockWorldNumber = 0;
    AchievementType unlockAchivementType{};
    RECORD(CharacterData, nameKey, descriptionKey, weaponKey, characterBlueprint, unlockType, rarity,
           unlockCoins, unlockAdsCount, unlockWorldNumber, unlockAchivementType)
};

class CharactersDatabase : public SettingsAsset {
public:
    FIELDS(CharactersDatabase, SettingsAsset, characterDatas)
    const Dictionary<CharacterNameType, CharacterData>& CharacterDatas() const { return characterDatas; }
    const CharacterData* Find(CharacterNameType type) const { return characterDatas.Find(type); }
    // Localisation keys; empty if the fighter isn't in the database.
    std::string GetNameByType(CharacterNameType type) const { return characterDatas.Get(type).nameKey; }
    // Swaps the part after the last dot: "hero.name" becomes "hero.short". A key without a dot is
    // kept whole, and an empty one stays empty instead of becoming ".short".
    std::string GetShortNameByType(CharacterNameType type) const {
        const std::string name = GetNameByType(type);
        return name.empty() ? "" : name.substr(0, name.rfind('.')) + ".short";
    }
    std::string GetWeaponByType(CharacterNameType type) const { return characterDatas.Get(type).weaponKey; }
    std::string GetDescriptionByType(CharacterNameType type) const {
        return characterDatas.Get(type).descriptionKey;
    }
    Ref<Character> GetCharacterByType(CharacterNameType type) const;

private:
    Dictionary<CharacterNameType, CharacterData> characterDatas;
};
