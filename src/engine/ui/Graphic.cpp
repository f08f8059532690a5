/*
 * Draws the contents of UI elements: pieces, other art, texts, skeletons and particles. A `Draw`
 * gets its element and an alpha from outside, multiplies that alpha into its own tint and adds to
 * the `DrawList`. Translated texts, text layouts and clipped art are worked out during drawing and
 * kept in mutable members, so a setter that changes their input has to reset them. What affects an
 * element's size also marks the element for layout. The language is shared state of the file: a
 * suffix for pieces, and a translator with a version number for texts.
 */
#include "engine/ui/Graphic.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/host/Screen.h"
#include "engine/render/Particles.h"
#include "engine/render/UiArt.h"
#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/CanvasKeeper.h"
#include "engine/ui/Layout.h"

DEFINE_FIELDS(Graphic)

void Graphic::SetInk(std::string_view name) {
    // A name that isn't known is logged by `Layouts::Ink` and gives a default `Color`, here still
    // with the old alpha.
    tint = Layouts::Ink(name).WithAlpha(tint.a);
}

// -------------------------------------------------------------------------------------------------- images

namespace {

// Suffix of translated pieces, without the underscore. While it is empty, `Draw` doesn't look for
// them.
std::string language;

// Returns a piece, or null if there is none: not every piece has a pressed or a Chinese version.
Ref<Art> FindPiece(const std::string& name) {
    // Remembers for each name whether the file exists, also when it doesn't, so that drawing a
    // piece without such a version doesn't ask for the file again in each frame. An art that came
    // back null is requested again at the next call.
    static std::unordered_map<std::string, std::pair<bool, Ref<Art>>> known;
    auto [found, isNew] = known.try_emplace(name);
    auto& [exists, art] = found->second;
    if (isNew) exists = Resources::Exists("ui/pieces/" + name + ".svg");
    if (exists && !art) art = Art::Load("ui/pieces/" + name);
    return art;
}

}  // namespace

REGISTER(Image)

void Image::SetPiece(std::string name) {
    // The name alone isn't enough to return early: `SetArt` empties `piece`, so `SetPiece("")`
    // after it must go on and remove the art.
    if (name == piece && art.empty()) return;
    piece = std::move(name);
    art.clear();
    Element* element = Element::Of(Object());
    if (!element) return;
    // The element holds its own copy of the size, which has to follow the piece before the next
    // layout.
    element->pieceSize = PieceSize();
    element->MarkForLayout();
}

// Also removes the offset, so the art is fitted into the element, and the clip outline with the
// triangles cut from the previous art. An outline must therefore be set after the art.
void Image::SetArt(std::string artPath, std::string part) {
    piece.clear();
    art = std::move(artPath);
    artPart = std::move(part);
    artOffset.reset();
    SetClipOutline({});
}

// The shorter overload resets `artOffset`, so it has to run before the offset is stored.
void Image::SetArt(std::string artPath, std::string part, Vector2 offset, float scale) {
    SetArt(std::move(artPath), std::move(part));
    artOffset = offset;
    artScale = scale;
}

// Dropping the cut triangles makes the next `DrawArt` cut them again with the new outline.
void Image::SetClipOutline(std::vector<Vector2> outline) {
    clipOutline = std::move(outline);
    cutCorners.clear();
    cutTriangles.clear();
}

Vector2 Image::PieceSize() const {
    if (piece.empty()) return Vector2(0);
    Ref<Art> drawing = Art::Load("ui/pieces/" + piece);
    return drawing ? drawing->Bounds().Size() : Vector2(0);
}

// The depth is stored in the pressed drawing itself, as its data `sink`. Without a pressed version
// it is 0.
float Image::PressDepth() const {
    Ref<Art> pressed = piece.empty() ? nullptr : FindPiece(piece + "_pressed");
    return pressed ? float(ParseNumber(pressed->Data("sink"))) : 0;
}

void Image::SetLanguage(std::string name) {
    language = std::move(name);
}

// Art wins over a piece. Among pieces, a translated version comes first, then the pressed one,
// then the plain one. The translated version is drawn in its own size, not stretched to the
// element.
void Image::Draw(DrawList& list, const Element& element, float alpha) const {
    const Matrix4 middle = element.MiddleToWorld();
    const Color color = tint.WithAlpha(tint.a * alpha);
    if (!art.empty()) return DrawArt(list, middle, element.Size(), color);
    if (piece.empty()) return;
    if (!language.empty())
        if (Ref<Art> words = FindPiece(piece + "_" + language))
            return UiArt::Draw(list, *words, middle, words->Bounds().Size(), color, fill);
    Ref<Art> shown = isPressed ? FindPiece(piece + "_pressed") : nullptr;
    if (!shown) shown = Art::Load("ui/pieces/" + piece);
    if (shown) UiArt::Draw(list, *shown, middle, element.Size(), color, fill);
}

namespace {

// Clips a convex shape: keeps what is on the left side of the line from `a` to `b`.
void KeepLeftOf(std::vector<Vector2>& shape, Vector2 a, Vector2 b) {
    // Cross product: positive on the left of the line, 0 on it. With a = (0, 0) and b = (1, 0),
    // the point (3, 2) gives 2, so it is on the left.
    auto side = [&](Vector2 p) { return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x); };
    if (std::all_of(shape.begin(), shape.end(), [&](Vector2 p) { return side(p) >= 0; })) return;
    std::vector<Vector2> left;
    for (std::size_t i = 0; i < shape.size(); ++i) {
        const Vector2 from = shape[i], to = shape[(i + 1) % shape.size()];
        const float start = side(from), end = side(to);
        if (start >= 0) left.push_back(from);
        // An edge with one end on each side gets a new corner where it crosses the line. With
        // start = 3 and end = -1, that is 3/4 of the way. The signs differ, so the divisor can't
        // be 0.
        if ((start < 0) != (end < 0)) left.push_back(from + (to - from) * (start / (start - end)));
    }
    shape = std::move(left);
}

constexpr float SHADOW_UNIT = 0.7f;  // scale of shadows on the canvas; in the world, it is 1

}  // namespace

// Cuts shadow and art into triangles relative to the element's middle, given that `place` maps the
// drawing to there. The result stays valid when the element moves.
void Image::ClipArt(const Art& drawing, int part, const Matrix4& place, float scale) const {
    std::vector<Vector2> shape;
    // Radius of the largest circle around the middle that fits into the outline: shapes inside it need no
    // clipping.
    float room = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < clipOutline.size(); ++i) {
        const Vector2 from = clipOutline[i],
                      side = glm::normalize(clipOutline[(i + 1) % clipOutline.size()] - from);
        // Distance of the edge from the middle. The edge from (50, -50) to (50, 50) has the
        // direction (0, 1) and gives 50. It is positive only for a counter-clockwise outline with
        // the middle inside.
        room = std::min(room, from.x * side.y - from.y * side.x);
    }
    // Clips `shape` in place, one outline edge after the other, and appends what is left. An empty
    // shape ends the loop early.
    auto add = [&](std::uint32_t color) {
        if (!std::ranges::all_of(shape, [&](Vector2 corner) { return glm::length(corner) < room; }))
            for (std::size_t i = 0; i < clipOutline.size() && !shape.empty(); ++i)
                KeepLeftOf(shape, clipOutline[i], clipOutline[(i + 1) % clipOutline.size()]);
        const auto first = std::uint32_t(cutCorners.size());
        for (Vector2 corner : shape) cutCorners.push_back({corner, color});
        // A convex shape becomes a fan around its first corner: five corners give 0-1-2, 0-2-3 and
        // 0-3-4. Fewer than three corners give no triangle.
        for (std::uint32_t i = 2; i < shape.size(); ++i)
            cutTriangles.insert(cutTriangles.end(), {first, first + i - 1, first + i});
    };
    auto placed = [&](Vector2 point) { return Vector2(place * Vector4(point, 0, 1)); };

    // The same scale as in the unclipped `Shadow` call of `DrawArt`. The shadow is added first, so
    // its triangles come before those of the art.
    const Vector2 behind = DrawList::SHADOW_OFFSET * SHADOW_UNIT * scale;
    const Art::Silhouette& shade = drawing.SilhouetteOf(part);
    for (std::size_t i = 0; i + 2 < shade.indices.size(); i += 3) {
        shape.clear();
        for (std::size_t k = i; k < i + 3; ++k)
            shape.push_back(placed(shade.points[shade.indices[k]]) + behind);
        add(PackColor(SHADOW_INK.WithAlpha(0.2f)));
    }
    const ArtPart& group = drawing.Parts()[std::size_t(part)];
    for (int r = group.firstRun; r < group.endRun; ++r) {
        const Art::Run& run = drawing.Runs()[std::size_t(r)];
        // Leaves out runs whose part is hidden by a part with a higher index than the drawn one.
        // With `hiddenBy` equal to `part` or lower, they are kept.
        if (drawing.Parts()[std::size_t(run.part)].hiddenBy > part) continue;
        for (std::uint32_t i = run.first; i + 2 < run.first + run.count; i += 3) {
            shape.clear();
            for (std::uint32_t k = i; k < i + 3; ++k)
                shape.push_back(placed(drawing.Vertices()[drawing.Indices()[k]].position));
            // The colour of the first corner is used for the whole triangle, so the new corners
            // made by clipping need no blended colour.
            add(drawing.Vertices()[drawing.Indices()[i]].color);
        }
    }
}

// Places the art in one of two ways, by offset and scale or fitted into the element, then draws it
// whole or clipped. If the drawing or the part is missing, nothing is drawn.
void Image::DrawArt(DrawList& list, const Matrix4& middle, Vector2 size, Color color) const {
    Ref<Art> drawing = Art::Load(art);
    int part = drawing ? drawing->PartIndex(artPart) : -1;
    if (part < 0) return;
    Matrix4 place;
    float scale = artScale;
    if (artOffset) {
        place = glm::translate(middle, Vector3(*artOffset, 0));
        // The inverse cancels the place that the part has within its drawing, so that the offset
        // and the scale alone decide where it goes.
        place = glm::scale(place, Vector3(scale)) * glm::inverse(drawing->Parts()[std::size_t(part)].place);
    } else {
        const Rect bounds = drawing->BoundsOf(part);
        // The smaller ratio keeps all of the art inside. Art of 200 x 40 in an element of 100 x 60
        // gives 0.5 and 1.5, so it is shown as 100 x 20.
        scale = std::min(size.x / bounds.Size().x, size.y / bounds.Size().y);
        place = glm::scale(middle, Vector3(scale));
        // Applied to the points before the scale, so it is in units of the drawing: it moves the
        // centre of the bounds to 0,0.
        place = glm::translate(place, Vector3(-bounds.Center(), 0));
    }
    if (!clipOutline.empty()) {
        // The inverse of `middle` takes the element's own place out of the cached corners, and
        // `Triangles` puts the current one back in. The tint is also passed there, so fading needs
        // no new cut.
        if (cutCorners.empty()) ClipArt(*drawing, part, glm::inverse(middle) * place, scale);
        return list.Triangles(cutCorners, cutTriangles, middle, color);
    }
    list.Shadow(*drawing, part, place, color.a, SHADOW_UNIT * scale);
    list.PartWithChildren(*drawing, part, place, color);
}

// --------------------------------------------------------------------------------------------------- texts

namespace {

std::function<std::string(const std::string&)> translate;
int languageVersion = 0;  // grows with each change of language

// Compares what the line breaking is redone for. Colours are left out, so a change of ink keeps
// the layout.
bool HaveSameLayout(const TextStyle& a, const TextStyle& b) {
    return a.size == b.size && a.spacing == b.spacing && a.lines == b.lines &&
           a.cutOutDigits == b.cutOutDigits;
}

void MarkAll(SceneObject& object) {
    if (Element* element = Element::Of(object)) element->MarkForLayout();
    for (SceneObject* child : object.Children()) MarkAll(*child);
}

}  // namespace

REGISTER(Label)

const std::string& Label::Text() const {
    // Translates on demand, when the language has changed since the last time. A text without a
    // key is left as it was set.
    if (translatedVersion != languageVersion && !key.empty()) {
        auto say = [](const std::string& word) { return translate ? translate(word) : word; };
        std::vector<std::string> said;
        // Values go through the translator too, so they can be keys themselves. Without a
        // translator, words stay as they are.
        for (const std::string& value : values) said.push_back(say(value));
        text = FormatTexts(say(key), said);
        layoutWidth = -1;
    }
    translatedVersion = languageVersion;
    return text;
}

void Label::SetText(std::string newText) {
    // With a key, even an equal text must go on: the key has to be cleared, or the next change of
    // language would replace the text.
    if (key.empty() && newText == text) return;
    key.clear();
    text = std::move(newText);
    InvalidateText();
}

void Label::SetKey(std::string newKey, std::vector<std::string> newValues) {
    key = std::move(newKey);
    values = std::move(newValues);
    // `Text` doesn't rewrite the text when the key is empty, so the old one has to be removed
    // here.
    if (key.empty()) text.clear();
    InvalidateText();
}

void Label::InvalidateText() {
    // Versions start at 0 and grow, so -1 can't match one. Likewise, -1 is no width of an element,
    // which forces a new layout.
    translatedVersion = -1;
    layoutWidth = -1;
    if (Element* element = Element::Of(Object())) element->MarkForLayout();
}

void Label::SetInks(const TextStyle& look) {
    tint = look.color.WithAlpha(tint.a);
    style.hasShade = look.hasShade;
    style.shade = look.shade;
    style.hasRim = look.hasRim;
    style.rim = look.rim;
}

const TextLayout& Label::Set(float width) const {
    // Must come before the comparison: a new translation resets `layoutWidth`.
    const std::string& shown = Text();
    if (layoutWidth != width || !HaveSameLayout(style, layoutStyle)) {
        layout = Typesetter::Set(shown, style, width);
        layoutStyle = style;
        layoutWidth = width;
    }
    return layout;
}

Vector2 Label::TextSize() const {
    return {Typesetter::Width(Text(), style), Typesetter::LINE_HEIGHT * style.size};
}

void Label::Draw(DrawList& list, const Element& element, float alpha) const {
    if (Text().empty()) return;
    TextStyle shown = style;
    shown.color = tint;
    Typesetter::Draw(list, Set(element.Size().x), shown, element.MiddleToWorld(), alpha);
}

void Label::SetTranslator(std::function<std::string(const std::string&)> translator) {
    translate = std::move(translator);
    RefreshAll();
}

void Label::RefreshAll() {
    // Texts notice the new version when they are next read. The elements are marked as well
    // because a translated text can have another size.
    ++languageVersion;
    for (SceneObject* root : Scene::Roots()) MarkAll(*root);
}

// ----------------------------------------------------------------------------------- skeletons and effects

REGISTER(SkeletonGraphic)

void SkeletonGraphic::OnEnable() {
    if (Ref<Skeleton> skeleton = Get<Skeleton>()) skeleton->SetDrawnBy(this);
}

void SkeletonGraphic::Draw(DrawList& list, const Element& element, float alpha) const {
    Ref<Skeleton> skeleton = Get<Skeleton>();
    if (!skeleton || !skeleton->IsEnabled()) return;
    // Both tints and the alpha are multiplied: 0.5 from the graphic, 0.8 from the skeleton and 0.5
    // from outside give an alpha of 0.2.
    Color all = tint * skeleton->Tint();
    skeleton->DrawAt(list, element.MiddleToWorld(), all.WithAlpha(all.a * alpha));
}

REGISTER(EffectGraphic)

void EffectGraphic::OnEnable() {
    Ref<ParticleEffect> effect = Get<ParticleEffect>();
    if (!effect) return;
    effect->SetDrawnBy(this);
    effect->SetGround(-Host::ScreenSize().y / 2);  // particles land on the lower edge of the screen
}

// The element isn't used: its matrix isn't passed on to the particles.
void EffectGraphic::Draw(DrawList& list, const Element&, float alpha) const {
    if (Ref<ParticleEffect> effect = Get<ParticleEffect>())
        effect->DrawAll(list, tint.WithAlpha(tint.a * alpha));
}

// ------------------------------------------------------------------------------------------- in the world

REGISTER(WorldCanvas)

Rect WorldCanvas::Bounds() const {
    // Starts from nothing and grows by the corners of the same items that `Draw` gathers.
    Rect bounds = Rect::Nothing();
    for (const CanvasKeeper::Item& item : CanvasKeeper::Gather(Object()))
        for (Vector2 corner : item.element->WorldCorners()) bounds.Add(corner);
    return bounds;
}

void WorldCanvas::Draw(DrawList& list) const {
    CanvasKeeper::Draw(list, CanvasKeeper::Gather(Object()), nullptr);
}

// ---------------------------------------------------------------------------------- text styles in content

void Value<TextStyle>::Read(TextStyle& style, const Json& json, Reader& reader) {
    // The style keeps its former values when the JSON isn't an object.
    if (!json.is_object()) return reader.Complain("expected a text style such as {\"ink\": \"paper\"}");
    for (const auto& [name, value] : json.items()) {
        Reader::PathScope inside(reader, name);
        if (name == "ink") {
            Value<Color>::Read(style.color, value, reader);
        } else if (name == "shade") {
            Value<Color>::Read(style.shade, value, reader);
            // Naming a shade switches it on, and the same goes for a rim. A missing member doesn't
            // switch it off in a style that already has it.
            style.hasShade = true;
        } else if (name == "rim") {
            Value<Color>::Read(style.rim, value, reader);
            style.hasRim = true;
        } else {
            reader.Complain("a text style can only have ink, shade and rim");
        }
    }
}

// Leaves out a shade or rim that is switched off, so that reading the result doesn't switch it on.
Json Value<TextStyle>::Write(const TextStyle& style) {
    Json json{{"ink", Value<Color>::Write(style.color)}};
    if (style.hasShade) json["shade"] = Value<Color>::Write(style.shade);
    if (style.hasRim) json["rim"] = Value<Color>::Write(style.rim);
    return json;
}
