/*
 * Turns meshes into draw calls and prepares the colours, bounds and textures for them. Draw sets
 * the clipping of a mask above the object and goes through DrawMesh to DrawAt, which pairs a part
 * with the material of the same number. Render enters at DrawAt, so it passes over isShown, masks
 * and overrides of DrawMesh. Bounds don't follow the vertices by themselves: code that changes
 * vertices has to call RecalculateBounds afterwards.
 */
#include "dormant/sprites/Mesh.h"

#include <glm/gtc/matrix_transform.hpp>

#include "dormant/sprites/Textures.h"

REGISTER(Material)
REGISTER(Mesh)
REGISTER(MeshMask)
REGISTER(MeshRenderer)

static constexpr std::uint32_t WHITE = ~0u;

std::uint32_t ToColor32(const Color& color) {
    // Clamps first, since a part above 1 would spill into the next byte. Red 1, green 0.5, blue 0
    // and alpha 1 give 0xFF0080FF.
    auto byte = [](float part) { return std::uint32_t(std::nearbyint(std::clamp(part, 0.f, 1.f) * 255)); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

Color FromColor32(std::uint32_t color) {
    auto part = [color](int byte) { return float(color >> 8 * byte & 255) / 255; };
    return {part(0), part(1), part(2), part(3)};
}

// Loads an image file when it is first needed, and keeps it.
TextureRef Material::Texture() const {
    // Shared by all materials, so two with the same mainTexture use one texture.
    static std::map<std::string, TextureRef> files;
    if (ownTexture || mainTexture.empty()) return ownTexture;
    const auto [found, isNew] = files.try_emplace(mainTexture);
    if (isNew) found->second = TextureHelper::LoadImageToTexture(Resources::PathOf(mainTexture + ".png"));
    return found->second;
}

void Mesh::Clear() {
    vertices.clear(), normals.clear(), tangents.clear();
    uv.clear(), uv2.clear(), colors.clear(), parts.clear();
    bounds = {};
}

void Mesh::RecalculateBounds() {
    bounds = {};
    if (vertices.empty()) return;
    Vector3 min = vertices[0], max = min;
    for (Vector3 vertex : vertices) min = glm::min(min, vertex), max = glm::max(max, vertex);
    bounds = {(min + max) * 0.5f, max - min};
}

void Mesh::Load() {
    Clear();
    Reader reader(Path());
    ClassOf<Mesh>().Read(this, Resources::ReadJson("settings/" + Path() + ".json"), reader);
    // bounds isn't among the FIELDS, so it has to be computed from the vertices just read.
    RecalculateBounds();
}

Rect MeshRenderer::Bounds() const {
    Rect bounds = Rect::Nothing();
    for (Vector3 vertex : ShownMesh().vertices) bounds.Add(Flat(Object().PointToWorld(vertex)));
    return bounds;
}

Rect MeshMask::ScreenRect() const {
    Ref<Camera> camera = Camera::Main();
    if (!camera) return Rect::Nothing();
    const Vector3 half(size * 0.5f, 0);
    Rect area = Rect::Nothing();
    area.Add(Flat(camera->WorldToScreen(Object().PointToWorld(-half))));
    area.Add(Flat(camera->WorldToScreen(Object().PointToWorld(half))));
    return area;
}

void MeshRenderer::Draw(DrawList& list) const {
    if (!isShown) return;
    Ref<MeshMask> mask = Object().GetAbove<MeshMask>();
    if (mask) list.Clip(mask->ScreenRect());
    DrawMesh(list);
    // Ends the clipping, which would otherwise stay on for whatever is added to the list next.
    if (mask) list.Clip(Rect::Nothing());
}

void MeshRenderer::DrawMesh(DrawList& list) const {
    DrawAt(list, InterpolatedTransform());
}

void MeshRenderer::DrawAt(DrawList& list, const Matrix4& place) const {
    const Mesh& mesh = ShownMesh();
    std::vector<ArtVertex> corners;
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i)
        corners.push_back({Flat(mesh.vertices[i]), i < mesh.colors.size() ? mesh.colors[i] : WHITE});
    for (std::size_t i = 0; i < mesh.parts.size(); ++i) {
        const Material* material = i < materials.size() ? materials[i].Get() : nullptr;
        const Color ink = Tint() * (material ? material->color : Color()) * ambientLight;
        const std::vector<std::uint32_t>& triangles = mesh.parts[i].triangles;
        // Unless there is one texture coordinate for each vertex, the part is drawn in plain
        // colours, even if its material has a texture.
        const TextureRef texture =
            material && mesh.uv.size() == corners.size() ? material->Texture() : nullptr;
        if (!texture) {
            list.Triangles(corners, triangles, place, ink);
            continue;
        }
        std::vector<DrawList::GlyphVertex> pieces;
        for (std::uint32_t corner : triangles) {
            const Vector2 spot = material->textureOffset + mesh.uv[corner] * material->textureScale;
            // Texture coordinates start at the bottom, pixel rows at the top: in a texture of 256
            // by 128, (0.25, 0.75) becomes (64, 32).
            pieces.push_back({corners[corner].position,
                              Vector2(spot.x, 1 - spot.y) * Vector2(texture->width, texture->height),
                              corners[corner].color});
            // Glyphs gets four corners per piece, so a triangle repeats its last one: 0, 1, 2
            // becomes 0, 1, 2, 2.
            if (pieces.size() % 4 == 3) pieces.push_back(pieces.back());
        }
        list.Glyphs(pieces, place, ink, texture);
    }
}

void Render(DrawList& list, SceneObject& object, Vector3 position, Quaternion rotation, Vector3 scale) {
    for (const Ref<MeshRenderer>& mesh : object.GetAllBelow<MeshRenderer>()) {
        const SceneObject& part = mesh->Object();
        // Keeps the part's offset from object: with object at x = 5, the part at 7 and position at
        // 100, the part is drawn at 102.
        const Matrix4 moved = glm::translate(Matrix4(1), position + part.Position() - object.Position());
        const Matrix4 turned = moved * glm::mat4_cast(rotation * part.Rotation());
        mesh->DrawAt(list, glm::scale(turned, scale * part.Scale()));
    }
}
