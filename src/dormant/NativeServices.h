#pragma once
// Replacements for mobile services that the device doesn't have. Most return a fixed result.

#include <functional>

#include "dormant/device/Activity.h"
#include "engine/core/Enum.h"
#include "engine/host/Host.h"

namespace ZQApplicationWebViewController {
// Opens the address in the browser. The title isn't used.
inline bool ShowUrlInApplication(const std::string& address, const std::string& /*title*/ = "") {
    return Host::OpenInBrowser(address);
}
}  // namespace ZQApplicationWebViewController

// The ID by which advertisers recognise a device. The device has none, so all digits are 0.
namespace AdvertisingIdentifier {
inline void GetAdvertisingIdentifier(const std::function<void(const std::string&)>& callback) {
    callback("00000000-0000-0000-0000-000000000000");
}
}  // namespace AdvertisingIdentifier

// Whether the player allows tracking across applications. The game never asks for it.
ENUM(UserAuthorizationStatus, NotDetermined = 0, Restricted = 1, Denied = 2, Authorized = 3)
namespace AtTrackingManager {
inline UserAuthorizationStatus AuthorizationStatus() {
    return UserAuthorizationStatus::NotDetermined;
}
inline bool IsIDFAAvailable() {
    return AuthorizationStatus() == UserAuthorizationStatus::Authorized;
}
}  // namespace AtTrackingManager

namespace ZQApplicationVersionComparator {
inline bool IsCurrentGameVersionLatest() {
    return !ZQActivity::IsNeedUpdate();
}
}  // namespace ZQApplicationVersionComparator

namespace ZQRatePopupManager {
inline bool IsAvalaiblePopUp() {
    return false;
}
}  // namespace ZQRatePopupManager

namespace ZQCountryCodeRegister {
inline std::string LocalPlayerCountryCode() {
    return "BY";
}
}  // namespace ZQCountryCodeRegister
