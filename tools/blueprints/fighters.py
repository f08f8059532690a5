"""Fighters: a row of figures/roster.tsv on a body of its build, whose colliders are the boxes of the skeleton.
What all have in common is in blueprints/characters/Fighter.json."""
from files import data, table
from written import component

DECALS = {'Wound': 'Blood', 'Stab': 'Blood', 'Slit': 'Blood', 'Scorch': 'Scorch', 'Acid': 'Acid'}
# The parts that show wounds, and how large these may be.
WOUNDS = {'body': 3, 'head': 2, 'arm_l': 1, 'arm_r': 1, 'thigh_l': 2, 'thigh_r': 2,
          'forearm_l': 1, 'forearm_r': 1, 'shin_l': 1, 'shin_r': 1}
FACE = ['eyes', 'mouth', 'brow_l', 'brow_r']


def pairs(values):
    return [list(p) for p in zip(values[::2], values[1::2])]


def wounds(part):
    decals = ['@decals/%s%d' % (kind, WOUNDS[part]) for kind, most in (('Wound', 2), ('Stab', 2), ('Slit', 2), ('Scorch', 2), ('Acid', 2)) for _ in range(most)]
    return component('MaskBase', {'additionalFadeSlots': FACE} if part == 'head' else {}, fxMeatDrop='@effects/Scraps', blueprintsDecal=decals)


def body(build):
    """The colliders of a build, on the followers that Fighter.json has."""
    own = data('animation/skeleton.json')['builds'][build.lower()]

    def below(parent):
        out = []
        for bone in own['bones']:
            if bone['parent'] == parent and bone['name'] in own['boxes']:
                each = {'name': bone['name'], 'components': [component('PolygonCollider', points=pairs(own['boxes'][bone['name']]))]}
                if bone['name'] in WOUNDS:
                    each['components'].append(wounds(bone['name']))
                each['children'] = below(bone['name'])
                out.append(each)
        return out
    return {'copy': 'characters/Fighter', 'components': [
        component('Character', characterType=build, headCollider='head'), component('MaskManager', skeletonArt='effects/skeletons/' + build.lower())], 'children': [
        {'name': 'Puppet', 'components': [component('Skeleton', build=build.lower())], 'children': [{'name': 'FollowBones', 'children': below('root')}]}]}


def fighter(row):
    return {'copy': 'characters/' + row['build'], 'components': [
        component('Character', characterNameType=row['name'], characterVoiceType=row['voice'], availableWeapons=row['weapons'].split())],
        'children': [{'name': 'Puppet', 'components': [component('Skeleton', art='figures/' + row['name'])]}]}


def decal(kind, size):
    return {'components': [component('Decal', decalType=DECALS[kind]), component('Picture', art='effects/pieces/%s%d' % (kind, size))]}


def made():
    out = {'blueprints/characters/' + build: body(build) for build in ('Normal', 'Beefy', 'Plumpy', 'BigPlumpy')}
    out.update(('blueprints/decals/%s%d' % (kind, size), decal(kind, size)) for kind in DECALS for size in (1, 2, 3))
    return {**out, **{'blueprints/characters/' + row['name']: fighter(row) for row in table('figures/roster.tsv')}}
