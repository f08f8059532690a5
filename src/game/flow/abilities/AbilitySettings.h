#pragma once
// What each trick costs and how strong it is, level by level: assets/settings/abilities/.

#include "engine/scene/Resources.h"
#include "game/flow/GameType.h"
#include "meta/BuyState.h"

// One level; entry 0 is the trick before any upgrade.
struct AbilityUpgradeData {
    int upgradePrice = 0;       // coins; or the number of videos in all
    float percent = 0;          // a whole percentage
    int additionalArchers = 0;  // for recruits
    float Percent() const { return percent * 0.01f; }
    static void Describe(Class<AbilityUpgradeData>& c);
};

class AbilitySettingsBase : public SettingsAsset {
public:
    static void Describe(Class<AbilitySettingsBase>& c);

    std::string abilityName, abilityDescription;  // keys of texts
    std::string abilityImage, abilitySmallImage, abilityUpgradeImage, abilityUpgradeLockedImage;
    BuyState buyState = BuyState::None;
    int unlockPrice = 0;
    bool isInitialUnlocked = false;
    std::vector<int> activatePrices;  // of each use in a stage: 0 is free, above 0 costs a video first
    ::AbilityType AbilityType = ::AbilityType::None;

    const std::vector<AbilityUpgradeData>& UpgradesData() const { return upgradesData; }
    int MaxUpgradeLevel() const { return int(upgradesData.size()) - 1; }
    bool HasUpgrades() const { return MaxUpgradeLevel() > 1; }
    int ActivatePrice(int use) const;  // -1: not so often
    float PercentAt(int level) const;  // as a factor; levels beyond the last count as the last
    int AdditionalArchersAt(int level) const;

protected:
    const AbilityUpgradeData& At(int level) const;
    std::vector<AbilityUpgradeData> upgradesData;
};

// Tricks that are no more than their numbers.
class AbilityHercules : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityHercules>& c) { c.Extends<AbilitySettingsBase>(); }
};
class AbilityFreezing : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityFreezing>& c) { c.Extends<AbilitySettingsBase>(); }
};
class AbilityVampirism : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityVampirism>& c) { c.Extends<AbilitySettingsBase>(); }
};
class AbilityCriticalDamage : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityCriticalDamage>& c) { c.Extends<AbilitySettingsBase>(); }
};
class AbilityPreciseShot : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityPreciseShot>& c) { c.Extends<AbilitySettingsBase>(); }
};
class AbilityDodge : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityDodge>& c) { c.Extends<AbilitySettingsBase>(); }
};

class AbilityRecruit : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityRecruit>& c);
};

// More weapons at once, spread over an angle.
class AbilityDoubleArrow : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityDoubleArrow>& c);
    float angle = 15;  // degrees
};
class AbilityDiagonalArrows : public AbilityDoubleArrow {
public:
    static void Describe(Class<AbilityDiagonalArrows>& c) { c.Extends<AbilityDoubleArrow>(); }
};

class AbilityRicochet : public AbilitySettingsBase {
public:
    static void Describe(Class<AbilityRicochet>& c);
    float maxDistance = 150;  // from victim to victim
};
