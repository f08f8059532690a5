/*
 * Checks how SVG text becomes triangles, parts, silhouettes and error messages, and how a drawing
 * is written back as SVG. Fragments pass through Drawing, which wraps them in an svg element of
 * 100 by 50 units, and then through Cut to Art::FromSvg; ErrorOf serves for text that must be
 * refused. Shapes are mostly compared by area, which doesn't depend on how they are divided into
 * triangles, whereas an overlap that is drawn twice makes it larger. SVG's y axis points down and
 * that of Art points up, so expected coordinates have their y negated. The last test also needs
 * files, the global resource root and the preloader, and so depends on the order of its steps.
 */
#include "engine/render/Art.h"

#include <gmock/gmock.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"
#include "engine/render/ArtMesh.h"
#include "engine/render/ArtPreloader.h"
#include "engine/scene/Resources.h"

namespace {

using testing::HasSubstr;

std::string Drawing(const std::string& inside) {
    return "<svg viewBox=\"0 0 100 50\" data-shadow=\"1.6\">\n" + inside + "\n</svg>";
}
// FromSvg reports damage by throwing, so a fragment that can't be read ends the calling test as a
// failure. With `asScenery`, what lies outside the 100 by 50 units is cut off too.
std::unique_ptr<Art> Cut(const std::string& inside, bool asScenery = false) {
    return Art::FromSvg(Drawing(inside), "test.svg", asScenery);
}
// Returns the message of the error that a file causes; "" if it can be read.
std::string ErrorOf(const std::string& svg) {
    // Only ContentError is caught. An exception of another type leaves this function and fails the
    // test, so the cases below also check that errors arrive in this type.
    try {
        Art::FromSvg(svg, "test.svg");
        return "";
    } catch (const ContentError& error) {
        return error.what();
    }
}

// Adds up the triangles one by one, so a spot that two triangles cover counts twice. The tests of
// overlaps rely on this. The number of indices must be a multiple of 3.
float AreaOf(const std::vector<Vector2>& points, const std::vector<std::uint32_t>& indices) {
    double area = 0;
    for (std::size_t i = 0; i < indices.size(); i += 3) {
        Vector2 a = points[indices[i]], b = points[indices[i + 1]] - a, c = points[indices[i + 2]] - a;
        // The cross product of two sides is twice the triangle's area, with a sign that depends on
        // the direction of its corners; abs makes both directions count. For (0, 0), (10, 0), (0,
        // 10), b is (10, 0) and c is (0, 10), which gives 100 / 2 = 50.
        area += std::abs(b.x * c.y - b.y * c.x) / 2;
    }
    return float(area);
}
// Takes the triangles of all parts without asking whether a part is hidden, so hidden parts add to
// the area as well.
float AreaOf(const Art& art) {
    std::vector<Vector2> points;
    for (const ArtVertex& vertex : art.Vertices()) points.push_back(vertex.position);
    return AreaOf(points, art.Indices());
}
// Part 0 is the whole drawing. `without` holds the indices of parts to leave out, as PartIndex
// returns them.
float SilhouetteArea(const Art& art, int part = 0, std::vector<int> without = {}) {
    const Art::Silhouette& shape = art.SilhouetteOf(part, without);
    return AreaOf(shape.points, shape.indices);
}

}  // namespace

TEST(Art, CoversTheAreaOfEachShapeWithTriangles) {
    // Most areas follow from simple geometry. The rounded rectangle loses four corners: 200 - (4 -
    // pi) * 25 = 178.5. A quadratic curve reaches half the height of its control point and fills
    // two thirds of its box: 20 * 10 * 2 / 3 = 133. With S and T, the reflected control point
    // makes the second bow rise as far as the first one dips, so the square keeps its 400. For the
    // holes, the direction of the inner path decides: opposite directions cancel out, equal ones
    // don't.
    struct {
        const char* svg;
        float area;
        // Transforms apply from right to left. In the case with translate, rotate and scale, the
        // square of 10 becomes 20 by 10, turns to x from -10 to 0 and y from 0 to 20, and moves to
        // x from 0 to 10 and y from 5 to 25. With y up, that is -25 to -5.
        Rect bounds;  // y up
    } cases[] = {
        {"<rect x='10' y='20' width='30' height='5' fill='#FF4A1C'/>", 150, {{10, -25}, {40, -20}}},
        {"<path d='M10 10L30 10L30 30L10 30Z'/>", 400, {{10, -30}, {30, -10}}},
        {"<path d='m10,10l20,0l0,20l-20 0z'/>", 400, {{10, -30}, {30, -10}}},
        {"<path d='M10 10 30 10 30 30 10 30'/>", 400, {{10, -30}, {30, -10}}},
        {"<path d='M0 0L20 0L20 20L0 20ZM5 5L5 15L15 15L15 5Z'/>", 300, {{0, -20}, {20, 0}}},      // a hole
        {"<path d='M0 0L20 0L20 20L0 20ZM5 5L15 5L15 15L5 15Z'/>", 400, {{0, -20}, {20, 0}}},      // no hole
        {"<path d='M10 20A10 10 0 1 0 30 20A10 10 0 1 0 10 20Z'/>", 314, {{10, -30}, {30, -10}}},  // a circle
        {"<path d='M10 20A10 10 0 0110 0Z'/>", 157, {{0, -20}, {10, 0}}},     // arc flags without spaces
        {"<path d='M10 20a2 2 0 0 1 20 0z'/>", 157, {{10, -20}, {30, -10}}},  // radii too small: they grow
        {"<path d='M0 0Q10 20 20 0Z'/>", 133, {{0, -10}, {20, 0}}},
        {"<path d='M0 0C0 20 20 20 20 0Z'/>", 240, {{0, -15}, {20, 0}}},
        {"<path d='M0 0h20v20H0ZM5 5h10v10H5Z' fill-rule='evenodd'/>", 300, {{0, -20}, {20, 0}}},
        {"<path d='M0 0C0 10 10 10 10 0S20-10 20 0V20H0Z'/>", 400, {{0, -20}, {20, 7.5f}}},
        {"<path d='M0 0Q5 10 10 0T20 0V20H0Z'/>", 400, {{0, -20}, {20, 5}}},
        {"<rect width='20' height='10' rx='5'/>", 178.5f, {{0, -10}, {20, 0}}},
        {"<g transform='skewX(45)'><rect width='10' height='10'/></g>", 100, {{0, -10}, {20, 0}}},
        {"<polyline points='0,0 10,0 10,10'/>", 50, {{0, -10}, {10, 0}}},
        {"<circle cx='20' cy='20' r='10'/>", 314, {{10, -30}, {30, -10}}},
        {"<ellipse cx='20' cy='20' rx='10' ry='5'/>", 157, {{10, -25}, {30, -15}}},
        {"<polygon points='0,0 10,0 10,10'/>", 50, {{0, -10}, {10, 0}}},
        {"<g transform='translate(10 5) rotate(90) scale(2 1)'><path d='M0 0L10 0L10 10L0 10Z'/></g>",
         200,
         {{0, -25}, {10, -5}}},
        {"<path d='M0 0L10 0L10 10Z' transform='matrix(0 1 1 0 5 0)'/>", 50, {{5, -10}, {15, 0}}},
    };
    for (const auto& one : cases) {
        auto art = Cut(one.svg);
        // Triangles have straight sides and can only approximate a curve, hence the margin of 2%.
        EXPECT_NEAR(AreaOf(*art), one.area, one.area * 0.02f) << one.svg;
        Rect bounds = art->BoundsOf(0);
        // Both corners share one margin of 0.3 units, so a box that is shifted as a whole counts
        // twice.
        EXPECT_NEAR(Distance(bounds.min, one.bounds.min) + Distance(bounds.max, one.bounds.max), 0, 0.3f)
            << one.svg;
    }
}

// A sliver costs a graphics chip as much as a strip several pixels wide.
TEST(Art, AvoidsThinTriangles) {
    std::string hills = "<path d='M0 50";
    // The ridge is a zigzag with a period of 20: y goes from 20 at x = 0 to 30 at x = 10, and back
    // to 20 at x = 20. Its 101 points lie one unit apart, so triangles that each span a long way
    // from a short side would soon add up to more than the limit.
    for (int x = 0; x <= 100; ++x) {
        const int y = x % 20 < 10 ? 20 + x % 10 : 30 - x % 10;
        hills += "L" + std::to_string(x) + " " + std::to_string(y);
    }
    struct {
        std::string svg;
        float most;  // total length of all triangles' sides
    } cases[] = {{hills + "L100 50Z'/>", 3500}, {"<circle cx='50' cy='25' r='25'/>", 1600}};
    for (const auto& one : cases) {
        auto art = Cut(one.svg);
        float sides = 0;
        for (std::size_t i = 0; i < art->Indices().size(); ++i) {
            // Leads from a triangle's last corner back to its first: 0 to 1, 1 to 2, 2 to 0, then
            // 3 to 4. A side that two triangles share is counted for both of them.
            const std::size_t next = i % 3 == 2 ? i - 2 : i + 1;
            sides += Distance(art->Vertices()[art->Indices()[i]].position,
                              art->Vertices()[art->Indices()[next]].position);
        }
        EXPECT_LT(sides, one.most) << one.svg;
    }
}

TEST(Art, KnowsItsParts) {
    auto art =
        Cut("<g id='head' transform='translate(10 10)' data-on='neck'>"
            "  <rect width='10' height='10'/><g id='eyes'><rect width='2' height='2'/></g>"
            "  <g id='eyes_shut' opacity='0'><rect width='30' height='1'/></g><rect x='20' width='1' "
            "height='1'/></g>"
            "<rect width='1' height='1' opacity='0'/>");
    // This attribute comes from the svg element that Drawing adds, so it belongs to the drawing
    // and not to a part.
    EXPECT_EQ(art->Data("shadow"), "1.6");
    int head = art->PartIndex("head"), shut = art->PartIndex("eyes_shut");
    const ArtPart& part = *art->Part("head");
    EXPECT_EQ(part.parent, 0);
    // `end` is one past the last part inside the head. Parts are stored in the order of the file
    // with a group before its contents, so a part and all that it contains form one unbroken range
    // of indices.
    EXPECT_EQ(part.end, shut + 1);
    EXPECT_EQ(part.Data("on"), "neck");
    EXPECT_EQ(art->PartIndex("tail"), -1);
    EXPECT_TRUE(art->Parts()[std::size_t(shut)].hidden);
    // The head is moved by (10, 10) with y down, so its origin is at (10, -10) here. A point 3
    // above that origin lands at -10 + 3 = -7.
    Vector4 joint = part.place * Vector4(0, 3, 0, 1);  // y points up, in the part and in the whole drawing
    EXPECT_EQ(Vector2(joint), Vector2(10, -7));
    // The small rectangle at x = 20 in the head reaches 10 + 20 + 1 = 31. The shut eyes, 30 wide,
    // would extend the box to 40.
    EXPECT_EQ(art->BoundsOf(head), (Rect{{10, -20}, {31, -10}}));  // without the shut eyes, which are hidden
    EXPECT_EQ(art->Outlines("eyes").size(), 1u);
    // The head has two runs of triangles: one drawn before its eyes, and one after them.
    EXPECT_EQ(art->Runs().size(), 4u);
}

TEST(Art, IgnoresIdsThatDrawingProgramsMakeUp) {
    const auto art = Art::FromSvg(
        "<svg id='svg5' width='100' height='50px'><g id='layer1' opacity='0.5'>"
        "<rect id='rect12' width='20' height='10'/><rect id='rect12-3' x='10' width='20' height='10'/></g>"
        "<g id='eyes_ko' style='display:none'><path id='Path_7' d='M0 0h9v9'/>"
        "<path id='circle12-3' d='M0 0h9v9'/></g><g id='line_1'/></svg>",
        "test.svg");
    // These are the whole drawing, eyes_ko and line_1. Ids such as layer1, rect12-3 and Path_7
    // make no part, and svg5 doesn't name the drawing, whose name stays empty.
    ASSERT_EQ(art->Parts().size(), 3u);
    EXPECT_EQ(art->PartIndex(""), 0);
    EXPECT_TRUE(art->Parts()[1].hidden);
    EXPECT_EQ(art->Parts()[2].name, "line_1") << "groups can be called so";
    // Without a viewBox, width and height give the size, and the unit px is accepted.
    EXPECT_EQ(art->Bounds(), (Rect{{0, -50}, {100, 0}}));
    // The two rectangles cover x from 0 to 30 together, so 30 * 10 = 300. The hidden group isn't
    // half-transparent, so both of its equal triangles count: 2 * 9 * 9 / 2 = 81.
    EXPECT_FLOAT_EQ(AreaOf(*art), 300 + 81) << "the overlap in the half-transparent group is drawn once";
}

TEST(Art, MergesOverlapsInTransparentGroupsAndSilhouettes) {
    // Two rectangles of 200 each, which share a square of 100: drawn separately they make 400,
    // merged 300.
    const std::string pair = "<rect width='20' height='10'/><rect x='10' width='20' height='10'/>";
    EXPECT_FLOAT_EQ(AreaOf(*Cut(pair)), 400);
    // If the shared square were drawn twice at half opacity, it would look darker than the rest.
    // Merging prevents that.
    EXPECT_FLOAT_EQ(AreaOf(*Cut("<g opacity='0.5'>" + pair + "</g>")), 300);
    // The red circle lies completely within the pair, so the shapes below it must lose exactly the
    // area that it takes.
    EXPECT_FLOAT_EQ(
        AreaOf(*Cut("<g opacity='0.5'>" + pair + "<circle cx='15' cy='5' r='5' fill='red'/></g>")), 300);
    // Merging reaches across the part in the middle: of two equal rectangles, one area of 200
    // remains. The eye itself keeps its full area, although the second rectangle lies above part
    // of it.
    EXPECT_FLOAT_EQ(
        AreaOf(*Cut("<g opacity='0.5'><rect width='20' height='10'/><g id='eye'><circle r='1'/></g>"
                    "<rect width='20' height='10'/></g>")),
        200 + AreaOf(*Cut("<circle r='1'/>")));
    // The path crosses itself at (20, 20) and forms two triangles of 400 that run in opposite
    // directions. Both have to survive when the red square is cut out of the right one, so the
    // total stays 800.
    const std::string bow = "<path d='M0 0L40 40L40 0L0 40Z'/>";
    EXPECT_FLOAT_EQ(AreaOf(*Cut("<g opacity='0.5'>" + bow + "<path d='M30 15h5v5h-5Z' fill='red'/></g>")),
                    800);

    // A ring's shadow has its hole too, unless something lies in it. Shapes that are nearly transparent, and
    // hidden parts, cast no shadow.
    auto art =
        Cut("<path d='M0 0L20 0L20 20L0 20ZM5 5L5 15L15 15L15 5Z'/><rect x='30' width='10' height='10' "
            "opacity='0.2'/>"
            "<g id='plug'><rect x='5' y='5' width='10' height='5'/></g>"
            "<g id='other' opacity='0'><rect width='100' height='50'/></g>");
    // The ring has 400 - 100 = 300, and the plug in its hole adds 10 * 5 = 50. The faint rectangle
    // would have added 100.
    EXPECT_FLOAT_EQ(SilhouetteArea(*art), 350);
    EXPECT_FLOAT_EQ(SilhouetteArea(*art, 0, {art->PartIndex("plug")}), 300);
    EXPECT_FLOAT_EQ(SilhouetteArea(*art, art->PartIndex("plug")), 50);
    // A hidden part still has a silhouette of its own.
    EXPECT_FLOAT_EQ(SilhouetteArea(*art, art->PartIndex("other")), 5000);
}

TEST(Art, ClippingAMeshToAShapeKeepsItsColours) {
    // The same ring as above: with y up it spans 0 to 20 and -20 to 0, with a hole from 5 to 15
    // and from -15 to -5. The areas that are passed to `cut` are chosen around these numbers.
    const auto window = Cut("<path d='M0 0L20 0L20 20L0 20ZM5 5L5 15L15 15L15 5Z'/>");
    // Clips a rectangle, black on the left and white on the right, to the shape. `share`: expected fraction
    // of its area that remains.
    const auto cut = [&](Rect area, float share) {
        // The highest byte is the opacity, so both colours are opaque and differ in the lower
        // three bytes alone.
        constexpr std::uint32_t BLACK = 0xFF000000, WHITE = ~0u;
        ArtMesh sheet{{{area.min, BLACK},
                       {{area.max.x, area.min.y}, WHITE},
                       {area.max, WHITE},
                       {{area.min.x, area.max.y}, BLACK}},
                      {0, 1, 2, 0, 2, 3}};
        // ClipTo changes the mesh itself and returns the fraction that is left. For a rectangle
        // without area, that must be 0 and not the NaN of a division of zero by zero, which
        // EXPECT_NEAR would reject.
        EXPECT_NEAR(sheet.ClipTo(window->ContoursOf(0)), share, 0.001f);
        return sheet;
    };
    // The rectangle has 40 * 10 = 400. The ring covers its right half, 200, less the upper half of
    // the hole, 10 * 5 = 50, so 150 / 400 = 0.375 remains.
    for (const ArtVertex& corner : cut({{-20, -10}, {20, 0}}, 0.375f).corners) {
        EXPECT_GE(corner.position.x, 0);
        // New corners must get the colour that the sheet had at that place. Brightness rises from
        // 0 at x = -20 to 255 at x = 20, so a corner cut at x = 0 has about 127.
        EXPECT_NEAR(float(corner.color & 255), (corner.position.x + 20) / 40 * 255, 1);
    }
    EXPECT_EQ(cut({{1, -4}, {19, -1}}, 1).corners.size(), 4u) << "completely on the shape: nothing is cut";
    EXPECT_TRUE(cut({{6, -14}, {14, -6}}, 0).corners.empty()) << "the rectangle lies in the hole";
    EXPECT_TRUE(cut({{1, -1}, {1, -1}}, 0).corners.empty()) << "the rectangle has no area";
}

TEST(Art, OmitsWhatLargeShapesCover) {
    // It is far larger than the viewBox of 100 by 50, but these drawings aren't scenery, so
    // nothing is cut off at the edges and the full 1,000,000 counts.
    const std::string sky = "<rect width='1000' height='1000' fill='#0F3B4D'/>";
    struct {
        std::string above;
        float covered;  // area of the sky that isn't drawn; a margin makes it a little smaller
    } cases[] = {
        {"<circle cx='500' cy='500' r='300' fill='#FFF8D2'/>", 282'700},
        {"<path d='M0 700L500 600L1000 700L1000 1000L0 1000Z' fill='#7DB79E'/>", 350'000},  // a hill
        {"<circle cx='500' cy='500' r='300' opacity='0.5'/>", 0},
        {"<circle cx='500' cy='500' r='20'/>", 0},
        {"<g id='moon'><circle cx='500' cy='500' r='300'/></g>", 0},  // parts may move away
        {"<path d='M0 0L1000 0L1000 1000L500 200L0 1000Z'/>", 0},     // too complex to shrink by the margin
    };
    for (const auto& one : cases) {
        // The shapes above are measured alone first. Sky plus shapes, less what is really drawn,
        // is then the part of the sky that was left out: for the circle, about pi * 300 * 300 =
        // 282,700.
        const float above = AreaOf(*Cut(one.above)), drawn = AreaOf(*Cut(sky + one.above));
        // The additional 1 keeps a margin for rounding where nothing may be left out and 2% of
        // `covered` is 0.
        EXPECT_NEAR(1'000'000 + above - drawn, one.covered, one.covered * 0.02f + 1) << one.above;
        // This side is strict: leaving out more of the sky than the shape covers would open a gap
        // along its edge.
        EXPECT_LE(1'000'000 + above - drawn, one.covered + 1) << one.above;
    }
}

TEST(Art, SceneryIsClippedToItsEdges) {
    const std::string hill = "<path d='M-20 20L120 20L120 80L-20 80Z'/>";
    EXPECT_EQ(Cut(hill)->BoundsOf(0), (Rect{{-20, -80}, {120, -20}}));
    // Three sides end exactly at the edge of the viewBox, while the right one may reach half a
    // unit beyond its 100.
    EXPECT_EQ(Cut(hill, true)->BoundsOf(0), (Rect{{0, -50}, {100.5f, -20}}));
}

TEST(Art, ReportsErrorsWithTheirPlace) {
    struct {
        const char *svg, *message;
    } cases[] = {
        {"<g>\n<path d='M0 0L5'/></g>", "test.svg, line 3, column 1: <path> lacks a number at the end"},
        {"<path d='M0 0X5 5'/>", "<path> has the unknown path command X"},
        {"<path d='5 5'/>", "<path> lacks a command before “5 5”"},
        {"<path d='M0 0Lnan 5'/>", "<path> lacks a number before “nan 5”"},
        {"<polygon points='0,0 9,0 9'/>", "<polygon> lacks a number at the end"},
        {"<polygon points='0,0 9,0 9,9px 0,9'/>", "<polygon> lacks a number before “px 0,9”"},
        {"<path d='M0 0A5 5 0 2 0 9 9'/>", "<path> has an arc whose flags aren't 0 or 1"},
        {"<circle r='wide'/>", "<circle> needs a number as r, not wide"},
        {"<rect width='50%' height='5'/>", "<rect> needs a number as width, not 50%"},
        {"<g transform='twist(5)'/>", "<g> has an unknown transform, or one with wrong values: twist"},
        {"<g transform='translate(5px, 9px)'/>", "or one with wrong values: translate"},
        {"<g><rect/>", "line 3, column 1: </svg> is damaged: Start-end tags mismatch"},
        {"<path d=M0/>", "line 2, column 1: <path> is damaged: Error parsing element attribute"},
        {"<path id='path9' d='M0 0Q1e20 5 9 9'/>", "<path id=\"path9\"> has a number larger than 100000"},
        {"<circle r='1e60'/>", "has a number larger than 100000"},
        {"<g transform='scale(900) scale(900)'><circle r='9'/></g>", "<g> is scaled by more than 1000"},
        {"<g id='arm'>\n<path id='path12' d='M0 0L9 9' style='fill:none;stroke:#000'/></g>",
         "line 3, column 1: <path id=\"path12\"> has a stroke, which can't be drawn: convert it to a path"},
        {"<g stroke='red'><circle r='9'/></g>", "<circle> has a stroke"},
        {"<line x2='9' stroke='red'/>", "<line> has a stroke"},
        {"<rect width='9' height='9' style='fill:url(#gradient)'/>",
         "has a gradient or pattern, which can't be drawn: use a flat colour"},
        {"<rect width='9' height='9' fill='blurple'/>",
         "has the unknown colour blurple: use one such as #FF4A1C"},
        {"<text><tspan>Hi</tspan></text>", "<text> can't be drawn: convert it to paths"},
        {"<use href='#a'/>", "<use> is a clone, which can't be drawn: unlink it"},
        {"<image/>", "<image> can't be drawn: trace it, or delete it"},
        {"<svg><circle r='9'/></svg>", "<svg> is a drawing inside the drawing: ungroup it"},
        {"<foreignObject/>", "<foreignObject> can't be drawn: convert it to paths, or delete it"},
        {"<circle r='9'><animate/></circle>", "<animate> can't be drawn inside another shape: delete it"},
        {"<g id='a' style='filter:url(#blur)'><g><circle r='9'/></g></g>",
         "<g id=\"a\"> has a filter, such as a blur: remove it"},
        {"<g clip-path='url(#a)'><circle r='9'/></g>",
         "<g> is clipped: release the clip, and cut the shapes themselves"},
        {"<circle r='9' mask='url(#a)'/>", "<circle> has a mask: remove it, and cut the shapes themselves"},
        {"<circle r='9' style='mix-blend-mode:multiply'/>", "<circle> has a blend mode: set it to Normal"},
        {"<circle r='9' style='marker-end:url(#arrow)'/>",
         "<circle> has markers, such as arrowheads: convert them to paths"},
        {"<circle r='9' style='/* sun */ fill: red'/>", "<circle> has a comment in its style: remove it"},
        {"<circle r='9' style='&st0;'/>",
         "<circle> has its style in an entity, which can't be read: save colours as attributes instead"},
        {"<circle r='9' class='a'/><defs><style>.a { fill: red }</style></defs>",
         "<style> is a style sheet, which can't be read: save colours as attributes instead"},
        {"<g id='eyes_ko' style='display:none'><circle r='9' stroke='red'/></g>", "has a stroke"},
        {"<g transform='skewX(90) skewY(90) skewX(90) skewY(90) skewX(90) skewY(90)'/>",
         "<g> is scaled by more than 1000"},
        {"<path d='M0 0h9v9H0ZM0 0h9v9H0Z' fill-rule='evenodd'/>", "the drawing is empty"},
        {"", "the drawing is empty"},
    };
    for (const auto& one : cases) EXPECT_THAT(ErrorOf(Drawing(one.svg)), HasSubstr(one.message)) << one.svg;

    // These are complete files, which Drawing must not wrap. The first member is a std::string
    // because the binary case contains zero bytes: it needs its explicit length of 8, since a
    // plain C string would end at the first zero.
    const std::pair<std::string, const char*> files[] = {
        {"", "there is no <svg>"},
        {std::string("<\0s\0v\0g\0", 8),
         "the file is binary: save it as plain SVG, uncompressed and in UTF-8"},
        {"<svg width='100%'><circle r='9'/></svg>", "<svg> needs a viewBox"},
        {"<svg viewBox='0 0 1 1'", "the file ends before all elements are closed"},
        {"<svg viewBox='0 0 1 1'>", "the file ends before all elements are closed"},
        {"<svg viewBox='0 0 1 1'/><svg/>", "everything must be in a single <svg>"},
    };
    for (const auto& [svg, message] : files) EXPECT_THAT(ErrorOf(svg), HasSubstr(message));
    std::string opened, closed;
    // Every group is closed again, so the depth is the one thing wrong with this file.
    for (int i = 0; i < 20'000; ++i) opened += "<g id='a'>", closed += "</g>";
    EXPECT_THAT(ErrorOf(Drawing(opened + closed)), HasSubstr("is nested more than 200 deep"))
        << "the stack wouldn't be large enough";
}

TEST(Art, ReadsWhatDrawingProgramsWrite) {
    struct {
        // Written as red, green, blue and opacity. Opacities multiply: fill-opacity 60% with
        // opacity 0.4 gives 0.24 * 255 = 61, or 3D, and two nested groups of 0.5 give 40. An inner
        // fill-opacity replaces the one of the group instead. Cases with "" must also be read
        // without an error, even those with a stroke, text or an image, because nothing of them
        // would be seen.
        const char *svg, *color;  // of the first triangle; "" if nothing is drawn
    } cases[] = {
        {"<rect width='9' height='9'/>", "#000000FF"},
        {"<rect width='9' height='9' fill='#FF4A1C' opacity='.5'/>", "#FF4A1C80"},
        {"<rect width='9' height='9' style='fill:#ff4a1c'/>", "#FF4A1CFF"},
        {"<rect width='9' height='9' fill='#00FF00' style=' FILL : #F00 ; '/>", "#FF0000FF"},
        {"<rect width='9' height='9' style='fill:red !important;fill:blue'/>", "#FF0000FF"},
        {"<rect width='9' height='9' style='fill:rgb(100%, 0%, 20%)'/>", "#FF0033FF"},
        {"<rect width='9' height='9' fill='rgb(255,74,28)'/>", "#FF4A1CFF"},
        {"<rect width='9' height='9' fill='rgba(255 74 28 / 20%)'/>", "#FF4A1C33"},
        {"<rect width='9' height='9' fill='#0F08'/>", "#00FF0088"},
        {"<rect width = '9' height = '9' aria-label='x > y' fill='&#35;F00'/>", "#FF0000FF"},
        {"<rect width='9' height='9' fill='Tomato'/>", "#FF6347FF"},
        {"<rect width='9' height='9' fill='red' style='fill-opacity:60%;opacity:0.4'/>", "#FF00003D"},
        {"<g style='fill:red'><rect width='9' height='9'/></g>", "#FF0000FF"},
        {"<g style='fill:red'><rect width='9' height='9' fill='lime'/></g>", "#00FF00FF"},
        {"<g fill='red'><rect width='9' height='9' style='fill:inherit' fill='lime'/></g>", "#FF0000FF"},
        {"<g color='red' fill='blue'><rect width='9' height='9' fill='currentColor'/></g>", "#FF0000FF"},
        {"<g style='opacity:.5;fill-opacity:.1'><g style='opacity:.5'><rect width='9' height='9' "
         "fill-opacity='1'/></g></g>",
         "#00000040"},
        {"<g visibility='hidden'><rect width='9' height='9' fill='red'/><rect width='9' height='9' "
         "visibility='visible'/></g>",
         "#000000FF"},
        {"<path d='M0 0h9v9H0V0M2 2h2v2'/>", "#000000FF"},
        {"<rect width='9mm' height='9px' rx='2' ry='1'/>", "#000000FF"},
        {"<rect width='9' height='9' style='-inkscape-stroke:none;font-family:&apos;Lato, "
         "Bold&apos;;fill:red;stroke:none;stroke-width:3;fill-rule:nonzero;filter:none;'/>",
         "#FF0000FF"},
        {"<rect width='9' height='9' stroke='red' stroke-width='0px'/>", "#000000FF"},
        {"<rect width='9' height='9' stroke='red' style='stroke-opacity:0'/>", "#000000FF"},
        {"<a><path d='M0 0L9 0L9 9Z' fill='red'><title>A triangle</title></path></a>", "#FF0000FF"},
        {"<rect width='9' height='9' style='fill:none'/>", ""},
        {"<rect width='9' height='9' style='display: none'/>", ""},
        {"<g id='layer1' style='display:none'><g style='display:inline'><image "
         "id='image3'/><text>Sketch</text></g></g>",
         ""},
        {"<g opacity='0'><path d='M0 0L9 9' stroke='red'/></g>", ""},
        {"<defs><linearGradient id='a'><stop/></linearGradient><rect width='9' height='9'/><image/></defs>",
         ""},
        {"<metadata><rdf:RDF><rect width='9' "
         "height='9'/></rdf:RDF></metadata><sodipodi:namedview><inkscape:grid/></sodipodi:namedview>",
         ""},
        {"<text><tspan> </tspan></text><path d='M1 1' stroke='red'/><rect stroke='red'/><g "
         "filter='url(#blur)'/>",
         ""},
        {"<style/><style> </style>", ""},
        {"<circle r='1e-60'/>", ""},
    };
    for (const auto& one : cases) {
        // The empty part keeps the drawing from being refused as empty, so that the cases that
        // draw nothing can be read as well.
        const auto art = Cut(std::string(one.svg) + "<g id='other'/>");
        // Room for the #, eight digits and the final zero.
        char found[10] = "";
        // Colours are stored with red in the lowest byte, so the bytes are swapped to print red
        // first: 0x801C4AFF becomes #FF4A1C80. If there are no vertices, `found` stays empty and
        // matches "".
        if (!art->Vertices().empty())
            std::snprintf(found, sizeof found, "#%08X", __builtin_bswap32(art->Vertices()[0].color));
        EXPECT_STREQ(found, one.color) << one.svg;
    }
}

TEST(Art, ReportsAllElementsThatItCannotDraw) {
    const std::string line = "<path d='M0 0L9 9' stroke='red'/>\n";
    std::string many;
    // With the path before them and the text after them, this makes 27 errors.
    for (int i = 0; i < 25; ++i) many += line;
    const std::string error = ErrorOf(Drawing("<path d='5'/>\n" + many + "<text>Hi</text>"));
    const std::vector<std::string> lines = Split(error, '\n');
    // The first 20 errors get a line each, and one last line counts the other 27 - 20 = 7.
    ASSERT_EQ(lines.size(), 21u);
    EXPECT_TRUE(lines[0].starts_with("test.svg, line 2, column 1: <path> lacks ")) << lines[0];
    EXPECT_TRUE(lines[19].starts_with("test.svg, line 21, column 1: <path> has a stroke")) << lines[19];
    EXPECT_EQ(lines[20], "test.svg: 7 more errors");
}

TEST(Art, IsTheSameAfterItIsWrittenAsSvg) {
    // The area of each colour in each part.
    const auto areas = [](const Art& art) {
        std::map<std::pair<std::string, std::uint32_t>, float> found;
        // A run is a range of indices that belong to one part. A part can have several runs, and
        // their areas are added up under the same key.
        for (const Art::Run& run : art.Runs())
            for (std::uint32_t i = run.first; i < run.first + run.count; i += 3) {
                const ArtVertex* corners[3];
                for (std::uint32_t k = 0; k < 3; ++k) corners[k] = &art.Vertices()[art.Indices()[i + k]];
                // The first corner's colour stands for the whole triangle.
                found[{art.Parts()[std::size_t(run.part)].name, corners[0]->color}] +=
                    AreaOf({corners[0]->position, corners[1]->position, corners[2]->position}, {0, 1, 2});
            }
        return found;
    };
    for (const char* path :
         {"figures/RobinHood", "weapons/Raccoon", "places/Village/far", "ui/pieces/chest"}) {
        SCOPED_TRACE(path);
        const std::string file = Resources::Text(std::string(path) + ".svg");
        const auto art = Art::FromSvg(file, path);
        const std::string svg = art->ToSvg();
        const auto again = Art::FromSvg(svg, path);
        // Writing must settle at once: what was read from our own SVG gives the same text again,
        // byte for byte. The checks below then compare the two drawings themselves, as the text
        // alone wouldn't show what the first writing had lost.
        EXPECT_EQ(again->ToSvg(), svg);
        ASSERT_EQ(again->Parts().size(), art->Parts().size());
        for (std::size_t i = 0; i < art->Parts().size(); ++i) {
            const ArtPart &before = art->Parts()[i], &after = again->Parts()[i];
            EXPECT_EQ(after.name, before.name);
            EXPECT_EQ(after.hidden, before.hidden) << before.name;
            EXPECT_EQ(after.data, before.data) << before.name;
            // The fourth column of the matrix is the part's position. Written numbers are rounded,
            // so it may move by a tiny distance.
            EXPECT_LT(Distance(Vector2(after.place[3]), Vector2(before.place[3])), 0.02f) << before.name;
        }
        const auto before = areas(*art), after = areas(*again);
        // The loop below looks for the old colours only. The equal number of entries makes sure
        // that no new ones have appeared.
        EXPECT_EQ(after.size(), before.size());
        for (const auto& [key, area] : before)
            EXPECT_NEAR(after.contains(key) ? after.at(key) : 0, area, area * 0.01f + 0.5f) << key.first;
    }
}

TEST(Art, WritesDrawingsOfEditorsAsPlainSvg) {
    const std::string file = R"svg(<?xml version="1.0"?>
<svg width="40mm" viewBox="0 0 100 50" id="svg5" xmlns:inkscape="http://www.inkscape.org/namespaces/inkscape">
  <sodipodi:namedview id="namedview7"/>
  <g inkscape:label="Layer 1" id="layer1" transform="translate(10,5)" style="display:inline">
    <g id="tail" transform="rotate(90)" data-on="hook &amp; spring"><path style="fill:tomato" d="m 1,2 h 3 v 4 z"/></g>
    <g style="opacity:0.5" id="g3"><path id="path2" d="M0 0h9v9"/><path id="path4" d="M0 0h9v5"/></g>
    <rect width="4" height="2" style="fill:#ff0000;fill-opacity:0.25"/>
    <g id="glow" style="display:none"><path d="M0 0h9v9"/></g>
    <g id="colliders"><path id="blade" transform="scale(2)" d="m 1,2 h 3 v 4 z" style="fill:blue"/></g>
  </g>
</svg>)svg";
    // The layer disappears and its shift of (10, 5) goes into the coordinates, while tail and glow
    // keep a transform because they are parts. All shapes together span x from 4 to 19 and y from
    // 5 to 17; a margin of 2 on each side gives the viewBox 2 3 19 16. The overlapping paths at
    // half opacity are written whole, since merging concerns the triangles alone. The shape in
    // colliders becomes a polygon without colour, in a group that is hidden.
    EXPECT_EQ(Art::FromSvg(file, "test.svg")->ToSvg(),
              R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="2 3 19 16" width="19" height="16">
<g id="tail" transform="matrix(0 1 -1 0 10 5)" data-on="hook &amp; spring"><path d="M1 2L4 2L4 6Z" fill="#FF6347"/></g>
<g opacity="0.5"><path d="M10 5L19 5L19 14Z" fill="#000000"/><path d="M10 5L19 5L19 10Z" fill="#000000"/></g>
<path d="M10 5L14 5L14 7L10 7Z" fill="#FF0000" opacity="0.25"/>
<g opacity="0" id="glow" transform="translate(10 5)"><path d="M0 0L9 0L9 9Z" fill="#000000"/></g>
<g opacity="0" id="colliders"><polygon id="blade" points="12,9 18,9 18,17"/></g>
</svg>
)svg");
}

TEST(Art, IsTheSameWhenItIsPreloaded) {
    TemporaryFolder folder;
    // The root is global, so it is remembered here and put back at the end for the tests that
    // follow.
    const std::string root = Resources::Root();
    // The circle reaches from -20 to 60 in both directions and so crosses three edges of the
    // drawing. Its area therefore differs between scenery and other drawings, which shows whether
    // the preloader has treated each folder rightly.
    const std::string drawing =
        "<svg viewBox='0 0 100 50'><g id='head'><circle cx='20' cy='20' r='40'/></g></svg>";
    for (const char* place : {"figures", "places"}) std::filesystem::create_directories(folder / place);
    // Each of these streams is a temporary that closes its file at the end of the statement, so
    // the files are complete before the preloader starts.
    std::ofstream(folder / "figures/A.svg") << "<svg viewBox='0 0 100 50'><g>";  // damaged
    std::ofstream(folder / "figures/B.svg") << drawing;
    std::ofstream(folder / "places/C.svg") << drawing;
    Resources::SetRoot(folder.Path());
    // The folders are given relative to the root, which therefore has to be set first.
    ArtPreloader::Begin({"places", "figures"});
    auto await = [](const char* path, bool asScenery) {
        std::unique_ptr<Art> art;
        // Loading goes on in the background, and Take returns null until the drawing is ready.
        // This asks up to 1000 times, 10 ms apart, so a drawing that never comes fails the test
        // after about ten seconds instead of blocking it.
        for (int i = 0; i < 1000 && !(art = ArtPreloader::Take(path, asScenery)); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return art;
    };
    for (bool isScenery : {false, true}) {
        const std::unique_ptr<Art> art = await(isScenery ? "places/C" : "figures/B", isScenery),
                                   now = Art::FromSvg(drawing, "now.svg", isScenery);
        ASSERT_TRUE(art);
        // The areas must be exactly equal, without a margin: preloading has to do the same
        // calculation as reading directly.
        EXPECT_EQ(AreaOf(*art), AreaOf(*now));
        EXPECT_EQ(SilhouetteArea(*art, 1), SilhouetteArea(*now, 1));
    }
    // The damaged file yields no drawing, and its error doesn't surface here as an exception.
    EXPECT_FALSE(ArtPreloader::Take("figures/A", false));
    EXPECT_FALSE(ArtPreloader::Take("figures/B", false)) << "each drawing is handed out once";
    ArtPreloader::End();
    Resources::SetRoot(root);
}
