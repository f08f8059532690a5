/*
 * Keeps a list of upgrades whose order is their index. Both getters answer for an index past the
 * end too, with -1 as the price or None as the type, so a caller can step upwards until it meets
 * one of these. The index must be at least 0.
 */
#include "game/abilities/AbilitySettings.h"

// Ability upgrades in a fixed order, with their prices.
struct AbilityUpgrade {
    ::AbilityType abilityType = ::AbilityType::None;
    int price = 0;
    RECORD(AbilityUpgrade, abilityType, price)
};
class AbilityUpgradeSettings : public SettingsAsset {
public:
    FIELDS(AbilityUpgradeSettings, SettingsAsset, map)
    int Count() const { return int(map.size()); }
    int GetPrice(int index) const { return index < Count() ? map[std::size_t(index)].price : -1; }
    ::AbilityType GetAbilityType(int index) const {
        return index < Count() ? map[std::size_t(index)].abilityType : ::AbilityType::None;
    }

private:
    std::vector<AbilityUpgrade> map;
};
REGISTER(AbilityUpgradeSettings)
