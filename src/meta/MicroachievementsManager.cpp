#include "meta/MicroachievementsManager.h"

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/UtilityFunctions.h"

REGISTER(MicroachievementsManager)

static int Within(long long value) {
    return int(std::clamp<long long>(value, 0, std::numeric_limits<int>::max()));
}

// ------------------------------------------------------------------------------------------------- one award

int MicroachievementInfo::AchievementLevel() const {
    int level = 0;
    for (int i = 0; i < int(targetValues.size()); ++i)
        if (currentValue >= targetValues[std::size_t(i)]) level = i;
    return level;
}
std::string MicroachievementInfo::CurrentSpriteName() const {
    const std::size_t level = std::size_t(AchievementLevel());
    return level < iconSpriteName.size() ? iconSpriteName[level] : "";
}
int MicroachievementInfo::CoinsAward() const {
    return isCollapsed ? Within((long long)(coinsAward)*LastRewardsCount()) : coinsAward;
}

std::string MicroachievementInfo::WithLevel(const std::string& text, int level) const {
    if (targetValues.empty()) return text;
    return text + " " + UtilityFunctions::ToRoman(level == 0 ? AchievementLevel() + 1 : level);
}
std::string MicroachievementInfo::Name(int level) const {
    return WithLevel(name, level);
}
std::string MicroachievementInfo::LocalisationName(int level) const {
    return WithLevel(LocalisationManager::LocalizedStringOrSource(localisationName), level);
}
std::string MicroachievementInfo::LeveledName(int level) const {
    return name + " " + UtilityFunctions::ToRoman(level + 1);
}
std::string MicroachievementInfo::LeveledDescription(int level) const {
    const std::string target = ToText(targetValues.at(std::size_t(level)));
    return Replaced(Replaced(description, "{targetValue}", target), "{times}", level == 0 ? "time" : "times");
}

void MicroachievementInfo::SaveAchievement(int reachedCount) {
    const CustomPlayerPrefs::Together stored;
    SetReachedValue(currentValue);
    if (!isRepeating) return SetReachedCount(1);
    if (isCollapsed) {
        const int min = minCollapsedReachedCountLimitation, max = maxCollapsedReachedCountLimitation;
        const bool isLimited = min != 0 || max != 0;
        SetLastRewardsCount(isLimited ? std::min(reachedCount, Random().Integer(min, max)) : reachedCount);
    }
    SetReachedCount(Within((long long)(reachedCount) + ReachedCount()));
}

void MicroachievementInfo::ClaimReward() {
    if (disableRewardClaim) return;
    const CustomPlayerPrefs::Together stored;
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    if (CoinsAward() > 0) profile->AddCoins(CoinsAward(), false);
    if (gemsAward > 0) profile->AddGems(gemsAward);
    if (isCollapsed) SetLastRewardsCount(0);
}

// ------------------------------------------------------------------------------------------------ all awards

// By somebody who could not have arranged it with his opponent.
static bool IsEarnedNow() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    Ref<Level> match = levels ? levels->CurrentLevel() : nullptr;
    if (!match) return true;
    Ref<Character> acting = match->ActiveTeamCharacterAny();
    return match->GameType() != GameType::VSHuman && (!acting || acting->IsPlayedHere());
}

void MicroachievementsManager::CheckLevelAchievementReaching(MicroachievementType type, int value,
                                                             CharacterNameType restoredCharacter) {
    if (!IsEarnedNow()) return;
    const auto found = std::find_if(achievements.begin(), achievements.end(),
                                    [type](const MicroachievementInfo& one) { return one.type == type; });
    if (found == achievements.end()) return;
    MicroachievementInfo info = *found;

    // A collapsed award counts as it comes, any other by the target that it reaches.
    std::optional<int> reached;
    if (info.isCollapsed == (value != 0)) reached = value;
    if (!reached)
        for (int target : info.targetValues)
            if (target <= value) reached = target;
    if (!reached) return;

    info.currentValue = *reached;
    info.isRestoredAchievement = restoredCharacter != CharacterNameType::None;
    ReachAchievement(info, reachedLevelAchievements, info.isCollapsed ? value : 1);
}

void MicroachievementsManager::ReachAchievement(MicroachievementInfo info,
                                                std::vector<MicroachievementInfo>& list, int reachedCount) {
    if (!info.isRepeating) {
        if (info.IsSavedAchievement() && info.ReachedValue() >= info.currentValue) return;
    } else {
        const auto last = std::find_if(list.rbegin(), list.rend(), [&info](const MicroachievementInfo& one) {
            return one.type == info.type;
        });
        const bool isNew = last == list.rend();
        const bool isBetter = !isNew && (last->isEveryTimeAchieved || last->currentValue < info.currentValue);
        if (isBetter) list.erase(std::next(last).base());
        list.push_back(info);
        if (!isNew && !isBetter) return;
    }
    info.SaveAchievement(reachedCount);
    queueAhievements.push_back(info);
    OnReachedAchievement(queueAhievements);
}

int MicroachievementsManager::CoinsFromAchievementsQueue() const {
    long long coins = 0;
    for (const MicroachievementInfo& info : queueAhievements) coins += info.coinsAward;
    return Within(coins);
}
