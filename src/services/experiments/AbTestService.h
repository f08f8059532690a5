#pragma once
// Lets a manifest change the game's settings (AbTestData.h): the one that is stored at once, the server's
// latest when it comes. The game never waits for it. Without a server, assets/settings/FieldTests.json is it.

#include "framework/startup/InitializableService.h"
#include "services/device/HttpClient.h"
#include "services/experiments/AbTestManifest.h"
#include "utils/AssetBackedSingleton.h"

// assets/settings/AbTestServiceSettings.json. Without an endpoint no request is made.
class AbTestServiceSettings : public AssetBackedSingleton<AbTestServiceSettings> {
public:
    FIELDS(AbTestServiceSettings, AssetBackedSingleton<AbTestServiceSettings>, Endpoint, ProjectName,
           ManifestRequestingTimeout, testManifestAssetPath)
    std::string Endpoint, ProjectName = "300kestrev";
    float ManifestRequestingTimeout = 3;  // seconds for all attempts
    std::string testManifestAssetPath = "settings/FieldTests.json";
};

class AbTestService : public Referable, public IInitializableService {
public:
    static void Describe(Class<AbTestService>&) {}
    // The settings stand as the latest manifest wants them, or as they can without it.
    static inline Event<> OnAbTestServiceInitialized;
    bool IsReady() const { return isReady; }
    const std::string& CurrentGroupName() const { return manifest.AbTestGroupName; }
    // The server's folder for trying things out; from the next start on.
    bool ShouldUseTestUrl() const;
    void SetShouldUseTestUrl(bool value);

    // For trying things out. Nobody in the game does yet.
    static std::optional<AbTestManifestModel> RemoteManifestModel();  // all groups there are, as of last time
    void SetManifest(const AbTestManifest& newManifest);  // as if this installation had joined its group
    static void ResetAbTestData();                        // the next start joins anew
    static void DumpTestsData(const std::string& path);   // adds what the settings are now to a file

    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;

private:
    void Download(const std::string& eTag, const LoomHttpClient::Answer& answer) const;
    void Resolve(const HttpResponse& response);
    void Join(const char* error);
    void Refresh(const AbTestManifestModel& model, const std::string& eTag);
    void Store();
    void Apply() const;

    AbTestManifest manifest;
    bool isStored = false, isReady = false;
};
