/*
 * Adds up reported events per achievement type and turns each target reached into coins and an
 * announcement. Only the totals are stored; waking derives the current levels from them. A
 * reported event changes its total and is checked against the current level; if that is reached,
 * it leaves a coin debt and an entry in the list of announcements. Both are stored but settled
 * separately: the debt after a short delay, the announcement by a routine that waits for a
 * suitable screen.
 */
#include "meta/AchievementsManager.h"

#include "game/Match.h"
#include "game/characters/CharacterBase.h"
#include "game/characters/Teams.h"
#include "game/fatalities/FatalityManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "sound/Sounds.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/CustomDebug.h"
#include "utils/Scheduler.h"
#include "utils/StringExtension.h"
#include "utils/UtilityFunctions.h"

REGISTER(AchievementConfig)
REGISTER(AchievementsManager)

Event<AchievementType, int> AchievementsManager::OnEventRegistered;

static constexpr const char *GAME_EVENTS = "game_events_data", *OWED_COINS = "owed_award_coins",
                            *UNANNOUNCED = "untold_awards";

// ------------------------------------------------------------------------------------------- one achievement

std::string DescribeAward(const std::string& textKey, int target) {
    const std::string text = LocalisationManager::LocalizedStringOrSource(textKey);
    const std::string times = LocalisationManager::LocalizedStringOrSource(target == 1 ? "time" : "times");
    return Replaced(Replaced(text, "{targetValue}", StringExtension::GroupDigits(target)), "{times}", times);
}

const AchievementLevel* AchievementConfig::At(int level) const {
    // Null stands for "no such level": for -1, for an index past the end and for a config without
    // levels. The callers below each turn it into their own fallback.
    return hasLevels && level >= 0 && level < int(levels.size()) ? &levels[std::size_t(level)] : nullptr;
}

std::string AchievementConfig::GetName(int level) const {
    const std::string text = LocalisationManager::LocalizedStringOrSource(name);
    if (!hasLevels) return text;
    // Numerals count from 1, so level 0 gives "I". With three levels, -1 gives "III", the last
    // one.
    return text + " " + UtilityFunctions::ToRoman(level < 0 ? int(levels.size()) : level + 1);
}

std::string AchievementConfig::GetDescription(int level) const {
    const AchievementLevel* one = At(level < 0 ? int(levels.size()) - 1 : level);
    return one ? DescribeAward(description, one->Value)
               : LocalisationManager::LocalizedStringOrSource(description);
}

std::string AchievementConfig::GetSprite(int level) const {
    const AchievementLevel* one = At(level < 0 ? int(levels.size()) - 1 : level);
    return one ? one->Image : image;
}
int AchievementConfig::GetCoins(int level) const {
    // Unlike in the texts above, -1 isn't mapped to the last level: nothing is left to earn, so it
    // yields 0.
    if (!hasLevels) return coins;
    const AchievementLevel* one = At(level);
    return one ? one->Coins : 0;
}
int AchievementConfig::GetTargetValue(int level) const {
    const AchievementLevel* one = At(level);
    return one ? one->Value : 0;
}

// Relies on levels sorted by ascending Value, as the first target above the total wins. With
// targets 10, 50 and 100, a total of 10 gives level 1, as 10 itself is reached, and 100 gives -1.
int AchievementConfig::CalculateLevel(int total) const {
    if (!hasLevels) return 0;
    for (int i = 0; i < int(levels.size()); ++i)
        if (levels[std::size_t(i)].Value > total) return i;
    return -1;
}
bool AchievementConfig::TryGetAchievement(int total, int level) const {
    // Level -1 has no entry, so a finished achievement can't be reached again. One without levels
    // succeeds on every call, whatever the total.
    const AchievementLevel* one = At(level);
    return !hasLevels || (one && total >= one->Value);
}

// ------------------------------------------------------------------------------------------ all achievements

void AchievementsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    for (const GameEventData& one : CustomPlayerPrefs::GetObjectValue<GameEventsData>(GAME_EVENTS).Data)
        valuesMap[one.AchievementType] = std::max(one.Value, 0);
    for (const Ref<AchievementConfig>& config : achievementConfigs) {
        const AchievementType type = config->AchievementType();
        if (ConfigOf(type) != config)
            CustomDebug::LogWarning(Format("Achievement {0} has multiple configs", type));
        // With several configs for a type, later ones overwrite the level, so it ends up matching
        // the config that ConfigOf returns.
        levelsMap[type] = config->CalculateLevel(valuesMap.Get(type));
    }
    won = CustomPlayerPrefs::GetObjectValue<decltype(won)>(UNANNOUNCED);
    PayOwedCoins();
}

void AchievementsManager::OnEnable() {
    StartRoutine(AnnounceAchievements());
    Subscribe(CharacterBase::OnHurt, [this](CharacterBase* victim, float points) {
        Ref<Match> match = victim->GetLevel();
        if (match->AreAwardsEarned() && match->teams.IsSecondTeamCharacter(victim))
            RegisterEvent(AchievementType::Damage, int(points));
    });
    Subscribe(FatalityManager::OnFatalityShown, [this](bool isBrutality) {
        RegisterEvent(isBrutality ? AchievementType::Brutality : AchievementType::Fatality, 1);
    });
}

void AchievementsManager::OnDisable() {
    // Doesn't wait for the delay set in Claim. If the delayed call still comes after this payment,
    // it finds no debt and does nothing.
    PayOwedCoins();
}

void AchievementsManager::Store() const {
    GameEventsData data;
    for (const auto& [type, value] : valuesMap) data.Data.push_back({type, value});
    CustomPlayerPrefs::SetObjectValue(GAME_EVENTS, data);
}

// If a type has several configs, the last one counts.
Ref<AchievementConfig> AchievementsManager::ConfigOf(AchievementType type) const {
    Ref<AchievementConfig> found;
    for (const Ref<AchievementConfig>& config : achievementConfigs)
        if (config->AchievementType() == type) found = config;
    return found;
}

void AchievementsManager::RegisterEvent(AchievementType type, int value) {
    OnEventRegistered(type, value);
    int& total = valuesMap[type];
    // The sum is formed in 64 bits, so it can't overflow before it is clamped: 2147483647 plus 5
    // stays 2147483647. A negative value can't take the total below 0.
    total = int(std::clamp<long long>((long long)(total) + value, 0, std::numeric_limits<int>::max()));
    // Stored before the config is looked up, so totals of types without one are kept as well.
    Store();
    Ref<AchievementConfig> config = ConfigOf(type);
    if (!config) return;
    int& level = levelsMap[type];
    if (!config->TryGetAchievement(total, level)) return;
    // level refers into the map and changes on the next line, but Claim needs the one just
    // reached. Of three levels, reaching 0 leads to 1 and reaching 2 leads to -1. Without levels
    // it stays 0, so the reward can be won again.
    const int reached = level;
    if (config->HasLevels()) level = config->IsLastLevel(reached) ? -1 : reached + 1;
    Claim(*config, reached);
}

// Pays the coins after a short delay. Until then they are stored as owed, together with the new total, so
// that they aren't lost if the game ends.
void AchievementsManager::Claim(const AchievementConfig& config, int level) {
    const int coins = RewardsManager::ScaleReward(config.GetCoins(level));
    // Adds to the debt, as another achievement may be reached within the delay: 50 owed and 20 new
    // make 70. The first delayed call pays all of it, the second finds 0.
    CustomPlayerPrefs::SetInt(OWED_COINS, CustomPlayerPrefs::GetCount(OWED_COINS) + coins, true);
    Later(this, REWARD_CLAIM_DELAY, [this] { PayOwedCoins(); });
    won.push_back({config.GetName(level), config.GetSprite(level), coins, config.GetDescription(level)});
    CustomPlayerPrefs::SetObjectValue(UNANNOUNCED, won);
}

// True if achievements may be announced now: not on the versus screen, and during a match only once its
// result is shown.
static bool CanAnnounce() {
    Ref<PopupManager> popups = PopupManager::InstanceIfExist();
    Ref<ScreenManager> screens = ScreenManager::InstanceIfExist();
    if (!popups || popups->IsPopupActive(PopupType::AchievementsReward) || !screens ||
        screens->IsOnTop(GUIScreenType::Versus))
        return false;
    return !Match::Running() || popups->IsPopupActive(PopupType::Result);
}

Routine AchievementsManager::AnnounceAchievements() {
    constexpr float SECONDS_BEFORE_POPUP = 0.6f;
    for (;;) {
        co_await Until([this] { return !won.empty() && CanAnnounce(); });
        co_await Seconds(SECONDS_BEFORE_POPUP);
        // A popup or a match may have started during the pause. The entries then stay in the list
        // for the next round.
        if (!CanAnnounce()) continue;
        IAchievementRewardView::Show(std::exchange(won, {}));
        // Stores the emptied list, or the same achievements would be announced again after a
        // restart.
        CustomPlayerPrefs::SetObjectValue(UNANNOUNCED, won);
    }
}

void IAchievementRewardView::Show(const std::vector<AchievementRewardViewData>& won) {
    AchievementRewardViewData all = won.front();
    // The first entry lends its name, image and text, while the coins are those of all: 50, 20 and
    // 30 show as 100, with 2 more mentioned in the text. The list must not be empty.
    all.Coins = 0;
    for (const AchievementRewardViewData& one : won) all.Coins += one.Coins;
    if (won.size() > 1)
        all.Description = FormatTexts(LocalisationManager::LocalizedStringOrSource("ui.award.more"),
                                      {all.Description, ToText(won.size() - 1)});
    Ref<PopupManager> popups = PopupManager::InstanceIfExist();
    if (!popups) return;
    const Ref<BaseKestrevPopup> below = popups->ActivePopup();
    Ref<BaseKestrevPopup> popup = popups->ShowPopup(PopupType::AchievementsReward);
    popups->SetActivePopup(below);  // the back key still goes to the popup below
    auto* view = dynamic_cast<IAchievementRewardView*>(popup.Get());
    if (!view) return;
    view->Init(all);
    Sounds::PlayAudioWithKey("achievement_received");
}

void AchievementsManager::PayOwedCoins() {
    const int owed = CustomPlayerPrefs::GetCount(OWED_COINS);
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    if (owed == 0 || !profile) return;
    // Cleared before the coins are added, so a second call can't pay the same debt again.
    CustomPlayerPrefs::SetInt(OWED_COINS, 0);
    profile->AddCoins(owed, true);
}

std::vector<AchievementViewData> AchievementsManager::GetAchievementsViewData() const {
    std::vector<AchievementViewData> views;
    for (const Ref<AchievementConfig>& config : achievementConfigs) {
        const int level = levelsMap.Get(config->AchievementType());
        views.push_back({config->GetName(level), config->GetDescription(level), config->GetSprite(level),
                         config->HasLevels(), config->GetTargetValue(level),
                         valuesMap.Get(config->AchievementType()),
                         RewardsManager::ScaleReward(config->GetCoins(level))});
    }
    return views;
}
