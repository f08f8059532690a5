"""Blueprints of the common finishing scenes, and of the pieces that fly out of bodies (blueprints/gore/).
Any weapon can use a common scene. The scenes of single weapons are in scenes.py, which uses `scene`."""
from blueprint_json import component

BUILDS = ('Normal', 'Beefy', 'Plumpy', 'BigPlumpy')


def effects(**names):
    """Returns {'KINDEffects': {build: effect}}: the same effect for all builds."""
    return {'%sEffects' % kind: {build: name if '/' in name else 'effects/' + name for build in BUILDS}
            for kind, name in names.items()}


def gore(**names):
    """The effects and pieces that come out of a body. All builds of fighters have the same ones."""
    return component('FatalityEffect', effects(**names),
                     gutsBlueprint='gore/Guts', brainBlueprint='gore/Brain', eyeBlueprint='gore/Eye',
                     minForceGuts=250, maxForceGuts=450,
                     minForceBrain=350, maxForceBrain=550,
                     minForceEye=300, maxForceEye=700,
                     angularVelosityParts=8)


def scene(cls, time=2.4, decal='DecalOnBodyOrHeadByHitBodyOrHead', wound='Blood',
          explode='FatalityExplode', shock='FatalityShock', freeze='FatalityFreeze', fire='FatalityFire',
          blood='gore/Stump', brain='FatalityBrain', **more):
    """A finishing scene.

    cls     its class
    time    seconds until it ends
    decal   a method of FatalityMask, which decides where the victim gets wounds of the kind `wound`
    more    fields of the class

    The others are effects, for what can happen to the victim's body."""
    return {'components': [
        component(cls, **{'activationType': 'AnyType', 'time': time, 'explodeForce': 900, **more}),
        gore(explode=explode, blood=blood, acid='FatalityAcid', shock=shock, fire=fire, freeze=freeze,
             brain=brain, guts='FatalityGuts'),
        component('FatalityMask', maskMethodName='', decalMethodName=decal, decalType=wound)]}


def piece(name, shape):
    """A piece that falls to the ground and vanishes after 8 seconds.
    It doesn't hit fighters, and is drawn behind the props that end a scene."""
    picture = component('Picture', art='effects/pieces/' + name, sortingLayer='FatalityDimIgnore')
    return {'name': name, 'layer': 'CharacterGuts',
            'components': [picture,
                           component('RigidBody', mass=1, angularDrag=0.5),
                           component(**shape, bounciness=0.45, friction=0.6),
                           component('AutoReturnToPool', lifeTime=8)]}


def on_bones(effect, *bones):
    return [{'boneName': bone, 'particleEffectBlueprint': 'effects/' + effect} for bone in bones]


def pieces():
    """Returns the blueprints in gore/, by name."""
    guts = [[-45, 0], [-36, -9], [36, -9], [45, 0], [36, 9], [-36, 9]]
    shapes = {'Bone': dict(name='BoxCollider', size=[44, 12]),
              'Brain': dict(name='CircleCollider', radius=18),
              'Eye': dict(name='CircleCollider', radius=8),
              'Guts': dict(name='PolygonCollider', points=guts)}
    out = {name: piece(name, shape) for name, shape in shapes.items()}
    # Where a body part is torn off, a spring sticks out.
    # SmallStump, which has a smaller effect, is for zombies: they come in crowds.
    spring = component('Picture', art='effects/pieces/Spring', order=-1)
    for name, blood in (('Stump', 'FatalityBlood'), ('SmallStump', 'Torn')):
        out[name] = {
            'copy': 'effects/' + blood,
            'children': [{'name': 'Spring', 'angle': -90, 'components': [spring]}]}
    flag = component('Picture', art='weapons/Flag', sortingLayer='FatalityDimIgnore')
    out['FallingFlag'] = {
        'name': 'FallingFlag',
        'components': [component('RigidBody', mass=400),
                       component('BoxCollider', size=[24, 180], center=[0, -90])],
        'children': [{'name': 'Art', 'angle': -90, 'scale': [1.8, 1.8, 1], 'components': [flag]}]}

    seal = component('Picture', art='effects/pieces/Seal', sortingLayer='FatalityDimIgnore_Back')
    out['Mark'] = {'scale': [1.2, 0.3], 'components': [seal]}
    for name, art, size, middle in (('Sign', 'props/SignFalling', [80, 180], [0, 100]),
                                    ('Satellite', 'props/Satellite', [180, 150], [0, 110])):
        picture = component('Picture', art=art, sortingLayer='FatalityDimIgnore', order=2)
        collider = component('BoxCollider', size=size, center=middle)
        out['Falling' + name] = {
            'name': 'Falling' + name,
            'components': [component('RigidBody', mass=2000)],
            'children': [{'name': 'Art', 'components': [picture, collider]}]}
    return out


def common_scenes():
    return {
        'Break': scene('FatalityBreak', time=2.7),
        'BreakRandom': scene('FatalityBreakRandom', time=2.7),
        'Throw': scene('FatalityThrow'),
        'Flag': scene('FatalityFlag', time=3.5, blueprintSatelite='@gore/FallingFlag', spawnHeight=700,
                      bodyName='head'),
        'Bleeding': scene('FatalityBleeding', time=2.7, bleedingParts='All'),
        'Explode': scene('FatalityExplode', time=2.7, isExplodeCollidedObject=False,
                         smoulderEffectBlueprint='effects/Smoulder'),
        'Fire': scene('FatalityFire', time=4.4, decal='DecalOnAll', wound='Scorch',
                      boneSystems=on_bones('Burning', 'body')),
        'Acid': scene('FatalityAcid', time=4.4, decal='DecalOnAll', wound='Acid',
                      boneSystems=on_bones('Corroding', 'body')),
        'Satelite': scene('FatalitySatelite', time=3.4, blueprintSatelite='@gore/FallingSatellite',
                          spawnPoint=[300, 900], startVerticalSpeed=-500, delayBeforeStart=0.4,
                          leftAngleVar=10, rightAngleVar=10, isApplyCharacterRagdollNeeded=False,
                          shakeForce=18, characterCollisionSound='satellite_character_collision',
                          groundCollisionEffectBlueprint='effects/GroundBlast',
                          trailEffectBlueprint='effects/TrailFire'),
        'Hole': scene('FatalityHole', time=5, delayBeforeStart=2.9,
                      holeEffectBlueprint='effects/WeaponMagicArrowHoleActivation'),
        'Pulse': scene('FatalityPulse', time=4.2, explode='FatalityPop',
                       pulseCurve=[[0, 1], [0.15, 1.35], [0.3, 1.1], [0.5, 1.6], [0.65, 1.35], [1, 2.3]],
                       timePulse=0.9, randomDelay=1.8, pulseParts='AllExceptBody'),
        'Electricity': scene('FatalityElectricity', time=4),
        'Freeze': scene('FatalityFreeze', time=3, freezeExplodeDelay=0.8,
                        boneSystems=on_bones('Chill', 'body')),
    }


def made():
    return {**{'blueprints/gore/' + name: each for name, each in pieces().items()},
            **{'blueprints/fatalities/Fatality' + name: each for name, each in common_scenes().items()}}
