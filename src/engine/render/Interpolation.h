#pragma once
// Smooths motion, as frames and physics steps have different rates. What physics steps move is drawn between
// its last two positions, together with its children. What code moves in each frame is drawn where it is.

#include "engine/scene/SceneObject.h"

class Camera;

namespace Interpolation {
// Called when a frame is drawn. Counts the physics steps since the last drawn frame.
void Begin();
bool HasStepped();  // since the last drawn frame
// The interpolation factor for this frame: 0 is where things were before the last physics steps, 1 where they
// are after them.
float Factor();

// The transform with which to draw an object in this frame. Call it in every frame for each object that may
// move: after a gap, there is nothing to interpolate from.
const Matrix4& TransformOf(SceneObject& object);
float OrthographicSizeOf(Camera& camera);  // half of the visible height
}  // namespace Interpolation
