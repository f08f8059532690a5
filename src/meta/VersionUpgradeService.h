#pragma once
// Migrates the player's data after an update of the game. Each step runs once.

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Enum.h"

ENUM(VersionCompareStatus, None = 0, Equal = 1, Later = 2, Earlier = 3)

class VersionUpgradeService {
public:
    static constexpr const char* StartVersionUpgrade = "1.0.0";
    static constexpr const char* LastVersionUpgradePrefsKey = "last_version_upgrade";

    // Up to four numbers, such as 1.2.0. Parsing stops at the first part that isn't a number; without any
    // number, the result is StartVersionUpgrade.
    struct Version {
        std::vector<int> parts;
        static Version Parse(std::string_view text);
        std::string Text() const;
    };
    struct Step {
        std::string versionApp;  // the first version that needs it
        std::function<void()> upgrade;
    };

    // The steps must be sorted by version.
    explicit VersionUpgradeService(std::vector<Step> steps = AllSteps());
    Version LastAppVersion() const { return lastAppVersion; }
    void Upgrade();  // if a step throws, it runs again at the next start

    static VersionCompareStatus GetCompareStatus(const Version& current, const Version& compareTo);

private:
    static std::vector<Step> AllSteps() { return {}; }
    void SetLastAppVersion(const Version& version);

    std::vector<Step> upgrades;
    Version lastAppVersion;
};
