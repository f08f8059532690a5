"""Finishing scenes: one for each weapon. Bombs burst the body, everything else tears off what it hits. The gore is the same for
all builds; blueprints/gore/ holds the pieces that fly out."""
from files import data
from written import component

BUILDS = ('Normal', 'Beefy', 'Plumpy', 'BigPlumpy')
BOMBS = {
    'AcidBottle', 'Barrel', 'BurningBall', 'BurningBallUpgrade', 'DubStepGrenade', 'FireworkArrow', 'JokerGrenade', 'MagicSkull', 'Molotov',
    'PlasmaGrenade', 'Rocket', 'Watermelon',
}


def effects(**names):
    return {'%sEffects' % kind: {build: 'effects/' + name for build in BUILDS} for kind, name in names.items()}


def scene(cls, **more):
    gore = effects(explode='FatalityExplode', blood='FatalityBlood', acid='FatalityAcid', shock='FatalityShock', fire='FatalityFire',
                   freeze='FatalityFreeze', brain='FatalityBrain', guts='FatalityGuts')
    return {'components': [
        component(cls, activationType='AnyType', time=3, explodeForce=900, **more),
        component('FatalityEffect', gore, gutsBlueprint='gore/Guts', brainBlueprint='gore/Brain', eyeBlueprint='gore/Eye', minForceGuts=250, maxForceGuts=450,
                  minForceBrain=350, maxForceBrain=550, minForceEye=300, maxForceEye=700, angularVelosityParts=8),
        component('FatalityMask', maskMethodName='MaskRemovePartByHitPart', decalMethodName='DecalOnBodyOrHeadByHitBodyOrHead', decalType='Blood')]}


def piece(name, radius):
    """Falls to the ground, lies there for a while, and hits nobody."""
    return {'name': name, 'layer': 'CharacterGuts', 'components': [
        component('Picture', art='effects/pieces/' + name, sortingLayer='FX_Weapon_Front'), component('RigidBody', mass=1, angularDrag=0.5),
        component('CircleCollider', radius=radius, bounciness=0.45, friction=0.6), component('AutoReturnToPool', lifeTime=8)]}


def made():
    out = {'blueprints/gore/' + name: piece(name, radius) for name, radius in (('Brain', 18), ('Eye', 8), ('Guts', 14))}
    out['blueprints/fatalities/Break'] = scene('FatalityBreak')
    out['blueprints/fatalities/Explode'] = scene('FatalityExplode', isExplodeCollidedObject=False)
    for name in data('numbers/weapons.json')['weapons']:
        kind = 'Explode' if name in BOMBS else 'Break'
        out['blueprints/fatalities/' + name] = {'copy': 'fatalities/' + kind, 'components': [component('Fatality' + kind, typeWeapon=name)]}
    return out
