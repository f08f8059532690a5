/*
 * Plans reminders for the time when the game is minimised or closed. Registering checks a
 * notification and stores it, but hands nothing to the system; pausing does that for the stored
 * list, and resuming cancels it all. notificationDates holds the times already taken, and both
 * registering and scheduling test new times against it to keep them apart.
 */
#include "services/device/NotificationManager.h"

#include <algorithm>

#include "engine/host/Reminders.h"
#include "framework/startup/InitializableService.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/TargetSettings.h"
#include "utils/UtilityFunctions.h"

INIT_QUEUE_SERVICE(NotificationManager, 6, NotificationManager)

static constexpr const char* SWITCH = "are_notifications_enabled";

static bool AreClose(DateTime a, DateTime b) {
    const double hours = std::abs((a - b).TotalSeconds()) / 3600;
    // Exactly an hour apart is far enough, which lets VerifyDate() step in whole hours.
    return hours < NotificationManager::MinHoursBetweenNotifications;
}

bool NotificationManager::AreNotificationsEnabled() const {
    return CustomPlayerPrefs::GetBool(SWITCH, false);  // off until the player enables them
}
void NotificationManager::SetAreNotificationsEnabled(bool value) {
    CustomPlayerPrefs::SetBool(SWITCH, value);
}

DateTime NotificationManager::VerifyDate(DateTime date) const {
    if (date.Hour() >= MinNotificationHour && date.Hour() < MaxNotificationHour) return date;
    // Counted in hours from today's midnight, so 34 is 10 o'clock tomorrow. 23:30 moves by 34 - 23
    // = 11 hours to 10:30 the next day, and 03:15 by 7 hours to 10:15. Minutes are kept, which
    // spreads the notifications a little.
    const int nextMorning = MinNotificationHour + (date.Hour() < MinNotificationHour ? 0 : 24);
    date = date + TimeSpan::FromHours(nextMorning - date.Hour());
    // Moves the notification an hour later until no other one is near, but only within the same day.
    DateTime free = date;
    while (std::ranges::any_of(notificationDates, [&](DateTime other) { return AreClose(other, free); }))
        free = free + TimeSpan::FromHours(MinHoursBetweenNotifications);
    // With no free hour left that day, the crowded time is returned, and
    // CanRegisterNotificationForDate() turns it down.
    return free.Day() == date.Day() && free.Hour() < MaxNotificationHour ? free : date;
}

bool NotificationManager::CanRegisterNotificationForDate(DateTime date) const {
    const DateTime now = DateTime::Now();
    return date > now && date < now + TimeSpan::FromDays(365) &&
           std::ranges::none_of(notificationDates, [&](DateTime other) { return AreClose(other, date); });
}

bool NotificationManager::RegisterLocalNotification(NotificationData data) {
    if (std::ranges::find(registeredNotifications, data.notificationId, &NotificationData::notificationId) !=
        registeredNotifications.end())
        return false;
    // Only the first date needs moving: the others follow at whole days, at the same time of day.
    data.fireDate = VerifyDate(data.fireDate);
    const std::size_t before = notificationDates.size();
    for (int day = 0; day < data.notificationShowCount; ++day)
        if (DateTime date = data.fireDate + TimeSpan::FromDays(day); CanRegisterNotificationForDate(date))
            notificationDates.push_back(date);
    // One accepted day is enough. If every day was refused, nothing has been stored and the ID
    // stays free.
    if (notificationDates.size() == before) return false;
    registeredNotifications.push_back(std::move(data));
    return true;
}

void NotificationManager::OnAppPause(bool isPaused) {
    Reminders::CancelAll();
    // Must come before Schedule(), which tests each date against this list: dates left from
    // registering would block their own reminders.
    notificationDates.clear();
    if (isPaused && AreNotificationsEnabled()) Schedule();
}

void NotificationManager::Schedule() {
    for (const NotificationData& data : registeredNotifications) {
        const std::string title = UtilityFunctions::localizedText(data.notificationTitle);
        for (int day = 0; day < data.notificationShowCount; ++day) {
            const DateTime date = data.fireDate + TimeSpan::FromDays(day);
            // Days that have passed since registering are skipped here, while later ones are still
            // scheduled. Where two notifications collide, the one registered first keeps its time.
            if (!CanRegisterNotificationForDate(date)) continue;
            notificationDates.push_back(date);
            Reminders::Schedule(date, title.empty() ? TargetSettings::ApplicationName() : title,
                                UtilityFunctions::localizedText(data.notificationText));
        }
    }
}

void NotificationManager::UnregisterLocalNotification(const std::string& identifier) {
    std::erase_if(registeredNotifications, [&](const NotificationData& data) {
        if (data.notificationId != identifier) return false;
        // Gives back the times that this notification held, so that others can be registered
        // there.
        for (int day = 0; day < data.notificationShowCount; ++day)
            std::erase(notificationDates, data.fireDate + TimeSpan::FromDays(day));
        return true;
    });
    // Reminders exist only while the game is minimised: in that case, schedule the remaining ones again.
    if (Reminders::Count() > 0) OnAppPause(true);
}

void NotificationManager::ClearAllNotifications() {
    registeredNotifications.clear();
    notificationDates.clear();
    Reminders::CancelAll();
}
