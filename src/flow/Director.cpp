/*
 * Gathers the settings of a match from the profile, the campaign and the player's choices, and
 * runs the waits around a match as coroutines. CurrentSettings fills in what all kinds of match
 * share, then one of three branches adds the teams and the place. The offers go through Offer,
 * which owns the pause from showing the popup until it hides. CountDown and BeforeResult wait in
 * the same way, frame by frame, but don't pause the game themselves.
 */
#include "flow/Director.h"

#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/world/LocationsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/ShopManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"

// The first weapon of each character that the player owns, and of the selected character, even if that one is
// only hired.
static std::vector<WeaponType> WeaponsOfCast() {
    std::vector<WeaponType> weapons = ShopManager::Instance()->AvailableWeapons();
    const Ref<Character>& own = LevelsManager::Instance()->FirstSelectedCharacter;
    // Checks for an empty list first, since front() needs an element. Nothing here removes
    // duplicates, so a weapon that is already in the list can appear twice.
    if (own && !own->AvailableWeapons().empty()) weapons.push_back(own->AvailableWeapons().front());
    return weapons;
}

static bool IsMisteryBoxDue() {
    constexpr int SECONDS_BETWEEN = 200;
    return StatisticsManager::Instance()->SecondsSinceLastMisteryBox() >= SECONDS_BETWEEN &&
           CustomAdvertisingManager::CanShowVideo();
}

MatchSettings Director::CurrentSettings() {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    Ref<StagesManager> campaign = StagesManager::Instance();
    const GameType type = GameManager::Instance()->CurrentGameType;
    const bool isAgainstComputer = type == GameType::VSComputer;

    MatchSettings matchSettings;
    // References into matchSettings: the first side is the player's, the second the opponents'.
    auto& [own, others] = matchSettings.sides;
    own.damage = campaign->DamageOverride();
    others.damage = campaign->EnemyDamageOverride();
    Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
    for (const Ref<AbilitySettingsBase>& one : abilities->AbilitySettings())
        own.abilities[one->AbilityType] = abilities->GetAbilityLevel(one->AbilityType);
    // For example, 7 wins and 3 matches against humans give 10.
    matchSettings.matchesForFloor = profile->WinsCount() + profile->MatchesCountVSHuman();
    const bool isFirstFruit = type == GameType::AppleShoot && profile->FruitsSmashed() == 0;
    // Aiming is taught in the very first match if it is against the computer, and in AppleShoot
    // until a fruit has been smashed.
    matchSettings.isAimTaught = (isAgainstComputer && profile->MatchesCount() == 0) || isFirstFruit;
    matchSettings.isBrutal = campaign->CurrentCharacterAccessType() == CharacterAccessType::Paid;
    matchSettings.isCampaign = campaign->IsActive;
    matchSettings.hasNextDuel = campaign->IsActive && isAgainstComputer && campaign->HasNextLevel();
    // Tested before the campaign, so a game for points takes its place and counts from here even
    // while a campaign is active. Only Zombies uses the chosen team size; the other types have one
    // character.
    if (IsForPoints(type)) {
        own.count = type == GameType::Zombies ? LevelsManager::Instance()->FirstSelectedCount : 1;
        others.count = 1;
        matchSettings.place = LevelsManager::Instance()->SelectedPlace;
        matchSettings.record = profile->HighScore(type);
        matchSettings.weapons = WeaponsOfCast();
        matchSettings.hasMisteryBox = IsMisteryBoxDue();
    } else if (campaign->IsActive) {
        // Called last, so the campaign gets the shared settings already filled in.
        campaign->SetUpMatch(matchSettings);
    } else {
        Ref<LevelsManager> levels = LevelsManager::Instance();
        own.count = levels->FirstSelectedCount;
        others.count = levels->SecondSelectedCount;
        matchSettings.place = levels->SelectedPlace;
        // Only VSHuman replaces a missing place here; other types pass None on.
        if (type == GameType::VSHuman && matchSettings.place == LocationType::None)
            matchSettings.place = LocationsManager::Instance()->ChooseOther();  // avoids the last two places
    }
    return matchSettings;
}

std::optional<ComputerAim> Director::AimOfComputer(int shotsBefore) {
    Ref<StagesManager> campaign = StagesManager::Instance();
    Ref<LevelConfiguration> duel = campaign->IsActive ? campaign->LevelConfig() : nullptr;
    // Empty outside a campaign, or when the campaign has no configuration for the level: there are
    // no values to aim with then.
    if (!duel) return {};
    const float hitProbability = campaign->EnemyAccuracyOverride(shotsBefore);
    return ComputerAim{hitProbability, duel->EnemyWeaponActivate()};
}

void Director::UseOpponentsAbility() {
    AbilitiesManager::Instance()->ActivateEnemyAbility();
}

IGameScreen* Director::GameScreen() const {
    return ScreenManager::Instance()->GameScreen();
}

// An offer of this kind needs a video to pay with and a campaign duel against the computer.
static bool CanOffer() {
    return CustomAdvertisingManager::CanShowVideo() && StagesManager::Instance()->IsActive &&
           GameManager::Instance()->CurrentGameType == GameType::VSComputer;
}

// Shows an offer, and pauses the game until the player has answered it. If the game is already paused, waits
// for that to end first.
static Routine Offer(PopupType type, std::string event = "") {
    while (GameTime::IsPaused()) co_await NextFrame();
    Ref<BaseKestrevPopup> offer = PopupManager::Instance()->ShowPopup(type);
    // Without a popup, nothing could end the pause, so the game isn't paused and no event is sent.
    if (!offer) co_return;
    if (!event.empty()) StatisticsManager::SendFirebaseGdAnalytics(event);
    GameTime::SetIsPaused(true);
    while (offer && !offer->IsHiding()) co_await NextFrame();
    GameTime::SetIsPaused(false);
}

Routine Director::OfferResurrection(Level& match) {
    Ref<StagesManager> campaign = StagesManager::Instance();
    if (!CanOffer() || campaign->IsResurrectionUsed || !TutorialManager::Instance()->IsAllTutorialsComplete())
        co_return;
    // If all opponents have fallen too, the revived team meets one of them: a stored 0 would mean all.
    campaign->SetEnemyArchersLeftAlive(std::max(1, int(match.teams.AliveSecondCharacters().size())));
    // The number of opponents is stored before this, so it is in place whenever the player
    // answers: 3 alive stay 3, and 0 becomes 1.
    co_await Offer(PopupType::Resurrection, "squad_resurrection_show");
}

Routine Director::OfferSecondChance(Level&) {
    if (CanOffer()) co_await Offer(PopupType::SecondChance, "fatality_retry_show");
}

Routine Director::OfferMisteryBox(Level&) {
    // Restarts the 200 seconds that IsMisteryBoxDue checks, whether or not the popup then appears.
    StatisticsManager::Instance()->SetLastMisteryBox(DateTime::Now());
    co_await Offer(PopupType::MisteryBoxReward);
}

Routine Director::OfferZombieRevive(Level&) {
    // CanOffer would be wrong here: it demands a VSComputer game.
    co_await Offer(PopupType::ZombieRevive);
}

Routine Director::CountDown() {
    // If the popup can't be shown, the match goes on at once.
    if (Ref<BaseKestrevPopup> countdown = PopupManager::Instance()->ShowPopup(PopupType::Timer))
        while (countdown && !countdown->IsHiding()) co_await NextFrame();
}

// Shows an ad. The result waits until it has closed, and until the game isn't paused any more.
Routine Director::BeforeResult(Level& match) {
    // Shared with the callback, which may run during ShowInterstitial or many frames later, and so
    // can't rely on a local variable of this routine.
    auto isAdvertOver = std::make_shared<bool>(false);
    if (Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist())
        ads->ShowInterstitial(match.IsFirstTeamWin ? "AfterWin" : "AfterLose",
                              [isAdvertOver] { *isAdvertOver = true; });
    else
        *isAdvertOver = true;
    while (!*isAdvertOver || GameTime::IsPaused()) co_await NextFrame();
}
