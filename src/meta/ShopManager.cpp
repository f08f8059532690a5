/*
 * Keeps the player's progress with each shop entry in the preferences and answers queries about
 * the catalogue. The keys contain the entry's shopItemID, so a changed ID loses its purchase,
 * timed lock and upgrade level. An unlock runs from OpenCharacter through OpenShopItem, which
 * stores it, to the analytics. The character queries start from AvailableCharacters and build a
 * new list on each call, so they always see the current state.
 */
#include "meta/ShopManager.h"

#include "game/WeaponType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/StatisticsManager.h"
#include "sound/Sounds.h"
#include "utils/StringExtension.h"

REGISTER(ShopItem)
REGISTER(ShopItemCharacter)
REGISTER(ShopManager)

static const std::string LOCKED_CHARACTER = "locked_character",
                         CHARACTER_UPGRADE_LEVEL = "character_upgrade_level", UNLOCKED = "_unlocked",
                         LANGUAGE_NUMBER = "language_number";

// -------------------------------------------------------------------------------------------------- an entry

// Reads the same key as StatisticsManager::IsCharacterUnlocked: a character that was won in the campaign
// counts as bought.
bool ShopItem::Bought() const {
    return CustomPlayerPrefs::GetBool(shopItemID + UNLOCKED);
}
void ShopItem::WritePurchaseToPrefs() {
    CustomPlayerPrefs::SetBool(shopItemID + UNLOCKED, true);
}
void ShopItem::OpenShopItem(bool isPlayHappySound) {
    WritePurchaseToPrefs();
    if (isPlayHappySound) Sounds::PlayAudioWithKey("roulette_win");
}

bool ShopItemCharacter::IsEnoughMatchesForUnlock() const {
    return StatisticsManager::Instance()->MatchesCount() >= matchesForUnlock;
}
// Being reserved as a gift or reward, or locked by ads, rules a character out whatever the match
// count. The price and an earlier purchase aren't looked at here; callers test those themselves.
bool ShopItemCharacter::CanBuyInShop() const {
    return !isDailySpecialGift && !isVideoSpecialGift && !isMultiplayerWinsGift &&
           !isLegendaryTournamentReward && !isInviteReward && !isUnavailableInShop &&
           !lockedByAdsInfo.isLockedByAds && IsEnoughMatchesForUnlock();
}
::BuyState ShopItemCharacter::BuyState() const {
    // Only the combined state is resolved, into the condition that is still open: the matches
    // first, then Instagram once enough have been played.
    if (buyState != ::BuyState::MatchesCountAndInstagram) return buyState;
    return IsEnoughMatchesForUnlock() ? ::BuyState::OnlyInstagram : ::BuyState::MatchesCount;
}

bool ShopItemCharacter::IsTimeEnded() const {
    return CustomPlayerPrefs::GetInt(LOCKED_CHARACTER + ShopItemID()) != 0;
}
void ShopItemCharacter::SetIsTimeEnded(bool isEnded) {
    // Once the timed lock has opened, it can't be closed again.
    if (isEnded) CustomPlayerPrefs::SetInt(LOCKED_CHARACTER + ShopItemID(), 1);
}

int ShopItemCharacter::UpgradeLevel() const {
    return CustomPlayerPrefs::GetInt(CHARACTER_UPGRADE_LEVEL + ShopItemID());
}
void ShopItemCharacter::SetUpgradeLevel(int level) {
    if (IsUpgradeAvailable()) CustomPlayerPrefs::SetInt(CHARACTER_UPGRADE_LEVEL + ShopItemID(), level);
}
// Skips the IsUpgradeAvailable test of SetUpgradeLevel, so a level can be reset even where it
// can't be set.
void ShopItemCharacter::ClearCharacterLevel() {
    CustomPlayerPrefs::SetInt(CHARACTER_UPGRADE_LEVEL + ShopItemID(), 0);
}
UpgradeInfo ShopItemCharacter::GetUpgradeInfo(int level) const {
    for (const UpgradeInfo& info : upgradeInfo)
        if (info.upgradeLevel == level) return info;
    // An unknown level gives a default entry, not an error.
    return {};
}

// An upgrade can replace the character, so the same entry may return another type after its level
// changes. Use ShopItemID to identify an entry over time. Without an upgrade the first of infos
// counts, and None if there are none.
CharacterNameType ShopItemCharacter::CurrentCharacter() const {
    const UpgradeInfo upgrade = CharacterUpgradeInfo();
    if (upgrade.upgradeLevel > 0) return upgrade.characterNameType;
    return infos.empty() ? ::CharacterNameType::None : infos.front().characterNameType;
}

// With isPurchasedCharacter false the character is unlocked all the same, but without the sound,
// the analytics event and the count of unlocked characters.
void ShopItemCharacter::OpenCharacter(bool isPurchasedCharacter, bool, const std::string& unlockType) {
    OpenShopItem(isPurchasedCharacter);
    if (isPurchasedCharacter) SendUnlockAnalytics(unlockType);
}

void ShopItemCharacter::SendUnlockAnalytics(const std::string& unlockType) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    AnalyticsParameters parameters = profile->DictionaryWithMinutesInGame();
    parameters["content_class"] = "character";
    // Takes the first of infos rather than CurrentCharacter, so the reported name stays the same
    // when the character is upgraded.
    parameters["content_type"] =
        infos.empty() ? "" : StringExtension::PascalToSnakeCase(ToText(infos.front().characterNameType));
    parameters["unlock_type"] = unlockType;
    StatisticsManager::SendFirebaseGdAnalytics("unlock_content", parameters);
    profile->CountUnlockedCharacter();
}

// An entry with the ID "abc" and a stored level of 2 reports as "abc_U2" while an upgrade applies,
// otherwise as plain "abc".
std::string ShopItemCharacter::GetAnalyticsKey() const {
    if (CharacterUpgradeInfo().upgradeLevel <= 0) return ShopItemID();
    return Format("{0}_U{1}", ShopItemID(), UpgradeLevel());
}

// --------------------------------------------------------------------------------------------- the catalogue

static ShopManager::Characters Filtered(ShopManager::Characters characters,
                                        const std::function<bool(const ShopItemCharacter&)>& test) {
    // The list was passed by value, so erasing from it leaves the caller's list untouched.
    std::erase_if(characters, [&](const Ref<ShopItemCharacter>& one) { return !test(*one); });
    return characters;
}

ShopManager::Characters ShopManager::AvailableCharacters() const {
    Characters characters;
    // Entries that aren't characters fail the cast and are left out; the others keep their order.
    for (const Ref<ShopItem>& item : AvailableInApps())
        if (Ref<ShopItemCharacter> character = item.As<ShopItemCharacter>()) characters.push_back(character);
    return characters;
}
ShopManager::Characters ShopManager::UnlockedCharacters() const {
    return Filtered(AvailableCharacters(), [](const auto& one) { return one.Availible(); });
}
ShopManager::Characters ShopManager::AvailableForMissionsCharacters() const {
    return Filtered(AvailableCharacters(), [](const auto& one) { return one.AvailableForMissions(); });
}
ShopManager::Characters ShopManager::BoughtCharacters() const {
    return Filtered(AvailableCharacters(), [](const auto& one) { return one.Bought(); });
}
ShopManager::Characters ShopManager::DefaultCharacters() const {
    return Filtered(AvailableCharacters(), [](const auto& one) { return one.defaultCharacter; });
}

// Returns null for an unknown ID, which callers have to check, and the first match if an ID occurs
// twice.
Ref<ShopItemCharacter> ShopManager::GetShopItemCharacter(const std::string& shopItemID) const {
    const Characters found =
        Filtered(AvailableCharacters(), [&](const auto& one) { return one.ShopItemID() == shopItemID; });
    return found.empty() ? nullptr : found.front();
}

// Lists each weapon once, in the order in which the unlocked characters first bring it. Every
// entry of infos counts here, not just the current character.
std::vector<WeaponType> ShopManager::AvailableWeapons() const {
    std::vector<WeaponType> weapons;
    Ref<ObjectsSpawner> spawner = LevelsManager::Instance()->ObjectsSpawner();
    for (const Ref<ShopItemCharacter>& item : UnlockedCharacters())
        for (const ShopItemCharacterInfo& info : item->infos) {
            const WeaponType weapon = spawner->FirstWeaponOf(info.characterNameType);
            if (weapon != WeaponType::None &&
                std::find(weapons.begin(), weapons.end(), weapon) == weapons.end())
                weapons.push_back(weapon);
        }
    return weapons;
}

// Adding additionalCoins lets a caller ask about coins not yet paid: with 900 in hand and 200 to
// come, a character for 1000 counts as affordable. Premium characters are left out.
bool ShopManager::IsCoinsEnoughForPurchase(int additionalCoins) const {
    const int coins = StatisticsManager::Instance()->Coins() + additionalCoins;
    return !Filtered(AvailableCharacters(), [coins](const auto& one) {
                return !one.Bought() && !one.isPremium && one.CanBuyInShop() && one.priceCoins <= coins;
            }).empty();
}

int ShopManager::UserLanguageNumber() const {
    return CustomPlayerPrefs::GetInt(LANGUAGE_NUMBER);
}
void ShopManager::SetUserLanguageNumber(int number) {
    // 0 means that no number has been chosen. The first other number stays, and later calls change
    // nothing.
    if (UserLanguageNumber() == 0) CustomPlayerPrefs::SetInt(LANGUAGE_NUMBER, number);
}
