/*
 * Play runs the whole scene as one coroutine, so the order of its statements is the order on
 * stage. It drops the bricks, waits, blows them up and clears away the body, then hands the weapon
 * taken from the hit to Dig. Dig strikes the floor and leaves the diamond there, wearing the
 * victim's head.
 */
#include "game/fatalities/Bricks.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// Dynamite rains on the victim, and explodes only when he looks down. So much pressure turns him into a
// diamond, and the pickaxe digs it out.
class FatalityPickaxe : public FatalityBase {
    FIELDS(FatalityPickaxe, FatalityBase, delayBeforeStart, fatalityDynamitsBlueprint, gutsMultiplier,
           diamondBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float BRISK = 1.7f;
        PlayDrum();
        Frame(420);
        Ref<FatalityBricks> dynamite = DropBricks(fatalityDynamitsBlueprint);
        co_await Seconds(delayBeforeStart);
        Manager().CharacterAnimation()->speed = BRISK;
        // The wait is divided by the same factor as the animation speed, so that the blast meets
        // the end of the look: a clip of 1.7 seconds is over after 1 second.
        co_await Seconds(PlayDeath("look_down") / BRISK);
        if (dynamite) dynamite->ExplodeAll();
        Sounds::PlayAudioWithKey("pickaxe_fatality_explode");
        Ref<SceneObject> pickaxe = TakeWeapon(hit, PICKAXE_SIZE);
        GoLimp();
        HideBody();
        Gore(Head());
        Gore(Body());
        MoreGuts(gutsMultiplier - 1);
        Shake(1, 12);
        co_await Dig(pickaxe, FlightSide(hit));
    }

private:
    static constexpr float PICKAXE_SIZE = 1.9f;

    Routine Dig(Ref<SceneObject> pickaxe, float side) {
        constexpr float SETTLES = 0.25f, HANDLE = 150, HEIGHT = 50, COMES = 0.3f, UP = 74, DOWN = -14,
                        SWINGS = 0.2f, STRIKES = 0.09f, FACE = 46;
        constexpr int BLOWS = 2;
        co_await Seconds(SETTLES);
        const Vector3 stand = Floor(-side * HANDLE) + Vector3(0, HEIGHT, 0);
        // The turn is started without waiting for it, so the pickaxe tilts while it moves. Both
        // take COMES seconds.
        StartRoutine(Turn(pickaxe, side * UP, COMES));
        co_await MoveTo(pickaxe, stand, COMES);
        for (int i = 0; i < BLOWS; ++i) {
            // Before the first blow the pickaxe already stands at 74 degrees, so this is just a
            // pause of 0.2 seconds. Before the second it lifts from -14.
            co_await Turn(pickaxe, side * UP, SWINGS, Ease::OutQuad);
            co_await Turn(pickaxe, side * DOWN, STRIKES, Ease::InQuad);
            Sounds::PlayAudioWithKey("weapon_hit_stone");
            Effect("effects/GroundHit", Floor());
            Shake(0.15f, 7);
        }
        Ref<SceneObject> diamond = LeaveProp(diamondBlueprint, Floor());
        Unfold(diamond);
        Wear(diamond, TakeHead(), {-4, FACE, 0}, 0.5f);
        Sounds::PlayAudioWithKey("reward_received");
        Effect("effects/Party", Floor() + Vector3(0, 2 * HANDLE, 0));
        EndSoon();
        co_await Turn(pickaxe, side * UP, SWINGS);
    }

    float delayBeforeStart = 0;  // seconds until he looks down
    Ref<FatalityBricks> fatalityDynamitsBlueprint;
    Ref<SceneObject> diamondBlueprint;
    int gutsMultiplier = 3;
};
REGISTER(FatalityPickaxe)
