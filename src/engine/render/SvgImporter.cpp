// Reads SVG drawings: shapes in a single colour each, in nested groups with opacity and transforms. Visible
// elements that need more than that, such as texts or strokes, are errors.

#include <pugixml.hpp>

#include "engine/core/Text.h"
#include "engine/render/DrawList.h"
#include "engine/render/SvgStyle.h"
#include "engine/render/Tessellator.h"

namespace {

constexpr float FLATNESS_TOLERANCE = 0.15f;  // how far a line segment may lie off its curve, in units

// A 2 x 3 matrix, with its values in the order of SVG's matrix(a b c d e f).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;
    Vector2 operator*(Vector2 p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
    Affine operator*(const Affine& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,     a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.e + c * o.f + e, b * o.e + d * o.f + f};
    }
    float Scale() const { return std::sqrt(std::abs(a * d - b * c)); }
};

// Clips a ring at the line x = `line` (axis 0) or y = `line` (axis 1). With `side` 1 it keeps the larger
// coordinates, with -1 the smaller ones.
void ClipAtLine(Ring& ring, int axis, float line, float side) {
    Ring kept;
    for (std::size_t i = 0; i < ring.size(); ++i) {
        Vector2 p = ring[i], q = ring[i + 1 == ring.size() ? 0 : i + 1];
        float dp = (p[axis] - line) * side, dq = (q[axis] - line) * side;
        if (dp >= 0) kept.push_back(p);
        if ((dp > 0 && dq < 0) || (dp < 0 && dq > 0)) {
            Vector2 cut = p + (q - p) * (dp / (dp - dq));
            cut[axis] = line;
            kept.push_back(cut);
        }
    }
    ring = std::move(kept);
}

// Advice about elements that can't be drawn, by the beginning of their tag.
constexpr std::pair<std::string_view, std::string_view> ELEMENT_ADVICE[] = {
    {"text", "can't be drawn: convert it to paths"},
    {"use", "is a clone, which can't be drawn: unlink it"},
    {"image", "can't be drawn: trace it, or delete it"},
    {"svg", "is a drawing inside the drawing: ungroup it"},
    {"switch", "can't be read: ungroup it"},
    {"animate", "is an animation, which can't be drawn: delete it"},
};

constexpr std::string_view SHAPES[] = {"path", "circle", "ellipse", "rect", "line", "polyline", "polygon"};

// These are never drawn, even if they contain shapes.
constexpr std::string_view INVISIBLE_ELEMENTS[] = {
    "defs", "metadata",       "title",          "desc",    "style",  "symbol", "clipPath",
    "mask", "linearGradient", "radialGradient", "pattern", "filter", "marker",
};

bool IsOneOf(std::string_view tag, std::span<const std::string_view> tags) {
    return std::find(tags.begin(), tags.end(), tag) != tags.end();
}

// Drawing programs give every element an id, such as path12, g8-3 or Layer_1. Elements keep it when they are
// converted: a path can be called circle36, and a group text4.
bool IsGeneratedId(std::string_view id, std::string_view tag) {
    for (const std::string_view word :
         {"path", "circle", "ellipse", "rect", "line", "polyline", "polygon", "g", "text", "use", "layer"}) {
        if (id.size() <= word.size() || !EqualsIgnoringCase(id.substr(0, word.size()), word)) continue;
        // With an underscore, only an element's own tag counts: a group called line_1 is a part of a
        // location.
        const bool canHaveUnderscore = word == tag || word == "layer";
        return id.find_first_not_of(canHaveUnderscore ? "0123456789-_" : "0123456789-", word.size()) ==
               std::string_view::npos;
    }
    return false;
}

}  // namespace

class SvgImporter {
public:
    SvgImporter(std::string_view text, std::string name, bool isScenery, Art& art)
        : text(text), name(std::move(name)), isScenery(isScenery), art(art) {}

    void Read() {
        const pugi::xml_node root = Parse();
        ReadElement(root, Level());
        if (!faults.empty()) ThrowFaults();
        element = root;
        if (art.outlines.empty() && art.parts.size() == 1) Fail("the drawing is empty");
        art.MakeTriangles();
    }

private:
    // What an element passes on to those in it.
    struct Level {
        Affine place{1, 0, 0, -1, 0, 0};
        SvgStyle style;
        float opacity = 1;
        int part = -1;
        bool isSkipped = false;    // opacity 0 without an id: never drawn
        int transparentGroup = 0;  // number of the half-transparent group that it is in; 0: none
        int depth = 0;
    };
    struct Fault {
        std::size_t offset;  // of the element in the file
        std::string what;
    };

    // ------------------------------------------------------------------------------------------- document

    // Returns the <svg> element.
    pugi::xml_node Parse() {
        // parse_default would also convert line breaks, which takes longer. With encoding_auto, errors in
        // files that aren't UTF-8 would get wrong places.
        const pugi::xml_parse_result result = document.load_buffer(
            text.data(), text.size(), pugi::parse_cdata | pugi::parse_escapes, pugi::encoding_utf8);
        if (result.status == pugi::status_no_document_element) Fail("there is no <svg>");
        if (!result) {
            const std::size_t start = std::min(text.rfind('<', std::size_t(result.offset)), text.size());
            if (std::size_t(result.offset) + 1 >= text.size())
                Fail(start, "the file ends before all elements are closed");
            const std::string_view tag = text.substr(start, text.find_first_of(" >\t\r\n", start) - start);
            Fail(start, Format("{}> is damaged: {}", tag, result.description()));
        }
        element = document.document_element();
        if (Tag(element) != "svg" || element.next_sibling()) Fail("everything must be in a single <svg>");
        // Style sheets are errors, as they could set colours anywhere in the drawing.
        const auto isSheet = [](pugi::xml_node node) { return Tag(node) == "style" && *node.child_value(); };
        if (const pugi::xml_node sheet = document.find_node(isSheet))
            faults.push_back(
                Describe(sheet, "is a style sheet, which can't be read: save colours as attributes instead"));
        return element;
    }
    static std::string_view Tag(pugi::xml_node node) {
        const std::string_view name = node.name();
        return name.starts_with("svg:") ? name.substr(4) : name;
    }
    std::string_view Get(const char* key) const { return element.attribute(key).value(); }

    // ------------------------------------------------------------------------------------------- errors

    // For errors after which the drawing can't be read any further.
    [[noreturn]] void Fail(const std::string& what) { Fail(OffsetOf(element), what); }
    [[noreturn]] void Fail(std::size_t offset, const std::string& what) {
        faults.push_back({offset, what});
        ThrowFaults();
    }
    [[noreturn]] void ThrowFaults() const {
        constexpr std::size_t MOST = 20;
        std::vector<std::string> shown;
        for (const Fault& fault : std::span(faults).first(std::min(faults.size(), MOST)))
            shown.push_back(Place(fault.offset) + fault.what);
        if (faults.size() > MOST) shown.push_back(Format("{}: {} more errors", name, faults.size() - MOST));
        throw ContentError(Join(shown, "\n"));
    }
    std::string Place(std::size_t offset) const {
        const std::string_view before = text.substr(0, offset);
        const auto line = std::count(before.begin(), before.end(), '\n') + 1;
        return Format("{}, line {}, column {}: ", name, line, offset - (before.rfind('\n') + 1) + 1);
    }
    static std::size_t OffsetOf(pugi::xml_node node) {
        return node ? std::size_t(node.offset_debug()) - 1
                    : 0;  // offset_debug() is that of the name, after "<"
    }
    static Fault Describe(pugi::xml_node node, std::string_view fault) {
        const std::string id = node.attribute("id").value();
        return {OffsetOf(node),
                Format("<{}{}> {}", Tag(node), id.empty() ? "" : " id=\"" + id + "\"", fault)};
    }

    // ------------------------------------------------------------------------------------------- numbers

    // Larger values are errors: their curves would get far too many points.
    static constexpr float LARGEST = 100'000, LARGEST_SCALE = 1000;

    // Takes the next number from the front of a list. Returns false if there is none.
    bool NextNumber(std::string_view& list, float& value) {
        if (!TakeSvgNumber(list, value)) return false;
        if (std::abs(value) > LARGEST) Fail(Format("a number is larger than {}", LARGEST));
        return true;
    }
    // Returns a length in pixels.
    float Number(const char* key) {
        static constexpr std::pair<std::string_view, float> UNITS[] = {
            {"", 1},         {"px", 1}, {"in", 96}, {"cm", 96 / 2.54f}, {"mm", 96 / 25.4f},
            {"pt", 4 / 3.f}, {"pc", 16}};
        std::string_view value = Get(key);
        float number = 0;
        if (value.empty()) return 0;
        if (NextNumber(value, number))
            for (const auto& [unit, pixels] : UNITS)
                if (Trim(value) == unit) return number * pixels;
        Fail(Format("{} must be a number, not {}", key, Get(key)));
    }

    Affine Transform() {
        Affine all;
        std::string_view list = Get("transform");
        while (true) {
            std::size_t start = list.find_first_not_of(" ,\t\r\n");
            if (start == std::string_view::npos) return all;
            std::size_t open = list.find('(', start), close = list.find(')', start);
            if (open == std::string_view::npos || close == std::string_view::npos || close < open)
                Fail("a bracket is missing in the transform");
            std::string_view kind = Trim(list.substr(start, open - start));
            std::string_view numbers = list.substr(open + 1, close - open - 1);
            list.remove_prefix(close + 1);
            float v[6];
            int count = 0;
            while (count < 6 && NextNumber(numbers, v[count])) ++count;
            if (kind == "translate" && count >= 1) {
                all = all * Affine{1, 0, 0, 1, v[0], count > 1 ? v[1] : 0};
            } else if (kind == "scale" && count >= 1) {
                all = all * Affine{v[0], 0, 0, count > 1 ? v[1] : v[0], 0, 0};
            } else if (kind == "rotate" && (count == 1 || count == 3)) {
                Vector2 x = Direction(v[0]);
                Affine turn{x.x, x.y, -x.y, x.x, 0, 0};
                if (count == 3)
                    turn = Affine{1, 0, 0, 1, v[1], v[2]} * turn * Affine{1, 0, 0, 1, -v[1], -v[2]};
                all = all * turn;
            } else if (kind == "skewX" && count == 1) {
                all = all * Affine{1, 0, std::tan(glm::radians(v[0])), 1, 0, 0};
            } else if (kind == "skewY" && count == 1) {
                all = all * Affine{1, std::tan(glm::radians(v[0])), 0, 1, 0, 0};
            } else if (kind == "matrix" && count == 6) {
                all = all * Affine{v[0], v[1], v[2], v[3], v[4], v[5]};
            } else {
                Fail("unsupported transform, or a wrong number of values: " + std::string(kind));
            }
        }
    }

    // ------------------------------------------------------------------------------------------- groups

    static constexpr int DEEPEST = 200;  // groups in each other; the stack is large enough for thousands

    void ReadElement(pugi::xml_node node, Level level) {
        element = node;
        const std::string_view tag = Tag(node);
        const bool isRoot = level.part < 0, isShape = IsOneOf(tag, SHAPES);
        if (++level.depth > DEEPEST)
            Fail(Format("elements are nested more than {} deep: ungroup some", DEEPEST));
        level.style = level.style.OfChild(node);
        const bool isPart = isRoot || (!Get("id").empty() && !IsGeneratedId(Get("id"), tag));
        const bool isHidden = EqualsIgnoringCase(level.style.display, "none");
        if (isHidden && !isPart) return;
        std::optional<float> opacity = ParseSvgOpacity(level.style.opacity);
        if (!opacity) Fail(Format("opacity must be a number, not {}", level.style.opacity));
        if (isHidden) opacity = 0;

        if (isRoot) ReadBounds();
        if (!isRoot && !Get("transform").empty()) level.place = level.place * Transform();
        if (!(level.place.Scale() <= LARGEST_SCALE))  // also if it isn't a number
            Fail(Format("the transforms scale by more than {}", LARGEST_SCALE));
        if (isPart) {
            level.transparentGroup = 0;
            AddPart(level);
            if (!isRoot && *opacity == 0) {  // the game can show it later
                art.parts.back().hidden = true;
                art.parts.back().hiddenBy = level.part;
                opacity = 1;
            }
        }
        level.opacity *= *opacity;
        level.isSkipped |= *opacity == 0;
        if (!isShape && *opacity < 1 && !level.transparentGroup) level.transparentGroup = ++transparentGroups;
        const std::size_t effectsAbove = effects.size();
        if (!level.style.unsupported.empty()) effects.push_back(Describe(node, level.style.unsupported));

        const bool isVisible = !level.isSkipped && EqualsIgnoringCase(level.style.visibility, "visible");
        if (isShape && isVisible) Shape(level);
        if (isShape || isRoot || tag == "g" || tag == "a")
            ReadChildren(node, level, isShape);
        else if (isVisible)
            ReportUnsupported(node);
        if (isPart) art.parts[std::size_t(level.part)].end = int(art.parts.size());
        effects.resize(std::min(effects.size(), effectsAbove));
    }

    void ReadChildren(pugi::xml_node node, const Level& level, bool isShape) {
        for (const pugi::xml_node child : node.children()) {
            const std::string_view tag = Tag(child);  // "" for text
            // Tags with a colon belong to drawing programs.
            if (tag.empty() || tag.find(':') != std::string_view::npos || IsOneOf(tag, INVISIBLE_ELEMENTS))
                continue;
            if (isShape)
                faults.push_back(Describe(child, "can't be drawn inside another shape: delete it"));
            else
                ReadElement(child, level);
        }
    }

    void ReportUnsupported(pugi::xml_node node) {
        const std::string_view tag = Tag(node);
        std::string_view advice = "can't be drawn: convert it to paths, or delete it";
        for (const auto& [element, known] : ELEMENT_ADVICE)
            if (tag.starts_with(element)) advice = known;
        const auto isText = [](pugi::xml_node inner) { return *inner.value() != 0; };
        if (tag != "text" || node.find_node(isText)) faults.push_back(Describe(node, advice));
    }

    void ReadBounds() {
        std::string_view box = Get("viewBox");
        float x = 0, y = 0, width = 0, height = 0;
        if (box.empty()) {
            if (Get("width").empty() || Get("height").empty() || Get("width").ends_with("%"))
                Fail("the drawing needs a viewBox");
            width = Number("width");
            height = Number("height");
        } else if (!NextNumber(box, x) || !NextNumber(box, y) || !NextNumber(box, width) ||
                   !NextNumber(box, height)) {
            Fail("viewBox needs four numbers");
        }
        art.bounds = {{x, -y - height}, {x + width, -y}};
    }

    void AddPart(Level& level) {
        ArtPart part;
        if (!art.parts.empty()) part.name = Get("id");  // the name of the root part is always ""
        part.parent = level.part;
        if (part.parent >= 0) part.hiddenBy = art.parts[std::size_t(level.part)].hiddenBy;
        const Affine& m = level.place;  // y points up in the part's own space too
        part.place = Matrix4({m.a, m.b, 0, 0}, {-m.c, -m.d, 0, 0}, {0, 0, 1, 0}, {m.e, m.f, 0, 1});
        for (const pugi::xml_attribute attribute : element.attributes())
            if (const std::string_view key = attribute.name(); key.starts_with("data-"))
                part.data.emplace_back(key.substr(5), attribute.value());
        level.part = int(art.parts.size());
        art.parts.push_back(std::move(part));
    }

    // ------------------------------------------------------------------------------------------- shapes

    void Shape(const Level& level) {
        shapeScale = std::max(level.place.Scale(), 0.001f);
        ReadRings();
        const Color ink = FillColor(level.style);
        const bool hasStroke = !rings.empty() && level.style.HasStroke();
        if (hasStroke)
            faults.push_back(Describe(element, "has a stroke, which can't be drawn: convert it to a path"));
        if (!rings.empty() && (hasStroke || ink.a > 0)) {
            faults.insert(faults.end(), effects.begin(), effects.end());
            effects.clear();
        }
        PlaceRings(level.place);
        if (EqualsIgnoringCase(level.style.fillRule, "evenodd")) rings = tessellator.FromEvenOdd(rings);
        if (rings.empty() || ink.a == 0) return;
        const float opacity = level.opacity * ink.a;
        art.outlines.push_back(
            {level.part, opacity, PackColor(ink.WithAlpha(opacity)), level.transparentGroup, rings});
    }

    // Reads the outlines of the element, in its own coordinates.
    void ReadRings() {
        rings.clear();
        const std::string_view tag = Tag(element);
        if (tag == "path") {
            Path(Get("d"));
        } else if (tag == "circle") {
            Ellipse({Number("cx"), Number("cy")}, {Number("r"), Number("r")});
        } else if (tag == "ellipse") {
            Ellipse({Number("cx"), Number("cy")}, {Number("rx"), Number("ry")});
        } else if (tag == "rect") {
            Rectangle();
        } else if (tag == "line") {
            rings.push_back({{Number("x1"), Number("y1")}, {Number("x2"), Number("y2")}});
        } else {
            std::string_view list = Get("points");
            Ring ring;
            for (Vector2 p; NextNumber(list, p.x);) {
                if (!NextNumber(list, p.y)) Fail("the last point has no y");
                ring.push_back(p);
            }
            if (!ring.empty()) rings.push_back(std::move(ring));
        }
    }

    void Rectangle() {
        const Vector2 low(Number("x"), Number("y")), size(Number("width"), Number("height"));
        if (size.x <= 0 || size.y <= 0) return;
        const Vector2 high = low + size;
        Vector2 r(Number("rx"), Number("ry"));  // of the corners; one of the two can be missing
        if (Get("rx").empty()) r.x = r.y;
        if (Get("ry").empty()) r.y = r.x;
        if (r.x <= 0 || r.y <= 0) {
            rings.push_back({low, {high.x, low.y}, high, {low.x, high.y}});
            return;
        }
        r = glm::min(r, size * 0.5f);
        rings.push_back({{low.x + r.x, low.y}, {high.x - r.x, low.y}});
        Arc(r, 0, false, true, {high.x, low.y + r.y});
        rings.back().emplace_back(high.x, high.y - r.y);
        Arc(r, 0, false, true, {high.x - r.x, high.y});
        rings.back().emplace_back(low.x + r.x, high.y);
        Arc(r, 0, false, true, {low.x, high.y - r.y});
        rings.back().emplace_back(low.x, low.y + r.y);
        Arc(r, 0, false, true, {low.x + r.x, low.y});
    }

    // Transforms the rings to the drawing's space, clips them if it is a scenery layer, and removes those
    // with fewer than three points.
    void PlaceRings(const Affine& place) {
        Rect bounds = Rect::Nothing();
        for (Ring& ring : rings) {
            for (Vector2& p : ring) {
                p = place * p;
                bounds.Add(p);
            }
        }
        if (isScenery) {
            Rect clipArea{art.bounds.min, art.bounds.max + Vector2(0.5f, 0)};  // overlap that hides seams
            if (bounds.min.x < clipArea.min.x) Cut(0, clipArea.min.x, 1);
            if (bounds.max.x > clipArea.max.x) Cut(0, clipArea.max.x, -1);
            if (bounds.min.y < clipArea.min.y) Cut(1, clipArea.min.y, 1);
            if (bounds.max.y > clipArea.max.y) Cut(1, clipArea.max.y, -1);
        }
        for (Ring& ring : rings) {
            ring.erase(std::unique(ring.begin(), ring.end()), ring.end());
            while (ring.size() > 1 && ring.front() == ring.back()) ring.pop_back();
        }
        std::erase_if(rings, [](const Ring& ring) { return ring.size() < 3; });
    }

    // Transparent if there is no fill.
    Color FillColor(const SvgStyle& style) {
        const bool isInherited = EqualsIgnoringCase(style.fill, "currentColor");
        const std::string_view fill = isInherited ? style.color : style.fill;
        const std::optional<Color> color = ParseSvgColor(fill);
        const std::optional<float> opacity = ParseSvgOpacity(style.fillOpacity);
        if (color && opacity) return color->WithAlpha(color->a * *opacity);
        std::string fault;
        if (color)
            fault = Format("has the unknown fill-opacity {}: use one such as 0.5", style.fillOpacity);
        else if (ToLower(fill).starts_with("url("))
            fault = "has a gradient or pattern, which can't be drawn: use a flat colour";
        else
            fault = Format("has the unknown colour {}: use one such as #FF4A1C", fill);
        if (!rings.empty()) faults.push_back(Describe(element, fault));
        return Color{0, 0, 0, 0};
    }

    void Cut(int axis, float line, float side) {
        for (Ring& ring : rings) ClipAtLine(ring, axis, line, side);
    }

    // ------------------------------------------------------------------------------------------- curves

    int SegmentCount(float radius, float angle) const {
        float r = std::max(radius * shapeScale, FLATNESS_TOLERANCE);
        float step = 2 * std::acos(1 - FLATNESS_TOLERANCE / std::max(r, FLATNESS_TOLERANCE * 2));
        return std::max(1, int(std::ceil(std::abs(angle) / step)));
    }

    void Ellipse(Vector2 center, Vector2 r) {
        if (r.x <= 0 || r.y <= 0) return;
        int count = std::max(6, SegmentCount(std::max(r.x, r.y), 2 * PI));
        Ring ring;
        for (int i = 0; i < count; ++i)
            ring.push_back(center + r * Direction(360.f * float(i) / float(count)));
        rings.push_back(std::move(ring));
    }

    // Adds an arc to a point, with the parameters of SVG's A command: radii, rotation, large-arc flag, sweep
    // flag.
    void Arc(Vector2 r, float turn, bool isLarge, bool isClockwise, Vector2 to) {
        Ring& ring = rings.back();
        Vector2 from = ring.back();
        r = glm::abs(r);
        if (r.x == 0 || r.y == 0 || from == to) return ring.push_back(to);
        Vector2 x = Direction(turn), y(-x.y, x.x);
        Vector2 half((from - to) * 0.5f), flat(glm::dot(half, x) / r.x, glm::dot(half, y) / r.y);
        float far = glm::dot(flat, flat);
        if (far > 1) r *= std::sqrt(far), flat /= std::sqrt(far), far = 1;  // too small: enlarge the radii
        float k = std::sqrt(std::max(0.f, 1 / far - 1)) * (isLarge == isClockwise ? -1.f : 1.f);
        Vector2 middle(k * flat.y, -k * flat.x);  // centre of the unit circle, from the middle of the chord
        Vector2 a = flat - middle, b = -flat - middle;
        float start = std::atan2(a.y, a.x), sweep = std::atan2(b.y, b.x) - start;
        if (isClockwise && sweep < 0) sweep += 2 * PI;
        if (!isClockwise && sweep > 0) sweep -= 2 * PI;
        Vector2 center = (from + to) * 0.5f + x * (middle.x * r.x) + y * (middle.y * r.y);
        int count = SegmentCount(std::max(r.x, r.y), sweep);
        for (int i = 1; i < count; ++i) {
            float angle = start + sweep * float(i) / float(count);
            ring.push_back(center + x * (std::cos(angle) * r.x) + y * (std::sin(angle) * r.y));
        }
        ring.push_back(to);
    }

    void Bezier(Vector2 b, Vector2 c, Vector2 to) {
        Ring& ring = rings.back();
        Vector2 a = ring.back();
        float bend = std::max(Length(a - 2.f * b + c), Length(b - 2.f * c + to)) * shapeScale;
        int count = std::max(1, int(std::ceil(std::sqrt(0.75f * bend / FLATNESS_TOLERANCE))));
        for (int i = 1; i < count; ++i) {
            float t = float(i) / float(count), s = 1 - t;
            ring.push_back(s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * to);
        }
        ring.push_back(to);
    }

    void Path(std::string_view list) {
        Vector2 pen(0), start(0);
        Vector2 handle(0);  // the last control point, for smooth curves
        char command = 0, lastKind = 0;
        bool isOpen = false;
        while (true) {
            std::size_t next = list.find_first_not_of(" ,\t\r\n");
            if (next == std::string_view::npos) return;
            list.remove_prefix(next);
            if (std::isalpha(static_cast<unsigned char>(list[0]))) {
                command = list[0];
                list.remove_prefix(1);
            } else if (command == 'M' || command == 'm') {
                command = command == 'M' ? 'L' : 'l';  // further points after a move are lines
            } else if (!command || command == 'Z' || command == 'z') {
                Fail("the path needs a command before “" + std::string(list.substr(0, 12)) + "”");
            }
            bool isRelative = std::islower(static_cast<unsigned char>(command));
            Vector2 origin = isRelative ? pen : Vector2(0);
            auto number = [&] {
                float value;
                if (!NextNumber(list, value))
                    Fail("the path needs a number before “" + std::string(list.substr(0, 12)) + "”");
                return value;
            };
            auto point = [&] {
                float x = number();
                return origin + Vector2(x, number());
            };
            auto flag = [&] {  // flags need no gap between them
                std::size_t digit = list.find_first_not_of(" ,\t\r\n");
                if (digit == std::string_view::npos || (list[digit] != '0' && list[digit] != '1'))
                    Fail("the flags of an arc must be 0 or 1");
                bool isSet = list[digit] == '1';
                list.remove_prefix(digit + 1);
                return isSet;
            };
            char kind = char(std::toupper(static_cast<unsigned char>(command)));
            if (kind == 'Z') {
                pen = start;
                isOpen = false;
                lastKind = kind;
                continue;
            }
            if (kind == 'M') {
                start = pen = point();
                isOpen = false;
                lastKind = kind;
                continue;
            }
            if (!isOpen) rings.push_back({pen});
            isOpen = true;
            const Vector2 mirrored = pen * 2.f - handle;
            if (kind == 'L') {
                rings.back().push_back(point());
            } else if (kind == 'H') {
                rings.back().emplace_back(origin.x + number(), pen.y);
            } else if (kind == 'V') {
                rings.back().emplace_back(pen.x, origin.y + number());
            } else if (kind == 'Q' || kind == 'T') {
                const bool isSmooth = lastKind == 'Q' || lastKind == 'T';
                handle = kind == 'Q' ? point() : isSmooth ? mirrored : pen;
                const Vector2 to = point();
                Bezier(pen + (handle - pen) * (2 / 3.f), to + (handle - to) * (2 / 3.f), to);
            } else if (kind == 'C' || kind == 'S') {
                const bool isSmooth = lastKind == 'C' || lastKind == 'S';
                const Vector2 b = kind == 'C' ? point() : isSmooth ? mirrored : pen;
                handle = point();
                Bezier(b, handle, point());
            } else if (kind == 'A') {
                Vector2 r(number(), 0);
                r.y = number();
                float turn = number();
                bool isLarge = flag(), isClockwise = flag();
                Arc(r, turn, isLarge, isClockwise, point());
            } else {
                Fail("unsupported path command " + std::string(1, command));
            }
            pen = rings.back().back();
            lastKind = kind;
        }
    }

    std::string_view text;
    std::string name;
    bool isScenery;
    Art& art;
    pugi::xml_document document;
    pugi::xml_node element;  // the one that is being read

    std::vector<Fault> faults;
    std::vector<Fault> effects;  // errors of open elements; reported once they contain a visible shape
    std::vector<Ring> rings;     // of the shape that is being read
    int transparentGroups = 0;
    float shapeScale = 1;  // drawing units per unit of the current shape
    Tessellator tessellator;
};

std::unique_ptr<Art> Art::FromSvg(std::string_view svg, const std::string& name, bool asScenery) {
    auto art = std::make_unique<Art>();
    art->path = name;
    SvgImporter(svg, name, asScenery, *art).Read();
    return art;
}
