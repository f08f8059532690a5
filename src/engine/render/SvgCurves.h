#pragma once
// Approximates curves by straight lines. `scale`: how much larger the curve will be in the drawing.

#include "engine/render/Tessellator.h"

Ring MakeEllipse(Vector2 center, Vector2 radii, float scale);
// Continues a ring with a cubic Bézier curve, from its last point to another.
void AddBezier(Ring& ring, Vector2 handle1, Vector2 handle2, Vector2 to, float scale);
// The same for an arc, with the parameters of SVG's A command. `rotation` is in degrees.
void AddArc(Ring& ring, Vector2 radii, float rotation, bool isLarge, bool isClockwise, Vector2 to,
            float scale);
