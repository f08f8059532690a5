/*
 * Brings stored player data up to date, one step at a time. The constructor makes sure that a
 * version is stored and loads it; Upgrade then runs, in list order, the steps that are newer, and
 * moves the stored version forward after each.
 */
#include "meta/VersionUpgradeService.h"

#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/StringExtension.h"
#include "utils/TargetSettings.h"

// "1.2.beta" gives 1 and 2, and a fifth number is dropped. The fallback calls Parse again, which
// ends there because StartVersionUpgrade begins with a number.
VersionUpgradeService::Version VersionUpgradeService::Version::Parse(std::string_view text) {
    constexpr std::size_t MAX_PARTS = 4;
    Version version;
    for (const std::string& piece : Split(text, '.')) {
        const std::optional<int> number = StringExtension::Parse<int>(piece);
        if (!number || *number < 0 || version.parts.size() == MAX_PARTS) break;
        version.parts.push_back(*number);
    }
    return version.parts.empty() ? Parse(StartVersionUpgrade) : version;
}
std::string VersionUpgradeService::Version::Text() const {
    std::vector<std::string> texts;
    for (int part : parts) texts.push_back(ToText(part));
    return Join(texts, ".");
}

// If no version is stored, a new player needs no steps, but one who has played before needs all of them.
VersionUpgradeService::VersionUpgradeService(std::vector<Step> steps) : upgrades(std::move(steps)) {
    if (!CustomPlayerPrefs::HasKey(LastVersionUpgradePrefsKey))
        SetLastAppVersion(Version::Parse(CustomPlayerPrefs::HasKey("TotalSeesionCount")
                                             ? std::string(StartVersionUpgrade)
                                             : TargetSettings::VersionName()));
    lastAppVersion = Version::Parse(CustomPlayerPrefs::GetString(LastVersionUpgradePrefsKey));
}

void VersionUpgradeService::SetLastAppVersion(const Version& version) {
    lastAppVersion = version;
    CustomPlayerPrefs::SetString(LastVersionUpgradePrefsKey, version.Text());
}

void VersionUpgradeService::Upgrade() {
    for (const Step& step : upgrades) {
        const Version version = Version::Parse(step.versionApp);
        if (GetCompareStatus(lastAppVersion, version) != VersionCompareStatus::Earlier) continue;
        CustomPlayerPrefs::Save();
        // A failed step ends the whole run, so later steps never work on data that it left
        // unconverted.
        if (!TryRun("upgrading the player's data", step.upgrade)) return;
        // Stored per step, so finished ones aren't repeated after a failure. Steps can't share a
        // version: the second would compare as Equal and be skipped.
        SetLastAppVersion(version);
    }
}

// Compares number by number, so 1.9 is earlier than 1.10. A missing part isn't a zero: 1.2 is
// earlier than 1.2.0.
VersionCompareStatus VersionUpgradeService::GetCompareStatus(const Version& current,
                                                             const Version& compareTo) {
    if (current.parts == compareTo.parts) return VersionCompareStatus::Equal;
    return current.parts < compareTo.parts ? VersionCompareStatus::Earlier : VersionCompareStatus::Later;
}
