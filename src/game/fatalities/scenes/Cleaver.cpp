/*
 * Takes the victim apart in two steps with physics, then plays the meal with plain moves. Play
 * breaks off one arm, holds the rest of the body still during the chops, and later breaks the
 * other joints at once. After that either a stagehand ends the scene or EatHead does, which moves
 * the head and two chopsticks separately and keeps them together only by equal times and
 * distances.
 */
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Breaking.h"

// The cleaver cuts off the victim's arm. Three more chops seem to miss, but when he relaxes, all his other
// parts fall off. Then his head is eaten with chopsticks, which takes practice.
class FatalityCleaver : public FatalityBreak {
    FIELDS(FatalityCleaver, FatalityBreak, chopstickBlueprint, skullBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float STARTLED = 0.25f, CHOP = 0.1f, WAITS = 0.25f, RELIEVED = 0.35f, DROPS_OFF = 0.4f;
        PlayDrum();
        Victim().ApplyCharacterRagdoll(false);
        Break(Bone("arm_r"));
        co_await NextPhysicsStep();  // until the arm is off
        // Kinematic bodies ignore gravity and pushes, so the victim stays upright through the
        // chops. The loop takes the bodies that are still attached, which is why it has to come
        // after the physics step.
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->AttachedRigidbodies())
            part->SetKinematic(true);
        Sounds::PlayAudioWithKey("axe_brutality_collision");
        Pose("face_scream");
        co_await Seconds(STARTLED);
        for (int chop = 0; chop < 3; ++chop) {
            Effect("effects/Sparks", Body()->Position());
            Sounds::PlayAudioWithKey("axe_brutality_collision");
            Shake(CHOP, 4);
            co_await Seconds(CHOP);
        }
        co_await Seconds(WAITS);
        Pose("face_default");  // relieved: nothing else has come off
        co_await Seconds(RELIEVED);
        Collapse();
        // Upper and lower limbs are listed separately, so that forearms and shins come off as
        // pieces of their own. There is no wait in the loop: everything falls at the same moment.
        for (const char* part :
             {"head", "arm_l", "arm_r", "forearm_l", "forearm_r", "thigh_l", "thigh_r", "shin_l", "shin_r"})
            BreakSelfJoint(BodyOf(Bone(part)));
        Sounds::PlayAudioWithKey("fatality_pop");
        Sounds::PlayAudioWithKey("character_hit_bones");
        co_await Seconds(DROPS_OFF);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        co_await EatHead();
    }

private:
    // The chopsticks drop his head, then spear it. Skull and hat aren't eaten: they fall down again.
    Routine EatHead() {
        constexpr float VIEW_HEIGHT = 380, SKY = 420, OPEN = 26, CLOSED = 7, ARRIVES = 0.35f, NIPS = 0.12f,
                        LIFTS = 0.25f, DROPS = 0.2f, LEAVES = 0.25f, SAVOURS = 0.25f, CHEEK = 30, HIGH = 130,
                        CHEWS = 0.1f, FALLS = 0.3f, ASIDE = 190, PIT = 42, CROWN = 8;
        Ref<SceneObject> morsel = TakeHead();
        // Without a head there is nothing to eat, but the scene still has to be told to end.
        if (!morsel) co_return EndSoon();
        const float front = Victim().IsFlipped() ? -1 : 1;
        // The head's position is above its chin, so `plate` is raised by that height to let the
        // chin touch the ground. `middle` is where the chopsticks grip, 30 units higher.
        const Vector3 ground = FloorAt(Body()->Position().x + front * ASIDE),
                      plate = ground + Vector3(0, ChinHeight(morsel), 0),
                      middle = plate + Vector3(0, CHEEK, 0);
        Frame(VIEW_HEIGHT, plate);
        Light(morsel);
        // Turning the head upright, moving it and bringing the chopsticks all take ARRIVES, so the
        // single wait below covers them all.
        StartRoutine(Turn(morsel, 0, ARRIVES));
        StartRoutine(MoveTo(morsel, plate, ARRIVES));
        Ref<SceneObject> left = BringProp(chopstickBlueprint, middle + Vector3(-CHEEK, SKY, 0));
        Ref<SceneObject> right = BringProp(chopstickBlueprint, middle + Vector3(CHEEK, SKY, 0));
        auto open = [&](float angle, float seconds) {
            StartRoutine(Turn(left, angle, seconds));
            StartRoutine(Turn(right, -angle, seconds));
        };
        // Sends the chopsticks to both sides of a place, `apart` units from it each. It only
        // starts the moves, so the caller must wait for as long as they take before the next step.
        auto go = [&](Vector3 place, float apart, float seconds) {
            StartRoutine(MoveTo(left, place - Vector3(apart, 0, 0), seconds));
            StartRoutine(MoveTo(right, place + Vector3(apart, 0, 0), seconds));
        };
        open(OPEN, 0);
        go(middle, 2 * CHEEK, ARRIVES);
        co_await Seconds(ARRIVES);
        // The gap closes from 120 to 60 units, a cheek's width on either side, while the
        // chopsticks turn nearly parallel.
        go(middle, CHEEK, NIPS);
        open(CLOSED, NIPS);
        co_await Seconds(NIPS);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        // Nothing fastens the head to the chopsticks. It seems to be held because both rise 130
        // units in the same time.
        go(middle + Vector3(0, HIGH, 0), CHEEK, LIFTS);
        co_await MoveTo(morsel, plate + Vector3(0, HIGH, 0), LIFTS);
        // The chopsticks snap shut, from 30 to 7 units on either side, as the head slips out and
        // falls back to the plate.
        go(middle + Vector3(0, HIGH, 0), CLOSED, NIPS);
        co_await MoveTo(morsel, plate, DROPS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        open(0, NIPS);
        // Now they are closed and parallel, and draw back 210 units. The way down takes about half
        // as long as the way up, which makes it a stab.
        go(middle + Vector3(0, SKY / 2, 0), CLOSED, LIFTS);
        co_await Seconds(LIFTS);
        go(middle, CLOSED, NIPS);
        co_await Seconds(NIPS);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Shake(0.2f, 8);
        Cheer();
        co_await Seconds(SAVOURS);
        // 840 units above the plate, far beyond the 380 units of the view, so the head can be
        // hidden and the skull and hat put there unseen.
        const Vector3 mouth = plate + Vector3(0, 2 * SKY, 0);
        go(mouth, CLOSED, LEAVES);
        co_await MoveTo(morsel, mouth, LEAVES);
        morsel->SetActive(false);
        for (int bite = 0; bite < 2; ++bite) {
            Sounds::PlayAudioWithKey("turkey_egg_hit");
            Shake(CHEWS, 5);
            co_await Seconds(CHEWS);
        }
        Ref<SceneObject> hat = TakeFace(), pit = LeaveProp(skullBlueprint, mouth);
        Light(pit);
        if (hat) hat->SetPosition(mouth);
        co_await MoveTo(pit, ground + Vector3(0, PIT, 0), FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("character_hit_bones");
        EndSoon();
        // The hat starts only when the skull has landed, so the two are heard one after the other.
        co_await MoveTo(hat, ground + Vector3(0, CROWN, 0), FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
    }
    Ref<SceneObject> chopstickBlueprint, skullBlueprint;
};
REGISTER(FatalityCleaver)
