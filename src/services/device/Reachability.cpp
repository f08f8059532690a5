#include "services/device/Reachability.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

#include "engine/core/Clock.h"
#include "engine/host/Host.h"

REGISTER(ReachabilityHandler)

// Whether an interface besides the machine's own is up and has an address.
static NetworkStatus Look() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return NetworkStatus::ReachableViaWiFi;  // who can't look asks the server
    bool isUp = false;
    for (const ifaddrs* one = interfaces; one; one = one->ifa_next) {
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        isUp |= (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK) &&
                (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(interfaces);
    return isUp ? NetworkStatus::ReachableViaWiFi : NetworkStatus::NotReachable;
}

void ReachabilityHandler::OnWake() {
    SingletonSceneBehaviour::OnWake();
    if (!Host::IsHeadless()) networkStatus = Look();
}

void ReachabilityHandler::OnFrame() {
    if (Host::IsHeadless() || Clock::RealTime() < nextLook) return;
    nextLook = Clock::RealTime() + 1;
    SetNetworkStatus(Look());
}

void ReachabilityHandler::SetNetworkStatus(::NetworkStatus status) {
    if (std::exchange(networkStatus, status) != status) NetworkReachabilityStatusChanged(status);
}
