#pragma once
// One team's health bar: a plate that hangs from above, with the portrait at its outer end. Lost health stays
// pink for a moment, then tears off and falls; gained health is shown in gold first.

#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"

class GameScreenHealthBar : public Component {
public:
    FIELDS(GameScreenHealthBar, Component, backRect, greenRect, mainRect, lostRect, background,
           rectTransformToMove, nameLabel, healthLabel, baseBarSize, isRightSideBar)

    // value: fraction of the team's maximum health. barSize: that maximum, relative to the initial one; above
    // 1, the bar grows outwards by half of the difference.
    void SetValue(float value, float barSize, bool immediately);
    void SetPoints(int points);            // the number on the bar
    void SetName(const std::string& key);  // above the bar; localisation key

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
    float lostEnd = 0;  // pixels; where the lost part ends while it is still shown
    int shownPoints = 0;
    TweenHandle tearing, counting, swinging;
};
