/*
 * Runs weapons that hit a character, work on him for a while and then blast him from below.
 * Collided sorts the hit: Miss without a character, Finish for one with IsFinishHim set, WorkOn
 * for the others. From then on UpdateWeapon of the jackhammer or trident counts the time, calls
 * Blast and releases the work. currentCharacter links these steps and must be set before Blast.
 */
#include "game/weapons/kinds/StickingMachines.h"

#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/world/CameraController.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"
#include "utils/Scheduler.h"

static constexpr float EXPLOSION_FORCE = 3'000'000;

UNNAMED(StickingMachine)

Ref<ICollidable> StickingMachine::Collided(CollisionInfo& info) {
    // Moved into work only when the machine starts on a victim. After a miss or a finish, it ends
    // with this method.
    TurnAction action(level, this);
    // Set before the base class gets the info, or it would handle the hit without them.
    info.isDisableRestore = info.isDisableFatality = true;
    Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
    Ref<CharacterBase> character = receiver.As<CharacterBase>();
    if (!character) {
        Miss();
        return receiver;
    }
    // Stored before the branches, because Finish leads to Blast, which reads it.
    currentCharacter = character;
    if (character->IsFinishHim) {
        Finish(character, info);
    } else {
        work = std::move(action);
        WorkOn(character);
    }
    return receiver;
}

void StickingMachine::OnDestroy() {
    WeaponGeneral::OnDestroy();
    // The machine may be destroyed in the middle of its work, which would otherwise not be
    // released here.
    work.Release();
}

void StickingMachine::Blast(float force, float minForce, bool isDelayed, float delay) {
    constexpr float BELOW = 100;
    ExplosionInfo explosion;
    // The centre lies 100 below him, so the force drives him upwards.
    explosion.position = currentCharacter->BoyPosition() - Vector3(0, BELOW, 0);
    explosion.force = force;
    explosion.minForce = minForce;
    explosion.radius = radiusFountain;
    explosion.damage = damageFountain;
    explosion.weaponType = weaponType;
    explosion.isFatalityStartedWithDelay = isDelayed;
    explosion.fatalityDelay = delay;
    currentCharacter->ApplyExplosionForce(explosion);
}

// ------------------------------------------------------------------------------------------------ jackhammer

REGISTER(Jackhammer)

void Jackhammer::WorkOn(const Ref<CharacterBase>&) {
    timer = 0;
    isJolting = true;
    if (!skeletonAnimation) return;
    skeletonAnimation->SetSortingLayer("UnderCharacter");
    skeletonAnimation->Play(0, "ring", true);
}

void Jackhammer::Finish(const Ref<CharacterBase>&, CollisionInfo&) {
    Blast(forceFountain * EXPLOSION_FORCE, 0);
    // Serves as the clean-up too: back to the default animation, without the idle effect.
    Miss();
}

void Jackhammer::Miss() {
    if (skeletonAnimation) skeletonAnimation->Play(0, "default", true);
    ClearIdleEffect();
}

void Jackhammer::UpdateWeapon(float deltaTime) {
    StickingMachine::UpdateWeapon(deltaTime);
    if (!isJolting) return;
    timer += deltaTime;
    if (timer <= activationTimer) return;
    // With a joltFrequency of 10, 0.25 seconds after activationTimer gives 2. Each number acts
    // once, however many updates fall within it.
    const int number = int((timer - activationTimer) * float(joltFrequency));
    if (number == currentJoltNumber) return;
    currentJoltNumber = number;
    if (number < joltCount && currentCharacter) return Jolt(number);
    // Reached when the jolts are used up or the victim is gone. Cleared first, so the blast comes
    // once.
    isJolting = false;
    if (currentCharacter) Blast(forceFountain * EXPLOSION_FORCE, 0);
    Miss();
    work.Release();
}

// Up and down in turns.
void Jackhammer::Jolt(int number) {
    constexpr float FORCE = 1'000'000;
    // Odd numbers push with half of joltForce along the body's up direction, even ones with half
    // against it, both times FORCE.
    if (Ref<RigidBody> body = currentCharacter->RootRigidBody())
        body->AddForce(body->Object().Up() * joltForce * (float(number % 2) - 0.5f) * FORCE);
}

// --------------------------------------------------------------------------------------------------- trident

REGISTER(Trident)

void Trident::WorkOn(const Ref<CharacterBase>&) {
    // Only sets the time. It starts to run when OnHitActivation sets isTimerActivate.
    currentTime = activationTimer;
}

void Trident::Finish(const Ref<CharacterBase>& character, CollisionInfo& info) {
    if (weaponType == ::WeaponType::TridentUpgrade)
        character->FatalityManager()->StartFatality(info);
    else
        RaiseFountain();
}

void Trident::UpdateWeapon(float deltaTime) {
    StickingMachine::UpdateWeapon(deltaTime);
    // Both are needed: the activation, and a victim it is working on.
    if (!isTimerActivate || !work) return;
    currentTime -= deltaTime;
    if (currentTime >= 0) return;
    isTimerActivate = false;
    if (currentCharacter) {
        Disabled(true);
        RaiseFountain();
    }
    work.Release();
}

void Trident::RaiseFountain() {
    constexpr float FORCE = 30'000, SECONDS_OF_EFFECT = 5, SECONDS_OF_SOUND = 1;
    const Vector3 floor = level->Location()->GetPositionOnFloor(currentCharacter->BoyPosition().x);
    const bool isUpgrade = weaponType == ::WeaponType::TridentUpgrade;
    Ref<EffectsManager> effects = EffectsManager::Instance();
    effects->CreateEffect(
        effects->EffectBlueprintByType(isUpgrade ? EffectType::WeapomUpgradeTridentActivationFountain
                                                 : EffectType::WeapomTridentActivationFountain),
        level->FXsTransform(), floor, SECONDS_OF_EFFECT, true);
    // Finish never brings an upgraded trident here, so the delay applies when the victim's
    // IsFinishHim was set while the timer ran.
    Blast(forceFountain * FORCE, minForceFountain, currentCharacter->IsFinishHim && isUpgrade, fatalityDelay);
    AudioManager::PlayAudioWithKey("trident_fountain_start");
    level->CameraController->ApplyShakeWithDuration(0.5f, 5, false);
    // The lambda captures nothing, so it can stop the sound even if the trident is gone by then.
    Scheduler::Instance()->CallMethodWithDelay(
        level, [] { AudioManager::StopAudioWithKey("trident_fountain_start", 0.5f); }, SECONDS_OF_SOUND,
        false);
}
