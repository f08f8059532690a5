/*
 * Draws triangle meshes with corner colours and works out their bounds. Draw clips to a mask
 * above, if there is one, and goes through the overridable DrawMesh to DrawAt, which hands over
 * the triangles part by part. Render goes straight to DrawAt, so neither isShown nor a mask counts
 * there. Whoever changes vertices has to call RecalculateBounds himself, while the renderer's own
 * Bounds reads them afresh.
 */
#include "asleep/kit/Mesh.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/DrawList.h"

REGISTER(Material)
REGISTER(Mesh)
REGISTER(MeshMask)
REGISTER(MeshRenderer)

static constexpr std::uint32_t WHITE = ~0u;

std::uint32_t ToColor32(const Color& color) {
    // Clamping first keeps a part such as 1.2 at 255, so that it can't spill into its neighbour's
    // byte; 0.5 gives 127.5, which rounds to 128.
    auto byte = [](float part) { return std::uint32_t(std::nearbyint(std::clamp(part, 0.f, 1.f) * 255)); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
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
    // Corners at -1 and 3 give a middle of 1 and a size of 4.
    bounds = {(min + max) * 0.5f, max - min};
}

void Mesh::Load() {
    Clear();
    Reader reader(Path());
    ClassOf<Mesh>().Read(this, Resources::ReadJson("settings/" + Path() + ".json"), reader);
    // The bounds aren't among the fields that are read, so they are worked out afterwards.
    RecalculateBounds();
}

Rect MeshRenderer::Bounds() const {
    Rect bounds = Rect::Nothing();
    for (Vector3 vertex : Shown().vertices) bounds.Add(Flat(Object().PointToWorld(vertex)));
    return bounds;
}

Rect MeshMask::OnScreen() const {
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
    if (mask) list.Clip(mask->OnScreen());
    DrawMesh(list);
    if (mask) list.Clip(Rect::Nothing());
}

void MeshRenderer::DrawMesh(DrawList& list) const {
    DrawAt(list, ShownPlace());
}

void MeshRenderer::DrawAt(DrawList& list, const Matrix4& place) const {
    const Mesh& mesh = Shown();
    std::vector<ArtVertex> corners;
    // Built once for all parts, whose triangles index into it.
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i)
        corners.push_back({Flat(mesh.vertices[i]), i < mesh.colors.size() ? mesh.colors[i] : WHITE});
    for (std::size_t i = 0; i < mesh.parts.size(); ++i) {
        const Color ink = i < materials.size() && materials[i] ? materials[i]->color : Color();
        list.Triangles(corners, mesh.parts[i].triangles, place, Tint() * ink * ambientLight);
    }
}

void Render(DrawList& list, SceneObject& object, Vector3 position, Quaternion rotation, Vector3 scale) {
    for (const Ref<MeshRenderer>& mesh : object.GetAllBelow<MeshRenderer>()) {
        const SceneObject& part = mesh->Object();
        // With the object at 100 and a part at 130, drawing at 500 puts that part at 530.
        const Matrix4 moved = glm::translate(Matrix4(1), position + part.Position() - object.Position());
        const Matrix4 turned = moved * glm::mat4_cast(rotation * part.Rotation());
        mesh->DrawAt(list, glm::scale(turned, scale * part.Scale()));
    }
}
