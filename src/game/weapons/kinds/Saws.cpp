/*
 * Keeps blades cutting after their first touch by turning isCollideEnabled back on once a hit has
 * been handled. Chainsaw holds the whole course of trigger and collision and calls virtual steps
 * for its reactions, which LumberjackFish replaces. Lightsaber and TronDisk have trigger handling
 * of their own. During a finishing scene each of them, in SetCollidersEnabled, overrules what was
 * asked for.
 */
#include "game/weapons/kinds/Saws.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponColliders.h"
#include "game/world/Location.h"
#include "sound/AudioManager.h"

// -------------------------------------------------------------------------------------------------- chainsaw

REGISTER(Chainsaw)

void Chainsaw::SetCollidersEnabled(bool enabled) {
    // While finishing, the colliders stay on even if the caller wants them off, and the blade
    // moves to another layer.
    CuttingWeapon::SetCollidersEnabled(enabled || IsFinishing());
    if (IsFinishing()) SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
}

// The name is taken by value because the routine outlives its caller.
Routine Chainsaw::StopNextFrame(std::string sound, float fade) {
    co_await NextFrame();
    AudioManager::StopAudioWithKey(sound, fade);
}

void Chainsaw::SetIsCharacterDamaged(bool damaged) {
    // Contacts repeat, so only a change of state starts or fades the sound.
    if (std::exchange(isCharacterDamaged, damaged) == damaged) return;
    if (damaged)
        AudioManager::PlayAudioWithKey("chainsaw_character_pierce");
    else
        StartRoutine(StopNextFrame("chainsaw_character_pierce", 0.2f));
}

void Chainsaw::OnTriggerBegin(const Contact& contact) {
    if (!isCollideEnabled) return;
    CuttingWeapon::OnTriggerBegin(contact);
    Ref<Character> character = Struck(contact.other);
    Ref<ICollidable> receiver =
        character ? Ref<ICollidable>(character) : contact.other->Object().GetAbove<ICollidable>(false);
    // Of all that isn't a character, only birds can be cut; the rest ends here without sound or
    // damage.
    if (!character && !IsBird(receiver)) return;
    SetIsCharacterDamaged(true);
    CollisionInfo info = TriggerHit(bladeTrigger, contact.other);
    info.shootingCharacter = shootingCharacter;
    // Damage follows speed: a damagePercent of 20 at a SpeedRatio of 0.5 gives 10.
    info.damage = damagePercent * SpeedRatio();
    for (const Ref<WeaponDamage>& damage : bladeTrigger->Object().GetAll<WeaponDamage>())
        damage->OnCollide(info, receiver);
    if (CachedEmission()) emission->EmitOnHitDriveInto(contact.other->Position());
    if (character && character->IsFinishHim) Strike(character, info);
}

void Chainsaw::Strike(const Ref<Character>& character, CollisionInfo& info) {
    StrikeFinishHim(character, info);
}

Ref<ICollidable> Chainsaw::Collided(CollisionInfo& info) {
    constexpr float SECONDS_OF_CUTTING = 2;
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    if (!receiver) return {};
    if (IsGround(receiver)) {
        // A collider that drives into the ground has its piercing sound faded out; other ones
        // scrape. On the ground the blade is out of the body, so the damaged state ends too.
        for (const Ref<WeaponCollider>& collider : info.collider->Object().GetAllBelow<WeaponCollider>()) {
            if (collider.As<WeaponDriveIntoCollider>())
                StartRoutine(StopNextFrame(groundPierceSound, 1));
            else
                ScrapeGround();
        }
        SetIsCharacterDamaged(false);
        return receiver;
    }
    // Reopened after the base call so that the triggers go on cutting. Two seconds later the
    // blade's layer changes.
    isCollideEnabled = true;
    SetIsCharacterDamaged(true);
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_OF_CUTTING);
        SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
    });
    return receiver;
}

void Chainsaw::ScrapeGround() {
    AudioManager::PlayAudioWithKey("chainsaw_ground_main_hit");
}

void Chainsaw::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    // True for angles from 210 to 330 degrees: 270 gives -1 and sticks, 0 gives 0 and doesn't.
    // When it fails, the base isn't called and nothing drives in.
    const bool isNoseDown = std::sin(ToRadians(Object().Angle())) <= -0.5f;
    if (!IsGround(collidedObject) || !isNoseDown) return;
    CuttingWeapon::DriveInto(collidedObject, info, depth);
    StickInGround();
}

void Chainsaw::StickInGround() {
    if (animator) animator->Play(0, "ground", true);
}

// ------------------------------------------------------------------------------------------------------ fish

REGISTER(LumberjackFish)

void LumberjackFish::Shoot() {
    // Chosen before the base call, so that it is in place for this throw.
    flyingSound = "sawfish_shoot_" + ToText(Random().Integer(1, 4));
    Chainsaw::Shoot();
}

void LumberjackFish::SetIsCharacterDamaged(bool damaged) {
    if (std::exchange(isCharacterDamaged, damaged) == damaged) return;
    // Reads wasDamaged before the exchange below sets it, and the order matters. At the first bite
    // it is still false and the eyes show; on release and at later bites they are hidden.
    if (animationFish) animationFish->HideSlot(animationFish->Slot(burningEyes), !damaged || wasDamaged);
    if (!damaged) {
        StartRoutine(StopNextFrame("sawfish_red", 0.2f));
    } else if (!std::exchange(wasDamaged, true)) {
        AudioManager::PlayAudioWithKey("sawfish_red");
        if (!animationFish) return;
        animationFish->Play(0, "idle_red", false);
        // Follows in a loop once "idle_red" has played through.
        animationFish->Queue(0, "idle_after_hit", true);
    }
}

void LumberjackFish::Strike(const Ref<Character>& character, CollisionInfo& info) {
    // A scene that is already running isn't started a second time.
    if (!character->FatalityManager()->ActiveFatality()) character->FatalityManager()->StartFatality(info);
}

void LumberjackFish::ScrapeGround() {
    constexpr float SECONDS_BETWEEN_HITS = 0.75f;
    // At most one sound in 0.75 seconds. The initial time of -1 lets a hit at game time 0 through,
    // as 0 is more than -0.25.
    if (Clock::GameTime() <= lastGroundHitTime + SECONDS_BETWEEN_HITS) return;
    lastGroundHitTime = Clock::GameTime();
    AudioManager::PlayAudioWithKey("sawfish_ground");
}

void LumberjackFish::StickInGround() {
    if (animationFish) animationFish->Play(0, "idle_ground", true);
    ScrapeGround();
}

// ------------------------------------------------------------------------------------------------ lightsaber

REGISTER(Lightsaber)

void Lightsaber::OnWake() {
    CuttingWeapon::OnWake();
    disableAngularVelocityBorder = 0.3f;
}

void Lightsaber::SetCollidersEnabled(bool enabled) {
    CuttingWeapon::SetCollidersEnabled(enabled || IsFinishing());
    if (IsFinishing()) SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
}

void Lightsaber::Shoot() {
    CuttingWeapon::Shoot();
    AudioManager::StopAudioWithKey(idleSound, 0);
}

void Lightsaber::OnContactBegin(const Contact& contact) {
    CuttingWeapon::OnContactBegin(contact);
    // isBladeActive lets this happen once, since SwitchOff clears it.
    if (!isBladeActive || !contact.other || !contact.other->Object().GetAbove<Ground>()) return;
    SwitchOff();
    // Calls the base version directly to pass by the finishing rule of this class. The layer is
    // set afterwards, on colliders that are already on.
    CuttingWeapon::SetCollidersEnabled(true);
    SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
}

void Lightsaber::SwitchOff() {
    constexpr float SECONDS = 0.5f;
    isBladeActive = false;
    AudioManager::PlayAudioWithKey("lightsaber_off");
    EndTrails();
    ClearIdleEffect();
    Ref<Skeleton> drawing = weaponMesh.As<Skeleton>();
    if (!drawing) return;
    auto shrink = [drawing, bone = drawing->Bone(blade)](float size) {
        drawing->SetBoneScale(bone, Vector2(size));
    };
    // Shrinks the blade's bone from full size to nothing in half a second.
    Tween::To(drawing, SECONDS, shrink, 1.f, 0.f);
}

void Lightsaber::OnTriggerBegin(const Contact& contact) {
    CuttingWeapon::OnTriggerBegin(contact);
    if (!isCollideEnabled) return;
    CollisionInfo info = TriggerHit(bladeTrigger, contact.other);
    if (Ref<Character> character = Struck(contact.other)) {
        if (!character->IsFinishHim) info.direction = Normalized(velocity);
        Collided(info);
        // Collided may have closed it; the blade must stay able to cut.
        isCollideEnabled = true;
        StrikeFinishHim(character, info);
        // The sound of the hit plays once for each saber, however many bodies it passes.
        if (!std::exchange(isCharacterDamaged, true))
            AudioManager::PlayAudioWithKey("lightsaber_character_hit");
    } else if (isBladeActive && IsGround(contact.other->Object().GetAbove<ICollidable>(false))) {
        AudioManager::PlayAudioWithKey("lightsaber_blade_ground_hit");
    }
}

// ------------------------------------------------------------------------------------------------------ disk

REGISTER(TronDisk)

void TronDisk::SetCollidersEnabled(bool enabled) {
    // The reverse of the other blades: finishing turns the usual colliders off and leaves the body
    // collider as a trigger, which passes through what it meets and reports it.
    CuttingWeapon::SetCollidersEnabled(enabled && !IsFinishing());
    if (!IsFinishing() || !bodyCollider) return;
    bodyCollider->SetEnabled(true);
    bodyCollider->SetTrigger(true);
}

void TronDisk::Shoot() {
    CuttingWeapon::Shoot();
    AudioManager::StopAudioWithKey(idleSound, 0);
}

void TronDisk::OnTriggerBegin(const Contact& contact) {
    CuttingWeapon::OnTriggerBegin(contact);
    // Outside a finishing scene the base has already done everything.
    if (!isCollideEnabled || !IsFinishing()) return;
    CollisionInfo info = TriggerHit(bodyCollider, contact.other);
    if (Ref<Character> character = Struck(contact.other)) {
        isCollideEnabled = true;
        StrikeFinishHim(character, info);
    } else if (contact.other->Object().GetAbove<ICollidable>(false)) {
        // Whatever isn't a character but can be collided with is handled as a normal collision,
        // without a strike.
        Collided(info);
    }
}
