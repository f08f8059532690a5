#pragma once
// Checks once per second whether the machine is connected to a network. Headless runs always are.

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
    double nextCheckTime = 0;
};
