/*
 * Handles weapons that go on cutting after the first hit. A solid hit enters through Collided,
 * which applies the usual collision and then leaves the blade trigger able to reach the body.
 * Further contacts arrive in OnTriggerBegin, which either strikes a fatality target or deals a
 * shrinking share of damage. Both paths report whether a body is being cut through
 * SetIsCharacterDamaged, and the derived weapon overrides that and the other small hooks to change
 * sounds, animation and finishing scene without touching the contact logic.
 */
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/skeleton/Skeleton.h"
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponColliders.h"
#include "game/weapons/kinds/CuttingWeapon.h"
#include "sound/Sounds.h"

// Cuts through bodies and scrapes over the ground. If its nose points down, it sticks in the ground.
class Chainsaw : public CuttingWeapon {
public:
    FIELDS(Chainsaw, CuttingWeapon, bladeTrigger, animator)
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        constexpr float SECONDS_OF_CUTTING = 2;
        Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
        if (!receiver) return {};
        if (IsGround(receiver)) {
            for (const Ref<WeaponCollider>& collider :
                 info.collider->Object().GetAllBelow<WeaponCollider>()) {
                if (collider.As<WeaponDriveIntoCollider>())
                    StartRoutine(StopNextFrame(groundPierceSound, 1));
                else
                    ScrapeGround();
            }
            SetIsCharacterDamaged(false);
            return receiver;
        }
        // OnTriggerBegin returns at once while this is false, so without it the blade might not
        // cut on after the first hit.
        isCollideEnabled = true;
        SetIsCharacterDamaged(true);
        HalveDamage();
        StartRoutine([this]() -> Routine {
            if (!level->IsAgainstCrowd()) co_await Seconds(SECONDS_OF_CUTTING);
            // From here only the blade trigger still meets characters. The other colliders change
            // layer after two seconds, or without a wait against a crowd.
            SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
        });
        return receiver;
    }
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override {
        // A sine of -0.5 means 30 degrees below the horizontal: at 300 degrees it is about -0.87
        // and the saw sticks, at 340 about -0.34 and the base DriveInto is skipped.
        const bool isNoseDown = std::sin(ToRadians(Object().Angle())) <= -0.5f;
        if (!IsGround(collidedObject) || !isNoseDown) return;
        CuttingWeapon::DriveInto(collidedObject, info, depth);
        StickInGround();
    }
    void OnTriggerBegin(const Contact& contact) override {
        if (!isCollideEnabled) return;
        CuttingWeapon::OnTriggerBegin(contact);
        Ref<Character> character = HittableFighter(contact.other);
        Ref<ICollidable> receiver =
            character ? Ref<ICollidable>(character) : contact.other->Object().GetAbove<ICollidable>(false);
        if (!character && !IsBird(receiver)) return;
        SetIsCharacterDamaged(true);
        CollisionInfo info = DescribeTriggerHit(bladeTrigger, contact.other);
        const bool isHeld = character && character->IsFinishHim;
        // A fatality target bypasses the 0.1 second limit, so each contact with him reaches
        // Strike.
        if (!isHeld && !TryBeginCut()) return;
        if (CachedEmission()) emission->EmitOnHitDriveInto(contact.other->Position());
        if (isHeld) return Strike(character, info);
        info.damage = {.part = 1, .share = damagePercent, .speed = SpeedRatio()};
        for (const Ref<WeaponDamage>& damage : bladeTrigger->Object().GetAll<WeaponDamage>())
            damage->OnCollide(info, receiver);
        // Halved only after the damage is dealt: if the share is 0.5 now, this cut uses 0.5 and
        // the next 0.25.
        HalveDamage();
    }

protected:
    void SetCollidersEnabled(bool enabled) override {
        // During a finishing throw the colliders stay enabled even when the caller asks to disable
        // them.
        CuttingWeapon::SetCollidersEnabled(enabled || IsFinishingThrow());
        if (IsFinishingThrow()) SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
    }
    // Called when the blade starts to cut a body, and when it stops.
    virtual void SetIsCharacterDamaged(bool damaged) {
        // Nothing happens unless the state changes, so repeated contacts don't restart the sound.
        if (std::exchange(isCharacterDamaged, damaged) == damaged) return;
        if (damaged)
            Sounds::PlayAudioWithKey("chainsaw_character_pierce");
        else
            StartRoutine(StopNextFrame("chainsaw_character_pierce", 0.2f));
    }
    virtual void Strike(const Ref<Character>& character, CollisionInfo& info) {
        CutFatalityTarget(character, info);
    }
    virtual void ScrapeGround() { Sounds::PlayAudioWithKey("chainsaw_ground_main_hit"); }
    virtual void StickInGround() {
        if (animator) animator->Play(0, "ground", true);
    }
    // The key is taken by value because the coroutine outlives the call: a reference to a
    // temporary string would dangle after the wait.
    Routine StopNextFrame(std::string sound, float fade) {
        co_await NextFrame();
        Sounds::StopAudioWithKey(sound, fade);
    }

    Ref<Collider> bladeTrigger;
    Ref<Skeleton> animator;
    bool isCharacterDamaged = false;
};
REGISTER(Chainsaw)

// Turns red, with burning eyes, at the first cut.
class LumberjackFish : public Chainsaw {
public:
    FIELDS(LumberjackFish, Chainsaw, animationFish, burningEyes)
    void Shoot() override {
        flyingSound = "sawfish_shoot_" + ToText(Random().Integer(1, 4));
        Chainsaw::Shoot();
    }

protected:
    void SetIsCharacterDamaged(bool damaged) override {
        if (std::exchange(isCharacterDamaged, damaged) == damaged) return;
        // Must run before wasDamaged is set below. At the first cut both conditions are false and
        // the eyes show; when that cut stops, and in later cuts, they are hidden.
        if (animationFish) animationFish->HideSlot(animationFish->Slot(burningEyes), !damaged || wasDamaged);
        if (!damaged) {
            StartRoutine(StopNextFrame("sawfish_red", 0.2f));
        } else if (!std::exchange(wasDamaged, true)) {
            EndTrails();
            Sounds::PlayAudioWithKey("sawfish_red");
            if (!animationFish) return;
            animationFish->Play(0, "idle_red", false);
            animationFish->Queue(0, "idle_after_hit", true);
        }
    }
    void Strike(const Ref<Character>& character, CollisionInfo& info) override {
        // Unlike the base version, contacts during a running scene add no further cuts.
        if (!character->FatalityManager()->ActiveFatality())
            character->FatalityManager()->StartFatality(info);
    }
    void ScrapeGround() override {
        constexpr float SECONDS_BETWEEN_HITS = 0.75f;
        // Collided may call this once for each collider in a loop, and StickInGround calls it too;
        // only the first call within 0.75 seconds is heard. The start value of -1 lets a scrape at
        // time 0 through, since 0 is greater than -0.25.
        if (Clock::GameTime() <= lastGroundHitTime + SECONDS_BETWEEN_HITS) return;
        lastGroundHitTime = Clock::GameTime();
        Sounds::PlayAudioWithKey("sawfish_ground");
    }
    void StickInGround() override {
        if (animationFish) animationFish->Play(0, "idle_ground", true);
        ScrapeGround();
    }

private:
    Ref<Skeleton> animationFish;
    std::string burningEyes;  // a slot of its skeleton
    bool wasDamaged = false;
    double lastGroundHitTime = -1;  // game time
};
REGISTER(LumberjackFish)
