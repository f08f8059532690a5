#pragma once
// Reminds the player of the game while he has left it: by day, not too often, and only if he lets it.

#include "utils/SingletonSceneBehaviour.h"

struct NotificationData {
    std::string notificationId, notificationText;
    DateTime fireDate;                   // local
    int notificationShowCount = 1;       // on so many days in a row
    std::string notificationTitle = "";  // the game's name when there is none
};

class NotificationManager : public SingletonSceneBehaviour<NotificationManager> {
public:
    FIELDS(NotificationManager, SingletonSceneBehaviour<NotificationManager>)
    static constexpr double MinHoursBetweenNotifications = 1;
    static constexpr int MinNotificationHour = 10, MaxNotificationHour = 22;

    bool AreNotificationsEnabled() const;  // the player's switch
    void SetAreNotificationsEnabled(bool value);

    // Moved into the day when it would come at night. False when it can't be: its name is taken, it is past,
    // or another one comes within the hour.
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
