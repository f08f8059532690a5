#include "ui/toolkit/Portraits.h"

#include "engine/skeleton/Skeleton.h"

void Portraits::Show(Image& image, const std::string& art, const std::string& part) {
    constexpr float FIGURE_HEIGHT = 200;
    const Vector2 size = image.Rectangle()->Size();
    const float radius = size.x / 2;
    if (part == "head")
        image.SetArt(art, part, {-radius / 14, -radius / 1.93f}, radius / 65);
    else if (part.empty() && art.starts_with("figures/"))
        image.SetArt(art, part, {0, -size.y / 2}, size.y / FIGURE_HEIGHT);
    else
        image.SetArt(art, part);
}

void Portraits::Show(Skeleton& puppet, const std::string& figure, const std::string& animation, bool loop) {
    puppet.SetUp("", "", figure);
    puppet.Play(0, animation, loop);
}
