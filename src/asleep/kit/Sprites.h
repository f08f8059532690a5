#pragma once
// Sprites of the older kit: meshes cut from a collection, with a colour and a scale of their own.

#include "asleep/kit/LayoutCell.h"
#include "asleep/kit/ScreenDimensions.h"
#include "asleep/kit/Textures.h"
#include "utils/AssetBackedSingleton.h"

class ITweenColor {  // what a colour tween can colour
public:
    virtual ~ITweenColor() = default;
    virtual Color TweenedColor() const = 0;
    virtual void SetTweenedColor(const Color& color) = 0;
};

// Without corners of its own it shows the drawing that its name leads to: "ui/pieces/trophy".
struct Flat2DSpriteDefinition {
    std::string name;
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uvs;
    std::vector<Color> colors;  // of the picture itself; without them white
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

    std::set<const Component*> renderRefs;  // who shows it
    int RetainCount() const { return int(renderRefs.size()); }
};
using SpriteCollection = Ref<Flat2DSpriteCollectionData>;

namespace Flat2DSpriteCollectionDataRetainCount {
void AddRetain(const SpriteCollection& collection, const Component* component);
void RemoveRetain(const SpriteCollection& collection, const Component* component);
}  // namespace Flat2DSpriteCollectionDataRetainCount

// Which share of a sliced sprite stays as it is.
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

// A mesh that is built by code. It can be kept on whole units of the screen, however its parents lie.
class Flat2DBaseMesh : public MeshRenderer {
public:
    FIELDS(Flat2DBaseMesh, MeshRenderer, isRoundShiftDisabled)
    static inline bool globalDisableRoundShift = true;
    bool isRoundShiftDisabled = true;

    Mesh& CachedMesh() { return ownMesh; }
    Ref<Material> CurrentMaterial() const { return materials.empty() ? nullptr : materials[0]; }
    void SetCurrentMaterial(const Ref<Material>& material);
    Ref<tmBatchObject> BatchObject();  // none without one on the object
    bool BatchObjectIsActive();
    void SetBatchObjectIsActive(bool isActive);

    void OnFrame() override;

protected:
    virtual void RoundShiftChanged() = 0;
    bool UpdateBatchObjectIsActive();
    void MarkMeshModified();
    void MarkMaterialModified();
    Vector3 Rounded(Vector3 vertex) const;  // as the shift wants it
    static ::Bounds AdjustedMeshBounds(::Bounds bounds, int renderLayer);

private:
    std::optional<Ref<tmBatchObject>> batchObject;  // once it was looked for
    Vector3 totalShift{0};
    unsigned seenPlace = 0;
};

class Flat2DSprite : public Flat2DBaseMesh, public ILayoutCellHandler, public ITweenColor {
public:
    FIELDS(Flat2DSprite, Flat2DBaseMesh, collection, spriteColor, spriteScale, spriteId, isLayoutSizeLocked,
           renderLayer)
    Event<Flat2DSprite*> SpriteChanged;
    bool isLayoutSizeLocked = false;  // a cell moves it, but doesn't stretch it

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
    void ReshapeBounds(Vector3 dMin, Vector3 dMax);  // moves its two corners

    void RepositionForCell(const LayoutCellInfo& cell) override;
    Color TweenedColor() const override { return spriteColor; }
    void SetTweenedColor(const Color& color) override;

    // None, and a message, for an unknown name.
    static Ref<Flat2DSprite> AddComponent(const Ref<SceneObject>& object, const SpriteCollection& collection,
                                          int id);
    static Ref<Flat2DSprite> AddComponent(const Ref<SceneObject>& object, const SpriteCollection& collection,
                                          const std::string& spriteName);
    // A part of a picture, from its top left corner. The anchor is the place of the object in it, from 0 to
    // 1. None when nothing of the picture is there.
    static Ref<SceneObject> CreateFromTexture(const TextureRef& texture, float unitsPerPixel,
                                              const Rect& region, Vector2 anchor);
    // A copy flies into the player's face. It needs the tweens of Tweeners.h.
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
    int spriteId = 0, renderLayer = 0;                          // higher layers lie in front
    std::unique_ptr<Flat2DSpriteCollectionData> ownCollection;  // of one that was made from a picture
    std::unique_ptr<Material> ownMaterial;
};

// Halves all sprites below it where the large ones are in use.
class SpriteRepresentation : public Component {
public:
    FIELDS(SpriteRepresentation, Component)
    void OnStart() override;
};
