/*
 * Moves two curtains and a pelmet over the screen and away again. ChangeTransitionScale tweens
 * fadeAmount, SetFadeAmount turns each value into positions, and Finish runs at the end: it
 * switches finalBit, swings the curtains, plans the reopening if asked and calls the waiting
 * callbacks. As fadeAmount is kept between tweens, a reversal starts from where the curtain is.
 */
#include "ui/TransitionPlane.h"

#include "engine/scene/Resources.h"
#include "sound/Sounds.h"

REGISTER(TransitionPlane)

void TransitionPlane::ChangeTransitionScale(bool isTransitionAppear, Action onTransitionScaleFinish,
                                            float duration, bool shouldHideAfterDelay) {
    fade.Kill();
    // A planned reopening has to go as well, or it would open a curtain that this call is
    // shutting.
    opening.Kill();
    // Silent when a partly shut curtain turns back, as only a movement from fully open has the
    // sound.
    if (isTransitionAppear && fadeAmount == 0) Sounds::PlayAudioWithKey("curtain");
    if (onTransitionScaleFinish) whenFinished.push_back(std::move(onTransitionScaleFinish));
    canvasGroup->blocksTouches = true;
    canvasGroup->SetAlpha(1);
    if (isTransitionAppear)
        Object().SetActive(true);
    else
        finalBit->SetActive(false);
    SetFadeAmount(fadeAmount);
    const float wanted = isTransitionAppear ? COVERED : 0;
    duration *= std::abs(wanted - fadeAmount) / COVERED;  // a half-shut curtain needs half the time
    fade = Tween::To(
               this, duration, [this](float amount) { SetFadeAmount(amount); }, fadeAmount, wanted)
               .SetEase(isTransitionAppear ? Ease::OutQuad : Ease::InQuad)
               .RealTime()
               .OnComplete([=, this] { Finish(isTransitionAppear, shouldHideAfterDelay); });
}

void TransitionPlane::Finish(bool isTransitionAppear, bool shouldHideAfterDelay) {
    finalBit->SetActive(isTransitionAppear);
    if (isTransitionAppear) Swing();
    if (isTransitionAppear && shouldHideAfterDelay)
        opening = Tween::Call(this, FILLED_DURATION, [this] {
                      ChangeTransitionScale(false, {}, SCALE_ANIMATION_DURATION, true);
                  }).RealTime();
    if (!isTransitionAppear) Object().SetActive(false);
    // The list is emptied before the calls, so a callback may start another transition: its
    // callback then waits in a fresh list.
    for (const Action& action : std::exchange(whenFinished, {}))
        TryRun("the callback of a screen transition", action);
}

// The hems swing on a little after the curtains have met.
void TransitionPlane::Swing() {
    constexpr float DISTANCE = 8, DURATION = 0.25f;  // pixels, real seconds
    for (const Ref<Element>& curtain : curtains) {
        Tween::KillAllOf(curtain, true);  // complete the last swing first: it changes the width
        const Vector2 size = curtain->SizeDelta();
        Tween::Run(curtain, DURATION,
                   [curtain, size](float t) {
                       // The extra width is 0 at the start, 8 at half time and exactly 0 at the
                       // end, so the curtain gets its old size back.
                       curtain->SetSizeDelta(size + Vector2(DISTANCE * (t < 1 ? std::sin(t * PI) : 0), 0));
                   })
            .SetEase(Ease::Linear)
            .RealTime();
    }
}

// Places the curtains and the pelmet: off screen at 0, shut at COVERED.
void TransitionPlane::SetFadeAmount(float amount) {
    fadeAmount = amount;
    // For example, amount 12.5 gives 0.5: a curtain 1000 wide then stands 525 from its shut place.
    const float away = 1 - amount / COVERED;
    for (std::size_t i = 0; i < curtains.size(); ++i) {
        const float width = curtains[i]->Size().x * 1.05f;  // including its shadow
        curtains[i]->SetAnchoredPosition({away * (i == 0 ? -width : width), 0});
    }
    if (pelmet) pelmet->SetAnchoredPosition({0, away * pelmet->Size().y * 1.2f});
}
