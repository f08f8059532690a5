#pragma once
// How the player unlocks a fighter or an ability.

#include "engine/core/Enum.h"

ENUM(BuyState, None = 0, SpecialLabel = 1, LegendaryTournament = 4, Invite = 5, Instagram = 6, Timer = 7,
     Ads = 8, MatchesCount = 10, Coins = 11, ForVideo = 12, DailyGift = 13, MatchesCountAndInstagram = 14,
     SpecialModes = 15, LiveOpsReward = 16, OnlyInstagram = 17, RewardedVideoViews = 18)
