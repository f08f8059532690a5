#pragma once
// A plate that shows one of several options. Pressed, it lays all of them out, each a button of its name.

#include "engine/ui/Widgets.h"

class OptionSelector : public Component {
public:
    FIELDS(OptionSelector, Component, label)
    Event<> OnChanged;  // by a press

    void SetOptions(std::vector<std::string> newOptions, int chosen = 0);
    void Choose(int newIndex);
    int Index() const { return index; }
    const std::string& Text() const;  // of the chosen one

    void OnEnable() override;

private:
    void Open();

    Ref<Label> label;
    std::vector<std::string> options;
    int index = 0;
    Ref<SceneObject> list;  // while it is open
};
