#pragma once
// The health of one team: a plate that hangs from above, with the portrait at its outer end. What is lost
// stays rose for a moment, tears off and falls; what is gained runs ahead in gold.

#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"

class GameScreenHealthBar : public Component {
public:
    FIELDS(GameScreenHealthBar, Component, backRect, greenRect, mainRect, lostRect, background,
           rectTransformToMove, nameLabel, healthLabel, baseBarSize, isRightSideBar)

    // The share that is left, and the team's strength measured by what it began with: above 1 the bar grows
    // outwards, by half of that.
    void SetValue(float value, float barSize, bool immediately);
    void SetPoints(int points);            // the number on the bar
    void SetName(const std::string& key);  // over it

    void OnWake() override;

private:
    void Grow(float factor);
    void TearOff(float from, float to);
    void Swing();
    TweenHandle Resize(const Ref<Element>& rectangle, Vector2 size);

    Ref<Element> backRect, greenRect, mainRect, lostRect, background, rectTransformToMove;
    Ref<Label> nameLabel, healthLabel;
    Vector2 baseBarSize{450, 60};
    bool isRightSideBar = false;

    Vector2 baseBackgroundSize{0}, lostPlace{0};
    float directionMultiplier = 1;
    float lostEnd = 0;  // how far what was lost reaches while it still hangs there
    int shownPoints = 0;
    TweenHandle tearing, counting, swinging;
};
