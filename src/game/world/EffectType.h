/*
 * Gives effects identities that code can pass around without holding a blueprint. EffectsManager
 * looks up an EffectType in its table of asset links, and when the table has no entry, the text of
 * the enumerator becomes the blueprint's name under effects/. EffectSpawner keeps one as a field,
 * so a blueprint can choose its effect by type. The two smaller enums at the end are separate
 * sets, each numbered from 0, so a bare number means nothing without its enum: 1 is CriticalDamage
 * in one and UnFreeze in the other.
 */
#pragma once
// Effects that the code creates by type. The names are those in assets/effects/effects.json.

#include "engine/core/Enum.h"

// The spelling is part of the lookup: without a link, GUIResultWin loads effects/GUIResultWin, so
// renaming an entry means renaming its blueprint or adding a link. Values are written out, so a
// new entry doesn't shift the others. Don't derive the kind of effect from a number range: GUI
// entries are in the 2000s but also at 7001 and 7002, and locations run from 3001 to 4051 with
// gaps. The four emotions of each side must stay consecutive, because the manager adds a random
// offset to the side's first one. None makes EffectSpawner use its asset link instead.
ENUM(EffectType, None = 0, WeaponAlienProbeUpLight = 1001, WeaponAlienProbeBottomLight = 1002,
     WeaponAlienUpgradeProbeUpLight = 1003, WeaponAlienUpgradeProbeBottomLight = 1004,
     WeaponBoomerangPulse = 1011, WeaponCatDeath = 1021, WeaponMagicArrowHoleActivation = 1031,
     WeapomTridentActivationFountain = 1041, WeapomUpgradeTridentActivationFountain = 1042,
     WeaponPeriodicalDamageFire = 1051, WeaponPeriodicalDamageAcid = 1052,
     WeaponPeriodicalDamageElectricity = 1053, WeaponPeriodicalDamageAlienProbe = 1054,
     WeaponPeriodicalDamageThorElectricity = 1055, WeaponPeriodicalDamageAlienProbeUpgrade = 1056,
     GUIMenuBuyCharacterCommon = 2001, GUIMenuBuyCharacterCommonAnimation = 2002,
     GUIMenuBuyCharacterRare = 2003, GUIMenuBuyCharacterRareAnimation = 2004, GUIMenuUnlockModeButton = 2005,
     GUIAchievementAddCoins = 2011, GUIAchievementSpawnCoins = 2012, GUIResultWin = 2021,
     GUIResultWinConfetti = 2022, GUIResultWinCup = 2023, GUIGameAddTime = 2031, GUIGiftCoinsIdle = 2041,
     GUIGiftCoinsSmall = 2042, GUIGiftCoinsMedium = 2043, GUIGiftCoinsLarge = 2044,
     GUIGiftCoinsExtraLarge = 2045, GUIGiftArcher = 2046, GUIGiftArcherGet = 2047, GUIGiftChest = 2048,
     GUIGiftGemsLarge = 2049, GUIGiftGemsExtraLarge = 2050, GUIChestSpawn = 2051, GUIChestIdle = 2052,
     GUIChestOpenLock = 2053, GUIChestOpen = 2054, GUIPopupChestSpawn = 2055, GUIPopupChestOpen = 2056,
     GUIPopupChestOpenLock = 2057, GUIProposalVipPack = 2061, GUIProposalCharactersPack = 2062,
     GUIProposalDoubleCoins = 2063, GUIProposalGift = 2064, GUIProposalFreeChest = 2065,
     GUIProposalFreeCoins = 2066, GUIProposalTryCharacter = 2067, GUIPopupBuyCharacterConfetti = 2071,
     GUIPopupGiftConfetti = 2072, GUIPopupInvite = 2073, GUIPopupInviteSecond = 2074,
     GUIRouletteCoinsIdle = 2081, GUIRouletteWinCoinsSmall = 2082, GUIRouletteWinCoinsMedium = 2083,
     GUIRouletteWinCoinsLarge = 2084, GUIRouletteWinOrdinary = 2085, GUIRouletteWinPremium = 2086,
     GUIRouletteWinGemsSmall = 2087, GUIRouletteWinGemsMedium = 2088, GUIRouletteWinGemsLarge = 2089,
     GUIAddGems = 2091, GUIUpgradeLevelLuminiscence = 2101, GUIUpgradeLevelArrow = 2102,
     GUIUpgradeLevelLuminiscenceIdle = 2103, GUIMoneyBoxPopupIdle = 2111, GUIMoneyBoxMenuIdle = 2112,
     GUIZombieEntranceButton = 2500, GUIZombieEntrancePopupGemsShine = 2501, LocationBrooklynWindow = 3001,
     LocationBrooklynWindow2 = 3002, LocationBrooklynSignboard = 3003, LocationBrooklynLamp = 3004,
     LocationBrooklynTrashCan = 3005, LocationCemetryGlowEyes = 3010, LocationCemetryCandlesIdle = 3011,
     LocationCemetryCandlesIdle2 = 3012, LocationCemetryOwlEyes = 3013, LocationCemetryScullEyes = 3014,
     LocationCemetryStars = 3015, LocationCemetryWhisperEyes = 3016, LocationCemetryPumpkinGlow = 3017,
     LocationCityHouseSteamSolid = 3020, LocationCityHouseSteamSolid2 = 3021, LocationCityLeaves = 3022,
     LocationCityWaterfall = 3023, LocationCityRiverSplash = 3024, LocationDesertDust = 3030,
     LocationSpaceHydraponicWindows = 4040, LocationSpaceHydraponicWindows2 = 4041,
     LocationSpacePlanetShine = 4042, LocationSpaceShipDust = 4043, LocationSpaceStars = 4044,
     LocationSpaceVulkanoGroundLava = 4045, LocationSpaceVulkanoGroundLavaSmall = 4046,
     LocationSpaceVulkanoSmoke = 4047, LocationSpaceVulkanoSmokeBig = 4048,
     LocationSpaceVulkanoSmokeFarAway = 4049, LocationSpaceWheelsDustLeft = 4050,
     LocationSpaceWheelsDustRight = 4051, BrutalityHorizontal = 5000, BrutalityVertical = 5001,
     ZombalityLandscape = 5002, ZombalityPortrait = 5003, ZombiesWave1 = 5100, ZombiesWave2 = 5101,
     ZombiesWave3 = 5102, ZombiesWave4 = 5103, ZombiesWave5 = 5104, ZombiesWave6 = 5105, ZombiesWave7 = 5106,
     ZombiesWave8 = 5107, ZombiesWave9 = 5108, ZombiesWave10 = 5109, MisteryBoxIdle = 6001,
     MisteryBoxSpawn = 6002, GUIPopupCoinsAdd = 7001, GUIPopupGemsAdd = 7002, DamageAmount = 8001,
     StageCompleted = 9001, EmotionLeft1 = 10001, EmotionLeft2 = 10002, EmotionLeft3 = 10003,
     EmotionLeft4 = 10004, EmotionRight1 = 10005, EmotionRight2 = 10006, EmotionRight3 = 10007,
     EmotionRight4 = 10008)

// Effects of hits and abilities: labels above a fighter, and effects on his body.
ENUM(InGameUiVfxType, Damage = 0, CriticalDamage = 1, Dodge = 2, Hercules = 3, Frozen = 4)
ENUM(InGameCharactersVfxType, Freeze = 0, UnFreeze = 1, Vampirism = 2, Ricochet = 3)
