#pragma once
// Asks the game's server whether the game is allowed in the player's country. Calls back with true if there
// is no server or no response.

#include "services/device/HttpClient.h"
#include "services/device/ServerTime.h"

namespace CountryIdentify {
inline void CheckCountry(const std::function<void(bool)>& callback) {
    const LoomHttpClient server(ServerSettings::Instance()->gameServer);
    if (!server.HasEndpoint()) return callback(true);
    HttpRequest request = server.Get("/v1/info/checkcountry");
    request.timeLimit = ServerSettings::Instance()->timeLimit;
    Http::Send(request, [callback](const HttpResponse& response) {
        callback(!EqualsIgnoringCase(Trim(response.body), "false"));
    });
}
}  // namespace CountryIdentify
