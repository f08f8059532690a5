/*
 * Holds a group of settings for each platform and gives static access to the one in use. Most
 * getters go through Settings(), so that method alone decides which group their callers see. The
 * store identifier and the internal settings are outside these groups and are read directly from
 * the instance.
 */
#pragma once
// Name, version and identifiers of this build, from assets/settings/TargetSettings.json.

#include "utils/AssetBackedSingleton.h"

class TargetSettings : public AssetBackedSingleton<TargetSettings> {
public:
    // The platforms share this type, so Settings() can return another group without a change to
    // the getters.
    struct PlatformSettings {
        RECORD(PlatformSettings, applicationIdentifier, applicationName, applicationCompany, loomProjectId,
               versionName)
        std::string applicationIdentifier;  // in stores
        std::string applicationName;
        std::string applicationCompany;
        std::string loomProjectId;
        std::string versionName;
    };
    // ApplicationIdentifier() doesn't look at the identifier in here, whatever the flag says.
    struct InternalPlatformSettings {
        RECORD(InternalPlatformSettings, shouldUseInternalSettingsForLocalBuild, applicationIdentifier,
               additionalDefineSymbols)
        bool shouldUseInternalSettingsForLocalBuild = false;
        std::string applicationIdentifier;
        std::string additionalDefineSymbols;
    };
    FIELDS(TargetSettings, AssetBackedSingleton<TargetSettings>, applicationStoreIdentifier, internalSettings,
           iosSettings, androidSettings, amazonSettings, huaweiSettings, webGlSettings)

    static std::string ApplicationStoreIdentifier() { return Instance()->applicationStoreIdentifier; }
    static std::string ApplicationIdentifier() { return Instance()->Settings().applicationIdentifier; }
    static std::string ApplicationName() { return Instance()->Settings().applicationName; }
    static std::string ApplicationCompany() { return Instance()->Settings().applicationCompany; }
    static std::string LoomProjectId() { return Instance()->Settings().loomProjectId; }
    static std::string VersionName() { return Instance()->Settings().versionName; }
    // Returns a reference into the instance, while the getters above return copies. Don't keep it
    // longer than the instance lives.
    static const InternalPlatformSettings& InternalSettings() { return Instance()->internalSettings; }
    // The group is chosen here in the code, not at run time.
    const PlatformSettings& Settings() const { return androidSettings; }  // of this build's store

private:
    std::string applicationStoreIdentifier;
    InternalPlatformSettings internalSettings;
    PlatformSettings iosSettings, androidSettings, amazonSettings, huaweiSettings, webGlSettings;
};
