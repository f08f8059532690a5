// Whether the player's clock runs ahead of the server's. Without an address nobody is asked.

#include "engine/host/Http.h"
#include "meta/StatisticsManager.h"
#include "utils/CustomDebug.h"
#include "utils/TargetSettings.h"

void StatisticsManager::OnAppFocus(bool) {
    WasServerTimeChecked = false;
    TryCheckServerTime();
}

// One question at a time.
void StatisticsManager::TryCheckServerTime(TimeCallback callback) {
    if (serverUrl.empty() || (timeCheck && !timeCheck->IsDone())) return;
    Ref<StatisticsManager> self = this;
    HttpRequest request;
    request.address = serverUrl + "/v1/info/time?build=" + TargetSettings::VersionName();
    timeCheck =
        Http::Send(request, [self = Ref<StatisticsManager>(this), callback](const HttpResponse& response) {
            if (!self) return;
            self->TakeServerTime(response);
            if (callback) callback(self->cheatedTime, self->currentTimeState);
        });
}

void StatisticsManager::TakeServerTime(const HttpResponse& response) {
    if (response.status == 200) {
        const Json text = ParseJson(response.body);
        const auto server = text.is_string() ? DateTime::Parse(text.get<std::string>(), TIME_FORMAT,
                                                               DateTime::Kind::Universal)
                                             : std::nullopt;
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
