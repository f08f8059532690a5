/*
 * Scales objects from a base resolution to the real screen, and divides rectangles among rows and
 * columns of cells. A layouter that has no rectangle yet takes one from the screen's dimensions
 * and gives each cell its part; the cell passes that on to its handlers, which can be layouters
 * too, so nested layouts are filled from the outside in. When the orientation changes,
 * GUIOrientationManager turns the base resolution and signals the root layouters, which drop their
 * cells and rectangle and start again. The setters work apart from this: Init lets each adapt its
 * object once.
 */
#include "dormant/sprites/Layouter.h"

#include "engine/host/Host.h"
#include "utils/CustomDebug.h"

REGISTER(SizeHelperSettings)
DEFINE_FIELDS(SizeSetter)
REGISTER(PositionSetter)
REGISTER(ScaleSetter)
REGISTER(ColliderSetter)
REGISTER(MaskSetter)
REGISTER(SpriteSetter)
REGISTER(GUIOrientationManager)
REGISTER(GUILayoutCell)
REGISTER(GUILayouter)
REGISTER(GUIMesh)
REGISTER(ColliderResizer)
REGISTER(GUICellColliderSetter)
REGISTER(SimpleScrollBar)

// ---------------------------------------------------------------------------------------- size of the screen

const SizeHelper::Factors& SizeHelper::ScreenFactors() {
    // Computed at the first call and then kept, so the base size must be ready by then. A screen
    // 1536 high with a base height of 768 gives a height factor of 2.
    static const Factors factors{
        float(ScreenDimensions::Height()) / SizeHelperSettings::Instance()->baseHeight,
        float(ScreenDimensions::Width()) / SizeHelperSettings::Instance()->baseWidth};
    return factors;
}

Vector3 SizeHelper::Apply(Vector3 value, SizeFactor factor, const Factors& by) {
    // Indexed by the number of the SizeFactor, so the order here must match the enum. With a
    // height factor of 2 and a width factor of 1.5, (10, 10) becomes (15, 20) with TwoFactor and
    // (20, 15) with MirrorTwoFactor. z is never scaled, and a factor outside the table leaves the
    // value as it is.
    const Vector2 factors[] = {
        {1, 1},                 // One
        Vector2(by.Max()),      // MaxFactor
        Vector2(by.Min()),      // MinFactor
        {by.width, by.height},  // TwoFactor
        Vector2(by.height),     // HeightFactor
        Vector2(by.width),      // WidthFactor
        {by.height, by.width},  // MirrorTwoFactor
        {by.width, 1},          // OnlyWidhtFactor
        {1, by.height},         // OnlyHeightFactor
    };
    return std::size_t(factor) < std::size(factors) ? value * Vector3(factors[int(factor)], 1) : value;
}
// Fitting replaces a coordinate with the screen's size, or half of it, instead of multiplying it.
// Axes that aren't fitted keep their value.
Vector3 SizeHelper::Apply(Vector3 value, Fit fit, bool isHalved) {
    const float share = isHalved ? 0.5f : 1;
    if (fit == Fit::Height || fit == Fit::Full) value.y = float(ScreenDimensions::Height()) * share;
    if (fit == Fit::Width || fit == Fit::Full) value.x = float(ScreenDimensions::Width()) * share;
    return value;
}
Vector3 SizeHelper::Round(Vector3 value, RoundFloatEnum round) {
    // The enum's number is the count of decimals to keep: 2 gives 100 steps, so 1.2345 becomes
    // 1.23. Numbers outside 0 to 4 turn rounding off.
    if (int(round) < 0 || int(round) > 4) return value;
    const float steps = std::pow(10.f, float(round));
    return {std::round(value.x * steps) / steps, std::round(value.y * steps) / steps,
            std::round(value.z * steps) / steps};
}

void SizeHelper::RecalculatePosition(const Ref<SceneObject>& object, SizeFactor factor,
                                     RoundFloatEnum round) {
    if (object) object->SetLocalPosition(Round(Apply(object->LocalPosition(), factor), round));
}
void SizeHelper::RecalculateScale(const Ref<SceneObject>& object, SizeFactor factor, RoundFloatEnum round) {
    if (object) object->SetLocalScale(Round(Apply(object->LocalScale(), factor), round));
}
void SizeHelper::RecalculateCollider(const Ref<BoxCollider>& box, SizeFactor factor, Fit fit,
                                     RoundFloatEnum round) {
    if (!box) return;
    // The fit is applied after the factor, so on a fitted axis the factor has no effect. The
    // centre is scaled but never fitted.
    box->Set(Flat(Round(Apply(Apply(Vector3(box->Size(), 0), factor), fit, false), round)),
             Flat(Round(Apply(Vector3(box->Center(), 0), factor), round)));
}
void SizeHelper::RecalculateMask(const Ref<MeshMask>& mask, SizeFactor factor, RoundFloatEnum round) {
    if (mask) mask->size = Flat(Round(Apply(Vector3(mask->size, 0), factor), round));
}
void SizeHelper::RecalculateSizeSprite(const Ref<Flat2DSprite>& sprite, SizeFactor factor, Fit fit,
                                       RoundFloatEnum round) {
    if (sprite) sprite->SetScale(Round(Apply(Apply(sprite->GetScale(), factor), fit, true), round));
}

void SizeSetter::Init() {
    // UpdateSize multiplies the current values, so a second run would scale the object again.
    if (std::exchange(wasInit, true)) return;
    UpdateSize();
    if (destroyAfterInit) Scene::Destroy(Ref<Component>(this));
}
void PositionSetter::UpdateSize() {
    SizeHelper::RecalculatePosition(&Object(), positionFactorType, roundFloatPreference);
}
void ScaleSetter::UpdateSize() {
    SizeHelper::RecalculateScale(&Object(), scaleFactorType, roundFloatPreference);
}
// The position is scaled as well, through the base class. MaskSetter and SpriteSetter do the same.
void ColliderSetter::UpdateSize() {
    SizeHelper::RecalculateCollider(Get<BoxCollider>(), colliderFactorType, colliderFitType,
                                    roundFloatPreference);
    PositionSetter::UpdateSize();
}
void MaskSetter::UpdateSize() {
    SizeHelper::RecalculateMask(Get<MeshMask>(), maskFactorType, roundFloatPreference);
    PositionSetter::UpdateSize();
}
void SpriteSetter::UpdateSize() {
    SizeHelper::RecalculateSizeSprite(Get<Flat2DSprite>(), spriteFactorType, Fit::DontFit,
                                      roundFloatPreference);
    PositionSetter::UpdateSize();
}

// ----------------------------------------------------------------------------------------------- orientation

GUILayouterRotationType GUIOrientationManager::ScreenOrientation() {
    const Vector2 screen = Host::ScreenSize();
    // A square screen counts as portrait.
    return screen.x > screen.y ? GUILayouterRotationType::Landscape : GUILayouterRotationType::Portrait;
}
GUILayouterRotationType GUIOrientationManager::CurrentRotationType() {
    // Determined on demand, so layouters can ask before the first call of Rotate.
    if (!currentRotationType) currentRotationType = ScreenOrientation();
    return *currentRotationType;
}
void GUIOrientationManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    // Checks at once instead of waiting for the first frame.
    OnFrame();
}
void GUIOrientationManager::OnFrame() {
    const GUILayouterRotationType now = ScreenOrientation();
    // Stores the new orientation and compares the previous one with it, so Rotate runs only on a
    // change.
    if (std::exchange(lastOrientation, now) != now) Rotate(now);
}
void GUIOrientationManager::Rotate(GUILayouterRotationType to) {
    Ref<SizeHelperSettings> base = SizeHelperSettings::Instance();
    // Given a list, minmax returns copies, so the assignments below can't alter `less` and `more`.
    // Base sides of 768 and 1024 become 1024 wide and 768 high for landscape, whichever way round
    // they were stored.
    const auto [less, more] = std::minmax({base->baseHeight, base->baseWidth});
    const bool isWide = to == GUILayouterRotationType::Landscape;
    base->baseHeight = isWide ? less : more;
    base->baseWidth = isWide ? more : less;
    // Must be set before the signal, because the layouters that receive it compare their own type
    // with CurrentRotationType.
    currentRotationType = to;
    OnDeviceOrientationChanged(to);
}

// ---------------------------------------------------------------------------------------------------- a cell

void GUILayoutCell::OnWake() {
    CollectHandlers();
    MultiplyRetinaSize();
}
void GUILayoutCell::SetSizeValue(float value) {
    sizeValue = value;
    MultiplyRetinaSize();
}
void GUILayoutCell::MultiplyRetinaSize() {
    // Doubles the stored value in place, so each call needs a fresh value: 50 becomes 100, and
    // another call would make it 200. Relative sizes and flexible weights are proportions and stay
    // as they are.
    if (type == GUILayoutCellType::FixedSize && Flat2DSystem::IsRetina()) sizeValue *= 2;
}

void GUILayoutCell::CollectHandlers() {
    for (const Ref<SceneObject>& object : layoutHandlerObjects) {
        Ref<ILayoutCellHandler> handler = object ? object->Get<ILayoutCellHandler>() : nullptr;
        if (!handler) {
            Object().SetName(Name() + "(NOT_FOUND_HANDLERS)");
            CustomDebug::LogWarning("no handlers found in GUILayoutCell references, sceneObject name = " +
                                    Name());
        } else if (std::find(layoutHandlers.begin(), layoutHandlers.end(), handler) == layoutHandlers.end()) {
            layoutHandlers.push_back(handler);
        }
    }
}

// Moves the cell only along the layout's direction and keeps its other coordinates. The whole
// rectangle is stored, because GUICellColliderSetter can read it from another cell.
void GUILayoutCell::Reposition(GUILayouterType layout, const CellRect& rect) {
    receivedRect = rect;
    Vector3 place = Object().LocalPosition();
    (layout == GUILayouterType::Vertical ? place.y : place.x) =
        layout == GUILayouterType::Vertical ? rect.y : rect.x;
    Object().SetLocalPosition(place);
    // The rectangle can arrive before OnWake has collected the handlers.
    if (layoutHandlers.empty()) CollectHandlers();
    for (const Ref<ILayoutCellHandler>& handler : layoutHandlers)
        if (handler) handler->RepositionForCell({layout, cellContentAnchor, rect});
}

// -------------------------------------------------------------------------------------------------- a layout

void GUILayouter::OnWake() {
    // Only roots listen. A nested layouter gets its new rectangle when the layout around it is
    // updated.
    if (isRootLayouter)
        GUIOrientationManager::OnDeviceOrientationChanged.Connect(
            this, [this](GUILayouterRotationType to) { OrientationChanged(to); });
}
void GUILayouter::OnEnable() {
    if (std::exchange(isDirty, false)) InitializeAfterFrame();
}
void GUILayouter::OnStart() {
    if (isRootLayouter) Object().SetActive(FitsOrientation());
    Initialize();
}
bool GUILayouter::FitsOrientation() const {
    return rotationType == GUILayouterRotationType::Both ||
           rotationType == GUIOrientationManager::CurrentRotationType();
}

void GUILayouter::Initialize() {
    // A rectangle that has already been set, for example by the cell around this layouter, takes
    // precedence over the screen.
    if (occupiedPixels) return;
    const auto [less, more] =
        std::minmax({float(ScreenDimensions::Width()), float(ScreenDimensions::Height())});
    const GUILayouterRotationType own = rotationType == GUILayouterRotationType::Both
                                            ? GUIOrientationManager::CurrentRotationType()
                                            : rotationType;
    // The sides follow the layouter's own orientation, not the screen's current one: on a screen
    // of 768 by 1024, a Landscape layouter still gets 1024 by 768.
    const bool isWide = own == GUILayouterRotationType::Landscape;
    SetOccupiedPixels({0, 0, isWide ? more : less, isWide ? less : more});
}
void GUILayouter::InitializeAfterFrame() {
    StartRoutine([this]() -> Routine {
        // If SetOccupiedPixels is called before the frame ends, Initialize finds the rectangle and
        // does nothing.
        co_await EndOfFrame();
        Initialize();
    });
}
void GUILayouter::OrientationChanged(GUILayouterRotationType) {
    if (rotationType != GUILayouterRotationType::Both) Object().SetActive(FitsOrientation());
    // Both must be emptied: Initialize returns early while there is a rectangle, and the children
    // are searched for cells only while the list is empty.
    cells.clear();
    occupiedPixels.reset();
    if (Object().IsLive())
        InitializeAfterFrame();
    else
        isDirty = true;
}

void GUILayouter::SetOccupiedPixels(const CellRect& rect) {
    occupiedPixels = rect;
    // Takes cells from direct children only, in child order, which is also their order in the
    // layout.
    if (cells.empty())
        for (SceneObject* child : Object().Children())
            for (const Ref<GUILayoutCell>& cell : child->GetAll<GUILayoutCell>()) cells.push_back(cell);
    UpdateLayout();
}

void GUILayouter::UpdateLayout() {
    if (cells.empty() || !cells.front() || !occupiedPixels) return;
    const bool isVertical = type == GUILayouterType::Vertical;
    const float total = std::trunc(isVertical ? occupiedPixels->height : occupiedPixels->width);
    float fixed = 0, weights = 0;
    bool hasFlexible = false;
    for (const Ref<GUILayoutCell>& cell : cells) {
        if (!cell) continue;
        if (cell->type == GUILayoutCellType::FixedSize) fixed += std::trunc(cell->SizeValue());
        if (cell->type == GUILayoutCellType::RelativeFixedSize)
            fixed += std::trunc(cell->SizeValue() * total);
        if (cell->type == GUILayoutCellType::Flexible) hasFlexible = true, weights += cell->SizeValue();
    }
    const float free = total - fixed;
    // Only logs. A sum of 0.5 still shares out all the free space, while a sum of 0 gives the
    // flexible cells no length.
    if (hasFlexible && weights < 1 && free >= 1)
        CustomDebug::LogError(Name() + ": Weights for flexible cells is 0!");

    const float way = isInversed ? -1.f : 1.f;
    float cursor = isInversed ? total : 0;
    for (const Ref<GUILayoutCell>& cell : cells) {
        if (!cell) continue;
        float length = cell->SizeValue();
        if (cell->type == GUILayoutCellType::RelativeFixedSize) length *= total;
        if (cell->type == GUILayoutCellType::Flexible) length = weights > 0 ? length * free / weights : 0;
        const float middle = cursor + way * length / 2;
        // Across the layout's direction, each cell is centred on 0 and takes the full extent of
        // the rectangle.
        cell->Reposition(type, isVertical ? CellRect{0, middle, occupiedPixels->width, length}
                                          : CellRect{middle, 0, length, occupiedPixels->height});
        // The cursor moves by whole units, so every cell starts on one, though its length may have
        // a fraction: three equal cells in 100 start at 0, 33 and 66.
        cursor += way * std::trunc(length);
    }
}

void GUILayouter::RepositionForCell(const LayoutCellInfo& cell) {
    SetOccupiedPixels(cell.cellRect);
    // UpdateLayout counts positions from 0 up to the total, so the origin belongs at an edge of
    // the cell. In a cell 400 wide, the anchor Left puts it at -200, and a horizontal layout then
    // covers -200 to 200.
    Object().SetLocalPosition({cell.Side() * cell.CellSize() * 0.5f, Object().LocalPosition().z});
}

// -------------------------------------------------------------------------------------- what can fill a cell

void GUIMesh::RepositionForCell(const LayoutCellInfo& cell) {
    if (!meshRenderer) meshRenderer = Get<Renderer>();
    if (!meshRenderer) return;
    Object().SetLocalPosition(cell.AlignToAnchor(Object().LocalPosition(), cell.CellSize() * 0.5f));

    // Measured once and divided by the scale, which gives the size at scale 1. Bounds 4 wide at
    // scale 2 give 2, so a cell 10 wide needs scale 5. A scale of 0 is replaced by 1 to avoid
    // dividing by zero.
    if (cachedMeshDimensions == Vector2(0) && !meshRenderer->Bounds().IsNothing()) {
        Vector2 scale = glm::abs(Flat(Object().Scale()));
        if (scale.x == 0) scale.x = 1;
        if (scale.y == 0) scale.y = 1;
        cachedMeshDimensions = meshRenderer->Bounds().Size() / scale;
    }
    if (cachedMeshDimensions.x == 0 || cachedMeshDimensions.y == 0) return;
    const Vector2 fit = cell.CellSize() / cachedMeshDimensions;
    // The smaller ratio keeps the whole mesh inside the cell: a mesh of 2 by 1 in a cell of 10 by
    // 10 gets scale 5, on z too. Otherwise each axis fills the cell and z keeps its scale.
    Object().SetLocalScale(isUniformScale ? Vector3(std::min(fit.x, fit.y))
                                          : Vector3(fit, Object().LocalScale().z));
}

void ColliderResizer::RepositionForCell(const LayoutCellInfo& cell) {
    // An assigned collider takes precedence over the one on this object.
    Ref<BoxCollider> box = settedCollider ? settedCollider : Get<BoxCollider>();
    if (!box) return CustomDebug::LogError("Collider not set !");
    box->Set({cell.cellRect.width * xCoof, cell.cellRect.height * yCoof}, box->Center());
}

void GUICellColliderSetter::RepositionForCell(const LayoutCellInfo& cell) {
    Ref<BoxCollider> box = settedCollider ? settedCollider : Get<BoxCollider>();
    if (!box) return;
    const CellRect& rect = rePositionPlace ? rePositionPlace->ReceivedRect() : cell.cellRect;
    Vector2 center = box->Center();
    // The collider stays on this object but covers the other cell, so its centre is the offset to
    // that cell, converted from host pixels to ScreenDimensions units. If these are 2048 and 1024
    // wide, an offset of 100 becomes 200.
    if (rePositionPlace)
        center = Flat(rePositionPlace->Position() - Position()) *
                 Vector2(ScreenDimensions::Width(), ScreenDimensions::Height()) / Host::ScreenSize();
    box->Set(Vector2(rect.width, rect.height) * sizeMultiplier, center);
}

// The cell itself isn't used; the call only prompts a new measurement between the two end points.
// For a way of 100 and a bar of 20, the bar's centre can travel 80, from 10 to 90, so the bar
// never sticks out at either end.
void SimpleScrollBar::RepositionForCell(const LayoutCellInfo&) {
    if (!beginTransform || !endTransform || !barSprite) return;
    const Vector3 way = endTransform->Position() - beginTransform->Position();
    const float barSize = barSprite->GetBounds().size.x * std::abs(barSprite->Object().Scale().x);
    scrollLength = Length(way) - barSize;
    directionVector = Normalized(way);
    barHalfSize = barSize / 2;
    Place();
}
void SimpleScrollBar::ContentMoved(float offset, float contentLength) {
    // The scrolled share of the content, from 0 to 1: an inversed offset of -30 in a length of 120
    // gives 0.25. Empty content puts the bar at the beginning.
    position = contentLength > 0 ? std::clamp((isInversed ? -offset : offset) / contentLength, 0.f, 1.f) : 0;
    Place();
}
// Uses the stored share and measurements, so the bar keeps its relative position when the layout
// changes.
void SimpleScrollBar::Place() const {
    if (!beginTransform || !barSprite) return;
    barSprite->Object().SetPosition(beginTransform->Position() +
                                    directionVector * (barHalfSize + position * scrollLength));
}
