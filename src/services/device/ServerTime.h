#pragma once
// How far this machine's clock is off, as the game's server sees it. Asked at the start, when the player
// comes back and when the network does; the game never waits for the answer.

#include "framework/startup/InitializableService.h"
#include "utils/SingletonSceneBehaviour.h"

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
