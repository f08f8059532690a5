#pragma once
// The manifest of the A/B tests, from a server or a file in assets/, and the part of it that this
// installation uses: the values for all players, and those of its test group. An installation joins a group
// once, and stays in it as long as the manifest lists the group.

#include "engine/core/Random.h"
#include "services/experiments/AbTestData.h"

// The manifest as the server sends it.
struct AbTestManifestModel {
    std::string Version;  // of Data
    Json Data;            // values for all players, or null
    int Percent = 0;      // percentage of installations that join a group
    Json Groups;          // by name, each with its values and its "distributionPercent"; or null

    // If the text can't be read, logs a warning and returns nullopt.
    static std::optional<AbTestManifestModel> Parse(std::string_view text);
    // Draws a group at random and returns its name, or "" if this installation takes no part.
    std::string GetRandomGroup(RandomSource& chance) const;
};

// The part of the manifest that this installation stores.
struct AbTestManifest {
    static constexpr const char* DefaultGroupName = "hardcoded";
    std::string ETag, RemoteConfigVersion;
    Json RemoteConfigData;
    std::string AbTestGroupName = DefaultGroupName;
    Json AbTestData;
    RECORD(AbTestManifest, ETag, RemoteConfigVersion, RemoteConfigData, AbTestGroupName, AbTestData)

    std::string RemoteConfigAlias() const {
        return RemoteConfigData.is_null() ? DefaultGroupName : RemoteConfigVersion + "_default";
    }
    // Applies the values to the settings objects. An object with an invalid value keeps its old settings.
    void PopulateTestsData() const;
};
