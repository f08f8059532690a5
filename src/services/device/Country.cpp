// At each start, asks the geo server for the player's country, unless it is already known.

#include "framework/startup/InitializableService.h"
#include "framework/storage/StatisticsManager.h"
#include "services/ads/PrivacyService.h"
#include "services/device/HttpClient.h"
#include "services/device/ServerResponses.h"
#include "services/device/ServerTime.h"

namespace {

class GeoService : public Referable, public IInitializableService {
public:
    static void Describe(Class<GeoService>&) {}

    void InitializeService(IServiceContainer& container, CompleteCallback done, ErrorCallback) override {
        // Completes before the request is even built, so startup doesn't wait for the network, and
        // a failure here can't hold it up.
        done();
        Ref<IStatisticsManager> profile = container.GetService<IStatisticsManager>();
        const Ref<ServerSettings> settings = ServerSettings::Instance();
        LoomHttpClient server(settings->geoServer);
        if (!profile || !profile->CountryCode().empty() || !server.HasEndpoint()) return;
        // Must come before Get(), which copies the client's headers into the request.
        if (!settings->geoAuthKey.empty()) server.SetBasicAuthorizationToken(settings->geoAuthKey);
        HttpRequest request = server.Get("/geo");
        request.timeLimit = settings->timeLimit;
        Http::Send(request, [profile](const HttpResponse& response) {
            // Two results must be kept apart: none means a failed or unreadable answer, while an
            // empty code means that the server answered but doesn't know the country. Only the
            // first is logged. In both cases the profile stays empty, so the next start asks
            // again.
            const std::optional<std::string> code =
                response.status == 200 ? ServerResponses::CountryCode(response.body) : std::nullopt;
            if (!code)
                return Log::Warning("can't find out the player's country; the next start will try again");
            if (code->empty() || !profile) return;
            profile->SetCountryCode(*code);
            // Now that the country is known, consent may not be required.
            PrivacyService::OnConsentChanged(PrivacyService::IsConsentGiven());
        });
    }
};
INIT_QUEUE_SERVICE(GeoService, -5, GeoService)

}  // namespace
