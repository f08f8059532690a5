#pragma once
// The game's server, and how far this machine's clock is off as that server sees it.

#include "engine/host/Http.h"
#include "framework/startup/InitializableService.h"
#include "utils/AssetBackedSingleton.h"

// Where the game's servers are: assets/settings/ServerSettings.json. An empty address is never asked.
class ServerSettings : public AssetBackedSingleton<ServerSettings> {
public:
    FIELDS(ServerSettings, AssetBackedSingleton<ServerSettings>, gameServer, geoServer, geoAuthKey,
           storePages, timeLimit)
    std::string gameServer;             // "https://host"
    std::string geoServer, geoAuthKey;  // knows the player's country
    std::string storePages;             // where the latest version is told
    float timeLimit = 15;               // seconds for an answer; the game never waits for one
};

// Asks the game's server for the time; the game never waits for the answer, which Answers::ServerTime reads.
// Without an address nobody is asked, and there is no call.
std::shared_ptr<HttpCall> AskServerTime(const std::string& build,
                                        std::function<void(const HttpResponse&)> answer);

// Asks at the start, when the player comes back and when the network does. The player's data ask on their
// own (meta/TrustedTime.cpp), to find out who sets his clock ahead.
class CheckServerTimeService : public Referable, public IInitializableService {
public:
    static void Describe(Class<CheckServerTimeService>&) {}
    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
    void TryCheckServerTime();
    DateTime RealUtcTime() const { return DateTime::UtcNow() - cheatedTime; }
    DateTime CheckedDate() const;  // never before the last moment that a server has confirmed

private:
    TimeSpan cheatedTime;  // by which the machine runs ahead
};
