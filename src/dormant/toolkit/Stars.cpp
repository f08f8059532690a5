/*
 * Builds the pop-in animations of stars and rewards from scale and alpha tweens. Init makes the
 * images transparent, and StartAppearingAnimation then returns a sequence from PopIn that raises
 * their alpha again, so Init has to come first. The caller gets the sequence and can add to it.
 */
#include "dormant/toolkit/Stars.h"

#include "engine/scene/Resources.h"

REGISTER(Star)
REGISTER(RewardAnimationItem)

namespace {
constexpr float BOUNCE_IN = 0.3f, BOUNCE_OUT = 0.1f;  // seconds

TweenHandle Scale(const Ref<Image>& image, float seconds, float from, float to) {
    return Tween::To(
        image, seconds, [image](float scale) { image->Object().SetLocalScale(scale); }, from, to);
}
template <class T>
TweenHandle FadeIn(const Ref<T>& graphic) {
    return Tween::To(graphic, BOUNCE_IN, [graphic](float alpha) { graphic->SetAlpha(alpha); }, 0.f, 1.f);
}

// Fades images in while they shrink from twice their size, with a small overshoot.
TweenSequence PopIn(const Tween::Owner& owner, const std::vector<Ref<Image>>& images) {
    TweenSequence sequence(owner);
    // The first image's tween is appended and the others join it, so that they run side by side;
    // the list mustn't be empty. Both steps take 0.3 + 0.1 = 0.4 seconds.
    sequence.Append(Scale(images.front(), BOUNCE_IN, 2, 0.7f));
    for (const Ref<Image>& image : images) {
        if (image != images.front()) sequence.Join(Scale(image, BOUNCE_IN, 2, 0.7f));
        sequence.Join(FadeIn(image));
    }
    sequence.Append(Scale(images.front(), BOUNCE_OUT, 0.7f, 1));
    for (const Ref<Image>& image : images)
        if (image != images.front()) sequence.Join(Scale(image, BOUNCE_OUT, 0.7f, 1));
    return sequence;
}
}  // namespace

void Star::OnEnable() {
    Subscribe(button->OnClick, &Star::Button_OnClick);
}
void Star::Init() {
    activeState->SetAlpha(0);
    inactiveState->SetAlpha(0);
}
void Star::SetActive(bool isActive) {
    activeState->Object().SetActive(isActive);
    inactiveState->Object().SetActive(!isActive);
}
TweenSequence Star::StartAppearingAnimation() {
    return PopIn(this, {activeState, inactiveState});
}

void RewardAnimationItem::Init(const std::string& rewardValue) {
    rewardLabel->SetAlpha(0);
    thankYouLabel->SetAlpha(0);
    gemSprite->SetAlpha(0);
    rewardLabel->SetText(rewardValue);
}
TweenSequence RewardAnimationItem::StartAppearingAnimation() {
    return PopIn(this, {gemSprite}).Append(FadeIn(rewardLabel));
}
void RewardAnimationItem::ShowThankYou() {
    rewardLabel->Object().SetActive(false);
    gemSprite->Object().SetActive(false);
    thankYouLabel->Object().SetActive(true);
}
