/*
 * Makes a held button click repeatedly and switches another between its active and inactive looks.
 */
#include "ui/toolkit/Buttons.h"

#include "engine/core/Clock.h"
#include "engine/scene/Resources.h"

REGISTER(RepeatButton)
REGISTER(ActiveButton)

void RepeatButton::OnFrame() {
    constexpr float BEFORE = 0.4f, APART = 0.1f;  // seconds until the first repeat, and between repeats
    heldSeconds = IsPressed() ? heldSeconds + Clock::UnscaledDeltaTime() : 0;
    // The limit grows with each repeat: clicks come at 0.4, 0.5 and 0.6 seconds, at most one per
    // frame.
    if (heldSeconds < BEFORE + APART * float(repeats)) return;
    ++repeats;
    Click();
}

void RepeatButton::TouchEnded(int finger, Vector2 screen, bool inside) {
    const bool hasRepeated = std::exchange(repeats, 0) > 0;
    // After repeats, the release is passed on as outside, so it adds no click.
    Button::TouchEnded(finger, screen, inside && !hasRepeated);
}

void ActiveButton::UpdateButton(bool isUnlocked) {
    backgroundImage->SetPiece(isUnlocked ? activeSprite : inactiveSprite);
    button->SetEnabled(isUnlocked);
    mainText->SetInks(isUnlocked ? activeOutlineMaterial : inactiveOutlineMaterial);
}
