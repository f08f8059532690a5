#!/usr/bin/env python3
"""Plays Kestrev by the numbers in assets/numbers and checks the bands that numbers.md states.

    simulate.py                  everything; exit status 1 when a figure leaves its band
    simulate.py weapons          one part of it: weapons, duel, tricks or campaign
    simulate.py --runs 0.2       a fifth of the runs, for a quick look

Python's standard library only. The same numbers and runs give the same figures.
"""
import argparse
import csv
import json
import random
import sys
from math import atan2, cos, degrees, hypot, radians, sin, sqrt, tan
from multiprocessing import Pool
from pathlib import Path
from statistics import mean
from types import SimpleNamespace

ASSETS = Path(__file__).resolve().parent.parent.parent / 'assets'


def table(path):
    return list(csv.DictReader((ASSETS / path).read_text(encoding='utf-8').splitlines(), delimiter='\t'))


FILES = ('weapons', 'abilities', 'duel', 'computer', 'economy')
STOCK, ABILITIES, DUEL, COMPUTER, ECONOMY = (json.loads((ASSETS / f'numbers/{name}.json').read_text(encoding='utf-8')) for name in FILES)
WEAPONS = {name: {**weapon, 'name': name} for group in STOCK.values() for name, weapon in group.items()}
SETTINGS = {ability['AbilityType']: ability for ability in ABILITIES['abilitySettings']}
POWERS = {name: [step.get('additionalArchers') or step['percent'] / 100 for step in ability.get('upgradesData') or ability['recruitUpgradeData']]
          for name, ability in SETTINGS.items()}
STAGES = [{**row, **us, **them} for row, us, them in zip(table('texts/campaign.tsv'), DUEL['stages'], COMPUTER['stages'])]
CAST = {row['name']: row for row in table('figures/roster.tsv')}
SIZES = {row['name']: min(float(row['length']) * 0.2, 25) for row in table('weapons/weapons.tsv')}

# What is assumed of people: error in degrees of the first guess, what each shot leaves of it, error of the hand,
# how often they tap at the right moment, seconds to aim.
PEOPLE = {
    'beginner': {'guess': 12, 'keeps': 0.6, 'hand': 5, 'taps': 0.3, 'seconds': 4.5},
    'average': {'guess': 8, 'keeps': 0.45, 'hand': 3, 'taps': 0.6, 'seconds': 3.5},
    'good': {'guess': 5, 'keeps': 0.3, 'hand': 1.5, 'taps': 0.85, 'seconds': 3},
}

GRAVITY, STEP = 981, 0.02
HIPS = 80  # height of the bone "body": everybody aims at it, explosions measure to it

# What can be hit of a standing figure: half width, bottom, top, damage factor. Then the point where weapons leave the hand.
BUILDS = {
    'Normal': (((30, 134, 196, 1.75), (22, 70, 134, 1), (19, 0, 70, 0.75)), (37, 155)),
    'Beefy': (((30, 134, 196, 1.75), (37, 64, 134, 1), (21, 0, 64, 0.75)), (77, 194)),
    'Plumpy': (((30, 134, 196, 1.75), (40, 60, 134, 1), (27, 0, 60, 0.75)), (49, 149)),
    'BigPlumpy': (((30, 134, 196, 1.75), (57, 36, 134, 1), (40, 0, 36, 0.75)), (37, 155)),
}


def team(build, count, health, distance):
    """Fighters. Their `place` is the distance from the middle of the stage, on either side."""
    zones, hand = BUILDS[build]
    return [SimpleNamespace(zones=zones, hand=hand, place=distance + x, health=health, full=health, dodges=False, frozen=False)
            for x in DUEL['automaticCharacterPlacers'][str(count)][0]]


def alive(fighters):
    return [f for f in fighters if f.health > 0]


def centre(fighters):
    """The one whose hand aims for all, and at whom the others aim."""
    middle = (min(f.place for f in fighters) + max(f.place for f in fighters)) / 2
    return min(fighters, key=lambda f: abs(f.place - middle))


class Flight:
    """One weapon on its way, thrown from the left at foes on the right. Whoever it meets is hurt at once."""

    def __init__(self, weapon, x, y, speed, angle, foes, rng, taps=0, ability=(None, 1)):
        self.weapon, self.kind, self.x, self.y, self.foes, self.rng = weapon, weapon['class'], x, y, foes, rng
        self.vx, self.vy, self.gravity = speed * cos(angle), speed * sin(angle), GRAVITY * weapon['gravityRatio'] / 100
        self.ability, self.radius = ability, SIZES.get(weapon['name'], 10)
        self.bounces = weapon.get('reboundQuantity', 0)
        self.bursts = 'ExplodeComponent' in weapon and self.kind not in ('Mjolnir', 'Medallion')
        self.stages = [moment(rule, foes, rng) for rule in weapon.get('AutoActivation', ()) if rng.random() < taps]
        self.seconds, self.dealt, self.pieces, self.flying = 0, 0, [], True

    def fly(self):
        """To the end, pieces included."""
        while self.flying and self.seconds < 6 and self.x < 3000:
            self.seconds += STEP
            self.vy -= self.gravity * STEP
            self.x += self.vx * STEP
            self.y += self.vy * STEP
            if self.stages and self.stages[0](self):
                self.stages.pop(0)
                self.second_stage()
            if self.y < 200 + self.radius and self.flying:
                self.touch()
        for piece in self.pieces:
            self.dealt += piece.fly().dealt
            self.seconds = max(self.seconds, piece.seconds)
        return self

    def touch(self):
        for foe in self.foes:
            gap = abs(self.x - foe.place) - self.radius
            if gap < 57 and foe.health > 0 and not foe.dodges:
                for half, low, high, factor in foe.zones:
                    if gap < half and low - self.radius <= self.y <= high + self.radius:
                        return self.strike(foe, factor)
        if self.y <= self.radius:
            self.land()

    def strike(self, foe, factor):
        """Full damage at full speed; abilities change the blow."""
        weapon, (ability, power) = self.weapon, self.ability
        cuts = {'Chainsaw': 2, 'LumberjackFish': 2, 'Lightsaber': 5}.get(self.kind, 1)  # parts of the body
        amount = 25 * weapon.get('damagePercent', 0) * min(hypot(self.vx, self.vy) / weapon.get('maxSpeed', 1500), 1) * cuts
        amount *= power if ability == 'Freezing' else 1
        if ability == 'Ricochet':
            others = [f for f in alive(self.foes) if f is not foe and abs(f.place - foe.place) < SETTINGS[ability]['maxDistance']]
            for other in sorted(others, key=lambda f: abs(f.place - foe.place))[:2]:
                self.hurt(other, amount * power)
        self.hurt(foe, amount * factor)
        if 'damageFountain' in weapon:
            self.hurt(foe, weapon['damageFountain'] * max(weapon.get('minForceFountain', 0), 1 - 100 / weapon['radiusFountain']))
        foe.frozen |= ability == 'Freezing'
        self.end(foe)

    def land(self):
        """Slides, bounces, or comes to its end."""
        weapon, self.y = self.weapon, self.radius + 0.1
        if self.kind == 'TurtleShell':
            self.vx, self.vy, self.gravity = weapon['groundSpeed'], 0, 0
        elif self.bounces or not self.bursts and weapon.get('bounciness') and self.vx > 150:
            self.bounces = max(self.bounces - 1, 0)
            self.vx, self.vy = self.vx * 0.67, -self.vy * weapon['bounciness']
            if self.kind == 'DubStepGrenade':
                self.explode(**weapon['ExplodeComponent'])
        else:
            self.end()

    def end(self, foe=None):
        """Bursts, burns and spills what it holds."""
        weapon, self.flying = self.weapon, False
        if self.bursts or foe and self.kind == 'Medallion':
            self.explode(**weapon['ExplodeComponent'])
        if 'damageInfo' in weapon or foe and 'periodicalDamageInfo' in weapon and self.kind != 'WeaponGamepad':
            self.burn(weapon.get('damageInfo') or weapon['periodicalDamageInfo'])
        if self.kind in ('Molotov', 'AcidBottle') or not foe and self.kind in ('JellyFish', 'Octopus', 'LoveArrow'):
            self.emit()

    def explode(self, explodeRadius, explodeDamage, minExplodeForce, **_):
        for foe in self.near(explodeRadius):
            self.hurt(foe, explodeDamage * max(minExplodeForce, 1 - hypot(foe.place - self.x, HIPS - self.y) / explodeRadius))

    def burn(self, info):
        """Each tick is weaker than the last; fire flares up once more."""
        ticks = max(round(info['frequency'] * info['duration']), 1)
        for foe in self.near(info['radius']):
            self.hurt(foe, info['damage'] * (ticks + 1) / 2 * (2 if info['isSpreadEnabled'] else 1))

    def near(self, radius):
        return [f for f in self.foes if f.health > 0 and not f.dodges and hypot(max(abs(f.place - self.x) - 25, 0), max(self.y - 196, 0)) <= radius]

    def hurt(self, foe, amount):
        amount *= self.ability[1] if self.ability[0] == 'CriticalDamage' else 1
        if foe.health > 0 and not foe.frozen:
            self.dealt += min(amount, foe.health)
            foe.health -= amount

    def emit(self):
        """Sends out the pieces in a fan."""
        e, own = self.weapon['Emission'], degrees(atan2(self.vy, self.vx))
        names = e['emittedObjectsBlueprints']
        fan = e['spreadAngle'] if e['isEvenlySpread'] else 0
        start = own - fan / 2 if e['isDependentByEmitAngle'] else e['angle']
        speed = e['velocity'] if e['velocity'] >= 0 else self.weapon.get('bulletSpeed', hypot(self.vx, self.vy))
        for i, name in enumerate(names):
            angle = radians(start + fan * i / max(len(names) - 1, 1))
            ability = self.ability if self.ability[0] == 'CriticalDamage' else (None, 1)
            self.pieces.append(Flight(WEAPONS[name], self.x, max(self.y, 12), speed, angle, self.foes, self.rng, ability=ability))

    def second_stage(self):
        """What a tap does."""
        w, kind = self.weapon, self.kind
        if kind in ('Mjolnir', 'BigKnife'):
            self.vx, self.vy, self.bursts = 0, -1000, 'ExplodeComponent' in w
        elif kind in ('WeaponShovel', 'Dog'):
            self.vx, self.vy = w['activatedSpeed'], 0
        elif kind in ('Shield', 'Raccoon', 'NyanCat', 'Rocket'):
            faster = w.get('activatedSpeedMultiplier', 1 if kind == 'NyanCat' else 2)
            self.gravity, self.vx, self.vy = 0, self.vx * faster, self.vy * faster
        else:
            self.flying = kind in ('Turkey', 'FrozenSpear', 'Shotgun', 'Shuriken')
            if kind == 'FireworkArrow':
                self.x += self.vx * w['activationTimer']
                self.end()
            elif kind == 'WeaponGamepad':
                self.burn(w['periodicalDamageInfo'])
            elif kind in ('Propeller', 'Boomerang'):
                near = self.near(w['rotationRadius'])
                for foe in near:
                    self.hurt(foe, w['rotationDamage'] * w['timeIdle'] / w['damageInterval'] / len(near))
            elif kind in ('Spinner', 'MagicArrow'):
                for foe in self.near(w['activationRadius'])[:1]:
                    self.hurt(foe, w.get('groundCollisionDamage') or w['damagePerRotationHit'] * w['activationDuration'] / w['delayBetweenDamage'])
            elif kind == 'WeaponAlienProbe':
                cycle = w['shotDuration'] + w['shotsDelay']
                for foe in self.foes:  # each is under the ray for 100 units of its way
                    if self.x < foe.place < self.x + w['maxShotsCount'] * cycle * w['activatedSpeed']:
                        self.hurt(foe, w['rayDamage'] * 100 / w['activatedSpeed'] * w['shotDuration'] / cycle)
            else:
                self.emit()


def moment(rule, foes, rng):
    """When a tap makes sense: near a foe, above him, or low before him."""
    if rule['class'] == 'RadialAutoActivation':
        radius = rng.uniform(rule['minRadius'], rule['maxRadius'])
        return lambda f: any(o.health > 0 and hypot(o.place - f.x, HIPS - f.y) < radius for o in foes)
    x = centre(alive(foes) or foes).place - rule.get('activationDistance', rng.uniform(-0.5, 0.5) * rule.get('activationWidth', 0))
    height = rule.get('activationHeightOffset', 9999) + rng.uniform(0.4, 1) * rule.get('activationHeight', 0)
    return lambda f: f.x >= x and f.y < height and f.vy < 0


class Person:
    """Pulls as far as it goes and looks for the angle. The first shot is a guess; each one teaches."""

    def __init__(self, skill, rng):
        self.habits, self.rng = PEOPLE[skill], rng
        self.taps, self.seconds = self.habits['taps'], self.habits['seconds']
        self.error = rng.gauss(0, self.habits['guess'])

    def shot(self, weapon, dx, dy):
        v, g = weapon['maxSpeed'], GRAVITY * weapon['gravityRatio'] / 100
        angle = atan2(v * v - sqrt(max(v ** 4 - g * (g * dx * dx + 2 * dy * v * v), 0)), g * dx)
        angle += radians(self.error + self.rng.gauss(0, self.habits['hand']))
        self.error *= self.habits['keeps']
        return v, angle


class Computer:
    """Aims above or below the target by what its accuracy lacks of 1, at a random steepness."""

    def __init__(self, aim, rng):
        self.ranges, self.rng, self.seconds = aim, rng, 2
        self.taps = COMPUTER['LevelConfiguration']['enemyWeaponActivateProbability'] * 0.6  # most stages fire in 6 of 10 cases

    def shot(self, weapon, dx, dy):
        accuracy = self.rng.uniform(*self.ranges[0])
        self.ranges = self.ranges[1:] or self.ranges
        dy += (1 - accuracy) * 800 * self.rng.choice((-1, 1))
        angle = atan2(dy, dx) + radians(self.rng.uniform(10, 50))
        return dx / cos(angle) / sqrt((dx * tan(angle) - dy) * 2 / GRAVITY), angle


class Side:
    """A team with its aim and the abilities that it fires, one a turn: pairs of name and level, or None."""

    def __init__(self, hero, count, health, distance, aimer, abilities=(), deflection=DUEL['LevelVSComputer']['firstTeamDeflection']):
        self.build, self.weapons = CAST[hero]['build'], CAST[hero]['weapons'].split()
        self.fighters = team(self.build, count, health, distance)
        self.health, self.distance, self.aimer, self.abilities, self.deflection = health, distance, aimer, list(abilities), deflection

    def turn(self, foes, rng):
        """One volley; its length in seconds."""
        for fighter in self.fighters:
            fighter.dodges = False
        ability = self.fire() if self.abilities and any(not f.frozen for f in alive(self.fighters)) else (None, 1)
        shooters = [f for f in alive(self.fighters) if not f.frozen]
        for fighter in self.fighters:
            fighter.frozen = False
        if not shooters:
            return 2.5
        weapon, lead, flights = WEAPONS[rng.choice(self.weapons)], centre(shooters), []
        x, y = lead.hand
        speed, angle = self.aimer.shot(weapon, centre(alive(foes)).place + lead.place - x, HIPS - y)
        extra = {'DoubleArrows': (1,), 'DiagonalArrows': (1, -1)}.get(ability[0], ())
        for shooter in shooters:
            own = angle + (shooter is not lead) * radians(rng.uniform(-self.deflection, self.deflection))
            for aim in (own, *(own + side * radians(SETTINGS[ability[0]]['angle'] / 2) for side in extra)):
                flights.append(Flight(weapon, x - shooter.place, y, speed, aim, foes, rng, self.aimer.taps, ability).fly())
            if ability[0] == 'Vampirism':
                shooter.health = min(shooter.health + flights[-1].dealt * ability[1], shooter.full)
        # The camera comes, the hand aims and throws, the weapon flies, whoever was hit gets up, a breath.
        return 0.75 + self.aimer.seconds + 0.2 + max(f.seconds for f in flights) + 1.7 * any(f.dealt for f in flights) + 0.5

    def fire(self):
        """Fires the next ability. What it does to the blow is left to the flight."""
        name, level = self.abilities.pop(0) or (None, 0)
        power, own = POWERS[name][min(level, len(POWERS[name]) - 1)] if name else 1, alive(self.fighters)
        if name == 'Hercules':
            for fighter in own:
                fighter.full, fighter.health = fighter.full + self.health * power, fighter.health + self.health * power
        elif name == 'Recruit':
            self.fighters += team(self.build, power, self.health, self.distance + 75)
        elif name == 'Dodge':
            for fighter in own[:int(power * len(own))]:
                fighter.dodges = True
        return name, power


def fight(us, them, rng):
    """Whether we won, in how many of our turns and how many seconds, curtain included."""
    seconds = 3
    for turn in range(1, 41):
        seconds += us.turn(them.fighters, rng)
        if not alive(them.fighters):
            return True, turn, seconds + 16
        seconds += them.turn(us.fighters, rng)
        if not alive(us.fighters):
            break
    return False, turn, seconds + 16


def play(stage, hero, skill, abilities, rng):
    """A stage, duel after duel, up to the first one lost. The survivors go on with new strength."""
    count, results, places = stage['playerCount'], [], stage['place'].split()
    for i, enemy in enumerate(stage['enemies'].split()):
        distance = DUEL['Location'][places[i % len(places)]]['rightArchersPositionX']
        us = Side(hero, count, stage.get('health', {}).get(str(i + 1), DUEL['LevelConfiguration']['initialHealth']), distance, Person(skill, rng), abilities[i:i + 1])
        them = Side(enemy, stage['enemyCount'][i], stage['enemyHealth'][i], distance, Computer(COMPUTER['aims'][stage['aim'][i]], rng),
                    stage['enemyAbilities'][i].items(), DUEL['LevelVSComputer']['secondTeamDeflection'])
        results.append(fight(us, them, rng))
        count = len(alive(us.fighters))
        if not count:
            break
    return results


def throws(name, skill, runs):
    """Average damage of a throw at three fighters who never fall."""
    rng, total = random.Random(name + skill), 0
    for run in range(runs):
        foes, person = team('Normal', 3, 1e9, 800), person if run % 4 else Person(skill, rng)
        (x, y), target = foes[0].hand, centre(foes).place
        speed, angle = person.shot(WEAPONS[name], 2 * target - x, HIPS - y)
        total += Flight(WEAPONS[name], x - target, y, speed, angle, foes, rng, person.taps).fly().dealt
    return total / runs


def weapons(pool, scale):
    """No weapon is useless or crushing."""
    names = [name for hero in CAST.values() for name in hero['weapons'].split()]
    found = pool.starmap(throws, [(name, skill, int(2000 * scale)) for name in names for skill in PEOPLE], 1)
    ranks = sorted((mean(found[3 * i:3 * i + 3]), name, found[3 * i:3 * i + 3]) for i, name in enumerate(names))
    for value, name, by_skill in ranks[:3] + ranks[-3:]:
        check(name, by_skill, (10, 10, 10), 50, f'{value:.1f} on average')
    check('best to worst', [ranks[-1][0] / ranks[0][0]], [1], 2.2)


def rehearse(at, skill, runs):
    """Plays a stage again and again with anybody: share of duels won, turns and seconds of one."""
    rng = random.Random(f'{at}{skill}')
    duels = [duel for _ in range(runs)
             for duel in play(STAGES[at], rng.choice([*CAST]), skill, [(name, 0) for name in rng.sample([*POWERS], 3)], rng)]
    return [mean(column) for column in zip(*duels)]


def duel(pool, scale):
    """The first world is a gift, the last one is not, and no duel takes long."""
    found = pool.starmap(rehearse, [(at, skill, int(150 * scale)) for at in range(len(STAGES)) for skill in PEOPLE], 3)
    for world in range(len(ECONOMY['worlds'])):
        stages = [found[3 * at:3 * at + 3] for at, stage in enumerate(STAGES) if stage['world'] == world]
        check(f'world {world}: won, first stage', [won for won, _, _ in stages[0]], (0.9, 0.97, 0.97) if world < 2 else (0.25, 0.35, 0.6), 1)
        check('   won, last stage', [won for won, _, _ in stages[-1]], (0.2, 0.4, 0.6), 1)
        turns, seconds = ([mean(stage[i][k] for stage in stages) for i in range(3)] for k in (1, 2))
        check('   seconds', seconds, (35, 35, 35), 125, f"in {' '.join(f'{t:.1f}' for t in turns)} turns")


def even(ability, level, runs):
    """Share won of a duel between two average players; one of them fires an ability in his third turn."""
    won = 0
    for rng in map(random.Random, range(runs)):
        us, them = (Side('RobinHood', 3, 100, 800, Person('average', rng)) for _ in range(2))
        us.abilities = [None, None, (ability, level)]
        won += fight(us, them, rng)[0]
    return won / runs


def tricks(pool, scale):
    """Every ability helps, none decides alone."""
    names = [name for name in POWERS if name != 'PreciseShot']  # that one only undoes Dodge
    jobs = [(name, level, int(3000 * scale)) for name in names for level in (0, len(POWERS[name]) - 1)]
    plain, *shares = pool.starmap(even, [(None, 0, int(3000 * scale)), *jobs], 1)
    for name, first, last in zip(names, shares[::2], shares[1::2]):
        check(name, [100 * (first - plain), 100 * (last - plain)], [2, 2], 40, 'more duels won in 100, without and with all upgrades')


def career(skill, seed):
    """Half an hour a day in sittings of ten minutes, without adverts, until the whole cast has joined."""
    rng, heroes, gifts = random.Random(seed), ECONOMY['characters'], ECONOMY['DailyGiftSettings']['rewards']
    mine = [name for name, hero in heroes.items() if hero['unlockType'] == 'None'] + [name for name in POWERS if SETTINGS[name]['isInitialUnlocked']]
    coins = ABILITIES['AbilitiesManager']['rerollPrice'] + ECONOMY['worlds'][0]['watchAdWinReward']  # the first chest needs no advert
    seconds, days, at, news = 0, 0, 0, []
    while heroes.keys() - set(mine) and days < 100:
        stage, latest = STAGES[at], [name for name in mine if name in heroes][-5:]
        abilities = [(name, 0) for name in rng.sample([name for name in mine if name in POWERS], 3)]
        results = play(stage, rng.choice(latest), skill, abilities, rng)
        won, joined = results[-1][0], []
        seconds += sum(result[2] + 4 for result in results) + 20
        coins += ECONOMY['worlds'][stage['world']]['winReward' if won else 'loseReward']
        if won:
            at = at % (len(STAGES) - 1) + 1
            joined = [name for name, hero in heroes.items() if hero.get('unlockWorldNumber', 99) <= STAGES[at]['world']]
            joined.append(ECONOMY['prizes'].get(f"{stage['world']}.{stage['stage']}", mine[0]))
        if seconds // 1800 >= days:
            coins += gifts[days % 7]
            days += 1
        for price, name in sorted((hero['unlockCoins'], name) for name, hero in heroes.items() if 'unlockCoins' in hero and name not in mine)[:1]:
            if coins >= price * 4 / 3:  # a quarter of the money goes into upgrades
                coins -= price * 4 / 3
                joined.append(name)
        new = [name for name in joined if name not in mine]
        mine, news = mine + new, news + [seconds] * len(new)
    return news, seconds / 1800


def campaign(pool, scale):
    """Something new in each of the first five sittings, everything within weeks."""
    found = pool.starmap(career, [(skill, seed) for seed in range(max(int(60 * scale), 4)) for skill in PEOPLE], 1)
    players = [found[i::3] for i in range(3)]
    for sitting in range(5):
        lucky = [mean(any(sitting <= at / 600 < sitting + 1 for at in news) for news, _ in who) for who in players]
        check(f'something new in sitting {sitting + 1}', lucky, (0.7, 0.9, 0.9), 1)
    check('days to the whole cast', [mean(days for _, days in who) for who in players], (14, 14, 14), 42)


FAILED = []


def check(what, values, lows, high, more=''):
    """Prints figures, one for each kind of player or a single one, and notes when one leaves its band."""
    good = all(low <= value <= high for low, value in zip(lows, values))
    FAILED.extend([] if good else [what])
    band = f"{' '.join(f'{low:g}' for low in dict.fromkeys(lows))} to {high:g}"
    print(f"{'  ' if good else '!!'} {what:28}", *(f'{value:7.2f}' for value in values), f'  {band:20}', more)


if __name__ == '__main__':
    parts = {'weapons': weapons, 'duel': duel, 'tricks': tricks, 'campaign': campaign}
    arguments = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    arguments.add_argument('part', nargs='?', choices=parts)
    arguments.add_argument('--runs', type=float, default=1)
    chosen = arguments.parse_args()
    with Pool() as workers:
        for name, part in parts.items():
            if chosen.part in (None, name):
                print(f'\n{name}: {part.__doc__}')
                part(workers, chosen.runs)
    sys.exit(1 if FAILED else 0)
