"""Blueprints of the weapons' finishing scenes (SCENES) and of the props that appear in them (PROPS)."""
import copy

from blueprint_json import component
from fatalities import BUILDS, on_bones, scene
from files import data, drawing, exists
from weapons import colliders

# The sorting layer of what isn't dimmed during a finishing scene. LIT + '_Back' is behind the fighters.
LIT = 'FatalityDimIgnore'


def picture(art, order, **more):
    return component('Picture', art=art, **more, sortingLayer=LIT, order=order)


def falling(path, mass):
    """The components that let a prop fall: a rigid body with the drawing's colliders."""
    return [component('RigidBody', mass=mass),
            *[component('PolygonCollider', points=points, bounciness=0.2)
              for points in colliders(path + '.svg').values()]]


def prop(name, *more, art=None, mass=None, order=0, back=False, **looks):
    """A drawing from assets/props/, animated if it has a skeleton. With `mass`, it falls.

    `more`: other components. `art`: the drawing, if it has another name than the prop.
    `back`: behind the fighters. `looks`: more fields of the Skeleton or Picture."""
    path = 'props/' + (art or name)
    looks.update(sortingLayer=LIT + '_Back' if back else LIT, order=order)
    if exists(path + '.json'):
        drawn = component('Skeleton', looks, skeleton=path)
    else:
        drawn = component('Picture', looks, art=path)
    return {'name': name, 'components': [*more, drawn, *(falling(path, mass) if mass else [])]}


def surrounding_prop(name, back=-1, front=2):
    """A prop with one part behind the victim and one in front."""
    return {'name': name, 'components': [
        dict(picture('props/' + name, back, part='back'), shadow=False),
        dict(picture('props/' + name, front, part='front'), shadow=False)]}


def dancer(number):
    skeleton = component('Skeleton', skeleton='animation/skeleton', art='props/TwerkingWoman%d' % number,
                         animation='idle', sortingLayer=LIT + '_Back', order=1)
    return {'name': 'Dancer', 'components': [skeleton]}


def arrow(weapon, trail):
    return {'name': 'Arrow', 'components': [
        component('FatalityArrowKatniss', brickTrailEffectBlueprint=trail,
                  soundCollisionName='green_arrow_collision'),
        component('RigidBody', mass=5),
        picture('weapons/' + weapon, 1),
        component('BoxCollider', size=[60, 8])]}


def shower(brick, count, height, aside=0, **more):
    bricks = component('FatalityBricks', brickBlueprint='@props/' + brick, numberOfBricks=count,
                       brickSpawnPoint=[aside, height], **more)
    return {'components': [bricks]}


def weapon_picture(weapon):
    """The picture of a weapon, used as a prop."""
    return {'name': weapon, 'components': [picture('weapons/' + weapon, 61)]}


def weapon_component(weapon, order=61, animation='idle'):
    """A component that shows a weapon as in the fighter's hand, with its animation if it has one."""
    art, looks = 'weapons/' + weapon, dict(sortingLayer=LIT, order=order)
    if exists(art + '.json'):
        return component('Skeleton', looks, skeleton=art, animation=animation)
    return component('Picture', looks, art=art)


def idle_weapon(weapon, order=60, layer=LIT):
    """A component that plays a weapon's animation `idle`."""
    return component('Skeleton', skeleton='weapons/' + weapon, animation='idle',
                     sortingLayer=layer, order=order)


def enlarged_weapon(weapon, size, angle=0, shaft=False):
    """An enlarged weapon that stands on the ground. `angle` 90 turns its tip up, -90 down.
    Its middle is above the prop's position, or with `shaft` the line of its shaft."""
    x, y, wide, high = map(float, drawing('weapons/%s.svg' % weapon).get('viewBox').split())
    at = {0: [-x - wide / 2, y + high], 90: [-y - high / 2, -x], -90: [y + high / 2, x + wide]}[angle]
    if shaft:
        at[0] = 0
    return {'name': weapon, 'scale': size, 'children': [
        {'name': 'Art', 'position': at, 'angle': angle, 'components': [weapon_component(weapon)]}]}


def piece(name, size=1, order=61):
    """A small drawing, given by its path in assets/."""
    return {'name': name.split('/')[-1], 'scale': size, 'components': [picture(name, order)]}


def limbs(effect):
    return on_bones(effect, 'head', 'arm_l', 'arm_r', 'thigh_l', 'thigh_r')


PROPS = {
    'RuneCircle': prop('RuneCircle', order=-1),
    'VolleyArrow': weapon_picture('ArrowUpgrade'),
    'Skull': {**prop('Skull'), 'scale': 0.8},
    'Lumber': prop('Lumber', order=1),
    'Beaver': prop('Beaver', animation='idle', order=2),
    'Moon': prop('Moon', animation='idle', mass=4000, order=2),
    # The column lands behind the victim.
    'MusicColumn': {**prop('MusicColumn', mass=4000, back=True), 'layer': 'CharacterGuts'},
    'HangingMedallion': {'name': 'Medallion', 'children': [  # hangs from the end of its chain
        {'name': 'Art', 'angle': -90, 'components': [weapon_component('Medallion', order=50)]}]},
    'LikeSign': prop('LikeSign', order=61),
    'Crab': prop('Crab', order=2),
    'GolfClub': {**prop('GolfClub', order=64), 'scale': 1.1},
    'Feather': {**prop('Feather', order=63), 'scale': 0.65},
    'TeaDrop': piece('effects/pieces/TeaDrop'),
    'TeaString': prop('TeaString', order=64),
    # The parasol is solid at once, while its drawing still unfolds.
    'Parasol': {'name': 'Parasol', 'components': falling('props/Parasol', mass=1),
                'children': [prop('Parasol', order=-1)], 'scale': 0.9},
    'Portal': {'name': 'Portal', 'children': [  # its position is the middle of the hole
        {**prop('Portal', back=True, animation='open', loop=False), 'position': [0, -130]}]},
    'Hatchet': weapon_picture('HatchetUpgrade'),
    'BurningBall': weapon_picture('BurningBallUpgrade'),
    'Boomerang': weapon_picture('Boomerang'),
    'MagicianAquarium': prop('MagicianAquarium', animation='idle', order=1),
    'Legcuffs': {'name': 'Legcuffs', 'children': [  # its position is the cuff from which it hangs
        {**prop('Legcuffs', animation='idle', order=1), 'position': [95, -140]}]},
    'Piranha': prop('Piranha', animation='swim', order=1),
    'BigShark': prop('BigShark', order=1),
    'Dynamite': prop('Dynamite',
                     component('FatalityTNT', breakProbability=0,
                               explodeEffectBlueprint='effects/ExplosionSmall',
                               brickCollisionEffectBlueprint='effects/Dust',
                               soundCollisionName='brick_ground_hit'),
                     art='FatalityTNTSingle', mass=20, animation='burn'),
    'FallingBrick': prop('FallingBrick',
                         component('FatalityBrick', breakProbability=0,
                                   brickCollisionEffectBlueprint='effects/Dust',
                                   soundCollisionName='brick_ground_hit'),
                         art='FallingBrick1', mass=40),
    'FallingSign': {**prop('FallingSign', art='SignFalling', mass=2000, order=2), 'scale': 1.5},
    'RainingArrow': arrow('KatnissArrow', trail='effects/TrailSmoke'),
    'LateArrow': {**arrow('FireworkArrow', trail='effects/TrailFire'), 'scale': 1.9},
    'Bricks': shower('FallingBrick', 7, 900, brickLeftBorder=190, brickRightBorder=190,
                     isBricksVerticalSpeedNeeded=True, brickStartVerticalSpeed=-700, delayBetweenBricks=0.1),
    'DynamiteRain': shower('Dynamite', 9, 800, brickLeftBorder=150, brickRightBorder=150,
                           isBricksVerticalSpeedNeeded=True, brickStartVerticalSpeed=-600,
                           delayBetweenBricks=0.08),
    'ArrowRain': shower('RainingArrow', 12, 900, brickLeftBorder=230, brickRightBorder=230,
                        isBricksVerticalSpeedNeeded=True, delayBetweenBricks=0.06),
    'LastArrow': shower('LateArrow', 1, 900, aside=-300, brickStartVerticalSpeed=-800),
    **{name: prop(name, order=61)
       for name in ('LongHook', 'ScorePaddle', 'FlowerPot', 'WetFloor', 'LongRope', 'Portrait', 'StageLamp',
                    'NoParking', 'WheelClamp')},
    'SwingingRope': {'name': 'SwingingRope', 'children': [  # swings about a point high above
        {**prop('LongRope', order=-1), 'position': [0, -600]}]},
    'Rose': prop('Rose', order=62),
    'Sandbag': prop('Sandbag', order=60),
    'AcidPuddle': prop('AcidPuddle', order=60),
    'AcidEyes': prop('AcidEyes', order=65),
    'AshHeap': prop('AshHeap', order=60),
    'AshBucket': prop('AshBucket', order=60),
    'Goal': {**prop('Goal', order=-1), 'scale': 1.15},
    'OldBulb': {'name': 'OldBulb', 'scale': 1.5,
                'children': [{**prop('OldBulb', order=60), 'position': [0, -28]}]},
    'Plaster': piece('effects/pieces/Plaster', 2.4),
    'Pigeon': prop('Pigeon', art='BirdPigeon', animation='fly', order=60),
    'PluckedPigeon': {**prop('PluckedPigeon', art='BirdDead', animation='shock', order=64), 'scale': 2.2},
    'StandingDoor': {'name': 'StandingDoor', 'scale': 2.2, 'children': [
        {'name': 'Art', 'position': [0, 45], 'angle': 90, 'components': [idle_weapon('Door')]}]},
    'TameDog': {'name': 'TameDog', 'scale': 1.7, 'children': [
        {'name': 'Art', 'position': [0, 27], 'components': [idle_weapon('Dog', layer=LIT + '_Back')]}]},
    'TameCat': {'name': 'TameCat', 'scale': 1.7, 'children': [
        {'name': 'Art', 'position': [0, 16], 'components': [idle_weapon('Cat')]}]},
    'MagicSkull': {'name': 'MagicSkull', 'scale': 1.6, 'components': [idle_weapon('MagicSkull', order=61)]},
    'BigEgg': {**prop('BigEgg', order=60), 'scale': 1.5},
    'HungryTeeth': piece('effects/pieces/Teeth', 2.2),
    'SmallJet': {'name': 'SmallJet', 'scale': 0.8, 'components': [picture('weapons/pieces/Fountain', 50)]},
    'Singer': {'name': 'Singer', 'scale': 2.7, 'components': [idle_weapon('Microphone')]},
    'Ghost': {'name': 'Ghost', 'components': [picture('effects/pieces/Ghost', 60)]},
    'ServedApple': prop('ServedApple', art='Apple', order=64),
    'DroppedApple': {**prop('DroppedApple', art='Apple', order=60), 'scale': 1.5},
    'Arrow': weapon_picture('Arrow'),
    'Shovel': {**weapon_picture('Shovel'), 'scale': 1.7},
    'TallCard': prop('TallCard', order=60),
    'Crown': prop('Crown', order=63),
    'SnowHead': {'name': 'SnowHead', 'scale': 1.7, 'children': [  # turns about its centre
        {**weapon_picture('Snowball'), 'position': [-16, -5]}]},
    'Snowman': prop('Snowman', order=60),
    'Snake': {**prop('Snake', order=61), 'scale': 1.6},
    'Podium': prop('Podium', order=-1),
    'RedMark': {'name': 'RedMark', 'children': [
        {**prop('RedStroke', order=61), 'name': name, 'position': [x, 165], 'angle': angle, 'active': False}
        for name, x, angle in (('down', -127, -45), ('up', 127, -135))]},
    'LoveLetter': prop('LoveLetter', order=62),
    'PunchGlove': {**prop('PunchGlove', order=61), 'scale': 1.15},
    'Postman': {**prop('BirdPigeon', animation='fly', order=60), 'scale': 1.2},
    'Mammoth': {**prop('Mammoth', animation='limp', order=61), 'scale': 1.2},
    'ServedDish': {**prop('Dish', animation='closed', order=61), 'scale': 1.35},
    'ChoppingBoard': {**prop('ChoppingBoard', order=-2), 'scale': 1.12},
    'Sprout': prop('Sprout', order=62),
    'Correction': prop('Correction', order=60),
    'Goldfish': prop('Goldfish', animation='swim', order=1),
    'Fork': prop('Fork', order=60),
    'Knife': prop('Knife', order=60),
    'Cone': {**prop('Cone', order=61), 'scale': 1.4},
    'Flagpole': prop('Flagpole', order=-1),
    'BareHole': {**prop('Portal', animation='open', loop=False, order=60)},
    'PaperStar': piece('weapons/pieces/PaperStar', 2.2, order=59),
    'LargePaperStar': piece('weapons/pieces/PaperStar', 8.5, order=60),
    'WheelStick': prop('WheelStick', order=59),
    'Pedestal': prop('Pedestal', order=59),
    'Target': prop('Target', order=59),
    'RabbitBack': {**prop('RabbitBack', order=62), 'scale': 0.9},
    'Bung': {**prop('Bung', order=62), 'scale': 1.4},
    'CoverCard': {**prop('TallCard', order=63), 'scale': 1.55},
    'FishBones': piece('weapons/pieces/FishBones', 2.6),
    'LargeFishBones': piece('weapons/pieces/FishBones', 5),
    'Life': {**prop('Life', order=61), 'scale': 1.1},
    'HugeTomahawk': {'name': 'HugeTomahawk', 'scale': 3.2, 'children': [
        {'name': 'Art', 'position': [0, 34], 'angle': -135,
         'components': [weapon_component('Tomahawk', order=-2)]}]},
    'HalfFigure': {'name': 'HalfFigure', 'components': [component('HalfFigure')]},
    'Reduced': {**prop('Reduced', order=63), 'scale': 0.85},
    'Snapshot': surrounding_prop('Snapshot', 60, 64),
    'NeckFork': prop('NeckFork', order=61),
    'CrackedPane': {'name': 'CrackedPane', 'scale': 1.6, 'components': [
        component('Picture', art='props/CrackedPane', sortingLayer='Overlayer', order=-1)]},
    'HugeGamepad': enlarged_weapon('Gamepad', 2.6),
    'HugeSaucer': enlarged_weapon('AlienProbe', 3),
    'HugeRocket': enlarged_weapon('Rocket', 2.5, 90),
    'LargeCan': enlarged_weapon('TrashCan', 1.7),
    'HugeHammer': enlarged_weapon('Mjolnir', 1.75, -90),
    'LargeBoard': enlarged_weapon('Skate', 1.8),
    'SockCat': enlarged_weapon('NyanCat', 3.4),
    'Hairball': prop('Hairball', order=61),
    'FreeChair': enlarged_weapon('Chair', 1.25, -90),
    'LargeBroom': enlarged_weapon('Broomstick', 1.7, 90),
    'LargeCrowbar': enlarged_weapon('Crowbar', 1.8, 90, shaft=True),
    'LargePlunger': enlarged_weapon('Plunger', 1.6, -90),
    'ToyArrow': enlarged_weapon('Plunger', 0.9, -90),
    'LargePhone': enlarged_weapon('Phone', 1.3),
    'Receiver': {'name': 'Receiver', 'components': [picture('weapons/Phone', 63, part='base')]},
    'LargeHatchet': enlarged_weapon('Hatchet', 2.3, -90),
    'LargeMelon': enlarged_weapon('Watermelon', 1.9),
    'MirrorBall': enlarged_weapon('TronDisk', 1.6),
    'Roasting': {'name': 'Roasting', 'children': [
        {'name': 'Stick', 'scale': 1.9, 'children': [  # turns in the hand
            {'name': 'Art', 'position': [30, 0], 'components': [weapon_component('Marshmallow')]}]},
        prop('RoastersHand', order=62)]},
    **{'Thrown' + weapon: {'name': weapon, 'components': [weapon_component(weapon)]}
       for weapon in ('Machete', 'Kunai', 'Lightsaber', 'LongSword',
                      'Hatchet', 'Meat', 'Propeller', 'Sword')},
    'FetchingDog': {'name': 'FetchingDog', 'scale': 1.9, 'children': [
        {'name': 'Art', 'position': [0, 27], 'components': [idle_weapon('Dog')]},
        {'name': 'Thing', 'position': [62, 22], 'angle': 12, 'layer': 'CharacterGuts',
         'components': [picture('weapons/Stick', 61),
                        component('BoxCollider', size=[80, 10], bounciness=0.3)]}]},
    **{'Dancer%d' % i: dancer(i) for i in range(1, 5)},
    'JackBox': {**prop('JackBox', order=60), 'scale': 1.15},
    'Coil': prop('Coil', order=61),
    'WineBarrel': {**prop('WineBarrel', order=60), 'scale': 1.1},
    'Diamond': {**prop('Diamond', order=60), 'scale': 1.9},
    'CatPaw': {**prop('CatPaw', order=62), 'scale': 1.15},
    'Fridge': {**prop('Fridge', order=60), 'scale': 1.15},
    'BigCatch': {**prop('BigCatch', order=-1), 'scale': 1.12},
    'FireBucket': {**prop('FireBucket', order=61), 'scale': 1.3},
    'DuckSign': {**prop('DuckSign', art='SignDucks', mass=2000, order=2), 'scale': 1.65},
    'Duck': {**prop('BirdDuck', animation='fly', order=62), 'scale': 1.7},
    'PerchingPigeon': {**prop('BirdPigeon', animation='fly', order=62), 'scale': 0.85},
    'HeavyGoose': {**prop('BirdGoose', animation='fly', order=62), 'scale': 1.6},
    'Doorway': prop('Doorway', order=58),
    'Reader': prop('Reader', order=64),
    'Loo': {'name': 'Loo', 'components': [
        picture('props/Loo', 59, part='back'), picture('props/Loo', 63, part='front')]},
    'Bundle': prop('Bundle', art='MoneyPile', order=63),
    'RodeoFlag': {'name': 'RodeoFlag', 'components': [
        component('RigidBody', mass=400),
        component('BoxCollider', size=[24, 180], center=[0, 90]),
        *prop('RodeoFlag', animation='fly', order=-1)['components']]},
    'Guitarist': prop('Guitarist', order=-1),
    'GuitaristArms': prop('GuitaristArms', order=62),
    'PondDuck': prop('Duck', order=60),
    'Tomato': {**prop('Tomato', order=61), 'scale': 1.5},
    'Hook': prop('Hook', order=-1),
    'Rainbow': prop('Rainbow', order=-1),
    'GoldPot': surrounding_prop('GoldPot', -1, 63),
    'EggCup': {**prop('EggCup', order=63), 'scale': 1.25},
    'EggTop': prop('EggTop', order=64),
    'FriedEgg': {**prop('FriedEgg', order=58), 'scale': 1.15},
    'Chopstick': prop('Chopstick', order=63),
    'CleanSkull': piece('effects/pieces/Skull', 1.25),
    'TreeRings': {**prop('TreeRings', order=62), 'scale': 1.2},
    'BroomHandle': {**prop('BroomHandle', order=60), 'scale': 1.6},
    'AngryFist': {**prop('AngryFist', order=60), 'scale': 1.25},
    'BassHead': enlarged_weapon('DubStepGrenade', 1.8),
    'Fox': {**prop('Fox', order=60), 'scale': 1.15},
    'Astronaut': {**prop('Astronaut', order=62), 'scale': 1.3},
    'MoonFlag': enlarged_weapon('FlagUpgrade', 1.2, 90, shaft=True),
    'ClueMark': prop('ClueMark', order=62),
    'Vacuum': {**prop('Vacuum', order=62), 'scale': 1.3},
    'Piano': {**prop('Piano', order=63), 'scale': 1.2},
    'Culprit': piece('weapons/pieces/BananaSkin', 2),
    'MobileHome': enlarged_weapon('TurtleShell', 3.4),
    'Escape': {'name': 'Escape', 'scale': 1.3, 'children': [
        {**prop('Parachute', order=60), 'active': False},
        {'name': 'Raccoon', 'position': [-15, -55], 'scale': 1.25,
         'components': [weapon_component('Raccoon', animation='sail')]}]},
    # Props that ride by, drop from above or grow out of the ground.
    'Bike': prop('Bike', animation='ride'),
    'TrashCar': prop('TrashCar', animation='fatality_loop'),
    'Kite': prop('Kite', animation='ride'),
    'SharkFin': {**prop('SharkFin'), 'scale': 1.3},
    'Haystack': surrounding_prop('Haystack', 61, 63),
    'RocketBlock': prop('RocketBlock',
                        component('FatalityRocket', brickCollisionEffectBlueprint='effects/Explosion',
                                  brickTrailEffectBlueprint='effects/TrailFire'),
                        animation='fly', mass=60, order=2),
    'Turkey': {**prop('Turkey', art='FatalityTurkey', animation='fly', back=True),
               'children': [{'name': 'beak', 'components': [component('BoneFollower')]}]},
    'LootCrate': {**prop('LootCrate', order=2), 'scale': 0.85},
    'Locker': {**prop('Locker', order=2), 'scale': 1.3},
    'Tombstone': prop('Tombstone', order=2),
    'SpikyTree': prop('SpikyTree'),
    'Boer': prop('Boer', order=1),
    'NewHead': prop('NewHead', animation='animation', order=2),
    'SpaceShip': {**prop('SpaceShip', order=2), 'scale': 0.7},
    'SpaceShipBullet': prop('SpaceShipBullet', order=3),
    'Tentacle': prop('Tentacle', order=1),
    'SmallTentacle': prop('SmallTentacle', order=2),
    'CaptainsCap': {'name': 'CaptainsCap', 'scale': 0.8,
                    'components': [picture('props/Tentacle', 62, part='cap')]},
    'IceSpear': {**prop('IceSpear', order=2), 'scale': 0.8},
    'IceBlockBig': {**prop('IceBlockBig', order=-1), 'scale': 0.8},
    **{'IceCoat' + build: surrounding_prop('IceCoat' + build) for build in BUILDS},
    'IceCreamVan': prop('IceCreamVan', mass=2000, order=2),
    'MoneyPile': {
        **prop('MoneyPile',
               component('FatalityBrick', breakProbability=0, soundCollisionName='money_box_filling'),
               mass=40),
        'layer': 'Default'},
    'FallingSuitcase': {
        'name': 'FallingSuitcase', 'components': [component('RigidBody', mass=1500)],
        'children': [{'name': 'Art', 'angle': -90, 'scale': [4, 4, 1],
                      'components': [picture('weapons/Suitcase', 2),
                                     component('BoxCollider', size=[50, 64], center=[25, 0])]}]},
}

SCENES = {
    'Arrow': scene('FatalityArrow', time=7, appleBlueprint='@props/DroppedApple',
                   arrowBlueprint='@props/Arrow'),
    'AcidBottle': scene('FatalityAcidBottle', isOneJoke=True, time=7.4, decal='DecalOnAll', wound='Acid',
                        boneSystems=on_bones('Corroding', 'body'), puddleBlueprint='@props/AcidPuddle',
                        eyesBlueprint='@props/AcidEyes'),
    'Baguette': scene('FatalityBaguette', time=5.6, fallsAtOnce=True, height=340,
                      duckBlueprint='@props/PondDuck', crumbsBlueprint='effects/Crumbs'),
    'Barrel': scene('FatalityBarrel', isOneJoke=True, time=9, barrelBlueprint='@props/WineBarrel',
                    bungBlueprint='@props/Bung', wineBlueprint='effects/WineJet'),
    'Cat': scene('FatalityCat', time=6.4, catBlueprint='@props/TameCat', pedestalBlueprint='@props/Pedestal'),
    'Cleaver': scene('FatalityCleaver', time=9, chopstickBlueprint='@props/Chopstick',
                     skullBlueprint='@props/CleanSkull'),
    'Dog': scene('FatalityDog', time=5, dogBlueprint='@props/TameDog'),
    'Door': scene('FatalityDoor', time=8, fallsAtOnce=True,
                  doorBlueprint='@props/StandingDoor', doorwayBlueprint='@props/Doorway',
                  looBlueprint='@props/Loo', readerBlueprint='@props/Reader'),
    'Microphone': scene('FatalityMicrophone', isOneJoke=True, time=7.4, applauseBlueprint='effects/Likes',
                        singerBlueprint='@props/Singer', tomatoBlueprint='@props/Tomato',
                        hookBlueprint='@props/Hook'),
    'Molotov': scene('FatalityMolotov', isOneJoke=True, time=8, fire='ExplosionFire', decal='DecalOnAll',
                     wound='Scorch', boneSystems=on_bones('Burning', 'body'), ashBlueprint='@props/AshHeap',
                     bucketBlueprint='@props/FireBucket', colleagueBlueprint='@props/AshBucket',
                     fireBlueprint='effects/Burning'),
    'Swordfish': scene('FatalitySwordfish', isOneJoke=True, time=6, postBlueprint='@props/BigCatch'),
    'Syringe': scene('FatalitySyringe', time=7, plasterBlueprint='@props/Plaster'),
    'Card': scene('FatalityCard', time=10, fallsAtOnce=True, cardBlueprint='@props/TallCard',
                  rabbitBlueprint='@props/RabbitBack'),
    'Flag': scene('FatalityFlag', isOneJoke=True, time=9, blueprintSatelite='@gore/FallingFlag',
                  spawnHeight=700, bodyName='head', clubBlueprint='@props/GolfClub',
                  scoreBlueprint='@props/ScorePaddle'),
    'FrozenSpear': scene('FatalityStatue', isOneJoke=True, time=7, freezeExplodeDelay=1.1,
                         freeze='FatalityStatue', boneSystems=on_bones('Chill', 'body'),
                         pigeonBlueprint='@props/Pigeon', featherBlueprint='@props/Feather',
                         coatBlueprint='@props/IceCoatPlumpy', pluckedBlueprint='@props/PluckedPigeon'),
    'RoadSign': scene('FatalityRoadSign', isOneJoke=True, time=7.4, blueprintSatelite='@props/DuckSign',
                      spawnPoint=[0, 900], startVerticalSpeed=-800, delayBeforeStart=0.3,
                      isApplyCharacterRagdollNeeded=False, shakeForce=14,
                      characterCollisionSound='satellite_character_collision', groundMask='@gore/Mark',
                      duckBlueprint='@props/Duck', shouldPierceInGround=True),
    'Mjolnir': scene('FatalityMjolnir', isOneJoke=True, time=9, shock='FatalityShockBones',
                     ghostBlueprint='@props/Ghost', hammerBlueprint='@props/HugeHammer'),
    'Machete': scene('FatalityMachete', time=8, fallsAtOnce=True, thing='@props/ThrownMachete',
                     snakeBlueprint='@props/Snake'),
    'Kunai': scene('FatalityKunai', time=8, fallsAtOnce=True, height=340, thing='@props/ThrownKunai',
                   foxBlueprint='@props/Fox'),
    'LoveArrow': scene('FatalityLoveArrow', time=8, fallsAtOnce=True, height=360,
                       postmanBlueprint='@props/Postman', letterBlueprint='@props/LoveLetter',
                       gloveBlueprint='@props/PunchGlove'),
    'Lightsaber': scene('FatalityLightsaber', time=6.6, fallsAtOnce=True, height=380,
                        thing='@props/ThrownLightsaber', ghostBlueprint='@props/Ghost'),
    'AxeGuitar': scene('FatalityAxeGuitar', isOneJoke=True, time=6, chordBlueprint='effects/ExplosionMusic',
                       guitarBlueprint='@props/Guitarist', armsBlueprint='@props/GuitaristArms'),
    'TrashCan': scene('FatalityTrashCan', time=9, fallsAtOnce=True, height=380,
                      canBlueprint='@props/LargeCan', bonesBlueprint='@props/LargeFishBones'),
    'Gamepad': scene('FatalityGamepad', isOneJoke=True, time=10, lifeBlueprint='@props/Life',
                     padBlueprint='@props/HugeGamepad'),
    'AlienProbe': scene('FatalityAlienProbe', isOneJoke=True, time=8, saucerBlueprint='@props/HugeSaucer',
                        stringBlueprint='@props/TeaString', cup=[0, 50, 0]),
    'Chainsaw': scene('FatalityChainsaw', isOneJoke=True, time=6, leavesBlueprint='effects/Timber',
                      ringsBlueprint='@props/TreeRings'),
    'Marshmallow': scene('FatalityMarshmallow', time=6.4, height=340, fireBlueprint='effects/Burning',
                         guestBlueprint='@props/Roasting'),
    'OlympicSpear': scene('FatalityOlympicSpear', isOneJoke=True, time=4.6, podiumBlueprint='@props/Podium'),
    'FireworkArrow': scene('FatalityFireworkArrow', time=6.6, explode='Pop', brain='Pop', blood='Pop',
                           isExplodeCollidedObject=False, smoulderEffectBlueprint='effects/Smoulder',
                           jetBlueprint='effects/TrailFire', starsBlueprint='effects/FireworkBurst'),
    'BigKnife': scene('FatalityBigKnife', isOneJoke=True, time=7, boardBlueprint='@props/ChoppingBoard'),
    'Shield': scene('FatalityShield', time=5.4, height=320, dishBlueprint='@props/ServedDish',
                    appleBlueprint='@props/ServedApple', cutlery=['@props/Fork', '@props/Knife']),
    'Hatchet': scene('FatalityHatchet', time=8, fallsAtOnce=True, height=320, thing='@props/ThrownHatchet',
                     halfBlueprint='@props/LargeHatchet'),
    'Meat': scene('FatalityMeat', time=7.4, height=400, thing='@props/ThrownMeat',
                  mammothBlueprint='@props/Mammoth'),
    'MagicArrow': scene('FatalityMagicArrow', isOneJoke=True, time=9, delayBeforeStart=1.6,
                        holeEffectBlueprint='effects/WeaponMagicArrowHoleActivation',
                        holeBlueprint='@props/BareHole'),
    'Spear': scene('FatalitySpear', isOneJoke=True, time=7, pigeonBlueprint='@props/PerchingPigeon',
                   gooseBlueprint='@props/HeavyGoose'),
    'Propeller': scene('FatalityPropeller', time=7, fallsAtOnce=True, height=400,
                       thing='@props/ThrownPropeller'),
    'LongSword': scene('FatalityLongSword', time=7, fallsAtOnce=True, height=380,
                       thing='@props/ThrownLongSword'),
    'NyanCat': scene('FatalityNyanCat', isOneJoke=True, time=7, catBlueprint='@props/SockCat',
                     hairballBlueprint='@props/Hairball'),
    'PaperPlane': scene('FatalityPaperPlane', isOneJoke=True, time=6, markBlueprint='@props/RedMark',
                        correctionBlueprint='@props/Correction'),
    'Phone': scene('FatalityPhone', time=8, fallsAtOnce=True, phoneBlueprint='@props/LargePhone',
                   receiverBlueprint='@props/Receiver', ghostBlueprint='@props/Ghost'),
    'Rocket': scene('FatalityGoldfish', isOneJoke=True, time=7, rocketBlueprint='@props/HugeRocket',
                    pilotBlueprint='@props/Astronaut', flagBlueprint='@props/MoonFlag'),
    'TronDisk': scene('FatalityTronDisk', time=8, ballBlueprint='@props/MirrorBall',
                      lightBlueprint='effects/Disco'),
    'Watermelon': scene('FatalityWatermelon', time=8, smoulderEffectBlueprint='effects/Smoulder',
                        sproutBlueprint='@props/Sprout', melonBlueprint='@props/LargeMelon'),
    'Snowball': scene('FatalitySnowman', isOneJoke=True, time=7, boneSystems=on_bones('Chill', 'body'),
                      snowmanBlueprint='@props/Snowman', headBlueprint='@props/SnowHead'),
    'Sword': scene('FatalitySword', time=8, fallsAtOnce=True, height=340, thing='@props/ThrownSword',
                   ghostBlueprint='@props/Ghost', duckBlueprint='@props/PondDuck',
                   crownBlueprint='@props/Crown'),
    'Stick': scene('FatalityStick', time=5, dogBlueprint='@props/FetchingDog'),
    'KunaiUpgrade': scene('FatalityKunaiUpgrade', isOneJoke=True, time=9, pawBlueprint='@props/CatPaw',
                          startFatalityDelay=0.2, runeAnimationBlueprint='@props/RuneCircle',
                          runePositionOffset=170, smallEffectBlueprint='effects/Activate'),
    'ArrowUpgrade': scene('FatalityArrowSimpleUpgrade', isOneJoke=True, time=8, fatalityAnimationDelay=0.15,
                          additionalInterruptedArrowsDelay=0.1, arrowBlueprint='@props/VolleyArrow',
                          totalShotingTime=0.8, shotingWeights=[0.2, 0.8], shotRadius=900, arrowFlyTime=0.35,
                          biteShakeDuration=0.1, biteShakeAmplitude=4, hitForce=350,
                          biteEffectBlueprint='effects/HitSmall', bottomShotWeight=0,
                          targetBlueprint='@props/Target', toyBlueprint='@props/ToyArrow'),
    'Broomstick': scene('FatalityBroom', time=7.6, broomBlueprint='@props/LargeBroom',
                        fatalityAnimationDelay=0.1, skullAnimationBlueprint='@props/Skull',
                        skullPositionOffset=240, skullMouthPositionOffset=20, jointSpeedPerFrame=9),
    'MjolnirUpgrade': scene('FatalityMjolnirUpgrade', isOneJoke=True, time=9, lightning='effects/Lightning',
                            rainbowBlueprint='@props/Rainbow', potBlueprint='@props/GoldPot',
                            flyingBoneSystems=limbs('TrailSmoke'), collidedBoneSystems=limbs('Smoulder'),
                            lightningParameters=[dict(delay=0.2, jumpForce=500, shakeAmplitude=6),
                                                 dict(delay=0.45, jumpForce=600, shakeAmplitude=8),
                                                 dict(delay=0.5, jumpForce=800, shakeAmplitude=14)]),
    'LumberjackFish': scene('FatalityLumberUpgrade', isOneJoke=True, time=8, restoreDelay=1.45,
                            fatalityStartDelay=2, cameraShakeDuration=0.5, cameraShakeAmplitude=14,
                            lumberBlueprint='@props/Lumber', beaverBlueprint='@props/Beaver',
                            crashEffectBlueprint='effects/Splinters'),
    'FlagUpgrade': scene('FatalityFlagUpgrade', isOneJoke=True, time=6.4, blueprintSatelite='@props/Moon',
                         spawnPoint=[300, 1100], startVerticalSpeed=-800, delayBeforeStart=0.2,
                         isApplyCharacterRagdollNeeded=False, isExplodeCharacterNeeded=False, shakeForce=20,
                         groundCollisionEffectBlueprint='effects/GroundBlast',
                         groundEffectBlueprint='effects/GroundBlast', groundEffectsCount=3,
                         groundEffectLength=160, characterTweenerDuration=0.3, moonStartShakeAmplitude=2,
                         moonMovementDuration=0.8, movementGroundEffectsDuration=0.25, moonSpeed=430,
                         poleBlueprint='@props/Flagpole'),
    'Medallion': scene(
        'FatalityMedallion', time=9, blueprintSatelite='@props/MusicColumn', spawnPoint=[145, 800],
        startVerticalSpeed=-1500, delayBeforeStart=0, isApplyCharacterRagdollNeeded=False,
        isExplodeCharacterNeeded=False, shakeForce=14, medallionDisappearEffecctBlueprint='effects/Activate',
        moneyRainEffectBlueprint='effects/MoneyRain', soundEffectBlueprint='effects/MusicWaves',
        medallionBlueprint='@props/HangingMedallion', delay=0, delayBreakUpCharacter=0.75, womansCount=2,
        womansBlueprints=['@props/Dancer%d' % i for i in range(1, 5)], womenOffsetX=310,
        songName='theme_menu_screen_radio', columnDropSoundName='satellite_character_collision'),
    'ZarkAndTeoWeapon': scene('FatalityTeoZarkWeapon', time=6, explodeForce=260, delayBeforeStart=0.25,
                              likeAnimation='@props/LikeSign', likeEffectBlueprint='effects/Likes',
                              photoBlueprint='@props/Snapshot'),
    'Chair': scene('FatalityFoldingChair', isOneJoke=True, time=9, chairBlueprint='@props/FreeChair',
                   ghostBlueprint='@props/Ghost', delayBeforeStart=0.4, smokeEffectBlueprint='effects/Dust',
                   flashOffset=[60, 0, 0], standUpDelay=0.3, bloodEffectMultiplier=1,
                   tavrekFallingSound='satellite_flying'),
    'Crowbar': scene('FatalityCrowbar', time=7, delayCrabAppear=2, timeBeforeHeadExplode=0.1,
                     holeFatalityEffectBlueprint='props/Portal', portalOffset=[0, 150, 0],
                     crabBlueprint='@props/Crab', barBlueprint='@props/LargeCrowbar'),
    'MagicSkull': scene('FatalityMagicSkull', isOneJoke=True, time=7.4, delayBeforeStart=0.05,
                        explodeDelay=0.6, skullBlueprint='@props/MagicSkull', ghostBlueprint='@props/Ghost',
                        runeEffectBlueprint='effects/SkullRune',
                        burningBodyEffectBlueprint='effects/TrailFire'),
    'PlasmaGrenade': scene('FatalityPlasmaGrenade', time=7, explodeCharacterForce=620),
    'HatchetUpgrade': scene('FatalityHatchetBrutality', time=9, cupBlueprint='@props/EggCup',
                            lidBlueprint='@props/EggTop', friedBlueprint='@props/FriedEgg',
                            hatchetBlueprint='@props/Hatchet', fatalityAnimationDelay=0.2,
                            raisePositionOffset=110, biteShakeDuration=0.15, biteShakeAmplitude=8,
                            xOffsetToCharacter=210, rotationSpeed=900, timeMoveToCharacter=0.25,
                            strokeTimes=[0.22, 0.17, 0.14, 0.12, 0.12],
                            chopped=['arm_r', 'shin_l', 'arm_l', 'shin_r', 'head']),
    'BurningBallUpgrade': scene(
        'FatalityBurningBallUpgrade', isOneJoke=True, time=9, xSpeed=1100, xStartDistance=900,
        restoreDelay=0.5, fooballerRunDelay=1.1, ballBlueprint='@props/BurningBall',
        brutalitySounds=[dict(soundName='footballer_brutality_1', touchdownTime=1.6),
                         dict(soundName='footballer_brutality_2', touchdownTime=1.4)]),
    'CardUpgrade': scene('FatalityCardUpgrade', isOneJoke=True, time=9, appearEffect='effects/ExplosionMagic',
                         biteEffectBlueprint='effects/HitSmall', aquariumBlueprint='@props/MagicianAquarium',
                         piranhaBlueprint='@props/Piranha', legcuffsBlueprint='@props/Legcuffs',
                         cardBlueprint='@props/CoverCard', bonesBlueprint='@props/FishBones'),
    'CardFishUpgrade': scene('FatalityCardUpgrade', isOneJoke=True, time=9,
                             appearEffect='effects/ExplosionMagic', biteEffectBlueprint='effects/HitSmall',
                             aquariumBlueprint='@props/MagicianAquarium', piranhaBlueprint='@props/Piranha',
                             legcuffsBlueprint='@props/Legcuffs', latecomerBlueprint='@props/Goldfish'),
    'TridentUpgrade': scene('FatalityCandyTrident', isOneJoke=True, time=8, geyserDelay=0.3, explodeDelay=0.5,
                            bigSharkBlueprint='@props/BigShark', waterEffectBlueprint='effects/Splash',
                            gayserEffectsCount=2, gayserEffectLength=280,
                            gayserEffectBlueprint='effects/Geyser',
                            gayserShakeDuration=1.5, gayserShakeAmplitude=3),
    'DiamondPickaxe': scene('FatalityPickaxe', isOneJoke=True, time=7, diamondBlueprint='@props/Diamond',
                            delayBeforeStart=0.7, fatalityDynamitsBlueprint='@props/DynamiteRain'),
    'KatnissArrow': scene('FatalityBurningArrows', isOneJoke=True, time=9, brain='FatalityPop',
                          startFatalityDelay=0.1, lastArrowDelay=1.25, parasolBlueprint='@props/Parasol',
                          fatalityArrowsBlueprint='@props/ArrowRain',
                          fatalityExplosiveArrowsBlueprint='@props/LastArrow',
                          explodeEffectBlueprint='effects/Explosion'),
    'Brick': scene('FatalityDumpedSign', isOneJoke=True, time=7, pianoBlueprint='@props/Piano',
                   fatalityBricksBlueprint='@props/Bricks', blueprintSatelite='@props/FallingSign',
                   spawnPoint=[0, 900], startVerticalSpeed=-900, delayBeforeStart=1.2,
                   isApplyCharacterRagdollNeeded=False, shakeForce=14,
                   characterCollisionSound='satellite_character_collision'),
    'BurningBall': scene('FatalityBurningBall', time=5.8, blood='FatalityPop', boneSystems=limbs('TrailFire'),
                         goalBlueprint='@props/Goal'),
    'Shuriken': scene('FatalityFireShuriken', isOneJoke=True, time=8, wheelBlueprint='@props/LargePaperStar',
                      stickBlueprint='@props/WheelStick', ghostBlueprint='@props/Ghost', delayBeforeStart=1.4,
                      holeEffectBlueprint='effects/WeaponMagicArrowHoleActivation',
                      partsOfBody=['@props/PaperStar'] * 4, bloodEffectBlueprint='effects/Blood',
                      portalOffset=[190, 60, 0], timeBetweenBodiesPartsAppear=0.1),
    'DubStepGrenade': scene('FatalityDubStepGrenade', time=8, speakerBlueprint='@props/BassHead',
                            handleBlueprint='@props/BroomHandle', fistBlueprint='@props/AngryFist',
                            explode='FatalityPop',
                            pulseCurve=[[0, 1], [0.12, 1.7], [0.25, 1], [0.72, 1], [0.8, 1.5], [1, 2.6]],
                            timePulse=1.6, randomDelay=0.2, pulseParts='Head'),
    'Boomerang': scene('FatalityBoomerang', isOneJoke=True, time=8, boomerangBlueprint='@props/Boomerang'),
    'Crossbar': scene('FatalityCrossbarArrow', isOneJoke=True, time=9, ropeBlueprint='@props/SwingingRope',
                      delayBeforeStart=0.3, throwUpDirection=[0, 570, 0], smokeEffectBlueprint='effects/Dust',
                      slashEffectBlueprint='effects/Sparks'),
    'TrashCanUpgrade': scene('FatalityTrashCar', isOneJoke=True, time=8, bikeBlueprint='@props/TrashCar',
                             delayBike=0.5, bikeSpeed=1500, startDistance=1400, explodeCharacterForce=900,
                             startShakeAmplitude=3, collisionShakeAmplitude=7, collisionShakeDuration=0.6,
                             brutalityEffectDelay=0),
    'Shotgun': scene('FatalityShotgun', isOneJoke=True, time=9, bikeBlueprint='@props/Bike', delayBike=0,
                     bikeSpeed=1200, startDistance=900, terminatorBlockBlueprint='@props/RocketBlock',
                     distanceToBlockRelease=300, blockReleaseForce=900, haystackBlueprint='@props/Haystack'),
    'Turkey': scene('FatalityTurkeys', time=7, turkeyBlueprint='@props/Turkey', eggBlueprint='@props/BigEgg',
                    numberOfTurkeys=3, breakProbability=0.8, gutsProbability=0.3, turkeySpawnPoint=[0, 900],
                    leftBorder=-120, rightBorder=120, delayBeforeStart=0.5, maxDelayBetweenTurkeys=0.25,
                    brainLocalPosition=[14, -6, 0], effectMultiplier=1),
    'Spinner': scene('FatalitySpinner', isOneJoke=True, time=9, delayBeforeRotation=0.3, rotationDuration=1.2,
                     rotationVelocity=660, delayAfterRotation=5, collisionRadiusBegin=30,
                     collisionRadiusEnd=120, collisionRadiusChangeDuration=1, forceAfterCollision=900,
                     removePartEffectBlueprint='effects/Scraps', collisionEffectBlueprint='effects/Sparks'),
    'Raccoon': scene('FatalityRaccoon', isOneJoke=True, time=9, parachuteBlueprint='@props/Escape',
                     preFatalityAnimationDelay=0.1, fatalityAnimationDelay=0.35),
    'Trident': scene('FatalityTrident', isOneJoke=True, time=7, explodeDelay=0.65,
                     fountainEffectBlueprint='effects/Geyser',
                     jetBlueprint='@props/SmallJet', liftHeight=200),
    'Seed': scene('FatalitySpikySeed', isOneJoke=True, time=4.1, spikyTreeBlueprint='@props/SpikyTree',
                  treeAppearDelay=0.25, bloodEffectsDelay=1.5),
    'Plunger': scene('FatalityPlunger', isOneJoke=True, time=7.4, plungerBlueprint='@props/LargePlunger',
                     blockages=['@props/PondDuck'], crateBlueprint='@props/LootCrate', crateSpawnOffsetY=1000,
                     hoverHeight=235, shakeDuration=0.6, shakeAmplitude=14,
                     groundEffectBlueprint='effects/Slam'),
    'Slingshot': scene('FatalitySlingshot', time=6.4, forkBlueprint='@props/NeckFork',
                       paneBlueprint='@props/CrackedPane', lockerBlueprint='@props/Locker',
                       lockerAppearDelay=0.2, lockerFallingHeight=800, lockerFallDuration=0.35,
                       delayBeforeHeadSeparationNormal=0.2, groundEffectBlueprint='effects/Slam'),
    'Kite': scene('FatalityKite', isOneJoke=True, time=12, kiteBlueprint='@props/Kite',
                  finBlueprint='@props/SharkFin', fatalityStartDelay=0, maxOffsetXFromEnemy=1050,
                  offsetXToHitEnemy=560, moveSpeed=720, attackMoveSpeed=1500, afterJumpOffsetY=110,
                  jumpCurve='OutQuad', jumpTime=0.45, minDistanceToAttack=60, attackFinishingTime=0.7,
                  attackFinishingCurve='InQuad', shakeDuration=0.5, shakeAmplitude=14),
    'Jackhammer': scene('FatalityJackhammer', isOneJoke=True, time=8, boerBlueprint='@props/Boer',
                        headBlueprint='@props/NewHead', boerDelay=0.6,
                        bloodEffectBlueprint='effects/BloodFountain',
                        groundEffectBlueprint='effects/GroundBlast'),
    'JokerGrenade': scene('FatalityJokerGrenade', time=7, brain='FatalityPop', timeMoveGrenade=0.3,
                          delayDropLegs=0.3, boxBlueprint='@props/JackBox', coilBlueprint='@props/Coil',
                          ghostBlueprint='@props/Ghost'),
    'AlienProbeUpgrade': scene('FatalityAlienProbeUpgrade', isOneJoke=True, time=14,
                               spaceShipBlueprint='@props/SpaceShip',
                               bulletBlueprint='@props/SpaceShipBullet', dropBlueprint='@props/TeaDrop',
                               fatalityStartDelay=0.1, timeForCameraChangePosition=0.25,
                               cameraVerticalOffset=460, bulletFlyTime=0.18,
                               bigEffectBlueprint='effects/Explosion', smallEffectBlueprint='effects/Shoot'),
    'FrozenSpearUpgrade': scene(
        'FatalityIceBlocks', isOneJoke=True, time=12, fridgeBlueprint='@props/Fridge', throwHeight=190,
        fxIceAppear='effects/ExplosionIce', fxIceBlock='effects/Slam',
        characterIceBlockBlueprints={b: 'props/IceCoat' + b for b in BUILDS},
        iceBlocks=[dict(blueprint='props/IceBlockBig', offsetFromCharacter=190, delay=0.35),
                   dict(blueprint='props/IceSpear', offsetFromCharacter=0, delay=0.4)]),
    'Octopus': scene('FatalityJellyFishUpgraded', isOneJoke=True, time=7.2,
                     tentacleBlueprint='@props/Tentacle', smallTentacleBlueprint='@props/SmallTentacle',
                     capBlueprint='@props/CaptainsCap', groundEffectBlueprint='effects/Slam'),
    'Jellyfish': scene('FatalityJellyFishBrutality', time=5.6, bulbBlueprint='@props/OldBulb'),
    'SubZeroIce': scene('FatalitySubZeroIce', isOneJoke=True, time=5.2,
                        blueprintSatelite='@props/IceCreamVan', spawnPoint=[0, 1000], startVerticalSpeed=-400,
                        delayBeforeStart=0.6, isApplyCharacterRagdollNeeded=False, shakeForce=20,
                        characterCollisionSound='satellite_character_collision',
                        groundCollisionEffectBlueprint='effects/Slam',
                        frostEffectBlueprint='effects/Icebound', crackEffectBlueprint='effects/ExplosionIce',
                        coneBlueprint='@props/Cone'),
    'USAFlag': scene('FatalityUSAFlag', time=7, blueprintSatelite='@props/RodeoFlag', spawnPoint=[0, 900],
                     startVerticalSpeed=-1000, delayBeforeStart=0.15, isApplyCharacterRagdollNeeded=False,
                     isExplodeCharacterNeeded=False, jumpForce=750, fireworksDelay=0.45,
                     fireworksEffectBlueprint='effects/FireworkBurst',
                     characterCollisionSound='satellite_character_collision',
                     sounds=[dict(soundName='arrow_firework_main_explosion', time=0),
                             dict(soundName='arrow_firework_main_explosion', time=0.8),
                             dict(soundName='arrow_firework_main_explosion', time=1.2)]),
    'Suitcase': scene('FatalitySuiteCase', isOneJoke=True, time=10, brain='FatalityPop',
                      bundleBlueprint='@props/Bundle', ghostBlueprint='@props/Ghost',
                      blueprintSatelite='@props/FallingSuitcase', spawnPoint=[0, 1000],
                      startVerticalSpeed=-700, delayBeforeStart=1.25, isApplyCharacterRagdollNeeded=False,
                      shakeForce=18, characterCollisionSound='satellite_character_collision',
                      fatalitiesBricksBlueprints=['@gore/MoneyShower', '@gore/MoneyShower'],
                      moneyFlightEffectBlueprint='effects/MoneyFlight', fatalityDelay=0.1,
                      delayBetweenBricks=0.3, moneyEffectHeight=350, effectMultiplier=3),
    'Tomahawk': scene('FatalityTomahawk', isOneJoke=True, time=7, axeBlueprint='@props/HugeTomahawk',
                      halfBlueprint='@props/HalfFigure', tagBlueprint='@props/Reduced',
                      bloodEffectBlueprint='gore/Stump'),
    'Shovel': scene('FatalityShovel', time=7, shovelBlueprint='@props/Shovel',
                    tombstoneBlueprint='@props/Tombstone', groundEffectBlueprint='effects/Slam'),
    'TurtleShell': scene('FatalityTurtleShell', time=9, homeBlueprint='@props/MobileHome'),
    'Skate': scene('FatalitySkateboard', isOneJoke=True, time=7.4, delayBeforeStart=0.2,
                   checkingGroundDistance=100, burialDepth=34, oneKickBuringDuration=0.12,
                   headDirection=[900, 500], boardBlueprint='@props/LargeBoard'),
}
# Short endings by the theatre's stagehands, for scenes that the player has seen a short while ago.
STAGEHANDS = {
    'Hook': scene('StagehandHook', time=5, prop='@props/LongHook', height=330),
    'Jury': scene('StagehandJury', time=5, prop='@props/ScorePaddle'),
    'Flowers': scene('StagehandFlowers', time=5, prop='@props/Rose', another='@props/FlowerPot'),
    'Portrait': scene('StagehandPortrait', time=5, prop='@props/Portrait'),
    'Sandbag': scene('StagehandSandbag', time=6,
                     prop='@props/LongRope', another='@props/Sandbag', height=420),
    'NoParking': scene('StagehandNoParking', time=5, prop='@props/NoParking', another='@props/WheelClamp'),
    'Lamp': scene('StagehandLamp', time=5, prop='@props/StageLamp', height=420),
    'WetFloor': scene('StagehandWetFloor', time=5, prop='@props/WetFloor'),
    'Detective': scene('StagehandDetective', time=5, prop='@props/ClueMark', another='@props/Culprit'),
    'Vacuum': scene('StagehandVacuum', time=6, prop='@props/Vacuum', height=380),
}
# An exploding zombie, which isn't a weapon.
SCENES['ZombieKamikaze'] = scene('FatalityZombieKamikaze', time=8, isExplodeCollidedObject=False,
                                 smoulderEffectBlueprint='effects/Smoulder',
                                 teethBlueprint='@props/HungryTeeth')
SCENES['EmittedHeart'] = copy.deepcopy(SCENES['LoveArrow'])  # the hearts that a love arrow spawns


def made():
    out = {'blueprints/props/' + name: each for name, each in PROPS.items()}
    out['blueprints/gore/MoneyShower'] = shower('MoneyPile', 6, 900, delayBetweenBricks=0.12,
                                                brickLeftBorder=160, brickRightBorder=160,
                                                brickStartVerticalSpeed=-400)
    for weapon, each in SCENES.items():
        each['components'][0]['typeWeapon'] = weapon
        out['blueprints/fatalities/' + weapon] = each
    out.update({'blueprints/stagehands/' + name: each for name, each in STAGEHANDS.items()})
    # hearts and zombies have no entry in weapons.json
    names = [*data('balance/weapons.json')['weapons'], 'EmittedHeart', 'ZombieKamikaze']
    fatalities = component('Fatalities',
                           fatalityBlueprints=['@fatalities/' + name for name in names],
                           stagehandBlueprints=['@stagehands/' + name for name in STAGEHANDS])
    out['blueprints/Fatalities'] = {'components': [fatalities]}
    return out
