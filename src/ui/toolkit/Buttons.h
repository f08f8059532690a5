#pragma once
// A button that repeats while it is held, and one that can look inactive.

#include "engine/ui/Widgets.h"

// For paging: clicks repeatedly while it is held.
class RepeatButton : public Button {
public:
    FIELDS(RepeatButton, Button)
    void OnFrame() override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;

private:
    float heldSeconds = 0;
    int repeats = 0;  // clicks since it was pressed
};

class ActiveButton : public Component {
public:
    FIELDS(ActiveButton, Component, button, backgroundImage, mainText, activeSprite, inactiveSprite,
           activeOutlineMaterial, inactiveOutlineMaterial)
    Ref<::Button> Button() const { return button; }
    void UpdateButton(bool isUnlocked);  // a locked button looks inactive and can't be pressed

private:
    Ref<::Button> button;
    Ref<Image> backgroundImage;
    Ref<Label> mainText;
    std::string activeSprite, inactiveSprite;
    TextStyle activeOutlineMaterial, inactiveOutlineMaterial;
};
