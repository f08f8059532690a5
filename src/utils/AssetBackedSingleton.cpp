/*
 * Logs the warning for settings that fall back to their defaults.
 */
#include "utils/AssetBackedSingleton.h"

#include "utils/CustomDebug.h"

void WarnOfMissingSettings(const std::string& name) {
    CustomDebug::LogWarning("No instance of " + name + " found, using default values");
}
