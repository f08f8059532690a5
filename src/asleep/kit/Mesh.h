#pragma once
// What the older kit draws with: triangles on an object of the scene, in the colours of their corners and, as
// far as their material has one, with parts of a picture.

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
    static constexpr int GEOMETRY = 2000;  // drawn first
    std::string title;                     // of one that was made as a copy
    int renderQueue = GEOMETRY;
    Color color;
    std::string mainTexture, lightmap;  // PNG files in assets/, without their ending; only the first is seen
    Vector2 textureOffset{0}, textureScale{1};
    TextureRef ownTexture;  // instead of the main one, where code has made it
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
    std::vector<Vector2> uv, uv2;       // shares of the picture, from its lower left corner
    std::vector<std::uint32_t> colors;  // red in the lowest byte; without them white
    std::vector<Part> parts;
    Bounds bounds;
    bool isReadable = true;  // false: it may be unloaded when nobody shows it

    void Clear();
    void RecalculateBounds();
    void Load();  // again, from its file
};
std::uint32_t ToColor32(const Color& color);  // halves to even
Color FromColor32(std::uint32_t color);

// What lies below it is seen only inside its rectangle, which isn't turned.
class MeshMask : public Component {
public:
    FIELDS(MeshMask, Component, size)
    Vector2 size{100};
    Rect OnScreen() const;  // in virtual pixels
};

class MeshRenderer : public Renderer {
public:
    FIELDS(MeshRenderer, Renderer, sharedMesh, materials)
    Rect Bounds() const override;
    void Draw(DrawList& list) const final;
    void DrawAt(DrawList& list, const Matrix4& place) const;  // its mesh, wherever its object is

    Mesh ownMesh;  // shown while there is no shared one
    Ref<Mesh> sharedMesh;
    std::vector<Ref<Material>> materials;  // one for each part
    bool isShown = true;
    static inline Color ambientLight;  // falls on all of them
    const Mesh& Shown() const { return sharedMesh ? *sharedMesh : ownMesh; }

protected:
    virtual void DrawMesh(DrawList& list) const;
};

// Draws all meshes of an object and of those below it once more, somewhere else.
void Render(DrawList& list, SceneObject& object, Vector3 position, Quaternion rotation,
            Vector3 scale = Vector3(1));
