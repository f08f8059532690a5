/*
 * Animates a popup's panel in and out and controls when it takes input. Show starts the entrance
 * and activates the object; Hide blocks input, starts the exit and collects callbacks until Finish
 * runs them and destroys the object. Move drives both directions with two tweens, one for
 * transparency and one for the panel, which either scales or drops in from above.
 */
#include "ui/BaseKestrevPopup.h"

#include "engine/host/Host.h"
#include "engine/scene/Resources.h"
#include "ui/PopupManager.h"

namespace {
constexpr float ANIMATION_DURATION = 0.3f, CALLBACK_DELAY = 0.31f;  // real seconds
// The popup fades only while its panel is out of view or small, as paper mustn't look transparent.
constexpr float FADE_IN = 0.1f, FADE_OUT = 0.15f;

// The panel hangs on threads: it falls a little too far, then swings to rest.
constexpr float OVERSHOOT = 18, SWING = 1.5f, REST_DURATION = 0.4f, THREADS = 900;  // px, degrees, s, px
}  // namespace

REGISTER(BaseKestrevPopup)

// ---------------------------------------------------------------------------------------------- life cycle

void BaseKestrevPopup::OnWake() {
    rectTransform = Get<Element>();
    restingPlace = popupTransform->AnchoredPosition();
    if (!backgroundCloseButton) return;
    backgroundCloseButton->ignoresDrags = true;   // players may try to aim although a popup has opened
    popupTransform->Object().Add<TouchTarget>();  // without this, a tap on the panel would close the popup
}

void BaseKestrevPopup::OnEnable() {
    Subscribe(PopupManager::OnBackKey, &BaseKestrevPopup::OnAndroidBackButtonClicked);
    if (backgroundCloseButton)
        Subscribe(backgroundCloseButton->OnClick, [this] {
            // For a hanging panel, move also covers the swing, so background taps are ignored for
            // 0.7 s, not just for the 0.3 s of the fall.
            if (!move.IsPlaying()) OnAndroidBackButtonClicked();  // a double tap must not open and close it
        });
    if (buttonDelay == 0) return;
    mainCanvasGroup->interactable = false;
    // Hide may come before the delay ends; the check of isHiding keeps a closing popup from taking
    // input again.
    Tween::Call(this, buttonDelay, [this] { mainCanvasGroup->interactable = !isHiding; }).RealTime();
}

void BaseKestrevPopup::ResetRect() {
    Object().SetLocalScale(1);
    Object().SetLocalPosition(Vector3(0));
    rectTransform->SetOffsets(Vector2(0), Vector2(0));
}

bool BaseKestrevPopup::IsActivePopup() const {
    // Also false during the button delay and while hiding, as both switch interactable off.
    return popupManager->ActivePopup() == this && mainCanvasGroup->interactable;
}

// ------------------------------------------------------------------------------------- showing and hiding

void BaseKestrevPopup::Show(Action onFinished, bool immediately, float) {
    // Tweens left from an earlier call would go on writing the alpha and the panel's place or
    // scale.
    fade.Kill();
    move.Kill();
    popupTransform->Object().SetLocalScale(1);
    mainCanvasGroup->SetAlpha(immediately ? 1 : 0);
    if (!immediately) Move(true);
    Object().SetActive(true);
    if (!onFinished) return;
    if (immediately) return onFinished();
    // Runs once the fall or the scaling is over, while a hanging panel may still be swinging.
    Tween::Call({}, CALLBACK_DELAY, std::move(onFinished)).RealTime();
}

void BaseKestrevPopup::Hide(Action onFinished, bool immediately) {
    // Queued even if the popup is already hiding: a second call adds its callback but doesn't
    // restart the exit.
    if (onFinished) whenHidden.push_back(std::move(onFinished));
    if (!std::exchange(isHiding, true)) {
        mainCanvasGroup->interactable = false;
        OnPopupHide(this);
        if (!immediately) {
            Move(false);
            Ref<BaseKestrevPopup> self = this;
            Tween::Call({}, CALLBACK_DELAY, [self] {
                // An immediate Hide may have destroyed the popup in the meantime.
                if (self) self->Finish();
            }).RealTime();
        }
    }
    if (immediately) Finish();
}

void BaseKestrevPopup::Finish() {
    // Taken before the callbacks, since one of them may destroy this popup.
    Ref<SceneObject> object = &Object();
    // Emptying the list first keeps a callback that calls Hide again from changing the list during
    // the loop, or from running these actions twice.
    for (const Action& action : std::exchange(whenHidden, {}))
        TryRun("the callback of a closed popup", action);
    Scene::Destroy(object);
}

void BaseKestrevPopup::Move(bool appears) {
    CanvasGroup* group = mainCanvasGroup.Get();
    // On the way out the fade waits 0.3 - 0.15 = 0.15 s, so it ends together with the movement.
    fade = Tween::To(
               this, appears ? FADE_IN : FADE_OUT, [group](float alpha) { group->SetAlpha(alpha); },
               group->Alpha(), appears ? 1.f : 0.f)
               .Delay(appears ? 0 : ANIMATION_DURATION - FADE_OUT)
               .RealTime();
    SceneObject* panelObject = &popupTransform->Object();
    if (needScale) {
        if (appears) panelObject->SetLocalScale(0);
        move =
            Tween::To(
                this, ANIMATION_DURATION, [panelObject](Vector3 scale) { panelObject->SetLocalScale(scale); },
                panelObject->LocalScale(), Vector3(appears ? 1 : 0))
                .RealTime();
        return;
    }
    // Measured from the resting place: a screen 1920 px high and a panel of 800 px give 960 + 800
    // = 1760 px.
    const float above = Host::ScreenSize().y / 2 + popupTransform->Size().y;
    // The sideways shift follows the angle, as on threads 900 px long: 1.5 degrees is about 0.026
    // radians, or 24 px.
    auto hang = [this, panelObject](float height, float angle) {
        popupTransform->SetAnchoredPosition(restingPlace + Vector2(ToRadians(angle) * THREADS, height));
        panelObject->SetLocalAngle(angle);
    };
    if (!appears) {
        move = Tween::Run(this, ANIMATION_DURATION, [=](float t) { hang(above * t, 0); });
        move.SetEase(Ease::InQuad).RealTime();
        return;
    }
    constexpr float WHOLE = ANIMATION_DURATION + REST_DURATION;
    // The fall fills the first 0.3 of 0.7 s, up to t = 0.43. It ends 18 px too low, just where the
    // swing begins (rested = 0, left = 1). At rested = 0.25, left is 0.56, so the panel is 7 px
    // low and tilted by 0.84 degrees; at 1 both are 0.
    move = Tween::Run(this, WHOLE, [=](float t) {
        const float fallen = t * WHOLE / ANIMATION_DURATION;
        const float rested = (t * WHOLE - ANIMATION_DURATION) / REST_DURATION;
        if (fallen < 1) return hang(Lerp(above, -OVERSHOOT, Eased(Ease::InOutSine, fallen)), 0);
        const float left = (1 - rested) * (1 - rested);
        hang(-OVERSHOOT * left * std::cos(rested * PI), SWING * left * std::sin(rested * 2 * PI));
    });
    // Linear, because the two phases are cut out of t by time and shape their own motion.
    move.SetEase(Ease::Linear).RealTime();
}
