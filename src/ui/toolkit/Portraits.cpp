#include "ui/toolkit/Portraits.h"

#include "engine/skeleton/Skeleton.h"

namespace {

// The face fills the opening of a round frame. Hats may stick out over the upper rim, so that the face stays
// large; beards and the like are cut off at the lower rim.
void ShowHead(Image& image, const std::string& art, const std::string& part) {
    constexpr float CHIN = -14, BROADEST_FACE = 34;                      // in the art's units; CHIN from neck
    constexpr float WINDOW = 0.865f, OVER_THE_RIM = 1.12f;               // of the frame's radius
    constexpr float LARGEST = 1.2f, SMALLEST = 0.86f, USUAL = 1 / 65.f;  // USUAL: scale for a radius of 1
    const float radius = image.Rectangle()->Size().x / 2, window = radius * WINDOW;

    Ref<Art> drawing = Art::Load(art);
    const int head = drawing ? drawing->PartIndex(part) : -1;
    if (head < 0) return image.SetArt(art, part);
    const Vector2 neck(drawing->Parts()[std::size_t(head)].place[3]);
    const Rect bounds = drawing->BoundsOf(head);
    const float top = bounds.max.y - neck.y, left = bounds.min.x - neck.x, right = bounds.max.x - neck.x;

    const float room = window + radius * OVER_THE_RIM;
    const float scale = std::clamp(std::min(room / (top - CHIN), 2 * window / (right - left)),
                                   SMALLEST * USUAL * radius, LARGEST * USUAL * radius);
    const float x = -std::clamp((left + right) / 2, -BROADEST_FACE / 2, BROADEST_FACE / 2) * scale;
    const float middle = -(top + CHIN) / 2 * scale, highest = radius * OVER_THE_RIM - top * scale;
    const float lowest = -window - CHIN * scale;  // keeps the chin visible
    image.SetArt(art, part, {x, std::max(std::min(middle, highest), lowest)}, scale);

    constexpr int CORNERS = 24;
    std::vector<Vector2> outline;
    for (int i = 0; i <= CORNERS; ++i)
        outline.push_back(Direction(180 + 180.f * float(i) / CORNERS) * window);
    outline.push_back({window, 3 * radius});
    outline.push_back({-window, 3 * radius});
    image.SetClipOutline(std::move(outline));
}

}  // namespace

void Portraits::Show(Image& image, const std::string& art, const std::string& part) {
    constexpr float FIGURE_HEIGHT = 200;
    const Vector2 size = image.Rectangle()->Size();
    if (part == "head")
        ShowHead(image, art, part);
    else if (part.empty() && art.starts_with("figures/"))
        image.SetArt(art, part, {0, -size.y / 2}, size.y / FIGURE_HEIGHT);
    else
        image.SetArt(art, part);
}

void Portraits::Show(Skeleton& puppet, const std::string& figure, const std::string& animation, bool loop) {
    puppet.SetUp("", "", figure);
    puppet.Play(0, animation, loop);
}
