/*
 * Merges many meshes into one, and sets up materials, sorting and mask bounds for other renderers.
 * The batcher's Build sorts its parts, copies their vertices into ownMesh and stores the result in
 * fields, from which OnWake fills ownMesh again without a new merge. Neighbours in the sorted list
 * with the same material become one part of the merged mesh.
 */
#include "dormant/sprites/MeshBatcher.h"

#include <numeric>

REGISTER(MeshBatcher)
REGISTER(FBXMesh)
REGISTER(CustomRenderQueue)
REGISTER(SortingLayerRenderer)
REGISTER(MeshDepthMask)

void MeshBatcher::OnWake() {
    ownMesh.vertices = vertices;
    ownMesh.uv = uvs;
    ownMesh.colors = colors;
    ownMesh.parts = indices;
    ownMesh.RecalculateBounds();
}

// Sorts by render queue: the default one first, then the others, then objects that aren't drawn.
void MeshBatcher::SortParts() {
    const auto group = [this](std::size_t index) {
        const BatchedMesh& part = batchedSprites[index];
        if (!part.IsDrawn()) return 3;
        // Lower queues than the default count as late too, and late parts aren't sorted by queue
        // among themselves.
        const bool isLate = part.type == BatchedMesh::Type::FBXMesh && part.fbxMaterial &&
                            part.fbxMaterial->renderQueue != Material::GEOMETRY;
        return isLate ? 2 : 1;
    };
    std::vector<std::size_t> order(batchedSprites.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return group(a) < group(b); });

    // parentId is a place in the list, so it has to follow the sorting. Groups 3, 1, 2 give the
    // order 1, 2, 0 and newPlace 2, 0, 1: a parentId of 0 becomes 2.
    std::vector<int> newPlace(order.size());
    std::vector<BatchedMesh> sorted;
    for (std::size_t old : order) {
        newPlace[old] = int(sorted.size());
        sorted.push_back(batchedSprites[old]);
    }
    for (BatchedMesh& part : sorted)
        if (part.parentId >= 0 && part.parentId < int(newPlace.size()))
            part.parentId = newPlace[std::size_t(part.parentId)];
    batchedSprites = std::move(sorted);
}

void MeshBatcher::Build() {
    ownMesh.Clear();
    materials.clear();
    SortParts();

    Ref<Material> current;
    for (const BatchedMesh& part : batchedSprites) {
        // SortParts has put the parts that aren't drawn last, so the first of them ends the work.
        if (!part.IsDrawn()) break;
        const Ref<Material> material = part.type == BatchedMesh::Type::FBXMesh ? part.fbxMaterial : nullptr;
        // Compares only with the part before: materials A, A, B, A give three entries. A part
        // without a material resets current, so A, none, A gives two.
        const bool isNew = material != current;
        current = material;
        if (!material) continue;
        if (isNew) {
            materials.push_back(material);
            ownMesh.parts.emplace_back();
        }
        if (!part.fbxMesh) continue;
        const Mesh& mesh = *part.fbxMesh;
        const std::uint32_t offset = std::uint32_t(ownMesh.vertices.size());
        const auto& m = part.relativeMatrix;
        const Matrix4 place(m[0], m[1], m[2], m[3]);
        for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
            // baseScale applies first, then the matrix, then scale: x = 2 with baseScale 0.5, a
            // shift of 3 and scale 10 ends at (1 + 3) * 10 = 40.
            ownMesh.vertices.push_back(scale *
                                       Vector3(place * Vector4(mesh.vertices[i] * part.baseScale, 1)));
            // Fills gaps to keep one entry per vertex; otherwise the entries of later meshes would
            // shift, and DrawAt would drop the texture.
            ownMesh.uv.push_back(i < mesh.uv.size() ? mesh.uv[i] : Vector2(0));
            ownMesh.colors.push_back(i < mesh.colors.size() ? mesh.colors[i] : ToColor32({}));
        }
        for (const Mesh::Part& triangles : mesh.parts)
            for (std::uint32_t index : triangles.triangles)
                ownMesh.parts.back().triangles.push_back(index + offset);
    }
    ownMesh.RecalculateBounds();
    vertices = ownMesh.vertices;
    uvs = ownMesh.uv;
    colors = ownMesh.colors;
    indices = ownMesh.parts;
}

void FBXMesh::Build() {
    if (!referenceFBX || !referenceMaterial) return;
    sharedMesh = referenceFBX;
    materials = {referenceMaterial};
}

void CustomRenderQueue::OnStart() {
    Ref<MeshRenderer> renderer = Get<MeshRenderer>();
    if (!renderer) return;
    // Changes the material itself, so other renderers that refer to it are affected too.
    for (const Ref<Material>& material : renderer->materials)
        if (material && material->mainTexture.find(CUSTOM_RENDER_QUEUE_MATERIAL_SUBNAME) != std::string::npos)
            material->renderQueue = CUSTOM_RENDER_QUEUE;
}

void SortingLayerRenderer::OnWake() {
    SetSortingLayer(sortingLayer);
    SetSortingOrder(sortingOrder);
}
void SortingLayerRenderer::SetSortingLayer(const std::string& layer) {
    sortingLayer = layer;
    if (Ref<Renderer> renderer = Get<Renderer>()) renderer->SetSortingLayer(layer);
}
void SortingLayerRenderer::SetSortingOrder(int order) {
    sortingOrder = order;
    if (Ref<Renderer> renderer = Get<Renderer>()) renderer->SetOrder(order);
}

Bounds MeshDepthMask::MaskBounds() const {
    Ref<MeshRenderer> renderer = Get<MeshRenderer>();
    const Bounds mesh = renderer ? renderer->ShownMesh().bounds : Bounds();
    const float deep = 1.001f * depth;
    // The box reaches from z = 0 to -deep: depth 10 gives the centre -5.005 and the size 10.01. A
    // negative depth puts it on the other side of 0, where std::abs keeps the size positive.
    return {{mesh.center.x, mesh.center.y, -deep / 2}, {mesh.size.x, mesh.size.y, std::abs(deep)}};
}
