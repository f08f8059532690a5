#pragma once
// The names of events, of their parameters and of the player's properties; and the counts that are worth an
// event of their own.

#include <initializer_list>

namespace AnalyticsKeys {

struct UA {
    static constexpr const char* SESSIONS_COUNT_PREFIX = "sessions_count_";
    static constexpr const char* MATCHES_COUNT_PREFIX = "matches_count_";
    static constexpr const char* MatchCountPrefix = "matchcount";
    static constexpr const char* UnlockElementPrefix = "unlockelement";
    static constexpr const char* Skills_UpgradePrefix = "Skills_Upgrade";
    static constexpr const char* ChooseElementPrefix = "chooseelement";
    static constexpr const char* TAPJOY_OFFERWALL_REWARD = "af_tapjoy_offerwall_reward";
    static constexpr const char* INTERSTITIAL_SHOW = "interstitial_show";
    static constexpr const char* VIDEO_SHOW = "video_show";
    static constexpr const char* INTERSTITIAL_REQUEST = "interstitial_request";
    static constexpr const char* VIDEO_REQUEST = "video_request";
    static constexpr const char* RETENTION_PREFIX = "retention_";
    static constexpr const char* RETURN_EVENT_FORMAT = "return_{0}_{1}";
    static constexpr const char* APPSFLYER_ID_EVENT = "appsflyer_id_did_fetch";
    static constexpr const char* VT_PREDICT_NOT_CHURN = "predict_not_churn_firebase";
    static constexpr const char* VT_PREDICT_CUSTOM_EVENT = "predict_custom_event_firebase";

    using Milestones = std::initializer_list<int>;
    static constexpr Milestones SESSIONS_COUNT_EVENT_NUMBERS = {3, 10, 15, 20, 30};
    static constexpr Milestones MATCHES_COUNT_EVENT_NUMBERS = {1, 3, 7, 15, 30, 60, 80, 100};
    static constexpr Milestones MatchCountNumbers = {10,  20,  30,  40,  50,  60,  70,  80,  90,
                                                     100, 110, 120, 125, 130, 140, 150, 160, 170,
                                                     175, 180, 190, 200, 225, 250, 275, 300};
    static constexpr Milestones UnlockElementNumbers = {1, 3, 5, 7, 10, 15, 20, 25, 30};
    static constexpr Milestones Skills_UpgradeNumbers = UnlockElementNumbers;
    static constexpr Milestones ChooseElementNumbers = UnlockElementNumbers;
    static constexpr Milestones RetentionEventNumbers = {1, 2, 3};
    static constexpr Milestones ReturnEventDaysNumbers = {1};
    static constexpr Milestones ReturnEventCountNumbers = {5};
};

struct GD {
    struct General {
        static constexpr const char* VIDEO_TIME = "video_time";
        static constexpr const char* VIDEO_REQUEST = "video_request";
        static constexpr const char* VIDEO_SHOW = "video_show";
        static constexpr const char* VIDEO_CLICK = "video_click";
        static constexpr const char* INTERSTITIAL_TIME = "interstitial_time";
        static constexpr const char* INTERSTITIAL_REQUEST = "interstitial_request";
        static constexpr const char* INTERSTITIAL_SHOW = "interstitial_show";
        static constexpr const char* INTERSTITIAL_CLICK = "interstitial_click";
        static constexpr const char* BANNER_LOAD = "banner_load";
        static constexpr const char* BANNER_CLICK = "banner_click";
        static constexpr const char* BANNER_SHOW = "banner_show";
        static constexpr const char* OFFERWALL_POPUP_SHOW = "offerwall_popup_show";
        static constexpr const char* OFFERWALL_POPUP_SKIP = "offerwall_popup_skip";
        static constexpr const char* OFFERWALL_POPUP_CLICK = "offerwall_popup_click";
        static constexpr const char* OFFERWALL_BUTTON_CLICK = "offerwall_button_click";
        static constexpr const char* OFFERWALL_ENTER = "offerwall_enter";
        static constexpr const char* OFFERWALL_GET_REWARD = "offerwall_get_reward";
        static constexpr const char* TUTORIAL_1_START = "tutorial_1_start";
        static constexpr const char* TUTORIAL_1_FINISH = "tutorial_1_finish";
        static constexpr const char* TUTORIAL_2_START = "tutorial_2_start";
        static constexpr const char* TUTORIAL_2_FINISH = "tutorial_2_finish";
        static constexpr const char* MATCH_START = "match_start";
        static constexpr const char* MATCH_FINISH = "match_finish";
        static constexpr const char* MATCH_WIN = "match_win";
        static constexpr const char* MATCH_LOSS = "match_loss";
        static constexpr const char* UNLOCK_CONTENT = "unlock_content";
        static constexpr const char* UPGRADE_CONTENT = "upgrade_content";
        static constexpr const char* SPEND_INGAME_CURRENCY = "spend_ingame_currency";
        static constexpr const char* INVITE_TRY = "invite_try";
        static constexpr const char* INVITE_SHOW = "invite_show";
        static constexpr const char* INVITE_SKIP = "invite_skip";
        static constexpr const char* INVITE_COMPLETED = "invite_completed";
        static constexpr const char* INSTAGRAM_TRY = "instagram_try";
        static constexpr const char* INSTAGRAM_SHOW = "instagram_show";
        static constexpr const char* INSTAGRAM_SKIP = "instagram_skip";
        static constexpr const char* INSTAGRAM_COMPLETED = "instagram_completed";
        static constexpr const char* AB_GROUP = "ab_group";
        static constexpr const char* ORIENTATION_SWITCHED = "orientation_switched";
        static constexpr const char* ORIENTATION_CHECK = "orientation_check";
    };

    struct Unique {
        static constexpr const char* SAVE_ME_ACCEPT = "save_me_accept";
        static constexpr const char* EPIC_CHEST_OPENED = "epic_chest_opened";
        static constexpr const char* GIFT_CLAIM = "gift_claim";
        static constexpr const char* POPUP_SHOW = "popup_show";
        static constexpr const char* ENTER_ACHIEVEMENT = "enter_achievement";
        static constexpr const char* QUEST_COMPLETE = "quest_complete";
        static constexpr const char* QUEST_REWARD = "quest_reward";
        static constexpr const char* JOLLIVEN_CONVERSION = "jolliven_conversion";
        static constexpr const char* LIVE_OPS_SCREEN_SHOW = "liveops_screen_show";
        static constexpr const char* LIVE_OPS_SCREEN_SKIP = "liveops_screen_skip";
        static constexpr const char* LIVE_OPS_START = "liveops_start";
        static constexpr const char* LIVE_OPS_FINISH = "liveops_finish";
        static constexpr const char* LIVE_OPS_LOSE = "liveops_lose";
        static constexpr const char* LIVE_OPS_GROUP_PREFIX = "liveops_group_";
        static constexpr const char* USER_DEVICE_DATA = "user_device_data";
        static constexpr const char* APP_FIRST_START = "app_first_start";
        static constexpr const char* TUTOR_AIM_POPUP_SHOW = "tutor_aim_popup_show";
        static constexpr const char* TUTOR_AIM_POPUP_CLOSED = "tutor_aim_popup_closed";
        static constexpr const char* TUTOR_AIM_PREFIX = "tutor_aim_";
        static constexpr const char* TUTOR_SHOOT_PREFIX = "tutor_shoot_";
        static constexpr const char* TUTOR_ABILITIES_HIGHLIGHT_1 = "tutor_abilities_highlight_1";
        static constexpr const char* TUTOR_ABILITIES_USE_1 = "tutor_abilities_use_1";
        static constexpr const char* TUTOR_ABILITIES_REROLL_SHOW = "tutor_abilities_reroll_show";
        static constexpr const char* TUTOR_ABILITIES_REROLL_HIGHLIGHT_CRIT =
            "tutor_abilities_reroll_highlight_crit";
        static constexpr const char* TUTOR_ABILITIES_REROLL_CHOOSE = "tutor_abilities_reroll_choose";
        static constexpr const char* TUTOR_ABILITIES_REROLL_HIGHLIGHT_ACCEPT =
            "tutor_abilities_reroll_highlight_accept";
        static constexpr const char* TUTOR_ABILITIES_REROLL_ACCEPT = "tutor_abilities_reroll_accept";
        static constexpr const char* TUTOR_ABILITIES_HIGHLIGHT_2 = "tutor_abilities_highlight_2";
        static constexpr const char* TUTOR_ABILITIES_USE_2 = "tutor_abilities_use_2";
        static constexpr const char* TUTOR_REROLL_USE = "tutor_reroll_use";
        static constexpr const char* TUTOR_RESULT_CLOSE = "tutor_result_close";
        static constexpr const char* TUTOR_REWARD_CLOSE = "tutor_reward_close";
        static constexpr const char* TUTOR_ABILITIES_UPGRADE_SHOW = "tutor_abilities_upgrade_show";
        static constexpr const char* TUTOR_ABILITIES_UPGRADE_USE = "tutor_abilities_upgrade_use";
        static constexpr const char* TUTOR_DAILYGIFT_SHOW = "tutor_dailygift_show";
        static constexpr const char* TUTOR_DAILYGIFT_POPUP_SHOW = "tutor_dailygift_popup_show";
        static constexpr const char* TUTOR_DAILYGIFT_POPUP_CLOSE = "tutor_dailygift_popup_close";
        static constexpr const char* TUTOR_STARTSTAGE_SHOW = "tutor_startstage_show";
        static constexpr const char* TUTOR_STARTSTAGE_CHOOSE_PAID = "tutor_startstage_choose_paid";
        static constexpr const char* PROPOSAL_SECOND_CHANCE_USE = "proposal_second_chance_use";
        static constexpr const char* PROPOSAL_RESURRECTION_USE = "proposal_resurrecton_use";
        static constexpr const char* PROPOSAL_DOUBLE_DAILY_GIFT = "proposal_double_dailygift";
        static constexpr const char* PROPOSAL_DOUBLE_STAGE_REWARD = "proposal_double_stage_reward";
        static constexpr const char* ABILITY_UPGRADE = "ability_upgrade";
        static constexpr const char* ABILITY_USE = "ability_use";
        static constexpr const char* REROLL_ACCEPT = "reroll_accept";
        static constexpr const char* DAILY_GIFT_CLAIMED = "daily_gift_claimed";
        static constexpr const char* DAILY_GIFT_SHOW = "daily_gift_show";
        static constexpr const char* APP_START = "app_start";
        static constexpr const char* ALL_REWARDED_VIDEO_SHOW = "all_rewarded_video_show";
        static constexpr const char* ALL_REWARDED_VIDEO_CLICK = "all_rewarded_video_click";
        static constexpr const char* ALL_INTERSTITIAL_VIDEO_SHOW = "all_interstitial_video_show";
        static constexpr const char* ALL_INTERSTITIAL_VIDEO_CLICK = "all_interstitial_video_click";
        static constexpr const char* BATTLE_START_NORMAL = "battle_start_normal";
        static constexpr const char* BATTLE_FINISH_NORMAL = "battle_finish_normal";
        static constexpr const char* FATALITY_RETRY_SHOW = "fatality_retry_show";
        static constexpr const char* FATALITY_RETRY_USE = "fatality_retry_use";
        static constexpr const char* SQUAD_RESURRECTION_SHOW = "squad_resurrection_show";
        static constexpr const char* SQUAD_RESURRECTION_USE = "squad_resurrection_use";
        static constexpr const char* DOUBLE_DAILYGIFT_SHOW = "double_dailygift_show";
        static constexpr const char* DOUBLE_DAILYGIFT_USE = "double_dailygift_use";
        static constexpr const char* DOUBLE_STAGE_REWARD_SHOW = "double_stage_reward_show";
        static constexpr const char* DOUBLE_STAGE_REWARD_USE = "double_stage_reward_use";
    };
};

struct UserProperties {
    static constexpr const char* VIDEO_IMPRESSIONS_COUNT = "video_impressions_count";
    static constexpr const char* INTERSTITIAL_WATCH_COUNT = "interstitial_watch_count";
    static constexpr const char* TOTAL_SPEND_GEMS = "total_spend_gems";
    static constexpr const char* TOTAL_SPEND_COINS = "total_spend_coins";
    static constexpr const char* TOTAL_MINUTES_IN_GAME = "total_minutes_in_game";
    static constexpr const char* SESSIONS_COUNT = "sessions_count";
    static constexpr const char* MATCHES_COUNT = "matches_count";
    static constexpr const char* CHEATERS = "cheaters";
    static constexpr const char* TOTAL_EARNINGS_COINS = "total_earnings_coins";
    static constexpr const char* TOTAL_EARNINGS_GEMS = "total_earnings_gems";
    static constexpr const char* COINS_BALANCE = "coins_balance";
    static constexpr const char* COINS_INCOME = "coins_income";
    static constexpr const char* COINS_SPEND = "coins_spend";
    static constexpr const char* USER_ID = "user_id";
    static constexpr const char* MATCH_COUNT_NORMAL = "match_count_normal";
    static constexpr const char* MATCH_COUNT_ZOMBIE = "match_count_zombie";
    static constexpr const char* MATCH_NORMAL_WINRATE = "match_normal_winrate";
    static constexpr const char* MATCH_ZOMBIE_WINRATE = "match_zombie_winrate";
    static constexpr const char* REWARD_WATCHER = "reward_watcher";
    static constexpr const char* REWARD_COUNT = "reward_count";
    static constexpr const char* INSTALL_APP_VERSION = "install_app_version";
    static constexpr const char* COUNTRY = "country";
    static constexpr const char* UPGRADE_ABILITY_COUNT = "upgade_ability_count";
    static constexpr const char* IS_TESTER = "is_tester";
};

struct Parameters {
    static constexpr const char* PLACEMENT = "placement";
    static constexpr const char* REVENUE = "revenue";
    static constexpr const char* MINUTES_IN_GAME = "minutes_in_game";
    static constexpr const char* TOTAL_TIME = "total_time";
    static constexpr const char* VALUE = "value";
    static constexpr const char* MATCH_TYPE = "match_type";
    static constexpr const char* CONTENT_TYPE = "content_type";
    static constexpr const char* CONTENT_TYPE_SECOND = "content_type_second";
    static constexpr const char* CONTENT_CLASS = "content_class";
    static constexpr const char* CHARACTER = "character";
    static constexpr const char* TRY_CHARACTER = "try_character";
    static constexpr const char* TOURNAMENT_SAVE = "tournament_save";
    static constexpr const char* REVIVE = "revive";
    static constexpr const char* SECOND_FATALITY_CHANCE = "second_fatality_chance";
    static constexpr const char* UPGRADE_CHARACTER = "upgrade_character";
    static constexpr const char* UNLOCK_TYPE = "unlock_type";
    static constexpr const char* INGAME_PURCHASE = "ingame_purchase";
    static constexpr const char* FREE = "free";
    static constexpr const char* CURRENCY_TYPE = "currency_type";
    static constexpr const char* CURRENCY_AMOUNT = "currency_amount";
    static constexpr const char* INVITE_COUNT = "invite_count";
    static constexpr const char* INSTAGRAM_TYPE = "instagram_type";
    static constexpr const char* DRAVEMONT_KEY = "talmondravemont";
    static constexpr const char* QUENBY_KEY = "quenvarsko";
    static constexpr const char* NORVALETH_KEY = "norvaleth";
    static constexpr const char* DRAVEMONT_VALUE = "dravemont";
    static constexpr const char* QUENBY_VALUE = "quenby";
    static constexpr const char* NORVALETH_VALUE = "norvaleth";
    static constexpr const char* WAY_TO_SAVE = "way_to_save";
    static constexpr const char* GOLD = "gold";
    static constexpr const char* GEMS = "gems";
    static constexpr const char* VIDEO = "video";
    static constexpr const char* GIFT_ID = "gift_id";
    static constexpr const char* DAY = "day";
    static constexpr const char* QUEST_ID = "quest_id";
    static constexpr const char* QUEST_REWARD_ID = "quest_reward_id";
    static constexpr const char* QUEST_SUPER_REWARD = "quest_super_reward";
    static constexpr const char* SIMPLE = "simple";
    static constexpr const char* RESULT = "result";
    static constexpr const char* MAIN_MENU = "main_menu";
    static constexpr const char* CHOOSE_CHARACTER = "choose_character";
    static constexpr const char* CHOOSE_TOURNAMENT = "choose_tournament";
    static constexpr const char* BALANCE = "balance";
    static constexpr const char* DAY_ID = "day_id";
    static constexpr const char* ANNOUNCER = "announcer";
    static constexpr const char* MINIGAME = "minigame";
    static constexpr const char* FATALITY = "fatality";
    static constexpr const char* LIVEOPS = "liveops";
    static constexpr const char* LIVE_OPS_TICKET = "liveops_ticket";
    static constexpr const char* WAVE_OF_ZOMBIE = "wave_of_zombie";
    static constexpr const char* TICKET_TYPE = "ticket_type";
    static constexpr const char* LEVEL = "level";
    static constexpr const char* LIVEOPS_MATCHES_COUNT = "liveops_matches_count";
    static constexpr const char* LIVEOPS_TIMER_SKIP = "liveops_timer_skip";
    static constexpr const char* APPSFLYER_ID = "appsflyer_id";
    static constexpr const char* DURATION = "duration";
    static constexpr const char* ORIENTATION_TYPE = "orientation_type";
    static constexpr const char* ORIENTATION_TYPE_BEFORE = "orientation_type_before";
    static constexpr const char* ORIENTATION_TYPE_AFTER = "orientation_type_after";
    static constexpr const char* ABILITY_TYPE = "ability_type";
    static constexpr const char* REROLL = "reroll";
    static constexpr const char* UNLOCK_ABILITY_IN_GAME = "unlock_ability_in_game";
    static constexpr const char* SUCCESS = "success";
    static constexpr const char* ENEMY_ALIVE = "enemy_alive";
    static constexpr const char* PROGRESS = "progress";
    static constexpr const char* LAST_STAGE = "last_stage";
    static constexpr const char* COST = "cost";
    static constexpr const char* ABILITY_PREFIX = "ability_";
    static constexpr const char* NUMBER = "number";
    static constexpr const char* COUNT = "count";
    static constexpr const char* WORLD_NUMBER = "world_number";
    static constexpr const char* LVL_NUMBER = "lvl_number";
    static constexpr const char* SUB_LVL_NUMBER = "sub_lvl_number";
    static constexpr const char* TEAM_CHOOSE_PLAYER = "team_choose_player";
    static constexpr const char* TEAM_CHOOSE_PC = "team_choose_pc";
    static constexpr const char* LEVEL_WON = "level_won";
};

}  // namespace AnalyticsKeys

struct EventsNames {
    static constexpr const char* LIKE_POST_GET = "like_post_get";
    static constexpr const char* LIKE_POST_DECL = "like_post_decline";
    static constexpr const char* COMMENT_POST_GET = "comment_post_get";
    static constexpr const char* COMMENT_POST_DECL = "comment_post_decline";
};
