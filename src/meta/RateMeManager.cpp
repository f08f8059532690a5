/*
 * Keeps one stored flag, which RateAppAction sets and IsRateMeAvalaible reads, so that the rating
 * request ends after the first attempt to open the page.
 */
#include "meta/RateMeManager.h"

#include "engine/host/Host.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "utils/CustomDebug.h"

REGISTER(RateMeManager)

static constexpr const char* RATE_GAME = "rate_game";

bool RateMeManager::IsRateMeAvalaible() const {
    return CustomPlayerPrefs::GetInt(RATE_GAME) != 1;
}

void RateMeManager::RateAppAction() {
    if (!Host::OpenInBrowser(ITunesLinkRateMe())) CustomDebug::LogWarning("the store's page was not opened");
    CustomPlayerPrefs::SetInt(RATE_GAME, 1);
}
