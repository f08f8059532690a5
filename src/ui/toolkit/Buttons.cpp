#include "ui/toolkit/Buttons.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"

REGISTER(LeafButton)
REGISTER(ActiveButton)

void LeafButton::OnFrame() {
    constexpr float BEFORE = 0.4f, APART = 0.1f;  // seconds until the first repeat, and between repeats
    heldSeconds = IsPressed() ? heldSeconds + Clock::UnscaledDeltaTime() : 0;
    if (heldSeconds < BEFORE + APART * float(leaves)) return;
    ++leaves;
    Click();
}

void LeafButton::TouchEnded(int finger, Vector2 screen, bool inside) {
    const bool hasLeafed = std::exchange(leaves, 0) > 0;
    Button::TouchEnded(finger, screen, inside && !hasLeafed);
}

void ActiveButton::UpdateButton(bool isUnlocked) {
    backgroundImage->SetPiece(isUnlocked ? activeSprite : inactiveSprite);
    button->SetEnabled(isUnlocked);
    mainText->SetInks(isUnlocked ? activeOutlineMaterial : inactiveOutlineMaterial);
}
