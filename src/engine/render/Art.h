#pragma once
// Drawings: SVG files that are cut into triangles once, each triangle in a single colour. A drawing has named
// parts (the shapes and groups with an id, nested ones included), and provides the silhouettes for their
// shadows.

#include <map>
#include <memory>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

// A fault in a drawing or a skeleton file; the message says what is wrong, and where.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct ArtVertex {
    Vector2 position;
    std::uint32_t color;  // RGBA bytes, red first in memory
};

// A named part of a drawing: an SVG group or shape with an id. Lengths are in the units of the SVG file, but
// y points up. Coordinates are in the drawing's space unless noted otherwise.
struct ArtPart {
    std::string name;
    int parent = -1;      // index of the enclosing part; -1 for part 0, the drawing itself
    int end = 0;          // nested parts have the indices after its own, up to `end` (exclusive)
    bool hidden = false;  // opacity 0 in the file: drawn only when requested explicitly
    Matrix4 place{1};     // from the part's space to the drawing's: SVG transforms of it and its ancestors
    Rect bounds = Rect::Nothing();  // of its own shapes only, without those of nested parts
    std::vector<std::pair<std::string, std::string>> data;  // its data-... attributes
    std::string Data(std::string_view key) const;           // "" when it has none
    int firstRun = 0, endRun = 0;                           // range in Art::Runs, nested parts included
    int hiddenBy = -1;                                      // the part that hides it, maybe itself; -1: none
};

class Art : public Referable {
public:
    const std::string& Path() const { return path; }
    const Rect& Bounds() const { return bounds; }  // the viewBox, y up
    const std::vector<ArtPart>& Parts() const { return parts; }
    int PartIndex(std::string_view name) const;  // -1 when there is none; "" is the drawing itself
    const ArtPart* Part(std::string_view name) const;
    std::string Data(std::string_view key) const { return parts[0].Data(key); }
    Rect BoundsOf(int part) const;  // with its nested parts, except hidden ones

    const std::vector<ArtVertex>& Vertices() const { return vertices; }
    const std::vector<std::uint32_t>& Indices() const { return indices; }  // three per triangle
    // Consecutive triangles that belong to the same part, in drawing order. In both Indices() and Vertices(),
    // each run begins where the one before it ends.
    struct Run {
        int part;
        std::uint32_t first, count;              // range in Indices()
        std::uint32_t firstVertex, vertexCount;  // range in Vertices()
    };
    const std::vector<Run>& Runs() const { return runs; }

    // The silhouette of a part: a single shape that includes nested parts, except for hidden ones and those
    // in `without`. For shadows, `raised` moves the shape up by this distance, and cuts out most of the area
    // that the part covers anyway. Made on first use, then kept.
    struct Silhouette {
        std::vector<Vector2> points;
        std::vector<std::uint32_t> indices;
    };
    const Silhouette& SilhouetteOf(int part, std::span<const int> without = {}, float raised = 0) const;
    // The contours of the same silhouette: outer ones counter-clockwise, holes clockwise.
    std::span<const std::vector<Vector2>> ContoursOf(int part, std::span<const int> without = {}) const;

    // The shapes of a part as polygons, for colliders.
    std::vector<std::vector<Vector2>> Outlines(std::string_view part) const;

    // Loads a drawing once: "figures/RobinHood" is assets/figures/RobinHood.svg. Returns null and logs an
    // error if the file is missing or damaged. `asScenery` is for scenery layers: it clips the drawing to its
    // viewBox, so that copies fit side by side. Other drawings may extend beyond theirs.
    static Ref<Art> Load(std::string_view path, bool asScenery = false);
    // Unloads all scenery layers except those with these paths. A Picture loads its drawing again when
    // needed.
    static void UnloadScenery(const std::set<std::string>& keptPaths);
    // Throws ContentError.
    static std::unique_ptr<Art> FromSvg(std::string_view svg, const std::string& name,
                                        bool asScenery = false);
    // Returns the drawing as an SVG file in the plain format that the Python programs in tools/ can read.
    std::string ToSvg() const;
    // Changes the `place` of a part, but not where its shapes are.
    void SetOrigin(int part, const Matrix4& place) { parts[std::size_t(part)].place = place; }

private:
    friend class SvgImporter;
    friend class SvgWriter;
    struct Outline {  // a shape of the SVG file
        int part;
        float opacity;
        std::uint32_t color;   // RGBA bytes, red first in memory
        int transparentGroup;  // number of the half-transparent group that it is in; 0: none
        std::vector<std::vector<Vector2>> rings;
        // True if the overlap of two successive shapes must not show.
        bool IsUnitedWith(const Outline& next) const {
            return transparentGroup && transparentGroup == next.transparentGroup && color == next.color &&
                   part == next.part;
        }
    };
    struct CachedSilhouette {
        int part;
        std::vector<int> without;
        std::vector<std::vector<Vector2>> edges;
        std::vector<std::vector<Vector2>> covers;  // its largest shapes, cut out of raised silhouettes
        std::map<float, Silhouette> raised;
    };
    void MakeTriangles();  // from the outlines
    CachedSilhouette& GetOrCreateSilhouette(int part, std::span<const int> without) const;
    bool IsIn(int inner, int part, std::span<const int> without) const;

    std::string path;
    Rect bounds;
    std::vector<ArtPart> parts;
    std::vector<ArtVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Run> runs;
    std::vector<Outline> outlines;
    mutable std::vector<CachedSilhouette> silhouettes;
};

// The shadows of a scenery layer: how far up each is moved, in the drawing's units, and its opacity.
inline constexpr std::pair<float, float> SCENERY_SHADOWS[] = {{15.f, 0.05f}, {9.f, 0.06f}, {4.f, 0.08f}};
