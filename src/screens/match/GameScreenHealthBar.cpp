/*
 * Turns a health fraction and a relative maximum into pixel widths and animates the layers of the
 * bar towards them. OnWake must run first, as it records the sizes and places from which later
 * changes are computed. SetValue then compares the wanted width with the one on screen: a longer
 * bar goes through Grow, a loss through TearOff and Swing. The number is counted separately by
 * SetPoints, so a caller has to update both.
 */
#include "screens/match/GameScreenHealthBar.h"

#include "engine/host/Screen.h"
#include "engine/scene/Resources.h"

namespace {
constexpr float DURATION_INCREASE_BAR = 0.4f, DURATION_INCREASE_FILL = 0.4f, DURATION_INCREASE_EXTRA = 0.4f;
constexpr float LOST_HANGS = 0.4f, LOST_FALLS = 0.55f;              // seconds
constexpr float FALL_HEIGHT = 420, FALL_TURN = 55, TORN_EDGE = 14;  // pixels, degrees, pixels
// Outer end of the portrait beside a bar of normal length, in pixels from the centre of the screen. Includes
// a margin.
constexpr float PORTRAIT_ENDS = 735;
constexpr float SWING_SECONDS = 0.5f, SWING_DEGREES = 2.2f;
constexpr float MIN_BAR_WIDTH = 0.01f;  // an element of width 0 takes the width of its image
}  // namespace

REGISTER(GameScreenHealthBar)

void GameScreenHealthBar::OnWake() {
    directionMultiplier = isRightSideBar ? 1.f : -1.f;
    baseBackgroundSize = background->SizeDelta();
    lostPlace = lostRect->AnchoredPosition();
    lostRect->Object().SetActive(false);
}

void GameScreenHealthBar::SetName(const std::string& key) {
    nameLabel->SetKey(key);
}

void GameScreenHealthBar::SetPoints(int points) {
    // Counting resumes from the number on screen: stopped at 80 on the way to 60, it goes from 80
    // to the next goal.
    counting.Kill();
    counting = Tween::To(
        this, DURATION_INCREASE_FILL,
        [this](int shown) {
            shownPoints = shown;
            healthLabel->SetText(std::to_string(shown));
        },
        shownPoints, points);
}

void GameScreenHealthBar::SetValue(float value, float barSize, bool immediately) {
    // Keeps the portrait on screen. With a screen width of 1920 and a base bar of 450, 960 - 735
    // leaves 225 pixels, so the factor may reach 1.5. A barSize of 1.4 gives 1.2, or 540 pixels.
    const float longest = 1 + (Host::ScreenSize().x / 2 - PORTRAIT_ENDS) / baseBarSize.x;
    const float factor = std::clamp(1 + (barSize - 1) / 2, 1.f, longest);
    if (immediately) {
        backRect->SetSizeDelta({factor * baseBarSize.x, baseBarSize.y});
        greenRect->SetSizeDelta(baseBarSize);
        mainRect->SetSizeDelta(baseBarSize);
        return;
    }
    const float before = mainRect->SizeDelta().x;
    const float width = std::max(MIN_BAR_WIDTH, factor * baseBarSize.x * value);
    const bool grows = backRect->SizeDelta().x < factor * baseBarSize.x - 0.5f;
    if (grows) Grow(factor);
    if (width < before - 0.5f) {
        TearOff(width, before);
        Swing();
    }
    const Vector2 size(width, baseBarSize.y);
    Resize(greenRect, size);
    // On a gain, mainRect waits until greenRect has arrived, so that the difference can be seen.
    // On a loss without growth, both shrink at once.
    Resize(mainRect, size).Delay(grows || before < width ? DURATION_INCREASE_EXTRA : 0);
}

TweenHandle GameScreenHealthBar::Resize(const Ref<Element>& rectangle, Vector2 size) {
    return Tween::To(
        this, DURATION_INCREASE_BAR, [rectangle](Vector2 now) { rectangle->SetSizeDelta(now); },
        [rectangle] { return rectangle->SizeDelta(); }, size);
}

// Grows outwards: the inner end stays in place.
void GameScreenHealthBar::Grow(float factor) {
    // From 450 to 540 pixels, this is 90 on the right side and -90 on the left.
    const float distance = directionMultiplier * (factor * baseBarSize.x - backRect->SizeDelta().x);
    Resize(backRect, {factor * baseBarSize.x, baseBarSize.y});
    Resize(background, {factor * baseBackgroundSize.x, baseBackgroundSize.y});
    for (const Ref<Element>& moved : {rectTransformToMove, background}) {
        const Vector2 place = moved->AnchoredPosition();
        Tween::To(
            this, DURATION_INCREASE_BAR, [moved](Vector2 now) { moved->SetAnchoredPosition(now); }, place,
            place + Vector2(distance, 0));
    }
}

void GameScreenHealthBar::TearOff(float from, float to) {
    // A second hit while a piece is still shown extends it: after 450 to 360, a hit down to 270
    // tears off all from 270 to 450. IsPlaying has to be asked before Kill.
    lostEnd = tearing.IsPlaying() ? std::max(lostEnd, to) : to;
    tearing.Kill();
    const float start = std::max(0.f, from - TORN_EDGE);  // begins behind the torn edge of the remaining bar
    lostRect->Object().SetActive(true);
    lostRect->SetSizeDelta({lostEnd - start, baseBarSize.y});
    const Vector2 place = lostPlace - Vector2(directionMultiplier * start, 0);

    constexpr float WHOLE = LOST_HANGS + LOST_FALLS;
    // The value of fallen stays 0 while the piece hangs. After 0.675 of the 0.95 seconds it is
    // 0.5: the piece is 105 pixels down, turned by 27.5 degrees, with an alpha of 0.875. The ease
    // must be linear, as the function does its own timing.
    tearing = Tween::Run(this, WHOLE,
                         [this, place](float t) {
                             const float fallen = std::max(0.f, (t * WHOLE - LOST_HANGS) / LOST_FALLS);
                             lostRect->SetAnchoredPosition(place - Vector2(0, FALL_HEIGHT * fallen * fallen));
                             lostRect->Object().SetLocalAngle(directionMultiplier * FALL_TURN * fallen);
                             lostRect->Get<Image>()->SetAlpha(1 - fallen * fallen * fallen);
                         })
                  .SetEase(Ease::Linear)
                  .OnComplete([this] { lostRect->Object().SetActive(false); });
}

// A hit shakes the plate on its threads.
void GameScreenHealthBar::Swing() {
    // Ends the former swing first, so that two don't set the angle at once.
    swinging.Kill(true);
    swinging = Tween::Punch(
        this, SWING_SECONDS, [this](float angle) { Object().SetLocalAngle(angle); }, SWING_DEGREES, 8);
}
