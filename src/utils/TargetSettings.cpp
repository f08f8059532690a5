#include "utils/TargetSettings.h"

std::string TargetSettings::VersionName() {
    return "0.1.0";
}
