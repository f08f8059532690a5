#pragma once
// Draws pieces and texts at given places of the screen, without elements. Used for all that is drawn above
// the canvas.

#include <string_view>

#include "engine/render/Text.h"

namespace ImmediateDraw {
// A piece of assets/ui/pieces, with its centre at `middle`; size 0: its own size.
void Piece(DrawList& list, std::string_view name, Vector2 middle, Vector2 size = Vector2(0), float alpha = 1);
// `ink` is a colour from assets/ui/inks.json.
void Text(DrawList& list, std::string_view text, Vector2 middle, float width, float size,
          std::string_view ink, int lines = 1, float alpha = 1);
}  // namespace ImmediateDraw
