/*
 * Works out the network status from the list of interfaces and announces changes. OnWake() takes a
 * first reading, OnFrame() repeats it every second, and SetNetworkStatus() raises the event. It
 * looks only at the local interfaces, so a status of reachable doesn't prove that a server can be
 * reached.
 */
#include "services/device/Reachability.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

#include "engine/core/Clock.h"
#include "engine/host/Host.h"

REGISTER(ReachabilityHandler)

static bool IsMobile(std::string_view interface) {
    return interface.starts_with("ww");  // wwan0, wwp0s20u4
}

// Looks for a network interface, apart from loopback, that is up and has an address.
static NetworkStatus FindNetworkStatus() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return NetworkStatus::ReachableViaWiFi;  // unknown: requests will show whether there is a network
    NetworkStatus best = NetworkStatus::NotReachable;
    for (const ifaddrs* one = interfaces; one; one = one->ifa_next) {
        // An interface may have no address at all, in which case the pointer is null.
        const int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        if ((one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK) &&
            (family == AF_INET || family == AF_INET6))
            best = std::max(best, IsMobile(one->ifa_name) ? NetworkStatus::ReachableViaWwan
                                                          : NetworkStatus::ReachableViaWiFi);
    }
    freeifaddrs(interfaces);
    return best;
}

void ReachabilityHandler::OnWake() {
    SingletonSceneBehaviour::OnWake();
    // Set directly, so the first reading raises no event. Headless runs keep the initial WiFi
    // status.
    if (!Host::IsHeadless()) networkStatus = FindNetworkStatus();
}

void ReachabilityHandler::OnFrame() {
    if (Host::IsHeadless() || Clock::RealTime() < nextCheckTime) return;
    nextCheckTime = Clock::RealTime() + 1;
    SetNetworkStatus(FindNetworkStatus());
}

void ReachabilityHandler::SetNetworkStatus(::NetworkStatus status) {
    // The new value is stored before the event, so listeners that ask for the status already see
    // it.
    if (std::exchange(networkStatus, status) != status) NetworkReachabilityStatusChanged(status);
}
