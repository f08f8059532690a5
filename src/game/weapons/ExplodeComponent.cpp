/*
 * Sets off the blast of a weapon. Explode shakes the camera, emits the effect, plays the sound and
 * hands the match an ExplosionInfo filled from this component's fields. Disabling and removing the
 * weapon come last, because the steps before them still read its blast position. AddExplodeForce
 * is static and works from such a record alone, so a body can be pushed without the component at
 * hand.
 */
#include "game/weapons/ExplodeComponent.h"

#include "game/Match.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/CameraController.h"
#include "sound/Sounds.h"

REGISTER(ExplodeComponent)

float ExplodeComponent::CurrentExplodeDamage(const Ref<Match>& level) const {
    // With zombieModeDamage 40 and explodeDamage 10, a match against the crowd gives 40. The
    // default of -1, or a null level, gives 10.
    return level && level->IsAgainstCrowd() && zombieModeDamage > 0 ? zombieModeDamage : explodeDamage;
}

ExplosionInfo ExplodeComponent::ExplosionOf(WeaponGeneral& weapon) const {
    constexpr float FORCE = 3'000'000;
    ExplosionInfo explosion;
    explosion.position = weapon.BlastPosition();
    explosion.force = explodeForce * FORCE;
    explosion.minForce = minExplodeForce;
    explosion.radius = explodeRadius;
    explosion.damage = CurrentExplodeDamage(weapon.GetLevel());
    explosion.weaponType = weapon.WeaponType();
    explosion.decalType = decalType;
    return explosion;
}

void ExplodeComponent::Explode(WeaponGeneral& weapon, const Ref<Match>& level,
                               const ExplosionOptions& options) {
    if (shakeDuration > 0) level->CameraController->ApplyShakeWithDuration(shakeDuration, shakeAmplitude);
    if (Ref<Emission> emission = Get<Emission>()) emission->EmitOnExplosion(weapon.BlastPosition());
    Sounds::Play(explosionSound, {.place = Position()});
    if (options.isNeedAffectCharacter) {
        ExplosionInfo explosion = ExplosionOf(weapon);
        explosion.isFatalityStartedWithDelay = options.isFatalityStartedWithDelay;
        explosion.fatalityDelay = options.fatalityDelay;
        level->Explode(explosion);
    }
    if (options.withDisable) weapon.Disabled(false);
    if (options.withDestroy) level->inPlay.RemoveWeapon(&weapon);
}

float ExplodeComponent::AddExplodeForce(const Ref<RigidBody>& body, const ExplosionInfo& explosion) {
    if (!body) return 0;
    const Vector3 center = body->CenterOfMass();
    const float coefficient = GetDamageCoefficient(center, explosion);
    // The force grows with the mass, so light and heavy bodies accelerate alike. With explodeForce
    // 1 and coefficient 0.5 it is 0.5 * 3,000,000 / 100 = 15,000 per unit of mass.
    body->AddForce(Normalized(center - explosion.position) * coefficient * explosion.force * body->Mass() /
                   100.f);
    return coefficient;
}

void ExplodeComponent::AddExplodeForceFromWeapon(const Ref<RigidBody>& body, WeaponGeneral& weapon) {
    AddExplodeForce(body, ExplosionOf(weapon));
}
