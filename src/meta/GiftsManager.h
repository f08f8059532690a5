#pragma once
// A gift for each day on which the player comes, in a round of seven. Whoever stays away for a while goes on
// where he was.

#include "engine/core/DateTime.h"
#include "engine/scene/Resources.h"
#include "meta/StageReward.h"
#include "utils/SingletonSceneBehaviour.h"

// What the player's data keep.
struct DailyGiftData {
    int dayIndex = 0;                    // 0 to 6
    std::int64_t nextGiftTimeStamp = 0;  // Unix seconds; after it the next one is due
    bool isRewardWasSeen = false;        // its page has been shown
    bool hasRewardToCollect = true;
    RECORD(DailyGiftData, dayIndex, nextGiftTimeStamp, isRewardWasSeen, hasRewardToCollect)
};

// assets/settings/DailyGiftSettings.json, made of the numbers in assets/numbers/economy.json.
class DailyGiftSettings : public SettingsAsset {
public:
    FIELDS(DailyGiftSettings, SettingsAsset, rewards)
    std::vector<StageRewardItem> rewards;  // one for each day of the round
};

class GiftsManager : public SingletonSceneBehaviour<GiftsManager> {
public:
    static constexpr int DAYS = 7;
    FIELDS(GiftsManager, SingletonSceneBehaviour<GiftsManager>)
    static Event<> OnAddDayToCheatTime;  // a developer has turned the calendar

    DateTime CurrentTime() const { return DateTime::Now() + TimeSpan::FromDays(cheatMultiplier); }
    int DayIndex() const { return Data().dayIndex; }
    bool HasRewardToCollect() const { return Data().hasRewardToCollect; }
    bool IsTimeToNextGift() const;
    StageRewardItem DailyReward() const;                   // a copy: doubling it changes no other day
    bool NeedToShowDailyGiftScreen() const;                // by itself, once for each gift
    bool NeedShowDailyGiftButtonOnMainMenuScreen() const;  // not before the first tutorials are over

    void AdvanceDay();  // to the next gift, when the last one is taken and its day has come
    void SetGiftWasSeen();
    // Pay the reward in the same frame.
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
    int cheatMultiplier = 0;  // days
};
