/*
 * Lets two tentacles act out a scene with the victim and then with each other. Play raises both,
 * has the small one slap first and the big one second, and ends in Mutiny, where the small one
 * wins the cap. Slap and Duck are shared gestures without state; everything else hangs on the
 * distances CAPTAIN and BOY and on STRIKES, the length of a slap. Routines that are started and
 * not awaited overlap with the next step, so their durations must fit together.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Two tentacles come up: a captain and his ship's boy. The boy slaps the victim, who doesn't mind, and the
// captain shows how it is done. The boy learns fast: he slaps down the captain and takes his cap.
class FatalityJellyFishUpgraded : public FatalityBase {
    FIELDS(FatalityJellyFishUpgraded, FatalityBase, tentacleBlueprint, smallTentacleBlueprint, capBlueprint,
           groundEffectBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float FIRST_VIEW_HEIGHT = 500, SWING = 30, TRIES = 0.2f, SEEN = 0.15f, PROMOTED = 1.65f;
        BeginScene(FIRST_VIEW_HEIGHT);
        Frame(FIRST_VIEW_HEIGHT, CAPTAIN / 3);
        Shake(0.8f, 4);
        Ref<SceneObject> captain = BringProp(tentacleBlueprint, Floor(CAPTAIN)),
                         boy = LeaveProp(smallTentacleBlueprint, Floor(BOY));
        if (!captain || !boy) co_return BurstOpen();
        // Both rise at the same time, but only the boy's rise is waited for.
        StartRoutine(Rise(captain));
        co_await Rise(boy);
        co_await Turn(boy, -SWING, TRIES);
        co_await Slap(boy, 1);
        Sounds::PlayAudioWithKey("weapon_hit_wet");
        HideWeapon(hit);  // the slap has only knocked away the weapon
        LookAt(boy);
        co_await Turn(boy, 0, TRIES);
        co_await Seconds(SEEN);
        // Duck lasts 0.8 s: the captain's slap takes 0.2 s and his way back 0.6 s, so the boy is
        // at full height again when the captain stands upright. When the slap lands, the boy is
        // down to about 0.43 of his height, and 0.2 s later to 0.2.
        StartRoutine(Duck(boy));
        captain->SetLocalScale({1, 1.1f, 1});
        co_await Slap(captain, 1);
        BurstOpen();
        HideBody();
        ShowBrutalityEffect(PROMOTED);
        Shake(0.5f, 16);
        Effect(groundEffectBlueprint, nullptr, Floor());
        Sounds::PlayAudioWithKey("meat_character_hit");
        co_await Turn(captain, 0, 3 * STRIKES);
        co_await Mutiny(captain, boy);
    }

private:
    static constexpr float CAPTAIN = 290, BOY = 140, STRIKES = 0.2f;

    Routine Rise(Ref<SceneObject> tentacle) {
        constexpr float BRISK = 2.5f;
        Ref<Skeleton> puppet = tentacle->GetBelow<Skeleton>();
        puppet->speed = BRISK;
        co_await PlayAnimation(puppet, "appear");
        // The speed belongs to the puppet and not to one animation, so without this the idle loop
        // would run 2.5 times too fast.
        puppet->speed = 1;
        puppet->Play(0, "idle", true);
    }
    // `side`: 1 to the left, -1 to the right.
    static Routine Slap(Ref<SceneObject> who, float side) {
        constexpr float LEAN = 72;
        return Turn(who, side * LEAN, STRIKES, Ease::InQuad);
    }
    // The boy ducks under the captain's slap.
    static Routine Duck(Ref<SceneObject> boy) {
        constexpr float SECONDS = 0.8f, LOW = 0.2f;
        Tween::Run(boy, SECONDS, [boy](float t) {
            // Sets the scale outright instead of multiplying it, so this expects a boy whose own
            // scale is 1.
            boy->SetLocalScale({1, 1 - (1 - LOW) * std::sin(PI * t), 1});
        }).SetEase(Ease::Linear);
        co_await Seconds(SECONDS);
    }
    Routine Mutiny(Ref<SceneObject> captain, Ref<SceneObject> boy) {
        constexpr float VIEW_HEIGHT = 430, AIM = 25, QUIET = 0.2f, HIGH = 60, FLIES = 0.7f, CLOSER = 300,
                        REACH = 60;
        Frame(VIEW_HEIGHT, CAPTAIN);
        Light(boy);
        co_await Turn(boy, AIM, QUIET);
        Ref<Skeleton> fallen = captain->GetBelow<Skeleton>(), risen = boy->GetBelow<Skeleton>();
        // From a lean of 25 to the left the boy swings to 72 on the right, a sweep of 97 degrees.
        co_await Slap(boy, -1);
        Sounds::PlayAudioWithKey("meat_character_hit");
        Shake(0.2f, 10);
        Effect("effects/HitSmall", Floor(CAPTAIN - REACH) + Vector3(0, REACH, 0));
        fallen->HideSlot(fallen->Slot("cap"));
        // The loose cap replaces the one drawn on the captain. Its place is read from the bone
        // before Fall starts to turn him, so it comes off where it was worn.
        Ref<SceneObject> cap = LeaveProp(capBlueprint, fallen->BoneWorldPosition(fallen->Bone("cap")));
        StartRoutine(Fall(captain));
        co_await Turn(boy, 0, STRIKES);
        // The target is read once, when the toss begins, so the boy has to be upright by then. The
        // cap flies for 0.5 s and lands 0.2 s after the captain's thud.
        co_await Toss(cap, risen->BoneWorldPosition(risen->Bone("hat")), HIGH, 1, FLIES - STRIKES);
        risen->HideSlot(risen->Slot("hat"));
        // From here the cap moves with the bone; the toss only brought it to a fixed point.
        cap->Add<BoneFollower>()->Follow(risen, "hat");
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Sounds::PlayAudioWithKey("win_additional");
        Frame(CLOSER, BOY);
        EndSoon();
    }
    Routine Fall(Ref<SceneObject> captain) {
        constexpr float SECONDS = 0.5f, FLAT = -86, LONG = 300;
        co_await Turn(captain, FLAT, SECONDS, Ease::InQuad);
        // The thud sounds 300 units beyond the captain's foot, where his upper end comes down.
        Thud(Floor(CAPTAIN + LONG), "weapon_hit_wet");
        FoldUp(captain);
    }

    Ref<SceneObject> tentacleBlueprint, smallTentacleBlueprint, capBlueprint;
    AssetLink groundEffectBlueprint;
};
REGISTER(FatalityJellyFishUpgraded)
