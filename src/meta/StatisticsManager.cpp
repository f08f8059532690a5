/*
 * Keeps the player's profile: money, campaign progress, match counts, characters, abilities,
 * settings and play time. Most values live in CustomPlayerPrefs under text keys, so getters read
 * the store and setters write it; many setters also raise a static event, set a user property or
 * report a milestone. The worlds' data are cached in memory and written back by StoreWorlds, while
 * the score and the mark that play time is counted from stay in memory. EnterWorld swaps the state
 * of a begun stage in and out of a stored table when the player changes worlds.
 */
#include "meta/StatisticsManager.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/ui/DebugGui.h"
#include "game/Match.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterAccessType.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/GameType.h"
#include "meta/MicroachievementsManager.h"
#include "meta/ShopManager.h"
#include "services/ads/InGameAbTestData.h"
#include "services/analytics/AnalyticsKeys.h"
#include "services/device/DeviceInfo.h"
#include "services/experiments/AbTestData.h"
#include "sound/Sounds.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/CustomGUI.h"

using AnalyticsKeys::UA;

REGISTER(StatisticsManager)

Event<int> StatisticsManager::OnCoinsChanged, StatisticsManager::OnGemsChanged,
    StatisticsManager::OnScoreChanged, StatisticsManager::OnMatchesCountChanged;
Event<> StatisticsManager::OnServerTimeUpdate;

namespace {
constexpr int COIN_STEP = 5;
constexpr const char* WAS_CHOSEN = "was_character_choose";  // key: characters played so far

struct UnclaimedRewardsData {
    std::vector<AbilityType> isNewAbilityTypes;
    RECORD(UnclaimedRewardsData, isNewAbilityTypes)
};

// A stage that the player has begun before going to another world.
struct BegunStage {
    // EnterWorld fills this struct by position, so the order of the members must match its
    // initialiser. The first four are all ints, and swapping two of them would still compile.
    int stage = 0, duel = 0, accessType = 0, fightersLeft = 0;
    CharacterNameType fighter{};
    bool hasPaidForAbilities = false;
    std::vector<AbilityType> abilities;
    Dictionary<AbilityType, int> usedAbilities;
    Dictionary<CharacterAccessType, CharacterNameType> hired;
    RECORD(BegunStage, stage, duel, accessType, fightersLeft, fighter, hasPaidForAbilities, abilities,
           usedAbilities, hired)
};
}  // namespace

void StatisticsManager::OnEnable() {
    Subscribe(CustomGUI::OnDebugGUI, &StatisticsManager::CustomGUI_OnDebugGUI);
    // A match reports the points just won, not a total, so they are added to the running score.
    Subscribe(Match::OnScored, [this](int points) { SetScore(score + points); });
    TryCheckServerTime();
}

void StatisticsManager::BeginSession() {
    countedUntil = Clock::RealTime();
    LocalisationManager::InstanceIfExist()->ChangeLanguage(CurrentLanguage());
    // Has to run before the session count is raised: a count of 0 is what marks a new player, and
    // SetIsNewUser keeps the first answer it is given.
    SetIsNewUser(TotalSessionCount() <= 0);
}

// --- Money

static int AddClamped(int a, long long b) {
    // The sum is made in 64 bits, so it can't wrap: 2147483647 + 5 stays at 2147483647, and 3 +
    // -10 gives 0.
    return int(std::clamp<long long>(a + b, 0, std::numeric_limits<int>::max()));
}

// Setting the amount that the player already has writes nothing and raises no event. A negative
// value is stored as 0, and listeners get the corrected value.
void StatisticsManager::SetCoins(int value) {
    if (value == Coins()) return;
    value = std::max(value, 0);
    CustomPlayerPrefs::SetInt("Coins", value, true);
    OnCoinsChanged(value);
}

void StatisticsManager::AddCoins(int value, bool) {
    // Integer division drops what doesn't fill a whole step: 13 coins are credited as 10, and 4 as
    // 0.
    const int credit = value / COIN_STEP * COIN_STEP;
    SetCoinsIncome(AddClamped(CoinsIncome(), credit));
    SetCoins(AddClamped(Coins(), credit));
    // Total earnings are reckoned as what was spent plus what is left, so this must come after
    // SetCoins.
    SetUserProperty("total_earnings_coins", ToText(AddClamped(SpentCoins(), Coins())));
}

// Doesn't test whether the player can afford it, so check the balance before calling. With 30
// coins and a value of 50 the balance stops at 0, but the full 50 goes into both spending totals
// and the event.
void StatisticsManager::DecreaseCoins(int value, const std::string& contentClass,
                                      const std::string& contentType) {
    SetCoins(Coins() - value);
    SetSpentCoins(AddClamped(SpentCoins(), value));
    SetUserProperty("total_spend_coins", ToText(SpentCoins()));
    SetCoinsSpend(AddClamped(CoinsSpend(), value));
    ReportSpending("gold", value, contentClass, contentType);
}

// Follows the same rules as SetCoins and also plays a sound. The early return keeps a call that
// changes nothing silent.
void StatisticsManager::SetGems(int value) {
    if (value == Gems()) return;
    value = std::max(value, 0);
    CustomPlayerPrefs::SetInt("Gems", value, true);
    OnGemsChanged(value);
    Sounds::PlayAudioWithKey("gems_changing");
}

// Unlike coins, gems are credited in full, without rounding to a step.
void StatisticsManager::AddGems(int value) {
    SetGems(AddClamped(Gems(), value));
    SetUserProperty("total_earnings_gems", ToText(AddClamped(SpentGems(), Gems())));
}

void StatisticsManager::DecreaseGems(int value, const std::string& contentClass,
                                     const std::string& contentType) {
    SetGems(Gems() - value);
    SetSpentGems(AddClamped(SpentGems(), value));
    SetUserProperty("total_spend_gems", ToText(SpentGems()));
    ReportSpending("gems", value, contentClass, contentType);
}

void StatisticsManager::ReportSpending(const char* currency, int amount, const std::string& contentClass,
                                       const std::string& contentType) const {
    AnalyticsParameters parameters = DictionaryWithMinutesInGame();
    parameters["currency_type"] = currency;
    parameters["currency_amount"] = ToText(amount);
    parameters["content_class"] = contentClass;
    // The type is optional: when it is empty, the parameter is left out rather than sent blank.
    if (!contentType.empty()) parameters["content_type"] = contentType;
    SendFirebaseGdAnalytics("spend_ingame_currency", parameters);
}

// --- Campaign

::WorldsData& StatisticsManager::Worlds() {
    // Loaded on first use and then kept. Callers get a reference to this live copy, so a change to
    // it is saved only when StoreWorlds runs.
    if (!worldsData) worldsData = CustomPlayerPrefs::GetObjectValue<::WorldsData>("worlds_data");
    return *worldsData;
}
// Takes the number of stages in each world. Adds models for worlds that the save doesn't know yet
// and, if progress was lost, rebuilds it from the separately stored counters.
void StatisticsManager::RepairWorldProgress(const std::vector<int>& stages) {
    std::vector<WorldModel>& worlds = Worlds().worlds;
    // Progress was lost if no world is open. After the first match, the tutorial's world doesn't count.
    const bool isLost = std::none_of(worlds.begin(), worlds.end(), [&](const WorldModel& world) {
        // For an empty list this test never runs and none_of gives true, so a save without worlds
        // counts as lost too.
        return world.isOpen && (&world != &worlds.front() || MatchesCount() == 0);
    });
    if (worlds.size() >= stages.size() && !isLost) return;
    // The list can only grow here, so progress in worlds beyond the given stages isn't cut off.
    worlds.resize(std::max(worlds.size(), stages.size()));
    // Rebuild lost progress: open all worlds up to the last one that the player has reached, and continue
    // that world at the stage played last.
    const int reached = std::max({WorldIndex(), LastPlayedWorld(), int(MatchesCount() > 0)});
    int stage = LastPlayedStage();  // counted through all worlds
    for (int i = 0; isLost && i < int(stages.size()) && i <= reached; ++i) {
        WorldModel& world = worlds[std::size_t(i)];
        const int count = stages[std::size_t(i)];
        world.isOpen = count > 0;  // a world without stages is still to come
        // With stages {1, 5, 8}, a reached world of 1 and a last stage of 4, world 0 takes off 1
        // and world 1 continues at index 3. The clamp keeps the index inside the world and gives 0
        // for a world without stages.
        if (i == reached) world.stageIndex = std::clamp(stage, 0, std::max(0, count - 1));
        stage -= count;
    }
    // An index already above 0 is left as it is.
    if (isLost && reached > 0 && WorldIndex() <= 0) SetWorldIndex(reached);
    StoreWorlds();
}
void StatisticsManager::StoreWorlds() {
    // Uses the cache directly, so Worlds() must have been called before. The methods here that
    // save worlds all do that first.
    CustomPlayerPrefs::SetObjectValue("worlds_data", *worldsData);
}

int StagesInfo::StageWinsCount(int stageIndex) const {
    // AddWinsCount grows the list on demand, so a stage past its end simply has no wins yet.
    return stageIndex >= 0 && stageIndex < int(winsCount.size()) ? winsCount[std::size_t(stageIndex)] : 0;
}

void StagesInfo::AddWinsCount(int stageIndex) {
    if (stageIndex < 0) return;
    // The gap is filled with zeros: a first win at index 3 turns an empty list into {0, 0, 0, 1}.
    if (winsCount.size() <= std::size_t(stageIndex)) winsCount.resize(std::size_t(stageIndex) + 1);
    int& wins = winsCount[std::size_t(stageIndex)];
    if (wins < std::numeric_limits<int>::max()) ++wins;
}

static WorldModel* ModelOf(::WorldsData& data, int index) {
    // Null for an index outside the list. The pointer leads into the vector, so don't hold it
    // across a resize.
    return index >= 0 && index < int(data.worlds.size()) ? &data.worlds[std::size_t(index)] : nullptr;
}

int StatisticsManager::GetWorldProgress(int worldIndex) {
    WorldModel* world = ModelOf(Worlds(), worldIndex);
    return world ? std::max(world->stageIndex, 0) : 0;
}
void StatisticsManager::SetWorldProgress(int worldIndex, int stageIndex) {
    // An unknown world is skipped without an error; the data are saved either way.
    if (WorldModel* world = ModelOf(Worlds(), worldIndex)) world->stageIndex = stageIndex;
    StoreWorlds();
}
bool StatisticsManager::IsWorldOpen(int worldIndex) {
    WorldModel* world = ModelOf(Worlds(), worldIndex);
    return world && world->isOpen;
}
void StatisticsManager::OpenWorld(int worldIndex) {
    if (WorldModel* world = ModelOf(Worlds(), worldIndex)) world->isOpen = true;
    StoreWorlds();
}
void StatisticsManager::ResetWorldStagesProgress() {
    for (WorldModel& world : Worlds().worlds) world.stageIndex = 0;
    StoreWorlds();
}

// False if the stored data are damaged, or were saved by a build with more fighters.
static bool IsFighter(CharacterNameType stored) {
    const std::vector<CharacterNameType> all = AllOf<CharacterNameType>();
    return stored != CharacterNameType::None && std::find(all.begin(), all.end(), stored) != all.end();
}

// The active fighter is only stored when another one replaces him.
Dictionary<CharacterAccessType, CharacterNameType> StatisticsManager::HiredFighters() const {
    auto hired = CustomPlayerPrefs::GetObjectValue<Dictionary<CharacterAccessType, CharacterNameType>>(
        "hired_fighters");
    // Drops a stored entry for either card if it doesn't name a current fighter, so that a bad
    // number isn't passed on as a hired one.
    for (const auto card : {CharacterAccessType::Ad, CharacterAccessType::Paid})
        if (!IsFighter(hired.Get(card))) hired.Remove(card);
    const auto access = CharacterAccessType(LastSelectedCharacterAccessType());
    // Puts the active fighter over the stored entry for his card, so the result is complete
    // although he isn't stored there himself.
    if (access > CharacterAccessType::Free) hired[access] = LastCharacterNameType();
    return hired;
}
void StatisticsManager::SetHiredFighters(const Dictionary<CharacterAccessType, CharacterNameType>& fighters) {
    CustomPlayerPrefs::SetObjectValue("hired_fighters", fighters);
}
bool StatisticsManager::IsHired(CharacterNameType type) const {
    return std::ranges::any_of(HiredFighters(), [type](const auto& one) { return one.second == type; });
}

// Saves the state of the stage begun in the world being left, then loads the one kept for the new
// world, or a blank one. Everything about the old world has to be read before the setters below
// run, because they overwrite the values it is read from.
void StatisticsManager::EnterWorld(int worldIndex) {
    const int last = LastPlayedWorld();
    if (worldIndex == last) return;
    auto begun = CustomPlayerPrefs::GetObjectValue<Dictionary<int, BegunStage>>("begun_stages");
    BegunStage next = begun.Get(worldIndex);
    // A saved state is good for one stage only. If it was saved at stage 2 and the world now
    // stands at 3, it is replaced with a blank one.
    if (next.stage != GetWorldProgress(worldIndex)) next = {};
    begun.Remove(worldIndex);
    // Both entries go: the new world's becomes the live state, and the old world's must not linger
    // if there is nothing to save this time.
    begun.Remove(last);
    // A stage is worth saving once a duel is behind the player, a fighter is hired or abilities
    // are paid for.
    if (LastPlayedLevel() > 0 || !HiredFighters().IsEmpty() || HasPaidForAbilities())
        begun[last] = {GetWorldProgress(last),    LastPlayedLevel(),       LastSelectedCharacterAccessType(),
                       ArchersLeftAlive(),        LastCharacterNameType(), HasPaidForAbilities(),
                       SelectedPlayerAbilities(), UsedPlayerAbilities(),   HiredFighters()};
    CustomPlayerPrefs::SetObjectValue("begun_stages", begun);
    SetLastPlayedWorld(worldIndex);
    SetLastPlayedLevel(next.duel);
    SetLastSelectedCharacterAccessType(next.accessType);
    SetArchersLeftAlive(next.fightersLeft);
    // A blank state names no fighter, and then the one in use stays.
    if (next.fighter != CharacterNameType::None) SetLastCharacterNameType(next.fighter);
    SetHasPaidForAbilities(next.hasPaidForAbilities);
    SetSelectedPlayerAbilities(next.abilities);
    SetUsedPlayerAbilities(next.usedAbilities);
    SetHiredFighters(next.hired);
}

void StatisticsManager::RegisterWin(int stageIndex) {
    ::StagesInfo info = StagesInfo();
    info.AddWinsCount(stageIndex);
    CustomPlayerPrefs::SetObjectValue("stages_info", info);
}

// Clears the duel, the hired fighters and the payment for abilities. The stage reached in each
// world and the states kept by EnterWorld are untouched.
void StatisticsManager::ResetLevelsProgress() {
    SetLastPlayedLevel(0);
    SetLastSelectedCharacterAccessType(-1);
    SetHiredFighters({});
    SetHasPaidForAbilities(false);
}

// --- Matches

static bool IsAmong(UA::Milestones milestones, int count) {
    return std::find(milestones.begin(), milestones.end(), count) != milestones.end();
}
void StatisticsManager::SendMilestone(const std::string& prefix, int count, UA::Milestones milestones) {
    // Only an exact match counts, so a count that jumps from 4 to 6 doesn't report a milestone at
    // 5.
    if (!IsAmong(milestones, count)) return;
    SendAdjustGdAnalytics(prefix + ToText(count));
    SendFirebaseGdAnalytics(prefix + ToText(count));
}

int StatisticsManager::HighScore(GameType type) const {
    if (type == GameType::Zombies) return HighScoreZombies();
    // Every type other than Zombies and AppleShoot gets the bird score.
    return type == GameType::AppleShoot ? HighScoreFruitsSmashed() : HighScoreBirdsKilled();
}

void StatisticsManager::SetScore(int value) {
    // Held in memory only. Listeners are told even if the value is the same as before.
    score = value;
    OnScoreChanged(score);
}

void StatisticsManager::SetMatchesCount(int value) {
    CustomPlayerPrefs::SetInt("matches_count", value, true);
    SetUserProperty("matches_count", ToText(value));
    // Two lists are checked: a hit in this one goes to attribution only, a hit in the next one to
    // both services.
    if (IsAmong(UA::MATCHES_COUNT_EVENT_NUMBERS, value))
        SendAdjustGdAnalytics(UA::MATCHES_COUNT_PREFIX + ToText(value));
    SendMilestone(UA::MatchCountPrefix, value, UA::MatchCountNumbers);
    // Comes last, so listeners that read the count find the new one in the store.
    OnMatchesCountChanged(value);
}

// Every write also moves the date of the last win to now, even one that merely corrects the count.
void StatisticsManager::SetWinsCount(int value) {
    CustomPlayerPrefs::SetInt("wins_count", value);
    SetLastWinDate(DateTime::Now());
}

void StatisticsManager::SetCountMatchesInDay(int value) {
    const DateTime now = DateTime::Now();
    // The given value is used only if the last match was today; otherwise the day starts again at
    // 1. If yesterday ended with 7, a call with 8 stores 1. The old date must be read here, before
    // the next line replaces it.
    CustomPlayerPrefs::SetInt("count_matches_in_day", LastMatchesInDay().Date() == now.Date() ? value : 1);
    SetLastMatchesInDay(now);
}

// --- Cast and abilities

static CharacterNameType StoredCharacter(const char* key, CharacterNameType fallback) {
    const auto stored = CharacterNameType(CustomPlayerPrefs::GetInt(key));
    // A number that names no current fighter, or None, gives the fallback.
    return IsFighter(stored) ? stored : fallback;
}

CharacterNameType StatisticsManager::OwnFighter() const {
    return StoredCharacter("own_star", CharacterNameType::None);
}
void StatisticsManager::SetOwnFighter(CharacterNameType value) {
    CustomPlayerPrefs::SetInt("own_star", int(value));
}

CharacterNameType StatisticsManager::LastCharacterNameType() const {
    return StoredCharacter("last_character_name_type", CharacterNameType::RobinHood);
}
void StatisticsManager::SetLastCharacterNameType(CharacterNameType value) {
    CustomPlayerPrefs::SetInt("last_character_name_type", int(value));
    auto chosen = CustomPlayerPrefs::GetObjectValue<std::vector<CharacterNameType>>(WAS_CHOSEN);
    // The list holds each character once, so its size is the number of different ones played.
    // Returning here keeps a repeated choice from reporting the same milestone again.
    if (std::find(chosen.begin(), chosen.end(), value) != chosen.end()) return;
    chosen.push_back(value);
    CustomPlayerPrefs::SetObjectValue(WAS_CHOSEN, chosen);
    SendMilestone(UA::ChooseElementPrefix, int(chosen.size()), UA::ChooseElementNumbers);
}

// Counts the character on every call, even if he is unlocked already, so test IsCharacterUnlocked
// first where that can happen.
void StatisticsManager::SetUnlockCharacter(CharacterNameType type) {
    CustomPlayerPrefs::SetBool(ToText(type) + "_unlocked", true, true);
    CountUnlockedCharacter();
}
void StatisticsManager::UnlockAsNewcomer(CharacterNameType type) {
    // An owned character must not be marked as new or counted a second time.
    if (IsCharacterUnlocked(type)) return;
    SetIsNewcomer(type, true);
    SetUnlockCharacter(type);
}
bool StatisticsManager::IsNewcomer(CharacterNameType type) const {
    return CustomPlayerPrefs::GetBool(ToText(type) + "_new");
}
void StatisticsManager::SetIsNewcomer(CharacterNameType type, bool isNew) {
    CustomPlayerPrefs::SetBool(ToText(type) + "_new", isNew);
}
void StatisticsManager::CountUnlockedCharacter() {
    SendMilestone(UA::UnlockElementPrefix, UnlockCharactersCount(), UA::UnlockElementNumbers);
    SetUnlockCharactersCount(UnlockCharactersCount() + 1);
    // The award goes by the characters that are available for missions, including those owned from
    // the start, and not by the unlock counter.
    if (Ref<MicroachievementsManager> awards = MicroachievementsManager::InstanceIfExist())
        awards->CheckLevelAchievementReaching(MicroachievementType::Unite, OwnedCharacterCount());
}
int StatisticsManager::OwnedCharacterCount() const {
    return int(ShopManager::Instance()->AvailableForMissionsCharacters().size());
}
// Takes back the flag only: the level, the newcomer mark and the unlock counter stay.
void StatisticsManager::SetLockCharacter(CharacterNameType type) {
    CustomPlayerPrefs::SetBool(ToText(type) + "_unlocked", false, true);
}
bool StatisticsManager::IsCharacterUnlocked(CharacterNameType type) const {
    return CustomPlayerPrefs::GetBool(ToText(type) + "_unlocked");
}
void StatisticsManager::SetCharcterProgress(CharacterNameType type, int value) {
    CustomPlayerPrefs::SetInt(ToText(type) + "_level", value, true);
}
int StatisticsManager::GetCharacterProgress(CharacterNameType type) const {
    return CustomPlayerPrefs::GetInt(ToText(type) + "_level");
}

// Characters and abilities build their keys the same way, from the type's text and a suffix. A
// character and an ability with the same text would therefore share one flag and one level.
void StatisticsManager::SetUnlockAbility(AbilityType type) {
    CustomPlayerPrefs::SetBool(ToText(type) + "_unlocked", true, true);
}
bool StatisticsManager::IsUnlockedAbility(AbilityType type) const {
    return CustomPlayerPrefs::GetBool(ToText(type) + "_unlocked");
}
void StatisticsManager::SetAbilityProgress(AbilityType type, int value) {
    CustomPlayerPrefs::SetInt(ToText(type) + "_level", value, true);
}
int StatisticsManager::GetAbilityProgress(AbilityType type) const {
    return CustomPlayerPrefs::GetInt(ToText(type) + "_level");
}

std::vector<AbilityType> StatisticsManager::GetNewAbilities() const {
    return CustomPlayerPrefs::GetObjectValue<UnclaimedRewardsData>("unclaimed_reward_data").isNewAbilityTypes;
}
void StatisticsManager::SetAbilityIsNewStatus(AbilityType type, bool isNew) {
    UnclaimedRewardsData data{GetNewAbilities()};
    const auto known = std::find(data.isNewAbilityTypes.begin(), data.isNewAbilityTypes.end(), type);
    // An ability is listed at most once: marking a listed one as new, or clearing one that isn't
    // listed, leaves the list as it was.
    if (isNew && known == data.isNewAbilityTypes.end()) data.isNewAbilityTypes.push_back(type);
    if (!isNew && known != data.isNewAbilityTypes.end()) data.isNewAbilityTypes.erase(known);
    CustomPlayerPrefs::SetObjectValue("unclaimed_reward_data", data);
}

// Keyed by the number of the ability, not its text, so renumbering AbilityType would hand the
// stored views to other abilities.
static Dictionary<int, int> SkillVideoViews() {
    return CustomPlayerPrefs::GetObjectValue<Dictionary<int, int>>("player_skill_video_views");
}
int StatisticsManager::GetVideosCountForAbility(AbilityType type) const {
    return SkillVideoViews().Get(int(type));
}
void StatisticsManager::AddViewForRewardedAbility(AbilityType type) {
    Dictionary<int, int> views = SkillVideoViews();
    ++views[int(type)];
    CustomPlayerPrefs::SetObjectValue("player_skill_video_views", views);
}

Dictionary<AbilityType, int> StatisticsManager::UsedPlayerAbilities() const {
    return CustomPlayerPrefs::GetObjectValue<Dictionary<AbilityType, int>>("used_abilities");
}
void StatisticsManager::SetUsedPlayerAbilities(const Dictionary<AbilityType, int>& counts) {
    CustomPlayerPrefs::SetObjectValue("used_abilities", counts);
}
std::vector<AbilityType> StatisticsManager::SelectedPlayerAbilities() const {
    return CustomPlayerPrefs::GetObjectValue<std::vector<AbilityType>>("selected_abilities");
}
void StatisticsManager::SetSelectedPlayerAbilities(const std::vector<AbilityType>& abilities) {
    CustomPlayerPrefs::SetObjectValue("selected_abilities", abilities);
}
void StatisticsManager::SetTotalUpgrades(int value) {
    CustomPlayerPrefs::SetInt("total_ability_upgrades", value);
    SendMilestone(UA::Skills_UpgradePrefix, value, UA::Skills_UpgradeNumbers);
}

// --- Sessions and settings

void StatisticsManager::SetOpenedChestsCount(int value) {
    CustomPlayerPrefs::SetCount("opened_chets", value);
    MicroachievementsManager::Instance()->CheckLevelAchievementReaching(MicroachievementType::ComeBack,
                                                                        value);
}
void StatisticsManager::SetTotalSessionCount(int value) {
    if (value == TotalSessionCount()) return;
    CustomPlayerPrefs::SetInt("TotalSeesionCount", value);
    SetUserProperty("sessions_count", ToText(value));
}
void StatisticsManager::SetIsNewUser(bool value) {
    if (!CustomPlayerPrefs::HasKey("is_new_user")) CustomPlayerPrefs::SetBool("is_new_user", value);
}
std::optional<bool> StatisticsManager::IsTutorialEnabled() const {
    // Empty means that the choice was never stored, which is different from a stored false.
    if (!CustomPlayerPrefs::HasKey("tutorial_enabled")) return {};
    return CustomPlayerPrefs::GetBool("tutorial_enabled");
}
DeviceLanguage StatisticsManager::CurrentLanguage() const {
    const auto stored =
        DeviceLanguage(CustomPlayerPrefs::GetInt("language_type", int(DeviceLanguage::Unknown)));
    // The first call stores the device's language, so a later change on the device has no effect.
    // If the device reports Unknown, the next call asks it again.
    if (stored != DeviceLanguage::Unknown) return stored;
    const DeviceLanguage language = DeviceInfo::SystemLanguage();
    CustomPlayerPrefs::SetInt("language_type", int(language));
    return language;
}

const InGameAbTestDataKestrev& StatisticsManager::InGameAbTestData() {
    return AbTestData<InGameAbTestDataKestrev>();
}

void StatisticsManager::SkipNextInterstitials() {
    // Replaces what is left of an earlier allowance rather than adding to it.
    SkipNextInsterstitialAds = InGameAbTestData().NumberOfSkippedInterstitialsAfterRewarded();
}

// --- Dates

// Play time since the stored total was last updated. Measured in real time: changing the device's date has no
// effect.
TimeSpan StatisticsManager::GameTime() const {
    // While the game is paused countedUntil is infinity, the difference is minus infinity, and the
    // maximum turns that into 0.
    return TimeSpan::FromSeconds(std::max(0.0, Clock::RealTime() - countedUntil));
}
TimeSpan StatisticsManager::TotalGameTime() const {
    // The total is stored as a date that lies that far after DateTime(), so subtracting this
    // origin gives the time span back.
    return CustomPlayerPrefs::GetDateTime("total_game_time") - DateTime() + GameTime();
}
// Adds the play time since the last call to the stored total.
void StatisticsManager::CountGameTime() {
    // The total must be read before the mark moves; the other way round, the time since the last
    // call would be lost.
    const TimeSpan played = TotalGameTime();
    countedUntil = Clock::RealTime();
    CustomPlayerPrefs::SetDateTime("total_game_time", DateTime() + played);
}
void StatisticsManager::OnAppPause(bool isPaused) {
    // Runs on pausing and on coming back. With the mark at 100 s, a pause at 160 s stores 60 s
    // more; the return at 500 s adds nothing and moves the mark from infinity to 500 s.
    CountGameTime();
    if (isPaused) countedUntil = std::numeric_limits<double>::infinity();  // stops counting while minimised
}
void StatisticsManager::OnDestroy() {
    SingletonSceneBehaviour::OnDestroy();
    CountGameTime();
}

DateTime StatisticsManager::FirstLaunchTime() const {
    // Reading the date also sets it: the first call stores the current time, and later calls
    // return that.
    if (!CustomPlayerPrefs::HasKey("first_launch_time"))
        CustomPlayerPrefs::SetDateTime("first_launch_time", DateTime::Now());
    return CustomPlayerPrefs::GetDateTime("first_launch_time");
}
void StatisticsManager::SetLastRoulettePlayedDay(DateTime value) {
    // Needs at least a whole day since the last stored date. A call 14 hours later, or with an
    // earlier date, changes nothing and keeps the list of characters already played.
    if ((value - LastRoulettePlayedDay()).TotalDays() < 1) return;
    CustomPlayerPrefs::SetDateTime("last_roulette_played_day", value);
    SetRoulettePlayedCharacters({});
}

// --- Other

bool StatisticsManager::IsNeedShowJollivenAnnouncer() const {
    // Both limits must be met: the match count has to be above the minimum, and a full step past
    // the match of the last showing. If the step were 10 and the last showing at match 20, the
    // next could come at match 30.
    return !IsJollivenButtonClicked() && MatchesCount() > minMatchesToShowJollivenAnnouncer &&
           MatchesCount() - LastMatchShowedJollivenAnnouncer() >= matchesCountStepToShowJollivenAnnouncer;
}

void StatisticsManager::CustomGUI_OnDebugGUI() {
    constexpr float WIDTH = 200, HEIGHT = 100;
    const Vector2 corner = Host::ScreenSize() - Vector2(WIDTH, HEIGHT);
    // Goes straight to SetCoins, so these coins don't count as income and no earnings property is
    // sent.
    if (DebugGui::Button(corner.x, corner.y, WIDTH, HEIGHT, "Coins + 1000")) SetCoins(Coins() + 1000);
}
