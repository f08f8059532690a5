#pragma once
// Applies the manifest of the A/B tests to the game's settings (AbTestData.h): the stored one at the start,
// and the server's latest when it arrives. The game never waits for it. Without a server, the manifest is
// assets/settings/FieldTests.json.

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
    // Raised when the manifest has been applied, or can't be loaded. The settings are final then.
    static inline Event<> OnAbTestServiceInitialized;
    bool IsReady() const { return isReady; }
    const std::string& CurrentGroupName() const { return manifest.AbTestGroupName; }
    // True: the manifest comes from the server's test folder. A change takes effect at the next start.
    bool ShouldUseTestUrl() const;
    void SetShouldUseTestUrl(bool value);

    // --- Not used by the game yet.
    static std::optional<AbTestManifestModel> RemoteManifestModel();  // the last manifest, with all groups
    void SetManifest(const AbTestManifest& newManifest);  // stores and applies another manifest and its group
    static void ResetAbTestData();                        // the next start draws a group again
    static void DumpTestsData(const std::string& path);   // appends the current settings to a file

    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;

private:
    void Download(const std::string& eTag, const LoomHttpClient::ResponseHandler& answer) const;
    void Resolve(const HttpResponse& response);
    void ReportJoin(const char* error);
    void UpdateManifest(const AbTestManifestModel& model, const std::string& eTag);
    void Store();
    void Apply() const;

    AbTestManifest manifest;
    bool isStored = false, isReady = false;
};
