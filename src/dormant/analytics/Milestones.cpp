/*
 * Turns progress into analytics events, mostly at selected counts to keep their number low. Apart
 * from SendMatchesCount and SendUnlockContent, which use just their arguments, the functions keep
 * running counts in CustomPlayerPrefs under keys that start with "analytics.", so counting
 * continues in the next session.
 */
#include "dormant/analytics/Milestones.h"

#include <algorithm>

#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/CommonEvents.h"

static void Send(const char* event, const char* parameter, int value) {
    AnalyticsManager::Instance()->SendEvent(event, {{parameter, ToText(value)}});
}

// Saves the new count before returning it, so the first call for a key returns 1.
static int CountUp(const std::string& key) {
    const int count = CustomPlayerPrefs::GetCount("analytics." + key) + 1;
    CustomPlayerPrefs::SetCount("analytics." + key, count);
    return count;
}

void CommonEvents::SendMatchesCount(int levelNumber) {
    constexpr int FIRST[] = {1, 3, 7, 10, 15, 20}, STEP = 10, MAX_COUNT = 200;
    // Covers 30, 40 and so on up to 200; 25 and 210 send nothing. 10 and 20 are in FIRST.
    const bool isLater = levelNumber > 20 && levelNumber <= MAX_COUNT && levelNumber % STEP == 0;
    if (isLater || std::ranges::find(FIRST, levelNumber) != std::end(FIRST))
        Send("matches_count", "count", levelNumber);
}

void CommonEvents::SendUnlockContent(int levelNumber, UnlockType unlockType,
                                     const std::string& contentCategory, const std::string& contentName) {
    AnalyticsManager::Instance()->SendEvent("unlock_content", {{"level_number", ToText(levelNumber)},
                                                               {"unlock_type", ToText(unlockType)},
                                                               {"category", contentCategory},
                                                               {"name", contentName},
                                                               {"session_id", SessionId()}});
}

// Sends the total rounded down to a full thousand. From 950, an amount of 1200 gives 2150: 2000 is
// sent once, and 1000 is skipped.
static void CountCurrency(const std::string& what, int amount) {
    constexpr int CHUNK = 1000;
    const std::string total = "analytics." + what + "_soft_currency", chunks = total + "_chunks";
    // Added in 64 bits and then capped, so that a huge total stays at the int maximum and doesn't
    // overflow. Negative amounts count as 0.
    const auto sum = std::int64_t(CustomPlayerPrefs::GetCount(total)) + std::max(0, amount);
    const int now = int(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
    CustomPlayerPrefs::SetCount(total, now);
    // The stored number of thousands ensures that each one is reported at most once.
    if (now / CHUNK <= CustomPlayerPrefs::GetCount(chunks)) return;
    CustomPlayerPrefs::SetCount(chunks, now / CHUNK);
    Send((what + "_soft_currency").c_str(), "amount", now / CHUNK * CHUNK);
}
void CommonEvents::SendEarnedSoftCurrency(int amount) {
    CountCurrency("earned", amount);
}
void CommonEvents::SendSpentSoftCurrency(int amount) {
    CountCurrency("spent", amount);
}

void CommonEvents::SendSkinUnlocking() {
    Send("skins_unlocked", "count", CountUp("unlocked_skins"));
}
void CommonEvents::SendMiniGameUnlock() {
    Send("mini_games_unlocked", "count", CountUp("unlocked_mini_games"));
}

void CommonEvents::SendAdShowOptimizationEvent(AdModule adModule) {
    // Sends at 1, 5, 10, 15 and so on, but counts every call.
    const auto count = [](const char* key, const char* event) {
        constexpr int STEP = 5;
        const int shown = CountUp(key);
        if (shown == 1 || shown % STEP == 0) Send(event, "count", shown);
    };
    if (adModule == AdModule::RewardedVideo)
        count("shown_rewardedVideos", "rewarded_shown");
    else if (adModule == AdModule::Interstitial)
        count("shown_interstitials", "interstitials_shown");
    else
        return;
    // Both kinds of ads also share a third count: after four rewarded videos, the first
    // interstitial sends 1 for itself and 5 here. Other modules have returned before this.
    count("shown_interstitials_and_rewarded_videos", "interstitials_and_rewarded_shown");
}
