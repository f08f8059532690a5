#pragma once
// Layouts for sprites. A GUILayouter divides the screen, or a cell of another layouter, into a row or column
// of cells. Each GUILayoutCell passes its rectangle to the objects that fill it. The setters adapt single
// objects to the screen: they scale a value by the ratio of screen size to reference size.

#include "dormant/sprites/TextMesh.h"
#include "engine/physics/Physics.h"
#include "utils/AssetBackedSingleton.h"
#include "utils/SingletonSceneBehaviour.h"

ENUM(SizeFactor, One = 0, MaxFactor = 1, MinFactor = 2, TwoFactor = 3, HeightFactor = 4, WidthFactor = 5,
     MirrorTwoFactor = 6, OnlyWidhtFactor = 7, OnlyHeightFactor = 8)
ENUM(Fit, DontFit = 0, Height = 1, Width = 2, Full = 3)
ENUM(RoundFloatEnum, DontRoundFloat = -1, RoundToInteger = 0, RoundTo1DiginAfterPoint = 1,
     RoundTo2DiginAfterPoint = 2, RoundTo3DiginAfterPoint = 3, RoundTo4DiginAfterPoint = 4)
ENUM(GUILayoutCellType, FixedSize = 0, Flexible = 1, RelativeFixedSize = 2)
ENUM(GUILayouterRotationType, Both = 0, Portrait = 1, Landscape = 2)

class SizeHelperSettings : public AssetBackedSingleton<SizeHelperSettings> {
public:
    FIELDS(SizeHelperSettings, AssetBackedSingleton<SizeHelperSettings>, baseHeight, baseWidth,
           isLayoutUpdaterUseScreenDimensions)
    float baseHeight = 1136, baseWidth = 640;  // reference size of the screen, for which layouts are made
    bool isLayoutUpdaterUseScreenDimensions = false;
};

namespace SizeHelper {
struct Factors {
    float height = 1, width = 1;
    float Whole() const { return height / width; }
    float Max() const { return std::max(height, width); }
    float Min() const { return std::min(height, width); }
};
const Factors& ScreenFactors();  // screen size / reference size; computed on the first call
Vector3 Apply(Vector3 value, SizeFactor factor, const Factors& factors = ScreenFactors());
Vector3 Apply(Vector3 value, Fit fit, bool isHalved);
Vector3 Round(Vector3 value, RoundFloatEnum round);

void RecalculatePosition(const Ref<SceneObject>& object, SizeFactor factor, RoundFloatEnum round);
void RecalculateScale(const Ref<SceneObject>& object, SizeFactor factor, RoundFloatEnum round);
void RecalculateCollider(const Ref<BoxCollider>& box, SizeFactor factor, Fit fit, RoundFloatEnum round);
void RecalculateMask(const Ref<MeshMask>& mask, SizeFactor factor, RoundFloatEnum round);
void RecalculateSizeSprite(const Ref<Flat2DSprite>& sprite, SizeFactor factor, Fit fit, RoundFloatEnum round);
}  // namespace SizeHelper

// --------------------------------------------------------------------------------------------------- setters

// Adapts a value of its object to the screen, once.
class SizeSetter : public Component {
public:
    FIELDS(SizeSetter, Component, destroyAfterInit, roundFloatPreference)
    void Init();
    void ForceInit() { UpdateSize(); }
    void OnWake() override { Init(); }

protected:
    virtual void UpdateSize() = 0;
    bool destroyAfterInit = false;
    RoundFloatEnum roundFloatPreference = RoundFloatEnum::DontRoundFloat;

private:
    bool wasInit = false;
};
class PositionSetter : public SizeSetter {
public:
    FIELDS(PositionSetter, SizeSetter, positionFactorType)

protected:
    void UpdateSize() override;
    SizeFactor positionFactorType = SizeFactor::MinFactor;
};
class ScaleSetter : public SizeSetter {
public:
    FIELDS(ScaleSetter, SizeSetter, scaleFactorType)

protected:
    void UpdateSize() override;
    SizeFactor scaleFactorType = SizeFactor::MinFactor;
};
class ColliderSetter : public PositionSetter {
public:
    FIELDS(ColliderSetter, PositionSetter, colliderFactorType, colliderFitType)

protected:
    void UpdateSize() override;
    SizeFactor colliderFactorType = SizeFactor::MinFactor;
    Fit colliderFitType = Fit::DontFit;
};
class MaskSetter : public PositionSetter {
public:
    FIELDS(MaskSetter, PositionSetter, maskFactorType)

protected:
    void UpdateSize() override;
    SizeFactor maskFactorType = SizeFactor::MinFactor;
};
class SpriteSetter : public PositionSetter {
public:
    FIELDS(SpriteSetter, PositionSetter, spriteFactorType)

protected:
    void UpdateSize() override;
    SizeFactor spriteFactorType = SizeFactor::MinFactor;
};

// --------------------------------------------------------------------------------------------------- layouts

// Raises OnDeviceOrientationChanged at the start, and whenever the screen changes between portrait and
// landscape. Swaps the reference width and height to match.
class GUIOrientationManager : public SingletonSceneBehaviour<GUIOrientationManager> {
public:
    FIELDS(GUIOrientationManager, SingletonSceneBehaviour<GUIOrientationManager>)
    static inline Event<GUILayouterRotationType> OnDeviceOrientationChanged;
    static GUILayouterRotationType CurrentRotationType();
    void OnWake() override;
    void OnFrame() override;
    static void Rotate(GUILayouterRotationType to);

private:
    static GUILayouterRotationType ScreenOrientation();
    std::optional<GUILayouterRotationType> lastOrientation;
    static inline std::optional<GUILayouterRotationType> currentRotationType;
};

class GUILayoutCell : public Component {
public:
    FIELDS(GUILayoutCell, Component, type, layoutHandlerObjects, sizeValue, cellContentAnchor)
    GUILayoutCellType type = GUILayoutCellType::FixedSize;
    std::vector<Ref<SceneObject>> layoutHandlerObjects;  // the objects that fill the cell
    AnchorType cellContentAnchor = AnchorType::Center;

    float SizeValue() const { return sizeValue; }  // units, a weight or a fraction, depending on `type`
    void SetSizeValue(float value);                // doubles a fixed size if the 4x sprites are in use
    void SetFixedSizeValue(float value) { sizeValue = value; }
    const CellRect& ReceivedRect() const { return receivedRect; }
    void Reposition(GUILayouterType layout, const CellRect& rect);
    void ResetLayoutHandlers() { layoutHandlers.clear(); }
    void OnWake() override;

private:
    void CollectHandlers();
    void MultiplyRetinaSize();
    float sizeValue = 0;
    CellRect receivedRect;
    std::vector<Ref<ILayoutCellHandler>> layoutHandlers;
};

class GUILayouter : public Component, public ILayoutCellHandler {
public:
    FIELDS(GUILayouter, Component, type, rotationType, isRootLayouter, isInversed)
    GUILayouterType type = GUILayouterType::Horizontal;
    GUILayouterRotationType rotationType = GUILayouterRotationType::Both;  // orientation in which it is shown
    bool isRootLayouter = false;                                           // covers the screen
    bool isInversed = false;                                               // places cells in reverse order

    const std::optional<CellRect>& OccupiedPixels() const { return occupiedPixels; }
    void SetOccupiedPixels(const CellRect& rect);
    void UpdateLayout();
    void RepositionForCell(const LayoutCellInfo& cell) override;
    void OnWake() override;
    void OnEnable() override;
    void OnStart() override;

private:
    void Initialize();
    void InitializeAfterFrame();
    bool FitsOrientation() const;
    void OrientationChanged(GUILayouterRotationType to);
    std::vector<Ref<GUILayoutCell>> cells;
    std::optional<CellRect> occupiedPixels;
    bool isDirty = false;
};

// -------------------------------------------------------------------------------------- what can fill a cell

class GUIMesh : public Component, public ILayoutCellHandler {
public:
    FIELDS(GUIMesh, Component, meshRenderer, isUniformScale)
    void RepositionForCell(const LayoutCellInfo& cell) override;

private:
    Ref<Renderer> meshRenderer;  // null: the one on this object
    bool isUniformScale = true;
    Vector2 cachedMeshDimensions{0};
};

class ColliderResizer : public Component, public ILayoutCellHandler {
public:
    FIELDS(ColliderResizer, Component, yCoof, xCoof, settedCollider)
    void RepositionForCell(const LayoutCellInfo& cell) override;

private:
    float yCoof = 1, xCoof = 1;
    Ref<BoxCollider> settedCollider;
};

class GUICellColliderSetter : public Component, public ILayoutCellHandler {
public:
    FIELDS(GUICellColliderSetter, Component, rePositionPlace, settedCollider, sizeMultiplier)
    void RepositionForCell(const LayoutCellInfo& cell) override;

private:
    // The cell that the collider covers. If null, the collider takes the size of the cell that contains this
    // object.
    Ref<GUILayoutCell> rePositionPlace;
    Ref<BoxCollider> settedCollider;
    float sizeMultiplier = 1;
};

// Shows the scroll position of a list. The code that scrolls the list must call ContentMoved.
class SimpleScrollBar : public Component, public ILayoutCellHandler {
public:
    FIELDS(SimpleScrollBar, Component, beginTransform, endTransform, barSprite, isInversed)
    void RepositionForCell(const LayoutCellInfo& cell) override;
    void ContentMoved(float offset, float contentLength);

private:
    void Place() const;
    Ref<SceneObject> beginTransform, endTransform;
    Ref<Flat2DSprite> barSprite;
    bool isInversed = false;
    Vector3 directionVector{1, 0, 0};
    float scrollLength = 0, barHalfSize = 0, position = 0;
};
