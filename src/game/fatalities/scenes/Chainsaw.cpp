/*
 * Moves the weapon itself through the scene as the bird, while the victim is taken apart into
 * cut-outs. Play pecks off the arms one by one, sends the bird through the hips, and leaves the
 * fall to FellVictim. Places are counted along `away`, the side to which the hit throws the
 * victim, and HIP ties the cut, the stump and the landing together.
 */
#include "engine/tween/Tween.h"
#include "game/characters/CharacterBase.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The chainsaw is a woodpecker, which takes the victim for a tree: it pecks off his arms, and fells him. Then
// it sits down on the next tree, the winner.
class FatalityChainsaw : public FatalityBase {
    FIELDS(FatalityChainsaw, FatalityBase, leavesBlueprint, ringsBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 340, REELS = 0.3f, WAITS = 0.4f, LOOKS = 0.35f, SKY = 500;
        const float away = FlightSide(hit);
        PlayDrum();
        Frame(HEIGHT, away * 90);
        co_await Seconds(REELS);
        Ref<SceneObject> bird = TakeWeapon(hit);
        Ref<Skeleton> tree = Manager().CharacterAnimation();
        Pose("death_by_guillotine_pose");  // upright, as trees are
        // Changes sign after each arm, so that the two fall to different sides: with away = 1 the
        // right arm lands at -170 and the left one at 170.
        float side = -1;
        for (const char* branch : {"arm_r", "arm_l"}) {
            co_await Peck(bird, branch, side * away);
            side = -side;
        }
        tree->speed = 0;  // stiff as a board
        // The bird first goes to the near side of the hips, then straight through to the far side:
        // 2 * 68 = 136 units in 0.2 seconds, with the splinters in the middle.
        co_await MoveTo(bird, Floor(-away * HIP) + Vector3(0, HIP, 0), WAITS / 2, Ease::InOutQuad);
        Sounds::PlaySoundForDuration("chainsaw_character_pierce", 1, WAITS / 2, 1);
        Effect("effects/Splinters", Floor() + Vector3(0, HIP, 0));
        co_await MoveTo(bird, Floor(away * HIP) + Vector3(0, HIP, 0), WAITS / 2, Ease::Linear);
        // Not awaited: the bird climbs out of the way while the trunk falls, which takes twice as
        // long. It has to be up there before it drops on the winner.
        StartRoutine(MoveTo(bird, bird->Position() + Vector3(0, SKY, 0), WAITS, Ease::InQuad));
        co_await FellVictim(away);
        co_await Seconds(LOOKS);
        EndSoon();
        DropOnWinnersHead(bird, 0);
    }

private:
    // The trunk tips over and falls off his legs: slowly, then not so slowly.
    Routine FellVictim(float away) {
        constexpr float FALLS = 0.8f, LOW = 26;
        Ref<SceneObject> trunk = CutOut("body", true), crown = CutOut("head");
        // The head is fastened where it already is, measured from the trunk, so that it tips over
        // with the trunk and doesn't jump.
        if (trunk && crown) Wear(trunk, crown, trunk->PointToLocal(crown->Position()), 1);
        for (const char* leg : {"thigh_l", "thigh_r"}) StartRoutine(PointTipTo(CutOut(leg), -90, 0));
        HideBody();
        LeaveProp(ringsBlueprint, Floor() + Vector3(0, HIP, 0));
        Sounds::PlayAudioWithKey("lumber_brutality_start");
        if (trunk) {
            const Vector3 from = trunk->Position(), to = Floor(away * HIP) + Vector3(0, LOW, 0);
            // The cubic ease makes the fall start slowly: after half the time t is 0.125, and the
            // trunk has tilted only 11 of its 90 degrees. The lambda holds its own copies of the
            // trunk and of both places.
            Tween::Run(trunk, FALLS, [=](float t) {
                trunk->SetPosition(from + (to - from) * t);
                trunk->SetLocalAngle(-away * 90 * t);
            }).SetEase(Ease::InCubic);
        }
        // The tween isn't awaited, so this wait has to last as long as it does, or the crash would
        // come before the trunk is down.
        co_await Seconds(FALLS);
        Sounds::PlayAudioWithKey("crate_ground_collision");
        Effect("effects/Slam", Floor(away * 2 * HIP));
        Effect(leavesBlueprint, nullptr, Floor(away * 2 * HIP));
        Shake(0.5f, 14);
        Cheer();
    }
    // The woodpecker pecks off an arm. Tock.
    Routine Peck(Ref<SceneObject> bird, const char* branch, float side) {
        constexpr float GETS_THERE = 0.16f, OFF = 0.22f, ASIDE = 170;
        Ref<BoneFollower> joint = Bone(branch);
        if (!joint) co_return;
        co_await MoveTo(bird, joint->Position(), GETS_THERE, Ease::InQuad);
        // Cut out only now that the bird has arrived, so the arm stays on until the peck.
        Ref<SceneObject> log = CutOut(branch);
        Sounds::PlayAudioWithKey("weapon_hit_wood");
        Sounds::PlaySoundForDuration("chainsaw_character_pierce", 1, OFF, 1);
        Effect("effects/Splinters", joint->Position());
        Shake(0.15f, 8);
        StartRoutine(Toss(log, Floor(side * ASIDE) + Vector3(0, 14, 0), 70, side));
        co_await Seconds(OFF);
    }
    // Height of the cut above the floor. The stump's rings lie there too, and the trunk comes down
    // as far to the side.
    static constexpr float HIP = 68;
    AssetLink leavesBlueprint;
    Ref<SceneObject> ringsBlueprint;
};
REGISTER(FatalityChainsaw)
