#pragma once
// Meshes, with which dormant/sprites draws everything: triangles with vertex colours and, if their material
// has one, a texture.

#include "engine/render/DrawList.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Resources.h"

struct Bounds {
    Vector3 center{0}, size{0};
    RECORD(Bounds, center, size)
    bool operator==(const Bounds&) const = default;
};

class Material : public SettingsAsset {
public:
    FIELDS(Material, SettingsAsset, renderQueue, color, mainTexture, lightmap)
    static constexpr int GEOMETRY = 2000;  // the default; drawn first
    std::string title;                     // name of a copy that code has created
    int renderQueue = GEOMETRY;
    Color color;
    std::string mainTexture, lightmap;  // PNG files in assets/, without extension; lightmaps aren't drawn
    Vector2 textureOffset{0}, textureScale{1};
    TextureRef ownTexture;  // created by code; replaces mainTexture
    TextureRef Texture() const;
};

class Mesh : public SettingsAsset {
public:
    struct Part {  // drawn with a material of its own
        std::vector<std::uint32_t> triangles;
        RECORD(Part, triangles)
    };
    FIELDS(Mesh, SettingsAsset, vertices, normals, tangents, uv, uv2, colors, parts, isReadable)
    std::vector<Vector3> vertices, normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uv, uv2;       // texture coordinates: 0 to 1, from the lower left
    std::vector<std::uint32_t> colors;  // red in the lowest byte; empty: white
    std::vector<Part> parts;
    Bounds bounds;
    bool isReadable = true;  // false: tmBatchRender unloads it while nothing shows it

    void Clear();
    void RecalculateBounds();
    void Load();  // reads its file again
};
std::uint32_t ToColor32(const Color& color);  // rounds halves to even
Color FromColor32(std::uint32_t color);

// Clips the meshes of its object and of all descendants to a rectangle, which doesn't rotate with the object.
class MeshMask : public Component {
public:
    FIELDS(MeshMask, Component, size)
    Vector2 size{100};
    Rect ScreenRect() const;  // in virtual pixels
};

class MeshRenderer : public Renderer {
public:
    FIELDS(MeshRenderer, Renderer, sharedMesh, materials)
    Rect Bounds() const override;
    void Draw(DrawList& list) const final;
    void DrawAt(DrawList& list, const Matrix4& place) const;  // with this transform, not its object's

    Mesh ownMesh;  // shown if sharedMesh is null
    Ref<Mesh> sharedMesh;
    std::vector<Ref<Material>> materials;  // one for each part
    bool isShown = true;
    static inline Color ambientLight;  // multiplies the colours of all meshes
    const Mesh& ShownMesh() const { return sharedMesh ? *sharedMesh : ownMesh; }

protected:
    virtual void DrawMesh(DrawList& list) const;
};

// Draws the meshes of an object and its descendants again, with a different transform.
void Render(DrawList& list, SceneObject& object, Vector3 position, Quaternion rotation,
            Vector3 scale = Vector3(1));
