#pragma once
// Whether the machine is in a network. Looks once a second; a headless run always is in one.

#include "utils/SingletonSceneBehaviour.h"

ENUM(NetworkStatus, NotReachable = 0, ReachableViaWwan = 1, ReachableViaWiFi = 2)

class ReachabilityHandler : public SingletonSceneBehaviour<ReachabilityHandler> {
public:
    FIELDS(ReachabilityHandler, SingletonSceneBehaviour<ReachabilityHandler>)

    static bool IsReachable() {
        return !HasFoundInstance() || Instance()->networkStatus != NetworkStatus::NotReachable;
    }
    ::NetworkStatus NetworkStatus() const { return networkStatus; }
    void SetNetworkStatus(::NetworkStatus status);
    Event<::NetworkStatus> NetworkReachabilityStatusChanged;

    void OnWake() override;
    void OnFrame() override;

private:
    ::NetworkStatus networkStatus = ::NetworkStatus::ReachableViaWiFi;
    double nextLook = 0;
};
