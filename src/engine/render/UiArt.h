#pragma once
// Draws pieces of the interface: drawings with nine-slice scaling (data-slice) and three shadows
// (data-shadow). See tools/art/ui/format.md.

#include "engine/render/DrawList.h"

namespace UiArt {
// `middle`: the transform of its centre. `fill`: makes it narrower, to this fraction of its width; the left
// end stays in place.
void Draw(DrawList& list, const Art& piece, const Matrix4& middle, Vector2 size, Color tint = {},
          float fill = 1);
// Draws the three shadows that things on the canvas have. `lift` multiplies their distance from the thing.
void Shadow(DrawList& list, const Art& art, int part, const Matrix4& place, float lift = 1, float alpha = 1);
}  // namespace UiArt
