/*
 * Turns events of a weapon into effects, trails and further weapons or objects. The one-off
 * effects all go through Emit, which notes what it needs and leaves the creation to a scheduled
 * task. A trail is chosen first, by an activated ability or else from the default link, and
 * StartTrails then starts it and remembers it so that StopTrails can end it. EmitObjects computes
 * one set of settings per blueprint and passes both lists on to Launch, which builds a weapon or
 * an EmittedObject and sends it off.
 */
#include "game/weapons/Emission.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/abilities/AbilityType.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/EffectsManager.h"
#include "utils/ObjectPool.h"
#include "utils/Scheduler.h"

REGISTER(EmittedSystemInfo)
REGISTER(Emission)

void Emission::OnEnable() {
    // Cleared before subscribing, so the first ability that comes after enabling can choose the
    // trail again.
    hasChosenTrail = false;
    Subscribe(Match::OnAbilityActivated, &Emission::SelectTrailBasedOnSelectedAbility);
}

// ------------------------------------------------------------------------------------------- one-off effects

void Emission::Emit(const AssetLink& link, bool isActivatable, Vector3 position,
                    const Ref<SceneObject>& parent) {
    constexpr float SECONDS = 5;
    Ref<WeaponGeneral> own = Get<WeaponGeneral>();
    Ref<Match> level = own ? own->GetLevel() : nullptr;
    if (!level || link.IsEmpty()) return;
    // Taken now, because the parent may have moved by the time the task runs. The task turns it
    // back into a world position with the parent's transform of that moment.
    const Vector3 localPosition = isActivatable && parent ? parent->PointToLocal(position) : Vector3(0);
    // Everything is captured by value and `this` is left out, so the task doesn't depend on this
    // component once Emit has returned.
    auto create = [level, link, isActivatable, position, parent, localPosition] {
        Ref<SceneObject> blueprint = link.GetAsset();
        Ref<EffectsManager> effects = EffectsManager::InstanceIfExist();
        if (!blueprint || !effects) return;
        Ref<SceneObject> effect = effects->CreateEffect(blueprint, nullptr, Vector3(0), SECONDS, true);
        Ref<EmittedSystemInfo> info = blueprint->Get<EmittedSystemInfo>();
        // Asked for when the task runs, so it is the weapon that is active then, which need not be
        // the one that called Emit.
        Ref<WeaponGeneral> weapon = level->ActiveWeapon();
        const bool ridesOnWeapon = isActivatable && info && info->isEmitAtLocaleSpace && weapon;
        // The active weapon comes first, then the given parent, then the match's common transform
        // for effects.
        effect->SetParent(ridesOnWeapon ? Ref<SceneObject>(&weapon->Object())
                          : parent      ? parent
                                        : level->FXsTransform());
        effect->SetLocalRotation(Quaternion(1, 0, 0, 0));
        // A world position, so it has to follow SetParent. Effects other than activation ones use
        // the position exactly as it was passed.
        effect->SetPosition(isActivatable && parent ? parent->PointToWorld(localPosition) : position);
        // The depth is flattened relative to the new parent, so this needs both the parent and the
        // position to be set already.
        Vector3 local = effect->LocalPosition();
        effect->SetLocalPosition({local.x, local.y, 0});
        EffectsManager::Restart(effect);
    };
    Later(level, 0, create);
}

void Emission::EmitOnShoot(Vector3 position, const Ref<SceneObject>& parent) {
    Emit(onShootEffect, false, position, parent);
}
void Emission::EmitOnActivate(Vector3 position, const Ref<SceneObject>& parent) {
    Emit(onActivateEffect, true, position, parent);
}
void Emission::EmitOnHit(Vector3 position, const Ref<SceneObject>& parent) {
    Emit(onHitEffect, false, position, parent);
}
void Emission::EmitOnHitDriveInto(Vector3 position, const Ref<SceneObject>& parent) {
    Emit(onHitDriveIntoEffect, false, position, parent);
}
void Emission::EmitOnExplosion(Vector3 position, const Ref<SceneObject>& parent) {
    Emit(onExplosionEffect, false, position, parent);
}
void Emission::EmitOnCollision(Vector3 position, const Ref<SceneObject>& parent) {
    // With an interval of 1, a collision at 10.0 shows an effect and sets the limit to 11.0.
    // Collisions at 10.4 and at exactly 11.0 are dropped, and one at 11.1 passes. The initial -1
    // lets a collision at time 0 through.
    if (Clock::GameTime() <= nextCollisionEffect) return;
    nextCollisionEffect = Clock::GameTime() + minTimeBetweenCollisions;
    Emit(onCollisionEffect, false, position, parent);
}

// --------------------------------------------------------------------------------- idle effect and trails

static bool IsStartedBy(const Ref<SceneObject>& blueprint, EmitType emitType, EmitType otherwise) {
    // A blueprint without EmittedSystemInfo counts as having the type `otherwise`. Idle effects
    // pass the requested type itself, so such a blueprint starts at any event; trails pass Shoot,
    // so it starts at the shot.
    Ref<EmittedSystemInfo> info = blueprint->Get<EmittedSystemInfo>();
    return emitType == (info ? info->emitType : otherwise);
}

Ref<SceneObject> Emission::StartIdleEffect(const Ref<SceneObject>& parent, Vector3 position,
                                           EmitType emitType) {
    Ref<SceneObject> blueprint = idleEffect.GetAsset();
    // On a mismatch the caller gets the idle effect that is already running, or null if there has
    // been none.
    if (!blueprint || !IsStartedBy(blueprint, emitType, emitType)) return idle;
    Ref<EffectsManager> effects = EffectsManager::Instance();
    idle = effects->CreateEffect(blueprint, parent, position, 0, false);
    effects->ResetEffect(idle);
    // The blueprint's own offset and scale win: they replace the position given to CreateEffect
    // above.
    idle->SetLocalScale(blueprint->LocalScale());
    idle->SetLocalPosition(blueprint->LocalPosition());
    return idle;
}

void Emission::StartTrails(const Ref<SceneObject>& parent, Vector3 position, EmitType emitType,
                           bool ignoreFatalityDim) {
    // The shot ends whatever trail is still attached, including one that an ability has put on the
    // held weapon. Other events add to the running trails.
    if (emitType == EmitType::Shoot) StopTrails();
    // Filled from the default link only if no trail has been selected yet. The choice is then kept
    // for later calls.
    if (!selectedTrail) selectedTrail = trailEffect.GetAsset();
    // The field changes only if a trail has really started. A call for another event type leaves
    // the running trail in place, and StopTrails can still find it.
    if (Ref<SceneObject> started = StartTrail(selectedTrail, parent, position, emitType, ignoreFatalityDim))
        trail = started;
    if (Ref<SceneObject> started =
            StartTrail(anotherTrailEffect.GetAsset(), parent, position, emitType, ignoreFatalityDim))
        secondTrail = started;
}

Ref<SceneObject> Emission::StartTrail(const Ref<SceneObject>& blueprint, const Ref<SceneObject>& parent,
                                      Vector3 position, EmitType emitType, bool ignoreFatalityDim) {
    if (!blueprint || !IsStartedBy(blueprint, emitType, EmitType::Shoot)) return {};
    Ref<EffectsManager> effects = EffectsManager::Instance();
    Ref<SceneObject> started = effects->CreateEffect(blueprint, parent, position, 0, false);
    effects->ResetTrail(started);
    // Placed before the restart, so the trail begins at the given world position.
    started->SetPosition(position);
    effects->Restart(started);
    if (ignoreFatalityDim) SetFatalityDimIgnoreLayerBack(started);
    return started;
}

// The main trail fades out where it is; the second one disappears at once.
void Emission::StopTrails() {
    constexpr float SECONDS_OF_FADING = 0.5f;
    // The field is emptied first, so a second call finds nothing and can't return the same object
    // twice.
    if (Ref<SceneObject> ended = std::exchange(trail, {})) {
        // Stops the particles and detaches the trail, so it no longer follows the weapon during
        // the half second before it goes back to the pool.
        for (const Ref<ParticleEffect>& particles : ended->GetAllBelow<ParticleEffect>()) particles->Stop();
        ended->SetParent(nullptr);
        EffectsManager::ReturnLater(ended, SECONDS_OF_FADING);
    }
    if (Ref<SceneObject> ended = std::exchange(secondTrail, {})) ObjectPoolHelper::ReturnToPool(ended);
}

void Emission::SelectTrailBasedOnSelectedAbility(AbilityType ability) {
    // The flag is set even if the ability has no trail of its own. If an ability outside the table
    // comes first and Freezing second, the trail stays as it was.
    if (std::exchange(hasChosenTrail, true)) return;
    const std::pair<AbilityType, const AssetLink*> trails[] = {
        {AbilityType::Freezing, &frozenTrailEffect},
        {AbilityType::Vampirism, &vampirismTrailEffect},
        {AbilityType::CriticalDamage, &criticalDamageTrailEffect},
        {AbilityType::PreciseShot, &preciseShotTrailEffect},
        {AbilityType::Ricochet, &ricochetTrailEffect}};
    Ref<WeaponGeneral> weapon = Get<WeaponGeneral>();
    for (const auto& [type, link] : trails) {
        // An ability whose link is empty leaves the earlier selection untouched.
        if (type != ability || link->IsEmpty()) continue;
        // StartTrails will use this instead of trailEffect.
        selectedTrail = link->GetAsset();
        if (weapon && !weapon->IsShooted)  // shows the ability's effect on the held weapon, too
            trail = StartTrail(Resources::Blueprint("effects/Held" + ToText(ability)), &Object(), Position(),
                               EmitType::Shoot, false);
    }
}

// ------------------------------------------------------------------------------ emitted weapons and objects

void Emission::EmitObjects(const Ref<Match>& level, Vector3 position, float flightAngle, float speed) {
    CreateEmittedObjects(level, CreateEmissionObjectsSettings(position, flightAngle, speed));
}

// An angle that depends on the flight takes precedence over a random one. The random angle is
// drawn once for the whole group, not for each object. Without an even spread, all objects leave
// at the same angle.
std::vector<EmissionSettings> Emission::CreateEmissionObjectsSettings(Vector3 position, float flightAngle,
                                                                      float speed) {
    const int count = int(emittedObjectsBlueprints.size());
    float first = isDependentByEmitAngle ? flightAngle
                  : isRandomEmitAngle    ? Random().Number(-180, 180)
                                         : angle;
    float step = 0;
    if (isEvenlySpread) {
        // Three blueprints over 30 degrees have 2 gaps, so the step is 15. Four over 360 have 4
        // gaps of 90; with 3 gaps the last object would fly in the direction of the first. A
        // single blueprint in an open fan has no gap and keeps the first angle.
        const int gaps = spreadAngle < 360 ? count - 1 : count;  // a full circle has one more gap
        if (gaps > 0) step = spreadAngle / float(gaps);
        // Centres the fan on the flight: at 45 degrees, the three objects above leave at 30, 45
        // and 60. With a fixed or random angle, the fan starts at that angle instead.
        if (isDependentByEmitAngle && gaps > 0) first -= spreadAngle / 2;
    }
    // A velocity of 0 counts as set and gives objects without speed; it takes a negative one to
    // use the speed of the weapon.
    std::vector<EmissionSettings> settings;
    for (int i = 0; i < count; ++i)
        settings.push_back({position, first + step * float(i), velocity >= 0 ? velocity : speed});
    return settings;
}

void Emission::CreateEmittedObjects(const Ref<Match>& level, const std::vector<EmissionSettings>& settings) {
    CreateEmittedObjects(level, emittedObjectsBlueprints, settings);
}

void Emission::CreateEmittedObjects(const Ref<Match>& level, const std::vector<Ref<SceneObject>>& blueprints,
                                    const std::vector<EmissionSettings>& settings) {
    // Settings and blueprints are paired by index. If an override returns a different number of
    // settings, nothing is emitted at all.
    if (settings.size() != blueprints.size()) return;
    for (std::size_t i = 0; i < blueprints.size(); ++i) Launch(level, blueprints[i], settings[i]);
}

void Emission::Launch(const Ref<Match>& level, const Ref<SceneObject>& blueprint,
                      const EmissionSettings& settings, const std::function<void(WeaponGeneral&)>& prepare) {
    if (!blueprint) return;
    const Ref<WeaponGeneral> sender = Get<WeaponGeneral>();
    // A blueprint with both components is launched as a weapon, and one with neither is ignored.
    if (Ref<WeaponGeneral> weaponBlueprint = blueprint->Get<WeaponGeneral>()) {
        Ref<WeaponGeneral> weapon = Scene::Instantiate(weaponBlueprint);
        // What is inherited comes before `prepare`, so `prepare` has the last word, and both come
        // before Init. `prepare` isn't called for an EmittedObject.
        if (sender) weapon->InheritFrom(*sender);
        if (prepare) prepare(*weapon);
        level->inPlay.AddEmittedWeapon(weapon);
        weapon->Init(level);
        weapon->SetShootingInfo(settings.emissionPosition,
                                {.angle = settings.emissionAngle, .velocity = settings.emissionVelocity},
                                true);
        weapon->Shoot();
    } else if (Ref<EmittedObject> objectBlueprint = blueprint->Get<EmittedObject>()) {
        Ref<EmittedObject> object = Scene::Instantiate(objectBlueprint);
        // Has to precede Init, which copies the weapon type into the damage info.
        if (sender) object->SetWeaponType(sender->WeaponType());
        level->inPlay.AddEmittedObject(object);
        object->Object().SetPosition(settings.emissionPosition);
        object->Init(level, Vector3(Direction(settings.emissionAngle) * settings.emissionVelocity, 0));
    }
}
