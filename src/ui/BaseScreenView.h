#pragma once
// Base of screens, popups and of what is used again on several of them: counters, cards, buttons.

#include "engine/ui/Widgets.h"
#include "ui/ManagerLinks.h"

class BaseScreenView : public Component, protected ManagerLinks {
public:
    FIELDS(BaseScreenView, Component)
protected:
    // Asks the player to sit through a video. Done only if he did, and he is told when there is none.
    void ForVideo(std::function<void()> reward);
};

class BaseOneButtonView : public BaseScreenView {
public:
    FIELDS(BaseOneButtonView, BaseScreenView, button)
    void OnEnable() override;

protected:
    virtual void OnClick() = 0;
    Ref<Button> button;
};
