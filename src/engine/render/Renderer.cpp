/*
 * Turns the state of world objects into shapes in a DrawList, and converts between world and
 * screen for cameras. Enabling a component enters it in RenderScene, which later calls Draw.
 * Drawing uses the interpolated transform, while Bounds uses the object's true one and so works
 * outside a frame. Pictures load their art when it is first needed and keep changes to parts by
 * name; lines and trails share one function that builds strips; text is set anew for each use.
 */
#include "engine/render/Renderer.h"

#include "engine/core/Clock.h"
#include "engine/host/Screen.h"
#include "engine/render/DrawList.h"
#include "engine/render/Interpolation.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Text.h"
#include "engine/scene/Resources.h"

static Rect Placed(const Rect& local, const Matrix4& place) {
    Rect around = Rect::Nothing();
    if (local.IsNothing()) return around;
    for (Vector2 corner :
         {local.min, local.max, Vector2(local.min.x, local.max.y), Vector2(local.max.x, local.min.y)})
        around.Add(Vector2(place * Vector4(corner, 0, 1)));
    return around;
}

// ------------------------------------------------------------------------------------------------- renderer

DEFINE_FIELDS(Renderer)

Renderer::Renderer() {
    static unsigned long count = 0;
    creationNumber = ++count;
}

void Renderer::OnEnable() {
    RenderScene::Add(*this);
}

void Renderer::OnDisable() {
    RenderScene::Remove(*this);
}

void Renderer::SetSortingLayer(std::string layer) {
    sortingLayer = std::move(layer);
    // Makes RenderScene look the index up again at the next draw.
    sortingIndex = -1;
}

// The index is the layer's position in the list, which is read once, at the first call. An unknown
// layer is logged and gets the index of "Default"; if that is missing too, 0 ends the recursion.
int Renderer::SortingLayerIndex(const std::string& layer) {
    static const std::vector<std::string> layers = [] {
        std::vector<std::string> names;
        Json json = Resources::ReadJson("settings/SortingLayers.json");
        // A name that isn't a string still takes up a place, so the layers after it keep their
        // indices.
        if (json.is_object() && json["layers"].is_array())
            for (const Json& name : json["layers"])
                names.push_back(name.is_string() ? name.get<std::string>() : "");
        return names;
    }();
    auto found = std::find(layers.begin(), layers.end(), layer);
    if (found != layers.end()) return int(found - layers.begin());
    Log::WriteOnce(Log::Level::Error, "no sorting layer is called \"" + layer + "\"");
    return layer == "Default" ? 0 : SortingLayerIndex("Default");
}

void Renderer::SetSortingLayerRecursively(SceneObject& object, const std::string& layer) {
    for (const Ref<Renderer>& renderer : object.GetAllBelow<Renderer>(true)) renderer->SetSortingLayer(layer);
}

void Renderer::SetOrderRecursively(SceneObject& object, int newOrder) {
    for (const Ref<Renderer>& renderer : object.GetAllBelow<Renderer>(true)) renderer->SetOrder(newOrder);
}

Matrix4 Renderer::InterpolatedTransform() const {
    Matrix4 place = Interpolation::TransformOf(Object());
    // Negating the x axis alone mirrors the object before its rotation applies, and leaves its
    // position as it is.
    if (flipped) place[0] = -place[0];
    return place;
}

float Renderer::InterpolationFactor() {
    return Interpolation::Factor();
}

// -------------------------------------------------------------------------------------------------- picture

REGISTER(Picture)

Ref<Art> Picture::Drawing() const {
    // Loads at the first use after the path or the scenery flag has changed. Without a path or a
    // drawing the result is null, which callers must check.
    if (!drawing && !art.empty()) drawing = Art::Load(art, scenery);
    return drawing;
}

void Picture::SetDrawing(const Ref<Art>& newDrawing, std::string partName) {
    drawing = newDrawing;
    // Keeps the path in step with the drawing, so that null also clears it and Drawing doesn't
    // load the old art again. The changes go because they name parts of the old drawing.
    art = drawing ? drawing->Path() : "";
    part = std::move(partName);
    changes.clear();
}

void Picture::SetArt(std::string path, std::string partName) {
    art = std::move(path);
    part = std::move(partName);
    drawing = nullptr;
    changes.clear();
}

void Picture::SetScenery(bool on) {
    scenery = on;
    // Art is loaded with the scenery flag, so it must be loaded again. A drawing without a path
    // couldn't be, and is kept.
    if (!art.empty()) drawing = nullptr;
}

// Finds the change for a part, or adds one. The reference holds only until the next call, since
// adding may move the vector's contents.
Picture::PartChange& Picture::Change(std::string_view name) {
    // Starts with the last result: callers mostly ask for the same part again, or for the next one.
    for (std::size_t i = 0; i < changes.size(); ++i) {
        // With three changes and lastChanged 1, looks at 1, 2, 0. The remainder also keeps an
        // index left over from a longer list in range.
        const std::size_t at = (lastChanged + i) % changes.size();
        if (changes[at].name != name) continue;
        lastChanged = at;
        return changes[at];
    }
    Ref<Art> drawn = Drawing();
    const ArtPart* known = drawn ? drawn->Part(name) : nullptr;
    if (!known) Log::WriteOnce(Log::Level::Warning, Format("{} has no part {}", art, name));
    // Starts with the drawing's own visibility, so turning or moving a hidden part doesn't reveal
    // it. An unknown part gets an entry too, which Draw skips.
    return changes.emplace_back(PartChange{std::string(name), known && !known->hidden});
}

void Picture::ShowPart(std::string_view name, bool show) {
    Change(name).isShown = show;
}

void Picture::TurnPart(std::string_view name, float angle) {
    Change(name).angle = angle;
}

void Picture::MovePart(std::string_view name, Vector2 by) {
    Change(name).by = by;
}

int Picture::PartIndex(const Art& drawn) const {
    int index = drawn.PartIndex(part);
    if (index < 0) Log::WriteOnce(Log::Level::Error, Format("{} has no part {}", art, part));
    return index;
}

// Returns the transform from the drawing to the object. The joint is moved to the origin first and
// the scale applies after that, so the joint stays on the object's position. A drawing of 200 by
// 100 with size 100 by 100 is scaled by 0.5 and 1.
Matrix4 Picture::PlaceInObject(const Art& drawn, int index) const {
    Matrix4 place(1);
    if (size != Vector2(0)) {
        Vector2 scale = size / drawn.Bounds().Size();
        place[0].x = scale.x;
        place[1].y = scale.y;
    }
    if (index > 0) place = place * glm::inverse(drawn.Parts()[std::size_t(index)].place);
    return place;
}

Rect Picture::Bounds() const {
    Ref<Art> drawn = Drawing();
    int index = drawn ? PartIndex(*drawn) : -1;
    Matrix4 place = Object().ToWorld();
    if (index < 0) return Rect::Around(Vector2(place[3]), Vector2(0));  // callers still need its position
    // Mirrors as InterpolatedTransform does, so that the box fits what is drawn.
    if (flipped) place[0] = -place[0];
    return Placed(scenery ? drawn->Bounds() : drawn->BoundsOf(index), place * PlaceInObject(*drawn, index));
}

void Picture::Draw(DrawList& list) const {
    Ref<Art> drawn = Drawing();
    int index = drawn ? PartIndex(*drawn) : -1;
    // A fully transparent tint drops the shadows as well.
    if (index < 0 || tint.a <= 0) return;
    const Matrix4 place = InterpolatedTransform() * PlaceInObject(*drawn, index);

    std::vector<DrawList::PartPose> poses;
    std::vector<int> apart;
    for (const PartChange& change : changes) {
        int moved = drawn->PartIndex(change.name);
        if (moved < 0) continue;
        const Matrix4& joint = drawn->Parts()[std::size_t(moved)].place;
        Vector2 x = Direction(change.angle);
        Matrix4 turn({x.x, x.y, 0, 0}, {-x.y, x.x, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1});
        // Rotates about the joint: it goes to the origin, turns and goes back. With a joint at 10,
        // 0 and an angle of 90, the point 15, 0 lands on 10, 5.
        poses.push_back({moved, change.isShown, Moved(joint * turn * glm::inverse(joint), change.by)});
        apart.push_back(moved);
    }
    // The shadow loop needs this order: a part's descendants have higher indices, below its `end`,
    // so parents come before their children.
    std::sort(poses.begin(), poses.end(), [](const auto& a, const auto& b) { return a.part < b.part; });

    auto drawShadow = [&](int of, const Matrix4& partPlace) {
        if (!scenery) return list.Shadow(*drawn, of, partPlace, tint.a, 1, apart);
        static std::vector<ArtVertex> corners;
        for (auto [height, strength] : SCENERY_SHADOWS) {
            const Art::Silhouette& shape = drawn->SilhouetteOf(of, apart, height);
            corners.clear();
            for (Vector2 p : shape.points) corners.push_back({p, PackColor(SHADOW_INK)});
            list.Triangles(corners, shape.indices, partPlace, Color{1, 1, 1, strength * tint.a});
        }
    };
    if (shadow) {
        drawShadow(index, place);
        Matrix4 partPlace = place;
        for (std::size_t i = 0; i < poses.size(); ++i) {
            // Parts that move cast their own shadows.
            bool isShown = poses[i].isShown;
            partPlace = place;
            for (std::size_t k = 0; k <= i; ++k) {
                // Only the part itself and its ancestors count. If part 2 has `end` 5, its move
                // also carries part 4, but not part 6. A hidden ancestor hides the part's shadow
                // too.
                if (poses[i].part >= drawn->Parts()[std::size_t(poses[k].part)].end) continue;
                partPlace = partPlace * poses[k].move;
                isShown = isShown && poses[k].isShown;
            }
            // `apart` lists what a shadow leaves out, so the part is taken off it for its own
            // shadow and put back for the next ones.
            std::erase(apart, poses[i].part);
            if (isShown) drawShadow(poses[i].part, partPlace);
            apart.push_back(poses[i].part);
        }
    }
    list.PartWithChildren(*drawn, index, place, tint, poses);
}

// ---------------------------------------------------------------------------------------------------- lines

// Draws a strip through the points, with the width widthOf(i) and the colour colorOf(i) at each.
template <class WidthOf, class ColorOf>
static void DrawStrip(DrawList& list, const std::vector<Vector2>& points, WidthOf widthOf, ColorOf colorOf) {
    if (points.size() < 2) return;
    std::vector<ArtVertex> corners;
    std::vector<std::uint32_t> indices;
    for (std::size_t i = 0; i < points.size(); ++i) {
        // The direction at a point runs from its predecessor to its successor, and at the ends
        // along the only segment there is. Neighbouring segments thus share corners and leave no
        // gaps.
        Vector2 along = Normalized(points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0]);
        Vector2 aside = Vector2(-along.y, along.x) * (widthOf(i) / 2);
        std::uint32_t color = PackColor(colorOf(i));
        corners.push_back({points[i] + aside, color});
        corners.push_back({points[i] - aside, color});
        // Joins each pair of corners to the pair before: the second point gives the triangles 0,
        // 1, 2 and 2, 1, 3.
        if (auto n = std::uint32_t(2 * i); i)
            indices.insert(indices.end(), {n - 2, n - 1, n, n, n - 1, n + 1});
    }
    list.Triangles(corners, indices);
}

REGISTER(LineRenderer)

Rect LineRenderer::Bounds() const {
    Rect around = Rect::Nothing();
    for (Vector3 point : points) around.Add(Rect::Around(Flat(point), Vector2(std::max(width, endWidth))));
    return around;
}

void LineRenderer::Draw(DrawList& list) const {
    std::vector<Vector2> flat;
    for (Vector3 point : points) flat.push_back(Flat(point));
    // DrawStrip asks for widths only with two or more points, so this never divides by zero. Three
    // points with widths from 4 to 2 get 4, 3 and 2.
    DrawStrip(
        list, flat, [&](std::size_t i) { return Lerp(width, endWidth, float(i) / float(flat.size() - 1)); },
        [&](std::size_t) { return tint; });
}

REGISTER(Trail)

void Trail::OnEnable() {
    Renderer::OnEnable();
    // Otherwise a strip would stretch from where the object was disabled to where it is now.
    Clear();
}

void Trail::Clear() {
    trail.clear();
}

// Points are kept oldest first, and a new one is added only after a move of more than one unit.
// Old ones expire even when nothing is emitted, so a stopped trail still fades out.
void Trail::OnAfterFrame() {
    double now = Clock::GameTime();
    std::erase_if(trail, [&](const Point& point) { return now - point.born > time; });
    if (isEmitting && (trail.empty() || Distance(trail.back().place, Position()) > 1))
        trail.push_back({Position(), now});
}

Rect Trail::Bounds() const {
    Rect around = Rect::Nothing();
    for (const Point& point : trail) around.Add(Rect::Around(Flat(point.place), Vector2(width + 2 * edge)));
    return around;
}

void Trail::Draw(DrawList& list) const {
    // Leaves out points ahead of the object, which is drawn a little behind its true position.
    Vector2 head = Vector2(InterpolatedTransform()[3]);
    // With points at x 0, 2 and 4 and the head at 3, the last one is dropped, as the strip would
    // otherwise fold back on itself. One point is always left.
    std::size_t count = trail.size();
    while (count > 1 && glm::dot(Flat(trail[count - 1].place) - head,
                                 Flat(trail[count - 1].place - trail[count - 2].place)) > 0)
        --count;
    std::vector<Vector2> points;
    std::vector<float> ages;
    for (std::size_t i = 0; i < count; ++i) {
        points.push_back(Flat(trail[i].place));
        // The share of its life that a point has used up: 0.15 seconds out of 0.3 give 0.5, so a
        // width from 8 to 0 is then 4.
        ages.push_back(std::clamp(float(Clock::GameTime() - trail[i].born) / time, 0.f, 1.f));
    }
    // Ties the strip to the object as drawn, closing the gap to the last recorded point.
    if (isEmitting) {
        points.push_back(head);
        ages.push_back(0);
    }
    auto widthAt = [&](std::size_t i) { return Lerp(width, endWidth, ages[i]); };
    // The border goes first, so that the trail covers its middle. It thins and fades with age: at
    // 0.5, a width of 4 with an edge of 2 gives 6.
    if (edge > 0)
        DrawStrip(
            list, points, [&](std::size_t i) { return widthAt(i) + 2 * edge * (1 - ages[i]); },
            [&](std::size_t i) { return edgeTint.WithAlpha(edgeTint.a * (1 - ages[i])); });
    DrawStrip(list, points, widthAt, [&](std::size_t i) { return Lerp(tint, endTint, ages[i]); });
}

// ----------------------------------------------------------------------------------------------------- text

REGISTER(WorldText)

TextStyle WorldText::Style() const {
    TextStyle style;
    style.size = size;
    style.color = tint;
    style.cutOutDigits = cutOutDigits;
    style.lines = 9;
    style.hasRim = !rim.empty();
    if (style.hasRim) {
        // A known colour name wins; anything else is read as hex.
        const Color* ink = Color::Named(rim);
        style.rim = ink ? *ink : Color::FromHex(rim);
    }
    return style;
}

Rect WorldText::Bounds() const {
    if (text.empty()) return Rect::Nothing();
    return Placed(Rect::Around(Vector2(0), Typesetter::Set(text, Style(), 0).size), Object().ToWorld());
}

void WorldText::Draw(DrawList& list) const {
    if (!text.empty())
        Typesetter::Draw(list, Typesetter::Set(text, Style(), 0), Style(), InterpolatedTransform());
}

// --------------------------------------------------------------------------------------------------- camera

REGISTER(Camera)

void Camera::OnEnable() {
    // A canvas camera stays out of the scene, so it never becomes the main camera.
    if (!canvas) RenderScene::Add(*this);
}

void Camera::OnDisable() {
    RenderScene::Remove(*this);
}

Ref<Camera> Camera::Main() {
    return RenderScene::MainCamera();
}

Rect Camera::Viewport() const {
    Vector2 screen = Host::ScreenSize();
    return Rect::Around(screen * 0.5f, screen * Vector2(1, viewportHeight));
}

Rect Camera::VisibleArea() const {
    Vector2 shown = Viewport().Size();
    // World units per pixel, or 1 on the canvas. A lower viewport keeps the visible height and
    // widens the view: at size 540, 1920 by 864 pixels show 2400 by 1080 units.
    return Rect::Around(Flat(Position()), shown * (canvas ? 1 : 2 * orthographicSize / shown.y));
}

// Goes by the point's share of the visible area, which isn't clamped, so points out of view land
// outside the viewport. With the camera at 0, 0, size 540 and a screen of 1920 by 1080, x 480 has
// share 0.75 and lands on 1440.
Vector3 Camera::WorldToScreen(Vector3 world) const {
    Rect seen = VisibleArea(), shown = Viewport();
    Vector2 share = (Flat(world) - seen.min) / seen.Size();
    return {shown.min + share * shown.Size(), world.z - Position().z};
}

// The inverse of WorldToScreen, depth included: a screen z of 0 gives a point at the camera's own
// z.
Vector3 Camera::ScreenToWorld(Vector3 screen) const {
    Rect seen = VisibleArea(), shown = Viewport();
    return {seen.min + (Flat(screen) - shown.min) / shown.Size() * seen.Size(), screen.z + Position().z};
}
