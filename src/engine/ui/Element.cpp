/*
 * Holds the canvas element's setters and measurements, and the components that influence its
 * layout. Setters mostly store values and mark the element; measurements first bring the layout up
 * to date through CanvasKeeper, so they can be called at any time between changes. The position is
 * kept as an offset plus the last placed point, and the object's distance from that point counts
 * as a further move. SkeletonFollower supplies a matrix that the layout applies.
 */
#include "engine/ui/Element.h"

#include "engine/host/Screen.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/ui/CanvasKeeper.h"

DEFINE_FIELDS(DrawOffset)
REGISTER(Element)

Element* Element::Of(const SceneObject& object) {
    // Comparing the exact type is enough because Element is final.
    for (Component* component : object.Components())
        if (&component->Type() == &ClassOf<Element>()) return static_cast<Element*>(component);
    return nullptr;
}

// ---------------------------------------------------------------------------------------------- rectangles

void Element::SetAnchors(Vector2 min, Vector2 max) {
    if (min == anchorMin && max == anchorMax) return;
    // Must come before the anchors change, as it may run a layout with the old ones. It takes in
    // any move of the object, and resetting placed below keeps the next layout from adding that
    // move twice. The offset stays: 10 from the middle of a 200 wide parent becomes 10 from its
    // right edge if the anchor goes from 0.5 to 1.
    position = AnchoredPosition();
    anchorMin = min;
    anchorMax = max;
    placed = Flat(Object().LocalPosition());
    MarkForLayout();
}

void Element::SetPivot(Vector2 newPivot) {
    position = AnchoredPosition();
    pivot = newPivot;
    placed = Flat(Object().LocalPosition());
    MarkForLayout();
}

Vector2 Element::AnchoredPosition() const {
    LayOutNow();
    return position + Flat(Object().LocalPosition()) - placed;
}

void Element::SetAnchoredPosition(Vector2 newPosition) {
    if (newPosition == AnchoredPosition()) return;
    position = newPosition;
    Ref<SceneObject> parent = Object().Parent();
    // Here the final place depends on more than the anchor, so the layout has to find it.
    // Otherwise the object is moved at once, and no layout is needed because its size stays the
    // same.
    if (follower || (parent && parent->Get<LayoutGroup>())) {
        placed = Flat(Object().LocalPosition());
        return MarkForLayout();
    }
    placed = CanvasKeeper::AnchorPoint(*this) + position;
    Object().SetLocalPosition({placed, Object().LocalPosition().z});
}

Vector2 Element::SizeDelta() const {
    Vector2 delta = sizeDelta, own = Size();
    for (int i : {0, 1})
        if (delta[i] == 0 && anchorMin[i] == anchorMax[i]) delta[i] = own[i];
    return delta;
}

void Element::SetSizeDelta(Vector2 newSize) {
    // Compares the stored value, not SizeDelta(), which puts the real size in place of 0.
    if (newSize == sizeDelta) return;
    sizeDelta = newSize;
    MarkForLayout();
}

void Element::SetOffsets(Vector2 min, Vector2 max) {
    SetSizeDelta(max - min);
    // The pivot's place between both corners: offsets of 10 and -10 with pivot 0.5 give a size
    // delta of -20 and position 0, an inset of 10 on each side.
    SetAnchoredPosition(min + (max - min) * pivot);
}

Rect Element::LocalRect() const {
    LayOutNow();
    return CanvasKeeper::OwnRect(*this);
}

std::array<Vector2, 4> Element::WorldCorners() const {
    Rect own = LocalRect();
    auto toWorld = [&](float x, float y) { return Flat(Object().PointToWorld({x, y, 0})); };
    return {toWorld(own.min.x, own.min.y), toWorld(own.min.x, own.max.y), toWorld(own.max.x, own.max.y),
            toWorld(own.max.x, own.min.y)};
}

Matrix4 Element::MiddleToWorld() const {
    Vector2 middle = LocalRect().Center();
    Matrix4 place = Object().ToWorld();
    place[3] += place[0] * middle.x + place[1] * middle.y;
    return place;
}

bool Element::ContainsScreenPoint(Vector2 screen) const {
    const Matrix4& place = Object().ToWorld();
    // An element scaled to 0 covers no area, and its matrix has no inverse to bring the point into
    // its space.
    bool isFlat = std::abs(place[0].x * place[1].y - place[0].y * place[1].x) < 1e-6f;
    return !isFlat && LocalRect().Contains(FromScreen(screen));
}

Vector2 Element::FromScreen(Vector2 screen) const {
    LayOutNow();
    return Flat(Object().PointToLocal({screen - Host::ScreenSize() * 0.5f, 0}));
}

Vector2 Element::ToScreen(Vector2 local) const {
    LayOutNow();
    return Flat(Object().PointToWorld({local, 0})) + Host::ScreenSize() * 0.5f;
}

void Element::MarkForLayout() {
    isOutdated = CanvasKeeper::isAnyOutdated = true;
    Ref<SceneObject> parent = Object().Parent();
    // A row's length and the places of its other children may depend on this element, so the mark
    // climbs until a parent has no LayoutGroup.
    if (!parent || !parent->Get<LayoutGroup>()) return;
    if (Element* above = Of(*parent)) above->MarkForLayout();
}

void Element::LayOutNow() const {
    CanvasKeeper::UpdateLayout(*this);
}

void Element::OnEnable() {
    MarkForLayout();
}
void Element::OnDisable() {
    MarkForLayout();  // its row closes the gap
}

// -------------------------------------------------------------------------------------------------- groups

REGISTER(LayoutGroup)

void LayoutGroup::OnEnable() {
    if (Element* element = Element::Of(Object())) element->MarkForLayout();
}

REGISTER(CanvasGroup)
REGISTER(Canvas)

// ------------------------------------------------------------------------------------- skeleton followers

REGISTER(SkeletonFollower)

void SkeletonFollower::OnEnable() {
    if (Element* element = Element::Of(Object())) element->follower = this;
    // Computed at once, so that moved is set before the first layout that uses it.
    Follow();
}

void SkeletonFollower::OnAfterFrame() {
    Follow();
}

// Multiplies the rest poses from the root bone down to this one; a negative index ends the chain
// with the identity.
static Matrix4 RestTransform(const SkeletonData& data, int bone) {
    if (bone < 0) return Matrix4(1);
    const BoneData& own = data.Bones()[std::size_t(bone)];
    Vector2 x = Direction(own.angle);
    return RestTransform(data, own.parent) *
           Matrix4({x.x, x.y, 0, 0}, {-x.y, x.x, 0, 0}, {0, 0, 1, 0}, {own.x, own.y, 0, 1});
}

void SkeletonFollower::Follow() {
    Ref<SceneObject> above = Object().Parent();
    Ref<Skeleton> skeleton = above ? above->Get<Skeleton>() : nullptr;
    Ref<SkeletonData> data = skeleton ? skeleton->Data() : nullptr;
    isShown = false;
    // If the parent is scaled to 0, its matrix has no inverse: the element stays at its last place.
    if (!data || std::abs(glm::determinant(above->ToWorld())) < 1e-9f) return;
    for (int slot = 0; slot < int(data->Slots().size()) && !isShown; ++slot) {
        if (std::find(on.begin(), on.end(), skeleton->ShownInSlot(slot)) == on.end()) continue;
        isShown = true;
        int bone = data->Slots()[std::size_t(slot)].bone;
        Matrix4 now = glm::inverse(above->ToWorld()) * skeleton->BoneToWorld(bone);
        // Undoes the rest pose, then applies the current one; at rest this is the identity. If an
        // unturned bone goes from (10, 0) to (10, 5), an element laid out at (30, 0) moves to (30,
        // 5).
        moved = now * glm::inverse(RestTransform(*data, bone));
    }
    if (Element* element = Element::Of(Object())) element->MarkForLayout();
}
