/*
 * Removes identifying entries from both key stores, then the event logs and damaged copies in the
 * user folder, and finally tells other services to do the same.
 */
#include "dormant/analytics/PersonalData.h"

#include <filesystem>

#include "engine/host/Files.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "framework/storage/PersistentStorage.h"

void DeletePersonalData() {
    // Analytics IDs, the player's country, and analytics events that weren't sent yet.
    for (const char* key : {"device_uuid", "deviceIdKey", "adjustIdKey", "country_code", "country_group",
                            "analytics_event_cache", "analytics_property_cache"})
        CustomPlayerPrefs::DeleteKey(key);
    for (const char* name : {"qd_uid", "qd_install_date"}) PersistentStorage::Remove(name);
    for (const char* log : {"events.log", "events.log.old"}) Files::Delete(Files::UserFolder() + "/" + log);
    std::error_code ignored;
    // With the error code, a folder that can't be opened gives an empty loop and no exception, so
    // the event below is still sent.
    for (const auto& entry : std::filesystem::directory_iterator(Files::UserFolder(), ignored))
        if (entry.path().filename().string().find(".damaged-") != std::string::npos)
            Files::Delete(entry.path());
    EventDispatcher::Dispatch(PrivacyPersonalDataDeletingDetected());
}
