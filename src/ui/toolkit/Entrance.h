#pragma once
// How a screen is set up before the player's eyes: sheets, ribbons and the purse come down on their threads,
// one after the other, and the burning button comes last.

#include "engine/ui/Element.h"

namespace Entrance {
void Play(const SceneObject& screen, float after);  // so many real seconds
void LetDown(SceneObject& object);                  // one thing alone
void Grow(SceneObject& object, float seconds);      // out of nothing, a little too large at first
void Shrink(SceneObject& object);                   // into nothing, quickly
void Strike(SceneObject& object);                   // flung onto the page from before it
}  // namespace Entrance
