#pragma once
// Entrance animations. When a screen opens, its sheets, ribbons and the purse come down on threads, one after
// the other; the burning button rises last.

#include "engine/ui/Element.h"

namespace Entrance {
void Play(const SceneObject& screen, float after);  // after: real seconds until it begins
void DropIn(SceneObject& object);                   // lets a single object come down
void Grow(SceneObject& object, float seconds);      // scales up from 0, with a little overshoot
void Shrink(SceneObject& object);                   // scales down to 0, quickly
void StampIn(SceneObject& object);                  // shrinks to its size, as if thrown onto the page
}  // namespace Entrance
