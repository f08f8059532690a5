#pragma once
// Scenery of many small meshes, baked into one: neighbours of the same material become one part of it. The
// bake is stored with the object, so that a game only has to show it.

#include "asleep/kit/Sprites.h"

ENUM(BatchedMeshType, EmptySceneObject = 0, Sprite = 1, TiledSprite = 2, FBXMesh = 3)

struct BatchedMesh {  // one thing of the scenery
    using Type = BatchedMeshType;
    Type type = Type::EmptySceneObject;
    std::string name;
    int parentId = -1;  // in the same list; -1: none
    int spriteId = 0;
    Ref<Material> fbxMaterial;
    Ref<Mesh> fbxMesh;
    Vector3 rotation{0};  // degrees
    Vector3 position{0}, localScale{1};
    Color color;
    Vector3 baseScale{1};  // of its corners, before its matrix
    int renderLayer = 0;
    Vector2 dimensions{0};
    std::array<Vector4, 4> relativeMatrix{Vector4(1, 0, 0, 0), Vector4(0, 1, 0, 0), Vector4(0, 0, 1, 0),
                                          Vector4(0, 0, 0, 1)};  // columns; from it to the batcher
    RECORD(BatchedMesh, type, name, parentId, spriteId, fbxMaterial, fbxMesh, rotation, position, localScale,
           color, baseScale, renderLayer, dimensions, relativeMatrix)
    bool IsDrawn() const { return type != Type::EmptySceneObject; }
};

class MeshBatcher : public MeshRenderer {
public:
    FIELDS(MeshBatcher, MeshRenderer, scale, batchedSprites, vertices, indices, uvs, colors)
    Vector3 scale{1};
    std::vector<BatchedMesh> batchedSprites;

    void Build();  // what a tool does
    void ForceBuild() { Build(); }
    void OnWake() override;

private:
    void SortParts();
    // The bake. `materials` has one for each part.
    std::vector<Vector3> vertices;
    std::vector<Mesh::Part> indices;
    std::vector<Vector2> uvs;
    std::vector<std::uint32_t> colors;
};

class FBXMesh : public MeshRenderer {
public:
    FIELDS(FBXMesh, MeshRenderer, referenceFBX, referenceMaterial)
    Ref<Mesh> referenceFBX;
    Ref<Material> referenceMaterial;
    int SortingOrder() const { return Order(); }
    void SetSortingOrder(int newOrder) { SetOrder(newOrder); }
    void Build();
    void OnWake() override { Build(); }
};

// Lets materials of skeletons be drawn after the rest.
class CustomRenderQueue : public Component {
public:
    FIELDS(CustomRenderQueue, Component)
    static constexpr const char* CUSTOM_RENDER_QUEUE_MATERIAL_SUBNAME = "Skeleton";
    static constexpr int CUSTOM_RENDER_QUEUE = 2900;
    void OnStart() override;
};

// Gives the renderer on its object a layer and an order.
class SortingLayerRenderer : public Component {
public:
    FIELDS(SortingLayerRenderer, Component, sortingLayer, sortingOrder)
    const std::string& SortingLayer() const { return sortingLayer; }
    void SetSortingLayer(const std::string& layer);
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int order);
    void OnWake() override;

private:
    std::string sortingLayer = "Default";
    int sortingOrder = 0;
};

// For tools: how deep the mesh on its object hides what lies behind it.
class MeshDepthMask : public Component {
public:
    FIELDS(MeshDepthMask, Component, depth)
    float depth = 1;
    Bounds Outline() const;
};
