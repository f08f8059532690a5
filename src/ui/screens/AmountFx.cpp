/*
 * Shows a number that pops up, flies to targetPosition and fades out on the way. Show resets
 * everything through Hide and then starts three tweens in Move; the one for the position hides the
 * effect when it ends.
 */
#include "ui/screens/AmountFx.h"

#include "engine/scene/Resources.h"

void AmountFx::Describe(Class<AmountFx>& c) {
    c.Extends<Component>();
    c.Field("root", &AmountFx::root);
    c.Field("textView", &AmountFx::textView);
    c.Field("duration", &AmountFx::duration);
    c.Field("ease", &AmountFx::ease);
    c.Field("targetPosition", &AmountFx::targetPosition);
    c.Field("fadeRenderers", &AmountFx::fadeRenderers);
    c.Field("fadeTMP", &AmountFx::fadeTMP);
    c.Field("icon", &AmountFx::icon);
}
REGISTER(AmountFx)

void AmountFx::Show(int value, bool showIcon) {
    // Stops an earlier flight, whose end would otherwise hide the new number. Hide must come
    // before the activations below, as it switches root and icon off.
    Tween::KillAllOf(this);
    Hide();
    if (icon) icon->SetActive(showIcon);
    root->SetActive(true);
    textView->SetText(std::to_string(value));
    Move();
}

void AmountFx::Move() {
    constexpr float POP = 0.28f, FIRST_SCALE = 0.3f;
    // The pop never outlasts the flight: with a duration of 0.2 it takes 0.2 seconds instead of
    // 0.28.
    Tween::To(
        this, std::min(POP, duration), [this](float scale) { root->SetLocalScale(scale); }, FIRST_SCALE, 1.f)
        .SetEase(Ease::OutBack);
    Tween::To(
        this, duration, [this](Vector3 place) { root->SetLocalPosition(glm::round(place)); }, Vector3(0),
        targetPosition)
        .SetEase(ease)
        .OnComplete([this] { Hide(); });
    Tween::To(
        this, duration, [this](float alpha) { SetAlpha(alpha); }, 1.f, 0.f)
        .SetEase(ease);
}

void AmountFx::Hide() {
    // Full opacity is restored while hiding, since the fade leaves it near 0.
    SetAlpha(1);
    root->SetLocalPosition(Vector3(0));
    root->SetActive(false);
    if (icon) icon->SetActive(false);
}

void AmountFx::SetAlpha(float alpha) {
    for (const Ref<Image>& image : fadeRenderers) image->SetAlpha(alpha);
    for (const Ref<Label>& text : fadeTMP) text->SetAlpha(alpha);
}
