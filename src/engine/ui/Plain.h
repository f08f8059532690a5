#pragma once
// Pieces and words at fixed places of the screen, without elements: for what is drawn above the canvas.

#include <string_view>

#include "engine/render/Text.h"

namespace Plain {
// A piece of assets/ui/pieces around that point; size 0: its own.
void Piece(DrawList& list, std::string_view name, Vector2 middle, Vector2 size = Vector2(0), float alpha = 1);
// The color is an ink.
void Text(DrawList& list, std::string_view text, Vector2 middle, float width, float size,
          std::string_view ink, int lines = 1, float alpha = 1);
}  // namespace Plain
