#pragma once
// What the game asks of the device and gets the same answer to everywhere.

#include "engine/host/Host.h"

namespace ZQApplicationWebViewController {
// In the browser, which has a title of its own.
inline bool ShowUrlInApplication(const std::string& address, const std::string& /*title*/ = "") {
    return Host::OpenAddress(address);
}
}  // namespace ZQApplicationWebViewController

namespace ZQCountryCodeRegister {
inline std::string LocalPlayerCountryCode() {
    return "BY";
}
}  // namespace ZQCountryCodeRegister
