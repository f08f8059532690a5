#pragma once
// Sprites: meshes from a collection, each shown with its own colour and scale.

#include "dormant/sprites/LayoutCell.h"
#include "dormant/sprites/ScreenDimensions.h"
#include "dormant/sprites/Textures.h"
#include "utils/AssetBackedSingleton.h"

class ITweenColor {  // implemented by components that TweenColor can change
public:
    virtual ~ITweenColor() = default;
    virtual Color TweenedColor() const = 0;
    virtual void SetTweenedColor(const Color& color) = 0;
};

// A sprite of a collection. Without `positions`, it shows the drawing with its name: "ui/pieces/trophy".
struct Flat2DSpriteDefinition {
    std::string name;
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uvs;
    std::vector<Color> colors;  // of the vertices; empty: white
    std::vector<std::uint32_t> indices;
    Ref<Material> materialInst;
    Bounds boundsData, untrimmedBoundsData;
    RECORD(Flat2DSpriteDefinition, name, positions, normals, tangents, uvs, colors, indices, materialInst,
           boundsData, untrimmedBoundsData)
};

class Flat2DSpriteCollectionData : public SettingsAsset {
public:
    FIELDS(Flat2DSpriteCollectionData, SettingsAsset, spriteCollectionName, spriteDefinitions)
    std::string spriteCollectionName;
    std::vector<Flat2DSpriteDefinition> spriteDefinitions;
    int Count() const { return int(spriteDefinitions.size()); }
    int IndexOf(std::string_view spriteName) const;  // -1 when there is none

    std::set<const Component*> renderRefs;  // components that show it
    int RetainCount() const { return int(renderRefs.size()); }
};
using SpriteCollection = Ref<Flat2DSpriteCollectionData>;

namespace Flat2DSpriteCollectionDataRetainCount {
void AddRetain(const SpriteCollection& collection, const Component* component);
void RemoveRetain(const SpriteCollection& collection, const Component* component);
}  // namespace Flat2DSpriteCollectionDataRetainCount

// Borders of a nine-slice sprite, which aren't stretched: fractions of its size.
struct Flat2DSliceBorders {
    float borderTop = 0.5f, borderBottom = 0.5f, borderLeft = 0.5f, borderRight = 0.5f;
    RECORD(Flat2DSliceBorders, borderTop, borderBottom, borderLeft, borderRight)
};
class Flat2DSliceBordersCollector : public AssetBackedSingleton<Flat2DSliceBordersCollector> {
public:
    FIELDS(Flat2DSliceBordersCollector, AssetBackedSingleton<Flat2DSliceBordersCollector>, borders)
    Flat2DSliceBorders GetBordersForID(const std::string& key) const { return borders.Get(key); }
    static Flat2DSliceBorders GetSliceBordersForSrite(const Flat2DSpriteCollectionData& collection,
                                                      int sprite);

private:
    Dictionary<std::string, Flat2DSliceBorders> borders;  // by "collection+sprite"
};

// Base of meshes that are built by code. Their vertices can be rounded to whole units, even if their parents
// are at fractional positions.
class Flat2DBaseMesh : public MeshRenderer {
public:
    FIELDS(Flat2DBaseMesh, MeshRenderer, isRoundShiftDisabled)
    static inline bool globalDisableRoundShift = true;
    bool isRoundShiftDisabled = true;

    Mesh& CachedMesh() { return ownMesh; }
    Ref<Material> CurrentMaterial() const { return materials.empty() ? nullptr : materials[0]; }
    void SetCurrentMaterial(const Ref<Material>& material);
    Ref<tmBatchObject> BatchObject();  // null if its object has none
    bool BatchObjectIsActive();
    void SetBatchObjectIsActive(bool isActive);

    void OnFrame() override;

protected:
    virtual void RoundShiftChanged() = 0;
    bool UpdateBatchObjectIsActive();
    void MarkMeshModified();
    void MarkMaterialModified();
    Vector3 Rounded(Vector3 vertex) const;  // unchanged if isRoundShiftDisabled
    static ::Bounds AdjustedMeshBounds(::Bounds bounds, int renderLayer);

private:
    std::optional<Ref<tmBatchObject>> batchObject;  // empty until it is first needed
    Vector3 totalShift{0};
    unsigned seenTransformVersion = 0;
};

class Flat2DSprite : public Flat2DBaseMesh, public ILayoutCellHandler, public ITweenColor {
public:
    FIELDS(Flat2DSprite, Flat2DBaseMesh, collection, spriteColor, spriteScale, spriteId, isLayoutSizeLocked,
           renderLayer)
    Event<Flat2DSprite*> SpriteChanged;
    bool isLayoutSizeLocked = false;  // a layout cell moves it, but doesn't stretch it

    Color GetColor() const { return spriteColor; }
    void SetColor(const Color& color);
    Vector3 GetScale() const { return spriteScale; }
    void SetScale(Vector3 scale);
    const SpriteCollection& Collection() const { return collection; }
    int SpriteId() const { return spriteId; }
    void SetSpriteId(int id);
    void SetSprite(const SpriteCollection& newCollection, int id);
    const Flat2DSpriteDefinition* CurrentSprite() const;
    ::Bounds GetBounds() const;
    ::Bounds GetUntrimmedBounds() const;
    void Build();
    void ForceBuild() { Build(); }
    void ReshapeBounds(Vector3 dMin, Vector3 dMax);  // moves two opposite corners of its bounds

    void RepositionForCell(const LayoutCellInfo& cell) override;
    Color TweenedColor() const override { return spriteColor; }
    void SetTweenedColor(const Color& color) override;

    // Adds a sprite to an object. If the collection has none with this name, logs an error and returns null.
    static Ref<Flat2DSprite> AddComponent(const Ref<SceneObject>& object, const SpriteCollection& collection,
                                          int id);
    static Ref<Flat2DSprite> AddComponent(const Ref<SceneObject>& object, const SpriteCollection& collection,
                                          const std::string& spriteName);
    // Creates a sprite from a region of a texture, in pixels from the top left. `anchor` is the point of the
    // sprite that lies at its object's position: 0, 0 is its lower left corner, 1, 1 the upper right one.
    // Returns null if the region lies outside the texture.
    static Ref<SceneObject> CreateFromTexture(const TextureRef& texture, float unitsPerPixel,
                                              const Rect& region, Vector2 anchor);
    // Shows a copy that grows, as if it flew towards the player, and fades out. Defined in Tweeners.cpp.
    static void PlaySpriteToFaceAnimation(const Ref<Flat2DSprite>& sprite, const Color& color = {});

    void OnWake() override;
    void OnDestroy() override;

protected:
    void RoundShiftChanged() override { UpdateVertices(); }
    void UpdateVertices();
    void UpdateColors();
    void UpdateMaterial();
    void UpdateCollider();

private:
    SpriteCollection collection;
    Color spriteColor;
    Vector3 spriteScale{1};
    int spriteId = 0, renderLayer = 0;                          // higher layers are drawn in front
    std::unique_ptr<Flat2DSpriteCollectionData> ownCollection;  // set by CreateFromTexture
    std::unique_ptr<Material> ownMaterial;
};

// Shows all sprites of its object and of all descendants at half size if the 4x sprites are in use.
class SpriteRepresentation : public Component {
public:
    FIELDS(SpriteRepresentation, Component)
    void OnStart() override;
};
