#pragma once
// Base class of screens, popups, and parts that several of them use: counters, cards, buttons.

#include "engine/ui/Widgets.h"
#include "ui/ManagerLinks.h"

class BaseScreenView : public Component, protected ManagerLinks {
public:
    FIELDS(BaseScreenView, Component)
protected:
    // Shows a rewarded video. Calls reward only if the video was watched to its end. If no video is
    // available, the player is told so.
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
