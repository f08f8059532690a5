/*
 * Animates elements as they arrive or leave. Drops use a temporary DropAnimation component that
 * shifts only where the element is drawn, while growing, shrinking and stamping tween its scale
 * through Scale. Play goes through the direct children of a screen and gives each matching one a
 * later start than the one before.
 */
#include "ui/toolkit/Entrance.h"

#include "engine/core/Clock.h"
#include "engine/core/Curve.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"

namespace {

constexpr float STAGGER_SECONDS = 0.05f, FALL = 0.3f, REST = 0.4f;   // real seconds
constexpr float DROP_DISTANCE = 280, DROP_OVERSHOOT = 18, SWAY = 7;  // pixels

// Lets its element fall into place, then removes itself.
class DropAnimation : public DrawOffset {
public:
    static void Describe(Class<DropAnimation>& c) { c.Extends<DrawOffset>(); }
    double start = 0;
    bool fromBelow = false;

    Vector2 Shift() const override {
        // Negative until the start time comes; the element then waits at the full distance of 280.
        const float t = float(Clock::RealTime() - start);
        const float rested = std::clamp((t - FALL) / REST, 0.f, 1.f), left = (1 - rested) * (1 - rested);
        // A damped swing: -18 when the fall ends, 0 at half of REST, then slightly above and 0 at
        // the end. The fall below ends at -18 too, so the two parts join without a jump.
        float height = -DROP_OVERSHOOT * left * std::cos(rested * PI);
        if (t < FALL)
            height = Lerp(DROP_DISTANCE, -DROP_OVERSHOOT, Eased(Ease::InOutSine, std::max(0.f, t / FALL)));
        // Swings once to each side while settling. What rises from below doesn't sway.
        const float aside = t < FALL || fromBelow ? 0 : SWAY * left * std::sin(rested * 2 * PI);
        return {aside, fromBelow ? -height : height};
    }
    void OnFrame() override {
        // By now the shift is 0, so removing the component doesn't move the element.
        if (Clock::RealTime() > start + FALL + REST) Scene::Destroy(Ref<Component>(this));
    }
};

void AddDropAnimation(SceneObject& object, float after, bool fromBelow) {
    Ref<DropAnimation> arrival = object.Add<DropAnimation>();
    arrival->start = Clock::RealTime() + after;
    arrival->fromBelow = fromBelow;
}

}  // namespace

void Entrance::DropIn(SceneObject& object) {
    AddDropAnimation(object, 0, false);
}

// Stops a scale animation that is still running, as players may press a button while it grows.
static void Scale(SceneObject& object, float from, float to, float seconds, Ease ease) {
    const Ref<Element> element = object.Get<Element>();
    // Works because the tween below is started on the same element; otherwise two tweens would
    // fight over the scale.
    Tween::KillAllOf(element);
    Tween::To(
        element, seconds, [scaled = &object](float scale) { scaled->SetLocalScale(scale); }, from, to)
        .SetEase(ease)
        .RealTime();
}

void Entrance::Grow(SceneObject& object, float seconds) {
    Scale(object, 0, 1, seconds, Ease::OutBack);
}

void Entrance::Shrink(SceneObject& object) {
    constexpr float SECONDS = 0.2f;
    // Starts from the present scale, so an element that is still growing shrinks without a jump.
    Scale(object, object.LocalScale().x, 0, SECONDS, Ease::OutQuad);
}

void Entrance::StampIn(SceneObject& object) {
    constexpr float SECONDS = 0.16f, NEAR = 2.6f;  // seconds, times its size
    // The present scale is taken as the final one: an element at 1 starts at 2.6 and lands at 1.
    const float size = object.LocalScale().x;
    object.SetActive(true);
    Scale(object, NEAR * size, size, SECONDS, Ease::InQuad);
}

void Entrance::Play(const SceneObject& screen, float after) {
    SceneObject* mainButton = nullptr;
    for (SceneObject* child : screen.Children()) {
        const Element* element = Element::Of(*child);
        Ref<Image> image = child->Get<Image>();
        if (!element || !image || !child->IsActive()) continue;
        const std::string& piece = image->Piece();
        // The main button only is noted here, as its delay must follow all others wherever it
        // stands among the children. Ribbons and plates count only if anchored to the top edge; a
        // popup counts anywhere.
        if (piece == "button_large_fire")
            mainButton = child;
        else if (piece == "popup" ||
                 (element->AnchorMin().y == 1 &&
                  (piece.starts_with("ribbon_") || piece == "plate_slate" || piece == "plate_pointed"))) {
            AddDropAnimation(*child, after, false);
            after += STAGGER_SECONDS;
        }
    }
    // With after at 0.2 and two panels, these start at 0.2 and 0.25 and the button at 0.3.
    if (mainButton) AddDropAnimation(*mainButton, after, true);
}
