#include "utils/TargetSettings.h"

REGISTER(TargetSettings)

void TargetSettings::Describe(Class<TargetSettings>& c) {
    c.Extends<AssetBackedSingleton<TargetSettings>>();
    c.Field("applicationStoreIdentifier", &TargetSettings::applicationStoreIdentifier);
    c.Field("internalSettings", &TargetSettings::internalSettings);
    c.Field("iosSettings", &TargetSettings::iosSettings);
    c.Field("androidSettings", &TargetSettings::androidSettings);
    c.Field("amazonSettings", &TargetSettings::amazonSettings);
    c.Field("huaweiSettings", &TargetSettings::huaweiSettings);
    c.Field("webGlSettings", &TargetSettings::webGlSettings);
}

void TargetSettings::PlatformSettings::Describe(Class<PlatformSettings>& c) {
    c.Field("applicationIdentifier", &PlatformSettings::applicationIdentifier);
    c.Field("applicationName", &PlatformSettings::applicationName);
    c.Field("applicationCompany", &PlatformSettings::applicationCompany);
    c.Field("loomProjectId", &PlatformSettings::loomProjectId);
    c.Field("versionName", &PlatformSettings::versionName);
}

void TargetSettings::InternalPlatformSettings::Describe(Class<InternalPlatformSettings>& c) {
    c.Field("shouldUseInternalSettingsForLocalBuild",
            &InternalPlatformSettings::shouldUseInternalSettingsForLocalBuild);
    c.Field("applicationIdentifier", &InternalPlatformSettings::applicationIdentifier);
    c.Field("additionalDefineSymbols", &InternalPlatformSettings::additionalDefineSymbols);
}
