#pragma once
// Easing functions.

#include "engine/core/Enum.h"

ENUM(Ease, Linear = 0, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
     InQuart, OutQuart, InOutQuart, InBack, OutBack, InOutBack, InBounce, OutBounce, InElastic, OutElastic,
     InFlash)

float Eased(Ease ease, float t);  // maps 0..1 to 0..1; Back and Elastic overshoot
