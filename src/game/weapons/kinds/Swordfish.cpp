/*
 * Sorts the contacts of a thrown fish: a body, an apple or a landing with the nose down goes to
 * the base class, and the rest make it bounce or, if it is too slow, disable it.
 */
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"
#include "sound/Sounds.h"

// Skips over the ground until it comes down with the nose first.
class SwordFish : public WeaponGeneral {
public:
    FIELDS(SwordFish, WeaponGeneral, deltaAngle, minYVelosity, minXVelosity)
    void OnContactBegin(const Contact& contact) override {
        constexpr float DOWN = 270;
        if (isCollided) return;
        // The comparison is strict, so with deltaAngle at 0 no angle counts as nose down.
        const bool isNoseDown = std::abs(AngleBetween(DOWN, Object().Angle())) < deltaAngle;
        const Ref<ICollidable> struck = contact.other->Object().GetAbove<ICollidable>(false);
        const bool isBody = struck.As<CharacterBase>() || IsBird(struck);
        if (isBody || isNoseDown || contact.other->Object().Tag() == "Apple")
            return WeaponGeneral::OnContactBegin(contact);
        hasCollidedWithSolid = true;
        PlayGroundSound(groundHitSound, contact.point);
        if (!IsActive()) return;
        isCollideEnabled = true;
        if (CachedEmission()) emission->EmitOnCollision(contact.point);
        if (std::abs(velocity.y) <= minYVelosity || std::abs(velocity.x) <= minXVelosity)
            return Disabled(false);
        // When it already moves up, flipping the speed would send it back into the ground.
        if (velocity.y >= 0) return;
        // Blocks further contacts until OnContactEnd, so that one landing gives one bounce.
        isCollided = true;
        level->CameraController->ApplyShakeWithDuration(0.2f, 5);
        // With a velocity of (800, -600) and a bounciness of 0.5, it leaves at (400, 300).
        SetFlightVelocity(Vector3(velocity.x, -velocity.y, 0) * bounciness);
    }
    void OnContactEnd(const Contact&) override { isCollided = false; }

private:
    float deltaAngle = 0;  // degrees from straight down
    float minYVelosity = 0, minXVelosity = 0;
    bool isCollided = false;
};
REGISTER(SwordFish)
