#pragma once
// The catalogue of characters, for missions and for the character to try: prices, which ones the player owns,
// and the weapons that come with them. It lists the same characters as CharactersDatabase; one that was
// unlocked anywhere in the game counts as bought here.

#include "engine/scene/Resources.h"
#include "game/abilities/BuyState.h"
#include "game/characters/CharacterNameType.h"
#include "utils/SingletonSceneBehaviour.h"

enum class WeaponType : int;

// An entry of the catalogue.
class ShopItem : public Component {
public:
    FIELDS(ShopItem, Component, shopItemID, reward, displayedName, displayedRewardObject, background)
    const std::string& ShopItemID() const { return shopItemID; }
    int Reward() const { return reward; }
    const std::string& DisplayedName() const { return displayedName; }
    Ref<SceneObject> DisplayedRewardObject() const { return displayedRewardObject; }
    const std::string& Background() const { return background; }

    bool Bought() const;
    void OpenShopItem(bool isPlayHappySound);

protected:
    virtual void WritePurchaseToPrefs();

private:
    std::string shopItemID;
    int reward = 0;
    std::string displayedName, background;
    Ref<SceneObject> displayedRewardObject;
};

struct ShopItemCharacterInfo {
    ::CharacterNameType characterNameType = ::CharacterNameType::None;
    std::string localizedName, localizedDescription, localizedWeaponDescription;  // localisation keys
    RECORD(ShopItemCharacterInfo, characterNameType, localizedName, localizedDescription,
           localizedWeaponDescription)
};
struct UpgradeInfo {
    int upgradeLevel = 0;
    ::CharacterNameType characterNameType = ::CharacterNameType::None;
    int priceGems = 0;
    RECORD(UpgradeInfo, upgradeLevel, characterNameType, priceGems)
};
struct LockedByAdsInfo {
    bool isLockedByAds = false;
    int totalAdsCount = 0, adsChainLenght = 0, timeBetweenFirstAndLastChainItem = 0, waitingTime = 0;
    RECORD(LockedByAdsInfo, isLockedByAds, totalAdsCount, adsChainLenght, timeBetweenFirstAndLastChainItem,
           waitingTime)
};

class ShopItemCharacter : public ShopItem {
public:
    FIELDS(ShopItemCharacter, ShopItem, infos, defaultCharacter, priceCoins, isPremium, isDailySpecialGift,
           isVideoSpecialGift, isWithoutRoulette, isMultiplayerWinsGift, isLegendaryTournamentReward,
           isInviteReward, isUnavailableInShop, isEventGift, isLockedByTimer, isAvailableOnlyInChallenges,
           matchesForUnlock, buyState, lockedByAdsInfo, upgradeInfo)

    std::vector<ShopItemCharacterInfo> infos;
    bool defaultCharacter = false;  // owned from the start
    int priceCoins = 500;
    // Other ways to get the character.
    bool isPremium = false, isDailySpecialGift = false, isVideoSpecialGift = false, isWithoutRoulette = false,
         isMultiplayerWinsGift = false, isLegendaryTournamentReward = false, isInviteReward = false,
         isUnavailableInShop = false, isEventGift = false, isLockedByTimer = false,
         isAvailableOnlyInChallenges = false;
    int matchesForUnlock = 0;
    LockedByAdsInfo lockedByAdsInfo;
    std::vector<UpgradeInfo> upgradeInfo;
    bool IsTry = false;  // lent to the player (see ProposalManager)

    bool Availible() const { return AvailableForMissions() || IsTry; }
    bool AvailableForMissions() const { return Bought() || defaultCharacter; }
    bool CanBuyInShop() const;
    bool IsEnoughMatchesForUnlock() const;
    ::BuyState BuyState() const;

    int UpgradeLevel() const;
    UpgradeInfo GetUpgradeInfo(int level) const;  // all zero when there is none
    UpgradeInfo CharacterUpgradeInfo() const { return GetUpgradeInfo(UpgradeLevel()); }
    ::CharacterNameType CurrentCharacter() const;  // at the current upgrade level

    // --- Not used by the game yet.
    void OpenCharacter(bool isPurchasedCharacter, bool isSavingCharacter, const std::string& unlockType);
    void SendUnlockAnalytics(const std::string& unlockType);
    bool IsTimeEnded() const;  // the character's timed lock has opened
    void SetIsTimeEnded(bool isEnded);
    void SetUpgradeLevel(int level);  // ignored at the highest level
    void UpgradeCharacterLevel(int levelAddition) { SetUpgradeLevel(UpgradeLevel() + levelAddition); }
    void ClearCharacterLevel();
    UpgradeInfo NextLevelCharacterUpgradeInfo() const { return GetUpgradeInfo(UpgradeLevel() + 1); }
    bool IsUpgradeAvailable() const { return NextLevelCharacterUpgradeInfo().upgradeLevel != 0; }
    std::string GetAnalyticsKey() const;  // "archer_01_U2"

private:
    ::BuyState buyState = ::BuyState::None;
};

class ShopManager : public SingletonSceneBehaviour<ShopManager> {
public:
    FIELDS(ShopManager, SingletonSceneBehaviour<ShopManager>, availibleInApps, testAvailibleInApps,
           isShopItemsSeparatedForABTests, easyCharacters, newCharacters)
    using Characters = std::vector<Ref<ShopItemCharacter>>;

    const std::vector<Ref<ShopItem>>& AvailableInApps() const {
        return isShopItemsSeparatedForABTests ? testAvailibleInApps : availibleInApps;
    }
    Characters AvailableCharacters() const;  // all in the catalogue
    Characters UnlockedCharacters() const;
    Characters AvailableForMissionsCharacters() const;
    std::vector<WeaponType> AvailableWeapons() const;  // the first weapon of each unlocked character

    // --- Not used by the game yet.
    const Characters& EasyCharacters() const { return easyCharacters; }
    const Characters& NewCharacters() const { return newCharacters; }
    Characters BoughtCharacters() const;
    Characters DefaultCharacters() const;
    Ref<ShopItemCharacter> GetShopItemCharacter(const std::string& shopItemID) const;
    bool IsCoinsEnoughForPurchase(int additionalCoins) const;
    int UserLanguageNumber() const;
    void SetUserLanguageNumber(int number);  // only the first call has an effect

private:
    std::vector<Ref<ShopItem>> availibleInApps, testAvailibleInApps;
    bool isShopItemsSeparatedForABTests = false;
    Characters easyCharacters, newCharacters;
};
