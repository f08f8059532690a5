#include "engine/render/Art.h"

#include <map>

#include "engine/render/Tessellator.h"
#include "engine/scene/Resources.h"

std::string ArtPart::Data(std::string_view key) const {
    for (const auto& [name, value] : data)
        if (name == key) return value;
    return "";
}

int Art::PartIndex(std::string_view name) const {
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (parts[i].name == name) return int(i);
    return -1;
}

const ArtPart* Art::Part(std::string_view name) const {
    int index = PartIndex(name);
    return index < 0 ? nullptr : &parts[std::size_t(index)];
}

Rect Art::BoundsOf(int part) const {
    Rect around = Rect::Nothing();
    for (int i = part; i < parts[std::size_t(part)].end; ++i)
        if (parts[std::size_t(i)].hiddenBy <= part) around.Add(parts[std::size_t(i)].bounds);
    return around;
}

std::vector<std::vector<Vector2>> Art::Outlines(std::string_view part) const {
    std::vector<std::vector<Vector2>> found;
    if (const ArtPart* wanted = Part(part))
        for (const Outline& outline : outlines)
            if (outline.part >= int(wanted - parts.data()) && outline.part < wanted->end)
                found.insert(found.end(), outline.rings.begin(), outline.rings.end());
    return found;
}

const Art::Silhouette& Art::SilhouetteOf(int part, std::span<const int> without) const {
    for (const auto& made : silhouettes)
        if (made->part == part && std::ranges::equal(made->without, without)) return made->shape;

    auto isIn = [&](int inner) {
        if (inner < part || inner >= parts[std::size_t(part)].end) return false;
        if (parts[std::size_t(inner)].hiddenBy > part) return false;
        for (int out : without)
            if (inner >= out && inner < parts[std::size_t(out)].end) return false;
        return true;
    };
    std::vector<const std::vector<Ring>*> shapes;
    for (const Outline& outline : outlines)
        if (outline.opacity >= 0.5f && isIn(outline.part))
            shapes.push_back(&outline.rings);  // thin ones throw none
    auto made = std::make_unique<MadeSilhouette>();
    made->part = part;
    made->without.assign(without.begin(), without.end());
    static Tessellator tessellator;
    tessellator.Unite(shapes, made->shape.points, made->shape.indices);
    silhouettes.push_back(std::move(made));
    return silhouettes.back()->shape;
}

Ref<Art> Art::Load(std::string_view path, bool asSheet) {
    static std::map<std::pair<std::string, bool>, std::unique_ptr<Art>> loaded;
    auto [place, isNew] = loaded.try_emplace({std::string(path), asSheet});
    if (isNew) {
        std::string file = std::string(path) + ".svg";
        if (std::string svg = Resources::Text(file); !svg.empty())
            Guarded("a drawing", [&] { place->second = FromSvg(svg, file, asSheet); });
        if (place->second) place->second->path = path;
    }
    return place->second.get();
}
