"""Blueprints of the weapons and of the pieces that they spawn.
Made from balance/weapons.json, from the weapons' drawings with their colliders and clips, and from
sounds_and_effects.tsv. What all weapons have in common is in blueprints/weapons/Weapon.json.

The columns of sounds_and_effects.tsv: `like` is the material (a key of SOUNDS), `bursts` the effect of the
explosion, `trail` the effect in flight, and `own` sets more fields of the weapon."""
import csv
import os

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


def strike(name, points, more):
    """Returns the components of a collider. Only blades do damage.
    `more` are its settings, such as the reaction to a hit."""
    more = dict(more)
    out = [component('PolygonCollider', points=points)]
    if name.startswith('blade'):
        out.append(component('WeaponDamage', damage=BASE_DAMAGE))
    if 'reaction' in more:
        out.append(component(more.pop('reaction'), more))
    return out


def circle(name, radius, **more):
    return {'name': name, 'components': [component('CircleCollider', radius=radius, **more)]}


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


def knockback(kind, like):
    """Returns the KnockbackType, which decides how the victim reacts.
    It depends on the weapon's flight, landing, weight and material."""
    is_soft = like in ('soft', 'wet')
    if kind['lands'] == 'sticks':
        return 'Stab' if kind['flies'] in ('points', 'glides') else 'Slap' if is_soft else 'Cut'
    return 'Slam' if kind['weight'] == 'heavy' else 'Slap' if is_soft else 'Knock'


def sounds_and_effects():
    """Reads sounds_and_effects.tsv.
    Returns {name: (fields of the weapon, of its Emission, of its ExplodeComponent)}."""
    out, kinds = {}, {row['name']: row for row in table('weapons/weapons.tsv')}
    with open(os.path.join(HERE, 'sounds_and_effects.tsv'), encoding='utf-8', newline='') as f:
        for row in csv.DictReader(f, delimiter='\t'):
            body_, ground = SOUNDS[row['like']]
            kind = kinds.get(row['name'])
            heavy = kind and kind['weight'] == 'heavy'
            shot = 'weapon_shoot_heavy' if heavy else 'weapon_shoot'
            weapon = dict(shootSound='weapon_shoot_bow' if row['like'] == 'arrow' else shot,
                          flyingSound='weapon_whoosh_heavy' if heavy else 'weapon_whoosh',
                          groundHitSound=ground, groundPierceSound='weapon_ground_pierce',
                          characterHitSound=body_, characterPierceSound=body_, decalType='Blood')
            if kind:
                weapon['knockback'] = knockback(kind, row['like'])
            emission, explosion = {}, {'explosionSound': 'rocket_explosion'}
            if row['bursts'] != '-':
                if row['bursts'] in MARKS:
                    explosion['decalType'] = MARKS[row['bursts']]
                emission['onExplosionEffect'] = '@effects/' + row['bursts']
            struck, pierced = HITS[row['like']]
            emission['onHitEffect'] = '@effects/' + struck
            cuts = weapon.get('knockback') == 'Cut'
            emission['onHitDriveIntoEffect'] = '@effects/' + ('BloodCut' if cuts else pierced)
            emission['trailEffect'] = '' if row['trail'] == '-' else '@effects/' + row['trail']
            for own in row['own'].split() if row['own'] != '-' else ():
                key, value = own.split('=')
                if key.endswith('Effect'):
                    emission[key] = '@effects/' + value if value else ''
                elif key.endswith('EffectBlueprint'):
                    weapon[key] = '@effects/' + value
                else:
                    fields = explosion if key == 'explosionSound' else weapon
                    fields[key] = {'true': True, 'false': False}.get(value, value)
            out[row['name']] = weapon, emission, explosion
    return out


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


def twin(name):
    """The name of a weapon's second blueprint, for weapons that spawn more of themselves.
    A link to their own blueprint would mean the flying weapon itself."""
    return name + 'Again'


def weapon(name, numbers, look):
    """Returns the blueprint of a weapon or a piece.
    `numbers` is its entry in weapons.json; its members Emission, ExplodeComponent, WeaponActivation,
    AutoActivation, colliders and mass go to components of their own."""
    numbers, is_piece = dict(numbers), 'launchType' not in numbers
    path = 'weapons/pieces/' + name if is_piece else 'weapons/' + name
    cls, found, own = numbers.pop('class'), colliders(path + '.svg'), dict(look[0])
    x1, _, wide, _ = map(float, drawing(path + '.svg').get('viewBox').split())
    mass = numbers.pop('mass')
    emission = numbers.pop('Emission', {})
    explosion = numbers.pop('ExplodeComponent', None)
    hurts = numbers.pop('colliders', None)
    activations = numbers.pop('WeaponActivation', [])
    automatic = numbers.pop('AutoActivation', [])
    if cls.startswith('EmittedCard'):
        activations = [dict(type='Hit', collideType='All', activateMethod='OnHitActivation')]
    if hurts is None:  # a piece: weapons.json has no settings for its colliders
        reaction = dict(reaction='WeaponCollider')
        if not numbers['isPhysical']:  # must stick, or it would hang in the air
            reaction = dict(reaction='WeaponDriveIntoCollider', minSpeedRatio=0, penetrationDepth=8)
        hurts = dict.fromkeys(found, {})
        hurts['blade'] = dict(shakeDuration=0.1, shakeAmplitude=2, **reaction)
    if abs(numbers['angularVelocity']) > 6.5:  # spins fast enough to whoosh
        own.setdefault('isRotatingFlyingSound', True)
        own.setdefault('whooshDelayBetweenSounds', .45)
    if numbers['isPhysical']:  # the turn can end before the weapon lies completely still
        own = dict(disableSqrVelocityBorder=2500, disableAngularVelocityBorder=2, **own)
        if cls in ROLL_SECONDS:
            own['rollSeconds'] = ROLL_SECONDS[cls]
    if 'emittedFireBlueprint' in numbers:
        numbers['emittedFireBlueprint'] = '@weapons/' + numbers['emittedFireBlueprint']

    common = dict(weaponType=owners()[name] if is_piece else name, fatalityActivationType='AnyType',
                  weaponMesh='Art', trailOrigin='Trail')
    parts = [component(cls, common, held(name, numbers), numbers, links(name, cls, path), own),
             component('RigidBody', mass=mass)]
    emission = {**emission, **look[1]}
    if 'emittedObjectsBlueprints' in emission:
        pieces = [twin(piece) if piece == name else piece for piece in emission['emittedObjectsBlueprints']]
        emission['emittedObjectsBlueprints'] = ['@weapons/' + piece for piece in pieces]
    if cls in EMISSIONS:
        parts += [component('Emission', remove=True), component(EMISSIONS[cls], common_emission(), emission)]
    else:
        parts.append(component('Emission', emission))
    if explosion:
        if explosion['explodeDamage'] > 5:  # weaker explosions are fires
            explosion = {'zombieModeDamage': data('balance/sideshows.json')['blastOnZombies'], **explosion}
        parts.append(component('ExplodeComponent', explosion, look[2]))
    parts += [component('WeaponActivation', each) for each in activations]
    parts += [component(each['class'], {k: v for k, v in each.items() if k != 'class'}) for each in automatic]
    if 'effectsController' in parts[0]:
        bursts = 'ExplosionFire', 'ExplosionMagic', 'ExplosionHearts', 'Splash'
        if is_piece:
            bursts = 'SmallFire', 'SmallMagic', 'SmallHearts', 'SmallSplash'
        parts.append(component('CardUpgradeEffectsController', weapon='.', emission='.',
                               idleEffects=['@effects/CardUpgrade%d' % i for i in range(1, 5)],
                               explosionEffects=['@effects/' + effect for effect in bursts]))

    # the trail starts at the tail, or in the middle of weapons that spin
    behind = numbers.get('isRotateFromDirection', is_piece)
    tail = {'name': 'Trail', 'position': [round(x1 + 2 if behind else x1 + wide / 2), 0]}
    if emission['trailEffect'] in BLADES:
        size = dict(time=0.16, width=6) if is_piece else dict(time=0.3, width=14)
        tail['components'] = [component('Trail', RIBBON, size)]
    children = [art(name, path, cls), tail]
    for c, points in found.items():
        more, child = dict(hurts.get(c, {})), {'name': c}  # tools/check-content reports missing numbers
        if cls == 'Lightsaber':  # it passes through bodies; the damage is done by its trigger `cut`
            more['layer'] = 'IgnoreCharacterCollisions'
        if 'layer' in more:
            child['layer'] = more.pop('layer')
        child['components'] = strike(c, points, more)
        children.append(child)
    if cls == 'EmittedTronDisk':  # its contacts are computed with a circle
        children[-1]['components'][0] = component('CircleCollider', radius=round(wide / 2 - 2))
    return {'copy': 'weapons/Weapon', 'components': parts,
            'children': children + beside_colliders(name, cls, numbers, found)}


def beside_colliders(name, cls, numbers, found):
    """Returns more child objects, for the special abilities of a few weapons."""
    children = []
    if cls == 'TurtleShell':  # it passes through fighters and throws them up
        trigger = component('PolygonCollider', points=found['blade'], isTrigger=True)
        children.append({'name': 'lift', 'components': [trigger]})
    if LINKS.get(cls, {}).get('bladeTrigger'):
        points = found.get('blade_tip', found['blade'])
        children.append({'name': 'cut', 'components': [
            component('PolygonCollider', points=points, isTrigger=True),
            component('WeaponDamage', damage=BASE_DAMAGE)]})
    if 'whirl' in LINKS.get(cls, {}).values():
        # it whirls about its centre, not about the grip
        xs, ys = zip(*(point for points in found.values() for point in points))
        centre = [round((min(xs) + max(xs)) / 2), round((min(ys) + max(ys)) / 2)]
        radius = numbers.get('rotationRadius', numbers.get('damageRadius'))
        children.append(circle('whirl', radius, center=centre, isTrigger=True))
    if cls == 'WeaponAlienProbe':
        ray = 'ProbeRayUpgrade' if name.endswith('Upgrade') else 'ProbeRay'
        picture = component('Picture', art='weapons/pieces/' + ray, sortingLayer='FX_Weapon_Back')
        xs, ys = zip(*found['blade'])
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
    numbers, look = data('balance/weapons.json'), sounds_and_effects()
    for name in {**numbers['weapons'], **numbers['pieces']}:
        if name not in look and name not in DROPS:
            raise ValueError('tools/blueprints/sounds_and_effects.tsv has no row for ' + name)
    out = {}
    for name, each in {**numbers['weapons'], **numbers['pieces']}.items():
        blueprint = drop(name, each) if name in DROPS else weapon(name, each, look[name])
        out['blueprints/weapons/' + name] = blueprint
    for name, each in numbers['weapons'].items():
        if name in each.get('Emission', {}).get('emittedObjectsBlueprints', []):
            out['blueprints/weapons/' + twin(name)] = {'copy': 'weapons/' + name}
    return out
