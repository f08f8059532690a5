// The part of StatisticsManager that compares the device's clock with the server's, to detect players who set
// it ahead.

#include "meta/StatisticsManager.h"
#include "services/device/Reachability.h"
#include "services/device/ServerResponses.h"
#include "services/device/ServerTime.h"
#include "utils/CustomDebug.h"
#include "utils/TargetSettings.h"

void StatisticsManager::OnAppFocus(bool) {
    WasServerTimeChecked = false;
    TryCheckServerTime();
}

// Sends only one request at a time. All callers get its response.
void StatisticsManager::TryCheckServerTime(TimeCallback callback) {
    if (callback) timeCallbacks.push_back(std::move(callback));
    if (timeCheck && !timeCheck->IsDone()) return;
    const auto notify = [this] {
        for (const TimeCallback& one : std::exchange(timeCallbacks, {})) one(cheatedTime, currentTimeState);
    };
    auto handleResponse = [self = Ref<StatisticsManager>(this), notify](const HttpResponse& response) {
        if (!self) return;
        self->HandleServerTime(response);
        notify();
    };
    timeCheck = RequestServerTime(TargetSettings::VersionName(), handleResponse);
    if (!timeCheck) notify();  // no server is configured
}

void StatisticsManager::HandleServerTime(const HttpResponse& response) {
    if (response.status == 200) {
        const std::optional<DateTime> server = ServerResponses::ServerTime(response.body);
        if (!server) {
            currentTimeState = TimeState::Undefined;
            if (response.body.empty()) CustomDebug::LogError("Check time: Data cannot be handled");
            return;
        }
        SetCheatedTime(DateTime::UtcNow() - *server);
        SetLastRealUtcDate(*server);
        WasServerTimeChecked = true;
        OnServerTimeUpdate();
    } else if (response.networkError) {
        currentTimeState = TimeState::Undefined;
        CustomDebug::LogError("Check time: network problem!");
    }
}

void StatisticsManager::SetCheatedTime(TimeSpan ahead) {
    cheatedTime = ahead;
    SetCurrentTimeState(ahead.TotalMinutes() > USER_TIME_IN_MINUTES_OFFSET ? TimeState::Cheated
                                                                           : TimeState::Normal);
}
void StatisticsManager::SetCurrentTimeState(TimeState state) {
    if (std::exchange(currentTimeState, state) != state && state == TimeState::Cheated)
        SetUserProperty("cheaters", "True");
}

bool StatisticsManager::IsTimeWalid() const {
    return WasServerTimeChecked && ReachabilityHandler::IsReachable();
}

// The date by the server's clock, and never before the last date that a server has confirmed.
DateTime StatisticsManager::CheckedDate() const {
    return std::max(DateTime::UtcNow() - cheatedTime, LastRealUtcDate());
}
