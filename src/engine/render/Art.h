#pragma once
// Drawings: SVG files cut into triangles once, each triangle with one ink. A drawing has named parts (the
// groups of its file, nested ones included), and knows the silhouettes from which their shadows are made.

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

// What is wrong with a file of ours, and where.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct ArtVertex {
    Vector2 position;
    std::uint32_t color;  // RGBA bytes, red first in memory
};

// One group of a drawing (or one shape with an id). Lengths are those of the file, y up; everything is in the
// drawing's space unless it says otherwise.
struct ArtPart {
    std::string name;
    int parent = -1;      // the part around it; -1 only for part 0, which is the drawing itself
    int end = 0;          // the parts inside it are those from its own index + 1 up to here
    bool hidden = false;  // opacity 0 in the file: drawn only when it is asked for itself
    Matrix4 place{1};     // from the group's own space to the drawing's ("transform" of the group and above)
    Rect bounds = Rect::Nothing();  // of what it draws itself, without parts inside it
    std::vector<std::pair<std::string, std::string>> data;  // its data-... attributes
    std::string Data(std::string_view key) const;           // "" when it has none
    int firstRun = 0, endRun = 0;                           // of Art::Runs, parts inside it included
    int hiddenBy = -1;                                      // the nearest hidden part around it, or itself
};

class Art : public Referable {
public:
    const std::string& Path() const { return path; }
    const Rect& Bounds() const { return bounds; }  // the viewBox, y up
    const std::vector<ArtPart>& Parts() const { return parts; }
    int PartIndex(std::string_view name) const;  // -1 when there is none; "" is the drawing itself
    const ArtPart* Part(std::string_view name) const;
    std::string Data(std::string_view key) const { return parts[0].Data(key); }
    Rect BoundsOf(int part) const;  // with the parts inside it that aren't hidden

    const std::vector<ArtVertex>& Vertices() const { return vertices; }
    const std::vector<std::uint32_t>& Indices() const { return indices; }  // of triangles
    // Which triangles belong to which part, in the order of drawing. Neighbours follow each other without a
    // gap in both lists.
    struct Run {
        int part;
        std::uint32_t first, count;              // indices
        std::uint32_t firstVertex, vertexCount;  // the vertices that they use
    };
    const std::vector<Run>& Runs() const { return runs; }

    // A part as one shape, with what is inside it but for hidden parts and those of `without` (and all in
    // them). `raised`: moved up by so much, without most of what it covers itself then. Made when it is first
    // asked for.
    struct Silhouette {
        std::vector<Vector2> points;
        std::vector<std::uint32_t> indices;
    };
    const Silhouette& SilhouetteOf(int part, std::span<const int> without = {}, float raised = 0) const;
    // Of that shape: outer ones counter-clockwise, those of holes clockwise.
    std::span<const std::vector<Vector2>> EdgesOf(int part, std::span<const int> without = {}) const;

    // The paths of a part, flattened. For colliders.
    std::vector<std::vector<Vector2>> Outlines(std::string_view part) const;

    // Loads "figures/RobinHood" (assets/figures/RobinHood.svg), once. Missing or damaged: logged, and none.
    // A sheet ends at its viewBox, so that sheets can lie side by side; elsewhere things may stick out.
    static Ref<Art> Load(std::string_view path, bool asSheet = false);
    static void UnloadSheets(const std::set<std::string>& besides);  // pictures load them anew
    // Raises ContentError.
    static std::unique_ptr<Art> FromSvg(std::string_view svg, const std::string& name, bool asSheet = false);

private:
    friend class SvgCutter;
    struct Outline {  // one shape of the file
        int part;
        float opacity;
        std::vector<std::vector<Vector2>> rings;
    };
    struct MadeSilhouette {
        int part;
        std::vector<int> without;
        std::vector<std::vector<Vector2>> edges;
        std::vector<std::vector<Vector2>> covers;  // the largest shapes in it
        std::map<float, Silhouette> raised;
    };
    MadeSilhouette& Made(int part, std::span<const int> without) const;
    bool IsIn(int inner, int part, std::span<const int> without) const;

    std::string path;
    Rect bounds;
    std::vector<ArtPart> parts;
    std::vector<ArtVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Run> runs;
    std::vector<Outline> outlines;
    mutable std::vector<MadeSilhouette> silhouettes;
};

// The shadows of a place's sheets: how far up they are raised, in units, and how dark they are.
inline constexpr std::pair<float, float> SHEET_SHADOWS[] = {{15.f, 0.05f}, {9.f, 0.06f}, {4.f, 0.08f}};
