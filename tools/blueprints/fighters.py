"""Blueprints of the fighters: one for each build (Normal, Beefy...) and one for each fighter.
That of a build has the colliders from animation/skeleton.json. That of a fighter, a row of
figures/roster.tsv, copies the one of its build. All have blueprints/characters/Fighter.json in common."""
from blueprint_json import component
from files import data, table
from hats import hat_outline

DECALS = {'Wound': 'Blood', 'Stab': 'Blood', 'Slit': 'Blood', 'Scorch': 'Scorch', 'Acid': 'Acid'}
# The body parts that show wounds, and the size of the wounds: 1 to 3.
WOUNDS = {'body': 3, 'head': 2, 'arm_l': 1, 'arm_r': 1, 'thigh_l': 2, 'thigh_r': 2,
          'forearm_l': 1, 'forearm_r': 1, 'shin_l': 1, 'shin_r': 1}
FACE = ['eyes', 'mouth', 'brow_l', 'brow_r']


def pairs(values):
    return [list(p) for p in zip(values[::2], values[1::2])]


def wounds(part):
    decals = ['@decals/%s%d' % (kind, WOUNDS[part]) for kind in DECALS for _ in range(2)]  # two of each kind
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
                collider = component('PolygonCollider', points=pairs(own['boxes'][bone['name']]))
                each = {'name': bone['name'], 'components': [collider]}
                if bone['name'] in WOUNDS:
                    each['components'].append(wounds(bone['name']))
                each['children'] = below(bone['name'])
                out.append(each)
        return out

    puppet = {'name': 'Puppet', 'components': [component('Skeleton', build=build.lower())],
              'children': [{'name': 'FollowBones', 'children': below('root')}]}
    return {'copy': 'characters/Fighter',
            'components': [component('Character', characterType=build, headCollider='head'),
                           component('MaskManager', skeletonArt='effects/skeletons/' + build.lower())],
            'children': [puppet]}


def spills(**effects):
    """Effects of something in the far hand that is spilled or thrown about.
    Events in the idle animations start them."""
    emission = component('EmissionCharacter', {field: '@effects/' + name for field, name in effects.items()})
    creator = component('GUIEffectCreator', skeletonAnimation='Puppet', bodyTransform='body')
    return [emission, creator], [], []


def glows(effect, bone, x=0, y=0, **fields):
    """An effect that stays on a bone."""
    character = component('Character', disabledEffectsOnFatality=['Puppet'])
    controller = component('GUIEffectController', effectBlueprint='@effects/' + effect,
                           effectParentTransform='glow', **fields)
    follower = {'name': 'glow_bone', 'components': [component('BoneFollower', bone=bone)],
                'children': [{'name': 'glow', 'position': [x, y]}]}
    return [character], [controller], [follower]


def burning_eyes():
    controller = component('NekoBurningEyesController', nekoAnimation='Puppet', burningEyes='burning_eyes')
    fire = component('ParticleEffect', effect='FireEyes', sortingLayer='Character', order=1)
    eyes = {'name': 'burning_eyes', 'active': False,
            'components': [component('BoneFollower', bone='head'), fire]}
    return [], [controller], [eyes]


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
           'children': []}
    for i, card in enumerate(cards):
        x, y = 58 + 34 * i, 52 - 6 * (i - 2) ** 2
        fan['children'].append({'name': card, 'position': [x, y], 'angle': 106 - 8 * i, 'scale': .6})
    return [], [trick], [fan]


# What only some fighters have, mostly for their idle animations:
# components of the fighter, components of the puppet, and children of the puppet.
EXTRA_COMPONENTS = {
    'ThorOdinson': ([component('Character', shockType='ThorElictricity')], [], []),
    'Grumbart': spills(rightArmByEventEffect='Idle_Spill_Beer'),
    'DoctorFizz': spills(rightArmByEventEffect='Idle_Spill'),
    'DukeCarat': spills(rightArmByEventEffect='Money'),
    'Hoodwin': spills(rightArmByEventSecondEffect='Idle_Spill_Fries'),
    # Breeza surfs on her own wave, until a finishing scene begins.
    'Breeza': glows('Surf', 'root', isRegularEffect=True, isNeedForceRotation=True),
    'OldBrine': glows('Bubbles', 'mouth', 14, 6),
    'Mikka': burning_eyes(),
    'Magician': card_trick(),
}


def cards():
    """Blueprints of the front and the back of a card, for card_trick."""
    def picture(art, order):
        return component('Picture', art='weapons/' + art, sortingLayer='Character', order=order)

    card = component('MagicianUpgradedIdleCard', cardSprite='.', face='face_1')
    return {'blueprints/characters/IdleCard': {'components': [card, picture('CardUpgrade', 1)]},
            'blueprints/characters/IdleCardBack': {'components': [picture('Card', 2)]}}


def hat_collider(name):
    """Returns the collider of a fighter's hat, as a child of the head. Fighters without a hat have none."""
    points = hat_outline(name)
    if not points:
        return []
    hat = {'name': 'hat', 'layer': 'Character', 'components': [component('PolygonCollider', points=points)]}
    head = {'name': 'head', 'children': [hat]}
    return [{'name': 'FollowBones', 'children': [{'name': 'body', 'children': [head]}]}]


def fighter(row):
    own, puppet, children = EXTRA_COMPONENTS.get(row['name'], ([], [], []))
    children = hat_collider(row['name']) + children
    character = component('Character', characterNameType=row['name'], characterVoiceType=row['voice'],
                          availableWeapons=row['weapons'].split())
    skeleton = component('Skeleton', art='figures/' + row['name'])
    return {'copy': 'characters/' + row['build'],
            'components': [character] + own,
            'children': [{'name': 'Puppet', 'components': [skeleton] + puppet,
                          **({'children': children} if children else {})}]}


def decal(kind, size):
    art = 'effects/pieces/%s%d' % (kind, size)
    return {'components': [component('Decal', decalType=DECALS[kind], art=art)]}


def made():
    out = cards()
    for build in ('Normal', 'Beefy', 'Plumpy', 'BigPlumpy'):
        out['blueprints/characters/' + build] = body(build)
    for row in table('figures/roster.tsv'):
        out['blueprints/characters/' + row['name']] = fighter(row)
    for kind in DECALS:
        for size in (1, 2, 3):
            out['blueprints/decals/%s%d' % (kind, size)] = decal(kind, size)
    return out
