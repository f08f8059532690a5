/*
 * Adds animations, effects and a finishing scene to the flight of Mjolnir. A tap speeds the
 * raccoon up and, while the main battle lasts, arms a hit activation. A collision either leads
 * into the finishing scene, where events of the skeleton's animation time the effects and the end,
 * or goes straight to OnHitActivation.
 */
#include "game/weapons/kinds/Raccoon.h"

#include "engine/scene/Resources.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/Teams.h"
#include "game/world/EffectsManager.h"
#include "sound/Sounds.h"

// Shared by all raccoons and called at the "Explode" event; it may be empty.
std::function<void()> Raccoon::OnRaccoonExplode;

REGISTER(Raccoon)

void Raccoon::OnEnable() {
    Mjolnir::OnEnable();
    if (raccoonAnimation) Subscribe(raccoonAnimation->OnEvent, &Raccoon::AnimationEvent);
}

void Raccoon::Shoot() {
    Mjolnir::Shoot();
    if (raccoonAnimation) raccoonAnimation->Play(0, flyAnimationName, true);
    isMultipleTimeActivated = false;
}

void Raccoon::Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) {
    const bool wasActivated = isActivated;
    Mjolnir::Activate(type, receiver);
    // Compares the state around the base call, so the rocket animation and its effect start only
    // when this very call activated the raccoon.
    if (!isActivated || wasActivated) return;
    if (raccoonAnimation) raccoonAnimation->Play(0, rocketFlyAnimationName, false);
    Place(activationEffect, level->FXsTransform(), Position());
}

void Raccoon::OnTapActivation() {
    // Without gravity the boosted flight keeps its line. A velocity of (6, 8) becomes (12, 16),
    // twice as fast in the same direction.
    CachedRigidbody()->SetUseGravity(false);
    SetFlightVelocity(velocity * 2.f);
    if (!level->IsMainBattleFinished())
        AddActivation(WeaponActivationType::Hit, CollideObjectType::All, "OnHitActivation");
}

static bool IsSceneRunning(const Match& level) {
    const Ref<CharacterBase> held = level.teams.fatalityTarget;
    return held && held->FatalityManager() && held->FatalityManager()->ActiveFatality();
}

Ref<ICollidable> Raccoon::Collided(CollisionInfo& info) {
    const bool wasRunning = IsSceneRunning(*level);
    Ref<ICollidable> receiver = Mjolnir::Collided(info);
    if (!receiver) return {};
    // The base call may start the scene, which shows only by comparing before and after. If it was
    // already running, or didn't start, the hit is handled as an ordinary one.
    if (!wasRunning && IsSceneRunning(*level))
        EndTrails();  // the finishing scene goes on with the raccoon
    else
        OnHitActivation();
    return receiver;
}

void Raccoon::EnablePreFatalityAnimation() {
    raccoonAnimation->Play(0, preFatalityAnimationName, false);
    Sounds::PlayAudioWithKey("raccoon_fatality_jump");
}

void Raccoon::EnableFatalityAnimation() {
    raccoonAnimation->speed = 2.8f;
    raccoonAnimation->Play(0, fatalityAnimationName, false);
    Sounds::PlayAudioWithKey("raccoon_fatality_jetpack");
}

Ref<RigidBody> Raccoon::GetOrAddBody(const Ref<SceneObject>& object) {
    if (Ref<RigidBody> body = object->Get<RigidBody>()) return body;
    Ref<RigidBody> body = object->Add<RigidBody>();
    // Only a body added here is made kinematic; one that was already there keeps its settings.
    body->SetKinematic(true);
    return body;
}

void Raccoon::AnimationEvent(const std::string& name) {
    // Hangs on the tail and so moves with it, whereas the explosion below is attached to the
    // raccoon's parent and doesn't depend on the raccoon itself.
    if (name == "FX_Fire") Place(fatalityTrailEffect, tailTransform, tailTransform->Position());
    if (name != "Explode") return;
    if (OnRaccoonExplode) OnRaccoonExplode();
    Place(fatalityExplodeEffect, Object().Parent(), tailTransform->Position());
    Sounds::StopAudioWithKey("raccoon_fatality_jetpack", 0);
    OnHitActivation();
}

void Raccoon::Place(const AssetLink& effect, const Ref<SceneObject>& parent, Vector3 position) {
    EffectsManager::Instance()->CreateEffect(effect, parent, position, Vector3(0));
}
