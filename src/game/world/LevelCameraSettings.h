#pragma once
// How the camera behaves on a level, and spans of the world from left to right.

#include "engine/core/Class.h"
#include "engine/core/Math.h"

struct DimensionBounds {
    float min = 0, max = 0;
    bool Contains(float value) const { return value >= min && value <= max; }
    RECORD(DimensionBounds, min, max)
};

struct LevelCameraSettings {
    float size = 1;         // scale of the turn view
    bool isMoving = false;  // the camera moves and follows at all
    float minScale = 1, maxScale = 2;
    float minY = 300, maxY = 1800, maxInitialY = 700, minX = -1500, maxX = 1500;
    Vector2 characterOffset{0, 230};  // added when a fighter is framed
    float minOrthographicSize = 540, maxOrthographicSize = 1080;
    float minOrthoGraphicSizeFatality = 430, minOrthoGraphicSizeResults = 430;
    RECORD(LevelCameraSettings, size, isMoving, minScale, maxScale, minY, maxY, maxInitialY, minX, maxX,
           characterOffset, minOrthographicSize, maxOrthographicSize, minOrthoGraphicSizeFatality,
           minOrthoGraphicSizeResults)
};
