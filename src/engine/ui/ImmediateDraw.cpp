/*
 * Draws a piece or a text straight into a `DrawList` at a given middle, without an element or kept
 * layout: a text is set anew at each call.
 */
#include "engine/ui/ImmediateDraw.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/UiArt.h"

void ImmediateDraw::Piece(DrawList& list, std::string_view name, Vector2 middle, Vector2 size, float alpha) {
    Ref<Art> piece = Art::Load("ui/pieces/" + std::string(name));
    if (!piece) return;
    if (size == Vector2(0)) size = piece->Bounds().Size();
    UiArt::Draw(list, *piece, glm::translate(Matrix4(1), Vector3(middle, 0)), size, Color{1, 1, 1, alpha});
}

void ImmediateDraw::Text(DrawList& list, std::string_view text, Vector2 middle, float width, float size,
                         std::string_view ink, int lines, float alpha) {
    TextStyle style;
    style.size = size;
    style.lines = lines;
    // For an unknown ink, the default colour of `TextStyle` stays, without a message.
    if (const Color* color = Color::Named(ink)) style.color = *color;
    Typesetter::Draw(list, Typesetter::Set(text, style, width), style,
                     glm::translate(Matrix4(1), Vector3(middle, 0)), alpha);
}
