#pragma once
// Describes a layout cell to the objects that fill it (see dormant/sprites/Layouter.h).

#include "engine/core/Class.h"

ENUM(GUILayouterType, Horizontal = 0, Vertical = 1)
ENUM(AnchorType, Top = 0, Bottom = 1, Left = 2, Right = 3, Center = 4)

struct CellRect {  // x and y: its centre
    float x = 0, y = 0, width = 0, height = 0;
};

struct LayoutCellInfo {
    GUILayouterType type = GUILayouterType::Horizontal;  // of the layout that contains it
    AnchorType anchor = AnchorType::Center;
    CellRect cellRect;

    Vector2 CellSize() const { return {cellRect.width, cellRect.height}; }
    // The direction from the cell's centre to its anchor: -1, 0 or 1 on each axis.
    Vector2 Side() const {
        return {float((anchor == AnchorType::Right) - (anchor == AnchorType::Left)),
                float((anchor == AnchorType::Top) - (anchor == AnchorType::Bottom))};
    }
    // Moves a position towards the anchor's side of the cell, `distance` away from the cell's centre, and
    // keeps the other coordinate. With AnchorType::Center, both coordinates become 0.
    Vector3 AlignToAnchor(Vector3 place, Vector2 distance) const {
        const Vector2 side = Side();
        if (side.x != 0 || anchor == AnchorType::Center) place.x = side.x * distance.x;
        if (side.y != 0 || anchor == AnchorType::Center) place.y = side.y * distance.y;
        return place;
    }
};

class ILayoutCellHandler {
public:
    virtual ~ILayoutCellHandler() = default;
    virtual void RepositionForCell(const LayoutCellInfo& cell) = 0;
};
