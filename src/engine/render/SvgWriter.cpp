// Writes drawings as plain SVG: a group for each part, with its transform, and paths of straight lines. In
// the group "colliders", each shape becomes a polygon.

#include <charconv>

#include "engine/core/Text.h"
#include "engine/render/Art.h"
#include "engine/render/Tessellator.h"

namespace {

std::string Number(float value, int decimals = 2) {
    char text[64];
    char* end = std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr;
    while (end[-1] == '0') --end;
    if (end[-1] == '.') --end;
    const std::string number(text, end);
    return number == "-0" ? "0" : number;
}

std::string Attribute(std::string_view name, std::string_view value) {
    return Format(" {}=\"{}\"", name, Replaced(value, "\"", "&quot;"));
}

// Returns the corners after a transform, rounded, and without repetitions.
std::vector<std::string> Corners(const Ring& ring, const Matrix4& transform, char separator) {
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

class SvgWriter {
public:
    explicit SvgWriter(const Art& art) : art(art), colliders(art.PartIndex("colliders")) {}

    std::string Write() {
        const Rect box = ViewBox();
        const std::string width = Number(box.Size().x), height = Number(box.Size().y);
        return "<svg xmlns=\"http://www.w3.org/2000/svg\"" +
               Attribute("viewBox", Join({Number(box.min.x), Number(-box.max.y), width, height}, " ")) +
               Attribute("width", width) + Attribute("height", height) + Content(0, "\n") + "\n</svg>\n";
    }

private:
    // The viewBox of a weapon must fit, because it says how large the weapon is. Other drawings keep theirs.
    Rect ViewBox() const {
        if (colliders < 0) return art.bounds;
        Rect box = Rect::Nothing();
        for (const ArtPart& part : art.parts) box.Add(part.bounds);
        // With the summands, the result is the same before and after coordinates are rounded.
        return {glm::floor(box.min + 0.015f) - 2.f, glm::ceil(box.max - 0.015f) + 2.f};
    }

    // Returns the data-... attributes of a part, the end of its tag, and all elements in it, with a separator
    // before each.
    std::string Content(int index, std::string_view separator = "") {
        const ArtPart& part = art.parts[std::size_t(index)];
        std::string svg;
        for (const auto& [key, value] : part.data) svg += Attribute("data-" + key, value);
        svg += ">";
        for (int child = index + 1;;) {
            std::string element;
            if (next < art.outlines.size() && art.outlines[next].part == index) {
                element = NextShapes(glm::inverse(part.place));
            } else if (child < part.end) {
                element = child == colliders ? Colliders() : Group(child);
                child = art.parts[std::size_t(child)].end;
            } else {
                return svg;
            }
            if (!element.empty()) svg.append(separator).append(element);
        }
    }

    std::string Group(int index) {
        const ArtPart& part = art.parts[std::size_t(index)];
        if (std::abs(glm::determinant(part.place)) < 1e-9f)
            throw ContentError(Format("{}: <g id=\"{}\"> is scaled to 0", art.path, part.name));
        const Matrix4 m = glm::inverse(art.parts[std::size_t(part.parent)].place) * part.place;
        const std::string offset = Number(m[3].x) + " " + Number(-m[3].y);
        const std::string axes =
            Join({Number(m[0].x, 5), Number(-m[0].y, 5), Number(-m[1].x, 5), Number(m[1].y, 5)}, " ");
        std::string transform;
        if (axes != "1 0 0 1")
            transform = Attribute("transform", Format("matrix({} {})", axes, offset));
        else if (offset != "0 0")
            transform = Attribute("transform", Format("translate({})", offset));
        return (part.hidden ? "<g opacity=\"0\"" : "<g") + Attribute("id", part.name) + transform +
               Content(index) + "</g>";
    }

    std::string Colliders() {
        std::string svg = "<g opacity=\"0\" id=\"colliders\">";
        for (; next < art.outlines.size(); ++next) {
            const Art::Outline& shape = art.outlines[next];
            if (shape.part < colliders || shape.part >= art.parts[std::size_t(colliders)].end) break;
            svg += "<polygon" + Attribute("id", art.parts[std::size_t(shape.part)].name) +
                   Attribute("points", Join(Corners(shape.rings[0], Matrix4(1), ','), " ")) + "/>";
        }
        return svg + "</g>";
    }

    // Returns the next shape, or a half-transparent group of shapes whose overlaps don't show.
    std::string NextShapes(const Matrix4& toPart) {
        const Art::Outline& first = art.outlines[next];
        char fill[8];
        std::snprintf(fill, sizeof fill, "#%02X%02X%02X", first.color & 255, first.color >> 8 & 255,
                      first.color >> 16 & 255);
        const std::string opacity = first.opacity < 1 ? Attribute("opacity", Number(first.opacity, 4)) : "";
        std::vector<std::string> paths;
        do {
            std::string lines;
            for (const Ring& ring : art.outlines[next].rings)
                if (const auto corners = Corners(ring, toPart, ' '); corners.size() > 2)
                    lines += "M" + Join(corners, "L") + "Z";
            if (!lines.empty()) paths.push_back("<path" + Attribute("d", lines) + Attribute("fill", fill));
        } while (++next < art.outlines.size() && first.IsUnitedWith(art.outlines[next]));
        if (paths.empty()) return "";
        if (paths.size() == 1) return paths[0] + opacity + "/>";
        return "<g" + opacity + ">" + Join(paths, "/>") + "/></g>";
    }

    const Art& art;
    const int colliders;   // index of the part; -1 if there is none
    std::size_t next = 0;  // index of the next shape to write
};

std::string Art::ToSvg() const {
    return SvgWriter(*this).Write();
}
