"""Blueprints of duels and their ObjectsSpawner; settings of campaign, abilities, awards, missions and shop.
Made from duel.json, computer.json, abilities.json and economy.json in balance/, and texts/campaign.tsv."""
from blueprint_json import component, snake_case
from files import data, table
from places import formations, named_formations

# Objects that appear in side shows; their blueprints are made by sideshows.py.
FRUIT = 'Apple', 'AppleGreen', 'Lemon', 'Orange', 'Pear', 'Pineapple', 'Pumpkin'
SIDESHOW_OBJECTS = (*FRUIT, 'Bird', 'PowerUp')
# The number of fighters that a stage offers to the player: for free, for an ad, for coins.
OFFERED = {'freeCharacters': 2, 'adAccessCharacters': 1, 'paidCharacter': 1}
ACCESS = ('freeCharacter', 'adCharacter', 'paidCharacter')
RARITIES = ('Common', 'Rare', 'Epic', 'Legend')
UNLOCK_TYPES = ('None', 'Coins', 'WorldCompletion', 'Chest')


# ---------------------------------------------------------------- the match

def duel(kind, cls, **more):
    numbers = data('balance/duel.json')
    common = dict(gameType=kind, charactersTransfrom='Characters', weaponsTransform='Weapons',
                  fxsTransform='Effects', arrowDraggerBlueprint='@levels/ArrowDragger',
                  cameraMoveToWinnerCurve='InOutQuad')
    return {'components': [component(cls, common, numbers['LevelVSComputer'],
                                     cameraSettings=numbers['LevelCameraSettings'], **more)],
            'children': [{'name': name} for name in ('Characters', 'Weapons', 'Effects')]}


def dragger():
    numbers = data('balance/duel.json')
    out = {}
    for kind, field, dot in (('Trajectory', 'trajectoryDrawerBlueprint', 'AimDot'),
                             ('TutorialTrajectory', 'tutorialTrajectoryDrawerBlueprint', 'TutorialDot'),
                             ('AppleTrajectory', 'trajectoryDrawerAppleBlueprint', 'AimDot')):
        drawer = component('TrajectoryDrawer', numbers['TrajectoryDrawer'][field],
                           dotBlueprint='@levels/' + dot, sortingLayer='Overlayer')
        out['blueprints/levels/' + kind] = {'components': [drawer]}
    out['blueprints/levels/ArrowDragger'] = {'components': [component(
        'ArrowDragger', numbers['ArrowDragger'], trajectoryDrawerBlueprint='@levels/Trajectory',
        tutorialTrajectoryDrawerBlueprint='@levels/TutorialTrajectory', greenColor='ink')]}
    return out


def spawner():
    placers = {count: ['@' + path for path in rows] for count, rows in formations().items()}
    # Under 0 are those for any team size, which are only used when a stage names them.
    placers[0] = ['@' + path for path in named_formations()]
    abilities = [each['AbilityType'] for each in data('balance/abilities.json')['abilitySettings']]
    return {'components': [component(
        'ObjectsSpawner',
        objectsBlueprints=['@props/' + kind for kind in SIDESHOW_OBJECTS],
        characters=['@characters/' + row['name'] for row in cast()],
        weaponsDictionary={name: '@weapons/' + name for name in data('balance/weapons.json')['weapons']},
        automaticCharacterPlacers=placers,
        charactersDatabase='CharactersDatabase',
        inGameUiVfxBlueprints={kind: '@ui/AmountFx' + kind
                               for kind in ('Damage', 'CriticalDamage', 'Dodge', 'Hercules', 'Frozen')},
        inGameCharactersVfxBlueprints={kind: '@effects/' + kind
                                       for kind in ('Freeze', 'UnFreeze', 'Vampirism', 'Ricochet')},
        skillActivationsEffectBlueprints={kind: '@effects/Skill' + kind for kind in abilities})]}


def cast():
    """Returns the fighters as players scroll through them: by rarity, then by how they are unlocked."""
    unlocks = data('balance/economy.json')['characters']

    def order(row):
        way = unlocks[row['name']]
        rarity, unlock = row['rarity'], way['unlockType'].split(',')[0]
        for value, known in ((rarity, RARITIES), (unlock, UNLOCK_TYPES)):
            if value not in known:
                raise ValueError('%s has "%s", which is none of %s' % (row['name'], value, ', '.join(known)))
        return (RARITIES.index(rarity), UNLOCK_TYPES.index(unlock),
                way.get('unlockCoins', 0), way.get('unlockWorldNumber', 0))

    return sorted(table('figures/roster.tsv'), key=order)


def database():
    unlocks = data('balance/economy.json')['characters']
    return {'characterDatas': {
        row['name']: dict(nameKey='hero.%s.name' % snake_case(row['name']),
                          descriptionKey='hero.%s.line' % snake_case(row['name']),
                          weaponKey='weapon.%s.name' % snake_case(row['weapons'].split()[0]),
                          characterBlueprint='@characters/' + row['name'], rarity=row['rarity'],
                          **unlocks[row['name']])
        for row in cast()}}


def ability(numbers):
    name = numbers['AbilityType']
    return dict(numbers,
                abilityName='skill.%s.name' % snake_case(name),
                abilityDescription='skill.%s.line' % snake_case(name),
                abilityImage='ability_%s_small' % name,
                abilitySmallImage='ability_%s_disc' % name,
                abilityUpgradeImage='ability_' + name,
                abilityUpgradeLockedImage='ability_%s_locked' % name)


def award(kind, levels):
    return {'name': 'award.%s.name' % snake_case(kind), 'description': 'award.%s.line' % snake_case(kind),
            'achievementType': kind, 'image': 'achievement_' + kind,
            'levels': [dict(each, Image='achievement_' + kind) for each in levels]}


def small_award(kind, numbers):
    """A small award without target values can be won again in every duel."""
    each_time = {} if 'targetValues' in numbers else {'isRepeating': True, 'isCollapsed': True}
    return {'type': kind,
            'localisationName': 'medal.%s.name' % snake_case(kind),
            'localisationDescription': 'medal.%s.line' % snake_case(kind),
            'image': 'medal_' + kind,
            **each_time,
            **numbers}


def mission(kind, steps):
    key = 'mission.%s.' % snake_case(kind)
    has_end = kind not in ('TournamentWins', 'OneWinByCharacters')
    return {'class': 'Mission' + ('BirdsHunt' if kind == 'BirdHunt' else kind),
            'type': kind,
            'descriptionStringStartKey': key + 'start',
            **({'descriptionStringEndKey': key + 'end'} if has_end else {}),
            'parameters': [{'actionCount': count, 'reward': coins} for count, coins in steps]}


def catalogue():
    """The shop's list of all fighters: free from the start, for coins, or not for sale."""
    unlocks = data('balance/economy.json')['characters']
    entries = []
    for row in table('figures/roster.tsv'):
        name, how = row['name'], unlocks[row['name']]
        if how['unlockType'] == 'None':
            access = {'defaultCharacter': True}
        elif 'unlockCoins' in how:
            access = {'priceCoins': how['unlockCoins']}
        else:
            access = {'isUnavailableInShop': True}
        info = dict(characterNameType=name,
                    localizedName='hero.%s.name' % snake_case(name),
                    localizedDescription='hero.%s.line' % snake_case(name),
                    localizedWeaponDescription='weapon.%s.name' % snake_case(row['weapons'].split()[0]))
        item = component('ShopItemCharacter', shopItemID=name, infos=[info], **access)
        entries.append({'name': name, 'components': [item]})
    return {'components': [component('ShopManager', availibleInApps=[entry['name'] for entry in entries])],
            'children': entries}


# ---------------------------------------------------------------- the campaign

def level(row, i, stage, computer):
    """Returns the settings of the duel with index `i` in a stage.
    `row` is from campaign.tsv, `stage` from duel.json, and `computer` from computer.json."""
    # The computer player's accuracy in its first throw, in its second, and in all later ones.
    first, second, later = ({'minAccuracy': low, 'maxAccuracy': high}
                            for low, high in data('balance/computer.json')['aims'][computer['aim'][i]])
    accuracy = {}
    for access in ACCESS:
        accuracy[access + 'BaseAccuracy'] = later
        accuracy[access + 'BaseAccuracyMap'] = [first, second]
    number, places = str(i + 1), row['place'].split()
    ours, theirs = sides(stage.get('formations', {}).get(number, 'Auto'))
    return {'class': 'LevelConfiguration',
            'placerName': ours if ours == 'Auto' else ours + 'Left',
            'enemyPlacerName': theirs if theirs == 'Auto' else theirs + 'Right',
            **data('balance/duel.json')['LevelConfiguration'],
            **data('balance/computer.json')['LevelConfiguration'],
            'playerCount': stage['playerCount'],
            'enemy': row['enemies'].split()[i],
            'enemyCount': stage['enemyCount'][i],
            'location': places[i % len(places)],
            'enemyHealthOverrideMap': {access + 'BaseHealth': stage['enemyHealth'][i] for access in ACCESS},
            'enemyAccuracyOverrideMap': accuracy,
            'enemyAbilities': computer['enemyAbilities'][i],
            **({'initialHealth': stage['health'][number]} if number in stage.get('health', {}) else {})}


def sides(formation):
    """Returns the formations of both teams. `formation` is one for both, or a list of two."""
    return formation if isinstance(formation, list) else (formation, formation)


def alike(name, others):
    """True if a fighter is one of the others, or looks similar to one of them (figures/alike.tsv)."""
    groups = [row['who'].split() for row in table('figures/alike.tsv')]
    return name in others or any(name in group and set(others) & set(group) for group in groups)


def offers(world, rows):
    """Returns {stage: the fighters that it offers to the player} for a world.
    `rows` are its stages in campaign.tsv.

    Leaves out those who look like an opponent there. Fighters who were offered move to the end of the world's
    list, so that all get their turn."""
    queues, out = {key: list(world[key]) for key in OFFERED}, {}
    for row in rows:
        offered = {}
        for key, count in OFFERED.items():
            offered[key] = [name for name in queues[key] if not alike(name, row['enemies'].split())][:count]
            queues[key] = [name for name in queues[key] if name not in offered[key]] + offered[key]
        out[row['stage']] = offered
    return out


def reward(world, prize, is_last):
    """Returns the rewards of a stage: the world's coins, and the prize if there is one.
    Winning the last stage of a world gives twice the coins."""
    out = {key: [{'rewardType': 'Coins', 'count': world[key]}]
           for key in ('winFirstReward', 'winReward', 'loseReward', 'watchAdWinReward', 'watchAdLoseReward')}
    if is_last:
        for key in ('winFirstReward', 'winReward'):
            out[key][0]['count'] *= 2
    if prize:
        abilities = [each['AbilityType'] for each in data('balance/abilities.json')['abilitySettings']]
        if prize in abilities:
            extra = {'rewardType': 'AbilityUnlock', 'abilityType': prize}
        else:
            extra = {'rewardType': 'Character', 'character': prize}
        for key in ('winFirstReward', 'winReward'):
            out[key].append(extra)
    return out


def by_number(stages):
    """Returns {'WORLD.STAGE': numbers} for a list `stages` in assets/balance/."""
    return {'%s.%s' % (each['world'], each['stage']): each for each in stages}


def campaign():
    """Returns the settings of all worlds, stages and duels.
    A stage's file is named after the text key of its name."""
    duels, economy = data('balance/duel.json'), data('balance/economy.json')
    numbers, computer = by_number(duels['stages']), by_number(data('balance/computer.json')['stages'])
    rows, out = table('texts/campaign.tsv'), {}
    worlds = {each['world']: each for each in economy['worlds']}
    stages = {world: [] for world in worlds}
    last = {row['world']: row['stage'] for row in rows}  # the last stage of each world
    offered = {world: offers(each, [row for row in rows if int(row['world']) == world])
               for world, each in worlds.items()}
    for row in rows:
        number, world = '%s.%s' % (row['world'], row['stage']), int(row['world'])
        stage = numbers[number]
        levels = ['levels/%s_%d' % (number, i + 1) for i in range(int(row['duel']))]
        out.update({'settings/' + path: level(row, i, stage, computer[number])
                    for i, path in enumerate(levels)})
        name = 'stages/stage.%s.name' % number
        stages[world].append(name)
        is_last = world > 0 and row['stage'] == last[row['world']]
        out['settings/' + name] = {
            'class': 'StageConfiguration',
            'levels': levels,
            **offered[world][row['stage']],
            'paidCharacterPrice': worlds[world]['paidCharacterPrice'],
            'playerAbilities': stage['playerAbilities'],
            'stageReward': reward(worlds[world], economy['prizes'].get(number), is_last),
            **duels['StageConfiguration']}
    for world, names in stages.items():
        out['settings/worlds/%d' % world] = {
            'class': 'WorldConfiguration', 'id': world,
            'displayName': 'world.%d.name' % world if world else '',
            'stages': names, 'view': 'WorldView%d' % world}
    coming = len(stages)  # one more world, announced as coming soon
    out['settings/worlds/%d' % coming] = {
        'class': 'WorldConfiguration', 'id': coming, 'isComingSoon': True,
        'displayName': 'world.%d.name' % coming, 'view': 'WorldView%d' % coming}
    return out


def made():
    abilities, economy = data('balance/abilities.json'), data('balance/economy.json')
    missions = component('MissionsManager', missions=['missions/' + kind for kind in economy['missions']])
    small_awards = component('MicroachievementsManager', achievements=[
        small_award(kind, numbers) for kind, numbers in economy['smallAwards'].items()])
    daily_gifts = [{'rewardType': 'Coins', 'count': count}
                   for count in economy['DailyGiftSettings']['rewards']]
    return {
        **dragger(),
        **campaign(),
        'blueprints/ObjectsSpawner': spawner(),
        'settings/CharactersDatabase': database(),
        'blueprints/levels/VSComputer': duel('VSComputer', 'LevelVSComputer', areAwardsEarned=True,
                                             victorySound='win', defeatSound='lose'),
        'blueprints/levels/VSHuman': duel('VSHuman', 'LevelVSHuman', victorySound='win',
                                          **data('balance/duel.json')['LevelVSHuman']),
        'blueprints/levels/ComputerVsComputer': duel('ComputerVsComputer', 'LevelComputerVsComputer'),
        'blueprints/levels/FatalityTest': duel('FatalityTest', 'LevelFatalities'),
        'blueprints/levels/Tournament': duel('Tournament', 'LevelTournament', areAwardsEarned=True),
        **{'settings/abilities/' + each['AbilityType']: ability(each)
           for each in abilities['abilitySettings']},
        **{'settings/achievements/' + kind: award(kind, levels)
           for kind, levels in economy['achievements'].items()},
        **{'settings/missions/' + kind: mission(kind, steps) for kind, steps in economy['missions'].items()},
        'blueprints/managers/MissionsManager': {'components': [missions]},
        'blueprints/managers/MicroachievementsManager': {'components': [small_awards]},
        'blueprints/managers/ShopManager': catalogue(),
        'settings/DailyGiftSettings': {'rewards': daily_gifts},
    }
