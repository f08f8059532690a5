#pragma once
// Decides which proposals are due: a character to try, the free chest, a rating, What's New, and the game
// mode that the menu's mode button offers. The menu displays them. Prices and times are set in
// assets/blueprints/managers/ProposalManager.json.

#include "framework/storage/Stored.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/toolkit/GUITimer.h"
#include "utils/SingletonSceneBehaviour.h"

class ShopItemCharacter;
enum class GameType : int;

ENUM(ProposalMenuType, None = 0, TryNew = 1, FreeCoins = 4, Gift = 5, NextChest = 7, FreeChest = 9,
     SuperGift = 11, SocialSubscribe = 12)
ENUM(ProposalResultType, None = 0, Rate = 1, Video = 2, Chest = 3)

// One of the game modes that the mode button in the menu offers in turn.
struct ModeButtonInfo {
    GameType mode{};
    std::string iconName;      // name of an image in assets/ui/pieces
    std::string modeTitleKey;  // localisation key
    RECORD(ModeButtonInfo, mode, iconName, modeTitleKey)
};

class ProposalManager : public SingletonSceneBehaviour<ProposalManager> {
public:
    FIELDS(ProposalManager, SingletonSceneBehaviour<ProposalManager>, priceMoreAmmo, priceMoreAmmoInGems,
           weaponMoreAmmo, missesRemovedOnCoins, missesRemovedOnVideo, priceMoreTime, priceMoreTimeInGems,
           secondsMoreTime, priceMoreLife, priceMoreLifeInGems, percentMoreLife,
           shotsCountAfterMoreLifeWithIndividualHitting, minProbabilityAfterMoreLife,
           maxProbabilityAfterMoreLife, priceMoreLifeTournament, priceMoreLifeTournamentInGems,
           percentMoreLifeTournament, priceForSecondFatalityChanseInGems, gemsForSaveTournamentPrice,
           minutesBetweenFreeVideo, minutesBetweenTryCharacter, matchesBetweenTryCharacter,
           minMatchesForTryCharacter, matchesBetweenGeneratedTryCharacter, priceForTryCharacter,
           priceForTryCharacterGems, minMatchesForFreeChest, freeChestTimerDurations, freeChestJumpDelay,
           secondsBeforeFirstGift, giftCharacter, minSessionsSocialSubscribe, matchNumberSocialSubscribe,
           minutesToChangeMode, modeButtonInfos, proposalsMenuPriority, isWhatsNewAvailable)
    static inline Event<> OnCurrentModeButtonIndexChanged;

    // --- After a match. GetProposalResult carries out CurrentProposalResult: it opens the store page for a
    // rating, or calls back with true if the caller should show a video.
    void GetProposalResult(const std::function<void(bool)>& callback);
    ProposalResultType CurrentProposalResult = ProposalResultType::None;

    // --- In the menu
    void GenerateProposalMenu(bool needUpdateMenuProposals = true);  // chooses TryCharacter and a proposal
    ProposalMenuType CurrentProposalMenu() const { return currentProposalMenu; }
    bool ProposalMenuConditionByType(ProposalMenuType type) const;
    bool IsFreeCoinsAvailable() const { return false; }
    bool IsSocialSubscribeAvailable() const;
    bool IsRateUsForcedAvailable() const;  // true if What's New hasn't been shown for this version
    bool IsWhatsNewDue() const;            // What's New is about to open; the rest of the menu waits for it
    bool IsRatingDue() const;              // after some wins in a row, if the game has a page in a store
    bool IsNeedShowInvitePopup = false;    // true until the loader screen is hidden

    // --- A character to try. The player keeps it until they try the next one.
    bool IsTryCharacterAvailable() const;
    Ref<ShopItemCharacter> TryCharacter() const { return tryCharacter; }  // the character on offer, or null
    Ref<ShopItemCharacter> BuyCharacter() const { return buyCharacter; }  // the character on trial, or null
    void SpendCoinsForTryCharacter();                                     // the caller checks the balance
    void ResetBuyCharacter();
    void TryCharacterAnswered();  // restarts the wait for the next offer
    int PriceForTryCharacter() const { return priceForTryCharacter; }

    // --- The free chest
    bool HasFreeChests() const;  // true once the player has played enough matches
    bool IsFreeChestAvailable() const;
    void TakeFreeChest(int coins);
    GUITimer& FreeChestTimer() { return freeChestTimer; }

    // --- The menu's mode button, which offers another game mode from time to time. Its timer starts when the
    // first mode is set.
    int CurrentModeButtonIndex() const { return CustomPlayerPrefs::GetInt(MODE_BUTTON_INDEX, NO_MODE); }
    ModeButtonInfo CurrentModeButtonInfo() const;
    std::vector<GameType> ModesCombinedInMultipleModesButton() const;
    void SetModeForMultipleModesButton(int index);
    void SetNextModeForMultipleModesButton();
    GUITimer& ModeButtonTimer() { return modeButtonTimer; }

    // --- Not used by the game yet. Offers during a match, with prices in coins or gems.
    int priceMoreAmmo = 0, priceMoreAmmoInGems = 0, weaponMoreAmmo = 0;
    int missesRemovedOnCoins = 2, missesRemovedOnVideo = 3;
    int priceMoreTime = 0, priceMoreTimeInGems = 0, secondsMoreTime = 0;
    int priceMoreLife = 0, priceMoreLifeInGems = 0, percentMoreLife = 0;
    int shotsCountAfterMoreLifeWithIndividualHitting = 0;
    float minProbabilityAfterMoreLife = 0, maxProbabilityAfterMoreLife = 0;
    int priceMoreLifeTournament = 0, priceMoreLifeTournamentInGems = 0, percentMoreLifeTournament = 0;
    int priceForSecondFatalityChanseInGems = 0, gemsForSaveTournamentPrice = 0;

    // --- Stored dates and counts of the last proposals
    STORED(DateTime, DateTime, LastRate, "last_rate", DateTime::Now() - TimeSpan::FromDays(10))
    STORED(String, std::string, ForcedRateGame, "forced_rate_game", "")  // version whose What's New was shown
    STORED(DateTime, DateTime, LastModeButtonChangeDate, "last_mode_button_change_date", DateTime(1970, 1, 1))
    STORED(DateTime, DateTime, LastTryCharacter, "last_try_character", DateTime())
    STORED(Int, int, LastTryCharacterMatches, "last_try_character_matches", 0)
    STORED(Int, int, LastTryCharacterGenMatches, "last_try_character_gen_matches", 0)
    STORED(String, std::string, LastTryCharacterId, "last_try_character_id", "")
    STORED(String, std::string, LastButOneTryCharacterId, "last_but_one_try_character_id", "")
    STORED(DateTime, DateTime, LastFreeChestTimerStart, "last_free_chest_timer_start", DateTime())

    void LoaderScreen_OnLoaderHide();  // shows What's New if it is due

    void OnWake() override;
    void OnEnable() override;
    void OnStart() override;
    void OnFrame() override;

    // --- Not used by the game yet.
    bool IsFreeVideoAvalaible() const;
    bool IsRewardVideoShowing() const { return isRewardVideoShowing; }
    void GenerateProposalResult() { CurrentProposalResult = ProposalResultType::Video; }
    Ref<ShopItemCharacter> GiftCharacter() const { return giftCharacter; }
    STORED(Int, int, SuperGiftNumber, "super_gift_number", 0)
    bool IsBuyCharacterAvalaible() const;  // true if the character on trial was played last
    void SpendGemsForTryCharacter();
    bool IsAvalaibleMoreAmmo() const { return IsMatchRunning(); }
    bool IsAvalaibleMoreTime() const { return IsMatchRunning(); }
    bool IsAvalaibleMoreLife() const { return IsMatchRunning(); }
    bool IsAvalaibleSecondFatalityChanse() const { return IsMatchRunning(); }
    bool IsOnVideoFinishEventSubscribed() const { return videoFinish.IsConnected(); }
    void SetIsOnVideoFinishEventSubscribed(bool isSubscribed);  // until the next video ends
    void ShowVideoForSaveTournametResult(const std::function<void(bool)>& callback);
    STORED(DateTime, DateTime, LastFreeCoins, "last_free_coins", DateTime())
    STORED(DateTime, DateTime, LastFreeChestAccelerator, "last_free_chest_accelerator", DateTime())

private:
    static constexpr const char* MODE_BUTTON_INDEX = "current_mode_button_index";
    static constexpr int NO_MODE = std::numeric_limits<int>::min();

    static bool IsMatchRunning();
    void StartFreeChestTimer();
    void CatchUpModeButton();
    bool CanModeChange() const { return !modeButtonInfos.empty() && minutesToChangeMode > 0; }
    void ChooseTryCharacter();
    void LendTryCharacter();

    int minutesBetweenFreeVideo = 0;

    int minutesBetweenTryCharacter = 0, matchesBetweenTryCharacter = 0, minMatchesForTryCharacter = 0;
    int matchesBetweenGeneratedTryCharacter = 0;
    int priceForTryCharacter = 0, priceForTryCharacterGems = 0;  // coins, gems

    int minMatchesForFreeChest = 0;
    std::vector<int> freeChestTimerDurations;  // seconds from each chest to the next; the last value repeats
    float freeChestJumpDelay = 0;

    int secondsBeforeFirstGift = 0;
    Ref<ShopItemCharacter> giftCharacter;
    int minSessionsSocialSubscribe = 0, matchNumberSocialSubscribe = 0;  // matches are counted per day
    int minutesToChangeMode = 0;
    std::vector<ModeButtonInfo> modeButtonInfos;
    std::vector<ProposalMenuType> proposalsMenuPriority;  // the first one available is offered
    bool isWhatsNewAvailable = false;

    DateTime lastFreeVideo;
    Ref<ShopItemCharacter> tryCharacter, buyCharacter;
    ProposalMenuType currentProposalMenu = ProposalMenuType::None;
    GUITimer freeChestTimer, modeButtonTimer;
    DateTime lastFrame;
    Connection videoFinish;
    bool isRewardVideoShowing = false;
};
