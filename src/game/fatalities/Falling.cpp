#include "game/fatalities/Falling.h"

#include "engine/core/Random.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"
#include "utils/ObserverPhysics.h"

REGISTER(FatalitySatelite)

Routine FatalitySatelite::Play(CollisionInfo) {
    constexpr float HANGING_DRAG = 40;
    PlayDrum();
    if (isApplyCharacterRagdollNeeded) Hang(HANGING_DRAG);
    co_await Seconds(delayBeforeStart);
    if (!blueprintSatelite) co_return;
    if (isApplyCharacterRagdollNeeded) Hang(0);
    Launch();
}

void FatalitySatelite::Hang(float drag) {
    constexpr float ANGULAR_DRAG = 0.05f;
    Victim().ApplyCharacterRagdoll(false);
    for (const Ref<RigidBody>& part : Bodies()) part->SetDrag(drag, ANGULAR_DRAG);
}

void FatalitySatelite::Launch() {
    spawnPoint = ChooseStart();
    if (Victim().IsFlipped()) spawnPoint.x = -spawnPoint.x;  // spawnPoint is for a victim who faces right
    currentSatelite = LeaveProp(blueprintSatelite, Body()->Position());
    if (IsGroundInTheWay()) spawnPoint.x = -spawnPoint.x;
    currentSatelite->SetPosition(Body()->Position() + Vector3(spawnPoint, 0));
    currentSatelite->SetEuler({0, 0, AngleOf(spawnPoint) + 90});
    Ref<ObserverPhysics> observer = currentSatelite->Add<ObserverPhysics>();
    auto touched = [self = Ref<FatalitySatelite>(this)](const Ref<Collider>& other) {
        if (self && self->currentSatelite && other) self->Touch(other);
    };
    observer->EventCollisionEnter = [touched](const Contact& contact) { touched(contact.other); };
    observer->EventTriggerEnter = touched;
    if (Ref<RigidBody> body = currentSatelite->Get<RigidBody>()) body->SetVelocity(LaunchVelocity());
    Sounds::PlayAudioWithKey("satellite_flying");
    Sounds::PlayAudioWithKey(createSound);
    trail = Effect(trailEffectBlueprint, currentSatelite, currentSatelite->Position());
    LookAt(currentSatelite);
}

void FatalitySatelite::KeepUpright() {
    currentSatelite->SetAngle(0);
    if (Ref<RigidBody> body = currentSatelite->Get<RigidBody>()) body->SetFrozen(FreezeAxes::Rotation);
}

// Returns the velocity at the start. Its horizontal part takes the object to the victim in the time that the
// object needs to fall.
Vector3 FatalitySatelite::LaunchVelocity() const {
    const float seconds = FallTime(spawnPoint.y, startVerticalSpeed);
    return {seconds < INFINITE ? -spawnPoint.x / seconds : 0, startVerticalSpeed, 0};
}

// Returns a random place at the height of spawnPoint. Seen from the victim, it is up to leftAngleVar degrees
// to the left of spawnPoint, or up to rightAngleVar degrees to the right.
Vector2 FatalitySatelite::ChooseStart() const {
    const float distance = Length(spawnPoint), angle = ToRadians(AngleOf(spawnPoint));
    const float left = ToRadians(leftAngleVar), right = ToRadians(rightAngleVar);
    if (distance == 0) return spawnPoint;
    return {Random().Number(spawnPoint.x - distance * std::sin(left) / std::sin(left + angle),
                            spawnPoint.x + distance * std::sin(right) / std::sin(angle - right)),
            spawnPoint.y};
}

bool FatalitySatelite::IsGroundInTheWay() const {
    Ref<CircleCollider> ball = currentSatelite->GetBelow<CircleCollider>();
    if (!ball) return false;
    std::optional<CastHit> hit =
        Physics::CircleCast(Body()->Position() + Vector3(spawnPoint, 0), ball->Radius(),
                            Normalized(-spawnPoint), Length(spawnPoint), {.ignoreBelow = currentSatelite});
    return hit && hit->collider->Object().GetAbove<Ground>(false);
}

void FatalitySatelite::Touch(const Ref<Collider>& other) {
    Sounds::StopAudioWithKey("satellite_flying", DOWN);
    if (Manager().WithCharacterCollision(other)) {
        if (IsActive() && !std::exchange(isCharacterDamaged, true)) StrikeVictim();
    } else if (other->Object().GetAbove<Ground>(false)) {
        StrikeGround();
    }
}

void FatalitySatelite::StopListening() {
    Ref<ObserverPhysics> observer = currentSatelite->Get<ObserverPhysics>();
    observer->EventCollisionEnter = {};
    observer->EventTriggerEnter = {};
}

void FatalitySatelite::StrikeGround() {
    constexpr float SOFTER = 0.6f;  // volume, compared with a hit on the victim
    Effect(groundCollisionEffectBlueprint, nullptr, {currentSatelite->Position().x, Floor().y, 0});
    if (!groundCollisionEffectBlueprint.IsEmpty()) Sounds::Play(characterCollisionSound, {.volume = SOFTER});
    if (!shouldPierceInGround) return;
    StopListening();
    if (Ref<RigidBody> body = currentSatelite->Get<RigidBody>()) body->SetKinematic(true);
}

void FatalitySatelite::StrikeVictim() {
    constexpr float IMPACT_SECONDS = 0.5f;
    if (isExplodeCharacterNeeded) Burst();
    Cheer();
    Spill();
    if (!shouldPierceInGround && groundCollisionEffectBlueprint.IsEmpty()) StopListening();
    // From now on the fallen object collides only with the ground: flying parts can't lift it.
    currentSatelite->SetLayerRecursively("CharacterGuts");
    // The hit has stopped the object in the air: let it fall on.
    if (Ref<RigidBody> body = currentSatelite->Get<RigidBody>()) body->SetVelocity({0, -1200, 0});
    Sounds::PlayAudioWithKey(characterCollisionSound);
    Scene::Destroy(std::exchange(trail, nullptr));
    Shake(IMPACT_SECONDS, shakeForce);
}

Routine FatalityDumpedSign::Play(CollisionInfo hit) {
    constexpr float FALL = 1;  // seconds
    Frame(560);
    if (Ref<FatalityBricks> shower = DropBricks(fatalityBricksBlueprint)) {
        Pose("scare");
        // When these are down, the victim relaxes, as if that was all.
        After(shower->Duration() + FALL, [this] { Pose("idle_2"); });
    }
    co_await FatalitySatelite::Play(hit);
    if (pianoBlueprint) After(FALL, [this, hit] { HideWeapon(hit); });  // the weapon would lie in the way
}

void FatalityDumpedSign::Launch() {
    FatalitySatelite::Launch();
    KeepUpright();
}

Vector3 FatalityDumpedSign::LaunchVelocity() const {
    const Vector3 velocity = FatalitySatelite::LaunchVelocity();
    return isDumpedSignVerticalSpeedNeeded ? Vector3(0, velocity.y, 0) : velocity;
}

void FatalityDumpedSign::StrikeVictim() {
    Ref<SceneObject> head = pianoBlueprint ? TakeHead() : nullptr;
    if (head) head->SetActive(false);  // hidden until it falls down in DropPiano
    FatalitySatelite::StrikeVictim();
    if (pianoBlueprint) StartRoutine(DropPiano(head));
}

// The victim's head lands beside the sign and reads it: beware of pianos. A piano falls on the head, which
// then pops up out of it.
Routine FatalityDumpedSign::DropPiano(Ref<SceneObject> head) {
    constexpr float SETTLES = 0.4f, SKY = 700, FALLS = 0.3f, VIEW_HEIGHT = 420, ASIDE = 165, READS = 0.45f,
                    NECK = 142, INSIDE = 122, SILENCE = 0.3f, RISES = 0.25f;
    co_await Seconds(SETTLES);
    if (!head || !Satelite()) co_return EndSoon();
    head->SetActive(true);
    KeepOnly({});
    const float side = Victim().IsFlipped() ? -1 : 1, sign = Satelite()->Position().x;
    const Vector3 place = FloorAt(sign + side * ASIDE), chin(0, ChinHeight(head), 0);
    Frame(VIEW_HEIGHT, FloorAt(sign + side * ASIDE / 2));
    head->SetLocalAngle(0);
    head->SetPosition(place + Vector3(0, SKY, 0));
    co_await MoveTo(head, place + chin, FALLS, Ease::InQuad);
    Sounds::PlayAudioWithKey("weapon_ground_soft");
    co_await Seconds(READS);
    co_await Drop(LeaveProp(pianoBlueprint, place), "piano_drop");
    co_await Seconds(SILENCE);
    Sounds::PlayAudioWithKey("opera_note");
    EndSoon();
    const float height = std::min(NECK, INSIDE + chin.y);  // long beards stay inside the piano
    co_await MoveTo(head, place + Vector3(0, height, 0), RISES, Ease::OutBack);
}
REGISTER(FatalityDumpedSign)
