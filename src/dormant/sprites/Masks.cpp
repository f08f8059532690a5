/*
 * Cuts a sprite's mesh down to the area that its masks cover. A mask supplies its outline in its
 * own coordinates; the masked sprite brings the outlines into its coordinates, joins them and
 * clips its triangles against the result. clippedMesh then stands in for the sprite's sharedMesh,
 * while whole keeps the mesh to cut from and to put back. A change in the transform versions,
 * checked after a frame, starts a new cut.
 */
#include "dormant/sprites/Masks.h"

#include "engine/render/ArtMesh.h"

REGISTER(Mask)
REGISTER(MaskedMaterial)

const std::vector<Ring>& Mask::Contours() {
    Ref<MeshRenderer> sprite = Get<MeshRenderer>();
    // An empty outline isn't kept as a result: while there is no sprite or its mesh has no
    // triangles, the next call tries again.
    if (!contours.empty() || !sprite) return contours;
    const Mesh& mesh = sprite->ShownMesh();
    std::vector<std::vector<Ring>> triangles;
    for (const Mesh::Part& part : mesh.parts)
        for (std::size_t i = 0; i + 2 < part.triangles.size(); i += 3) {
            Ring& corners = triangles.emplace_back(1)[0];
            for (std::size_t k = i; k < i + 3; ++k) corners.push_back(Flat(mesh.vertices[part.triangles[k]]));
        }
    // Takes pointers only once triangles is full, because a growing vector moves its elements.
    std::vector<const std::vector<Ring>*> shapes;
    for (const std::vector<Ring>& triangle : triangles) shapes.push_back(&triangle);
    return contours = Tessellator().Outline(shapes);
}

void MaskedMaterial::SetMasks(std::vector<Ref<Mask>> newMasks) {
    masks = std::move(newMasks);
    UpdateMasks();
}

void MaskedMaterial::UpdateSprite() {
    Ref<MeshRenderer> sprite = Get<MeshRenderer>();
    // After a cut, sharedMesh is clippedMesh itself. Taking that as whole would lose the uncut
    // mesh, and a later cut couldn't bring back what is gone.
    if (sprite && sprite->sharedMesh != &clippedMesh) whole = sprite->sharedMesh;
    UpdateMasks();
}

void MaskedMaterial::UpdateMasks() {
    Ref<MeshRenderer> sprite = Get<MeshRenderer>();
    if (!sprite || !IsRunning()) return;
    places = TransformVersions();
    sprite->sharedMesh = masks.empty() ? whole : Ref<Mesh>(&clippedMesh);
    if (masks.empty()) return;

    std::vector<std::vector<Ring>> shapes;
    const Matrix4 toSprite = glm::inverse(Object().ToWorld());
    for (const Ref<Mask>& mask : std::span(masks).first(std::min(masks.size(), MASK_MAX_COUNT))) {
        if (!mask) continue;
        const Matrix4 place = toSprite * mask->Object().ToWorld();
        // emplace_back copies the outline, so moving its corners leaves the mask's cached one as
        // it is.
        for (Ring& ring : shapes.emplace_back(mask->Contours()))
            for (Vector2& corner : ring) corner = Vector2(place * Vector4(corner, 0, 1));
    }
    std::vector<const std::vector<Ring>*> all;
    for (const std::vector<Ring>& shape : shapes) all.push_back(&shape);
    const std::vector<Ring> contours = Tessellator().Outline(all);

    const Mesh& mesh = whole ? *whole : sprite->ownMesh;
    clippedMesh.Clear();
    for (const Mesh::Part& part : mesh.parts) {
        // Adds a part even if nothing of it remains, so that part numbers still match the sprite's
        // materials.
        std::vector<std::uint32_t>& triangles = clippedMesh.parts.emplace_back().triangles;
        for (std::size_t first = 0; first + 2 < part.triangles.size(); first += 3) {
            // Clips each triangle by itself, to interpolate its texture coordinates between its corners.
            const std::uint32_t a = part.triangles[first], b = part.triangles[first + 1],
                                c = part.triangles[first + 2];
            ArtMesh left{{}, {0, 1, 2}};
            for (std::uint32_t i : {a, b, c})
                left.corners.push_back(
                    {Flat(mesh.vertices[i]), i < mesh.colors.size() ? mesh.colors[i] : ~0u});
            left.ClipTo(contours);
            // Runs before the corners are added, while the vertex count is still the offset: with
            // 4 vertices already there, index 0 becomes 4.
            for (std::uint32_t index : left.indices)
                triangles.push_back(index + std::uint32_t(clippedMesh.vertices.size()));
            for (const ArtVertex& corner : left.corners) {
                clippedMesh.vertices.emplace_back(corner.position, 0);
                clippedMesh.colors.push_back(corner.color);
                if (mesh.uv.size() != mesh.vertices.size()) continue;
                // A corner halfway between a and b has the weights 0.5, 0.5 and 0, so it gets the
                // mean of their texture coordinates.
                const Vector3 weights = Barycentric(Flat(mesh.vertices[a]), Flat(mesh.vertices[b]),
                                                    Flat(mesh.vertices[c]), corner.position);
                clippedMesh.uv.push_back(mesh.uv[a] * weights.x + mesh.uv[b] * weights.y +
                                         mesh.uv[c] * weights.z);
            }
        }
    }
    clippedMesh.RecalculateBounds();
}

std::vector<unsigned> MaskedMaterial::TransformVersions() const {
    std::vector<unsigned> now = {Object().TransformVersion()};
    for (const Ref<Mask>& mask : masks) now.push_back(mask ? mask->Object().TransformVersion() : 0);
    return now;
}

void MaskedMaterial::OnAfterFrame() {
    if (TransformVersions() != places) UpdateMasks();
}

void MaskedMaterial::OnDisable() {
    if (Ref<MeshRenderer> sprite = Get<MeshRenderer>()) sprite->sharedMesh = whole;
}
