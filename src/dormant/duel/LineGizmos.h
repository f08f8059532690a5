#pragma once
// Draws a straight line between two points of the screen, such as the start of a drag and the finger.

#include "engine/render/Renderer.h"

class LineGizmos : public Renderer {
public:
    FIELDS(LineGizmos, Renderer, width)
    void StartLine(Vector3 startPoint);    // virtual pixels; hides the line until FinishLine
    void FinishLine(Vector3 finishPoint);  // moves the line's end
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;

private:
    float width = 6;
    Vector2 start{0}, finish{0};  // coordinates of the canvas
};
