#pragma once
// Elements that pop in: a star to tap, and a line that shows a reward.

#include "engine/tween/Tween.h"
#include "engine/ui/Widgets.h"

class Star : public Component {
public:
    FIELDS(Star, Component, index, button, activeState, inactiveState)
    Event<int> OnClick;  // with the star's index

    void Init();  // makes the star invisible until StartAppearingAnimation
    int Index() const { return index; }
    void SetActive(bool isActive);
    TweenSequence StartAppearingAnimation();

    void OnEnable() override;

private:
    void Button_OnClick() { OnClick(index); }

    int index = 0;
    Ref<Button> button;
    Ref<Image> activeState, inactiveState;
};

class RewardAnimationItem : public Component {
public:
    FIELDS(RewardAnimationItem, Component, rewardLabel, thankYouLabel, gemSprite)
    void Init(const std::string& rewardValue);
    TweenSequence StartAppearingAnimation();
    void ShowThankYou();

private:
    Ref<Label> rewardLabel, thankYouLabel;
    Ref<Image> gemSprite;
};
