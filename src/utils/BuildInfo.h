#pragma once
// Information that is fixed when the game is built: the kind of build, its number, its app store.

#include <string>
#include <string_view>

#include "engine/core/Dictionary.h"
#include "engine/core/Enum.h"

ENUM(AndroidTarget, None = 0, GooglePlay = 1, Amazon = 2, Samsung = 3, Huawei = 4)

namespace BuildInfo {

// Returns true except in release builds (-DKESTREV_RELEASE), which have no developer tools and don't log
// messages from the game's code. DebugGui::IsOn tells whether the game was started with --debug.
constexpr bool IsDebugBuild() {
#ifdef KESTREV_RELEASE
    return false;
#else
    return true;
#endif
}

inline constexpr std::string_view BuildNumberKey = "BuildNumber";
inline constexpr std::string_view BranchKey = "GitBranch";
inline constexpr std::string_view GitCommitHashKey = "GitCommitHash";
inline constexpr std::string_view BuildInfoFileResourcePath = "jenkins_build_info";

// The entries of jenkins_build_info.json, which the build may create; empty without that file. Throws if the
// file is damaged.
const Dictionary<std::string, std::string>& BuildInfoDictionary();
// One of these entries, or "".
std::string GetInfoByKey(const std::string& key);

}  // namespace BuildInfo

namespace PlatformInfo {
// The app store of this build, which decides on services and addresses. Desktop builds use those for Google
// Play.
constexpr ::AndroidTarget AndroidTarget() {
    return ::AndroidTarget::GooglePlay;
}
}  // namespace PlatformInfo
