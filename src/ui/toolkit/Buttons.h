#pragma once
// A button that acts while it is held, and one that can look as if it were out of use.

#include "engine/ui/Widgets.h"

// For leafing through many: while it is held, it is pressed again and again.
class LeafButton : public Button {
public:
    FIELDS(LeafButton, Button)
    void OnFrame() override;
    void TouchEnded(int finger, Vector2 screen, bool inside) override;

private:
    float heldSeconds = 0;
    int leaves = 0;  // turned since it is held
};

class ActiveButton : public Component {
public:
    FIELDS(ActiveButton, Component, button, backgroundImage, mainText, activeSprite, inactiveSprite,
           activeOutlineMaterial, inactiveOutlineMaterial)
    Ref<::Button> Button() const { return button; }
    void UpdateButton(bool isUnlocked);  // locked, it is seen but doesn't answer

private:
    Ref<::Button> button;
    Ref<Image> backgroundImage;
    Ref<Label> mainText;
    std::string activeSprite, inactiveSprite;
    TextStyle activeOutlineMaterial, inactiveOutlineMaterial;
};
