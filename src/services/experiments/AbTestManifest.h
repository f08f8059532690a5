#pragma once
// What a server (or a file of the game) says about tests, and what this installation makes of it: values for
// everybody, and one group with its own values, joined once and kept for as long as the server lists it.

#include "engine/core/Random.h"
#include "services/experiments/AbTestData.h"

// As a server sends it.
struct AbTestManifestModel {
    std::string Version;  // of the values for everybody
    Json Data;            // those, or null
    int Percent = 0;      // of all installations that take part
    Json Groups;          // by name, each with its values and its "distributionPercent"; or null

    // None, and a message, when it can't be read.
    static std::optional<AbTestManifestModel> Parse(std::string_view text);
    // The name of a group, by chance; empty for those who take no part.
    std::string GetRandomGroup(RandomSource& chance) const;
};

// As this installation stores it.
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
    // Changes the settings object by object. A bad value spoils only its own object, which keeps what it had.
    void PopulateTestsData() const;
};
