"""Blueprints of the side shows (fruit, birds, zombies) and of their targets.
Made from balance/sideshows.json."""
import copy

from blueprint_json import component
from campaign import FRUIT, duel
from fatalities import gore
from fighters import body
from files import data
from weapons import colliders


def show(kind, cls, *parents, **more):
    """A game mode without fighters on the right, with a fixed camera.
    `parents` are empty objects to which the targets are added."""
    numbers = data('balance/sideshows.json')
    fields = {'availableWeapons': numbers['weapons'], 'misteryBoxBlueprint': '@props/MisteryBox',
              **numbers['gift'], **numbers[cls], **more}
    out = duel(kind, cls, **fields)
    level = out['components'][0]
    level['cameraSettings'] = {**level['cameraSettings'], 'isMoving': False}
    out['children'] += [{'name': name} for name in parents]
    return out


def fruit(kind):
    components = [component('Apple', data('balance/sideshows.json')['Apple'], type=kind,
                            appleDestroyEffectBlueprint='effects/AppleBurst'),
                  component('Picture', art='props/' + kind, sortingLayer='Character', order=8),
                  component('RigidBody', isKinematic=True, mass=2)]
    components += [component('PolygonCollider', points=points, isTrigger=True, bounciness=0.4)
                   for points in colliders('props/%s.svg' % kind).values()]
    return {'name': kind, 'tag': 'Apple', 'components': components}


def apple_boy():
    boy = component('Character', data('balance/sideshows.json')['AppleBoy'], characterVoiceType='ManNormal')
    return {'copy': 'characters/Normal', 'components': [boy],
            'children': [{'name': 'Puppet', 'components': [component('Skeleton', art='props/AppleBoy')]}]}


def hunt():
    out = show('BirdsHunt', 'LevelBirdsHunt', 'Birds', 'Gifts', birdsParent='Birds', powerUpParent='Gifts')
    out['components'].append(component('LevelTimer', data('balance/sideshows.json')['LevelTimer']))
    return out


def flying(kind, art, *children, **more):
    """A flying target. One of its `children` must be its collider, `Body`."""
    numbers = data('balance/sideshows.json')
    target = component(kind, {**numbers['FlyingObject'], **numbers[kind]},
                       type=kind, bodyCollider='Body', **more)
    skeleton = component('Skeleton', skeleton=art, animation='fly', sortingLayer='Character', order=4)
    return {'name': kind, 'layer': 'Character', 'scale': 1.25,
            'components': [target],
            'children': [{'name': 'Puppet', 'components': [skeleton]}, *children]}


def bird():
    collider = {'name': 'Body', 'layer': 'Character',
                'components': [component('CircleCollider', radius=46, center=[0, 30])]}
    dead = {'name': 'Dead', 'components': [
        component('Skeleton', skeleton='props/BirdDead', sortingLayer='Character', order=5),
        component('SkeletonRagdoll', startingBoneName='body', rootMass=10, rotationLimit=50)]}
    return flying('Bird', 'props/BirdDuck', collider, dead,
                  kinds=data('balance/sideshows.json')['birds'], deadBird='Dead',
                  bloodEffectBlueprint='effects/BirdFeathers', birdMeatEffectBlueprint='props/BirdMeat')


def power_up():
    collider = {'name': 'Body', 'layer': 'Character',
                'components': [component('CircleCollider', radius=55, center=[0, 40], isTrigger=True)]}
    line = component('LineRenderer', width=44, endWidth=0, tint=[1, 0.87, 0.5, 0.75],
                     sortingLayer='Character', order=3)
    trail = {'name': 'Trail', 'position': [0, 40],
             'components': [line, component('TrailVertex', trail='Trail', trailTime=0.5)]}
    gift = flying('PowerUp', 'props/PowerUpGold', collider, trail,
                  destroyTimeEffectBlueprint='effects/Sparks',
                  destroyGoldEffectBlueprint='effects/MoneyFlight')
    # without a rigid body, it wouldn't be notified of collisions
    gift['components'].append(component('RigidBody', isKinematic=True))
    return gift


def meat():
    return {'name': 'BirdMeat',
            'components': [component('Picture', art='props/BirdMeat', sortingLayer='Character', order=5)]}


# {name: (build, how the names of its sounds begin)}
ZOMBIES = {'ZombieConstable': ('Plumpy', 'zombie_cop'), 'ZombieSchoolgirl': ('Normal', 'zombie_schoolgirl'),
           'ZombieBuilder': ('Beefy', 'zombie_builder'), 'ZombieButcher': ('Beefy', 'zombie_builder'),
           'ZombieNurse': ('Plumpy', 'zombie_schoolgirl'), 'ZombieChemist': ('Normal', 'zombie_cop'),
           'ZombieKnight': ('Plumpy', 'zombie_cop'), 'ZombieSinger': ('BigPlumpy', 'zombie_schoolgirl')}
# Zombies whose hats can fall off.
HATS = 'ZombieConstable', 'ZombieSchoolgirl', 'ZombieBuilder'
# Things that zombies may wear or carry:
# (probability, drawing, bone, the slot in front of which it is drawn, position, angle, size).
# Things that go through a zombie are drawn behind it.
# Zombies strike with what they hold at the bone `weapon`, unless they explode.
HELD = 'weapon', 'hand_r', [0, 0], 0, 1
THROUGH_HEAD, THROUGH_BODY = ('head', 'crest'), ('body', 'fool_r')
BELONGINGS = {'ZombieConstable': ((0.2, 'weapons/Stick', *HELD),
                                  (0.2, 'weapons/Arrow', *THROUGH_HEAD, [-2, 34], 12, 1),
                                  (0.15, 'weapons/RoadSign', *THROUGH_BODY, [0, 22], 58, 1)),
              'ZombieSchoolgirl': ((0.3, 'weapons/PaperPlane', *THROUGH_HEAD, [-24, 46], -20, 1),
                                   (0.25, 'weapons/Kunai', *THROUGH_BODY, [-4, 20], 165, 1)),
              'ZombieBuilder': ((0.35, 'weapons/Shovel', *HELD),
                                (0.3, 'weapons/Crowbar', *THROUGH_HEAD, [0, 30], -14, 1)),
              'ZombieButcher': ((1, 'weapons/Cleaver', *HELD),
                                (0.5, 'effects/pieces/Steak', 'head', 'head_front', [0, 60], 0, 1.3)),
              'ZombieNurse': ((1, 'weapons/Syringe', *HELD),
                              (0.5, 'effects/pieces/Plaster', 'head', 'head_front', [-8, 48], 30, 1)),
              'ZombieChemist': ((0.4, 'weapons/AcidBottle', *HELD),),
              'ZombieKnight': ((0.5, 'weapons/Sword', *THROUGH_BODY, [34, 24], 172, 1),
                               (0.4, 'weapons/Arrow', *THROUGH_BODY, [22, 44], 200, 1)),
              'ZombieSinger': ((0.6, 'props/Tomato', 'body', 'body', [16, 30], 24, 0.7),
                               (0.5, 'weapons/Microphone', *HELD))}


def undead(blueprint, without=()):
    """Copies a fighter's blueprint for a zombie, who takes no turns.
    `without` lists components to leave out."""
    out = copy.deepcopy(blueprint)
    out['components'] = [each for each in out['components'] if each['component'] not in without]
    for each in out['components']:
        if each['component'] == 'Character':
            each['component'] = 'Zombie'
    return out


def any_zombie():
    out = undead(data('blueprints/characters/Fighter.json'), ('Footwork', 'Gaze', 'FatalityManager'))
    del out['components'][0]['fatalityManager']
    falls = [{'fallingAnimationName': 'zombie_' + fall, 'standingUpAnimationName': 'zombie_' + up}
             for fall, up in (('fall', 'land'), ('dive', 'dive_up'), ('sit', 'sit_up'))]
    out['components'][0].update(
        type='Zombie', explodeForce=420, explodeProbability=0.35,
        hatPresenceProbability=0.7, headshotsToRemoveHat=1,
        availableFallingAnimations=falls,
        bodyHitReactions=['zombie_hit', 'zombie_hit_belly', 'zombie_hit_turn'])
    out['components'].append(gore(blood='gore/SmallStump', brain='FatalityBrain', guts='FatalityGuts'))
    return out


def zombie_info(name):
    """The numbers of a zombie. The later it comes, the faster and healthier it is."""
    numbers = data('balance/sideshows.json')
    own = {key: value for key, value in numbers['zombies'][name].items() if key != 'scale'}
    haste = numbers['hasteOfZombies']
    for field in 'speed', 'health':
        own[field] = [{'secondsToReachMaxValue': haste['seconds'], 'minValue': value,
                       'maxValue': round(value * haste[field], 1)}
                      for value in own[field]]
    return {**numbers['anyZombie'], **own}


def zombie(name):
    build, sound = ZOMBIES[name]
    out = undead(body(build))
    out['copy'] = 'characters/Zombie'
    out['scale'] = data('balance/sideshows.json')['zombies'][name].get('scale', 1)
    fields, puppet = out['components'][0], out['children'][0]
    fields.update(soundPrefix=sound, zombieInfo=zombie_info(name))
    puppet['components'][0]['art'] = 'props/' + name
    explodes = fields['zombieInfo'].get('isKamikaze', False)

    def carry(thing, bone, shape, **where):
        """Adds an object that follows a bone of the zombie. Returns its name."""
        puppet['children'].append({'name': thing + '_bone',
                                   'components': [component('BoneFollower', bone=bone)],
                                   'children': [{'name': thing, **where, 'components': [shape]}]})
        return thing

    if name in HATS:
        picture = component('Picture', art='props/%sHat' % name, sortingLayer='Character', order=9)
        fields['hat'] = carry('Hat', 'head', picture)
    fields['availableEquipmentItems'] = []
    for chance, art, bone, slot, place, angle, size in BELONGINGS[name]:
        picture = component('Picture', art=art, sortingLayer='Character', order=9)
        item = carry('Worn' + art.split('/')[-1], bone, picture, position=place, angle=angle, scale=size)
        fields['availableEquipmentItems'].append({
            'item': item, 'slot': slot, 'isWeapon': bone == 'weapon' and not explodes,
            'appearProbability': chance})
    if explodes:
        fields['explodeForce'] = 1100  # its limbs fly off the screen
        dynamite = component('Skeleton', skeleton='props/FatalityTNT', animation='burn',
                             sortingLayer='Character', order=9)
        fields['bomb'] = carry('Bomb', 'body', dynamite, position=[10, 10])
    return out


def unit(type, appearState, timeBeforeUnit):
    return {'type': type, 'appearState': appearState, 'timeBeforeUnit': timeBeforeUnit}


def zombies():
    waves = [{**wave, 'units': [unit(*each) for each in wave['units']]}
             for wave in data('balance/sideshows.json')['LevelZombies']['waves']]
    return show('Zombies', 'LevelZombies', 'Zombies', availableWeapons=[], waves=waves,
                explosionEffectBlueprint='effects/Explosion', zombiesParent='Zombies',
                zombiesBlueprints=['@characters/' + name for name in ZOMBIES],
                rocketBlueprint='@props/AirRocket', planeBlueprint='@props/Plane')


def mistery_box():
    box = component('MisteryBox', data('balance/sideshows.json')['misteryBox'], misteryBoxCollider='Box',
                    misteryBoxRigidBody='.', misteryBoxAnimation='Puppet', effectTransform='Effects')
    collider = component('BoxCollider', size=[120, 120], center=[0, 60])
    skeleton = component('Skeleton', skeleton='props/MisteryBox', animation='idle',
                         sortingLayer='Character', order=3)
    return {'name': 'MisteryBox',
            'components': [box, component('RigidBody', mass=20)],
            'children': [{'name': 'Box', 'layer': 'MisteryBox', 'components': [collider]},
                         {'name': 'Puppet', 'components': [skeleton]},
                         {'name': 'Effects', 'position': [0, 60]}]}


def flier(name):
    skeleton = component('Skeleton', skeleton='props/' + name, animation='fly',
                         sortingLayer='Character', order=60)
    return {'name': name, 'components': [skeleton]}


def made():
    dragger = component('ArrowDragger', trajectoryDrawerBlueprint='@levels/AppleTrajectory')
    apple_shoot = show('AppleShoot', 'LevelAppleShoot', 'Fruit', applesParent='Fruit',
                       appleBoyBlueprint='@characters/AppleBoy',
                       arrowDraggerBlueprint='@levels/AppleDragger')
    return {
        'blueprints/props/MisteryBox': mistery_box(),

        'blueprints/levels/AppleDragger': {'copy': 'levels/ArrowDragger', 'components': [dragger]},
        'blueprints/levels/AppleShoot': apple_shoot,
        'blueprints/characters/AppleBoy': apple_boy(),
        **{'blueprints/props/' + kind: fruit(kind) for kind in FRUIT},

        'blueprints/levels/Zombies': zombies(),
        'blueprints/characters/Zombie': any_zombie(),
        **{'blueprints/characters/' + name: zombie(name) for name in ZOMBIES},
        'blueprints/props/AirRocket': flier('AirRocket'),
        'blueprints/props/Plane': flier('Plane'),

        'blueprints/levels/BirdsHunt': hunt(),
        'blueprints/props/Bird': bird(),
        'blueprints/props/BirdMeat': meat(),
        'blueprints/props/PowerUp': power_up(),
    }

