#pragma once
// A straight line between two points of the screen, such as from where a pull began to the finger.

#include "engine/render/Renderer.h"

class LineGizmos : public Renderer {
public:
    FIELDS(LineGizmos, Renderer, width)
    void StartLine(Vector3 startPoint);    // of the screen, in pixels; the line has no length yet
    void FinishLine(Vector3 finishPoint);  // from the start to here
    Rect Bounds() const override;
    void Draw(DrawList& list) const override;

private:
    float width = 6;
    Vector2 start{0}, finish{0};  // in the world of the canvas
};
