/*
 * Turns the start and the decision of a match into stored counters and analytics events.
 * GameManager subscribes Begin and End to the events of Level; both read the mode, the fighters
 * and the campaign's position from the managers when they are called, and keep nothing here
 * between calls. There are two families of events, "match_..." and "battle_...", and the mode
 * decides which of them are sent.
 */
#include "flow/MatchStatistics.h"

#include "flow/GameManager.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"
#include "services/analytics/CommonEvents.h"
#include "utils/StringExtension.h"

static void Send(const char* event, const AnalyticsParameters& parameters) {
    StatisticsManager::SendFirebaseGdAnalytics(event, parameters);
}

// Gives an empty string if there is no fighter. A name in the style of IronFist would become
// iron_fist.
static std::string NameOf(const Ref<Character>& fighter) {
    return fighter ? StringExtension::PascalToSnakeCase(ToText(fighter->CharacterNameType())) : std::string();
}

static AnalyticsParameters MatchParameters(const StatisticsManager& profile) {
    AnalyticsParameters parameters = profile.DictionaryWithMinutesInGame();
    parameters["match_type"] = profile.AnalyticsMatchType();
    parameters["content_type"] = NameOf(LevelsManager::Instance()->FirstSelectedCharacter);
    parameters["content_type_second"] = NameOf(LevelsManager::Instance()->SecondSelectedCharacter);
    return parameters;
}

// True for modes that also send "battle_..." events, with the campaign's world and stage.
static bool IsBattle(GameType type) {
    // The modes are combined as bits, so one test covers all three.
    return Has(type, GameType::VSComputer | GameType::Tournament | GameType::VSHuman);
}
// `firstNumber`: number of the first stage and of its first duel. It differs on purpose: battle_start_normal
// counts from 1, or from 0 if two players fight; battle_finish_normal always counts from 0.
static AnalyticsParameters BattleParameters(const StagesManager& campaign, int firstNumber) {
    AnalyticsParameters parameters;
    parameters["world_number"] = ToText(campaign.CurrentWorldIndex());
    // With StageIndex() 2 and LevelIndex() 0, a `firstNumber` of 1 sends stage 3 and duel 1, while
    // 0 sends stage 2 and duel 0.
    parameters["lvl_number"] = ToText(campaign.StageIndex() + firstNumber);
    parameters["sub_lvl_number"] = ToText(campaign.LevelIndex() + firstNumber);
    parameters["team_choose_player"] = ToText(campaign.PlayerCharacterNameType);
    // Without a configured duel the key is left out, not sent empty.
    if (Ref<LevelConfiguration> duel = campaign.LevelConfig())
        parameters["team_choose_pc"] = ToText(campaign.Opponent(*duel));
    return parameters;
}

void MatchStatistics::Begin() {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    Ref<StagesManager> campaign = StagesManager::Instance();
    const GameType type = LevelsManager::Instance()->LastGameType();
    // Two players may choose any character, even one that isn't unlocked: don't store that as the player's
    // own.
    const Ref<Character> own = LevelsManager::Instance()->FirstSelectedCharacter;
    if (own && type != GameType::VSHuman) profile->SetLastCharacterNameType(own->CharacterNameType());

    // Set for each duel, unlike StartStageTime, which GameManager sets when it starts a campaign
    // match.
    profile->StartLevelTime = DateTime::Now();
    const int stage = campaign->StageNumber();
    // LevelIndex() counts from 0, so the first duel is sent as 1. Only stage 0 carries the
    // tutorial's ID.
    CommonEvents::SendSubLevelStart(stage, campaign->LevelIndex() + 1,
                                    stage == 0 ? GameManager::TutorialLevelId : "");
    // VSComputer and Tournament send only battle_start_normal, VSHuman sends both events, and the
    // other modes send only match_start.
    if (!IsBattle(type) || type == GameType::VSHuman) Send("match_start", MatchParameters(*profile));
    if (IsBattle(type))
        Send("battle_start_normal", BattleParameters(*campaign, type == GameType::VSHuman ? 0 : 1));
}

void MatchStatistics::End(bool isWon) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    Ref<StagesManager> campaign = StagesManager::Instance();
    const GameType type = LevelsManager::Instance()->LastGameType();
    // Goes up in every mode, won or lost. StartMenu relies on this count to tell new players from
    // others.
    profile->SetMatchesCount(profile->MatchesCount() + 1);
    profile->SetCountMatchesInDay(profile->CountMatchesInDay() + 1);
    if (type == GameType::VSHuman) profile->SetMatchesCountVSHuman(profile->MatchesCountVSHuman() + 1);
    // Matches for points and duels of two players count as neither won nor lost. Two wins and one
    // defeat in VSComputer plus one VSHuman duel add 4 matches, 2 wins and 1 loss.
    if (!IsForPoints(type) && type != GameType::VSHuman) {
        if (isWon)
            profile->SetWinsCount(profile->WinsCount() + 1);
        else
            profile->SetLosesCount(profile->LosesCount() + 1);
    }

    const AnalyticsParameters parameters = MatchParameters(*profile);
    // Unlike match_start, this is sent in all modes, followed by either match_win or match_loss
    // with the same parameters.
    Send("match_finish", parameters);
    Send(isWon ? "match_win" : "match_loss", parameters);
    if (IsBattle(type)) {
        AnalyticsParameters battle = BattleParameters(*campaign, 0);
        battle["level_won"] = isWon ? "True" : "False";
        Send("battle_finish_normal", battle);
    }
    // The campaign must still stand at the finished duel here, or the numbers wouldn't match those
    // that Begin sent.
    CommonEvents::SendSubLevelFinish(campaign->StageNumber(), campaign->LevelIndex() + 1,
                                     profile->LevelTime(), isWon ? LevelResult::Complete : LevelResult::Fail,
                                     "");
}
