// The dancer pulls the victim in and takes off him whatever comes too close. It was one turn too many, and on
// a full stomach.

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalitySpinner : public FatalityBase {
    FIELDS(FatalitySpinner, FatalityBase, collisionRadiusBegin, collisionRadiusEnd,
           collisionRadiusChangeDuration, collisionEffectBlueprint, removePartEffectBlueprint,
           delayBeforeRotation, delayAfterRotation, rotationVelocity, rotationDuration, forceAfterCollision,
           puddleBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float SHAKE = 3, CAMERA_HEIGHT = 500;
        Announce();
        Hum("spinner_fatality_idle");
        // It gets up again, and takes him along.
        constexpr float HEIGHT = 230, GETS_UP = 0.4f, SIZE = 2.3f;
        center = {blow.position.x, Floor().y + HEIGHT, 0};
        spinner = TakeOver(blow);
        if (spinner) spinner->SetLocalScale(spinner->LocalScale() * SIZE);
        StartRoutine(Turn(spinner, 0, GETS_UP));
        StartRoutine(MoveTo(spinner, center, GETS_UP));
        turning = Victim().Position().x < center.x ? -1 : 1;
        Own(Effect(collisionEffectBlueprint, &Object(), center));
        Pose("finish_him");
        Frame(CAMERA_HEIGHT, center);
        Shake(delayBeforeRotation + rotationDuration, SHAKE);
        co_await Seconds(delayBeforeRotation);
        Limp();
        co_await Whirl();
        Burst();
        Wound();
        HideBody();
        Light(spinner);
        AudioManager::StopAudioWithKey("spinner_fatality_idle", 0.5f);
        currentTime = delayAfterRotation;
        co_await Stagger();
    }

private:
    Routine Stagger() {
        constexpr float TALL = 94, LANDS = 0.3f, CLOSER = 330, SWINGS = 0.17f, STILL = 0.25f, SWELL = 0.12f,
                        BOWS = 0.15f, BOW = 62, LIES = 9, FALLS = 0.25f, FLAT = 122, MOUTH = 110;
        const Vector3 floor = FloorAt(center.x);
        Frame(CLOSER, floor);
        co_await MoveTo(spinner, floor + Vector3(0, TALL, 0), LANDS, Ease::InQuad);
        Own(Effect("effects/Dizzy", floor + Vector3(0, TALL, 0)));
        for (float angle : {-20.f, 26.f, 0.f}) {
            StartRoutine(MoveTo(spinner, floor + Vector3(-angle * 2, TALL, 0), SWINGS));
            co_await Turn(spinner, angle, SWINGS);
        }
        const Vector3 size = spinner->LocalScale();
        Tween::Run(spinner, STILL, [=, this](float t) {
            spinner->SetLocalScale(size * Vector3(1 + SWELL * std::sin(PI * t), 1, 1));
        });
        co_await Seconds(STILL);
        const float side = spinner->IsMirrored() ? -1 : 1;
        co_await Turn(spinner, side * BOW, BOWS, Ease::OutBack);
        co_await ThrowUp(floor - Vector3(side * MOUTH, 0, 0));
        StartRoutine(MoveTo(spinner, floor + Vector3(0, LIES, 0), FALLS, Ease::InQuad));
        co_await Turn(spinner, side * FLAT, FALLS, Ease::InQuad);  // on its face
        AudioManager::PlayAudioWithKey("character_hit_body");
        Shake(0.2f, 6);
        Curtain();
    }
    Routine ThrowUp(Vector3 place) {
        constexpr float HEIGHT = 110, SMALL = 0.15f, FALLS = 0.25f, LOOKS = 0.3f;
        Ref<SceneObject> puddle = Leave(puddleBlueprint, place + Vector3(0, HEIGHT, 0));
        if (!puddle) co_return;
        for (const char* part : {"eyes", "pupils", "lids"}) puddle->Get<Picture>()->ShowPart(part, false);
        AudioManager::PlayAudioWithKey("joker_grenade_fatality_eat_finished");
        Tween::Run(puddle, FALLS, [=](float t) { puddle->SetLocalScale(Vector3(Lerp(SMALL, 1, t))); });
        co_await MoveTo(puddle, place, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_wet");
        Unfold(puddle);
        co_await Seconds(LOOKS);
    }
    // Round and round, ever faster and closer, and his limbs with him.
    Routine Whirl() {
        constexpr float MOST_SPEED = 250, TO_FULL_SPEED = 0.5f;
        Ref<RigidBody> trunk = Victim().RootRigidBody();
        const Vector3 start = trunk->Position() - center;
        const float radius = Length(start);
        float angle = AngleOf(Flat(start));
        for (float time = 0; time < rotationDuration; time += Clock::STEP) {
            co_await NextStep();
            const float step = turning * rotationVelocity * std::min(time / TO_FULL_SPEED, 1.f) * Clock::STEP;
            angle += step;
            const Vector3 from = trunk->Position(),
                          to = center + Vector3(Direction(angle) * radius * (1 - time / rotationDuration), 0);
            for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->WholeRigidbodies()) {
                const Vector2 limb = Flat(part->Position() - from);
                part->Object().SetPosition(to + Vector3(Direction(AngleOf(limb) + step) * Length(limb), 0));
                part->Object().SetAngle(part->Object().Angle() + step);
                if (const float speed = Length(part->Velocity()); speed > MOST_SPEED)
                    part->SetVelocity(part->Velocity() * (MOST_SPEED / speed));
            }
            CutNearest(time);
        }
    }
    void CutNearest(float time) {
        constexpr float BETWEEN_CUTS = 0.22f;
        if (time < nextCutAt) return;
        const float reach = Lerp(collisionRadiusBegin, collisionRadiusEnd,
                                 std::min(time / collisionRadiusChangeDuration, 1.f));
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->WholeRigidbodies()) {
            Ref<BoneFollower> bone = Bone(part->Name());
            const Vector3 away = part->Position() - center;
            if (!bone || bone == Body() || Length(away) > reach) continue;
            nextCutAt = time + BETWEEN_CUTS;
            TearOff(bone);
            part->SetVelocity(Normalized(Vector3(-away.y, away.x, 0)) * turning * forceAfterCollision);
            Effect(removePartEffectBlueprint, nullptr, part->Position());
            AudioManager::PlayAudioWithKey("spinner_hit_character");
            return;
        }
    }

    float collisionRadiusBegin = 0.01f, collisionRadiusEnd = 100, collisionRadiusChangeDuration = 2;
    AssetLink collisionEffectBlueprint, removePartEffectBlueprint;
    float delayBeforeRotation = 2, rotationDuration = 5, delayAfterRotation = 5;
    float rotationVelocity = 90;       // degrees a second
    float forceAfterCollision = 3000;  // speed of what is cut off
    Ref<SceneObject> spinner, puddleBlueprint;
    Vector3 center{0};
    float turning = 1, nextCutAt = 0;
};
REGISTER(FatalitySpinner)
