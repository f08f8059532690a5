#pragma once
// The prompter's hand. It nods at what is meant, or shows a pull: from where it begins to its own place.

#include "engine/ui/Element.h"

class PointingHand : public DrawnAside {
public:
    FIELDS(PointingHand, DrawnAside, pullFrom)
    Vector2 Shift() const override;

private:
    Vector2 pullFrom{0};  // from its place; 0: it nods
};
