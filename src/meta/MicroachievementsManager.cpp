/*
 * Turns the events of a duel into achievements, keeps those reached in a stored queue, and later
 * pays and announces them together. The handlers for throws, hits, abilities and results update
 * the duel's statistics and report a value; each report is matched with the targets, saved as
 * progress and queued. A routine waits for a suitable screen and then empties the queue. The
 * statistics last for one duel, including a restart after a resurrection, while progress and queue
 * outlive it.
 */
#include "meta/MicroachievementsManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/characters/BodyParts.h"
#include "game/characters/Character.h"
#include "game/characters/DamageFactors.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/AbilitiesManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/LocalisationManager.h"
#include "utils/UtilityFunctions.h"

REGISTER(MicroachievementsManager)

static constexpr const char* REACHED = "reached_microachievements";

static int ClampToInt(long long value) {
    return int(std::clamp<long long>(value, 0, std::numeric_limits<int>::max()));
}

// ------------------------------------------------------------------------------------------- one achievement

int MicroachievementInfo::AchievementLevel() const {
    // Gives the index of the last target reached. With targets 5, 10 and 20, a value of 12 gives
    // 1. A value of 3 gives 0, the same as 5 does, so 0 doesn't prove that a target was reached.
    int level = 0;
    for (int i = 0; i < int(targetValues.size()); ++i)
        if (currentValue >= targetValues[std::size_t(i)]) level = i;
    return level;
}
std::string MicroachievementInfo::CurrentSpriteName() const {
    const std::size_t level = std::size_t(AchievementLevel());
    return level < iconSpriteName.size() ? iconSpriteName[level] : "";
}
// A collapsed achievement pays for all unclaimed times at once: 10 coins and a count of 3 give 30,
// which is then scaled.
int MicroachievementInfo::CoinsAward() const {
    return RewardsManager::ScaleReward(isCollapsed ? ClampToInt((long long)(coinsAward)*LastRewardsCount())
                                                   : coinsAward);
}

// Levels count from 1 here, and 0 stands for the level that currentValue has reached. LeveledName
// counts from 0 instead: 2 gives "II" here but "III" there.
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

// The current total, for achievements that add up over many matches; 0 for others. ReachedValue() only knows
// the last target that was reached.
static int ProgressOf(const MicroachievementInfo& info) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    switch (info.type) {
        case MicroachievementType::Win:
            return profile->WinsCount();
        case MicroachievementType::Fruitslayer:
            return profile->FruitsSmashed();
        case MicroachievementType::GreatHunt:
            return profile->BirdsKilled();
        case MicroachievementType::Unite:
            return profile->OwnedCharacterCount();
        case MicroachievementType::ComeBack:
            return profile->OpenedChestsCount();
        default:
            return 0;
    }
}

AchievementViewData MicroachievementInfo::ViewData() const {
    if (targetValues.empty())
        return {LocalisationName(), DescribeAward(localisationDescription, 1), image, false, 0,
                ReachedCount(),     RewardsManager::ScaleReward(coinsAward)};
    const int levels = int(targetValues.size());
    // Targets must ascend. With 5, 10 and 20 and a reached value of 10, next becomes 2 and the
    // third target is shown. With 20 it becomes 3, so the third is shown again, but with a target
    // value of 0.
    int next = 0;
    while (next < levels && targetValues[std::size_t(next)] <= ReachedValue()) ++next;
    const int shown = std::min(next, levels - 1);  // once all targets are reached, shows the last one
    const int target = targetValues[std::size_t(shown)];
    return {LocalisationName(shown + 1),
            DescribeAward(localisationDescription, target),
            image,
            true,
            next < levels ? target : 0,
            std::max(ReachedValue(), ProgressOf(*this)),
            RewardsManager::ScaleReward(coinsAward)};
}

void MicroachievementInfo::SaveAchievement(int reachedCount) {
    SetReachedValue(currentValue);
    if (!isRepeating) return SetReachedCount(1);
    if (isCollapsed) {
        // With both limits at 0 there is no cap. Otherwise a random number between them caps the
        // rewards: with 2 and 4, a draw of 3 turns 10 into 3, while 1 stays 1. The overall count
        // below still grows by the full 10.
        const int min = minCollapsedReachedCountLimitation, max = maxCollapsedReachedCountLimitation;
        const bool isLimited = min != 0 || max != 0;
        const int rewards = isLimited ? std::min(reachedCount, Random().Integer(min, max)) : reachedCount;
        // Unclaimed rewards add up.
        SetLastRewardsCount(ClampToInt((long long)(LastRewardsCount()) + rewards));
    }
    SetReachedCount(ClampToInt((long long)(reachedCount) + ReachedCount()));
}

void MicroachievementInfo::ClaimReward() {
    if (disableRewardClaim) return;
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    if (CoinsAward() > 0) profile->AddCoins(CoinsAward(), false);
    if (gemsAward > 0) profile->AddGems(gemsAward);
    // CoinsAward multiplies by this count, so it is reset only after the coins are paid.
    if (isCollapsed) SetLastRewardsCount(0);
}

// ------------------------------------------------------------------------------------------ all achievements

// True if achievements can be earned now: not in a match for two players, who could help each other, and not
// on the opponent's turn. Once the match is decided, any turn counts, as the last opponent may have fallen
// during his own.
static bool CanEarnAchievements() {
    Ref<LevelsManager> levels = LevelsManager::InstanceIfExist();
    Ref<Level> match = levels ? levels->CurrentLevel() : nullptr;
    if (!match) return true;
    Ref<Character> acting = match->teams.ActiveTeamCharacterAny();
    return match->GameType() != GameType::VSHuman &&
           (match->IsDecided() || !acting || acting->HasLocalPlayer());
}

void MicroachievementsManager::CheckLevelAchievementReaching(MicroachievementType type, int value,
                                                             CharacterNameType restoredCharacter) {
    if (!CanEarnAchievements()) return;
    const auto found = std::find_if(achievements.begin(), achievements.end(),
                                    [type](const MicroachievementInfo& one) { return one.type == type; });
    if (found == achievements.end()) return;
    MicroachievementInfo info = *found;

    // A collapsed achievement stores the value itself, any other the highest target that the value reaches.
    // For a value of 0, it is the other way round.
    std::optional<int> reached;
    if (info.isCollapsed == (value != 0)) reached = value;
    // The last target that fits wins, so they must ascend: with 5, 10 and 20, a value of 12 gives
    // 10, while 4 reaches nothing and ends the method.
    if (!reached)
        for (int target : info.targetValues)
            if (target <= value) reached = target;
    if (!reached) return;

    info.currentValue = *reached;
    info.isRestoredAchievement = restoredCharacter != CharacterNameType::None;
    // For a collapsed achievement the value doubles as the number of times it was reached.
    ReachAchievement(info, reachedLevelAchievements, info.isCollapsed ? value : 1);
}

void MicroachievementsManager::ReachAchievement(MicroachievementInfo info,
                                                std::vector<MicroachievementInfo>& list, int reachedCount) {
    if (!info.isRepeating) {
        // With a stored value of 10, another 10 ends here, while 20 goes on and is rewarded.
        if (info.IsSavedAchievement() && info.ReachedValue() >= info.currentValue) return;
    } else {
        const auto last = std::find_if(list.rbegin(), list.rend(), [&info](const MicroachievementInfo& one) {
            return one.type == info.type;
        });
        const bool isNew = last == list.rend();
        // A repeated achievement must beat the newest entry of its type in the list, unless
        // isEveryTimeAchieved is set.
        const bool isBetter = !isNew && (last->isEveryTimeAchieved || last->currentValue < info.currentValue);
        // A reverse iterator's base() lies one element further on, so next() comes first to make
        // erase hit the found element itself.
        if (isBetter) list.erase(std::next(last).base());
        list.push_back(info);
        if (!isNew && !isBetter) return;
    }
    CustomPlayerPrefs::Save();
    info.SaveAchievement(reachedCount);
    queueAhievements.push_back(info);
    // The queue is stored as well, so that OnWake can restore what hasn't been paid yet.
    SaveQueue();
    OnReachedAchievement(queueAhievements);
}

int MicroachievementsManager::CoinsFromAchievementsQueue() const {
    long long coins = 0;
    for (const MicroachievementInfo& info : queueAhievements)
        coins += RewardsManager::ScaleReward(info.coinsAward);
    return ClampToInt(coins);
}

std::vector<AchievementViewData> MicroachievementsManager::GetAchievementsViewData() const {
    std::vector<AchievementViewData> views;
    for (const MicroachievementInfo& info : achievements) views.push_back(info.ViewData());
    return views;
}

// -------------------------------------------------------------------- events that count towards achievements

void MicroachievementsManager::OnEnable() {
    // After a resurrection the match starts again, but it is still the same duel.
    Subscribe(AchievementsManager::OnEventRegistered,
              [this](AchievementType type, int) { continuesDuel |= type == AchievementType::SecondLife; });
    Subscribe(Level::OnStageLevelStart, [this] {
        // The flag is used up here: the start after a resurrection keeps the statistics, the next
        // one clears them again.
        if (std::exchange(continuesDuel, false)) return;
        duelStats = {};
        ResetReachedLevelAchievements();
    });
    Subscribe(Level::OnCameraReachedPlayerOnTurnStart, [this] { duelStats.turnBegan = Clock::GameTime(); });
    Subscribe(Level::OnPlayerShoot, &MicroachievementsManager::Shoot);
    Subscribe(CharacterBase::OnStruck, &MicroachievementsManager::HandleHit);
    Subscribe(FatalityManager::OnFatalityStart,
              [this] { duelStats.isThrowPending = false; });  // the finishing throw counts as a hit
    Subscribe(Level::OnDecided, &MicroachievementsManager::HandleResult);
    Subscribe(AbilitiesManager::OnPlayerAbilityActivated,
              [this](AbilityType) { Report(MicroachievementType::SkillShot, ++duelStats.abilitiesUsed); });
    StartRoutine(ShowReached());
}

// With targets 5, 10 and 20, a value of 12 is reported as 5, as 10 and finally as 12, which counts
// as 10 unless the achievement is collapsed. A value that jumps past a target thus still reports
// it. Values of 0 or less are dropped, such as the distance of a hit behind the starting point.
void MicroachievementsManager::Report(MicroachievementType type, int value) {
    if (value <= 0) return;
    // A single value may reach several levels: report each of them.
    for (const MicroachievementInfo& one : achievements)
        for (int target : one.targetValues)
            if (one.type == type && target < value) CheckLevelAchievementReaching(type, target);
    CheckLevelAchievementReaching(type, value);
}

void MicroachievementsManager::Shoot() {
    constexpr double QUICK = 3;  // seconds
    // A throw that is still pending when the next one starts has hit nothing, so it counts as a
    // miss. The first throw of a duel finds false and changes nothing.
    duelStats.hasMissed |= std::exchange(duelStats.isThrowPending, true);
    // In a turn that began at 20 seconds, a throw at 22.5 is quick and one at 23.5 isn't.
    duelStats.isThrowQuick = Clock::GameTime() - duelStats.turnBegan <= QUICK;
}

void MicroachievementsManager::HandleHit(CharacterBase* victim, const CollisionInfo& hit) {
    constexpr float METRE = 100;  // world units, as on the distance mark
    Ref<Match> match = victim->GetLevel();
    // Comes before the check below, so that a hit on the first team is noted even if it doesn't
    // count for awards.
    duelStats.isHurt |= match->teams.IsFirstTeamCharacter(victim);
    if (!match->CountsForAwards(victim)) return;
    duelStats.isThrowPending = false;
    const BodyPartsType part = BodyPartsHelper::TypeByName(hit.boneName);
    if (part == BodyPartsType::BodyPartsTypeHead)
        Report(MicroachievementType::Headshot, ++duelStats.headHits);
    if (part == BodyPartsType::BodyPartsTypeLegs)
        Report(MicroachievementType::ArrowToTheKnee, ++duelStats.legHits);
    // Clears the flag, so a throw that strikes several times gives one quick hit at most.
    if (std::exchange(duelStats.isThrowQuick, false))
        Report(MicroachievementType::ShotSpee, ++duelStats.quickHits);
    Report(MicroachievementType::DamageDealer, int(DamageOf(hit)));
    // Measured along x only. At 100 units a metre, 1550 units are reported as 15.
    const float distance = hit.position.x - match->teams.GetOriginPosition(true).x;
    Report(MicroachievementType::Sniper, int(distance / METRE));
}

void MicroachievementsManager::HandleResult(bool isWon) {
    Ref<Match> match = Match::Running();
    if (!isWon || !match || !match->AreAwardsEarned()) return;
    constexpr float NARROW_WIN_HEALTH = 0.1f;  // fraction of the team's health
    const float left = match->teams.FirstCharactersHealthSum() / match->teams.FirstCharactersMaxHealthSum();
    Report(MicroachievementType::Win, StatisticsManager::Instance()->WinsCount());
    // A last throw that hit nothing is still pending, as no later throw has marked it as a miss.
    if (!duelStats.hasMissed && !duelStats.isThrowPending) Report(MicroachievementType::Bullseye, 1);
    // Full health alone isn't enough, as it may have been restored after a hit.
    if (left >= 1 && !duelStats.isHurt) Report(MicroachievementType::Domination, 1);
    // Of 200 health in all, 19 left gives 0.095 and counts, while 30 gives 0.15 and doesn't.
    if (left <= NARROW_WIN_HEALTH) Report(MicroachievementType::TryHard, 1);
}

// ------------------------------------------------------------------------------------- announcing and paying

void MicroachievementsManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    // These were reached earlier but not paid yet; ShowReached picks them up like new ones.
    const auto reached = CustomPlayerPrefs::GetObjectValue<std::vector<MicroachievementInfo>>(REACHED);
    queueAhievements.assign(reached.begin(), reached.end());
}
void MicroachievementsManager::SaveQueue() const {
    CustomPlayerPrefs::SetObjectValue(
        REACHED, std::vector<MicroachievementInfo>(queueAhievements.begin(), queueAhievements.end()));
}

// True if achievements may be announced now: in the menu or on the result popup after a win, but not during a
// tutorial.
static bool CanShowReached() {
    Ref<PopupManager> popups = PopupManager::Instance();
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    // The reward popup is asked for by type, since IAchievementRewardView::Show hands the active
    // role back to the popup below it.
    if (profile->MatchesCount() < 2 || TutorialManager::Instance()->IsTutorialActive() ||
        popups->IsPopupActive(PopupType::AchievementsReward))
        return false;
    if (Ref<BaseKestrevPopup> popup = popups->ActivePopup())
        return popup->TypePopup() == PopupType::Result && profile->ConsecutiveWins() > 0;
    return ScreenManager::Instance()->IsOnTop(GUIScreenType::MenuKestrev);
}

Routine MicroachievementsManager::ShowReached() {
    constexpr float SECONDS_BEFORE_POPUP = 1;
    for (;;) {
        co_await Until([this] { return !queueAhievements.empty() && CanShowReached(); });
        co_await Seconds(SECONDS_BEFORE_POPUP);
        // The screen may have changed during the pause. The queue must not be empty either, as
        // Show reads the first entry of the list that ClaimAll builds from it.
        if (!queueAhievements.empty() && CanShowReached()) ClaimAll();
    }
}

void MicroachievementsManager::ClaimAll() {
    std::vector<AchievementRewardViewData> won;
    while (!queueAhievements.empty()) {
        MicroachievementInfo info = queueAhievements.front();
        const int target =
            info.targetValues.empty() ? 1 : info.targetValues[std::size_t(info.AchievementLevel())];
        // The amount is read before ClaimReward resets the count it depends on. Further queued
        // entries of a collapsed type would then show 0 coins, which is why they are removed
        // below.
        won.push_back({info.LocalisationName(), info.image, info.CoinsAward(),
                       DescribeAward(info.localisationDescription, target)});
        queueAhievements.pop_front();
        if (info.isCollapsed)  // the reward covers all queued ones of this type
            std::erase_if(queueAhievements,
                          [&info](const MicroachievementInfo& one) { return one.type == info.type; });
        info.ClaimReward();
    }
    SaveQueue();
    CustomPlayerPrefs::Save();
    // The rewards have been handled by now, so paying them doesn't depend on whether the popup can
    // be shown.
    IAchievementRewardView::Show(won);
}
