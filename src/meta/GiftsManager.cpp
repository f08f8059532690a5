/*
 * Hands out gifts from a repeating cycle, driven by one stored record that is loaded on first use.
 * Waking moves on to the next gift if the previous one was taken and the next is due. Showing and
 * collecting a gift then mark the record, and collecting sets the next due time to midnight. The
 * current time comes from one clock that the debug button can move ahead.
 */
#include "meta/GiftsManager.h"

#include "engine/host/Host.h"
#include "engine/ui/DebugGui.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "utils/CustomGUI.h"

REGISTER(DailyGiftSettings)
REGISTER(GiftsManager)

Event<> GiftsManager::OnAddDayToCheatTime;

static constexpr const char *GIFT_DATA = "daily_gift_data", *GIFT_COUNTERS = "daily_gift_counter";

static Dictionary<int, int> ClaimedCounts() {
    return CustomPlayerPrefs::GetObjectValue<Dictionary<int, int>>(GIFT_COUNTERS);
}

const DailyGiftData& GiftsManager::Data() const {
    if (!dailyGiftData) {
        DailyGiftData fresh;
        // A new player's first gift is due since the start of today, so there is no wait for it.
        fresh.nextGiftTimeStamp = CurrentTime().Date().UnixSeconds();
        dailyGiftData = CustomPlayerPrefs::GetObjectValue(GIFT_DATA, fresh);
        if (dailyGiftData->dayIndex < 0 || dailyGiftData->dayIndex >= DAYS) dailyGiftData->dayIndex = 0;
    }
    return *dailyGiftData;
}
void GiftsManager::SaveDailyGiftData() {
    CustomPlayerPrefs::SetObjectValue(GIFT_DATA, Data());
}

void GiftsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    AdvanceDay();
}
void GiftsManager::OnEnable() {
    Subscribe(CustomGUI::OnDebugGUI, &GiftsManager::CustomGUI_OnDebugGUI);
}

std::int64_t GiftsManager::NextMidnight() const {
    return (CurrentTime().Date() + TimeSpan::FromDays(1)).UnixSeconds();
}

void GiftsManager::AdvanceDay() {
    // If the device's clock was ahead when the last gift was taken, the next one would come too late: move it
    // to midnight.
    if (Data().nextGiftTimeStamp > NextMidnight()) {
        dailyGiftData->nextGiftTimeStamp = NextMidnight();
        SaveDailyGiftData();  // otherwise each start of the game would postpone it again
    }
    // An untaken gift stays as it is, so missed days skip nothing. After the last day, (6 + 1) % 7
    // leads back to 0.
    if (HasRewardToCollect() || !IsTimeToNextGift()) return;
    dailyGiftData->hasRewardToCollect = true;
    dailyGiftData->isRewardWasSeen = false;
    dailyGiftData->dayIndex = (DayIndex() + 1) % DAYS;
    SaveDailyGiftData();
}

bool GiftsManager::IsTimeToNextGift() const {
    return Data().nextGiftTimeStamp < CurrentTime().UnixSeconds();
}

StageRewardItem GiftsManager::DailyReward() const {
    Ref<DailyGiftSettings> settings = Resources::Settings<DailyGiftSettings>();
    // A copy, so scaling the count leaves the settings as they are. The list needs an entry for
    // each of the seven days, as at() rejects a missing one.
    StageRewardItem gift = settings->rewards.at(std::size_t(DayIndex()));
    gift.count = RewardsManager::ScaleReward(gift.count);
    return gift;
}

bool GiftsManager::NeedToShowDailyGiftScreen() const {
    // The due time moves on only when a gift is collected, so the seen flag is what stops the
    // screen from opening again.
    return TutorialManager::Instance()->IsAllTutorialsComplete() && IsTimeToNextGift() &&
           !Data().isRewardWasSeen;
}
bool GiftsManager::NeedShowDailyGiftButtonOnMainMenuScreen() const {
    return TutorialManager::Instance()->NeedShowMainMenuDailyGiftButton();
}

void GiftsManager::SetGiftWasSeen() {
    // Called to load the record, which the next line needs.
    Data();
    dailyGiftData->isRewardWasSeen = true;
    SaveDailyGiftData();
    SendAnalytics("daily_gift_show", ClaimedCounts().Get(DayIndex()));
}

void GiftsManager::SetGiftCollected() {
    CustomPlayerPrefs::Save();
    Data();
    dailyGiftData->hasRewardToCollect = false;
    dailyGiftData->nextGiftTimeStamp = NextMidnight();
    // The day index stays until AdvanceDay, so the counter and the analytics still refer to this
    // gift.
    Dictionary<int, int> counts = ClaimedCounts();
    const int count = ++counts[DayIndex()];
    CustomPlayerPrefs::SetObjectValue(GIFT_COUNTERS, counts);
    SendAnalytics("daily_gift_claimed", count);
    SaveDailyGiftData();
}

void GiftsManager::SendAnalytics(const std::string& event, int count) {
    const int day = StatisticsManager::InstanceIfExist()->DaysSinceFirstLaunch() + 1;
    StatisticsManager::SendFirebaseGdAnalytics(
        event, {{"day", ToText(day)}, {"number", ToText(DayIndex() + 1)}, {"count", ToText(count)}});
}

void GiftsManager::CustomGUI_OnDebugGUI() {
    const Vector2 screen = Host::ScreenSize();
    if (!DebugGui::Button(screen.x - 200, screen.y - 225, 200, 100, "+Day")) return;
    // The skipped days aren't stored. Listeners are told last, so they find the new state in
    // place.
    ++cheatMultiplier;
    AdvanceDay();
    OnAddDayToCheatTime();
}
