#pragma once
// Camera settings of a level; and DimensionBounds, a range of x in the world.

#include "engine/core/Class.h"
#include "engine/core/Math.h"

struct DimensionBounds {
    float min = 0, max = 0;
    bool Contains(float value) const { return value >= min && value <= max; }
    RECORD(DimensionBounds, min, max)
};

struct LevelCameraSettings {
    float size = 1;         // scale in a normal turn
    bool isMoving = false;  // if false, the camera stands still
    float minScale = 1, maxScale = 2;
    float minY = 300, maxY = 1800, maxInitialY = 700, minX = -1500, maxX = 1500;
    Vector2 characterOffset{0, 230};  // from a fighter's place to the camera's
    float minOrthographicSize = 540, maxOrthographicSize = 1080;
    float minOrthoGraphicSizeFatality = 430, minOrthoGraphicSizeResults = 430;
    RECORD(LevelCameraSettings, size, isMoving, minScale, maxScale, minY, maxY, maxInitialY, minX, maxX,
           characterOffset, minOrthographicSize, maxOrthographicSize, minOrthoGraphicSizeFatality,
           minOrthoGraphicSizeResults)
};
