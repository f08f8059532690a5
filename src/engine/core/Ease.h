#pragma once
// The named easings.

#include "engine/core/Enum.h"

ENUM(Ease, Linear = 0, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InQuart, OutQuart, InOutQuart, InBack, OutBack, InOutBack, InBounce, OutBounce, InElastic, OutElastic,
     InFlash)

float Eased(Ease ease, float t);  // t and the answer run from 0 to 1; backs and elastics go beyond
