/*
 * Registers the abilities, binds their fields to names for the settings assets and answers
 * questions about price and strength. PercentAt and AdditionalArchersAt both go through At, which
 * alone decides what entry a level means. ActivatePrice has a rule of its own: past the end of its
 * list it refuses instead of repeating the last entry.
 */
#include "game/flow/abilities/AbilitySettings.h"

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

void AbilityUpgradeData::Describe(Class<AbilityUpgradeData>& c) {
    c.Field("upgradePrice", &AbilityUpgradeData::upgradePrice);
    c.Field("percent", &AbilityUpgradeData::percent);
    c.Field("additionalArchers", &AbilityUpgradeData::additionalArchers);
}

void AbilitySettingsBase::Describe(Class<AbilitySettingsBase>& c) {
    c.Extends<SettingsAsset>();
    c.Field("abilityName", &AbilitySettingsBase::abilityName);
    c.Field("abilityDescription", &AbilitySettingsBase::abilityDescription);
    c.Field("abilityImage", &AbilitySettingsBase::abilityImage);
    c.Field("abilitySmallImage", &AbilitySettingsBase::abilitySmallImage);
    c.Field("abilityUpgradeImage", &AbilitySettingsBase::abilityUpgradeImage);
    c.Field("abilityUpgradeLockedImage", &AbilitySettingsBase::abilityUpgradeLockedImage);
    c.Field("buyState", &AbilitySettingsBase::buyState);
    c.Field("unlockPrice", &AbilitySettingsBase::unlockPrice);
    c.Field("isInitialUnlocked", &AbilitySettingsBase::isInitialUnlocked);
    c.Field("activatePrices", &AbilitySettingsBase::activatePrices);
    c.Field("AbilityType", &AbilitySettingsBase::AbilityType);
    c.Field("upgradesData", &AbilitySettingsBase::upgradesData);
}

void AbilityRecruit::Describe(Class<AbilityRecruit>& c) {
    c.Extends<AbilitySettingsBase>();
    // A second name for the inherited vector, which the base has already bound as "upgradesData":
    // both stand for the same levels.
    c.Field("recruitUpgradeData", &AbilityRecruit::upgradesData);
}

void AbilityDoubleArrow::Describe(Class<AbilityDoubleArrow>& c) {
    c.Extends<AbilitySettingsBase>();
    c.Field("angle", &AbilityDoubleArrow::angle);
}

void AbilityRicochet::Describe(Class<AbilityRicochet>& c) {
    c.Extends<AbilitySettingsBase>();
    c.Field("maxDistance", &AbilityRicochet::maxDistance);
}

int AbilitySettingsBase::ActivatePrice(int use) const {
    // Uses count from 0. With prices {0, 0, 1}, use 2 gives 1 and use 3 gives -1.
    return use >= 0 && use < int(activatePrices.size()) ? activatePrices[std::size_t(use)] : -1;
}

const AbilityUpgradeData& AbilitySettingsBase::At(int level) const {
    // Static, because At returns a reference that must outlive the call.
    static const AbilityUpgradeData NOTHING;
    // Has to come before the clamp: with no entries the upper bound would be -1, below the lower
    // one, which std::clamp does not allow.
    if (upgradesData.empty()) return NOTHING;
    // With four entries, level 9 reads entry 3 and level -1 reads entry 0.
    return upgradesData[std::size_t(std::clamp(level, 0, MaxUpgradeLevel()))];
}

float AbilitySettingsBase::PercentAt(int level) const {
    return At(level).Percent();
}

int AbilitySettingsBase::AdditionalArchersAt(int level) const {
    return At(level).additionalArchers;
}
