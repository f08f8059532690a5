#pragma once
// Entrance animations. When a screen opens, its panels, ribbons and the coin counter drop in one after the
// other; the main button rises last.

#include "engine/ui/Element.h"

namespace Entrance {
void Play(const SceneObject& screen, float after);  // after: real seconds until it begins
void DropIn(SceneObject& object);                   // drops it in from above, with a short swing
void Grow(SceneObject& object, float seconds);      // scales up from 0, with a little overshoot
void Shrink(SceneObject& object);                   // scales down to 0, quickly
void StampIn(SceneObject& object);                  // scales down from large to normal size, like a stamp
}  // namespace Entrance
