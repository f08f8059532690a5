#pragma once
// A place that a layout gives to what fills it.

#include "engine/core/Class.h"

ENUM(GUILayouterType, Horizontal = 0, Vertical = 1)
ENUM(AnchorType, Top = 0, Bottom = 1, Left = 2, Right = 3, Center = 4)

struct CellRect {  // x and y are its middle
    float x = 0, y = 0, width = 0, height = 0;
};

struct LayoutCellInfo {
    GUILayouterType type = GUILayouterType::Horizontal;  // of the layout that it lies in
    AnchorType anchor = AnchorType::Center;
    CellRect cellRect;

    Vector2 Room() const { return {cellRect.width, cellRect.height}; }
    // From its middle to the side of the anchor, each way from -1 to 1.
    Vector2 Side() const {
        return {float((anchor == AnchorType::Right) - (anchor == AnchorType::Left)),
                float((anchor == AnchorType::Top) - (anchor == AnchorType::Bottom))};
    }
    // A place moved so far to that side, or into the middle. To a side, the other way stays as it is.
    Vector3 AtSide(Vector3 place, Vector2 way) const {
        const Vector2 side = Side();
        if (side.x != 0 || anchor == AnchorType::Center) place.x = side.x * way.x;
        if (side.y != 0 || anchor == AnchorType::Center) place.y = side.y * way.y;
        return place;
    }
};

class ILayoutCellHandler {
public:
    virtual ~ILayoutCellHandler() = default;
    virtual void RepositionForCell(const LayoutCellInfo& cell) = 0;
};
