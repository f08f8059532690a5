#pragma once
// Base of screens, popups and of what is used again on several of them: counters, cards, buttons.

#include "engine/ui/Widgets.h"
#include "ui/ManagerLinks.h"

class BaseScreenView : public Component, protected ManagerLinks {
public:
    FIELDS(BaseScreenView, Component)
    void OnDisable() override;  // overrides call it

protected:
    // For as long as it is shown: call it in OnEnable.
    //     Hear(AudioManager::OnMusicEnabled, [this](bool isOn) { ShowSwitches(); });
    template <class... Args, class Handler>
    void Hear(Event<Args...>& event, Handler handler) {
        heard.push_back(event.Connect(Ref<const Referable>(this), std::move(handler)));
    }

private:
    std::vector<Connection> heard;
};

class BaseOneButtonView : public BaseScreenView {
public:
    FIELDS(BaseOneButtonView, BaseScreenView, button)
    void OnEnable() override;

protected:
    virtual void OnClick() = 0;
    Ref<Button> button;
};
