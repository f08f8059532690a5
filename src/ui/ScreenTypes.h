#pragma once
// The types of all screens and popups. Their layout files have the same names.

#include "engine/core/Enum.h"

// Of all open screens, the one with the highest number is the current one: HideCurrentScreen hides it, even
// if another screen was opened later.
ENUM(GUIScreenType, None = 0, Main = 1, Settings = 2, Result = 3, Game = 4, Pause = 5, Roulette = 6, Gift = 7,
     Versus = 8, Achievements = 9, MainScrollView = 10, Shop = 11, MainJolliven = 12, LiveOpsResult = 14,
     MenuKestrev = 15, ResultKestrev = 16, StartLevelKestrev = 17, SelectAbilitiesKestrev = 18,
     AbilityRerollKestrev = 19, UpgradeAbilitiesKestrev = 20, StartStageKestrev = 21,
     AchievementsKestrev = 22, IslandsKestrev = 25, GiftKestrev = 27, KestrevDebugMenuScreen = 100)

ENUM(PopupType, None = 0, Timer = 1, Ammo = 2, Time = 3, Revieve = 4, BuyCharacter = 5, TryCharacter = 6,
     Upgrade = 7, ResumeTournament = 8, LeavingTournament = 9, SpecialGiftCharacter = 10, NoInternet = 11,
     NoVideo = 12, TryCharacterProposal = 18, RevieveAdFree = 19, LeavingBattle = 20, NoInternetOpponent = 21,
     WaitForOpponentChoosing = 22, MultiplayerBuildVersion = 23, GiftPopup = 24, Invite = 28, WhatsNew = 33,
     ChangeLanguage = 35, CharacterForAds = 37, CharacterForAdsTimer = 38, UpgradeLevel = 42, GemsInvite = 44,
     SuperGift = 45, MisteryBoxReward = 46, MisteryBoxReplay = 47, SecondFatalityChancePopup = 48,
     FreeChest = 49, LeavingTournamentOnResultPopup = 50, PromoFetcherPopup = 51, SocialSubscribe = 52,
     OfferwallPrize = 53, ErrorMessage = 54, OfferwallProposal = 55, DailyMissions = 56, ZombieRevive = 57,
     LiveOpsEntrance = 61, RateUs = 62, Resurrection = 63, Pause = 64, Result = 65, SecondChance = 66,
     Rewards = 67, AchievementsReward = 68, Tutorial = 69, StageResume = 70, Loading = 71)
