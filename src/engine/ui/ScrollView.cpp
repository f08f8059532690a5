/*
 * Moves the content with the finger, lets it glide on after a drag and springs it back within its
 * ends. Movements all go through MoveBy, which drops the axes that don't scroll, and the limits
 * are measured anew from the current corners. DragBegan has to store the start positions before
 * TouchMoved can use them. While isDragging is set, OnFrame only measures the speed; afterwards it
 * does the moving.
 */
#include "engine/core/Clock.h"
#include "engine/ui/Widgets.h"

REGISTER(ScrollView)

Ref<Element> ScrollView::Content() const {
    Ref<SceneObject> first = Object().Child(0);
    return first ? first->Get<Element>() : nullptr;
}

ScrollView::Overflow ScrollView::MeasureOverflow() const {
    Ref<Element> content = Content();
    if (!content) return {Vector2(0), Vector2(0)};
    const Rect view = Viewport()->LocalRect();
    Rect area = Rect::Nothing();  // of the content, in the space of the view
    for (Vector2 corner : content->WorldCorners()) area.Add(Flat(Object().PointToLocal({corner, 0})));
    // Positive where the content sticks out, negative where it leaves a gap: content from -30 to
    // 120 in a view from 0 to 100 gives low 30 and high 20.
    return {view.min - area.min, area.max - view.max};
}

// How far the content has to move to be within its bounds again.
Vector2 ScrollView::WayBack() const {
    const Overflow ends = MeasureOverflow();
    Vector2 way(0);
    for (int i : {0, 1}) {
        if (!Scrolls(i)) continue;
        // The sum is the content's size minus the view's. Content from 10 to 50 in a view from 0
        // to 100 has -10 and -50, so it moves by 20, to 30 to 70.
        if (ends.low[i] + ends.high[i] <= 0)
            way[i] = (ends.low[i] - ends.high[i]) / 2;  // centres content that is smaller than the view
        else if (ends.low[i] < 0)
            way[i] = ends.low[i];
        else if (ends.high[i] < 0)
            way[i] = -ends.high[i];
        if (std::abs(way[i]) < 0.01f) way[i] = 0;  // a rounding error
    }
    return way;
}

void ScrollView::MoveBy(Vector2 way) {
    for (int i : {0, 1})
        if (!Scrolls(i)) way[i] = 0;
    if (Ref<Element> content = Content(); content && way != Vector2(0))
        content->SetAnchoredPosition(content->AnchoredPosition() + way);
}

Vector2 ScrollView::NormalizedPosition() const {
    const Overflow ends = MeasureOverflow();
    const Vector2 room = ends.low + ends.high;
    return {room.x > 0 ? ends.low.x / room.x : 0, room.y > 0 ? ends.low.y / room.y : 0};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    const Overflow ends = MeasureOverflow();
    const Vector2 room = glm::max(ends.low + ends.high, Vector2(0));
    Vector2 way = ends.low - position * room;
    // Without room, `low` alone would pull smaller content to the lower edge, away from the centre
    // that WayBack keeps.
    for (int i : {0, 1})
        if (room[i] == 0) way[i] = 0;
    MoveBy(way);
}

// ------------------------------------------------------------------------------------------------ movement

void ScrollView::DragBegan(Vector2 screen) {
    Ref<Element> content = Content();
    if (!content) return;
    isDragging = true;
    velocity = Vector2(0);
    fingerStart = Viewport()->FromScreen(screen);
    contentStart = last = content->AnchoredPosition();
    OnDragBegin();
}

void ScrollView::TouchMoved(int, Vector2 screen) {
    Ref<Element> content = Content();
    if (!isDragging || !content) return;
    // Counted from the start of the drag, so that the slowing below is applied afresh and doesn't
    // add up.
    MoveBy(contentStart + Viewport()->FromScreen(screen) - fingerStart - content->AnchoredPosition());
    if (!isBound) return;
    // Beyond its ends, the content follows the finger more and more slowly, and never by a whole view.
    const Vector2 back = WayBack(), view = Viewport()->Size();
    auto give = [](float beyond, float length) {
        constexpr float ELASTICITY = 0.55f;  // fraction of the finger's movement, at first
        // For a length of 1000, 100 beyond becomes about 52, and 1000 about 355. The limit is the
        // length.
        return length <= 0 ? 0 : beyond / (1 + std::abs(beyond) * ELASTICITY / length) * ELASTICITY;
    };
    MoveBy(back - Vector2(give(back.x, view.x), give(back.y, view.y)));
}

void ScrollView::DragEnded() {
    if (std::exchange(isDragging, false)) OnDragEnd();
}

void ScrollView::TouchEnded(int, Vector2 screen, bool isInside) {
    if (isInside && !isDragging) OnTap(screen);
    DragEnded();
}

void ScrollView::TouchCancelled(int) {
    DragEnded();
}

void ScrollView::OnDisable() {
    isDragging = false;
    velocity = Vector2(0);
}

void ScrollView::OnFrame() {
    constexpr float SMOOTHING = 0.1f, RETURN = 0.06f;  // seconds
    constexpr float SLOWEST = 0.003f, CLOSE = 0.5f;    // pixels per second; pixels
    const float seconds = Clock::UnscaledDeltaTime();
    Ref<Element> content = Content();
    if (!content || seconds <= 0) return;
    if (isDragging) {
        const Vector2 now = content->AnchoredPosition();
        // Averages over about SMOOTHING seconds, so one uneven frame before the release hardly
        // changes the glide.
        velocity = glm::mix(velocity, (now - last) / seconds, std::min(1.f, seconds / SMOOTHING));
        last = now;
        return;
    }
    const Vector2 back = isBound ? WayBack() : Vector2(0);
    velocity *= std::pow(decelerationRate, seconds);
    for (int i : {0, 1})
        if (std::abs(velocity[i]) < SLOWEST || back[i] != 0) velocity[i] = 0;
    auto step = [&](float way) {
        // At 60 frames per second, each frame covers about a quarter of the way; the last bit is
        // done at once.
        return std::abs(way) < CLOSE ? way : way * (1 - std::exp(-seconds / RETURN));
    };
    MoveBy(velocity * seconds + Vector2(step(back.x), step(back.y)));
}
