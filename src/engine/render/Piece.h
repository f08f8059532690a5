#pragma once
// Pieces of the interface: drawings that stretch by their slices (data-slice) and throw three shadows
// (data-shadow), as tools/art/ui/format.md tells.

#include "engine/render/DrawList.h"

namespace Pieces {
// `middle`: the place of its middle. `fill`: so much of its width, from the left end.
void Draw(DrawList& list, const Art& piece, const Matrix4& middle, Vector2 size, Color tint = {},
          float fill = 1);
// The three shadows of anything on the canvas; `lift` is how far it hangs in front.
void Shadow(DrawList& list, const Art& art, int part, const Matrix4& place, float lift = 1, float alpha = 1);
}  // namespace Pieces
