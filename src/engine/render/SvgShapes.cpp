/*
 * Turns the geometry of an SVG element into rings of points. ReadSvgShape sends a path through
 * ReadPath, which can give many rings, and other shapes through ReadRing, which gives one that is
 * dropped if empty. Curves are left to AddArc, AddBezier and MakeEllipse, which receive `scale`
 * unchanged. Bad lists of numbers end in a ContentError, so a half-read outline is never returned.
 * Check a tag with IsSvgShape first, because ReadRing treats a tag it doesn't know as an ellipse.
 */
#include "engine/render/SvgShapes.h"

#include "engine/core/Text.h"
#include "engine/render/Art.h"
#include "engine/render/SvgCurves.h"
#include "engine/render/SvgValues.h"

namespace {

// An error about a list of numbers and commands. `rest` begins where the missing one should be.
ContentError MissingError(std::string_view what, std::string_view rest) {
    // The points "1,2 3" leave nothing to quote and get this wording. With "1,2 x" the second one
    // quotes at most 12 bytes from the x on.
    if (rest.empty()) return ContentError(Format("lacks a {} at the end", what));
    return ContentError(Format("lacks a {} before “{}”", what, rest.substr(0, 12)));
}

// Goes round from the top edge by way of the right side, with an arc at each corner. A width or
// height that is zero, negative or missing gives an empty ring.
Ring ReadRectangle(pugi::xml_node shape, float scale) {
    const auto length = [&](const char* attribute) { return ReadSvgLength(shape, attribute); };
    const Vector2 low(length("x"), length("y")), size(length("width"), length("height"));
    if (size.x <= 0 || size.y <= 0) return {};
    const Vector2 high = low + size;
    Vector2 r(length("rx"), length("ry"));  // of the corners; one of the two can be missing
    // A missing radius copies the other one, while a written 0 stays 0 and leads to square corners
    // below.
    if (!shape.attribute("rx")) r.x = r.y;
    if (!shape.attribute("ry")) r.y = r.x;
    if (r.x <= 0 || r.y <= 0) return {low, {high.x, low.y}, high, {low.x, high.y}};
    // Keeps opposite corners from overlapping: a 10 by 4 rectangle with rx="8" gets the radii (8,
    // 8), cut here to (5, 2).
    r = glm::min(r, size * 0.5f);
    Ring ring{{low.x + r.x, low.y}, {high.x - r.x, low.y}};
    // AddArc gets no starting point and continues from the ring's last one, so the end of each
    // straight edge must be added before the arc that follows it.
    AddArc(ring, r, 0, false, true, {high.x, low.y + r.y}, scale);
    ring.emplace_back(high.x, high.y - r.y);
    AddArc(ring, r, 0, false, true, {high.x - r.x, high.y}, scale);
    ring.emplace_back(low.x + r.x, high.y);
    AddArc(ring, r, 0, false, true, {low.x, high.y - r.y}, scale);
    ring.emplace_back(low.x, low.y + r.y);
    AddArc(ring, r, 0, false, true, {low.x + r.x, low.y}, scale);
    return ring;
}

Ring ReadPoints(std::string_view list) {
    Ring ring;
    for (SkipSvgSeparators(list); !list.empty(); SkipSvgSeparators(list)) {
        Vector2& p = ring.emplace_back();
        if (!TakeSvgCoordinate(list, p.x) || !TakeSvgCoordinate(list, p.y))
            throw MissingError("number", list);
    }
    return ring;
}

// Returns the outline of any shape except <path>. It is empty if the shape has no size.
Ring ReadRing(std::string_view tag, pugi::xml_node shape, float scale) {
    const auto length = [&](const char* attribute) { return ReadSvgLength(shape, attribute); };
    if (tag == "rect") return ReadRectangle(shape, scale);
    if (tag == "line") return {{length("x1"), length("y1")}, {length("x2"), length("y2")}};
    if (tag == "polyline" || tag == "polygon") return ReadPoints(shape.attribute("points").value());
    // Circles and ellipses share the rest. A circle's single radius serves both axes.
    const bool isCircle = tag == "circle";
    const Vector2 radii(length(isCircle ? "r" : "rx"), length(isCircle ? "r" : "ry"));
    return MakeEllipse({length("cx"), length("cy")}, radii, scale);
}

// Reads one segment per round. `command` survives the round, so "L 1 1 2 2" draws two lines. A
// ring is created by the first drawing command after a move or a close, so a move that draws
// nothing leaves no ring behind.
std::vector<Ring> ReadPath(std::string_view list, float scale) {
    std::vector<Ring> rings;
    Vector2 pen(0), start(0);
    Vector2 handle(0);  // the last control point, for smooth curves
    char command = 0, lastKind = 0;
    bool isOpen = false;
    while (true) {
        SkipSvgSeparators(list);
        if (list.empty()) return rings;
        if (std::isalpha(static_cast<unsigned char>(list[0]))) {
            command = list[0];
            list.remove_prefix(1);
        } else if (command == 'M' || command == 'm') {
            command = command == 'M' ? 'L' : 'l';  // further points after a move are lines
        } else if (!command || command == 'Z' || command == 'z') {
            throw MissingError("command", list);
        }
        bool isRelative = std::islower(static_cast<unsigned char>(command));
        // Taken anew for each segment, so repeated relative points build on each other: "m 5 5 10
        // 0 10 0" reaches x = 15, then 25. Within one curve, all points are relative to where it
        // starts.
        Vector2 origin = isRelative ? pen : Vector2(0);
        auto number = [&] {
            float value;
            if (!TakeSvgCoordinate(list, value)) throw MissingError("number", list);
            return value;
        };
        auto point = [&] {
            // x needs its own statement because C++ doesn't fix the order in which arguments are
            // evaluated, and both calls consume `list`.
            float x = number();
            return origin + Vector2(x, number());
        };
        auto flag = [&] {  // flags need no gap between them
            SkipSvgSeparators(list);
            if (!list.starts_with('0') && !list.starts_with('1'))
                throw ContentError("has an arc whose flags aren't 0 or 1");
            // Takes just one character: in "0110,5" the flags are 0 and 1, and the end point is
            // (10, 5).
            const bool isSet = list[0] == '1';
            list.remove_prefix(1);
            return isSet;
        };
        char kind = char(std::toupper(static_cast<unsigned char>(command)));
        if (kind == 'Z') {
            // A drawing command right after a close begins a new ring at the old starting point,
            // as SVG demands.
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
        // `pen` is the target of the last move here, or the start of the ring just closed.
        if (!isOpen) {
            rings.emplace_back().reserve(32);  // most rings have fewer points
            rings.back().push_back(pen);
        }
        isOpen = true;
        // Reflects the last control point through the pen: with the pen at (10, 0) and the handle
        // at (8, 3) it is (12, -3). It has a meaning only if the previous segment was a curve of
        // the same family, hence `isSmooth` below.
        const Vector2 mirrored = pen * 2.f - handle;
        if (kind == 'L') {
            rings.back().push_back(point());
        } else if (kind == 'H') {
            rings.back().emplace_back(origin.x + number(), pen.y);
        } else if (kind == 'V') {
            rings.back().emplace_back(pen.x, origin.y + number());
        } else if (kind == 'Q' || kind == 'T') {
            const bool isSmooth = lastKind == 'Q' || lastKind == 'T';
            // Storing the handle for T as well lets a chain of T commands go on mirroring. Without
            // a Q or T before it, the handle falls on the pen.
            handle = kind == 'Q' ? point() : isSmooth ? mirrored : pen;
            const Vector2 to = point();
            // Writes the quadratic curve as an equal cubic one, whose control points lie two
            // thirds of the way to the handle. From (0, 0) by (3, 3) to (6, 0) they are (2, 2) and
            // (4, 2).
            AddBezier(rings.back(), pen + (handle - pen) * (2 / 3.f), to + (handle - to) * (2 / 3.f), to,
                      scale);
        } else if (kind == 'C' || kind == 'S') {
            const bool isSmooth = lastKind == 'C' || lastKind == 'S';
            const Vector2 b = kind == 'C' ? point() : isSmooth ? mirrored : pen;
            // Only the second control point is kept, since that is the one a following S mirrors.
            handle = point();
            AddBezier(rings.back(), b, handle, point(), scale);
        } else if (kind == 'A') {
            Vector2 r(number(), 0);
            r.y = number();
            float turn = number();
            bool isLarge = flag(), isClockwise = flag();
            AddArc(rings.back(), r, turn, isLarge, isClockwise, point(), scale);
        } else {
            throw ContentError("has the unknown path command " + std::string(1, command));
        }
        // Relies on every branch above, AddArc and AddBezier included, leaving the segment's end
        // as the ring's last point.
        pen = rings.back().back();
        lastKind = kind;
    }
}

}  // namespace

bool IsSvgShape(std::string_view tag) {
    constexpr std::string_view SHAPES[] = {"path", "circle",   "ellipse", "rect",
                                           "line", "polyline", "polygon"};
    return std::ranges::find(SHAPES, tag) != std::end(SHAPES);
}

std::vector<Ring> ReadSvgShape(std::string_view tag, pugi::xml_node shape, float scale) {
    // pugixml gives an empty string for a missing attribute, so a path without "d" has no rings
    // and isn't an error.
    if (tag == "path") return ReadPath(shape.attribute("d").value(), scale);
    std::vector<Ring> rings;
    if (Ring ring = ReadRing(tag, shape, scale); !ring.empty()) rings.push_back(std::move(ring));
    return rings;
}
