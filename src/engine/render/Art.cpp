/*
 * Finds the named parts of a drawing, builds the silhouettes for their shadows and keeps loaded
 * drawings in one map for the whole program. Load asks ArtPreloader first and parses the SVG file
 * when that has nothing. A silhouette is made in two steps: GetOrCreateSilhouette unites the
 * outlines of a part into contours, and SilhouetteOf turns these into triangles for one height.
 * Both keep their results in the mutable `silhouettes` without a lock, so two threads must not ask
 * the same drawing for them at once.
 */
#include "engine/render/Art.h"

#include <map>

#include "engine/core/Log.h"
#include "engine/host/Files.h"
#include "engine/render/ArtPreloader.h"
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
    // A part hidden by something inside the requested one is left out, but a hidden part that is
    // requested itself still counts: for part 2, hiddenBy 4 is skipped, while 2, 1 and -1 are
    // kept.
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

using Shapes = std::vector<const std::vector<Ring>*>;

static Shapes LargestOf(const Shapes& shapes, std::size_t count) {
    std::vector<std::pair<float, const std::vector<Ring>*>> sorted;
    // A single ring has no holes, so what lies inside it is covered. Negating the area sorts the
    // largest first.
    for (const auto* shape : shapes)
        if (shape->size() == 1) sorted.emplace_back(-std::abs(Tessellator::SignedArea((*shape)[0])), shape);
    count = std::min(count, sorted.size());
    std::partial_sort(sorted.begin(), sorted.begin() + std::ptrdiff_t(count), sorted.end());
    Shapes largest;
    for (std::size_t i = 0; i < count; ++i) largest.push_back(sorted[i].second);
    return largest;
}

static Tessellator& Cutter() {
    // The preloading thread makes silhouettes too, so each thread needs a cutter of its own.
    static thread_local Tessellator cutter;
    return cutter;
}

Art::CachedSilhouette& Art::GetOrCreateSilhouette(int part, std::span<const int> without) const {
    for (CachedSilhouette& made : silhouettes)
        if (made.part == part && std::ranges::equal(made.without, without)) return made;
    Shapes shapes;
    for (const Outline& outline : outlines)  // shapes with less than half opacity cast no shadow
        if (outline.opacity >= 0.5f && IsIn(outline.part, part, without)) shapes.push_back(&outline.rings);
    // Leaves out the many shapes that lie inside one of the largest: they add nothing to the outline.
    const Shapes largest = LargestOf(shapes, 12);
    std::erase_if(shapes, [&](const auto* shape) {
        const Rect box = Tessellator::BoundsOf(*shape);
        return std::any_of(largest.begin(), largest.end(), [&](const auto* large) {
            // Comparing the pointers keeps a large shape from being dropped because of itself.
            return large != shape && Tessellator::ClassifyBox(box, *large) > 0;
        });
    });
    CachedSilhouette& made =
        silhouettes.emplace_back(part, std::vector(without.begin(), without.end()), Cutter().Outline(shapes));
    // Taken from the shapes that are left, and turned counter-clockwise so that Subtract gets its
    // covers with one winding.
    for (const auto* large : LargestOf(shapes, 3)) {
        Ring& cover = made.covers.emplace_back((*large)[0]);
        if (Tessellator::SignedArea(cover) < 0) std::reverse(cover.begin(), cover.end());
    }
    return made;
}

std::span<const Ring> Art::ContoursOf(int part, std::span<const int> without) const {
    return GetOrCreateSilhouette(part, without).edges;
}

const Art::Silhouette& Art::SilhouetteOf(int part, std::span<const int> without, float raised) const {
    CachedSilhouette& made = GetOrCreateSilhouette(part, without);
    // A new entry is empty and gets filled in below. Heights are compared exactly, so the cache
    // only helps callers that pass the same value again.
    auto [shape, isNew] = made.raised.try_emplace(raised);
    if (!isNew) return shape->second;
    if (raised == 0) {
        Cutter().Fill(made.edges, shape->second.points, shape->second.indices);
        return shape->second;
    }
    // A copy is moved, as the contours serve other heights too. The covers stay in place: with
    // `raised` at 15, a point at y 100 moves to 115, and what then lies over a cover is cut away.
    std::vector<Ring> above = made.edges;
    std::vector<const Ring*> covers;
    for (Ring& ring : above)
        for (Vector2& p : ring) p.y += raised;
    for (const Ring& ring : made.covers) covers.push_back(&ring);
    Cutter().Subtract(above, covers, shape->second.points, shape->second.indices);
    return shape->second;
}

bool Art::IsIn(int inner, int part, std::span<const int> without) const {
    if (inner < part || inner >= parts[std::size_t(part)].end) return false;
    if (parts[std::size_t(inner)].hiddenBy > part) return false;
    return std::none_of(without.begin(), without.end(),
                        [&](int out) { return inner >= out && inner < parts[std::size_t(out)].end; });
}

static auto& Loaded() {
    static std::map<std::pair<std::string, bool>, std::unique_ptr<Art>> loaded;  // by path; true: for scenery
    return loaded;
}

Ref<Art> Art::Load(std::string_view path, bool asScenery) {
    // The entry is made before loading, so a drawing that fails stays in the map as null and isn't
    // tried again on the next call.
    auto [place, isNew] = Loaded().try_emplace({std::string(path), asScenery});
    std::unique_ptr<Art>& art = place->second;
    if (!isNew) return art.get();
    art = ArtPreloader::Take(std::string(path), asScenery);
    const std::string file = std::string(path) + ".svg";
    if (std::string svg = art ? "" : Resources::Text(file); !svg.empty())
        TryRun("a drawing", [&] { art = FromSvg(svg, file, asScenery); });
    else if (!art && Files::Exists(Resources::PathOf(file)))
        Log::Error("{} is empty", file);
    if (art) art->path = path;
    return art.get();
}

void Art::UnloadScenery(const std::set<std::string>& keptPaths) {
    // Erasing an entry destroys its Art and also forgets a failure, so a later Load starts afresh.
    std::erase_if(Loaded(), [&](const auto& one) {
        const auto& [path, isScenery] = one.first;
        return isScenery && !keptPaths.contains(path);
    });
}
