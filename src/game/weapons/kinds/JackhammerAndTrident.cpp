/*
 * Two weapons that stick in a fighter, wait, and then throw him up with an explosion from beneath.
 * StickingMachine::Collided sorts the hits: a miss switches the machine off, a victim in his
 * finishing state goes straight to Finish, and another fighter goes to WorkOn, which starts a
 * timer. The subclasses run that timer in UpdateWeapon and end in Blast. While it runs,
 * pendingAction holds the turn's action, so each way out has to release it.
 */
#include "engine/skeleton/Skeleton.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "game/world/EffectType.h"
#include "game/world/EffectsManager.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"
#include "utils/Scheduler.h"

// Scales the jackhammer's forceFountain: a value of 2 gives a force of 6,000,000.
static constexpr float EXPLOSION_FORCE = 3'000'000;

// Sticks in a fighter, and some time later throws him up with an explosion from below.
class StickingMachine : public WeaponGeneral {
public:
    FIELDS(StickingMachine, WeaponGeneral, forceFountain, damageFountain, radiusFountain, activationTimer)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        // Begun before the base handles the hit. It outlives this call only if it is moved into
        // pendingAction below.
        TurnAction action(level, this);
        // Set before the base call, which reads the same info. Both flags are still set when info
        // reaches Finish.
        info.isDisableRestore = info.isDisableFatality = true;
        Ref<ICollidable> receiver = WeaponGeneral::Collided(info);
        Ref<CharacterBase> character = receiver.As<CharacterBase>();
        // Covers the ground and other objects as well as a hit nobody accepted.
        if (!character) {
            SwitchOff();
            return receiver;
        }
        currentCharacter = character;
        if (character->IsFinishHim) {
            Finish(character, info);
        } else {
            pendingAction = std::move(action);
            WorkOn(character);
        }
        return receiver;
    }
    void OnDestroy() override {
        WeaponGeneral::OnDestroy();
        // The weapon may be destroyed before its timer has run out, and the action must not stay
        // open then.
        pendingAction.Release();
    }

protected:
    virtual void WorkOn(const Ref<CharacterBase>& character) = 0;
    virtual void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) = 0;
    virtual void SwitchOff() {}
    // Needs currentCharacter, which Collided sets before WorkOn or Finish; the timers check it
    // again before they come here. The centre lies 100 below the victim, so the push goes upwards.
    void Blast(float force, float minForce, bool isDelayed = false, float delay = 0) {
        constexpr float BELOW = 100;
        ExplosionInfo explosion;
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

    float forceFountain = 0, damageFountain = 0, radiusFountain = 0;
    float activationTimer = 0;  // seconds from the hit until it starts to work
    Ref<CharacterBase> currentCharacter;
    TurnAction pendingAction;
};
DEFINE_FIELDS(StickingMachine)

// Shakes the victim up and down before the explosion.
class Jackhammer : public StickingMachine {
public:
    FIELDS(Jackhammer, StickingMachine, joltFrequency, joltCount, joltForce, skeletonAnimation)
    void UpdateWeapon(float deltaTime) override {
        StickingMachine::UpdateWeapon(deltaTime);
        if (!isJolting) return;
        timer += deltaTime;
        if (timer <= activationTimer) return;
        // With activationTimer 1 and joltFrequency 10, a timer of 1.25 gives number 2. Number 0
        // equals the starting value of currentJoltNumber and does nothing, so the first jolt is
        // number 1, a tenth of a second after the wait. With joltCount 5 there are jolts 1 to 4,
        // and number 5 brings the explosion. A long frame may skip numbers.
        const int number = int((timer - activationTimer) * float(joltFrequency));
        if (number == currentJoltNumber) return;
        currentJoltNumber = number;
        // If the victim is gone the jolting ends early: no explosion, but the machine is still
        // switched off and the action released.
        if (number < joltCount && currentCharacter) return Jolt(number);
        isJolting = false;
        if (currentCharacter) Burst();
        SwitchOff();
        pendingAction.Release();
    }

protected:
    void WorkOn(const Ref<CharacterBase>&) override {
        timer = 0;
        isJolting = true;
        Sounds::PlaySingleAudioWithKey("alarm_ring");
        if (!skeletonAnimation) return;
        skeletonAnimation->SetSortingLayer("UnderCharacter");
        skeletonAnimation->Play(0, "ring", true);
    }
    void Finish(const Ref<CharacterBase>&, CollisionInfo&) override {
        Burst();
        SwitchOff();
    }
    void SwitchOff() override {
        // Also called after a miss, when the alarm has not been started.
        Sounds::StopAudioWithKey("alarm_ring", 0);
        if (skeletonAnimation) skeletonAnimation->Play(0, "default", true);
        ClearIdleEffect();
    }

private:
    void Burst() {
        // The effect belongs on the floor under the victim, who may have been jolted off it.
        const float x = currentCharacter->BoyPosition().x;
        if (CachedEmission()) emission->EmitOnExplosion(level->Location()->GetPositionOnFloor(x));
        Sounds::PlayAudioWithKey("rocket_explosion");
        level->CameraController->ApplyShakeWithDuration(0.5f, 8);
        Blast(forceFountain * EXPLOSION_FORCE, 0);
    }
    // Alternates between up and down.
    void Jolt(int number) {
        constexpr float FORCE = 1'000'000;
        if (level->IsAgainstCrowd()) return;  // zombies aren't jolted
        // Odd numbers give +0.5 and even ones -0.5, so the first jolt goes up. With joltForce 2
        // that is a force of 1,000,000 either way, along the body's own up axis, not the world's.
        if (Ref<RigidBody> body = currentCharacter->RootRigidBody())
            body->AddForce(body->Object().Up() * joltForce * (float(number % 2) - 0.5f) * FORCE);
    }
    int joltFrequency = 0;  // per second
    int joltCount = 0, currentJoltNumber = 0;
    float joltForce = 0;
    Ref<Skeleton> skeletonAnimation;
    bool isJolting = false;
    float timer = 0;
};
REGISTER(Jackhammer)

// Raises a fountain under the victim.
class Trident : public StickingMachine {
public:
    FIELDS(Trident, StickingMachine, timeFountain, minForceFountain, fatalityDelay)
    void OnHitActivation() override { isTimerActivate = true; }
    void UpdateWeapon(float deltaTime) override {
        StickingMachine::UpdateWeapon(deltaTime);
        // Needs both the hit activation and a pending action. Finish leaves pendingAction empty,
        // so no second fountain follows from the timer.
        if (!isTimerActivate || !pendingAction) return;
        // Counts down from activationTimer; with 0 the fountain rises at the first update that
        // takes any time.
        currentTime -= deltaTime;
        if (currentTime >= 0) return;
        isTimerActivate = false;
        if (currentCharacter) {
            Disabled(true);
            RaiseFountain();
        }
        // Released even if the victim no longer exists, or the action would stay open.
        pendingAction.Release();
    }

protected:
    void WorkOn(const Ref<CharacterBase>&) override { currentTime = activationTimer; }
    void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) override {
        // The upgrade hands the victim to his finishing scene; the plain trident raises its
        // fountain at once, without the timer.
        if (weaponType == ::WeaponType::TridentUpgrade)
            character->FatalityManager()->StartFatality(info);
        else
            RaiseFountain();
    }

private:
    void RaiseFountain() {
        constexpr float FORCE = 30'000, SECONDS_OF_SOUND = 1;
        const Vector3 floor = level->Location()->GetPositionOnFloor(currentCharacter->BoyPosition().x);
        const bool isUpgrade = weaponType == ::WeaponType::TridentUpgrade;
        EffectsManager::ShowAt(EffectsManager::Instance()->EffectBlueprintByType(
                                   isUpgrade ? EffectType::WeapomUpgradeTridentActivationFountain
                                             : EffectType::WeapomTridentActivationFountain),
                               floor);
        // The upgrade's Finish doesn't come here, so the delay applies when the victim got into
        // his finishing state while the timer was running.
        Blast(forceFountain * FORCE, minForceFountain, currentCharacter->IsFinishHim && isUpgrade,
              fatalityDelay);
        Sounds::PlayAudioWithKey("trident_fountain_start");
        level->CameraController->ApplyShakeWithDuration(0.5f, 5);
        Later(level, SECONDS_OF_SOUND, [] { Sounds::StopAudioWithKey("trident_fountain_start", 0.5f); });
    }
    float timeFountain = 0, minForceFountain = 0.3f, fatalityDelay = 2;
    bool isTimerActivate = false;
    float currentTime = 0;
};
REGISTER(Trident)
