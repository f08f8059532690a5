#pragma once
// An object in the scene: a name, a place, children, and components that give it its behaviour. Blueprints
// are SceneObjects, too, but aren't in the scene and never wake.

#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Component;
class ClassInfo;

class SceneObject final : public Referable {
public:
    explicit SceneObject(std::string name = "");  // use Scene::Create
    ~SceneObject() override;

    const std::string& Name() const { return name; }
    void SetName(std::string newName) { name = std::move(newName); }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string newTag) { tag = std::move(newTag); }
    bool IsBlueprint() const { return isBlueprint; }

    // --- Activation. An object is live if it and all its parents are active.
    bool IsActive() const { return isActive; }  // as set by SetActive, whatever its parents are
    bool IsLive() const { return isLive; }      // in the scene, and all its parents are active, too
    void SetActive(bool active);

    // --- Physics layer, by name as in assets/settings/PhysicsLayers.json.
    int Layer() const { return layer; }
    std::string LayerName() const;
    void SetLayer(std::string_view layerName);
    void SetLayer(int newLayer);
    void SetLayerRecursively(std::string_view layerName);  // of this object and all below it

    // --- Hierarchy.
    Ref<SceneObject> Parent() const { return parent; }
    // Keeps the world transform, or the local one if `keepWorldTransform` is false. Without a parent, the
    // object becomes a root of the scene.
    void SetParent(const Ref<SceneObject>& newParent, bool keepWorldTransform = true);
    const std::vector<SceneObject*>& Children() const { return children; }
    Ref<SceneObject> Child(int index) const;
    void SetAsFirstChild();
    int IndexInParent() const;
    bool IsBelow(const SceneObject& other) const;  // also true for the object itself
    Ref<SceneObject> Root() const;
    // Finds an object below this one, active or not: by path ("arm_l/forearm_l"), or by name, depth first.
    Ref<SceneObject> Find(std::string_view path) const;
    std::string Path() const;  // for messages

    // --- Components, in the order of adding. T may also be an interface that components implement. "Below"
    // searches this object, then all objects below it, depth first; "Above" searches this object, then its
    // parents.
    template <class T>
    Ref<T> Add();
    Ref<Component> Add(const ClassInfo& type);
    template <class T>
    Ref<T> Get() const;
    template <class T>
    std::vector<Ref<T>> GetAll() const;
    template <class T>
    Ref<T> GetBelow(bool includeInactive = false) const;
    template <class T>
    std::vector<Ref<T>> GetAllBelow(bool includeInactive = false) const;
    template <class T>
    Ref<T> GetAbove(bool includeInactive = true) const;
    template <class T>
    std::vector<Ref<T>> GetAllAbove(bool includeInactive = true) const;
    const std::vector<Component*>& Components() const { return components; }

    // --- Place: position, rotation and scale, local to the parent or in the world.
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalScale(float scale) { SetLocalScale(Vector3(scale)); }
    Vector3 LocalEuler() const { return ToEuler(localRotation); }
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
    void SetLocalAngle(float degrees) { SetLocalEuler({0, 0, degrees}); }
    void ResetLocal();  // position 0, no rotation, scale 1

    Vector3 Position() const;
    Quaternion Rotation() const;
    Vector3 Scale() const;  // negative where mirrored; inexact if the parents skew it
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEuler(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
    Vector3 Euler() const { return ToEuler(Rotation()); }
    // The direction of the local x axis in the x-y plane, in [0, 360). Physics and aiming use this angle.
    float Angle() const;
    void SetAngle(float degrees);  // removes any rotation about x and y
    bool IsMirrored() const;       // rotated by 180 degrees about y, or one scale is negative
    Vector3 Right() const;         // world direction of the local x axis, mirroring included
    Vector3 Up() const;
    void LookAlong(Vector3 right);  // points the local x axis in this direction (x-y plane); keeps mirroring
    // Sets position and angle in the x-y plane, for physics. Keeps z, mirroring and rotation about x and y.
    void SetPositionAndAngle(Vector2 position, float angle);

    const Matrix4& ToWorld() const;
    Vector3 PointToWorld(Vector3 local) const;
    Vector3 PointToLocal(Vector3 world) const;
    Vector3 DirectionToWorld(Vector3 local) const;  // rotated and mirrored, not scaled
    // Changes whenever the world transform does, so that physics and drawing notice.
    unsigned TransformVersion() const;

private:
    friend class SceneKeeper;
    friend class Component;

    void MarkMoved();
    void UpdateWorld() const;
    Quaternion ToLocalRotation(Quaternion rotation) const;
    void TurnInPlane(float angle);
    template <class T>
    void Collect(std::vector<Ref<T>>& found, bool includeInactive) const;

    std::string name, tag;
    int layer = 0;
    bool isActive = true, isLive = false, isBlueprint = false, isDestroying = false;
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;

    Vector3 localPosition{0};
    Quaternion localRotation{1, 0, 0, 0};
    Vector3 localScale{1};
    mutable Matrix4 world{1};
    mutable Quaternion worldRotation{1, 0, 0, 0};
    mutable Vector3 worldSigns{1};  // signs of the world scale: -1 where mirrored
    mutable bool isWorldOutdated = true;
    mutable unsigned transformVersion = 0;
};

#include "engine/scene/Component.h"
