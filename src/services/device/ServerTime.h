#pragma once
// Addresses of the game's servers, and the difference between this machine's clock and the server's.

#include "engine/host/Http.h"
#include "framework/startup/InitializableService.h"
#include "utils/AssetBackedSingleton.h"

// Server addresses: assets/settings/ServerSettings.json. If an address is empty, nothing is sent to it.
class ServerSettings : public AssetBackedSingleton<ServerSettings> {
public:
    FIELDS(ServerSettings, AssetBackedSingleton<ServerSettings>, gameServer, geoServer, geoAuthKey,
           storePages, timeLimit)
    std::string gameServer;             // "https://host"
    std::string geoServer, geoAuthKey;  // returns the player's country
    std::string storePages;             // the store, whose page contains the latest version
    float timeLimit = 15;               // seconds per request; the game never waits for one
};

// Requests the time from the game's server; ServerResponses::ServerTime parses the response. Returns null if
// no server is configured.
std::shared_ptr<HttpCall> RequestServerTime(const std::string& build,
                                            std::function<void(const HttpResponse&)> answer);

// Requests the server's time at the start, when the game is restored, and when the network is back. To detect
// players who set their clock ahead, StatisticsManager does a check of its own (meta/TrustedTime.cpp).
class CheckServerTimeService : public Referable, public IInitializableService {
public:
    static void Describe(Class<CheckServerTimeService>&) {}
    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
    void TryCheckServerTime();
    DateTime RealUtcTime() const { return DateTime::UtcNow() - cheatedTime; }
    DateTime CheckedDate() const;  // never earlier than the last time that a server confirmed

private:
    TimeSpan cheatedTime;  // how far this machine's clock is ahead
};
