#pragma once
// Smooths motion, as frames and physics steps have different rates. Objects that physics steps move are drawn
// between their last two positions, together with their children. Objects that code moves in each frame are
// drawn where they are.

#include "engine/scene/SceneObject.h"

class Camera;

namespace Interpolation {
// Called when a frame is drawn. Counts the physics steps since the last drawn frame.
void Begin();
bool HasStepped();  // true if there were physics steps since the last drawn frame
// The interpolation factor for this frame: 0 for the positions before the last physics steps, 1 for those
// after them.
float Factor();

// The transform with which to draw an object in this frame. Call it in every frame for each object that may
// move: after a gap, there is nothing to interpolate from.
const Matrix4& TransformOf(SceneObject& object);
float OrthographicSizeOf(Camera& camera);  // half of the visible height
}  // namespace Interpolation
