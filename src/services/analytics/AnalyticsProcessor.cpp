/*
 * Owns the analytics back ends and decides which of them gets an event or property. Startup gives
 * each one its install data, device ID and consent state, then passes them to the inherited
 * Initialize. The inherited callbacks maintain the list of available back ends and mark the start
 * as finished. AnalyticsManager checks IsReady before it delivers anything; ForEach then filters
 * by target and by sampling, and the back end itself checks consent last.
 */
#include "services/analytics/AnalyticsProcessor.h"

#include "engine/core/DateTime.h"
#include "framework/ioc/Services.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "framework/storage/PersistentStorage.h"
#include "services/ads/PrivacyService.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/EventsSampling.h"
#include "services/analytics/Sessions.h"
#include "services/device/DeviceInfo.h"

INIT_QUEUE_SERVICE(AnalyticsProcessor, 1, AnalyticsProcessor)

namespace {

// A back end that writes to the local log, if the player has consented.
class LocalAnalyticsService : public IAnalyticsService {
public:
    using IAnalyticsService::IAnalyticsService;

    void SetUserConsent(bool isConsentAvailable) override {
        // Must come first, because SetUserProperty checks this flag. After a refusal, the three
        // calls below write nothing. When consent is given later, they run again and the values
        // get written then.
        isAllowed = isConsentAvailable;
        SetUserProperty("device_id", userId);
        SetUserProperty("qd_uid", installData.uid);
        SetUserProperty("qd_install_date", installData.date);
    }
    void SetDeviceId(const std::string& id) override { userId = id; }
    void SetInstallData(const InstallData& data) override { installData = data; }
    void Initialize() override { OnServiceInitialized(this, InitializationStatus::Success); }
    void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) override {
        if (isAllowed) EventLog::Send(type, eventName, parameters);
    }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        if (isAllowed) EventLog::SetUserProperty(type, name, value);
    }

private:
    bool isAllowed = false;
    std::string userId;
    InstallData installData;
};

}  // namespace

AnalyticsProcessor::AnalyticsProcessor() {
    // The attribution back end only gets events that are sent to it by name.
    services.push_back(std::make_unique<LocalAnalyticsService>(
        EventLog::ATTRIBUTION, "Modules.Adjust.AdjustAnalyticsServiceImplementor", false));
    // With getsAllEvents set, this is the back end that events of type "" reach. The module text
    // is a lookup key: the default sampling settings use the same string, and under a different
    // one SamplingService would find no entry and drop nothing.
    services.push_back(std::make_unique<LocalAnalyticsService>(
        EventLog::ANALYTICS, "Modules.Firebase.FirebaseAnalyticsServiceImplementor", true));
}

InstallData AnalyticsProcessor::GetInstallData() {
    InstallData data{PersistentStorage::Get("qd_uid"), PersistentStorage::Get("qd_install_date")};
    // The ID and the date belong together: if either is missing, both are made anew.
    if (!data.uid.empty() && !data.date.empty()) return data;
    data = {DeviceInfo::NewGuid(), DateTime::UtcNow().ToText("MM/dd/yyyy HH:mm:ss")};
    PersistentStorage::Set("qd_uid", data.uid);
    PersistentStorage::Set("qd_install_date", data.date);
    return data;
}

// Starts all analytics services; the game doesn't wait for them.
void AnalyticsProcessor::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    const InstallData data = GetInstallData();
    std::vector<BackEnd> all;
    for (const auto& service : services) {
        // Install data and device ID come before consent, because SetUserConsent writes them out
        // as soon as consent is given.
        service->SetInstallData(data);
        DeviceInfo::RequestDeviceId([&](const std::string& id) { service->SetDeviceId(id); });
        service->SetUserConsent(PrivacyService::IsConsentGiven());
        all.emplace_back(service.get());
    }
    PrivacyService::OnConsentChanged.Connect(this, [this](bool isGiven) {
        // Goes through all services, not just the available ones, so that a back end which becomes
        // available later already knows the current answer.
        for (const auto& service : services) service->SetUserConsent(isGiven);
    });
    Initialize(all);
    done();
}

// The attribution back end has an ID of its own for this installation.
static std::string AttributionId() {
    constexpr const char* KEY = "adjustIdKey";
    // Created once and then read back from the store, so later calls return the same ID.
    if (!CustomPlayerPrefs::HasKey(KEY)) CustomPlayerPrefs::SetString(KEY, DeviceInfo::NewGuid());
    return CustomPlayerPrefs::GetString(KEY);
}

void AnalyticsProcessor::AfterInitializationCallback(InitializationStatus) {
    // Must be set before the next call: SetUserPropertyOf asks IsReady, and would otherwise queue
    // the property even if consent is settled.
    hasStarted = true;
    AnalyticsManager::Instance()->SetUserPropertyOf(EventLog::ANALYTICS, "adjust_id", AttributionId());
    CommonGameAnalyticsTracker::Initialize();
}

// Maintains the list that ForEach goes through, so a back end receives events only while it is in
// it.
void AnalyticsProcessor::AvailableServices_OnCollectionChanged(const BackEnd& service, bool isAvailable) {
    const Ref<IAnalyticsService> one = service.As<IAnalyticsService>();
    if (isAvailable)
        availableAnalyticsServices.push_back(one);
    else
        std::erase(availableAnalyticsServices, one);
}

bool AnalyticsProcessor::IsReady() const {
    // Settled doesn't mean granted. After a refusal this is true as well: the manager then empties
    // its queues into the back ends, which discard the records because isAllowed is false.
    return hasStarted && PrivacyService::IsConsentSettled();
}

template <class Call>
void AnalyticsProcessor::ForEach(const std::string& type, const std::string& name, const Call& call) {
    for (const Ref<IAnalyticsService>& service : availableAnalyticsServices) {
        // Type "" skips back ends without getsAllEvents. A named type must match exactly, and
        // getsAllEvents then plays no part: "attribution" reaches the attribution back end
        // although its flag is false.
        if (type.empty() ? !service->getsAllEvents : service->type != type) continue;
        // Property names go through the same check as event names, so a property named like a
        // dropped event is dropped too.
        if (!SamplingService::IsBlocked(service->module, name)) call(*service);
    }
}

void AnalyticsProcessor::SendEvent(const std::string& type, const std::string& eventName,
                                   const AnalyticsParameters& parameters) {
    ForEach(type, eventName, [&](IAnalyticsService& service) { service.SendEvent(eventName, parameters); });
}
void AnalyticsProcessor::SetUserProperty(const std::string& type, const std::string& name,
                                         const std::string& value) {
    ForEach(type, name, [&](IAnalyticsService& service) { service.SetUserProperty(name, value); });
}
