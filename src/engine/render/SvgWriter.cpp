// Writes drawings as plain SVG: a group for each part, with its transform, and paths of straight lines. In
// the group "colliders", each shape becomes a polygon.

#include <charconv>
#include <pugixml.hpp>
#include <sstream>

#include "engine/core/Text.h"
#include "engine/render/Art.h"
#include "engine/render/Tessellator.h"

namespace {

// Writes a fixed count of decimals, then drops what adds nothing: 12.50 becomes 12.5, 3.00 becomes
// 3, and -0.001 first becomes -0.00 and in the end 0. At least one decimal is needed, because
// without a point to stop the loop, 100 would shrink to 1.
std::string Number(float value, int decimals = 2) {
    char text[64];
    char* end = std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr;
    while (end[-1] == '0') --end;
    if (end[-1] == '.') --end;
    const std::string number(text, end);
    return number == "-0" ? "0" : number;
}

void Set(pugi::xml_node element, const std::string& attribute, const std::string& value) {
    element.append_attribute(attribute.c_str()) = value.c_str();
}

pugi::xml_node Add(pugi::xml_node parent, const char* tag,
                   std::initializer_list<std::pair<const char*, std::string>> attributes) {
    pugi::xml_node element = parent.append_child(tag);
    for (const auto& [name, value] : attributes) Set(element, name, value);
    return element;
}

// Returns the corners after a transform, rounded, and without repetitions.
std::vector<std::string> Corners(const Ring& ring, const Matrix4& transform, char separator) {
    // Corners are compared as text, after rounding, so points that look the same in the output
    // become one. Y is negated because it points up in the drawing and down in SVG. The last
    // corner must not repeat the first either, since paths and polygons are closed anyway.
    std::vector<std::string> corners;
    for (const Vector2 point : ring) {
        const Vector4 p = transform * Vector4(point, 0, 1);
        std::string corner = Number(p.x) + separator + Number(-p.y);
        if (corners.empty() || corner != corners.back()) corners.push_back(std::move(corner));
    }
    while (corners.size() > 1 && corners.front() == corners.back()) corners.pop_back();
    return corners;
}

}  // namespace

// Walks the parts and the outlines side by side. A part's descendants directly follow it, up to
// its index `end`, while `next` moves through the outlines once and is never reset, so each writer
// can run Write a single time.
class SvgWriter {
public:
    explicit SvgWriter(const Art& art) : art(art), colliders(art.PartIndex("colliders")) {}

    std::string Write() {
        const Rect box = ViewBox();
        const std::string width = Number(box.Size().x), height = Number(box.Size().y);
        pugi::xml_document document;
        pugi::xml_node svg =
            Add(document, "svg",
                {{"xmlns", "http://www.w3.org/2000/svg"},
                 {"viewBox", Join({Number(box.min.x), Number(-box.max.y), width, height}, " ")},
                 {"width", width},
                 {"height", height}});
        AddContent(svg, 0);
        // Each element directly in <svg> gets a line of its own.
        for (const pugi::xml_node element : svg.children())
            svg.insert_child_before(pugi::node_pcdata, element).set_value("\n");
        svg.append_child(pugi::node_pcdata).set_value("\n");
        std::ostringstream text;
        // The raw format adds no line breaks of its own, so the ones inserted above decide the
        // layout.
        document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
        return text.str() + "\n";
    }

private:
    // The viewBox of a weapon must fit, because it says how large the weapon is. Other drawings keep theirs.
    Rect ViewBox() const {
        if (colliders < 0) return art.bounds;
        // A minimum of 3.985 is written as 3.99, and adding 0.015 lifts both to at least 4, so the
        // edge ends up at 4 - 2 = 2 either way. Just below 3.985, both stay under 4 and the edge
        // is 1.
        Rect box = Rect::Nothing();
        for (const ArtPart& part : art.parts) box.Add(part.bounds);
        // With the summands, the result is the same before and after coordinates are rounded.
        return {glm::floor(box.min + 0.015f) - 2.f, glm::ceil(box.max - 0.015f) + 2.f};
    }

    // Adds the data-... attributes of a part, and all elements in it.
    void AddContent(pugi::xml_node element, int index) {
        const ArtPart& part = art.parts[std::size_t(index)];
        for (const auto& [key, value] : part.data) Set(element, "data-" + key, value);
        // Merges shapes and child groups in drawing order. As long as the next shape belongs to
        // this part, it is written here; otherwise the next child gets its turn and takes its own
        // shapes. Setting `child` to the end of that child skips its descendants, which it has
        // already written.
        for (int child = index + 1;;) {
            if (next < art.outlines.size() && art.outlines[next].part == index) {
                AddShapes(element, glm::inverse(part.place));
            } else if (child < part.end) {
                child == colliders ? AddColliders(element) : AddGroup(element, child);
                child = art.parts[std::size_t(child)].end;
            } else {
                return;
            }
        }
    }

    void AddGroup(pugi::xml_node parent, int index) {
        const ArtPart& part = art.parts[std::size_t(index)];
        // A transform with determinant 0 has no inverse, but AddContent and the groups inside this
        // one need it.
        if (std::abs(glm::determinant(part.place)) < 1e-9f)
            throw ContentError(Format("{}: <g id=\"{}\"> is scaled to 0", art.path, part.name));
        pugi::xml_node group = parent.append_child("g");
        if (part.hidden) Set(group, "opacity", "0");
        Set(group, "id", part.name);
        // Places are relative to the whole drawing, but SVG applies a group's transform inside its
        // parent, so the parent's place is taken out.
        const Matrix4 m = glm::inverse(art.parts[std::size_t(part.parent)].place) * part.place;
        const std::string offset = Number(m[3].x) + " " + Number(-m[3].y);
        // Flipping y on both sides of a matrix changes the sign of the two mixed terms and of the
        // y offset. The factors get five decimals because coordinates multiply their error: at
        // 1000, an error of 0.000005 moves a point by 0.005.
        const std::string axes =
            Join({Number(m[0].x, 5), Number(-m[0].y, 5), Number(-m[1].x, 5), Number(m[1].y, 5)}, " ");
        if (axes != "1 0 0 1")
            Set(group, "transform", Format("matrix({} {})", axes, offset));
        else if (offset != "0 0")
            Set(group, "transform", Format("translate({})", offset));
        AddContent(group, index);
    }

    void AddColliders(pugi::xml_node parent) {
        const pugi::xml_node group = Add(parent, "g", {{"opacity", "0"}, {"id", "colliders"}});
        // No transform is written for the colliders or the parts in them, so their corners stay in
        // the coordinates of the outlines, with only y flipped.
        for (; next < art.outlines.size(); ++next) {
            const Art::Outline& shape = art.outlines[next];
            if (shape.part < colliders || shape.part >= art.parts[std::size_t(colliders)].end) break;
            const std::string& name = art.parts[std::size_t(shape.part)].name;
            if (shape.part == colliders)
                throw ContentError(art.path +
                                   ": a shape in \"colliders\" needs an id, such as blade or handle");
            if (shape.rings.size() > 1 || (next > 0 && art.outlines[next - 1].part == shape.part))
                throw ContentError(
                    Format("{}: the collider \"{}\" must be a single shape without holes", art.path, name));
            Add(group, "polygon",
                {{"id", name}, {"points", Join(Corners(shape.rings[0], Matrix4(1), ','), " ")}});
        }
    }

    // Adds the next shape, or a half-transparent group of shapes whose overlaps don't show.
    void AddShapes(pugi::xml_node parent, const Matrix4& toPart) {
        const Art::Outline& first = art.outlines[next];
        char fill[8];
        // Red is in the lowest byte, so 0x1C4AFF becomes #FF4A1C. The highest byte is ignored;
        // opacity is written separately.
        std::snprintf(fill, sizeof fill, "#%02X%02X%02X", first.color & 255, first.color >> 8 & 255,
                      first.color >> 16 & 255);
        std::vector<std::string> paths;
        do {
            std::string lines;
            for (const Ring& ring : art.outlines[next].rings)
                if (const auto corners = Corners(ring, toPart, ' '); corners.size() > 2)
                    lines += "M" + Join(corners, "L") + "Z";
            // A shape that vanishes by rounding is left out, but `next` still moves past it, so
            // AddContent can't get stuck.
            if (!lines.empty()) paths.push_back(lines);
        } while (++next < art.outlines.size() && first.IsUnitedWith(art.outlines[next]));
        const pugi::xml_node group = paths.size() > 1 ? parent.append_child("g") : parent;
        for (const std::string& lines : paths) Add(group, "path", {{"d", lines}, {"fill", fill}});
        // The last child is the new group, or the only path. On a group, opacity applies to the
        // finished picture of its shapes, not to each one. Without the check for empty paths, an
        // earlier element would get the opacity.
        if (!paths.empty() && first.opacity < 1)
            Set(parent.last_child(), "opacity", Number(first.opacity, 4));
    }

    const Art& art;
    const int colliders;   // index of the part; -1 if there is none
    std::size_t next = 0;  // index of the next shape to write
};

std::string Art::ToSvg() const {
    return SvgWriter(*this).Write();
}
