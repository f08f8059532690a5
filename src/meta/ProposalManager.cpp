/*
 * Picks what the menu proposes to the player, lends characters on trial, runs the wait for the
 * free chest and turns the mode button to its next game mode. GenerateProposalMenu walks
 * proposalsMenuPriority and keeps the first type whose condition holds. Dates and counts that must
 * survive a restart are stored; OnStart sets up the two timers from them and OnFrame then drives
 * the timers. After a match, CurrentProposalResult holds the choice until GetProposalResult
 * consumes it.
 */
#include "meta/ProposalManager.h"

#include "engine/core/Random.h"
#include "game/characters/CharactersDatabase.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/RateMeManager.h"
#include "meta/ShopManager.h"
#include "meta/StatisticsManager.h"
#include "services/device/Promotions.h"
#include "services/device/Reachability.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "utils/StringExtension.h"
#include "utils/TargetSettings.h"

REGISTER(ProposalManager)

static double MinutesSince(DateTime date) {
    return StatisticsManager::Since(date).TotalMinutes();
}

bool ProposalManager::IsMatchRunning() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    return levels && levels->CurrentLevel();
}

// ------------------------------------------------------------------------------------------------ life cycle

void ProposalManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    // Without this start value the first OnFrame would measure from a default date and run both
    // timers out at once.
    lastFrame = DateTime::UtcNow();
    lastFreeVideo = DateTime::Now() - TimeSpan::FromDays(10);
    IsNeedShowInvitePopup = true;
}

void ProposalManager::OnEnable() {
    Subscribe(CustomAdvertisingManager::OnAdShow, [this](AdModule module) {
        if (module == AdModule::RewardedVideo) isRewardVideoShowing = true;
    });
    Subscribe(CustomAdvertisingManager::OnAdHide, [this](AdModule module, AdActionResultType) {
        if (module == AdModule::RewardedVideo) isRewardVideoShowing = false;
    });
    Subscribe(modeButtonTimer.OnTimerChanged, [this](int seconds) {
        // SetNextModeForMultipleModesButton refills the timer, which keeps the cycle going. With
        // minutesToChangeMode at 0 the refilled timer would have no time on it, hence the check.
        if (seconds <= 0 && CanModeChange()) SetNextModeForMultipleModesButton();
    });
}

void ProposalManager::OnStart() {
    StartFreeChestTimer();
    ZQPromoFetchManager::Initialize();
    CatchUpModeButton();
}

// Measures time with the system clock, as no frames run while the game is minimised or the machine sleeps.
void ProposalManager::OnFrame() {
    const DateTime now = DateTime::UtcNow();
    // The exchange moves lastFrame on in the same step, so no span is counted twice. If the clock
    // is set back by an hour, this frame counts 0 seconds instead of -3600, and the next one
    // measures from the new time.
    const float passed = std::max(0.f, float((now - std::exchange(lastFrame, now)).TotalSeconds()));
    freeChestTimer.UpdateTimer(passed);
    modeButtonTimer.UpdateTimer(passed);
}

// Shows What's New, but not to a new player.
void ProposalManager::LoaderScreen_OnLoaderHide() {
    // Must be read first, as it depends on both ForcedRateGame and IsNeedShowInvitePopup, which
    // are changed below.
    const bool isShown = IsWhatsNewDue();
    if (isShown) PopupManager::Instance()->ShowPopup(PopupType::WhatsNew);
    // A player in the first session gets the version stored without seeing the popup, so it
    // doesn't appear in the second session either. If an older player's popup was held back, for
    // example by another screen on top, nothing is stored and the next start can show it.
    if (isShown || StatisticsManager::Instance()->TotalSessionCount() <= 1)
        SetForcedRateGame(TargetSettings::VersionName());
    IsNeedShowInvitePopup = false;
}
bool ProposalManager::IsWhatsNewDue() const {
    return IsNeedShowInvitePopup && IsRateUsForcedAvailable() &&
           StatisticsManager::Instance()->TotalSessionCount() > 1 &&
           ScreenManager::Instance()->IsOnTop(GUIScreenType::MenuKestrev);
}
bool ProposalManager::IsRateUsForcedAvailable() const {
    // Tests for a different version, not a newer one, so going back to an older version makes
    // What's New available again.
    return isWhatsNewAvailable && ForcedRateGame() != TargetSettings::VersionName();
}

// --------------------------------------------------------------------------------------------- after a match

bool ProposalManager::IsFreeVideoAvalaible() const {
    return MinutesSince(lastFreeVideo) >= minutesBetweenFreeVideo;
}

// LastRate reads as ten days ago until a date is stored, so the day limit doesn't hold up a player
// who has none. The empty link test keeps the request away where there is no store page to open.
bool ProposalManager::IsRatingDue() const {
    constexpr int WINS = 15, IN_A_ROW = 3, DAYS_BETWEEN = 10;
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    return RateMeManager::Instance()->IsRateMeAvalaible() && !RateMeManager::ITunesLinkRateMe().empty() &&
           profile->WinsCount() >= WINS && profile->ConsecutiveWins() >= IN_A_ROW &&
           StatisticsManager::Since(LastRate()).TotalDays() >= DAYS_BETWEEN;
}

void ProposalManager::GetProposalResult(const std::function<void(bool)>& callback) {
    // Cleared before acting, so a second call does nothing. For None and Chest the callback isn't
    // called at all; a caller must not wait for it.
    const ProposalResultType taken = std::exchange(CurrentProposalResult, ProposalResultType::None);
    if (taken == ProposalResultType::Rate) {
        RateMeManager::Instance()->RateAppAction();
        callback(false);
    } else if (taken == ProposalResultType::Video) {
        // The wait for the next free video starts here, before the caller has shown this one.
        lastFreeVideo = DateTime::Now();
        callback(true);  // the caller shows the video
    }
}

void ProposalManager::SetIsOnVideoFinishEventSubscribed(bool isSubscribed) {
    // Dropping the old connection first means that repeated calls with true leave one handler.
    // That handler calls back with false, so it serves a single video.
    videoFinish.Disconnect();
    if (isSubscribed)
        videoFinish = CustomAdvertisingManager::OnVideoAdFinish.Connect(
            this, [this](bool) { SetIsOnVideoFinishEventSubscribed(false); });
}

void ProposalManager::ShowVideoForSaveTournametResult(const std::function<void(bool)>& callback) {
    CustomAdvertisingManager::Instance()->ShowVideo(callback, "Default");
}

// ----------------------------------------------------------------------------------------------- in the menu

void ProposalManager::GenerateProposalMenu(bool) {
    // Has to come before the loop, because the TryNew condition tests tryCharacter. The pick is
    // also stored as the last one offered, even if another proposal wins.
    ChooseTryCharacter();
    currentProposalMenu = ProposalMenuType::None;
    for (ProposalMenuType type : proposalsMenuPriority) {
        if (!ProposalMenuConditionByType(type)) continue;
        currentProposalMenu = type;
        return;
    }
}

bool ProposalManager::ProposalMenuConditionByType(ProposalMenuType type) const {
    switch (type) {
        case ProposalMenuType::TryNew:
            return IsTryCharacterAvailable();
        case ProposalMenuType::FreeChest:
            return IsFreeChestAvailable();
        case ProposalMenuType::SocialSubscribe:
            return IsSocialSubscribeAvailable();
        case ProposalMenuType::FreeCoins:
            return IsFreeCoinsAvailable();
        // Types without a case, such as Gift or NextChest, are never offered, even if
        // proposalsMenuPriority lists them.
        default:
            return false;
    }
}

// The day's match count must equal matchNumberSocialSubscribe exactly: with 3, the offer is gone
// after the fourth match. Following only one of the two networks doesn't end the offers.
bool ProposalManager::IsSocialSubscribeAvailable() const {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    return profile->TotalSessionCount() >= minSessionsSocialSubscribe &&
           profile->CountMatchesInDay() == matchNumberSocialSubscribe &&
           profile->DaysSinceLastSocialSubscribe() > 0 && ReachabilityHandler::IsReachable() &&
           !(profile->IsSubscribedToInstagram() && profile->IsSubscribedToTwitter());
}

// ---------------------------------------------------------------------------------------- a character to try

// Chooses the character on offer at random, but not the player's current one, nor one who is hired, and not
// one of the last two if there are others.
void ProposalManager::ChooseTryCharacter() {
    const Ref<StatisticsManager> profile = StatisticsManager::Instance();
    ShopManager::Characters candidates = ShopManager::Instance()->AvailableCharacters();
    std::erase_if(candidates, [profile](const auto& one) {
        return one->Availible() || !one->CanBuyInShop() || profile->IsHired(one->CurrentCharacter()) ||
               one->CurrentCharacter() == profile->LastCharacterNameType();
    });
    // If no candidate is left, the null keeps TryNew from being offered, and the stored IDs stay
    // as they were.
    tryCharacter = nullptr;
    if (candidates.empty()) return;

    ShopManager::Characters fresh = candidates;
    // With three candidates both recent ones go and one remains. With two, only the last one goes,
    // so the offers alternate. A single candidate that was also the last leaves this list empty,
    // and the pick falls back to all candidates.
    std::erase_if(fresh, [&](const auto& one) {
        return one->ShopItemID() == LastTryCharacterId() ||
               (candidates.size() > 2 && one->ShopItemID() == LastButOneTryCharacterId());
    });
    tryCharacter = Random().Element(fresh.empty() ? candidates : fresh);
    // The old last ID has to move down before the next line overwrites it.
    SetLastButOneTryCharacterId(LastTryCharacterId());
    SetLastTryCharacterId(tryCharacter->ShopItemID());
}

// The match gaps must be exceeded, not just reached: after an answer at match 20 with a gap of 5,
// match 25 is too early and match 26 is enough. TryCharacterAnswered sets both counts to the same
// value, so the larger of the two gaps decides.
bool ProposalManager::IsTryCharacterAvailable() const {
    const int matches = StatisticsManager::Instance()->MatchesCount();
    return tryCharacter && MinutesSince(LastTryCharacter()) >= minutesBetweenTryCharacter &&
           matches >= minMatchesForTryCharacter &&
           matches - LastTryCharacterMatches() > matchesBetweenTryCharacter &&
           matches - LastTryCharacterGenMatches() > matchesBetweenGeneratedTryCharacter;
}

void ProposalManager::SpendCoinsForTryCharacter() {
    // Nothing is charged when no character is on offer.
    if (!tryCharacter) return;
    StatisticsManager::Instance()->DecreaseCoins(
        priceForTryCharacter, "try_character",
        StringExtension::PascalToSnakeCase(ToText(tryCharacter->CurrentCharacter())));
    LendTryCharacter();
}
void ProposalManager::SpendGemsForTryCharacter() {
    if (!tryCharacter) return;
    StatisticsManager::Instance()->DecreaseGems(
        priceForTryCharacterGems, "try_character",
        StringExtension::PascalToSnakeCase(ToText(tryCharacter->CurrentCharacter())));
    LendTryCharacter();
}

void ProposalManager::LendTryCharacter() {
    TryCharacterAnswered();
    // Must come before IsTry is set. If the same character is lent twice in a row, the reverse
    // order would clear the flag just set.
    ResetBuyCharacter();
    buyCharacter = tryCharacter;
    buyCharacter->IsTry = true;
    Ref<LevelsManager> levels = LevelsManager::Instance();
    levels->FirstSelectedCharacter =
        levels->ObjectsSpawner()->CharactersDatabase()->GetCharacterByType(buyCharacter->CurrentCharacter());
    PopupManager::Instance()->ShowPopup(PopupType::TryCharacter);
}

void ProposalManager::TryCharacterAnswered() {
    const int matches = StatisticsManager::Instance()->MatchesCount();
    SetLastTryCharacter(DateTime::Now());
    SetLastTryCharacterMatches(matches);
    SetLastTryCharacterGenMatches(matches);
}

void ProposalManager::ResetBuyCharacter() {
    // The flag sits on the shop item itself, so it has to be cleared while the reference is still
    // held.
    if (buyCharacter) buyCharacter->IsTry = false;
    buyCharacter = nullptr;
}
bool ProposalManager::IsBuyCharacterAvalaible() const {
    return buyCharacter &&
           buyCharacter->CurrentCharacter() == StatisticsManager::Instance()->LastCharacterNameType();
}

// -------------------------------------------------------------------------------------------- the free chest

void ProposalManager::StartFreeChestTimer() {
    const std::size_t opened = std::size_t(StatisticsManager::Instance()->FreeChestsOpened());
    double left = 0;
    if (opened > 0 && !freeChestTimerDurations.empty()) {
        // With durations of 600 and 3600, the wait after the first chest is entry 0, 600 seconds.
        // After the second it is 3600, and after the fifth min(5, 2) - 1 still gives entry 1. The
        // check for an empty list keeps this index valid.
        const double whole = freeChestTimerDurations[std::min(opened, freeChestTimerDurations.size()) - 1];
        const DateTime now = DateTime::Now();
        // If the device's clock was ahead when the last chest was opened, the wait starts now. This is
        // stored, or each start of the game would restart the wait.
        if (LastFreeChestTimerStart() > now) SetLastFreeChestTimerStart(now);
        left = std::max(0.0, whole - (now - LastFreeChestTimerStart()).TotalSeconds());
    }
    freeChestTimer.InitializeTimer(left, true);
}

bool ProposalManager::HasFreeChests() const {
    return StatisticsManager::Instance()->MatchesCount() >= minMatchesForFreeChest;
}
// The timer can have run out while the chest is still withheld for lack of matches; for the first
// chest only the matches count.
bool ProposalManager::IsFreeChestAvailable() const {
    return int(freeChestTimer.TimerInSeconds()) == 0 && HasFreeChests();
}

void ProposalManager::TakeFreeChest(int coins) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    // This counter selects the next wait. It and the start time must be stored before
    // StartFreeChestTimer, which reads both.
    profile->SetFreeChestsOpened(profile->FreeChestsOpened() + 1);
    profile->SetOpenedChestsCount(profile->OpenedChestsCount() + 1);
    profile->AddCoins(coins);
    SetLastFreeChestTimerStart(DateTime::Now());
    StartFreeChestTimer();
}

// -------------------------------------------------------------------------------------- the mode button

void ProposalManager::CatchUpModeButton() {
    const int index = CurrentModeButtonIndex();
    if (index == NO_MODE || !CanModeChange()) return;
    const TimeSpan turn = TimeSpan::FromMinutes(minutesToChangeMode);
    // A stored date in the future counts as now, so the number of missed turns can't be negative.
    DateTime changed = std::min(LastModeButtonChangeDate(), DateTime::Now());
    // The division drops the unfinished turn. With turns of 30 minutes and a change 100 minutes
    // ago, 3 turns were missed, the change date moves to 10 minutes ago and the timer gets the
    // remaining 20 minutes.
    const std::int64_t missed = (DateTime::Now() - changed).Ticks() / turn.Ticks();
    changed = changed + TimeSpan(missed * turn.Ticks());

    CustomPlayerPrefs::Save();
    const std::int64_t count = std::int64_t(modeButtonInfos.size());
    // With 4 modes, index 2 and 3 missed turns, 5 % 4 gives 1. Adding count before the second
    // remainder brings a negative stored index into range: -1 becomes 3.
    CustomPlayerPrefs::SetInt(MODE_BUTTON_INDEX, int(((index + missed) % count + count) % count));
    SetLastModeButtonChangeDate(changed);
    modeButtonTimer.InitializeTimer((changed + turn - DateTime::Now()).TotalSeconds(), true);
}

// An index outside the list, such as NO_MODE or one stored when the list was longer, gives a
// default entry.
ModeButtonInfo ProposalManager::CurrentModeButtonInfo() const {
    const int index = CurrentModeButtonIndex();
    return index >= 0 && index < int(modeButtonInfos.size()) ? modeButtonInfos[std::size_t(index)]
                                                             : ModeButtonInfo();
}
std::vector<GameType> ProposalManager::ModesCombinedInMultipleModesButton() const {
    std::vector<GameType> modes;
    for (const ModeButtonInfo& info : modeButtonInfos) modes.push_back(info.mode);
    return modes;
}

void ProposalManager::SetModeForMultipleModesButton(int index) {
    CustomPlayerPrefs::SetInt(MODE_BUTTON_INDEX, index);
    // Raised after the index is stored, so that handlers which read CurrentModeButtonIndex get the
    // new mode.
    OnCurrentModeButtonIndexChanged();
    SetLastModeButtonChangeDate(DateTime::Now());
    modeButtonTimer.InitializeTimer(minutesToChangeMode * 60.0, CanModeChange());
    // The timer is refilled before this event is forced, as the handler from OnEnable advances the
    // mode on an event with 0 seconds or less.
    if (CanModeChange()) modeButtonTimer.ForceTimeChangeEvent();
}
void ProposalManager::SetNextModeForMultipleModesButton() {
    const int index = CurrentModeButtonIndex(), count = int(modeButtonInfos.size());
    // A negative index, as when no mode was set, starts at the first mode. Of 4 modes, 3 is
    // followed by 0, and an outdated 9 by 2. Taking the remainder before adding 1 keeps a huge
    // index from overflowing.
    if (count > 0) SetModeForMultipleModesButton(index < 0 ? 0 : (index % count + 1) % count);
}
