// Reads the subset of SVG that our drawings use: paths, circles, ellipses, rectangles and polygons in nested
// groups, with fill, opacity and transform.

#include <charconv>
#include <cstring>

#include "engine/core/Text.h"
#include "engine/render/DrawList.h"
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

}  // namespace

class SvgImporter {
public:
    SvgImporter(std::string_view text, std::string name, bool isScenery, Art& art)
        : text(text), name(std::move(name)), isScenery(isScenery), art(art) {}

    void Read() {
        while (NextTag()) {
            if (isClosingTag)
                Close();
            else
                Open();
        }
        if (!open.empty()) Fail("<" + std::string(open.back().tag) + "> is never closed");
        if (art.parts.empty()) Fail("there is no <svg>");
        if (art.outlines.empty() && art.parts.size() == 1) Fail("the drawing is empty");
        TessellateAll();
    }

private:
    using Attributes = std::vector<std::pair<std::string_view, std::string_view>>;
    struct Level {
        std::string_view tag;
        Affine place;
        float opacity;
        int part;
        bool isPart = false;
        bool isSkipped = false;    // opacity 0 without an id: never drawn
        int transparentGroup = 0;  // number of the half-transparent group that it is in; 0: none
    };
    struct Ink {  // of the shape with the same index in Art::outlines
        std::uint32_t color;
        int transparentGroup;
    };

    [[noreturn]] void Fail(const std::string& what) const {
        std::string_view before = text.substr(0, tagStart);
        auto line = 1 + std::count(before.begin(), before.end(), '\n');
        auto column = before.size() - (before.rfind('\n') + 1) + 1;  // npos + 1 is 0
        throw ContentError(Format("{}, line {}, column {}: {}", name, line, column, what));
    }

    // ------------------------------------------------------------------------------------------- tags

    bool NextTag() {
        while (true) {
            std::size_t start = text.find('<', at);
            if (start == std::string_view::npos) return false;
            tagStart = start;
            std::string_view rest = text.substr(start);
            std::string_view end = rest.starts_with("<!--") ? "-->" : rest.starts_with("<?") ? "?>" : ">";
            std::size_t stop = text.find(end, start + 1);
            if (stop == std::string_view::npos) Fail("the file ends inside a tag");
            at = stop + end.size();
            if (rest[1] == '!' || rest[1] == '?') continue;
            ReadTag(text.substr(start + 1, stop - start - 1));
            return true;
        }
    }

    void ReadTag(std::string_view inside) {
        isClosingTag = inside.starts_with("/");
        if (isClosingTag) inside.remove_prefix(1);
        isSelfClosing = inside.ends_with("/");
        if (isSelfClosing) inside.remove_suffix(1);
        attributes.clear();
        std::size_t i = std::min(inside.find_first_of(" \t\r\n"), inside.size());
        tag = inside.substr(0, i);
        while ((i = inside.find_first_not_of(" \t\r\n", i)) != std::string_view::npos) {
            std::size_t equals = inside.find('=', i);
            if (equals == std::string_view::npos || equals + 1 >= inside.size())
                Fail("an attribute of <" + std::string(tag) + "> has no value");
            char quote = inside[equals + 1];
            std::size_t close = inside.find(quote, equals + 2);
            if ((quote != '"' && quote != '\'') || close == std::string_view::npos)
                Fail("the value of " + std::string(inside.substr(i, equals - i)) + " isn't quoted");
            attributes.emplace_back(inside.substr(i, equals - i),
                                    inside.substr(equals + 2, close - equals - 2));
            i = close + 1;
        }
    }

    std::string_view Get(std::string_view key) const {
        for (const auto& [name, value] : attributes)
            if (name == key) return value;
        return {};
    }

    // ------------------------------------------------------------------------------------------- numbers

    // Larger values are errors: their curves would get far too many points.
    static constexpr float LARGEST = 100'000, LARGEST_SCALE = 1000;

    // Takes the next number from the front of a list. Returns false if there is none.
    bool NextNumber(std::string_view& list, float& value) const {
        std::size_t start = list.find_first_not_of(" ,\t\r\n");
        if (start == std::string_view::npos) return false;
        list.remove_prefix(start);
        if (list[0] == '+') list.remove_prefix(1);
        auto [end, error] = std::from_chars(list.data(), list.data() + list.size(), value);
        if (error == std::errc::result_out_of_range || (error == std::errc() && std::abs(value) > LARGEST))
            Fail(Format("a number is larger than {}", LARGEST));
        if (error != std::errc() || !std::isfinite(value)) return false;
        list.remove_prefix(std::size_t(end - list.data()));
        return true;
    }
    float Number(std::string_view key, float fallback = 0) const {
        std::string_view value = Get(key);
        float number = fallback;
        if (!value.empty() && !NextNumber(value, number))
            Fail(Format("{} must be a number, not {}", key, Get(key)));
        return number;
    }

    Affine Transform() const {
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
            } else if (kind == "matrix" && count == 6) {
                all = all * Affine{v[0], v[1], v[2], v[3], v[4], v[5]};
            } else {
                Fail("unsupported transform, or a wrong number of values: " + std::string(kind));
            }
        }
    }

    // ------------------------------------------------------------------------------------------- groups

    void Open() {
        Level level{tag, Affine{1, 0, 0, -1, 0, 0}, 1, 0};
        if (open.empty()) {
            if (tag != "svg" || !art.parts.empty()) Fail("everything must be in a single <svg>");
            std::string_view box = Get("viewBox");
            float x, y, width, height;
            if (!NextNumber(box, x) || !NextNumber(box, y) || !NextNumber(box, width) ||
                !NextNumber(box, height))
                Fail("viewBox needs four numbers");
            art.bounds = {{x, -y - height}, {x + width, -y}};
            level.isPart = true;
            AddPart(level);
        } else {
            const Level& around = open.back();
            level.place = around.place;
            level.part = around.part;
            level.opacity = around.opacity;
            level.isSkipped = around.isSkipped;
            level.transparentGroup = around.transparentGroup;
            float opacity = Number("opacity", 1);
            if (!Get("transform").empty()) level.place = level.place * Transform();
            if (level.place.Scale() > LARGEST_SCALE)
                Fail(Format("the transforms scale by more than {}", LARGEST_SCALE));
            if (!Get("id").empty()) {
                level.isPart = true;
                level.transparentGroup = 0;
                AddPart(level);
                art.parts.back().hidden = opacity == 0;
                if (opacity == 0) {
                    art.parts.back().hiddenBy = level.part;
                    opacity = 1;
                }
            }
            level.opacity *= opacity;
            level.isSkipped |= opacity == 0;
            if (tag == "g" && opacity < 1 && !level.transparentGroup)
                level.transparentGroup = ++transparentGroups;
        }
        if (tag != "g" && tag != "svg") {
            if (!isSelfClosing) Fail("<" + std::string(tag) + "> can't contain anything: end it with />");
            if (!level.isSkipped) Shape(level);
        }
        open.push_back(level);
        if (isSelfClosing) Close();
    }

    void Close() {
        if (open.empty() || (!isSelfClosing && tag != open.back().tag))
            Fail("</" + std::string(tag) + "> doesn't match the last open tag");
        Level level = open.back();
        open.pop_back();
        if (level.isPart) art.parts[std::size_t(level.part)].end = int(art.parts.size());
    }

    void AddPart(Level& level) {
        ArtPart part;
        part.name = Get("id");
        part.parent = art.parts.empty() ? -1 : level.part;
        if (part.parent >= 0) part.hiddenBy = art.parts[std::size_t(level.part)].hiddenBy;
        const Affine& m = level.place;  // y points up in the part's own space too
        part.place = Matrix4({m.a, m.b, 0, 0}, {-m.c, -m.d, 0, 0}, {0, 0, 1, 0}, {m.e, m.f, 0, 1});
        for (const auto& [key, value] : attributes)
            if (key.starts_with("data-")) part.data.emplace_back(key.substr(5), value);
        level.part = int(art.parts.size());
        art.parts.push_back(std::move(part));
    }

    // ------------------------------------------------------------------------------------------- shapes

    void Shape(const Level& level) {
        shapeScale = std::max(level.place.Scale(), 0.001f);
        ReadRings();
        PlaceRings(level.place);
        if (rings.empty()) return;
        const std::optional<Color> ink = FillColor();
        if (!ink) return;
        inks.push_back({PackColor(ink->WithAlpha(level.opacity)), level.transparentGroup});
        art.outlines.push_back({level.part, level.opacity, rings});
    }

    // Reads the outlines of the element, in its own coordinates.
    void ReadRings() {
        rings.clear();
        if (tag == "path") {
            Path(Get("d"));
        } else if (tag == "circle") {
            Ellipse({Number("cx"), Number("cy")}, {Number("r"), Number("r")});
        } else if (tag == "ellipse") {
            Ellipse({Number("cx"), Number("cy")}, {Number("rx"), Number("ry")});
        } else if (tag == "rect") {
            Vector2 low(Number("x"), Number("y")), high = low + Vector2(Number("width"), Number("height"));
            if (!Get("rx").empty() || !Get("ry").empty())
                Fail("<rect> can't have rounded corners: draw a <path>");
            rings.push_back({low, {high.x, low.y}, high, {low.x, high.y}});
        } else if (tag == "polygon") {
            std::string_view list = Get("points");
            Ring ring;
            for (Vector2 p; NextNumber(list, p.x);) {
                if (!NextNumber(list, p.y)) Fail("the last point has no y");
                ring.push_back(p);
            }
            rings.push_back(std::move(ring));
        } else {
            Fail("unsupported element <" + std::string(tag) + ">");
        }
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

    // Returns black if there is no "fill" attribute, and nothing if it is "none".
    std::optional<Color> FillColor() {
        std::string_view fill = Get("fill");
        if (fill.empty()) return Color{0, 0, 0, 1};
        if (fill == "none") return {};
        unsigned rgb = 0;
        auto [end, error] = std::from_chars(fill.data() + 1, fill.data() + fill.size(), rgb, 16);
        if (fill.size() != 7 || fill[0] != '#' || error != std::errc() || end != fill.data() + 7)
            Fail("fill must be a colour such as #FF4A1C, not " + std::string(fill));
        return Color{float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
    }

    void Cut(int axis, float line, float side) {
        for (Ring& ring : rings) ClipAtLine(ring, axis, line, side);
    }

    // ------------------------------------------------------------------------------------------- triangles

    void TessellateAll() {
        const std::vector<Cover> covers = FindCovers();
        auto next = covers.begin();
        for (std::size_t i = 0, end; i < art.outlines.size(); i = end) {
            const Art::Outline& outline = art.outlines[i];
            const std::uint32_t ink = inks[i].color;
            // Overlaps inside a half-transparent group must not show, so successive shapes of the same colour
            // become one.
            std::vector<const std::vector<Ring>*> shapes;
            for (end = i;
                 end == i || (inks[i].transparentGroup && end < inks.size() && inks[end].color == ink &&
                              inks[end].transparentGroup == inks[i].transparentGroup &&
                              art.outlines[end].part == outline.part);
                 ++end)
                shapes.push_back(&art.outlines[end].rings);
            while (next != covers.end() && next->outline < end) ++next;

            std::vector<const Ring*> above;
            if (const Rect bounds = Tessellator::BoundsOf(outline.rings);
                shapes.size() == 1 && IsLarge(outline.rings, bounds))
                for (auto cover = next; cover != covers.end(); ++cover)
                    if (art.outlines[cover->outline].part == outline.part && cover->bounds.Overlaps(bounds))
                        above.push_back(&cover->ring);

            points.clear();
            auto firstIndex = std::uint32_t(art.indices.size()),
                 firstVertex = std::uint32_t(art.vertices.size());
            if (above.empty())
                tessellator.Unite(shapes, points, art.indices);
            else
                tessellator.Subtract(outline.rings, above, points, art.indices);
            Store(outline.part, ink, firstIndex, firstVertex);
        }
        for (int i = 0; i < int(art.runs.size()); ++i) {
            for (int part = art.runs[std::size_t(i)].part; part >= 0;
                 part = art.parts[std::size_t(part)].parent) {
                ArtPart& around = art.parts[std::size_t(part)];
                if (!around.endRun) around.firstRun = i;
                around.endRun = i + 1;
            }
        }
    }

    void Store(int part, std::uint32_t ink, std::uint32_t firstIndex, std::uint32_t firstVertex) {
        for (std::size_t i = firstIndex; i < art.indices.size(); ++i) art.indices[i] += firstVertex;
        Rect& bounds = art.parts[std::size_t(part)].bounds;
        for (Vector2 p : points) {
            art.vertices.push_back({p, ink});
            bounds.Add(p);
        }
        if (art.runs.empty() || art.runs.back().part != part)
            art.runs.push_back({part, firstIndex, 0, firstVertex, 0});
        art.runs.back().count += std::uint32_t(art.indices.size()) - firstIndex;
        art.runs.back().vertexCount += std::uint32_t(points.size());
    }

    // Large shapes lie on top of each other: a sky has a dozen, each as large as the screen. To reduce
    // overdraw, the area that an opaque shape covers is cut out of the large shapes below it. Covers are
    // slightly smaller than their shapes, so that no gaps show.
    struct Cover {
        std::size_t outline;
        Rect bounds;
        Ring ring;
    };
    static constexpr float LARGE = 120, MARGIN = 1.5f;

    static bool IsLarge(const std::vector<Ring>& rings, const Rect& bounds) {
        const Vector2 size = bounds.Size();
        if (std::min(size.x, size.y) < LARGE) return false;
        float area = 0;
        for (const Ring& ring : rings) area += Tessellator::SignedArea(ring);
        return std::abs(area) > size.x * size.y / 4;  // false for scattered dots
    }
    std::vector<Cover> FindCovers() const {
        std::vector<Cover> covers;
        for (std::size_t i = 0; i < art.outlines.size(); ++i) {
            const std::vector<Ring>& shape = art.outlines[i].rings;
            if (shape.size() != 1 || inks[i].color >> 24 != 255) continue;
            const Rect bounds = Tessellator::BoundsOf(shape);
            if (!IsLarge(shape, bounds)) continue;
            Ring ring = shape[0];
            if (Tessellator::SignedArea(ring) < 0) std::reverse(ring.begin(), ring.end());
            if (ShrinkToMiddle(ring, bounds.Center()) || ShrinkDownwards(ring, bounds))
                covers.push_back({i, bounds, std::move(ring)});
        }
        return covers;
    }

    // Shrinks a star-shaped ring, whose whole edge is visible from the middle. Returns false for other rings.
    static bool ShrinkToMiddle(Ring& ring, Vector2 middle) {
        float nearest = INFINITE;
        for (std::size_t i = 0; i < ring.size(); ++i) {
            Vector2 a = ring[i] - middle, b = ring[i + 1 == ring.size() ? 0 : i + 1] - middle;
            nearest = std::min(nearest, (a.x * b.y - a.y * b.x) / Distance(a, b));
        }
        if (nearest < 10 * MARGIN) return false;
        for (Vector2& p : ring) p = middle + (p - middle) * (1 - MARGIN / nearest);
        return true;
    }

    // Shrinks a hill: a line from left to right above a level bottom. Returns false for other rings.
    static bool ShrinkDownwards(Ring& ring, const Rect& bounds) {
        auto isLow = [&](Vector2 p) { return p.y <= bounds.min.y + 0.01f; };
        for (std::size_t i = 0; i < ring.size(); ++i) {
            Vector2 p = ring[i], q = ring[i + 1 == ring.size() ? 0 : i + 1];
            bool isBottom = isLow(p) && isLow(q) && p.x < q.x;
            // As the ring is counter-clockwise, the upper line must run to the left.
            if (!isBottom && q.x > p.x) return false;
        }
        for (Vector2& p : ring)
            if (!isLow(p)) p.y = std::max(p.y - MARGIN, bounds.min.y);
        return true;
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
        char command = 0;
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
                continue;
            }
            if (kind == 'M') {
                start = pen = point();
                isOpen = false;
                continue;
            }
            if (!isOpen) rings.push_back({pen});
            isOpen = true;
            if (kind == 'L') {
                rings.back().push_back(point());
            } else if (kind == 'Q') {
                Vector2 b = point(), to = point();
                Bezier(pen + (b - pen) * (2 / 3.f), to + (b - to) * (2 / 3.f), to);
            } else if (kind == 'C') {
                Vector2 b = point(), c = point();
                Bezier(b, c, point());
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
        }
    }

    std::string_view text;
    std::string name;
    bool isScenery;
    Art& art;
    std::size_t at = 0, tagStart = 0;

    std::string_view tag;  // the last one read
    Attributes attributes;
    bool isClosingTag = false, isSelfClosing = false;

    std::vector<Level> open;
    std::vector<Ring> rings;  // of the shape that is being read
    std::vector<Vector2> points;
    std::vector<Ink> inks;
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
