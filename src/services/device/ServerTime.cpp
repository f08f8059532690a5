/*
 * Asks the game's server for the time and keeps the difference to the local clock, so that the
 * real time can be worked out without another request. A request goes out at the start, when the
 * game leaves the background and whenever the network becomes reachable. Each readable answer
 * replaces the difference and is also saved in the preferences. CheckedDate uses both: the saved
 * time is a lower bound that still holds in later sessions.
 */
#include "services/device/ServerTime.h"

#include "framework/storage/CustomPlayerPrefs.h"
#include "services/device/ApplicationState.h"
#include "services/device/HttpClient.h"
#include "services/device/Reachability.h"
#include "services/device/ServerResponses.h"
#include "utils/TargetSettings.h"

REGISTER(ServerSettings)
INIT_QUEUE_SERVICE(CheckServerTimeService, -10000, CheckServerTimeService)

static constexpr const char* LAST_REAL_TIME = "last_real_utc_time";

std::shared_ptr<HttpCall> RequestServerTime(const std::string& build,
                                            std::function<void(const HttpResponse&)> answer) {
    const LoomHttpClient server(ServerSettings::Instance()->gameServer);
    if (!server.HasEndpoint()) return {};
    HttpRequest request = server.Get("/v1/info/time");
    request.timeLimit = ServerSettings::Instance()->timeLimit;
    HttpRequests::SetParameter(request, "build", build);
    return Http::Send(request, std::move(answer));
}

void CheckServerTimeService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    TryCheckServerTime();
    ZQApplicationStateRegister::OnApplicationEnteredBackground().Connect(this, [this](bool hasLeft) {
        if (!hasLeft) TryCheckServerTime();
    });
    ReachabilityHandler::Instance()->NetworkReachabilityStatusChanged.Connect(
        this, [this](NetworkStatus status) {
            if (status != NetworkStatus::NotReachable) TryCheckServerTime();
        });
    // The start goes on without waiting for the answer, so a slow or absent server can't hold it
    // up.
    done();
}

// The build ID for the request: the application identifier without the company's prefix, plus the version.
static std::string Build() {
    const std::string application = TargetSettings::ApplicationIdentifier();
    // Without a dot, first + 1 wraps to 0 and the second search finds nothing either, which isLong
    // catches. "com.firm.game" with version "1.2" gives "game1.2".
    const std::size_t first = application.find('.'), second = application.find('.', first + 1);
    const bool isLong = first != std::string::npos && second != std::string::npos;
    return (isLong ? application.substr(second + 1) : "") + TargetSettings::VersionName();
}

void CheckServerTimeService::TryCheckServerTime() {
    RequestServerTime(Build(), [self = Ref<CheckServerTimeService>(this)](const HttpResponse& response) {
        if (!self || response.status != 200) return;
        const std::optional<DateTime> time = ServerResponses::ServerTime(response.body);
        if (!time) return Log::Warning("the server's time can't be read");
        // Positive if the local clock is ahead: 12:05 here and 12:00 on the server give five
        // minutes, which RealUtcTime subtracts. The time that the response took to arrive is part
        // of the difference.
        self->cheatedTime = DateTime::UtcNow() - *time;
        CustomPlayerPrefs::SetDateTime(LAST_REAL_TIME, *time);
    });
}

DateTime CheckServerTimeService::CheckedDate() const {
    return std::max(RealUtcTime(), CustomPlayerPrefs::GetDateTime(LAST_REAL_TIME));
}
