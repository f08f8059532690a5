// Schedules reminders to play, for players who have played a few matches: one after two hours, and three a
// day for a week. They are only shown if the player allows it.

#include "meta/StatisticsManager.h"
#include "services/device/NotificationManager.h"

namespace {

constexpr int MATCHES_BEFORE = 2, DAYS = 7;

class NotifyManager : public Component {
public:
    FIELDS(NotifyManager, Component)

    void OnStart() override {
        StatisticsManager::OnMatchesCountChanged.Connect(this, [this](int) { TryInitialize(); });
        TryInitialize();
    }

private:
    void TryInitialize() {
        if (isInitialized || StatisticsManager::Instance()->MatchesCount() <= MATCHES_BEFORE) return;
        isInitialized = true;
        Ref<NotificationManager> notifications = NotificationManager::Instance();
        const DateTime now = DateTime::Now();
        const auto next = [&](int hour) {
            return now.Date() + TimeSpan::FromHours(hour + (now.Hour() < hour ? 0 : 24));
        };
        notifications->RegisterLocalNotification(
            {"daily_10", "It's time to tear them all down.", next(10), DAYS});
        notifications->RegisterLocalNotification(
            {"daily_13", "It's time to crush the enemy!", next(13), DAYS});
        notifications->RegisterLocalNotification(
            {"daily_20", "Let's crush them before they go to sleep.", next(20), DAYS});
        notifications->RegisterLocalNotification(
            {"interval_2_hours", "And back to the fight!", now + TimeSpan::FromHours(2)});
    }

    bool isInitialized = false;
};
REGISTER(NotifyManager)

}  // namespace
