#pragma once
// What the game asks of the device and gets the same answer to everywhere.

#include <functional>

#include "asleep/device/Activity.h"
#include "engine/core/Enum.h"
#include "engine/host/Host.h"

namespace ZQApplicationWebViewController {
// In the browser, which has a title of its own.
inline bool ShowUrlInApplication(const std::string& address, const std::string& /*title*/ = "") {
    return Host::OpenAddress(address);
}
}  // namespace ZQApplicationWebViewController

// By which advertisers know a device. This one has none.
namespace AdvertisingIdentifier {
inline void GetAdvertisingIdentifier(const std::function<void(const std::string&)>& callback) {
    callback("00000000-0000-0000-0000-000000000000");
}
}  // namespace AdvertisingIdentifier

// Whether advertisers may follow the player through other applications. Nobody asks him here.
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
