#pragma once
// Drawings: SVG files cut into triangles once, each triangle with one ink. A drawing has named parts (the
// groups of its file, nested ones included), and each part knows its silhouette, from which its shadow is
// made.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

struct ArtVertex {
    Vector2 position;
    std::uint32_t color;  // RGBA bytes
};

// One group of a drawing: a range of the shared buffers. Lengths are those of the file, y up.
struct ArtPart {
    std::string name;                                // the group's id; "" for what lies outside all groups
    int parent = -1;                                 // index of the group around it
    std::uint32_t first = 0, count = 0;              // indices of its triangles, without the groups inside it
    std::uint32_t shadowFirst = 0, shadowCount = 0;  // of its silhouette, with the groups inside it
    Matrix4 place{1};  // from the group's own space to the drawing's ("transform" of the group and above)
    Rect bounds = Rect::Nothing();  // in the drawing's space
    bool hidden = false;            // opacity 0 in the file: shown only when asked for
    std::vector<std::pair<std::string, std::string>> data;  // its data-… attributes
    std::string Data(std::string_view key) const;
};

class Art : public Referable {
public:
    const std::string& Path() const { return path; }
    const Rect& Bounds() const { return bounds; }  // the viewBox, y up
    const std::vector<ArtPart>& Parts() const { return parts; }
    int PartIndex(std::string_view name) const;  // -1 when there is none
    const ArtPart* Part(std::string_view name) const;
    std::string Data(std::string_view key) const;  // data-… attributes of the file itself
    // Triangles; indices go into the vertices.
    const std::vector<ArtVertex>& Vertices() const { return vertices; }
    const std::vector<std::uint32_t>& Indices() const { return indices; }
    std::vector<std::vector<Vector2>> Outlines(
        std::string_view part) const;  // its paths, flattened, drawing's space

    // Loads "figures/RobinHood" (assets/figures/RobinHood.svg), once. Missing: logged, and none.
    static Ref<Art> Load(std::string_view path);
    static Ref<Art> FromSvg(std::string_view svg,
                            const std::string& name);  // raises ContentError when damaged

private:
    friend class SvgCutter;
    friend class GpuArt;
    std::string path;
    Rect bounds;
    std::vector<ArtPart> parts;
    std::vector<ArtVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<std::pair<std::string, std::string>> data;
    std::vector<std::vector<std::vector<Vector2>>> outlines;  // for each part
    int gpuSlot = -1;
};
