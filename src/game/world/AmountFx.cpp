#include "game/world/AmountFx.h"

#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "engine/scene/Resources.h"

REGISTER(AmountFx)

namespace {

// Scale at which the number is readable, however far the camera has zoomed out.
float ReadableSize() {
    const Ref<Camera> camera = Camera::Main();
    return camera ? std::max(1.f, camera->OrthographicSize() / (Host::ScreenSize().y / 2)) : 1;
}

// Greatest y at which the label's icon isn't hidden by the HUD at the top.
float Ceiling() {
    constexpr float BARS = 0.17f;  // height of the HUD at the top, as a fraction of the view
    constexpr float TOP = 63;      // from the label's position to the top of its icon, in units
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return INFINITE;
    const Rect seen = camera->VisibleArea();
    return seen.max.y - BARS * seen.Size().y - TOP * ReadableSize();
}

}  // namespace

void AmountFx::Show(int value, bool showIcon) {
    Hide();
    if (icon) icon->SetActive(showIcon);
    root->SetActive(true);
    textView->SetText(std::to_string(value));
    shownAt = Clock::GameTime();
    Move();
}

bool AmountFx::CountUp(int value, bool showIcon) {
    constexpr float WELL_SEEN = 0.75f, SWELL = 1.35f;  // fraction of the label's duration; initial scale
    if (!root->IsActive() || Clock::GameTime() > shownAt + WELL_SEEN * duration) return false;
    if (icon) icon->SetActive(showIcon);
    textView->SetText(std::to_string(value));
    Pop(SWELL, 0);
    return true;
}

Vector3 AmountFx::FindFreePosition(const Ref<SceneObject>& parent, Vector3 wanted) {
    constexpr Vector2 LABEL_SIZE{140, 78};
    constexpr Vector2 STEPS[] = {{0, 0},     {0.9f, 0.5f}, {-0.9f, 0.5f}, {0, 1}, {1.8f, 0},
                                 {-1.8f, 0}, {0.9f, 1.5f}, {-0.9f, 1.5f}, {0, -1}};
    const Vector2 size = LABEL_SIZE * ReadableSize();
    // For a fighter near the edge of the view, the label moves inside.
    constexpr float ROOM = 0.65f;  // distance from the edge in label widths, with room for the icon
    const Ref<Camera> camera = Camera::Main();
    const Rect seen = camera ? camera->VisibleArea() : Rect::Nothing();
    if (wanted.x > seen.min.x - size.x && wanted.x < seen.max.x + size.x)
        wanted.x = std::clamp(wanted.x, seen.min.x + ROOM * size.x, seen.max.x - ROOM * size.x);
    const float ceiling = Ceiling();
    wanted.y = std::min(wanted.y, ceiling);
    std::vector<Vector2> taken;
    for (const Ref<AmountFx>& other : parent ? parent->GetAllBelow<AmountFx>() : std::vector<Ref<AmountFx>>())
        if (other->root->IsActive()) taken.push_back(Flat(other->root->Position()));
    for (Vector2 step : STEPS) {
        const Vector2 place = Flat(wanted) + step * size;
        const bool isFree = std::none_of(taken.begin(), taken.end(), [&](Vector2 other) {
            const Vector2 apart = glm::abs(other - place) / size;
            return apart.x < 0.85f && apart.y < 0.85f;
        });
        if (isFree && place.y <= ceiling) return {place, wanted.z};
    }
    return wanted;
}

void AmountFx::Pop(float firstScale, float turn) {
    constexpr float SECONDS = 0.28f;
    Tween::Run(this, std::min(SECONDS, duration), [this, firstScale, turn, size = ReadableSize()](float t) {
        root->SetLocalScale(size * Lerp(firstScale, 1.f, t));
        root->SetLocalAngle(turn * (1 - t));
    }).SetEase(Ease::OutBack);
}

void AmountFx::Move() {
    constexpr float FIRST_SCALE = 0.3f, TURN = 14;  // degrees
    const float rise = std::clamp(Ceiling() - root->Position().y, 0.f, ReadableSize() * targetPosition.y);
    Pop(FIRST_SCALE, TURN);
    Tween::Run(this, duration,
               [this, rise](float t) {
                   root->SetLocalPosition({0, std::round(t * rise), 0});
                   SetAlpha(1 - t);
               })
        .SetEase(ease)
        .OnComplete([this] { Hide(); });
}

void AmountFx::Hide() {
    Tween::KillAllOf(this);
    owner = nullptr;
    SetAlpha(1);
    root->SetLocalPosition(Vector3(0));
    root->SetActive(false);
    if (icon) icon->SetActive(false);
}

void AmountFx::SetAlpha(float alpha) {
    for (const Ref<Image>& image : fadeRenderers) image->SetAlpha(alpha);
    for (const Ref<Label>& text : fadeTMP) text->SetAlpha(alpha);
}
