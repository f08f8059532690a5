#pragma once
// What each ability costs and how strong it is, level by level: assets/settings/abilities/.

#include "engine/scene/Resources.h"
#include "game/abilities/AbilityType.h"
#include "game/abilities/BuyState.h"

// Settings of one upgrade level. Level 0 is the ability before any upgrade.
struct AbilityUpgradeData {
    int upgradePrice = 0;       // coins, or the total number of ads to watch
    float percent = 0;          // 30 for 30%
    int additionalArchers = 0;  // only for AbilityRecruit
    float Percent() const { return percent / 100.f; }
    RECORD(AbilityUpgradeData, upgradePrice, percent, additionalArchers)
};

class AbilitySettingsBase : public SettingsAsset {
public:
    FIELDS(AbilitySettingsBase, SettingsAsset, abilityName, abilityDescription, abilityImage,
           abilitySmallImage, abilityUpgradeImage, abilityUpgradeLockedImage, buyState, unlockPrice,
           isInitialUnlocked, activatePrices, AbilityType, upgradesData)

    static Ref<AbilitySettingsBase> Of(::AbilityType ability);

    std::string abilityName, abilityDescription;  // localisation keys
    std::string abilityImage, abilitySmallImage, abilityUpgradeImage, abilityUpgradeLockedImage;
    BuyState buyState = BuyState::None;
    int unlockPrice = 0;
    bool isInitialUnlocked = false;
    std::vector<int> activatePrices;  // for each use in a stage: 0 is free, above 0 requires watching an ad
    ::AbilityType AbilityType = ::AbilityType::None;

    const std::vector<AbilityUpgradeData>& UpgradesData() const { return upgradesData; }
    int MaxUpgradeLevel() const { return int(upgradesData.size()) - 1; }
    bool HasUpgrades() const { return MaxUpgradeLevel() > 1; }
    int ActivatePrice(int use) const;  // -1: no uses left
    float PercentAt(int level) const;  // as a factor; levels beyond the last count as the last
    int AdditionalArchersAt(int level) const;

    // Short description of a level's effect: its localisation key, and the number to insert.
    std::string UpgradeTextKey() const;
    virtual int StrengthAt(int level) const { return int(std::lround(At(level).percent)); }

protected:
    const AbilityUpgradeData& At(int level) const;
    std::vector<AbilityUpgradeData> upgradesData;
};

// Abilities without settings of their own.
class AbilityHercules : public AbilitySettingsBase {
public:
    FIELDS(AbilityHercules, AbilitySettingsBase)
};
class AbilityFreezing : public AbilitySettingsBase {
public:
    FIELDS(AbilityFreezing, AbilitySettingsBase)
};
class AbilityVampirism : public AbilitySettingsBase {
public:
    FIELDS(AbilityVampirism, AbilitySettingsBase)
};
class AbilityCriticalDamage : public AbilitySettingsBase {
public:
    FIELDS(AbilityCriticalDamage, AbilitySettingsBase)
};
class AbilityPreciseShot : public AbilitySettingsBase {
public:
    FIELDS(AbilityPreciseShot, AbilitySettingsBase)
};
class AbilityDodge : public AbilitySettingsBase {
public:
    FIELDS(AbilityDodge, AbilitySettingsBase)
};

class AbilityRecruit : public AbilitySettingsBase {
public:
    FIELDS(AbilityRecruit, AbilitySettingsBase)
    static void DescribeMore(auto& c) { c.Field("recruitUpgradeData", &AbilityRecruit::upgradesData); }
    int StrengthAt(int level) const override { return AdditionalArchersAt(level); }
};

// More weapons at once, spread over an angle.
class AbilityDoubleArrow : public AbilitySettingsBase {
public:
    FIELDS(AbilityDoubleArrow, AbilitySettingsBase, angle)
    float angle = 15;  // degrees
    virtual int AdditionalWeapons() const { return 1; }
    int StrengthAt(int) const override { return 1 + AdditionalWeapons(); }
};
class AbilityDiagonalArrows : public AbilityDoubleArrow {
public:
    FIELDS(AbilityDiagonalArrows, AbilityDoubleArrow)
    int AdditionalWeapons() const override { return 2; }
};

class AbilityRicochet : public AbilitySettingsBase {
public:
    FIELDS(AbilityRicochet, AbilitySettingsBase, maxDistance)
    float maxDistance = 150;  // units from the first victim to the next ones
};
