/*
 * A cutting weapon whose blade works as a trigger and passes through fighters, while its other
 * colliders meet the ground as solid contacts. OnTriggerBegin deals the cuts and keeps collisions
 * enabled after each. OnContactBegin puts the blade out for good at the first touch of the ground,
 * and a finishing throw stays harmful even then.
 */
#include "engine/skeleton/Skeleton.h"
#include "engine/tween/Tween.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/kinds/CuttingWeapon.h"
#include "game/world/Location.h"
#include "sound/Sounds.h"

// The blade switches off when it touches the ground.
class Lightsaber : public CuttingWeapon {
public:
    FIELDS(Lightsaber, CuttingWeapon, bladeTrigger, blade)
    void Shoot() override {
        CuttingWeapon::Shoot();
        Sounds::StopAudioWithKey(idleSound, 0);
    }
    void OnWake() override {
        CuttingWeapon::OnWake();
        disableAngularVelocityBorder = 0.3f;
    }
    void OnContactBegin(const Contact& contact) override {
        CuttingWeapon::OnContactBegin(contact);
        // isBladeActive is never set again after SwitchOff, so later ground contacts end here.
        if (!isBladeActive || !contact.other || !contact.other->Object().GetAbove<Ground>()) return;
        SwitchOff();
        // Everything is enabled first and the loop then takes away what isn't named as a handle;
        // in the other order the blade would collide again.
        CuttingWeapon::SetCollidersEnabled(true);
        SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
        for (const Ref<Collider>& collider : Colliders())  // only the hilt still collides
            if (!collider->Name().starts_with("handle")) collider->SetEnabled(false);
        if (!IsFinishingThrow()) MakeHarmless();
    }
    void OnTriggerBegin(const Contact& contact) override {
        CuttingWeapon::OnTriggerBegin(contact);
        if (!isCollideEnabled) return;
        CollisionInfo info = DescribeTriggerHit(bladeTrigger, contact.other);
        if (Ref<Character> character = HittableFighter(contact.other)) {
            if (!character->IsFinishHim) {
                info.direction = Normalized(velocity);
                // A refused cut ends here without damage. A victim in his finishing state skips
                // this test.
                if (!TryBeginCut()) return;
                if (CachedEmission()) emission->EmitOnHitDriveInto(contact.other->Position());
            }
            Collided(info);
            // Comes after Collided, so this hit is dealt before the change.
            HalveDamage();
            isCollideEnabled = true;
            CutFatalityTarget(character, info);
            // Further cuts in the same throw are silent.
            if (!std::exchange(isCharacterDamaged, true))
                Sounds::PlayAudioWithKey("lightsaber_character_hit");
        } else if (Ref<ICollidable> other = contact.other->Object().GetAbove<ICollidable>(false);
                   IsBird(other)) {
            Collided(info);
            isCollideEnabled = true;
        } else if (isBladeActive && IsGround(other)) {
            Sounds::PlayAudioWithKey("lightsaber_blade_ground_hit");
        }
    }

protected:
    void SetCollidersEnabled(bool enabled) override {
        // In a finishing throw a request to disable the colliders has no effect: false becomes
        // true.
        CuttingWeapon::SetCollidersEnabled(enabled || IsFinishingThrow());
        if (IsFinishingThrow()) SetLayerOfColliders("IgnoreCharacterCollisions", bladeTrigger);
    }

private:
    void SwitchOff() {
        constexpr float SECONDS = 0.5f;
        isBladeActive = false;
        Sounds::PlayAudioWithKey("lightsaber_off");
        EndTrails();
        ClearIdleEffect();
        Ref<Skeleton> drawing = weaponMesh.As<Skeleton>();
        // A mesh that is no skeleton has no blade bone to shrink; sound, trails and idle effect
        // are already dealt with.
        if (!drawing) return;
        auto shrink = [drawing, bone = drawing->Bone(blade)](float size) {
            drawing->SetBoneScale(bone, Vector2(size));
        };
        Tween::To(drawing, SECONDS, shrink, 1.f, 0.f);
    }
    Ref<Collider> bladeTrigger;
    std::string blade;  // the blade's bone in the skeleton
    bool isBladeActive = true, isCharacterDamaged = false;
};
REGISTER(Lightsaber)
