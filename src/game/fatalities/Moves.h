#pragma once
// How everything moves that takes part in a finishing scene: props, puppets, parts of him. What isn't there
// is skipped. A routine lasts until the thing has arrived.

#include "engine/core/Ease.h"
#include "engine/core/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

// From side to side.
struct Sway {
    float wide = 0, lean = 0;  // units and degrees to each side
    float times = 1;
};

struct Moves {
    static Routine MoveTo(Ref<SceneObject> guest, Vector3 place, float seconds, Ease ease = Ease::InOutSine);
    // Along the ground, to where it looks; each step sounds of what it is made of.
    static Routine Hop(Ref<SceneObject> guest, float way, std::string step = "weapon_ground_paper");
    // In an arc that reaches so high above the straight way, with so many whole turns.
    static Routine Toss(Ref<SceneObject> thing, Vector3 place, float height, float turns,
                        float seconds = 0.6f);
    // As a leaf does, ever more calmly.
    static Routine Sink(Ref<SceneObject> leaf, Vector3 place, Sway sway, float seconds,
                        Ease ease = Ease::Linear);
    // 0 is upright, also for one that looks to the left.
    static Routine Turn(Ref<SceneObject> guest, float angle, float seconds, Ease ease = Ease::InOutSine);
    // The same, until its tip points there, however it is mirrored.
    static Routine Point(Ref<SceneObject> guest, float angle, float seconds, Ease ease = Ease::InOutSine);
    // To and fro, so far to each side of that angle, for as long as one looks.
    static TweenHandle Wag(const Ref<SceneObject>& guest, float angle, float lean, float seconds);
    // So many turns it must be tossed with to come down at that angle.
    static float TurnsTo(const Ref<SceneObject>& thing, float angle);
    // Seconds until what starts so high, at that vertical speed, has come down; INFINITE if never.
    static float FallTime(float height, float speed);
    static void TurnRound(const Ref<SceneObject>& guest);  // it looks the other way
    static void Unfold(const Ref<SceneObject>& made);      // it rises like the scenery of a pop-up book
    static void FoldUp(const Ref<SceneObject>& made, float delay = 0);  // and it is gone
    static void Wear(const Ref<SceneObject>& guest, const Ref<SceneObject>& face, Vector3 place, float size);
};
