// Reads SVG drawings: shapes in a single colour each, in nested groups with opacity and transforms. Visible
// elements that need more than that, such as texts or strokes, are errors.
//
// This file reads the elements of a drawing, SvgStyle.cpp their colours, and SvgShapes.cpp their outlines.
// ArtTriangles.cpp cuts the shapes into triangles.

#include <pugixml.hpp>

#include "engine/core/Text.h"
#include "engine/render/Art.h"
#include "engine/render/DrawList.h"
#include "engine/render/SvgShapes.h"
#include "engine/render/SvgStyle.h"
#include "engine/render/SvgValues.h"
#include "engine/render/Tessellator.h"

namespace {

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

// True for elements that are never drawn, even if they contain shapes.
bool IsInvisible(std::string_view tag) {
    constexpr std::string_view INVISIBLE[] = {
        "defs", "metadata",       "title",          "desc",    "style",  "symbol", "clipPath",
        "mask", "linearGradient", "radialGradient", "pattern", "filter", "marker",
    };
    return std::ranges::find(INVISIBLE, tag) != std::end(INVISIBLE);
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
    SvgImporter(std::string_view text, bool isScenery, Art& art)
        : text(text), isScenery(isScenery), art(art) {}

    void Read() {
        if (const pugi::xml_node root = Parse()) TryReadElement(root, Level());
        if (faults.empty() && art.outlines.empty() && art.parts.size() == 1)
            faults.push_back({0, "the drawing is empty"});
        if (!faults.empty()) ThrowFaults();
        // Removes shapes that others in their half-transparent group hide completely.
        std::erase_if(art.outlines, [](const Art::Outline& shape) { return shape.rings.empty(); });
        art.MakeTriangles();
    }

private:
    // The state that an element passes on to its children.
    struct Level {
        SvgTransform place{1, 0, 0, -1, 0, 0};  // to the drawing's space, where y points up
        SvgStyle style;
        float opacity = 1;
        int part = -1;             // index in Art::Parts; -1: this is the <svg> element
        bool isSkipped = false;    // opacity 0 without an id: never drawn
        int transparentGroup = 0;  // number of the half-transparent group around it; 0: none
        int depth = 0;
    };
    struct Fault {
        std::size_t offset;  // of the element in the file
        std::string what;
    };

    // Returns the <svg> element, or nothing if the file is damaged.
    pugi::xml_node Parse() {
        // parse_default would also convert line breaks, which takes longer. With encoding_auto, errors in
        // files that aren't UTF-8 would get wrong places.
        const pugi::xml_parse_result result = document.load_buffer(
            text.data(), text.size(), pugi::parse_cdata | pugi::parse_escapes, pugi::encoding_utf8);
        if (!result) {
            faults.push_back(DescribeDamage(result));
            return {};
        }
        const pugi::xml_node root = document.document_element();
        if (Tag(root) != "svg" || root.next_sibling()) {
            faults.push_back({0, "everything must be in a single <svg>"});
            return {};
        }
        // Style sheets are errors, as they could set colours anywhere in the drawing.
        const auto isSheet = [](pugi::xml_node node) { return Tag(node) == "style" && *node.child_value(); };
        if (const pugi::xml_node sheet = document.find_node(isSheet))
            faults.push_back(
                Describe(sheet, "is a style sheet, which can't be read: save colours as attributes instead"));
        return root;
    }
    static std::string_view Tag(pugi::xml_node element) {
        const std::string_view name = element.name();
        return name.starts_with("svg:") ? name.substr(4) : name;
    }

    // ------------------------------------------------------------------------------------------- errors

    static std::size_t OffsetOf(pugi::xml_node element) {
        return std::size_t(element.offset_debug()) - 1;  // offset_debug() is that of the name, after "<"
    }
    static Fault Describe(pugi::xml_node element, std::string_view fault) {
        const std::string id = element.attribute("id").value();
        return {OffsetOf(element),
                Format("<{}{}> {}", Tag(element), id.empty() ? "" : " id=\"" + id + "\"", fault)};
    }
    Fault DescribeDamage(const pugi::xml_parse_result& result) const {
        if (text.find('\0') != std::string_view::npos)  // such as a compressed file, or UTF-16
            return {0, "the file is binary: save it as plain SVG, uncompressed and in UTF-8"};
        if (result.status == pugi::status_no_document_element) return {0, "there is no <svg>"};
        const std::size_t offset = std::min(text.rfind('<', std::size_t(result.offset)), text.size());
        if (std::size_t(result.offset) + 1 >= text.size())
            return {offset, "the file ends before all elements are closed"};
        const std::string_view tag = text.substr(offset, text.find_first_of(" >\t\r\n", offset) - offset);
        return {offset, Format("{}> is damaged: {}", tag, result.description())};
    }
    [[noreturn]] void ThrowFaults() const {
        constexpr std::size_t MOST = 20;
        std::vector<std::string> shown;
        for (const Fault& fault : std::span(faults).first(std::min(faults.size(), MOST))) {
            const std::string_view before = text.substr(0, fault.offset);
            const auto line = std::count(before.begin(), before.end(), '\n') + 1;
            const std::size_t column = before.size() - (before.rfind('\n') + 1) + 1;
            shown.push_back(Format("{}, line {}, column {}: {}", art.path, line, column, fault.what));
        }
        if (faults.size() > MOST)
            shown.push_back(Format("{}: {} more errors", art.path, faults.size() - MOST));
        throw ContentError(Join(shown, "\n"));
    }

    // ------------------------------------------------------------------------------------------- elements

    void TryReadElement(pugi::xml_node element, const Level& level) {
        try {
            ReadElement(element, level);
        } catch (const ContentError& error) {
            faults.push_back(Describe(element, error.what()));
        }
    }

    void ReadElement(pugi::xml_node element, Level level) {
        constexpr int DEEPEST = 200;  // the stack is large enough for thousands
        constexpr float LARGEST_SCALE = 1000;
        const std::string_view tag = Tag(element), id = element.attribute("id").value();
        const bool isRoot = level.part < 0, isShape = IsSvgShape(tag);
        if (++level.depth > DEEPEST)
            throw ContentError(Format("is nested more than {} deep: ungroup some groups around it", DEEPEST));
        level.style = level.style.OfChild(element);
        const bool isPart = isRoot || (!id.empty() && !IsGeneratedId(id, tag));
        const bool isHidden = EqualsIgnoringCase(level.style.display, "none");
        if (isHidden && !isPart) return;
        std::optional<float> opacity = ParseSvgOpacity(level.style.opacity);
        if (!opacity) throw ContentError(Format("needs a number as opacity, not {}", level.style.opacity));
        if (isHidden) opacity = 0;

        if (isRoot)
            ReadBounds(element);
        else if (const pugi::xml_attribute transform = element.attribute("transform"))
            level.place = level.place * ParseSvgTransform(transform.value());
        if (!(level.place.Scale() <= LARGEST_SCALE))  // also if it isn't a number
            throw ContentError(Format("is scaled by more than {}", LARGEST_SCALE));
        if (isPart) {
            if (level.transparentGroup) level.transparentGroup = ++transparentGroups;  // parts can move apart
            AddPart(element, level);
            if (!isRoot && *opacity == 0) {  // the game can show it later
                art.parts.back().hidden = true;
                art.parts.back().hiddenBy = level.part;
                opacity = 1;
            }
        }
        level.opacity *= *opacity;
        level.isSkipped |= *opacity == 0;
        if (!isShape && *opacity < 1 && !level.transparentGroup) level.transparentGroup = ++transparentGroups;
        const std::size_t pendingAbove = pendingFaults.size();
        if (!level.style.unsupported.empty())
            pendingFaults.push_back(Describe(element, level.style.unsupported));

        const bool isVisible = !level.isSkipped && EqualsIgnoringCase(level.style.visibility, "visible");
        if (isShape && isVisible) AddShape(element, level);
        if (isShape || isRoot || tag == "g" || tag == "a")
            ReadChildren(element, level);
        else if (isVisible)
            ReportUnsupported(element);
        if (isPart) art.parts[std::size_t(level.part)].end = int(art.parts.size());
        pendingFaults.resize(std::min(pendingFaults.size(), pendingAbove));
    }

    void ReadChildren(pugi::xml_node element, const Level& level) {
        for (const pugi::xml_node child : element.children()) {
            const std::string_view tag = Tag(child);  // "" for text
            // Tags with a colon belong to drawing programs.
            if (tag.empty() || tag.find(':') != std::string_view::npos || IsInvisible(tag)) continue;
            if (IsSvgShape(Tag(element)))
                faults.push_back(Describe(child, "can't be drawn inside another shape: delete it"));
            else
                TryReadElement(child, level);
        }
    }

    void ReportUnsupported(pugi::xml_node element) {
        const std::string_view tag = Tag(element);
        std::string_view advice = "can't be drawn: convert it to paths, or delete it";
        for (const auto& [beginning, known] : ELEMENT_ADVICE)
            if (tag.starts_with(beginning)) advice = known;
        const auto isText = [](pugi::xml_node node) { return *node.value() != 0; };
        if (tag != "text" || element.find_node(isText)) faults.push_back(Describe(element, advice));
    }

    void ReadBounds(pugi::xml_node svg) {
        std::string_view box = svg.attribute("viewBox").value();
        float x = 0, y = 0, width = 0, height = 0;
        if (box.empty()) {
            const std::string_view given = svg.attribute("width").value();
            if (given.empty() || given.ends_with("%") || !svg.attribute("height"))
                throw ContentError("needs a viewBox");
            width = ReadSvgLength(svg, "width");
            height = ReadSvgLength(svg, "height");
        } else if (!TakeSvgCoordinate(box, x) || !TakeSvgCoordinate(box, y) ||
                   !TakeSvgCoordinate(box, width) || !TakeSvgCoordinate(box, height)) {
            throw ContentError("needs four numbers in its viewBox");
        }
        art.bounds = {{x, -y - height}, {x + width, -y}};
    }

    void AddPart(pugi::xml_node element, Level& level) {
        ArtPart part;
        part.parent = level.part;
        if (part.parent >= 0) {  // the name of the root part is always ""
            part.name = element.attribute("id").value();
            part.hiddenBy = art.parts[std::size_t(part.parent)].hiddenBy;
        }
        const SvgTransform& m = level.place;  // y points up in the part's own space too
        part.place = Matrix4({m.a, m.b, 0, 0}, {-m.c, -m.d, 0, 0}, {0, 0, 1, 0}, {m.e, m.f, 0, 1});
        for (const pugi::xml_attribute attribute : element.attributes())
            if (const std::string_view key = attribute.name(); key.starts_with("data-"))
                part.data.emplace_back(key.substr(5), attribute.value());
        level.part = int(art.parts.size());
        art.parts.push_back(std::move(part));
    }

    // ------------------------------------------------------------------------------------------- shapes

    void AddShape(pugi::xml_node element, const Level& level) {
        std::vector<Ring> rings = ReadSvgShape(Tag(element), element, std::max(level.place.Scale(), 0.001f));
        if (rings.empty()) return;
        const Color ink = FillColor(element, level.style);
        const bool hasStroke = level.style.HasStroke();
        if (hasStroke)
            faults.push_back(Describe(element, "has a stroke, which can't be drawn: convert it to a path"));
        if (!hasStroke && ink.a == 0) return;
        faults.insert(faults.end(), pendingFaults.begin(), pendingFaults.end());
        pendingFaults.clear();
        PlaceRings(rings, level.place);
        if (EqualsIgnoringCase(level.style.fillRule, "evenodd")) rings = Tessellator().FromEvenOdd(rings);
        if (rings.empty()) return;
        const float opacity = level.opacity * ink.a;
        Art::Outline shape{level.part, opacity, PackColor(ink.WithAlpha(opacity)), level.transparentGroup,
                           std::move(rings)};
        if (level.transparentGroup) CutFromGroup(shape);
        art.outlines.push_back(std::move(shape));
    }

    // Cuts a new shape out of those below it in its half-transparent group, so that they don't shine through.
    // Successive shapes in the same colour stay whole: MakeTriangles unites them. A shape that is more
    // transparent than those below it hides nothing.
    void CutFromGroup(const Art::Outline& shape) {
        const Rect bounds = Tessellator::BoundsOf(shape.rings);
        bool isUnited = true;
        for (std::size_t i = art.outlines.size(); i-- > 0;) {
            Art::Outline& below = art.outlines[i];
            if (below.transparentGroup < shape.transparentGroup) break;             // drawn before the group
            const bool isInPart = below.transparentGroup > shape.transparentGroup;  // which can move
            isUnited &= !isInPart && below.color == shape.color;
            if (!isInPart && !isUnited && below.opacity <= shape.opacity &&
                Tessellator::BoundsOf(below.rings).Overlaps(bounds))
                below.rings = Tessellator().Difference(below.rings, shape.rings);
        }
    }

    // Transparent if there is no fill.
    Color FillColor(pugi::xml_node element, const SvgStyle& style) {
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
        faults.push_back(Describe(element, fault));
        return Color{0, 0, 0, 0};
    }

    // Transforms rings to the drawing's space, clips them if it is a scenery layer, and removes those with
    // fewer than three points.
    void PlaceRings(std::vector<Ring>& rings, const SvgTransform& place) const {
        Rect bounds = Rect::Nothing();
        for (Ring& ring : rings) {
            for (Vector2& p : ring) {
                p = place * p;
                bounds.Add(p);
            }
        }
        if (isScenery) {
            const auto clip = [&](int axis, float line, float side) {
                for (Ring& ring : rings) ClipAtLine(ring, axis, line, side);
            };
            Rect clipArea{art.bounds.min, art.bounds.max + Vector2(0.5f, 0)};  // overlap that hides seams
            if (bounds.min.x < clipArea.min.x) clip(0, clipArea.min.x, 1);
            if (bounds.max.x > clipArea.max.x) clip(0, clipArea.max.x, -1);
            if (bounds.min.y < clipArea.min.y) clip(1, clipArea.min.y, 1);
            if (bounds.max.y > clipArea.max.y) clip(1, clipArea.max.y, -1);
        }
        for (Ring& ring : rings) {
            ring.erase(std::unique(ring.begin(), ring.end()), ring.end());
            while (ring.size() > 1 && ring.front() == ring.back()) ring.pop_back();
        }
        std::erase_if(rings, [](const Ring& ring) { return ring.size() < 3; });
    }

    std::string_view text;
    bool isScenery;
    Art& art;
    pugi::xml_document document;
    std::vector<Fault> faults;
    std::vector<Fault> pendingFaults;  // of open elements; reported once these contain a visible shape
    int transparentGroups = 0;
};

std::unique_ptr<Art> Art::FromSvg(std::string_view svg, const std::string& name, bool asScenery) {
    auto art = std::make_unique<Art>();
    art->path = name;
    SvgImporter(svg, asScenery, *art).Read();
    return art;
}
