#pragma once
// A button that shows the chosen option. A press opens a list of all options. Each row of the list is an
// object named after its option, so that scripts can press it.

#include "engine/ui/Widgets.h"

class OptionSelector : public Component {
public:
    FIELDS(OptionSelector, Component, label)
    Event<> OnChanged;  // called when an option is pressed, not by Choose()

    void SetOptions(std::vector<std::string> newOptions, int chosen = 0);
    void Choose(int newIndex);
    int Index() const { return index; }
    const std::string& Text() const;  // the chosen option; empty if there is none

    void OnEnable() override;

private:
    void Open();

    Ref<Label> label;
    std::vector<std::string> options;
    int index = 0;
    Ref<SceneObject> list;  // the open list; null while it is closed
};
