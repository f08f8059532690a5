#pragma once
// Movements for everything that takes part in a finishing scene: props, puppets, parts of the victim. Each
// routine ends when the movement does, and does nothing for an empty reference.

#include "engine/core/Ease.h"
#include "engine/core/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

// How FloatDown sways from side to side.
struct Sway {
    float wide = 0, lean = 0;  // units and degrees to each side
    float times = 1;
};

struct Moves {
    static Routine MoveTo(Ref<SceneObject> guest, Vector3 place, float seconds, Ease ease = Ease::InOutSine);
    // Hops `way` units in the direction that `guest` faces. `step` is the sound of each landing.
    static Routine Hop(Ref<SceneObject> guest, float way, std::string step = "weapon_ground_paper");
    // Flies in an arc, up to `height` units above the straight line, and turns over `turns` times.
    static Routine Toss(Ref<SceneObject> thing, Vector3 place, float height, float turns,
                        float seconds = 0.6f);
    // Floats down like a leaf; the swaying fades out.
    static Routine FloatDown(Ref<SceneObject> leaf, Vector3 place, Sway sway, float seconds,
                             Ease ease = Ease::Linear);
    // Rotates `guest` to `angle`, the shorter way. 0 is upright, also for a mirrored object.
    static Routine Turn(Ref<SceneObject> guest, float angle, float seconds, Ease ease = Ease::InOutSine);
    // Rotates `guest` until its tip points in the direction `angle`, also if it is mirrored.
    static Routine PointTipTo(Ref<SceneObject> guest, float angle, float seconds,
                              Ease ease = Ease::InOutSine);
    // Swings `guest` to and fro without end, `lean` degrees to each side of `angle`.
    static TweenHandle Wag(const Ref<SceneObject>& guest, float angle, float lean, float seconds);
    // Returns how many turns Toss has to make so that `thing` lands at `angle`.
    static float TurnsTo(const Ref<SceneObject>& thing, float angle);
    // Seconds until something that starts at `height` with the vertical speed `speed` has come down; INFINITE
    // if it never does.
    static float FallTime(float height, float speed);
    static void TurnRound(const Ref<SceneObject>& guest);  // makes `guest` look the other way
    static void Unfold(const Ref<SceneObject>& made);      // `made` rises like the scenery of a pop-up book
    static void FoldUp(const Ref<SceneObject>& made, float delay = 0);  // reverses Unfold, then destroys it
    static void Wear(const Ref<SceneObject>& guest, const Ref<SceneObject>& face, Vector3 place, float size);
};
