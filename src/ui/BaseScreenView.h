#pragma once
// Bases of what is used again on several screens: counters, cards, buttons.

#include "engine/ui/Widgets.h"
#include "ui/ManagerLinks.h"

// Hooks its events up while it is enabled. Overrides call their base first.
class BaseScreenView : public Component, protected ManagerLinks {
public:
    FIELDS(BaseScreenView, Component)
    void OnEnable() override { Register(); }
    void OnDisable() override { Unregister(); }

protected:
    virtual void Register() = 0;
    virtual void Unregister() = 0;
};

class BaseOneButtonView : public BaseScreenView {
public:
    FIELDS(BaseOneButtonView, BaseScreenView, button)

protected:
    void Register() override;
    void Unregister() override;
    virtual void OnClick() = 0;
    Ref<Button> button;
};
