"""Fighters: a row of figures/roster.tsv on a body of its build, whose colliders are the boxes of the skeleton.
What all have in common is in blueprints/characters/Fighter.json."""
from files import data, table
from written import component


def pairs(values):
    return [list(p) for p in zip(values[::2], values[1::2])]


def body(build):
    """The colliders of a build, on the followers that Fighter.json has."""
    own = data('animation/skeleton.json')['builds'][build.lower()]

    def below(parent):
        out = []
        for bone in own['bones']:
            if bone['parent'] == parent and bone['name'] in own['boxes']:
                each = {'name': bone['name'], 'components': [component('PolygonCollider', points=pairs(own['boxes'][bone['name']]))]}
                each['children'] = below(bone['name'])
                out.append(each)
        return out
    return {'copy': 'characters/Fighter', 'components': [component('Character', characterType=build)], 'children': [
        {'name': 'Puppet', 'components': [component('Skeleton', build=build.lower())], 'children': [{'name': 'FollowBones', 'children': below('root')}]}]}


def fighter(row):
    return {'copy': 'characters/' + row['build'], 'components': [
        component('Character', characterNameType=row['name'], characterVoiceType=row['voice'], availableWeapons=row['weapons'].split())],
        'children': [{'name': 'Puppet', 'components': [component('Skeleton', art='figures/' + row['name'])]}]}


def made():
    out = {'blueprints/characters/' + build: body(build) for build in ('Normal', 'Beefy', 'Plumpy', 'BigPlumpy')}
    return {**out, **{'blueprints/characters/' + row['name']: fighter(row) for row in table('figures/roster.tsv')}}
