"""Blueprints of the weapons and of the pieces that they spawn.
Made from balance/weapons.json, from the weapons' drawings with their colliders and clips, and from
sounds_and_effects.tsv. What all weapons have in common is in blueprints/weapons/Weapon.json.

The columns of sounds_and_effects.tsv: `material` is a key of SOUNDS, `explosion` the effect of the
explosion, `trail` the effect in flight, and `fields` sets more fields: KEY=VALUE, separated by spaces."""
import csv
import os
import typing

from blueprint_json import component, whole
from files import data, drawing, exists, groups, table

HERE = os.path.dirname(os.path.abspath(__file__))

# The marks that explosions leave on fighters, by effect.
MARKS = dict.fromkeys(('BurstBottle', 'BurstFishbowl', 'BurstPhone', 'BurstSpud', 'ExplosionFire',
                       'FireworkBurst', 'Lightning', 'BurstThunder'), 'Scorch')
MARKS['ExplosionAcid'] = 'Acid'

# Blades with these trail effects also trail a ribbon: glowing red, with a paper edge.
BLADES = '@effects/Trail', '@effects/TrailSpin'
RIBBON = dict(endWidth=0, tint=[1, 0.29, 0.11, 1], endTint=[1, 0.42, 0.16, 0.6], edge=4,
              edgeTint=[1, 0.957, 0.871, 1], isEmitting=False, sortingLayer='FX_Weapon_Back')

# The sounds of a hit, by the weapon's material: on a body, and on the ground.
SOUNDS = {
    'arrow': ('weapon_hit_arrow', 'weapon_ground_wood'), 'blade': ('weapon_hit_blade', 'weapon_ground_metal'),
    'glass': ('weapon_hit_glass', 'weapon_hit_glass'), 'metal': ('weapon_hit_metal', 'weapon_ground_metal'),
    'paper': ('weapon_hit_soft', 'weapon_ground_paper'), 'soft': ('weapon_hit_soft', 'weapon_ground_soft'),
    'stone': ('weapon_hit_stone', 'brick_ground_hit'), 'wet': ('weapon_hit_wet', 'weapon_ground_wet'),
    'wood': ('weapon_hit_wood', 'weapon_ground_wood'),
}

# The effects of a hit on a body, by material: when the weapon bounces off, and when it sticks.
HITS = {
    'arrow': ('HitBlade', 'Blood'),
    'blade': ('HitBlade', 'Blood'),
    'glass': ('HitGlass', 'Blood'),
    'metal': ('HitBlunt', 'Blood'),
    'paper': ('HitPaper', 'Blood'),
    'soft': ('HitSoft', 'BloodPuff'),
    'stone': ('HitStone', 'Blood'),
    'wet': ('HitWet', 'HitWet'),
    'wood': ('HitWood', 'Blood'),
}

# Links in the fields of weapon classes:
# to objects of the blueprint ("Art" is the drawing), or to parts of the drawing.
SAWS = {'bladeTrigger': 'cut'}
HAMMER = {'headCollider': 'blade'}
KNIFE = {'headCollider': 'blade', 'handleCollider': 'handle'}
LINKS = {
    'Axe': HAMMER,
    'BigKnife': KNIFE,
    'Sword': KNIFE,
    'Mjolnir': HAMMER,
    'NyanCat': HAMMER,
    'Dog': HAMMER,
    'Shield': HAMMER,
    'Chainsaw': {**SAWS, 'animator': 'Art'},
    'Lightsaber': {**SAWS, 'blade': 'blade'},
    'TronDisk': {'bodyCollider': 'blade'},
    'LumberjackFish': {**SAWS, 'animationFish': 'Art', 'burningEyes': 'eyes_fire'},
    'Propeller': {'rotationTrigger': 'whirl'},
    'Boomerang': {'rotationTrigger': 'whirl'},
    'Spinner': {'meshCollider': 'blade', 'collisionCollider': 'whirl', 'meshTransform': 'Art',
                'rotationXTransform': 'Tilt'},
    'Watermelon': {'watermelonMesh': 'Art'},
    'Syringe': {'piston': 'piston'},
    'Flag': {'flagMesh': 'cloth'},
    'WeaponBurningBall': {'meshObj': 'ball', 'ballCollider': 'blade'},
    'WeaponBurningBallUpgrade': {'meshObj': 'ball', 'ballCollider': 'blade'},
    'Jackhammer': {'skeletonAnimation': 'Art'},
    'WeaponGamepad': {'activationAnimation': 'Art'},
    'SpikySeed': {'spikySeedAnimation': 'Art'},
    'Medallion': {'animationMedallion': 'Art', 'ragdoll': 'Art', 'medalionRigidBody': '.'},
    'KunaiUpgrade': {'animationKunai': 'Art', 'ragdoll': 'Art'},
    'Skate': {'boardCollider': 'blade', 'wheelCollider1': 'handle_wheel', 'wheelCollider2': 'handle_wheel_2'},
    'TurtleShell': {'mainCollider': 'blade'},
    'MagicArrow': {'weaponCollider': 'blade'},
    'WeaponAlienProbe': {'rayScaler': 'Ray'},
    'Turkey': {'turkeyAnimation': 'Art', 'eggsSpawnRoot': 'eggs', 'trailSpawnRoot': 'trail'},
    'Raccoon': {**HAMMER, 'raccoonAnimation': 'Art', 'tailTransform': 'tail', 'springJointRoot': 'spring_1',
                'springJointSecondRoot': 'spring_2', 'preFatalityAnimationName': 'fatality_jump',
                'fatalityAnimationName': 'fatality_jetpack', 'flyAnimationName': 'fly',
                'rocketFlyAnimationName': 'rocket_fly', 'fatalityExplodeEffect': '@effects/Explosion',
                'fatalityTrailEffect': '@effects/TrailSmoke'},
}
# Bones to which these classes attach something, by weapon class.
ATTACHMENT_BONES = {'Turkey': ('eggs', 'trail'), 'Raccoon': ('tail', 'spring_1', 'spring_2')}
# The bone at which a weapon's ragdoll starts, by weapon class.
RAGDOLL_BONES = {'Medallion': 'chain_5', 'KunaiUpgrade': 'scroll_1'}
EMISSIONS = {'TrashCan': 'EmissionTrashCan', 'CardUpgrade': 'EmissionCardUpgrade',
             'EmittedCardUpgrade': 'EmissionCardUpgrade'}
# How many seconds a turn waits for a weapon that has landed, by weapon class.
# Weapons that do something more after landing aren't in this table.
ROLL_SECONDS = dict.fromkeys(('WeaponGeneral', 'Baguette', 'Shield', 'Shotgun', 'Skate', 'Slingshot',
                              'SpikySeed', 'Suitcase'), 1.2)
# Burning balls roll on and knock down a whole team.
ROLL_SECONDS |= dict.fromkeys(('WeaponBurningBall', 'WeaponBurningBallUpgrade'), 2)
BASE_DAMAGE = 25  # of every hit; a weapon's damagePercent scales it
# The effects that play on drops and flames as long as they exist.
DROPS = {'Fire': 'FirePool', 'AcidDrop': 'DripAcid', 'JellyDrop': 'DripJelly', 'InkDrop': 'DripInk'}


def polygon(element):
    """Returns the points of an SVG polygon as Box2D needs them: counter-clockwise, with y pointing up."""
    points = [tuple(map(float, p.split(','))) for p in element.get('points').split()]
    points = [[x, -y or 0.0] for x, y in points]
    area = sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(points, points[1:] + points[:1]))
    return [[whole(v) for v in p] for p in (points if area > 0 else points[::-1])]


def colliders(svg):
    return {e.get('id'): polygon(e)
            for group in drawing(svg) if group.get('id') == 'colliders'
            for e in group}


def collider(name, points, settings, cls):
    """Returns the object of a collider. Only blades do damage.
    `settings` are those in weapons.json, such as the reaction to a hit. `cls` is the weapon's class."""
    out, settings = {'name': name}, dict(settings)
    if cls == 'Lightsaber':  # it passes through bodies; the damage is done by its trigger `cut`
        settings['layer'] = 'IgnoreCharacterCollisions'
    if 'layer' in settings:
        out['layer'] = settings.pop('layer')
    out['components'] = [component('PolygonCollider', points=points)]
    if name.startswith('blade'):
        out['components'].append(component('WeaponDamage', damage=BASE_DAMAGE))
    if 'reaction' in settings:
        out['components'].append(component(settings.pop('reaction'), settings))
    return out


# Weapons that would be smaller than their own trail, and are drawn larger than their colliders.
SMALL = ('Card', 'Seed', 'Shuriken', 'Slingshot', 'Stick')


def art(name, path, cls):
    """The object that shows the drawing: a skeleton if the weapon has animations, else a picture."""
    if not exists(path + '.json'):
        out = {'name': 'Art', 'components': [component('Picture', art=path, sortingLayer='Weapons')]}
    else:
        clips = list(data(path + '.json')['animations'])
        first = 'default' if 'default' in clips else clips[0]
        skeleton = component('Skeleton', skeleton=path, animation=first, sortingLayer='Weapons')
        out = {'name': 'Art', 'components': [skeleton]}
        if cls in RAGDOLL_BONES:
            out['components'].append(component('SkeletonRagdoll', startingBoneName=RAGDOLL_BONES[cls]))
        out['children'] = [{'name': bone, 'components': [component('BoneFollower')]}
                           for bone in ATTACHMENT_BONES.get(cls, ())]
    if name in SMALL:
        out['scale'] = 1.3
    return {'name': 'Tilt', 'children': [out]} if cls == 'Spinner' else out


def links(name, cls, path):
    """Returns the fields of the weapon that are links: LINKS, and those that depend on its drawing."""
    out = dict(LINKS.get(cls, {}))
    faces = sorted(g for g in groups(path + '.svg') if g.startswith('face_'))
    if faces:
        out['possibleCards'] = faces
    if cls == 'CardUpgrade':
        out['fishAnimation'] = '@weapons/FishOut'
    if cls in ('CardUpgrade', 'EmittedCardUpgrade') and faces:
        out['effectsController'] = '.'
    if cls == 'WeaponAlienProbe':
        kind = 'Upgrade' if name.endswith('Upgrade') else ''
        out.update(upperEffectType='WeaponAlien%sProbeUpLight' % kind,
                   bottomEffectType='WeaponAlien%sProbeBottomLight' % kind,
                   periodicalDamageType='AlienProbe%sFire' % kind)
    return out


def knockback(traits, material):
    """Returns the KnockbackType, which decides how the victim reacts.
    It depends on the weapon's flight, landing and weight (its row in weapons.tsv), and on its material."""
    is_soft = material in ('soft', 'wet')
    if traits['lands'] == 'sticks':
        if traits['flies'] in ('points', 'glides'):
            return 'Stab'
        return 'Slap' if is_soft else 'Cut'
    if traits['weight'] == 'heavy':
        return 'Slam'
    return 'Slap' if is_soft else 'Knock'


class Look(typing.NamedTuple):
    """What a weapon's sounds and effects set in its blueprint: fields of three components."""
    weapon: dict
    emission: dict
    explosion: dict


def sounds_and_effects():
    """Reads sounds_and_effects.tsv. Returns {name: Look}."""
    traits = {row['name']: row for row in table('weapons/weapons.tsv')}
    with open(os.path.join(HERE, 'sounds_and_effects.tsv'), encoding='utf-8', newline='') as f:
        return {row['name']: read_look(row, traits.get(row['name']))
                for row in csv.DictReader(f, delimiter='\t')}


def read_look(row, traits):
    """Returns the Look of a weapon or a piece.
    `row` is from sounds_and_effects.tsv, and `traits` from weapons.tsv: None for pieces."""
    material, is_heavy = row['material'], traits and traits['weight'] == 'heavy'
    if material not in SOUNDS:
        raise ValueError('sounds_and_effects.tsv: %s has the material "%s", which is none of %s'
                         % (row['name'], material, ', '.join(SOUNDS)))
    body_hit, ground_hit = SOUNDS[material]
    shot = 'weapon_shoot_heavy' if is_heavy else 'weapon_shoot'
    fields = dict(shootSound='weapon_shoot_bow' if material == 'arrow' else shot,
                  flyingSound='weapon_whoosh_heavy' if is_heavy else 'weapon_whoosh',
                  groundHitSound=ground_hit, groundPierceSound='weapon_ground_pierce',
                  characterHitSound=body_hit, characterPierceSound=body_hit, decalType='Blood')
    if traits:
        fields['knockback'] = knockback(traits, material)
    emission, explosion = {}, {'explosionSound': 'rocket_explosion'}
    if row['explosion'] != '-':
        emission['onExplosionEffect'] = '@effects/' + row['explosion']
        if row['explosion'] in MARKS:
            explosion['decalType'] = MARKS[row['explosion']]
    bounces, sticks = HITS[material]
    if fields.get('knockback') == 'Cut':
        sticks = 'BloodCut'
    emission['onHitEffect'] = '@effects/' + bounces
    emission['onHitDriveIntoEffect'] = '@effects/' + sticks
    emission['trailEffect'] = '' if row['trail'] == '-' else '@effects/' + row['trail']
    for field in row['fields'].split() if row['fields'] != '-' else ():
        key, value = field.split('=')
        if key.endswith('Effect'):
            emission[key] = '@effects/' + value if value else ''
        elif key.endswith('EffectBlueprint'):
            fields[key] = '@effects/' + value
        elif key == 'explosionSound':
            explosion[key] = value
        else:
            fields[key] = {'true': True, 'false': False}.get(value, value)
    return Look(fields, emission, explosion)


def owners():
    """Returns {piece: the weapon that spawns it}.
    A final hit by a piece plays that weapon's finishing scene."""
    out = {}
    for name, weapon in data('balance/weapons.json')['weapons'].items():
        pieces = weapon.get('Emission', {}).get('emittedObjectsBlueprints', [])
        for piece in [*pieces, weapon.get('emittedFireBlueprint')]:
            out.setdefault(piece, name)
    return {**out, 'Heart': 'EmittedHeart'}


# The angles of spinning weapons that don't hang from the hand: they are raised for the throw, or point ahead.
RAISED = {'Lightsaber': 70, 'Mjolnir': 70, 'MjolnirUpgrade': 70, 'Shotgun': 165, 'Sword': 70}


def held(name, numbers):
    """Returns the fields for the weapon in the hand.
    `boneAngle` turns it in the hand, which is drawn back for the throw: at 0 the weapon hangs from the hand,
    at 90 it points straight up, at 180 straight ahead. Weapons that fly point first, or have an upper side,
    are held as they fly."""
    row = next((row for row in table('weapons/weapons.tsv') if row['name'] == name), None)
    if 'launchType' not in numbers or not row:
        return {}
    flat = row['flies'] in ('points', 'glides', 'hops') or row['upright'] == 'yes'
    angle = RAISED.get(name, 180 if flat else 0)
    out = dict(boneAngle=angle, flippedBoneAngle=angle) if angle else {}
    return dict(bow='weapons/' + row['held'], **out) if numbers['launchType'] == 'Bow' else out


def twin_name(name):
    """The name of a weapon's second blueprint, for weapons that spawn more of themselves.
    A link to their own blueprint would mean the flying weapon itself."""
    return name + 'Again'


def weapon(name, numbers, look):
    """Returns the blueprint of a weapon or a piece.
    `numbers` is its entry in weapons.json; its members Emission, ExplodeComponent, WeaponActivation,
    AutoActivation, colliders and mass go to components of their own."""
    numbers, is_piece = dict(numbers), 'launchType' not in numbers
    path = 'weapons/pieces/' + name if is_piece else 'weapons/' + name
    cls, mass, shapes = numbers.pop('class'), numbers.pop('mass'), colliders(path + '.svg')
    emission = {**numbers.pop('Emission', {}), **look.emission}
    explosion = numbers.pop('ExplodeComponent', None)
    collider_settings = numbers.pop('colliders', None)
    if collider_settings is None:  # a piece
        collider_settings = piece_colliders(shapes, numbers['isPhysical'])
    activations = numbers.pop('WeaponActivation', [])
    automatic = numbers.pop('AutoActivation', [])
    if cls.startswith('EmittedCard'):
        activations = [dict(type='Hit', collideType='All', activateMethod='OnHitActivation')]
    if 'emittedFireBlueprint' in numbers:
        numbers['emittedFireBlueprint'] = '@weapons/' + numbers['emittedFireBlueprint']

    common = dict(weaponType=owners()[name] if is_piece else name, fatalityActivationType='AnyType',
                  weaponMesh='Art', trailOrigin='Trail')
    parts = [component(cls, common, held(name, numbers), numbers, links(name, cls, path),
                       flight(cls, numbers, look.weapon)),
             component('RigidBody', mass=mass)]
    if 'emittedObjectsBlueprints' in emission:
        pieces = [twin_name(piece) if piece == name else piece
                  for piece in emission['emittedObjectsBlueprints']]
        emission['emittedObjectsBlueprints'] = ['@weapons/' + piece for piece in pieces]
    if cls in EMISSIONS:
        parts += [component('Emission', remove=True), component(EMISSIONS[cls], common_emission(), emission)]
    else:
        parts.append(component('Emission', emission))
    if explosion:
        if explosion['explodeDamage'] > 5:  # weaker explosions are fires
            explosion = {'zombieModeDamage': data('balance/sideshows.json')['blastOnZombies'], **explosion}
        parts.append(component('ExplodeComponent', explosion, look.explosion))
    parts += [component('WeaponActivation', each) for each in activations]
    parts += [component(each['class'], {key: value for key, value in each.items() if key != 'class'})
              for each in automatic]
    if 'effectsController' in parts[0]:
        parts.append(card_effects(is_piece))

    left, _, width, _ = map(float, drawing(path + '.svg').get('viewBox').split())
    is_spinning = not numbers.get('isRotateFromDirection', is_piece)
    children = [art(name, path, cls),
                trail(left + width / 2 if is_spinning else left + 2, emission['trailEffect'], is_piece)]
    # tools/check-content reports colliders without settings.
    children += [collider(shape, points, collider_settings.get(shape, {}), cls)
                 for shape, points in shapes.items()]
    if cls == 'EmittedTronDisk':  # its contacts are computed with a circle
        children[-1]['components'][0] = component('CircleCollider', radius=round(width / 2 - 2))
    return {'copy': 'weapons/Weapon', 'components': parts,
            'children': children + special_children(name, cls, numbers, shapes)}


def trail(x, effect, is_piece):
    """The object at which the trail starts: the weapon's tail, or the middle of weapons that spin."""
    out = {'name': 'Trail', 'position': [round(x), 0]}
    if effect in BLADES:
        size = dict(time=0.16, width=6) if is_piece else dict(time=0.3, width=14)
        out['components'] = [component('Trail', RIBBON, size)]
    return out


def piece_colliders(shapes, is_physical):
    """Returns the settings of a piece's colliders, for which weapons.json has none."""
    reaction = dict(reaction='WeaponCollider')
    if not is_physical:  # must stick, or it would hang in the air
        reaction = dict(reaction='WeaponDriveIntoCollider', minSpeedRatio=0, penetrationDepth=8)
    return {**dict.fromkeys(shapes, {}), 'blade': dict(shakeDuration=0.1, shakeAmplitude=2, **reaction)}


def flight(cls, numbers, sounds):
    """Returns the weapon's sounds, with the fields that depend on how it flies and comes to rest."""
    out = dict(sounds)
    if abs(numbers['angularVelocity']) > 6.5:  # spins fast enough to whoosh
        out.setdefault('isRotatingFlyingSound', True)
        out.setdefault('whooshDelayBetweenSounds', .45)
    if numbers['isPhysical']:  # the turn can end before the weapon lies completely still
        out = dict(disableSqrVelocityBorder=2500, disableAngularVelocityBorder=2, **out)
        if cls in ROLL_SECONDS:
            out['rollSeconds'] = ROLL_SECONDS[cls]
    return out


def card_effects(is_piece):
    """The effects of a magic card: each face has its own."""
    explosions = 'ExplosionFire', 'ExplosionMagic', 'ExplosionHearts', 'Splash'
    if is_piece:
        explosions = 'SmallFire', 'SmallMagic', 'SmallHearts', 'SmallSplash'
    return component('CardUpgradeEffectsController', weapon='.', emission='.',
                     idleEffects=['@effects/CardUpgrade%d' % i for i in range(1, 5)],
                     explosionEffects=['@effects/' + effect for effect in explosions])


def special_children(name, cls, numbers, shapes):
    """Returns more child objects, for the special abilities of a few weapons."""
    children = []
    if cls == 'TurtleShell':  # it passes through fighters and throws them up
        trigger = component('PolygonCollider', points=shapes['blade'], isTrigger=True)
        children.append({'name': 'lift', 'components': [trigger]})
    if LINKS.get(cls, {}).get('bladeTrigger'):
        points = shapes.get('blade_tip', shapes['blade'])
        children.append({'name': 'cut', 'components': [
            component('PolygonCollider', points=points, isTrigger=True),
            component('WeaponDamage', damage=BASE_DAMAGE)]})
    if 'whirl' in LINKS.get(cls, {}).values():
        # it whirls about its centre, not about the grip
        xs, ys = zip(*(point for points in shapes.values() for point in points))
        centre = [round((min(xs) + max(xs)) / 2), round((min(ys) + max(ys)) / 2)]
        radius = numbers.get('rotationRadius', numbers.get('damageRadius'))
        circle = component('CircleCollider', radius=radius, center=centre, isTrigger=True)
        children.append({'name': 'whirl', 'components': [circle]})
    if cls == 'WeaponAlienProbe':
        ray = 'ProbeRayUpgrade' if name.endswith('Upgrade') else 'ProbeRay'
        picture = component('Picture', art='weapons/pieces/' + ray, sortingLayer='FX_Weapon_Back')
        xs, ys = zip(*shapes['blade'])
        children.append({'name': 'Ray', 'position': [round((min(xs) + max(xs)) / 2), round(min(ys))],
                         'scale': [1, 0], 'components': [picture]})
    return children


def common_emission():
    common = data('blueprints/weapons/Weapon.json')['components']
    return {k: v for c in common if c['component'] == 'Emission' for k, v in c.items() if k != 'component'}


def drop(name, numbers):
    """Returns the blueprint of a flame or a drop. These aren't weapons, but pass on their weapon's damage."""
    numbers, path = dict(numbers), 'weapons/pieces/' + name
    cls, mass = numbers.pop('class'), numbers.pop('mass')
    found = colliders(path + '.svg')
    if found:
        shape = component('PolygonCollider', points=found['blade'])
    else:
        shape = component('CircleCollider', radius=12, center=[0, 12])
    more = {'acidPoolBlueprint': '@weapons/AcidPool'} if cls == 'EmittedAcidPart' else {}
    parts = [component(cls, dict(weaponType=owners()[name]), numbers, more,
                       emitEffectBlueprint='@effects/' + DROPS[name], objectCollider='.'),
             component('RigidBody', mass=mass), shape]
    if name != 'Fire':  # a flame has no drawing, only an effect
        parts.append(component('Picture', art=path, sortingLayer='Weapons'))
    return {'layer': 'Weapon', 'components': parts}


def made():
    numbers, looks = data('balance/weapons.json'), sounds_and_effects()
    for name in {**numbers['weapons'], **numbers['pieces']}:
        if name not in looks and name not in DROPS:
            raise ValueError('tools/blueprints/sounds_and_effects.tsv has no row for ' + name)
    out = {}
    for name, each in {**numbers['weapons'], **numbers['pieces']}.items():
        blueprint = drop(name, each) if name in DROPS else weapon(name, each, looks[name])
        out['blueprints/weapons/' + name] = blueprint
    for name, each in numbers['weapons'].items():
        if name in each.get('Emission', {}).get('emittedObjectsBlueprints', []):
            out['blueprints/weapons/' + twin_name(name)] = {'copy': 'weapons/' + name}
    return out
