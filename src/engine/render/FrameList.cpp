/*
 * Turns drawing calls into shared vertex and index lists and a sequence of batches that keeps the
 * order of the calls. Positions are transformed and colours tinted while they are copied, so a new
 * batch is needed when the kind, clip, texture or fade changes, but not for a new transform or
 * tint. Shapes pass through Take and glyphs go straight to textCorners; both ask BatchFor which
 * batch to extend. Begin starts a frame, EndFade needs a BeginFade before it, and Finish comes
 * last, as it rewrites indices and batches in place.
 */
#include "engine/render/FrameList.h"

namespace {

// Multiplies packed colours by a tint. Remembers the last result, as neighbouring vertices mostly have the
// same colour.
class Tinter {
public:
    // A tint equal to a default Color changes nothing, so the unpacking is skipped for it.
    explicit Tinter(const Color& tint) : tint(tint), isPlain(tint == Color{}) {}
    std::uint32_t operator()(std::uint32_t color) {
        if (isPlain) return color;
        if (color != last) {
            last = color;
            // Alpha is in the highest byte: 0x80FFFFFF has an alpha of 128 / 255, about 0.5.
            auto part = [&](int shift) { return float(color >> shift & 255) / 255; };
            tinted = PackColor(Color{part(0), part(8), part(16), part(24)} * tint);
        }
        return tinted;
    }

private:
    Color tint;
    bool isPlain;
    std::uint32_t last = 0, tinted = 0;  // already correct: 0 with any tint is 0
};

}  // namespace

void FrameList::Begin(Vector2 screenSize, float newPixelScale) {
    screen = {Vector2(0), screenSize};
    pixelScale = newPixelScale;
    if (corners.empty()) {  // room for a match, as growing during one is slow
        corners.resize(150'000);
        indices.resize(300'000);
    }
    // Only the counts are reset; the old entries stay in both lists until Take overwrites them.
    cornerCount = indexCount = 0;
    textCorners.clear();
    batches.clear();
    textures.clear();
    clip = Rect::Nothing();
    fade.reset();
    view = Matrix4(1);
}

FrameList::Transform2D FrameList::ToScreen(const Matrix4& place) const {
    Matrix4 all = view * place;
    // Drops the third column and the z values: points have z = 0 here, so the two axes and the
    // origin are enough.
    return {Vector2(all[0]), Vector2(all[1]), Vector2(all[3])};
}

// Unlike ToScreen, keeps the whole matrix, and scales x and y last: with a pixelScale of 2, x =
// 100 on the virtual screen becomes 200.
Matrix4 FrameList::ToPixels(const Matrix4& place) const {
    return Matrix4({pixelScale, 0, 0, 0}, {0, pixelScale, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}) * view * place;
}

bool FrameList::IsOnScreen(const Rect& bounds, const Transform2D& toScreen) const {
    if (bounds.IsNothing()) return false;
    // Fits an upright box around the transformed bounds: a half size of (10, 5), turned by 90
    // degrees, becomes (5, 10). For other angles the box is larger than the shape, which errs
    // towards drawing it.
    Vector2 middle = toScreen * bounds.Center(), half = bounds.Size() * 0.5f;
    half = glm::abs(toScreen.x) * half.x + glm::abs(toScreen.y) * half.y;
    return screen.Overlaps({middle - half, middle + half});
}

FrameList::Batch& FrameList::BatchFor(Batch::Kind kind, int texture) {
    // A fade starts with a batch of its own, even if the last one would match, because
    // FadeVeilSeparately looks for it at index fade->firstBatch.
    const bool isInFade = fade.has_value(), isFirstInFade = isInFade && batches.size() == fade->firstBatch;
    if (batches.empty() || isFirstInFade || batches.back().kind != kind ||
        batches.back().isInFade != isInFade || !(batches.back().clip == clip) ||
        batches.back().texture != texture) {
        // A new batch starts at the present end of its list, so callers must ask for it before
        // they append anything.
        auto first = std::uint32_t(kind == Batch::Text ? textCorners.size() : indexCount);
        batches.push_back({kind, isInFade, first, 0, clip, texture});
    }
    return batches.back();
}

// Adds the indices, and returns room for their vertices. `firstCorner` is the index that the first vertex has
// in `newIndices`.
ArtVertex* FrameList::Take(std::span<const std::uint32_t> newIndices, std::size_t newCorners,
                           std::uint32_t firstCorner, Batch::Kind kind) {
    BatchFor(kind).count += std::uint32_t(newIndices.size());
    // Growing moves the list, so a pointer from an earlier Take must not be used after the next
    // one.
    if (corners.size() < cornerCount + newCorners) corners.resize((cornerCount + newCorners) * 2);
    if (indices.size() < indexCount + newIndices.size()) indices.resize((indexCount + newIndices.size()) * 2);
    // May wrap around below zero, which the unsigned addition undoes: with 200 corners in use and
    // firstCorner 500, index 510 becomes 210.
    std::uint32_t shift = std::uint32_t(cornerCount) - firstCorner;
    std::uint32_t* to = indices.data() + indexCount;
    for (std::uint32_t index : newIndices) *to++ = index + shift;
    indexCount += newIndices.size();
    cornerCount += newCorners;
    return corners.data() + cornerCount - newCorners;
}

void FrameList::Add(const Art& art, const Art::Run& run, const Transform2D& toScreen, Color tint) {
    // The run's vertices are copied as one block, so its indices must stay within the vertexCount
    // vertices that start at firstVertex.
    ArtVertex* to =
        Take(std::span(art.Indices()).subspan(run.first, run.count), run.vertexCount, run.firstVertex);
    const ArtVertex* from = art.Vertices().data() + run.firstVertex;
    Tinter tinted(tint);
    for (std::uint32_t i = 0; i < run.vertexCount; ++i)
        to[i] = {toScreen * from[i].position, tinted(from[i].color)};
}

void FrameList::Part(const Art& art, int part, const Matrix4& place, Color tint) {
    if (part < 0) return PartWithChildren(art, 0, place, tint, {});
    const ArtPart& one = art.Parts()[std::size_t(part)];
    Transform2D toScreen = ToScreen(place);
    if (tint.a <= 0 || !IsOnScreen(one.bounds, toScreen)) return;
    // The range also holds runs of other parts, which are skipped here; PartWithChildren draws
    // them too.
    for (int i = one.firstRun; i < one.endRun; ++i)
        if (const Art::Run& run = art.Runs()[std::size_t(i)]; run.part == part) Add(art, run, toScreen, tint);
}

void FrameList::PartWithChildren(const Art& art, int part, const Matrix4& place, Color tint,
                                 std::span<const PartPose> poses) {
    if (tint.a <= 0) return;
    const ArtPart& group = art.Parts()[std::size_t(part)];
    const Transform2D atRest = ToScreen(place);
    Art::Run all{-1, 0, 0, 0, 0};  // successive runs without a pose are copied at once
    auto flush = [&] {
        if (all.count) Add(art, all, atRest, tint);
        all.count = 0;
    };
    for (int i = group.firstRun; i < group.endRun; ++i) {
        const Art::Run& run = art.Runs()[std::size_t(i)];
        const ArtPart& own = art.Parts()[std::size_t(run.part)];
        // A part can be hidden by another one, but this counts only if that one comes after the
        // part being drawn. So a part hidden by 7 is left out when 3 is drawn, but shown when 7
        // itself is drawn.
        int hidden = own.hiddenBy > part ? own.hiddenBy : -1;
        bool isMoved = false, isShown = true;
        Matrix4 moved = place;
        for (const PartPose& pose : poses) {
            // A pose applies to its own part and to those up to `end`, so one run can be moved by
            // several poses. They are multiplied in list order, which means that the pose of an
            // outer part must precede those of the parts inside it.
            if (run.part < pose.part || run.part >= art.Parts()[std::size_t(pose.part)].end) continue;
            isMoved = true;
            isShown = isShown && pose.isShown;
            moved = moved * pose.move;
            // A pose for the hiding part lifts the hiding; its isShown then decides alone.
            if (pose.part == hidden) hidden = -1;
        }
        if (!isShown || hidden >= 0) continue;
        Transform2D toScreen = isMoved ? ToScreen(moved) : atRest;
        if (!IsOnScreen(own.bounds, toScreen)) continue;
        if (isMoved) {
            // What has been gathered must be added first, or it would cover this run instead of
            // lying beneath it.
            flush();
            Add(art, run, toScreen, tint);
        } else if (all.count && all.first + all.count == run.first) {
            // Extends the block if the indices follow on directly: 0 to 29 and then 30 to 47
            // become one block of 48. A run that was skipped leaves a gap, and so starts a new
            // block. The vertices must be contiguous as well, since their counts are simply added.
            all.count += run.count;
            all.vertexCount += run.vertexCount;
        } else {
            flush();
            all = run;
        }
    }
    flush();
}

void FrameList::Silhouette(const Art& art, int part, const Matrix4& place, Color color,
                           std::span<const int> without) {
    part = std::max(part, 0);
    Transform2D toScreen = ToScreen(place);
    if (color.a <= 0 || !IsOnScreen(art.BoundsOf(part), toScreen)) return;
    const Art::Silhouette& shape = art.SilhouetteOf(part, without);
    // The indices of a silhouette count from its own first point, hence 0 as firstCorner.
    ArtVertex* to = Take(shape.indices, shape.points.size(), 0);
    std::uint32_t ink = PackColor(color);
    for (Vector2 point : shape.points) *to++ = {toScreen * point, ink};
}

void FrameList::Triangles(std::span<const ArtVertex> vertices, std::span<const std::uint32_t> newIndices,
                          const Matrix4& place, Color tint) {
    if (newIndices.empty()) return;
    Transform2D toScreen = ToScreen(place);
    ArtVertex* to = Take(newIndices, vertices.size(), 0);
    Tinter tinted(tint);
    for (const ArtVertex& vertex : vertices) *to++ = {toScreen * vertex.position, tinted(vertex.color)};
}

void FrameList::Glyphs(std::span<const GlyphVertex> quads, const Matrix4& place, Color tint,
                       const TextureRef& texture) {
    if (quads.empty()) return;
    int index = -1;
    if (texture) {
        // Each texture is listed once per frame, so that text with the same texture can share a
        // batch. Without a texture, the index stays -1.
        index = int(std::find(textures.begin(), textures.end(), texture) - textures.begin());
        if (index == int(textures.size())) textures.push_back(texture);
    }
    BatchFor(Batch::Text, index).count += std::uint32_t(quads.size());
    Transform2D toScreen = ToScreen(place);
    Tinter tinted(tint);
    for (const GlyphVertex& corner : quads)
        textCorners.push_back({toScreen * corner.position, corner.texture, tinted(corner.color)});
}

void FrameList::BeginFade(float alpha) {
    // Overwrites a fade that is still open, so fades can't be nested.
    fade = {alpha, batches.size(), cornerCount, textCorners.size()};
}

// Popups lie on a veil: a half-transparent rectangle that covers the screen. The veil is faded separately, so
// that only the popup's own area goes through the render target. It then shows through the fading popup, too,
// which isn't noticeable.
void FrameList::FadeVeilSeparately(Fade& from) {
    // Without new corners there may be no batch at firstBatch, so this is tested first.
    if (from.firstCorner == cornerCount || batches[from.firstBatch].kind != Batch::Shapes) return;
    Batch& rest = batches[from.firstBatch];
    Batch veil = rest;
    veil.isInFade = false;
    veil.count = 0;
    const std::uint32_t ink = corners[from.firstCorner].color;
    std::size_t end = from.firstCorner;
    Rect area = Rect::Nothing();
    // Collects the leading triangles that have the colour of the first corner, and stops at the
    // first other colour. `end` becomes the index after their last corner.
    for (; veil.count < rest.count; veil.count += 3) {
        const std::span triangle(&indices[veil.first + veil.count], 3);
        if (std::ranges::any_of(triangle, [&](auto corner) { return corners[corner].color != ink; })) break;
        for (std::uint32_t corner : triangle) {
            area.Add(corners[corner].position);
            end = std::max<std::size_t>(end, corner + 1);
        }
    }
    // An opaque first shape isn't a veil, nor is one whose bounds leave part of the screen
    // uncovered; both stay in the fade.
    if (ink >> 24 == 255 || !area.Contains(screen.min) || !area.Contains(screen.max)) return;

    Tinter tinted({1, 1, 1, from.alpha});
    // Multiplies only the alpha: a veil of alpha 0.5 in a fade of 0.5 is drawn directly at about
    // 0.25.
    for (std::size_t i = from.firstCorner; i < end; ++i) corners[i].color = tinted(ink);
    // EndFade measures from here on, so the veil no longer stretches the area to the whole screen.
    from.firstCorner = end;
    rest.first += veil.count;
    rest.count -= veil.count;
    // The veil goes before the rest, to be drawn beneath it. Inserting invalidates `rest`, so this
    // has to be the last step.
    batches.insert(batches.begin() + std::ptrdiff_t(from.firstBatch), veil);
}

void FrameList::EndFade() {
    // Ends the fade before the quad is added, as the quad belongs to the image and not to the
    // render target.
    Fade ended = *std::exchange(fade, {});
    FadeVeilSeparately(ended);
    Rect area = Rect::Nothing();
    for (std::size_t i = ended.firstCorner; i < cornerCount; ++i) area.Add(corners[i].position);
    for (std::size_t i = ended.firstTextCorner; i < textCorners.size(); ++i)
        area.Add(textCorners[i].position);
    if (area.IsNothing()) return;
    // Adds a margin for antialiasing.
    area = {screen.ClosestPoint(area.min - 2.f), screen.ClosestPoint(area.max + 2.f)};

    const std::uint32_t ink = PackColor({1, 1, 1, ended.alpha});
    const ArtVertex quad[] = {
        {area.min, ink}, {{area.max.x, area.min.y}, ink}, {area.max, ink}, {{area.min.x, area.max.y}, ink}};
    const std::uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
    // The layer's batch stores the area as its clip; the caller's clip is then restored.
    const Rect clipAround = std::exchange(clip, area);
    std::copy_n(quad, 4, Take(triangles, 4, 0, Batch::FadedLayer));
    clip = clipAround;
}

void FrameList::Finish() {
    // Blending makes up about half the cost of a pixel. But drawing without it takes an extra draw call,
    // which is only worth it for large areas.
    const float large = screen.max.x * screen.max.y / 20;
    // Swapped with `batches` at the end, so that the memory of both lists is reused.
    static std::vector<Batch> finished;
    finished.clear();
    std::uint32_t kept = 0;
    for (const Batch& batch : batches) {
        if (batch.kind != Batch::Shapes) {
            finished.push_back(batch);
            if (batch.kind == Batch::Text) continue;
            // Indices move forward to close the gaps left by dropped triangles. `kept` never
            // passes the position being read, so nothing unread is overwritten.
            finished.back().first = kept;
            std::copy_n(&indices[batch.first], batch.count, &indices[kept]);
            kept += batch.count;
            continue;
        }
        const std::size_t firstRun = finished.size();
        Batch run = batch;
        float area = 0;  // of the run's triangles
        auto begin = [&](Batch::Kind kind) {
            run.kind = kind;
            run.first = kept;
            run.count = 0;
            area = 0;
        };
        auto end = [&] {
            // Small opaque runs turn back into Shapes and can join their neighbours: Shapes, a
            // small opaque run and Shapes again end up as one batch. On a screen of 1600 x 900,
            // the limit is 72000.
            if (run.kind == Batch::OpaqueShapes && area < large) run.kind = Batch::Shapes;
            // Merges only within the same source batch, as clip or fade may differ in an earlier
            // one.
            if (finished.size() > firstRun && finished.back().kind == run.kind)
                finished.back().count += run.count;
            else if (run.count)
                finished.push_back(run);
        };
        begin(Batch::Shapes);
        for (std::uint32_t at = batch.first; at < batch.first + batch.count; at += 3) {
            const std::uint32_t* triangle = &indices[at];
            const ArtVertex &a = corners[triangle[0]], &b = corners[triangle[1]], &c = corners[triangle[2]];
            const Rect bounds{glm::min(a.position, glm::min(b.position, c.position)),
                              glm::max(a.position, glm::max(b.position, c.position))};
            if (!screen.Overlaps(bounds)) continue;
            const auto kind = a.color != b.color || a.color != c.color ? Batch::GradientShapes
                              : a.color >> 24 == 255                   ? Batch::OpaqueShapes
                                                                       : Batch::Shapes;
            if (kind != run.kind) {
                end();
                begin(kind);
            }
            const Vector2 ab = b.position - a.position, ac = c.position - a.position;
            // Half the cross product of two sides: (0, 0), (10, 0), (0, 4) gives 20.
            area += std::abs(ab.x * ac.y - ab.y * ac.x) / 2;
            std::copy_n(triangle, 3, &indices[kept]);
            kept += 3;
            run.count += 3;
        }
        end();
    }
    indexCount = kept;
    batches.swap(finished);
}
