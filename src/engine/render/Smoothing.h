#pragma once
// Drawing happens more often than the physics steps, or less. What steps move is therefore drawn between its
// last two places, and everything that hangs on it with it; what code moves in each frame is drawn where it
// is.

#include "engine/scene/SceneObject.h"

class Camera;

namespace Smoothing {
// Begins a picture: looks how many steps there were since the last one.
void Begin();
bool HasStepped();  // since the last picture
// How far this picture is between the places at the last two pictures that came after steps.
float Blend();

// Where an object is in this picture. Everything that may move between pictures must be asked for in each.
const Matrix4& PlaceOf(SceneObject& object);
float ZoomOf(Camera& camera);  // half of the visible height
}  // namespace Smoothing
