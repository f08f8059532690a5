#pragma once
// Runs what must be mended once in the player's data when a newer version of the game meets them.

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Enum.h"

ENUM(VersionCompareStatus, None = 0, Equal = 1, Later = 2, Earlier = 3)

class VersionUpgradeService {
public:
    static constexpr const char* StartVersionUpgrade = "1.0.0";
    static constexpr const char* LastVersionUpgradePrefsKey = "last_version_upgrade";

    // Two to four numbers. Text that is none ends the number; without any it is the start version.
    struct Version {
        std::vector<int> parts;
        static Version Parse(std::string_view text);
        std::string Text() const;
    };
    struct Step {
        std::string versionApp;  // that brought it
        std::function<void()> upgrade;
    };

    // Steps rise by their versions.
    explicit VersionUpgradeService(std::vector<Step> steps = AllSteps());
    Version LastAppVersion() const { return lastAppVersion; }
    void Upgrade();  // a step that raises an error runs again at the next start

    static VersionCompareStatus GetCompareStatus(const Version& current, const Version& compareTo);

private:
    static std::vector<Step> AllSteps() { return {}; }
    void SetLastAppVersion(const Version& version);

    std::vector<Step> upgrades;
    Version lastAppVersion;
};
