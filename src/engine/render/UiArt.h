#pragma once
// Draws pieces of the interface: drawings with nine-slice scaling (data-slice) and three shadows
// (data-shadow). See tools/art/ui/format.md.

#include "engine/render/DrawList.h"

namespace UiArt {
// `middle` is the transform of the piece's centre. `fill` makes the piece narrower, to this fraction of its
// width; the left end stays in place.
void Draw(DrawList& list, const Art& piece, const Matrix4& middle, Vector2 size, Color tint = {},
          float fill = 1);
// Draws the three shadows of a drawing on the canvas. `lift` multiplies their distance from the drawing.
void Shadow(DrawList& list, const Art& art, int part, const Matrix4& place, float lift = 1, float alpha = 1);
}  // namespace UiArt
