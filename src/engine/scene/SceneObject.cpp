/*
 * Keeps an object's place, parent and children consistent. The local position, rotation and scale
 * are the source; the world matrix, rotation and signs are a cache. A change only marks the object
 * and everything below it as outdated, and the next read of a world value recomputes the cache,
 * parents first. Setters for world values convert to local ones through the parent. Mirroring is
 * kept as signs apart from the rotation, as a quaternion can't express it. Changes of parent or
 * activation go through SceneKeeper, which then updates the live state.
 */
#include "engine/scene/SceneObject.h"

#include "engine/scene/Hierarchy.h"
#include "engine/scene/Keeper.h"
#include "engine/scene/Layers.h"

namespace {

// A scale of 0 counts as positive, so a sign is never 0 and can be multiplied without losing an
// axis.
Vector3 SignsOf(Vector3 scale) {
    return {scale.x < 0 ? -1 : 1, scale.y < 0 ? -1 : 1, scale.z < 0 ? -1 : 1};
}

// The rotation as it looks after mirroring the axes whose sign is -1.
Quaternion Mirrored(Quaternion turn, Vector3 signs) {
    // With x mirrored, the signs (-1, 1, 1) give the factors (1, -1, -1): a turn of 30 degrees
    // about z becomes -30, while one about x stays. Applying this twice gives the original
    // rotation again, which ToLocalRotation makes use of.
    Vector3 axis = signs * (signs.x * signs.y * signs.z);
    return {turn.w, turn.x * axis.x, turn.y * axis.y, turn.z * axis.z};
}

Quaternion AboutZ(float degrees) {
    // A quaternion holds the half angle: 90 degrees gives w = z = 0.707.
    float half = ToRadians(degrees) / 2;
    return {std::cos(half), 0, 0, std::sin(half)};
}

// Raised by each SetParent that moves an object. Compare it with a remembered value to notice such
// moves.
unsigned hierarchyVersion = 0;

}  // namespace

unsigned Scene::HierarchyVersion() {
    return hierarchyVersion;
}

SceneObject::SceneObject(std::string name) : name(std::move(name)) {}

SceneObject::~SceneObject() {
    // The object owns its components and children. It doesn't remove itself from its parent's list
    // here, so a child must be detached before it is deleted alone.
    for (Component* component : components) delete component;
    for (SceneObject* child : children) delete child;
}

// -------------------------------------------------------------------------------------- activation, layer

void SceneObject::SetActive(bool active) {
    if (isActive == active) return;
    isActive = active;
    SceneKeeper::UpdateLiveState(*this);
}

std::string SceneObject::LayerName() const {
    return Layers::NameOf(layer);
}

void SceneObject::SetLayer(std::string_view layerName) {
    int found = Layers::Find(layerName);
    if (found < 0) return Log::Error("{}: there is no physics layer \"{}\"", Path(), layerName);
    SetLayer(found);
}

void SceneObject::SetLayer(int newLayer) {
    layer = newLayer;
}

void SceneObject::SetLayerRecursively(std::string_view layerName) {
    SetLayer(layerName);
    for (SceneObject* child : children) child->SetLayerRecursively(layerName);
}

// ---------------------------------------------------------------------------------------------- hierarchy

void SceneObject::SetParent(const Ref<SceneObject>& newParent, bool keepWorldTransform) {
    SceneObject* to = newParent.Get();
    if (to == parent) return;
    // IsBelow also holds for the object itself, so this refuses an object as its own parent, too.
    // A cycle would make Path, Root and UpdateWorld run without end.
    if (to && to->IsBelow(*this)) throw std::logic_error(Path() + " can't be moved below itself");
    if (isBlueprint || (to && to->isBlueprint))
        throw std::logic_error(Path() +
                               ": a blueprint can't have a parent or child in the scene; instantiate it");
    if (isDestroying) return;

    // Read before detaching, as these values still depend on the old parent.
    Vector3 position = Position(), scale = Scale();
    Quaternion rotation = Rotation();
    SceneKeeper::Detach(*this);
    SceneKeeper::Attach(*this, to);
    ++hierarchyVersion;
    MarkMoved();
    if (keepWorldTransform) {
        SetPosition(position);
        localRotation = ToLocalRotation(rotation);
        // A scale of 1 serves as a probe that shows what the new parents contribute. The rotation
        // must be set before, because under unequal parent scales the contribution depends on how
        // the axes lie.
        localScale = Vector3(1);
        isWorldOutdated = true;
        Vector3 unit = Scale();  // the world scale that a local scale of 1 gives
        // With a world scale of 6 under a parent scale of 2, the local scale becomes 3. The signs
        // divide as well, so mirroring survives. Where the parents flatten an axis to 0, no local
        // scale can restore it, and the world scale is stored as it is.
        for (int i = 0; i < 3; ++i) localScale[i] = unit[i] != 0 ? scale[i] / unit[i] : scale[i];
        MarkMoved();
    }
    // Last, so that hooks called by the change find the new parent and place.
    SceneKeeper::UpdateLiveState(*this);
}

Ref<SceneObject> SceneObject::Child(int index) const {
    return index >= 0 && std::size_t(index) < children.size() ? children[std::size_t(index)] : nullptr;
}

void SceneObject::SetAsFirstChild() {
    // The root of a blueprint isn't among the scene's roots and has no siblings to be sorted with.
    if (!parent && isBlueprint) return;
    auto& siblings = SceneKeeper::SiblingsOf(*this);
    auto own = std::find(siblings.begin(), siblings.end(), this);
    // Moves only this object to the front; the others keep their order: a, b, c becomes c, a, b
    // for c.
    if (own != siblings.end()) std::rotate(siblings.begin(), own, own + 1);
}

int SceneObject::IndexInParent() const {
    if (!parent && isBlueprint) return 0;
    auto& siblings = SceneKeeper::SiblingsOf(*this);
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* at = this; at; at = at->parent)
        if (at == &other) return true;
    return false;
}

Ref<SceneObject> SceneObject::Root() const {
    const SceneObject* at = this;
    while (at->parent) at = at->parent;
    return const_cast<SceneObject*>(at);
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
    std::size_t slash = path.find('/');
    if (slash != path.npos) {
        // Each name before a slash must be a direct child, but the last one is searched at any
        // depth: "arm/hand" also finds arm/lower/hand. If several children share a name, the next
        // is tried when one leads nowhere.
        for (SceneObject* child : children)
            if (child->name == path.substr(0, slash))
                if (Ref<SceneObject> found = child->Find(path.substr(slash + 1))) return found;
        return {};
    }
    for (SceneObject* child : children) {
        if (child->name == path) return child;
        if (Ref<SceneObject> found = child->Find(path)) return found;
    }
    return {};
}

std::string SceneObject::Path() const {
    return parent ? parent->Path() + "/" + name : name;
}

Ref<Component> SceneObject::Add(const ClassInfo& type) {
    Component* component = SceneKeeper::NewComponent(*this, type);
    if (!component) return {};
    SceneKeeper::Wake(*component);
    SceneKeeper::UpdateRunning(*component);
    return component;
}

// -------------------------------------------------------------------------------------------------- place

// The children of an outdated object are outdated already, so the recursion can stop there.
void SceneObject::MarkMoved() {
    if (isWorldOutdated) return;
    isWorldOutdated = true;
    for (SceneObject* child : children) child->MarkMoved();
}

void SceneObject::UpdateWorld() const {
    if (!isWorldOutdated) return;
    // Most of the cost is in the rotation, so an unturned object skips the matrix conversion and
    // the quaternion product.
    const bool isTurned = localRotation != Quaternion(1, 0, 0, 0);
    const glm::mat3 turn = isTurned ? glm::mat3_cast(localRotation) : glm::mat3(1);
    if (parent) {
        // Parents come first, so an up-to-date object never has an outdated parent. MarkMoved
        // relies on that when it stops early.
        parent->UpdateWorld();
        const Matrix4& above = parent->world;
        auto toWorld = [&above](Vector3 way) {
            return above[0] * way.x + above[1] * way.y + above[2] * way.z;
        };
        // Each column is a local axis, turned, scaled and then carried through the parent. The
        // parent's offset applies to points only and is added below: local x 3 under a parent at x
        // 10 with scale 2 gives 16.
        for (int i = 0; i < 3; ++i) world[i] = toWorld(turn[i] * localScale[i]);
        world[3] = toWorld(localPosition) + above[3];
        worldRotation = parent->worldRotation;
        // Inside a mirrored parent a turn looks reversed, so it is converted before it joins the
        // world rotation.
        if (isTurned) worldRotation = worldRotation * Mirrored(localRotation, parent->worldSigns);
        worldSigns = parent->worldSigns * SignsOf(localScale);
    } else {
        for (int i = 0; i < 3; ++i) world[i] = Vector4(turn[i] * localScale[i], 0);
        world[3] = Vector4(localPosition, 1);
        worldRotation = localRotation;
        worldSigns = SignsOf(localScale);
    }
    // Counts recomputations, not setter calls: several moves between two reads raise it once.
    ++transformVersion;
    isWorldOutdated = false;
}

static bool IsFinite(float sum, const SceneObject& object) {
    // One sum checks all parts, as an infinity or NaN in any of them makes it infinite or NaN.
    if (std::isfinite(sum)) return true;
    Log::Error("{}: ignored a position, rotation or scale that isn't a finite number", object.Path());
    return false;
}

void SceneObject::SetLocalPosition(Vector3 position) {
    if (position == localPosition || !IsFinite(position.x + position.y + position.z, *this)) return;
    localPosition = position;
    MarkMoved();
}

void SceneObject::SetLocalRotation(Quaternion rotation) {
    // Kept at unit length, as otherwise the matrix built from it would also scale.
    const Quaternion unit = glm::normalize(rotation);
    if (unit == localRotation || !IsFinite(unit.x + unit.y + unit.z + unit.w, *this)) return;
    localRotation = unit;
    MarkMoved();
}

void SceneObject::SetLocalScale(Vector3 scale) {
    if (scale == localScale || !IsFinite(scale.x + scale.y + scale.z, *this)) return;
    localScale = scale;
    MarkMoved();
}

void SceneObject::ResetLocal() {
    SetLocalPosition(Vector3(0));
    SetLocalRotation(Quaternion(1, 0, 0, 0));
    SetLocalScale(Vector3(1));
}

const Matrix4& SceneObject::ToWorld() const {
    UpdateWorld();
    return world;
}

unsigned SceneObject::TransformVersion() const {
    // The version only rises when the cache is refreshed, so a pending move must be worked in
    // first.
    UpdateWorld();
    return transformVersion;
}

Vector3 SceneObject::Position() const {
    return ToWorld()[3];
}

Quaternion SceneObject::Rotation() const {
    UpdateWorld();
    return worldRotation;
}

Vector3 SceneObject::Scale() const {
    UpdateWorld();
    // The length of a column has lost its sign: a scale of -2 gives 2, and worldSigns makes it -2
    // again.
    return worldSigns *
           Vector3(Length(Vector3(world[0])), Length(Vector3(world[1])), Length(Vector3(world[2])));
}

void SceneObject::SetPosition(Vector3 position) {
    SetLocalPosition(parent ? parent->PointToLocal(position) : position);
}

Quaternion SceneObject::ToLocalRotation(Quaternion rotation) const {
    if (!parent) return rotation;
    // Solves the formula in UpdateWorld for the local rotation: take off the parent's rotation,
    // then undo the mirroring.
    return Mirrored(glm::inverse(parent->Rotation()) * rotation, parent->worldSigns);
}

void SceneObject::SetRotation(Quaternion rotation) {
    SetLocalRotation(ToLocalRotation(rotation));
}

Vector3 SceneObject::Right() const {
    return DirectionToWorld({1, 0, 0});
}

Vector3 SceneObject::Up() const {
    return DirectionToWorld({0, 1, 0});
}

Vector3 SceneObject::DirectionToWorld(Vector3 local) const {
    UpdateWorld();
    // Signs are applied before the rotation, as mirroring happens along the local axes. Being 1 or
    // -1, they keep the length.
    return worldRotation * (worldSigns * local);
}

float SceneObject::Angle() const {
    return WrapAngle(AngleOf(Flat(Right())));
}

bool SceneObject::IsMirrored() const {
    Vector3 right = Right(), up = Up();
    // The z part of the cross product of right and up is negative if mirrored: right (-1, 0) and
    // up (0, 1) give -1. With both axes negated it is 1, which is just a half turn.
    return right.x * up.y < right.y * up.x;
}

void SceneObject::SetAngle(float degrees) {
    UpdateWorld();
    // Mirrored in x, the local x axis points to 180 degrees without any rotation. So an angle of
    // 180 needs a rotation of 0 there.
    SetRotation(AboutZ(worldSigns.x < 0 ? degrees - 180 : degrees));
}

void SceneObject::TurnInPlane(float angle) {
    UpdateWorld();
    if (worldRotation.x == 0 && worldRotation.y == 0) return SetAngle(angle);  // only rotated about z
    // A tilted object is turned about the world's z axis by the difference only, say by 60 from 30
    // to 90, which keeps its tilt.
    float turn = AngleBetween(Angle(), angle);
    if (turn != 0) SetRotation(AboutZ(turn) * Rotation());
}

void SceneObject::LookAlong(Vector3 right) {
    // A direction of 0 in the plane has no angle and leaves the object as it is.
    if (Vector2 flat = Flat(right); flat != Vector2(0)) TurnInPlane(AngleOf(flat));
}

void SceneObject::SetPositionAndAngle(Vector2 position, float angle) {
    SetPosition({position, Position().z});
    TurnInPlane(angle);
}

Vector3 SceneObject::PointToWorld(Vector3 local) const {
    return ToWorld() * Vector4(local, 1);
}

Vector3 SceneObject::PointToLocal(Vector3 point) const {
    UpdateWorld();
    const Vector3 away = point - Vector3(world[3]), x(world[0]), y(world[1]), z(world[2]);
    // Divided by the volume, these cross products are the rows of the inverse matrix, so skew is
    // handled, too. With scale 2, acrossX is (4, 0, 0) and the volume 8; a point 6 away along x
    // gives 24 / 8 = 3. Mirroring makes the volume negative, hence std::abs.
    const Vector3 acrossX = glm::cross(y, z), acrossY = glm::cross(z, x), acrossZ = glm::cross(x, y);
    if (const float volume = glm::dot(x, acrossX); std::abs(volume) > 1e-12f)
        return Vector3(glm::dot(acrossX, away), glm::dot(acrossY, away), glm::dot(acrossZ, away)) / volume;
    // The scale is 0 along an axis, so the matrix has no inverse. The coordinate on that axis becomes 0.
    Vector3 turned = glm::inverse(worldRotation) * away, scale = Scale();
    // Undoes rotation and scale separately: (6, 4, 0) with the scale (2, 0, 1) becomes (3, 0, 0).
    for (int i = 0; i < 3; ++i) turned[i] = std::abs(scale[i]) > 1e-6f ? turned[i] / scale[i] : 0;
    return turned;
}
