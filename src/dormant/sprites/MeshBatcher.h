#pragma once
// Combines many small meshes of the scenery into one: successive meshes with the same material become one
// part of it. The result is stored with the object, so that the game only has to draw it.

#include "dormant/sprites/Sprites.h"

ENUM(BatchedMeshType, EmptySceneObject = 0, Sprite = 1, TiledSprite = 2, FBXMesh = 3)

struct BatchedMesh {  // one of the combined objects
    using Type = BatchedMeshType;
    Type type = Type::EmptySceneObject;
    std::string name;
    int parentId = -1;  // index in the same list; -1: none
    int spriteId = 0;
    Ref<Material> fbxMaterial;
    Ref<Mesh> fbxMesh;
    Vector3 rotation{0};  // degrees
    Vector3 position{0}, localScale{1};
    Color color;
    Vector3 baseScale{1};  // applied to its vertices before relativeMatrix
    int renderLayer = 0;
    Vector2 dimensions{0};
    std::array<Vector4, 4> relativeMatrix{Vector4(1, 0, 0, 0), Vector4(0, 1, 0, 0), Vector4(0, 0, 1, 0),
                                          Vector4(0, 0, 0, 1)};  // columns; from its space to the batcher's
    RECORD(BatchedMesh, type, name, parentId, spriteId, fbxMaterial, fbxMesh, rotation, position, localScale,
           color, baseScale, renderLayer, dimensions, relativeMatrix)
    bool IsDrawn() const { return type != Type::EmptySceneObject; }
};

class MeshBatcher : public MeshRenderer {
public:
    FIELDS(MeshBatcher, MeshRenderer, scale, batchedSprites, vertices, indices, uvs, colors)
    Vector3 scale{1};
    std::vector<BatchedMesh> batchedSprites;

    void Build();  // for tools: the game uses the stored result
    void ForceBuild() { Build(); }
    void OnWake() override;

private:
    void SortParts();
    // The stored result. `materials` has one entry for each part.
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

// Moves materials with "Skeleton" in the name of their texture to a later render queue.
class CustomRenderQueue : public Component {
public:
    FIELDS(CustomRenderQueue, Component)
    static constexpr const char* CUSTOM_RENDER_QUEUE_MATERIAL_SUBNAME = "Skeleton";
    static constexpr int CUSTOM_RENDER_QUEUE = 2900;
    void OnStart() override;
};

// Sets the sorting layer and the order of the renderer on its object.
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

// For tools: the box, `depth` units deep, in which the mesh on its object hides other things.
class MeshDepthMask : public Component {
public:
    FIELDS(MeshDepthMask, Component, depth)
    float depth = 1;
    Bounds MaskBounds() const;
};
