// The spinning dancer pulls the victim in, and cuts off whatever comes too close. What is left can dance,
// too: his head.

#include "engine/core/Clock.h"
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Play sets the dancer spinning and then hands over step by step. Whirl drags the limp body round
// her while CutNearest takes limbs off, the body is hidden, and JoinDance brings on the head, with
// Curtsy as the close. These routines share center, turnDirection and the spinning handle, so Play
// sets all three before its first wait.
class FatalitySpinner : public FatalityBase {
    FIELDS(FatalitySpinner, FatalityBase, collisionRadiusBegin, collisionRadiusEnd,
           collisionRadiusChangeDuration, collisionEffectBlueprint, removePartEffectBlueprint,
           delayBeforeRotation, delayAfterRotation, rotationVelocity, rotationDuration, forceAfterCollision)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float SHAKE = 3, VIEW_HEIGHT = 500;
        PlayDrum();
        PlayLoop("spinner_fatality_idle");
        // The thrown dancer gets up again and spins.
        constexpr float GETS_UP = 0.4f, SPINS = 0.45f;
        center = FloorAt(hit.position.x) + Vector3(0, TALL, 0);
        spinner = TakeWeapon(hit);
        if (spinner) spinner->SetLocalScale(spinner->LocalScale() * SIZE);
        StartRoutine(Turn(spinner, 0, GETS_UP));
        // Comes after the scaling above, because Pirouette reads the size once, when it is called.
        // The loop has no end of its own, so the handle is kept for Curtsy to stop it.
        if (spinner) spinning = Pirouette(spinner, 1, SPINS).SetEase(Ease::Linear).Loops(-1);
        StartRoutine(MoveTo(spinner, center, GETS_UP));
        // Needs center. On either side this sign makes him start upwards, not into the floor:
        // clockwise from her left, counterclockwise from her right. It also decides on which side
        // the head lands later.
        turnDirection = Victim().Position().x < center.x ? -1 : 1;
        Own(Effect(collisionEffectBlueprint, &Object(), center));
        Pose("finish_him");
        Frame(VIEW_HEIGHT, center);
        // Lasts through the wait and the whirl: 2 + 5 = 7 seconds with the default values.
        Shake(delayBeforeRotation + rotationDuration, SHAKE);
        co_await Seconds(delayBeforeRotation);
        GoLimp();
        co_await Whirl();
        Burst();
        Wound();
        HideBody();
        Light(spinner);
        Sounds::StopAudioWithKey("spinner_fatality_idle", 0.5f);
        currentTime = delayAfterRotation;
        co_await JoinDance(TakeHead());
    }

private:
    // Spins a paper figure about its vertical axis: only its width changes.
    static TweenHandle Pirouette(const Ref<SceneObject>& dancer, int turns, float seconds) {
        return Tween::Run(dancer, seconds, [dancer, turns, size = dancer->LocalScale().y](float t) {
            dancer->SetLocalScale({size * std::cos(float(turns) * 2 * PI * t), size, 1});
        });
    }
    // The dancer curtsies to her partner.
    Routine Curtsy() {
        constexpr float LEAN = 24, DOWN = 0.2f;
        if (!spinner) co_return;
        // Must stop before the scale is set, or the loop would go on overwriting it.
        spinning.Kill();
        spinner->SetLocalScale({SIZE, SIZE, 1});  // she faces us
        Sounds::PlayAudioWithKey("crowd_glee");
        // The sign makes her lean to the side where the head lies.
        co_await Turn(spinner, -turnDirection * LEAN, DOWN, Ease::OutQuad);
        co_await Seconds(DOWN);
        co_await Turn(spinner, 0, DOWN);
    }
    // His head comes down beside the dancer, spinning, until it feels sick and tips over.
    Routine JoinDance(Ref<SceneObject> head) {
        constexpr float CLOSER = 400, ASIDE = 225, SKY = 700, FALLS = 0.4f, HEAD_SIZE = 1.5f, DANCES = 1,
                        REELS = 0.12f, TIPS = 0.3f, FLAT = 90, LOW = 30, BIRDS_OVER = 45;
        constexpr int TURNS = 5;
        // Without a head there is no dance to wait for, but the scene still has to be ended.
        if (!head) co_return EndSoon();
        // The chin height is measured before the head is enlarged, hence the factor HEAD_SIZE. It
        // lifts the head so that the chin, not the middle, touches the floor.
        const Vector3 place = FloorAt(center.x + turnDirection * ASIDE),
                      up{0, HEAD_SIZE * ChinHeight(head), 0};
        Frame(CLOSER, Lerp(FloorAt(center.x), place, 0.5f));
        head->SetPosition(place + Vector3(0, SKY, 0));
        head->SetLocalScale(Vector3(HEAD_SIZE));
        // Not awaited: it runs through the fall and the dance, 0.4 + 1 seconds, and slows to a
        // stop just as the wait below is over. It has to follow SetLocalScale, whose size it
        // keeps.
        Pirouette(head, TURNS, FALLS + DANCES).SetEase(Ease::OutSine);
        co_await MoveTo(head, place + up, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        Shake(0.2f, 6);
        co_await Seconds(DANCES);
        // Laid flat, measured and set upright again without a co_await in between, so the trial
        // pose is not seen. No HEAD_SIZE here, as the head is already enlarged.
        head->SetAngle(-turnDirection * FLAT);  // to measure how high it will lie
        const float lies = ChinHeight(head);
        head->SetLocalAngle(0);
        Sounds::PlayAudioWithKey("belch");
        for (float angle : {12.f, -12.f}) co_await Turn(head, angle, REELS);
        // Slides outwards while it tips, away from the dancer. Both moves take TIPS, so they end
        // together.
        StartRoutine(MoveTo(head, place + Vector3(turnDirection * LOW, lies, 0), TIPS, Ease::InQuad));
        co_await Turn(head, -turnDirection * FLAT, TIPS, Ease::OutBounce);
        // Read only after the turn has ended, so that the birds circle over the head as it lies.
        const Rect lying = head->GetBelow<Picture>()->Bounds();
        Own(Effect("effects/Dizzy", Vector3(lying.Center().x, lying.max.y - BIRDS_OVER, 0)));
        EndSoon();
        co_await Curtsy();
    }
    // He whirls around the dancer, ever faster and closer, and his limbs with him.
    Routine Whirl() {
        constexpr float MOST_SPEED = 250, TO_FULL_SPEED = 0.5f, HIGH = 90;
        Ref<RigidBody> trunk = Victim().RootRigidBody();
        const Vector3 start = trunk->Position() - center;
        const float radius = Length(start);
        float angle = AngleOf(Flat(start));
        for (float time = 0; time < rotationDuration; time += Clock::STEP) {
            co_await NextPhysicsStep();
            const float step =
                turnDirection * rotationVelocity * std::min(time / TO_FULL_SPEED, 1.f) * Clock::STEP;
            angle += step;
            // Both points are fixed before the loop, since the trunk itself may be moved in it.
            const Vector3 from = trunk->Position(),
                          to = center + Vector3(0, HIGH * std::min(time / TO_FULL_SPEED, 1.f), 0) +
                               Vector3(Direction(angle) * radius * (1 - time / rotationDuration), 0);
            for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->AttachedRigidbodies()) {
                // Turns each part about the trunk by the same step as the whole body, keeping its
                // distance, so the pose is carried round instead of being torn apart.
                const Vector2 limb = Flat(part->Position() - from);
                part->Object().SetPosition(to + Vector3(Direction(AngleOf(limb) + step) * Length(limb), 0));
                part->Object().SetAngle(part->Object().Angle() + step);
                // Scales the velocity down to MOST_SPEED without changing its direction.
                if (const float speed = Length(part->Velocity()); speed > MOST_SPEED)
                    part->SetVelocity(part->Velocity() * (MOST_SPEED / speed));
            }
            CutNearest(time);
        }
    }
    // Cuts at most one part per call, the first in the list within reach, and then rests for
    // BETWEEN_CUTS. The reach grows from collisionRadiusBegin to collisionRadiusEnd: with the
    // defaults it is about 50 after one second and stays at 100 from the second on.
    void CutNearest(float time) {
        constexpr float BETWEEN_CUTS = 0.22f;
        if (time < nextCutAt) return;
        const float reach = Lerp(collisionRadiusBegin, collisionRadiusEnd,
                                 std::min(time / collisionRadiusChangeDuration, 1.f));
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->AttachedRigidbodies()) {
            Ref<BoneFollower> bone = Bone(part->Name());
            const Vector3 away = part->Position() - center;
            // The trunk is spared, because Whirl steers by it.
            if (!bone || bone == Body() || Length(away) > reach) continue;
            nextCutAt = time + BETWEEN_CUTS;
            TearOff(bone);
            // At right angles to the line from her middle, in the sense of the turn: a part level
            // with her flies straight up on the side where he started.
            part->SetVelocity(Normalized(Vector3(-away.y, away.x, 0)) * turnDirection * forceAfterCollision);
            Effect(removePartEffectBlueprint, nullptr, part->Position());
            Sounds::PlayAudioWithKey("spinner_hit_character");
            // Leaves the loop at once, as TearOff has just worked on the ragdoll whose parts are
            // being listed.
            return;
        }
    }

    static constexpr float SIZE = 3.2f, TALL = 131;  // scale; units from her tip to her middle

    float collisionRadiusBegin = 0.01f, collisionRadiusEnd = 100, collisionRadiusChangeDuration = 2;
    AssetLink collisionEffectBlueprint, removePartEffectBlueprint;
    float delayBeforeRotation = 2, rotationDuration = 5, delayAfterRotation = 5;
    float rotationVelocity = 90;       // degrees per second
    float forceAfterCollision = 3000;  // speed of the parts that are cut off
    Ref<SceneObject> spinner;
    TweenHandle spinning;
    Vector3 center{0};
    // Either 1, counterclockwise, or -1, clockwise.
    float turnDirection = 1, nextCutAt = 0;
};
REGISTER(FatalitySpinner)
