"""Blueprints of the locations, and of the formations in which teams stand.
Made from places/NAME/place.json (layers, parallax, moving parts) and balance/duel.json."""
import fnmatch
import re
import string

from blueprint_json import component, snake_case, whole
from files import data, groups

GROUND_PIECE_WIDTH = 1024
WET = ['Swamps']  # locations with water on the ground, where feet and arrows splash
# The bars at which the duel's theme starts in each location, taking turns (tools/sound/recipes/theme.py).
MUSIC = {'Village': [4, 20], 'VillageZombies': [60, 76], 'Tropico': [20, 92], 'Cemetry': [60, 108],
         'Swamps': [92, 44], 'Brooklyn': [44, 76], 'City': [36, 92], 'Camp': [92, 20], 'Desert': [44, 60],
         'Winter': [108, 20], 'Volcano': [76, 36], 'Space': [108, 36]}
# Props that move: the location, the prop and its x.
ANIMATED_PROPS = [('Space', 'Lunohod', -1500), ('Camp', 'Deer', 1450), ('Winter', 'Deer', -1450)]


def motions(place, layer):
    """Returns the movements that place.json sets for the parts of a layer.
    Parts with the same number in their names move in step."""
    names = sorted(groups('places/%s/%s.svg' % (place, layer['name'])))
    out = []
    for pattern, move in data('places/%s/place.json' % place)['moves'].items():
        for name in fnmatch.filter(names, pattern):
            out.append(dict(part=name, **move))
            if 'turn' not in move:
                digits = re.search(r'\d+', name)
                number = int(digits[0]) if digits else 0
                out[-1]['phase'] = round(.37 * number % 1, 2)
    return out


def scenery(place, layer, order):
    """The picture of a layer. `order`: 0 for the frontmost layer, below 0 for those behind it."""
    # The backdrop has nothing behind it that could show its shadow, and things in the ground cast none.
    flat = {'shadow': False} if layer['parallax'] == 1 or layer['top'] >= 0 else {}
    components = [component('Picture', art='places/%s/%s' % (place, layer['name']), scenery=True, **flat,
                            sortingLayer='Location', order=order)]
    moving_parts = motions(place, layer)
    if moving_parts:
        components.append(component('EnvironmentParts', motions=moving_parts))
    return {'name': layer['name'], 'position': [whole(-layer['width'] / 2), 0], 'components': components}


def location(name, numbers):
    """Returns the blueprints of a location and of its tiled layers, which the game repeats side by side."""
    out, children, limits = {}, [], data('balance/duel.json')['LocationLimits']
    layers = data('places/%s/place.json' % name)['layers']
    for order, layer in enumerate(layers, 1 - len(layers)):
        fields, tile = dict(paralaxMultiplier=whole(layer['parallax'])), scenery(name, layer, order)
        if layer['tiled']:
            path = 'locations/%s_%s' % (name, layer['name'])
            fields['layerBlueprint'] = '@' + path
            out['blueprints/' + path] = {'children': [tile]}
            if layer['drift']:
                speed = [layer['drift'], 0, 0]
                drift = component('LocationMovingObject', minVelocity=speed, maxVelocity=speed)
                out['blueprints/' + path]['components'] = [drift]
        children.append({'name': layer['name'], 'components': [component('LocationLayer', fields)],
                         **({} if layer['tiled'] else {'children': [tile]})})
    surface = limits['groundPositionY']
    children.append(ground(limits['width'], surface))
    children.append({'name': 'front', 'components': [component('GroundFront', sortingLayer='GroundFront')]})
    if name in WET:
        children.append(water(limits['width'], surface))
    children += [animated_prop(prop, x) for place, prop, x in ANIMATED_PROPS if place == name]
    own = component('Location', limits, numbers, type=name, locationSound='location_' + snake_case(name),
                    musicBars=MUSIC.get(name, []), ground='Ground')
    floor = component('PredefinedFloor', positionY=surface)
    if name == 'VillageZombies':
        floor['isFirstPieceTaken'] = True
    out['blueprints/locations/' + name] = {'components': [own, floor], 'children': children}
    return out


def ground(width, surface):
    pieces = [{
        'name': 'Piece_%d' % i, 'layer': 'Ground',
        'position': [GROUND_PIECE_WIDTH * i + GROUND_PIECE_WIDTH // 2, 0],
        'components': [component('Ground', type='Straight', usePredefinedY=True, predefinedY=surface),
                       component('BoxCollider', size=[GROUND_PIECE_WIDTH, 200], center=[0, -100])]}
        for i in range(width // GROUND_PIECE_WIDTH)]
    return {'name': 'Ground', 'children': pieces}


def water(width, surface):
    """Shallow water on the ground.
    The component splashes 150 units below its own position, so it is placed that much higher."""
    above, depth = 150, 16
    splashes = {'splash%sBlueprint' % size: '@effects/Splash' for size in ('Small', 'Medium', 'Large')}
    collider = component('BoxCollider', isTrigger=True, size=[width, depth], center=[0, depth // 2 - above])
    return {'name': 'Water', 'layer': 'WaterLine', 'position': [0, surface + above],
            'components': [component('WaterSplashOnJumpingOutOfWater', splashes), collider]}


def animated_prop(prop, x):
    """A prop that plays `idle`: a deer now and then, others in a loop. The moon rover also raises dust."""
    out = {'name': prop, 'position': [x, 0]}
    body = component('Skeleton', skeleton='props/' + prop, animation='idle', manual=prop == 'Deer',
                     sortingLayer='Location', order=1)
    if prop == 'Deer':
        return {**out, 'components': [component('EnvironmentDeer'), body]}
    if prop != 'Lunohod':
        return {**out, 'components': [body]}
    rover = component('Lunohod', dustEffectSpawnerLeft='dust_left', dustEffectSpawnerRight='dust_right')
    wheels = []
    for side in ('left', 'right'):
        dust = component('EffectSpawner', effect='@effects/LocationSpaceWheelsDust' + side.title())
        wheels.append({'name': 'dust_' + side,
                       'components': [component('BoneFollower', followAngle=False), dust]})
    return {**out, 'components': [rover, body], 'children': wheels}


def formations():
    """Returns {team size: {path: the x of each fighter}}, with paths like placers/Auto2 and placers/Auto2b.
    A match picks one for its team size at random."""
    return {count: {'placers/Auto%s%s' % (count, string.ascii_lowercase[i] if i else ''): places
                    for i, places in enumerate(rows)}
            for count, rows in data('balance/duel.json')['automaticCharacterPlacers'].items()}


def placer(places, front=None):
    """A formation: the x of each fighter, and in `Backyard` the area in front for fighters who join later.
    Later places are drawn behind earlier ones, and the height on the ground varies a little."""
    front = front or max(map(abs, places))
    depth = [{'randomMinY': y - 2, 'randomMaxY': y + 2} for y in (-6, 0, 6)]
    children = []
    for i, x in enumerate(places):
        place = component('CharacterPlace', tier=1, SortingOrderAdd=-10 * i, shadow='white', **depth[i % 3])
        children.append({'name': 'Place_%d' % i, 'position': [x, 0], 'components': [place]})
    backyard = component('CharacterBackyard', randomMinX=front + 100, randomMaxX=front + 260)
    children.append({'name': 'Backyard', 'components': [backyard]})
    return {'components': [component('CharacterPlacer', backyard='Backyard')], 'children': children}


def cover(kind, numbers):
    """Cover, such as a crate, that breaks step by step. Weapons treat it as ground."""
    numbers = dict(numbers)
    width, height = numbers.pop('size')
    box = component('Box', data('balance/duel.json')['Box'], numbers, tier=1,
                    destructionVFX='@effects/Cover' + kind,
                    boxHalfDamagedImage='half_damaged', boxDamagedImage='damaged')
    collider = component('BoxCollider', size=[width, height], center=[0, height // 2])
    picture = component('Picture', art='props/Cover' + kind, part='whole',
                        sortingLayer='Character', order=-20)
    return {'name': 'Cover' + kind, 'layer': 'Default',
            'components': [box, component('Ground'), collider],
            'children': [{'name': 'Look', 'components': [picture]}]}


def open_formation(places, side):
    """A formation without cover, for any team size. The first fighters stand in front."""
    return placer([side * x for x in places], front=max(places))


def covered_formation(kind, side):
    """A formation behind cover, for any team size. The first fighters stand in front."""
    numbers = data('balance/duel.json')['coveredPlacers']
    out = placer([side * x for x in numbers['places']], front=numbers['cover'])
    out['children'].append({'copy': 'props/Cover' + kind, 'name': 'Cover',
                            'position': [side * numbers['cover'], -4], 'scale': numbers['scale'],
                            'components': [component('Box', placer='.')]})
    return out


def named_formations():
    """Returns {path: formation} for all formations that are only used when a stage names them."""
    numbers, out = data('balance/duel.json'), {}
    for kind in numbers['covers']:
        out['placers/%sLeft' % kind] = covered_formation(kind, 1)
        out['placers/%sRight' % kind] = covered_formation(kind, -1)
    for kind, places in numbers['namedPlacers'].items():
        out['placers/%sLeft' % kind] = open_formation(places, 1)
        out['placers/%sRight' % kind] = open_formation(places, -1)
    return out


def made():
    numbers, out = data('balance/duel.json'), {}
    for name, own in numbers['Location'].items():
        out.update(location(name, own))
    out.update({'blueprints/' + path: placer(places)
                for rows in formations().values() for path, places in rows.items()})
    out.update({'blueprints/props/Cover' + kind: cover(kind, own) for kind, own in numbers['covers'].items()})
    out.update({'blueprints/' + path: formation for path, formation in named_formations().items()})
    return out
