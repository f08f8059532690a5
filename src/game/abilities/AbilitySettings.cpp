/*
 * Answers questions about an ability's price and strength from its loaded tables, tolerating
 * numbers outside them.
 */
#include "game/abilities/AbilitySettings.h"

REGISTER(AbilityHercules)
REGISTER(AbilityFreezing)
REGISTER(AbilityVampirism)
REGISTER(AbilityCriticalDamage)
REGISTER(AbilityPreciseShot)
REGISTER(AbilityDodge)
REGISTER(AbilityRecruit)
REGISTER(AbilityDoubleArrow)
REGISTER(AbilityDiagonalArrows)
REGISTER(AbilityRicochet)
DEFINE_FIELDS(AbilitySettingsBase)

Ref<AbilitySettingsBase> AbilitySettingsBase::Of(::AbilityType ability) {
    return Resources::Settings<AbilitySettingsBase>("abilities/" + ToText(ability));
}

int AbilitySettingsBase::ActivatePrice(int use) const {
    return use >= 0 && use < int(activatePrices.size()) ? activatePrices[std::size_t(use)] : -1;
}

// With three entries, level 7 reads entry 2 and level -1 reads entry 0. An empty table gives a
// static all-default entry, so the returned reference stays valid.
const AbilityUpgradeData& AbilitySettingsBase::At(int level) const {
    static const AbilityUpgradeData NOTHING;
    if (upgradesData.empty()) return NOTHING;
    return upgradesData[std::size_t(std::clamp(level, 0, MaxUpgradeLevel()))];
}

float AbilitySettingsBase::PercentAt(int level) const {
    return At(level).Percent();
}

int AbilitySettingsBase::AdditionalArchersAt(int level) const {
    return At(level).additionalArchers;
}

// Swaps the last part of the name's key: "a.b.name" becomes "a.b.upgrade". Without a dot,
// ".upgrade" is appended to the whole name.
std::string AbilitySettingsBase::UpgradeTextKey() const {
    return abilityName.substr(0, abilityName.rfind('.')) + ".upgrade";
}
