// Computes the rectangles of the elements, from the top of the tree downwards. Only the length of a row or
// column depends on its children.

#include "engine/host/Screen.h"
#include "engine/scene/Hierarchy.h"
#include "engine/ui/CanvasKeeper.h"

namespace {

// The active children of a row or column, in the order of their places.
std::vector<Element*> InFlow(const SceneObject& object, const LayoutGroup& group) {
    // Inactive children are left out here and so take neither length nor gap; LayOut still places
    // them by their anchors.
    std::vector<Element*> elements;
    for (SceneObject* child : object.Children())
        if (Element* element = Element::Of(*child); element && child->IsActive()) elements.push_back(element);
    if (group.isReversed) std::reverse(elements.begin(), elements.end());
    return elements;
}

}  // namespace

Rect CanvasKeeper::OwnRect(const Element& element) {
    Vector2 corner = element.size * -element.pivot;
    return {corner, corner + element.size};
}

Rect CanvasKeeper::Around(const Element& element) {
    Ref<SceneObject> parent = element.Object().Parent();
    if (!parent) return Rect::Around(Vector2(0), Host::ScreenSize());
    const Element* above = Element::Of(*parent);
    return above ? OwnRect(*above) : Rect();
}

Vector2 CanvasKeeper::AnchorPoint(const Element& element) {
    Rect around = Around(element);
    Vector2 span = element.anchorMax - element.anchorMin;
    return around.min + (element.anchorMin + span * element.pivot) * around.Size();
}

// ------------------------------------------------------------------------------------------------ lengths

float CanvasKeeper::Length(const Element& element, int axis, float around) {
    // A stretched or given length comes first: anchors 0.25 and 0.75, a delta of -20 and 400
    // around give 180. Then comes the content of a group along this axis, then the piece.
    const float span = element.anchorMax[axis] - element.anchorMin[axis], given = element.sizeDelta[axis];
    if (span > 0 || given != 0) return given + span * around;
    Ref<LayoutGroup> group = element.Get<LayoutGroup>();
    if (group && group->vertical == (axis == 1)) return ContentLength(element.Object(), *group);
    return element.pieceSize[axis];
}

// Passes 0 as the length around, since a row's own length may depend on its children. A child
// stretched along the row thus counts with its sizeDelta alone.
float CanvasKeeper::LengthInGroup(const Element& element, int axis) {
    float length = Length(element, axis, 0);
    if (length != 0 || axis != 0) return length;
    Ref<Label> label = element.Get<Label>();
    return label ? label->TextSize().x : 0;
}

float CanvasKeeper::ContentLength(const SceneObject& object, const LayoutGroup& group) {
    const int axis = group.vertical ? 1 : 0;
    std::vector<Element*> elements = InFlow(object, group);
    // Three children of 50 with gap 10 and pad 5 give 10 + 20 + 150 = 180. The max keeps an empty
    // group from subtracting a gap.
    float length = 2 * group.pad + group.gap * float(std::max<int>(0, int(elements.size()) - 1));
    for (const Element* element : elements) length += LengthInGroup(*element, axis);
    return length;
}

// ------------------------------------------------------------------------------------------------- placing

void CanvasKeeper::LayOut(Element& element, const Flow* flow) {
    SceneObject& object = element.Object();
    const Vector2 now = Flat(object.LocalPosition()), around = Around(element).Size();
    for (int i : {0, 1})
        element.size[i] = flow && flow->axis == i ? flow->length : Length(element, i, around[i]);
    const Vector2 reference = AnchorPoint(element);
    Ref<SceneObject> parent = object.Parent();
    // Under the same parent, a difference from placed is added to the offset: a move from 100 to
    // 130 adds 30. Under a new parent the offset is computed afresh from where the object stands.
    // Without a difference the stored offset holds, and the object follows its anchor.
    const Referable::ObjectId in = parent ? parent->GetObjectId() : 0;
    // The object may have been moved or given another parent since the last layout.
    if (now != element.placed)
        element.position =
            in == element.laidOutIn ? element.position + now - element.placed : now - reference;

    Vector2 place = reference + element.position;
    if (flow) place[flow->axis] = Around(element).Center()[flow->axis] + flow->place;
    if (element.follower) {
        const Matrix4& moved = element.follower->moved;
        place = Vector2(moved * Vector4(place, 0, 1));
        // Negative if the part is mirrored. No rotation can express that, so x gets a negative
        // scale and the angle is turned back by 180: axes (-1, 0) and (0, 1) give angle 0 and
        // scale (-1, 1).
        const float turn = moved[0].x * moved[1].y - moved[0].y * moved[1].x;
        object.SetLocalAngle(AngleOf(Vector2(moved[0])) - (turn < 0 ? 180.f : 0.f));
        object.SetLocalScale(
            {glm::length(Vector2(moved[0])) * (turn < 0 ? -1 : 1), glm::length(Vector2(moved[1])), 1});
    }
    object.SetLocalPosition({place, object.LocalPosition().z});
    // Stored with the follower's movement included, so that the next layout doesn't take it for a
    // move of the object.
    element.placed = place;
    element.isOutdated = false;
    element.laidOutIn = in;
    LayOut(object);
}

void CanvasKeeper::LayOut(const SceneObject& object) {
    Ref<LayoutGroup> group = object.Get<LayoutGroup>();
    if (group && group->IsEnabled()) Arrange(object, *group);
    for (SceneObject* child : object.Children()) {
        // Arrange has laid these out already; a second time, without a Flow, would put them back
        // at their anchors.
        if (group && group->IsEnabled() && child->IsActive() && Element::Of(*child)) continue;
        if (Element* element = Element::Of(*child))
            LayOut(*element, nullptr);
        else
            LayOut(*child);
    }
}

void CanvasKeeper::Arrange(const SceneObject& object, const LayoutGroup& group) {
    const Element* row = Element::Of(object);
    const int axis = group.vertical ? 1 : 0;
    const float own = row ? row->size[axis] : 0;
    const bool isMiddle = group.align == TextAlign::Middle && !group.vertical;
    const float way = group.vertical || group.align == TextAlign::Right ? -1.f : 1.f;
    // The edge where the first child begins. In a middle row, two children of 50 with gap 10 and
    // pad 5 fill 120: at starts at -55, and their middles come to -30 and 30. Columns run from the
    // top down.
    float at = isMiddle ? group.pad - ContentLength(object, group) / 2 : way * (group.pad - own / 2);
    for (Element* element : InFlow(object, group)) {
        const float length = LengthInGroup(*element, axis);
        const float middle = at + way * length / 2;
        Flow flow{axis, length, middle + (element->pivot[axis] - 0.5f) * length};
        LayOut(*element, &flow);
        at += way * (length + group.gap);
    }
}

// ------------------------------------------------------------------------------------------------- updating

void CanvasKeeper::UpdateLayout(const Element& element) {
    const SceneObject* top = nullptr;
    for (Ref<SceneObject> at = &element.Object(); at; at = at->Parent()) {
        Element* one = Element::Of(*at);
        if (!one) continue;
        Ref<SceneObject> parent = at->Parent();
        if (one->laidOutIn != (parent ? parent->GetObjectId() : 0))
            one->MarkForLayout();  // moved to another parent
        // Overwritten on the way up, so top ends as the highest outdated element. MarkForLayout
        // marks the row above too, so a row's child gets its Flow from Arrange.
        if (one->isOutdated) top = at.Get();
    }
    if (top) LayOut(*Element::Of(*top), nullptr);
}

void CanvasKeeper::UpdateAllLayouts() {
    static unsigned seenHierarchyVersion = 0;
    const unsigned hierarchyVersion = Scene::HierarchyVersion();
    const bool isMoved = std::exchange(seenHierarchyVersion, hierarchyVersion) != hierarchyVersion;
    // The flag is cleared before the walk, so that a mark set during it causes another pass at the
    // next call.
    if (!std::exchange(isAnyOutdated, false) && !isMoved) return;
    for (const SceneObject* root : Scene::Roots())
        if (Element::Of(*root)) UpdateLayoutsBelow(*root);
}

void CanvasKeeper::UpdateLayoutsBelow(const SceneObject& object) {
    if (!object.IsLive()) return;
    // The elements above are up to date already.
    if (const Element* element = Element::Of(object)) {
        const SceneObject* parent = object.Parent().Get();
        if (element->isOutdated || element->laidOutIn != (parent ? parent->GetObjectId() : 0))
            UpdateLayout(*element);
    }
    for (const SceneObject* child : object.Children()) UpdateLayoutsBelow(*child);
}
