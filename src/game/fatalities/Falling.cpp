#include "game/fatalities/Falling.h"

#include "engine/core/Random.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"
#include "utils/ObserverPhysics.h"

REGISTER(FatalitySatelite)

Routine FatalitySatelite::Play(CollisionInfo) {
    constexpr float HANGING_DRAG = 40;
    Announce();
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
    if (Victim().IsFlipped()) spawnPoint.x = -spawnPoint.x;  // he shall see it coming
    currentSatelite = Bring(blueprintSatelite, Body()->Position());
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
    AudioManager::PlayAudioWithKey("satellite_flying");
    AudioManager::PlayAudioWithKey(createSound);
    trail = Effect(trailEffectBlueprint, currentSatelite, currentSatelite->Position());
    LookAt(currentSatelite);
}

void FatalitySatelite::KeepUpright() {
    currentSatelite->SetAngle(0);
    if (Ref<RigidBody> body = currentSatelite->Get<RigidBody>()) body->SetFrozen(FreezeAxes::Rotation);
}

// So fast to the side that it is over the victim when it has come down to him.
Vector3 FatalitySatelite::LaunchVelocity() const {
    const float seconds = FallTime(spawnPoint.y, startVerticalSpeed);
    return {seconds < INFINITE ? -spawnPoint.x / seconds : 0, startVerticalSpeed, 0};
}

// Along the line on which it appears, as far as the two angles reach, seen from the victim.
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
    Effect(groundCollisionEffectBlueprint, nullptr, {currentSatelite->Position().x, Floor().y, 0});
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
    currentSatelite->SetLayerOfAll("CharacterGuts");  // or what flies up would lift it
    AudioManager::PlayAudioWithKey(characterCollisionSound);
    Scene::Destroy(std::exchange(trail, nullptr));
    Shake(IMPACT_SECONDS, shakeForce);
}

Routine FatalityDumpedSign::Play(CollisionInfo blow) {
    constexpr float FALL = 1;  // seconds
    Frame(560);
    if (Ref<FatalityBricks> shower = Shower(fatalityBricksBlueprint)) {
        Pose("scare");
        After(shower->Duration() + FALL, [this] { Pose("idle_2"); });  // was that all?
    }
    co_await FatalitySatelite::Play(blow);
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
    FatalitySatelite::StrikeVictim();
    if (lastBrickBlueprint) StartRoutine(DropLast());
}

// His head comes down on the sign, and all is quiet. But the sign was right.
Routine FatalityDumpedSign::DropLast() {
    constexpr float SETTLES = 1.3f, SKY = 700, FALLS = 0.35f, TOP = 238, SIZE = 1.2f, PICTURE = 470,
                    QUIET = 0.7f, DEEP = 14, LEAN = 12, NODS = 0.12f, ASIDE = 110, HIGH = 50, ROLLS = 0.5f,
                    SEEN = 0.5f;
    co_await Seconds(SETTLES);
    const Vector3 tip = (Satelite() ? FloorAt(Satelite()->Position().x) : Floor()) + Vector3(0, TOP, 0);
    Ref<SceneObject> head = TakeHead();
    if (!head) co_return Curtain();
    Frame(PICTURE, tip);
    head->SetPosition(tip + Vector3(0, SKY, 0));
    head->SetAngle(0);
    head->SetLocalScale(head->LocalScale() * SIZE);
    co_await MoveTo(head, tip, FALLS, Ease::InQuad);
    AudioManager::PlayAudioWithKey("weapon_hit_metal");
    co_await Seconds(QUIET);
    const Vector3 crown(tip.x, head->GetBelow<Picture>()->Bounds().max.y, 0);
    Ref<SceneObject> brick = Leave(lastBrickBlueprint, crown + Vector3(0, SKY, 0));
    co_await MoveTo(brick, crown, FALLS, Ease::InQuad);
    AudioManager::PlayAudioWithKey("brick_ground_hit");
    Effect("effects/HitSmall", crown);
    Shake(0.2f, 9);
    StartRoutine(Toss(brick, tip + Vector3(ASIDE, 12 - TOP, 0), HIGH, 1, ROLLS));
    StartRoutine(MoveTo(head, tip - Vector3(0, DEEP, 0), NODS));
    co_await Turn(head, LEAN, NODS);
    co_await Seconds(SEEN);
    Curtain();
}
REGISTER(FatalityDumpedSign)
