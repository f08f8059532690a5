/*
 * Converts the screen points to canvas coordinates as they arrive and draws the line between them
 * as a rectangle of two triangles. Equal ends mean that there is no line.
 */
#include "dormant/duel/LineGizmos.h"

#include "engine/render/DrawList.h"
#include "ui/ScreenManager.h"

REGISTER(LineGizmos)

static Vector2 OnCanvas(Vector3 screenPoint) {
    return Flat(ScreenManager::Instance()->UICamera()->ScreenToWorld(screenPoint));
}

void LineGizmos::StartLine(Vector3 startPoint) {
    start = finish = OnCanvas(startPoint);
}

void LineGizmos::FinishLine(Vector3 finishPoint) {
    finish = OnCanvas(finishPoint);
}

Rect LineGizmos::Bounds() const {
    Rect bounds = Rect::Nothing();
    if (start == finish) return bounds;
    bounds.Add(start);
    bounds.Add(finish);
    return bounds;
}

void LineGizmos::Draw(DrawList& list) const {
    if (start == finish) return;
    // The ends differ here, so the direction has a length. For a line to the right, aside is (0,
    // 3) at the default width of 6.
    const Vector2 along = Flat(Normalized(Vector3(finish - start, 0)));
    const Vector2 aside = Vector2(-along.y, along.x) * (width / 2);
    const std::uint32_t color = PackColor(tint);
    const ArtVertex corners[] = {
        {start - aside, color}, {start + aside, color}, {finish + aside, color}, {finish - aside, color}};
    constexpr std::uint32_t TRIANGLES[] = {0, 1, 2, 0, 2, 3};
    list.Triangles(corners, TRIANGLES);
}
