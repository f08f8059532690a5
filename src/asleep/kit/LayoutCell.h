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
};

class ILayoutCellHandler {
public:
    virtual ~ILayoutCellHandler() = default;
    virtual void RepositionForCell(const LayoutCellInfo& cell) = 0;
};
