#pragma once
// Shows desktop notifications while the player is away from the game: only by day, at least an hour apart,
// and only if the player has enabled them.

#include "utils/SingletonSceneBehaviour.h"

struct NotificationData {
    std::string notificationId, notificationText;
    DateTime fireDate;                   // local time
    int notificationShowCount = 1;       // shown once a day, on this many days
    std::string notificationTitle = "";  // "": the game's name
};

class NotificationManager : public SingletonSceneBehaviour<NotificationManager> {
public:
    FIELDS(NotificationManager, SingletonSceneBehaviour<NotificationManager>)
    static constexpr double MinHoursBetweenNotifications = 1;
    static constexpr int MinNotificationHour = 10, MaxNotificationHour = 22;

    bool AreNotificationsEnabled() const;  // the player's setting
    void SetAreNotificationsEnabled(bool value);

    // Moves a time at night to the next morning. Returns false if the notification can't be registered: its
    // ID is taken, its time is past, or another one is less than an hour away.
    bool RegisterLocalNotification(NotificationData data);
    void UnregisterLocalNotification(const std::string& identifier);
    void ClearAllNotifications();

    void OnAppPause(bool isPaused) override;
    void OnAppQuit() override { OnAppPause(true); }

private:
    void Schedule();
    DateTime VerifyDate(DateTime date) const;
    bool CanRegisterNotificationForDate(DateTime date) const;

    std::vector<NotificationData> registeredNotifications;
    std::vector<DateTime> notificationDates;
};
