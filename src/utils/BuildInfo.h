#pragma once
// Facts that are fixed when the game is built.

#include <string>
#include <string_view>

#include "engine/core/Dictionary.h"
#include "engine/core/Enum.h"

ENUM(AndroidTarget, None = 0, GooglePlay = 1, Amazon = 2, Samsung = 3, Huawei = 4)

namespace BuildInfo {

// Debug builds log and show developer tools. Set by the build: -DKESTREV_RELEASE leaves both out.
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

// What the build wrote about itself; nothing when it wrote nothing. A damaged file raises an error each time.
const Dictionary<std::string, std::string>& BuildInfoDictionary();
// One of its texts, or the empty text.
std::string GetInfoByKey(const std::string& key);

}  // namespace BuildInfo

namespace PlatformInfo {
// Services and addresses are chosen by store; a desktop build counts as this one.
constexpr ::AndroidTarget AndroidTarget() {
    return ::AndroidTarget::GooglePlay;
}
}  // namespace PlatformInfo
