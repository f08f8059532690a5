// Whether the player's clock runs ahead of the server's.

#include "meta/StatisticsManager.h"
#include "services/device/Answers.h"
#include "services/device/ServerTime.h"
#include "utils/CustomDebug.h"
#include "utils/TargetSettings.h"

void StatisticsManager::OnAppFocus(bool) {
    WasServerTimeChecked = false;
    TryCheckServerTime();
}

// One question at a time.
void StatisticsManager::TryCheckServerTime(TimeCallback callback) {
    if (timeCheck && !timeCheck->IsDone()) return;
    auto take = [self = Ref<StatisticsManager>(this), callback](const HttpResponse& response) {
        if (!self) return;
        self->TakeServerTime(response);
        if (callback) callback(self->cheatedTime, self->currentTimeState);
    };
    timeCheck = AskServerTime(TargetSettings::VersionName(), take);
}

void StatisticsManager::TakeServerTime(const HttpResponse& response) {
    if (response.status == 200) {
        const std::optional<DateTime> server = Answers::ServerTime(response.body);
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

// Never before the last date that a server has confirmed.
DateTime StatisticsManager::CheckedDate() const {
    return std::max(DateTime::UtcNow() - cheatedTime, LastRealUtcDate());
}
