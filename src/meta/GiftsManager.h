#pragma once
// A daily gift, in a cycle of seven days. A player who has missed some days continues where they were.

#include "engine/core/DateTime.h"
#include "engine/scene/Resources.h"
#include "meta/StageReward.h"
#include "utils/SingletonSceneBehaviour.h"

// The stored progress of the daily gifts.
struct DailyGiftData {
    int dayIndex = 0;                    // 0 to 6
    std::int64_t nextGiftTimeStamp = 0;  // Unix seconds; the next gift is due after this time
    bool isRewardWasSeen = false;        // the gift screen has shown it
    bool hasRewardToCollect = true;
    RECORD(DailyGiftData, dayIndex, nextGiftTimeStamp, isRewardWasSeen, hasRewardToCollect)
};

// assets/settings/DailyGiftSettings.json, generated from assets/balance/economy.json.
class DailyGiftSettings : public SettingsAsset {
public:
    FIELDS(DailyGiftSettings, SettingsAsset, rewards)
    std::vector<StageRewardItem> rewards;  // one per day of the cycle
};

class GiftsManager : public SingletonSceneBehaviour<GiftsManager> {
public:
    static constexpr int DAYS = 7;
    FIELDS(GiftsManager, SingletonSceneBehaviour<GiftsManager>)
    static Event<> OnAddDayToCheatTime;  // called when a developer skips a day

    DateTime CurrentTime() const { return DateTime::Now() + TimeSpan::FromDays(cheatMultiplier); }
    int DayIndex() const { return Data().dayIndex; }
    bool HasRewardToCollect() const { return Data().hasRewardToCollect; }
    bool IsTimeToNextGift() const;
    StageRewardItem DailyReward() const;
    bool NeedToShowDailyGiftScreen() const;                // true once per gift: the screen opens by itself
    bool NeedShowDailyGiftButtonOnMainMenuScreen() const;  // false during the first two tutorials

    void AdvanceDay();  // moves on to the next gift if the last one was taken and the next is due
    void SetGiftWasSeen();
    // Call this in the frame in which the reward is registered, so that both are saved together.
    void SetGiftCollected();
    void SaveDailyGiftData();

    void OnWake() override;
    void OnEnable() override;

private:
    const DailyGiftData& Data() const;
    std::int64_t NextMidnight() const;
    void SendAnalytics(const std::string& event, int count);
    void CustomGUI_OnDebugGUI();

    mutable std::optional<DailyGiftData> dailyGiftData;
    int cheatMultiplier = 0;  // days that a developer has skipped
};
