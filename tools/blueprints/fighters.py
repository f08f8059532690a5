"""Blueprints of the fighters. There is one for each build (Normal, Beefy...), with the colliders from
animation/skeleton.json. Each row of figures/roster.tsv gets another one, which copies that of its build. What
all have in common is in blueprints/characters/Fighter.json."""
from blueprint_json import component
from files import data, table
from hats import hat

DECALS = {'Wound': 'Blood', 'Stab': 'Blood', 'Slit': 'Blood', 'Scorch': 'Scorch', 'Acid': 'Acid'}
# The body parts that show wounds, and the size of the wounds: 1 to 3.
WOUNDS = {'body': 3, 'head': 2, 'arm_l': 1, 'arm_r': 1, 'thigh_l': 2, 'thigh_r': 2,
          'forearm_l': 1, 'forearm_r': 1, 'shin_l': 1, 'shin_r': 1}
FACE = ['eyes', 'mouth', 'brow_l', 'brow_r']


def pairs(values):
    return [list(p) for p in zip(values[::2], values[1::2])]


def wounds(part):
    decals = ['@decals/%s%d' % (kind, WOUNDS[part])
              for kind, most in (('Wound', 2), ('Stab', 2), ('Slit', 2), ('Scorch', 2), ('Acid', 2))
              for _ in range(most)]
    return component('MaskBase', {'additionalFadeSlots': FACE} if part == 'head' else {},
                     fxMeatDrop='@effects/Scraps', blueprintsDecal=decals)


def body(build):
    """The blueprint of a build.
    Its colliders are children of FollowBones, in which Fighter.json has an object for each bone."""
    own = data('animation/skeleton.json')['builds'][build.lower()]

    def below(parent):
        out = []
        for bone in own['bones']:
            if bone['parent'] == parent and bone['name'] in own['boxes']:
                each = {'name': bone['name'],
                        'components': [component('PolygonCollider',
                                                 points=pairs(own['boxes'][bone['name']]))]}
                if bone['name'] in WOUNDS:
                    each['components'].append(wounds(bone['name']))
                each['children'] = below(bone['name'])
                out.append(each)
        return out
    return {'copy': 'characters/Fighter',
            'components': [component('Character', characterType=build, headCollider='head'),
                           component('MaskManager', skeletonArt='effects/skeletons/' + build.lower())],
            'children': [{'name': 'Puppet', 'components': [component('Skeleton', build=build.lower())],
                          'children': [{'name': 'FollowBones', 'children': below('root')}]}]}


def spills(**effects):
    """Effects of something in the far hand that is spilled or thrown about.
    Events in the idle animations start them."""
    fields = {field: '@effects/' + effect for field, effect in effects.items()}
    return ([component('EmissionCharacter', fields),
             component('GUIEffectCreator', skeletonAnimation='Puppet', bodyTransform='body')], [], [])


def glows(effect, bone, x=0, y=0, **fields):
    """An effect that stays on a bone."""
    return ([component('Character', disabledEffectsOnFatality=['Puppet'])],
            [component('GUIEffectController', effectBlueprint='@effects/' + effect,
                       effectParentTransform='glow', **fields)],
            [{'name': 'glow_bone', 'components': [component('BoneFollower', bone=bone)],
              'children': [{'name': 'glow', 'position': [x, y]}]}])


def burning_eyes():
    return ([],
            [component('NekoBurningEyesController', nekoAnimation='Puppet', burningEyes='burning_eyes')],
            [{'name': 'burning_eyes', 'active': False,
              'components': [component('BoneFollower', bone='head'),
                             component('ParticleEffect', effect='FireEyes', sortingLayer='Character',
                                       order=1)]}])


def card_trick():
    """The Magician's idle animation: a fan of five cards in front of him."""
    cards = ['card_%d' % i for i in range(5)]
    vanish = {'Red': 'Sparks', 'Blue': 'Activate', 'Green': 'Pop'}
    trick = component(
        'MagicianUpgradedIdleAnimationController',
        eventSpawn2='Cards_deal', eventRotate4='Cards_fourth', eventRotate5='Cards_fifth',
        cardsTypeInfo=[dict(cardType=kind, effect='@effects/' + effect, cardSpriteName='face_%d' % i)
                       for i, (kind, effect) in enumerate(vanish.items(), 1)],
        cardsInfo=[dict(cardParent=card, shirtParent=card) for card in cards],
        cardBlueprint='@characters/IdleCard', shirtBlueprint='@characters/IdleCardBack',
        explosionEffect='@effects/CardGone')
    fan = {'name': 'cards', 'components': [component('BoneFollower', bone='camera', followAngle=False)],
           'children': [{'name': card, 'position': [58 + 34 * i, 52 - 6 * (i - 2) ** 2],
                         'angle': 106 - 8 * i, 'scale': .6} for i, card in enumerate(cards)]}
    return [], [trick], [fan]


# What only some fighters have, mostly for their idle animations: components of the fighter, components of the
# puppet, and children of the puppet.
EXTRA_COMPONENTS = {
    'ThorOdinson': ([component('Character', shockType='ThorElictricity')], [], []),
    'Grumbart': spills(rightArmByEventEffect='Idle_Spill_Beer'),
    'DoctorFizz': spills(rightArmByEventEffect='Idle_Spill'),
    'DukeCarat': spills(rightArmByEventEffect='Money'),
    'Hoodwin': spills(rightArmByEventSecondEffect='Idle_Spill_Fries'),
    # she surfs on her own wave, until the final blow
    'Breeza': glows('Surf', 'root', isRegularEffect=True, isNeedForceRotation=True),
    'OldBrine': glows('Bubbles', 'mouth', 14, 6),
    'Mikka': burning_eyes(),
    'Magician': card_trick(),
}


def cards():
    """Blueprints of the front and the back of a card, for card_trick."""
    def picture(art, order):
        return component('Picture', art='weapons/' + art, sortingLayer='Character', order=order)
    return {'blueprints/characters/IdleCard': {'components': [
                component('MagicianUpgradedIdleCard', cardSprite='.', face='face_1'),
                picture('CardUpgrade', 1)]},
            'blueprints/characters/IdleCardBack': {'components': [picture('Card', 2)]}}


def worn(row):
    """The collider of a fighter's hat, as a child of the head, or nothing for fighters without a hat."""
    points = hat(row['name'])
    own = {'name': 'hat', 'layer': 'Character', 'components': [component('PolygonCollider', points=points)]}
    return ([{'name': 'FollowBones',
              'children': [{'name': 'body', 'children': [{'name': 'head', 'children': [own]}]}]}]
            if points else [])


def fighter(row):
    own, puppet, hanging = EXTRA_COMPONENTS.get(row['name'], ([], [], []))
    hanging = worn(row) + hanging
    return {'copy': 'characters/' + row['build'],
            'components': [component('Character', characterNameType=row['name'],
                                     characterVoiceType=row['voice'],
                                     availableWeapons=row['weapons'].split())] + own,
            'children': [{'name': 'Puppet',
                          'components': [component('Skeleton', art='figures/' + row['name'])] + puppet,
                          **({'children': hanging} if hanging else {})}]}


def decal(kind, size):
    return {'components': [component('Decal', decalType=DECALS[kind],
                                     art='effects/pieces/%s%d' % (kind, size))]}


def made():
    out = {'blueprints/characters/' + build: body(build)
           for build in ('Normal', 'Beefy', 'Plumpy', 'BigPlumpy')}
    out.update(('blueprints/decals/%s%d' % (kind, size), decal(kind, size))
               for kind in DECALS for size in (1, 2, 3))
    return {**out, **cards(),
            **{'blueprints/characters/' + row['name']: fighter(row) for row in table('figures/roster.tsv')}}
