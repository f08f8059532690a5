/*
 * Takes the manifest through a session: the stored one is loaded and applied at the start, then
 * the latest is requested and handed to Resolve. UpdateManifest merges it into the stored state
 * and draws a group only if nothing was stored before, which isStored tells. Resolve then stores
 * and applies the result. It ends by setting isReady and raising the event, whether or not a
 * manifest could be loaded.
 */
#include "services/experiments/AbTestService.h"

#include <random>

#include "engine/host/Files.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/device/Reachability.h"

REGISTER(AbTestServiceSettings)
INIT_QUEUE_SERVICE(AbTestService, -202, AbTestService)

static constexpr const char *STORED_MANIFEST = "ab_service_data_storage",
                            *STORED_MODEL = "ab_test_manifest_storage", *TEST_URL = "test_url_toggle_state",
                            *FORMAT = "2.0";

namespace {
struct AbTestServiceData {
    // The version of the storage format, not of the server's values. InitializeService ignores
    // stored data whose version differs from FORMAT.
    std::string ManifestVersion;
    std::optional<AbTestManifest> ManifestData;
    RECORD(AbTestServiceData, ManifestVersion, ManifestData)
};
}  // namespace

bool AbTestService::ShouldUseTestUrl() const {
    return CustomPlayerPrefs::GetBool(TEST_URL);
}
void AbTestService::SetShouldUseTestUrl(bool value) {
    CustomPlayerPrefs::SetBool(TEST_URL, value);
}

void AbTestService::Store() {
    CustomPlayerPrefs::SetObjectValue(STORED_MANIFEST, AbTestServiceData{FORMAT, manifest});
    isStored = true;
}
void AbTestService::Apply() const {
    // Back to the defaults first, or a value that the new manifest no longer contains would
    // survive from the old one.
    for (const AbTestObject& settings : AbTestObjects()) settings.reset(settings.object);
    manifest.PopulateTestsData();
}

std::optional<AbTestManifestModel> AbTestService::RemoteManifestModel() {
    // Parses the server's text as Resolve saved it. The member manifest holds only the values of
    // this installation's own group.
    return AbTestManifestModel::Parse(CustomPlayerPrefs::GetString(STORED_MODEL));
}
void AbTestService::SetManifest(const AbTestManifest& newManifest) {
    manifest = newManifest;
    Store();
    Apply();
}
void AbTestService::ResetAbTestData() {
    // Deletes only what is stored. The manifest in memory and the applied settings stay as they
    // are for this session.
    for (const char* key : {STORED_MANIFEST, STORED_MODEL}) CustomPlayerPrefs::DeleteKey(key);
}
void AbTestService::DumpTestsData(const std::string& path) {
    Json all = Json::object();
    // All types share one flat object. If two have a member of the same name, the one registered
    // later replaces the other.
    for (const AbTestObject& settings : AbTestObjects()) all.update(settings.type().Write(settings.object));
    Files::Append(path, WriteJson(all));
}

void AbTestService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    const auto stored = CustomPlayerPrefs::GetObjectValue<AbTestServiceData>(STORED_MANIFEST);
    // If this is false, the installation counts as new and UpdateManifest draws a group.
    isStored = stored.ManifestVersion == FORMAT && stored.ManifestData;
    if (isStored) manifest = *stored.ManifestData;
    Apply();
    // Without an endpoint, the answer comes during this call, so Resolve has already run when done
    // is called. Apply comes first because Resolve applies again only if it gets a readable
    // manifest.
    Download(manifest.ETag, [self = Ref<AbTestService>(this)](const HttpResponse& response) {
        if (self) self->Resolve(response);
    });
    done();
}

// The server's files are named with letters, digits, '_' and '-'.
static std::string FileNameOf(std::string project) {
    // "my game-2" becomes "my_game-2.json". The cast is needed because std::isalnum has undefined
    // behaviour for negative char values.
    for (char& letter : project)
        if (!std::isalnum(static_cast<unsigned char>(letter)) && letter != '-') letter = '_';
    return project + ".json";
}

void AbTestService::Download(const std::string& eTag, const LoomHttpClient::ResponseHandler& answer) const {
    const Ref<AbTestServiceSettings> settings = AbTestServiceSettings::Instance();
    if (settings->Endpoint.empty()) {
        const std::string& file = settings->testManifestAssetPath;
        const bool exists = !file.empty() && Resources::Exists(file);
        // The file is passed on as if a server had sent it, with status 200 or 400, so Resolve
        // needs no case of its own for it.
        return answer({exists ? 200 : 400, false, "", {}, exists ? Resources::Text(file) : ""});
    }
    const std::string folder = ShouldUseTestUrl() ? "/test/android/" : "/android/";
    HttpRequest request = LoomHttpClient(settings->Endpoint).Get(folder + FileNameOf(settings->ProjectName));
    request.timeLimit = settings->ManifestRequestingTimeout;
    // Lets the server answer that the manifest is unchanged instead of sending it again. That
    // answer doesn't have status 200, so Resolve keeps what is stored.
    HttpRequests::IfNonMatch(request, eTag);
    HttpRepeater().Send(request, answer);
}

static void ReportEvent(const char* event, const AnalyticsParameters& parameters = {}) {
    if (Ref<AnalyticsManager> analytics = AnalyticsManager::Instance())
        analytics->SendEvent(event, parameters);
}

void AbTestService::Resolve(const HttpResponse& response) {
    const auto model = response.status == 200 ? AbTestManifestModel::Parse(response.body) : std::nullopt;
    if (model) {
        // Must come before Store, which sets isStored: UpdateManifest needs the old value to
        // recognize a first start.
        UpdateManifest(*model, HttpRequests::ETag(response));
        CustomPlayerPrefs::SetString(STORED_MODEL, response.body);
    } else if (!isStored) {
        ReportJoin(response.status == 200 ? "Failed to parse AB Test manifest."
                   : ReachabilityHandler::IsReachable()
                       ? "Failed to receive remote manifest due to timeout."
                       : "Failed to receive remote manifest due to lack of internet connection.");
    }
    // A first start without a readable manifest stores the default group as well. Later starts
    // then find a stored manifest and draw no group.
    if (model || !isStored) Store();
    if (model) Apply();
    // Set before the event, so that its handlers already see IsReady() as true.
    isReady = true;
    OnAbTestServiceInitialized();
}

void AbTestService::ReportJoin(const char* error) {
    // An empty error text means success. The group's name is then reported only if the group has
    // values; otherwise the alias is, such as "7_default" for version "7".
    const bool hasGroup = !manifest.AbTestData.is_null();
    ReportEvent("ab_test_join", {{"af_param_test", ""},
                                 {"af_param_group", *error || hasGroup ? manifest.AbTestGroupName
                                                                       : manifest.RemoteConfigAlias()},
                                 {"af_param_hc", *error ? "1" : "0"},
                                 {"af_error_description", error}});
}

// The values for all players always come from the latest manifest. The group stays the same, unless the
// manifest no longer lists it.
void AbTestService::UpdateManifest(const AbTestManifestModel& model, const std::string& eTag) {
    std::string versionBefore = manifest.RemoteConfigVersion;
    manifest.ETag = eTag;
    manifest.RemoteConfigVersion = model.Version;
    manifest.RemoteConfigData = model.Data;
    if (!isStored) {
        RandomSource chance(std::random_device{}());  // the game's own generators must stay deterministic
        const std::string group = model.GetRandomGroup(chance);
        if (!group.empty()) {
            manifest.AbTestGroupName = group;
            // The name was drawn from these groups, so the lookup can't miss; on a const Json, a
            // missing key would be undefined behaviour.
            const Json& values = model.Groups[group];
            if (values.is_object()) manifest.AbTestData = values;
        }
        return ReportJoin("");
    }
    // An installation that stays in its group keeps the group's values from the time it joined.
    // Only the values for all players have been refreshed above.
    const bool isInGroup = manifest.AbTestGroupName != AbTestManifest::DefaultGroupName;
    if (isInGroup && !(model.Groups.is_object() && model.Groups.contains(manifest.AbTestGroupName))) {
        manifest.AbTestGroupName = AbTestManifest::DefaultGroupName;
        manifest.AbTestData = nullptr;
        // An example: the version was "7" and still is. The cleared copy differs from it, so the
        // exit is followed by a config_change with "7_default".
        versionBefore.clear();  // the values for all players are new to this installation
        ReportEvent("ab_test_exit");
    }
    if (versionBefore != model.Version)
        ReportEvent("config_change", {{"version", manifest.RemoteConfigAlias()}});
}
