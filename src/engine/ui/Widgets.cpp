/*
 * Decides which touches a widget catches and turns them into presses, clicks and changed values. A
 * touch on a button passes from TouchBegan to TouchEnded or TouchCancelled, all of which change
 * the state through SetPressed; a valid release then leads to Click. LiftNow derives the drawn
 * offset from that state and the time of the release.
 */
#include "engine/ui/Widgets.h"

#include "engine/core/Clock.h"
#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "engine/ui/CanvasKeeper.h"

REGISTER(TouchTarget)

bool TouchTarget::HitTest(Vector2 screen) const {
    const Element* element = Element::Of(Object());
    if (!element || !element->ContainsScreenPoint(screen)) return false;
    Vector2 away = glm::abs(element->FromScreen(screen) - element->LocalRect().Center());
    // Being outside the hole on one axis is enough. With a hole of 0, the whole rectangle catches
    // touches.
    return away.x >= hole.x / 2 || away.y >= hole.y / 2;
}

// ------------------------------------------------------------------------------------------------- buttons

REGISTER(Button)

bool Button::IsInteractable() const {
    if (!interactable || !IsRunning()) return false;
    for (const Ref<CanvasGroup>& group : Object().GetAllAbove<CanvasGroup>())
        if (group->IsEnabled() && !group->interactable) return false;
    return true;
}

void Button::SetPressed(bool pressed) {
    // Events are raised on real changes only, so a cancel after a release does nothing.
    if (pressed == isPressed) return;
    isPressed = pressed;
    if (!pressed) releasedAt = Clock::RealTime();
    (pressed ? OnPress : OnRelease).Raise();
}

void Button::Click() {
    if (!IsInteractable()) return;
    Ref<Button> self = this;
    if (!sound.empty()) OnSound(sound);
    OnAnyClick(*this);
    // Runs before `call` and OnClick, so a Toggle has already flipped when they are reached.
    Clicked();
    bool isCalled = call.empty();
    for (const SceneObject* at = &Object(); at && !isCalled; at = at->Parent().Get())
        for (Component* component : std::vector(at->Components()))
            if (!isCalled) isCalled = component->Type().Call(*component, call);
    if (!isCalled)
        Log::WriteOnce(Log::Level::Error, Format("{}: no parent has a method {}", Object().Path(), call));
    // The handlers above may have destroyed the button.
    if (self) OnClick();
}

void Button::TouchBegan(int, Vector2 screen) {
    pressedAt = screen;
    if (IsInteractable()) SetPressed(true);
}

void Button::TouchEnded(int, Vector2 screen, bool inside) {
    if (!isPressed) return;
    // Decided before SetPressed, because OnRelease handlers run in there and may destroy the
    // button.
    const bool isClick = inside && (!ignoresDrags || Distance(screen, pressedAt) < Input::TAP_DISTANCE);
    Ref<Button> self = this;
    SetPressed(false);
    if (self && isClick) Click();
}

void Button::TouchCancelled(int) {
    SetPressed(false);
}

void Button::OnDisable() {
    SetPressed(false);
}

Button::Lift Button::LiftNow() const {
    constexpr float SECONDS = 0.12f, OVERSHOOT = 2, HOVER = 2;  // OVERSHOOT, HOVER: pixels
    Ref<Image> image = Get<Image>();
    const float sink = image ? image->PressDepth() : 0;
    if (sink == 0) return {};
    if (isPressed) return {0, -sink, true};
    Lift lift;
    if (CanvasKeeper::Hovered() == this && IsInteractable()) lift.piece = lift.content = HOVER;
    const float t = releasedAt < 0 ? 1 : float(Clock::RealTime() - releasedAt) / SECONDS;
    if (t >= 1) return lift;
    // After a release, the button rises and overshoots its place in two thirds of the time, then settles.
    const float rise = std::min(1.f, t * 1.5f), rest = std::max(0.f, t * 3 - 2);
    // With a sink of 6, this goes from -6 at t = 0 over -2 at 1/3 to 2 at 2/3, and back to 0 at 1.
    // The image itself stays at 0 until `face` is positive.
    const float face = Lerp(-sink, OVERSHOOT, rise) - OVERSHOOT * rest;
    return {std::max(0.f, face), face, face < -sink / 2};
}

REGISTER(Toggle)

void Toggle::SetOn(bool on) {
    if (on == isOn) return;
    isOn = on;
    OnChanged(on);
}

REGISTER(Slider)

void Slider::SetValue(float newValue) {
    value = std::clamp(newValue, 0.f, 1.f);
    if (fillRect) fillRect->SetAnchors(fillRect->AnchorMin(), {value, fillRect->AnchorMax().y});
    if (handleRect)
        handleRect->SetAnchors({value, handleRect->AnchorMin().y}, {value, handleRect->AnchorMax().y});
}
