#pragma once
// All fighters. The names are part of keys in the player's saved data ("RobinHood_unlocked"), and the numbers
// are stored there: change neither. Everything else about the fighters is in assets/figures/roster.tsv.

#include "engine/core/Enum.h"

// clang-format off
ENUM(CharacterNameType,
     None = 0, TildaSplinter = 1, ThorOdinson = 2, SirTinpot = 3, Tomfool = 4, Corky = 5, MadameCrumb = 6, Grumbart = 7, MasterFold = 8, KingKelp = 9, GrannyPurl = 10, PostmanPell = 11, OldBrine = 12, Blotz = 13, ChefJulienne = 14, BennoBrat = 15, Inka = 16, MrLedger = 17, AriaFortissima = 18, Hoplo = 19, Javelina = 20, Digby = 21, Gritta = 22, Mortimer = 23, Plumberta = 24, RitaRumble = 25, ConstableHalt = 26, Jemmy = 27, Hinge = 28, Binny = 29, DoctorFizz = 30, NursePrick = 31, Magician = 32, Operata = 33, Riffa = 34, Bassline = 35, Rolla = 36, Neonard = 37, Knut = 38, OldKnot = 39, Uggo = 40, Melona = 41, Bobble = 42, Amorino = 43, StellaNova = 44, RobinHood = 45, Sparka = 46, Cinder = 47, LadyIcicle = 48, GrafFrost = 49, Vito = 50, PollyPearl = 51, Inkbeard = 52, Bjorn = 53, FinnBubbles = 54, Shelby = 55, Toffy = 56, Goalby = 57, TackleTank = 58, Glover = 59, Kim = 60, Pirouetta = 61, Hoodwin = 62, Kitsu = 63, Mikka = 64, MajorPomp = 65, Dusty = 66, LunaLander = 67, Zib = 68, Glomp = 69, WilmaWhirr = 70, Astra = 71, ColonelQuark = 72, Ribbona = 73, Jungla = 74, DameAlta = 75, ElCojin = 76, Ridge = 77, MadameOssia = 78, DukeCarat = 79, Aegida = 80, FarmerBuck = 81, FarmerGobbla = 82, Sprout = 83, Stave = 84, Likely = 85, Rufus = 86, Bristle = 87, Breeza = 88, SvenSplinter = 89, BaronRubbish = 90, Tordis = 91, Bonbona = 92)
// clang-format on
