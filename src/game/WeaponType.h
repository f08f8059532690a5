#pragma once
// All weapons.

#include "engine/core/Enum.h"

// clang-format off
ENUM(WeaponType,
     None = 0, Baguette = 1, Card = 2, Mjolnir = 3, NyanCat = 4, Hatchet = 5, Swordfish = 6, Lightsaber = 7, Chainsaw = 8, DubStepGrenade = 9, TronDisk = 10, Jellyfish = 11, Molotov = 12, AcidBottle = 13, RoadSign = 14, Phone = 15, Syringe = 16, Spear = 17, BurningBall = 18, Shovel = 19, Marshmallow = 20, AxeGuitar = 21, Sword = 22, FireworkArrow = 23, Gamepad = 24, Kunai = 25, Flag = 26, AlienProbe = 27, Propeller = 28, Trident = 29, TurtleShell = 30, Arrow = 31, OlympicSpear = 32, JokerGrenade = 33, FrozenSpear = 34, MagicArrow = 35, LoveArrow = 36, Cat = 37, Dog = 38, Stick = 39, TrashCan = 40, Watermelon = 41, EmittedHeart = 42, Snowball = 43, Boomerang = 44, Machete = 45, Rocket = 46, Meat = 47, SubZeroIce = 48, Cleaver = 49, Barrel = 50, PlasmaGrenade = 51, LongSword = 52, Brick = 53, Chair = 54, Shuriken = 55, Crowbar = 56, KatnissArrow = 57, Tomahawk = 58, DiamondPickaxe = 59, MagicSkull = 60, Slingshot = 61, USAFlag = 62, BigKnife = 63, Crossbar = 64, Door = 65, Medallion = 66, Shield = 67, Shotgun = 68, Seed = 69, Suitcase = 70, Spinner = 71, Skate = 72, Jackhammer = 73, PaperPlane = 74, ZarkAndTeoWeapon = 75, Raccoon = 76, Broomstick = 77, Turkey = 78, ArrowUpgrade = 79, HatchetUpgrade = 80, TrashCanUpgrade = 81, MjolnirUpgrade = 82, TridentUpgrade = 83, FlagUpgrade = 84, KunaiUpgrade = 85, Octopus = 86, FrozenSpearUpgrade = 87, AlienProbeUpgrade = 88, BurningBallUpgrade = 89, LumberjackFish = 90, CardUpgrade = 91, CardFishUpgrade = 92, Kite = 93, Plunger = 94, Microphone = 95, ZombieKamikaze = 96)
// clang-format on
