/*
 * Drops an object on the victim and deals with what it strikes. After a delay Launch places the
 * object at an offset from the body, gives it a speed that brings it to the victim, and sends its
 * touches to one handler that tells victim from ground. The offset, spawnPoint, is shared by these
 * steps: it is spread and perhaps mirrored first, and position, angle and speed are then worked
 * out from it. A second scene adds a mark on the ground before the fall.
 */
#include "game/fatalities/FatalityFalling.h"

#include "engine/core/Random.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"
#include "utils/ObserverPhysics.h"

REGISTER(FatalitySatelite)
REGISTER(FatalityRoadSign)

static constexpr float HANGING_DRAG = 40, ANGULAR_DRAG = 0.05f, IMPACT_SECONDS = 0.5f;

void FatalitySatelite::Describe(Class<FatalitySatelite>& c) {
    using F = FatalitySatelite;
    c.Extends<FatalityBase>();
    c.Field("blueprintSatelite", &F::blueprintSatelite);
    c.Field("spawnPoint", &F::spawnPoint);
    c.Field("startVerticalSpeed", &F::startVerticalSpeed);
    c.Field("delayBeforeStart", &F::delayBeforeStart);
    c.Field("shouldPierceInGround", &F::shouldPierceInGround);
    c.Field("leftAngleVar", &F::leftAngleVar);
    c.Field("rightAngleVar", &F::rightAngleVar);
    c.Field("characterCollisionSound", &F::characterCollisionSound);
    c.Field("createSound", &F::createSound);
    c.Field("isExplodeCharacterNeeded", &F::isExplodeCharacterNeeded);
    c.Field("groundCollisionEffectBlueprint", &F::groundCollisionEffectBlueprint);
    c.Field("trailEffectBlueprint", &F::trailEffectBlueprint);
    c.Field("isApplyCharacterRagdollNeeded", &F::isApplyCharacterRagdollNeeded);
    c.Field("shakeForce", &F::shakeForce);
}

void FatalitySatelite::StartFatality(CollisionInfo& info) {
    if (isActive) return;
    FatalityBase::StartFatality(info);
    // The heavy drag nearly holds the limp body in place until Launch sets it to 0.
    if (isApplyCharacterRagdollNeeded) SetRagdollDrag(HANGING_DRAG);
    CreateSatellite();
}

void FatalitySatelite::SetRagdollDrag(float drag) {
    Victim().ApplyCharacterRagdoll(false);
    for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
        if (part) part->SetDrag(drag, ANGULAR_DRAG);
}

// --- The fall

void FatalitySatelite::CreateSatellite() {
    After(delayBeforeStart, [this] { Launch(); });
}

void FatalitySatelite::Launch() {
    if (!blueprintSatelite) return;
    if (isApplyCharacterRagdollNeeded) SetRagdollDrag(0);
    SpreadSpawnPoint();
    Ref<Level> level = Manager().GetLevel();
    currentSatelite = Scene::Instantiate(blueprintSatelite, level ? &level->Object() : nullptr);
    // Ground on the way moves the start to the other side: (4, 10) becomes (-4, 10).
    if (IsGroundInTheWay()) spawnPoint.x = -spawnPoint.x;
    const Vector3 target = Body() ? Body()->Position() : Vector3(0);
    currentSatelite->SetPosition(target + Vector3(spawnPoint, 0));
    // Turns the object's upward axis to the victim: from straight above, the offset has an angle
    // of 90, and 180 points it down.
    currentSatelite->SetEuler({0, 0, AngleOf(spawnPoint) + 90});

    Ref<ObserverPhysics> observer = currentSatelite->Add<ObserverPhysics>();
    auto touched = [self = Ref<FatalitySatelite>(this)](const Ref<Collider>& other) {
        if (self) self->ObserverPhysics_EventTriggerEnter(other);
    };
    observer->EventCollisionEnter = [touched](const Contact& contact) { touched(contact.other); };
    observer->EventTriggerEnter = touched;
    SetSateliteVelocity();
    AudioManager::PlayAudioWithKey("satellite_flying");
    AudioManager::PlayAudioWithKey(createSound);
    // Leaves the method, so only steps for the trail may follow.
    if (trailEffectBlueprint.IsEmpty()) return;
    trail = EffectsManager::Instance()->CreateEffect(trailEffectBlueprint, currentSatelite);
    FatalityEffect::Light(trail);
}

// Along the line on which it appears, as far as the two angles reach, seen from the victim.
void FatalitySatelite::SpreadSpawnPoint() {
    const float distance = Length(spawnPoint), angle = glm::radians(AngleOf(spawnPoint));
    const float left = glm::radians(leftAngleVar), right = glm::radians(rightAngleVar);
    if (distance == 0) return;
    // The law of sines gives the two ends, and the height stays. From (0, 10) with 45 degrees to
    // each side, x is drawn between -10 and 10. Both outer lines must rise above the horizontal,
    // or the sines in the divisors reach zero or change sign.
    spawnPoint.x = Random().Number(spawnPoint.x - distance * std::sin(left) / std::sin(left + angle),
                                   spawnPoint.x + distance * std::sin(right) / std::sin(angle - right));
}

bool FatalitySatelite::IsGroundInTheWay() {
    Ref<CircleCollider> ball = currentSatelite->GetBelow<CircleCollider>();
    if (!ball || !Body()) return false;
    // Sweeps a circle as wide as the object from its start to the victim. Its own colliders are
    // ignored, or it would strike itself at once.
    std::optional<CastHit> hit =
        Physics::CircleCast(Body()->Position() + Vector3(spawnPoint, 0), ball->Radius(),
                            Normalized(-spawnPoint), Length(spawnPoint), {.ignoreBelow = currentSatelite});
    return hit && hit->collider->Object().GetAbove<Ground>(false);
}

// So fast to the side that it is over the victim when it has come down to him.
void FatalitySatelite::SetSateliteVelocity() {
    Ref<RigidBody> body = currentSatelite->Get<RigidBody>();
    if (!body) return;
    const float v = startVerticalSpeed, g = Physics::GRAVITY;
    // Solves y + vt + gt²/2 = 0 for the time of the fall and takes the smallest positive one. With
    // g = -10, no starting speed and an offset of (4, 20), the times are -2 and 2, so it moves
    // sideways at -2. If no time fits, the sideways speed is 0.
    const float root = v * v - 2 * g * spawnPoint.y;
    float seconds = INFINITE;
    if (root >= 0)
        for (float time : {(std::sqrt(root) - v) / g, (-std::sqrt(root) - v) / g})
            if (time > 0) seconds = std::min(seconds, time);
    body->SetVelocity({seconds < INFINITE ? -spawnPoint.x / seconds : 0, v, 0});
}

// --- What it strikes

void FatalitySatelite::ObserverPhysics_EventTriggerEnter(const Ref<Collider>& other) {
    if (!other || !currentSatelite) return;
    if (Manager().WithCharacterCollision(other)) {
        // Only the first touch on the victim counts; later ones are dropped here and never taken
        // for ground.
        if (!isCharacterDamaged) CharacterCollided(other, true);
    } else if (other->Object().GetAbove<Ground>(false)) {
        GroundCollided(other);
    }
}

void FatalitySatelite::RemoveEventHandlers() {
    Ref<ObserverPhysics> observer = currentSatelite ? currentSatelite->Get<ObserverPhysics>() : nullptr;
    if (!observer) return;
    observer->EventCollisionEnter = {};
    observer->EventTriggerEnter = {};
}

void FatalitySatelite::GroundCollided(const Ref<Collider>&) {
    if (!groundCollisionEffectBlueprint.IsEmpty()) {
        Ref<Level> level = Manager().GetLevel();
        const float floor = level && level->Location() ? level->Location()->GroundPositionY() : 0;
        FatalityEffect::Light(EffectsManager::Instance()->CreateEffect(
            groundCollisionEffectBlueprint, nullptr, {currentSatelite->Position().x, floor, 0}, {}));
    }
    // An object that doesn't stick keeps its handlers here, so a new touch of the ground can show
    // the effect again.
    if (!shouldPierceInGround) return;
    RemoveEventHandlers();
    if (Ref<RigidBody> body = currentSatelite->Get<RigidBody>()) body->SetKinematic(true);
}

void FatalitySatelite::CharacterCollided(const Ref<Collider>&, bool isSoundNeed) {
    // Set first, so that touches during the steps below don't come here again.
    isCharacterDamaged = true;
    if (isExplodeCharacterNeeded) FatalityBase::ExplodeCharacter(true);
    Wound();
    Gore(Head());
    Gore(Body());
    // The handlers stay if the ground still matters: to stick in it or to show an effect on it.
    if (!shouldPierceInGround && groundCollisionEffectBlueprint.IsEmpty()) RemoveEventHandlers();
    for (SceneObject* part : currentSatelite->Children()) part->SetLayer("CharacterGuts");
    AudioManager::PlayAudioWithKey(characterCollisionSound);
    if (isSoundNeed) FatalityBase::PlayCrowdHappySound();
    Scene::Destroy(std::exchange(trail, nullptr));
    Shake(IMPACT_SECONDS, shakeForce);
}

// --- With a mark on the ground

void FatalityRoadSign::Describe(Class<FatalityRoadSign>& c) {
    c.Extends<FatalitySatelite>();
    c.Field("groundMask", &FatalityRoadSign::groundMask);
}

void FatalityRoadSign::CreateSatellite() {
    // The mark comes before the delay, so it lies there while the object is still to come.
    CreateGroundMask();
    FatalitySatelite::CreateSatellite();
}

void FatalityRoadSign::CreateGroundMask() {
    Ref<Level> level = Manager().GetLevel();
    if (!groundMask || !level) return;
    Ref<SceneObject> mark = Scene::Instantiate(groundMask, level->FXsTransform());
    const float floor = level->Location() ? level->Location()->GroundPositionY() : 0;
    mark->SetPosition(Body() ? Vector3(Body()->Position().x, floor, 0) : Vector3(0));
}
