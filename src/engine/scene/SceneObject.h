#pragma once
// A thing in the scene: a name, a place, children, and components that give it its behaviour. The same class
// stands for blueprints: readable objects that never woke and are not in the world.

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

    // --- Activation. An object is live when it and all above it are active.
    bool IsActive() const { return isActive; }  // its own switch
    bool IsLive() const { return isLive; }      // in the world, with all above it active
    void SetActive(bool active);

    // --- Physics layer, by name as in assets/settings/PhysicsLayers.json.
    int Layer() const { return layer; }
    std::string LayerName() const;
    void SetLayer(std::string_view layerName);
    void SetLayer(int newLayer);
    void SetLayerOfAll(std::string_view layerName);  // this one and all below

    // --- Hierarchy.
    Ref<SceneObject> Parent() const { return parent; }
    // Keeps the place in the world, or else the local one. Null: the top of the scene.
    void SetParent(const Ref<SceneObject>& newParent, bool keepWorldPlace = true);
    const std::vector<SceneObject*>& Children() const { return children; }
    Ref<SceneObject> Child(int index) const;
    void SetAsFirstChild();
    int IndexInParent() const;
    bool IsBelow(const SceneObject& other) const;  // or the same
    Ref<SceneObject> Root() const;
    // By path ("arm_l/forearm_l"), inactive ones too. A bare name is looked for below, depth first.
    Ref<SceneObject> Find(std::string_view path) const;
    std::string Path() const;  // for messages

    // --- Components. T may also be an interface that components implement. In the order of adding; "Below"
    // searches this object first, then all under it depth first; "Above" this one first, then upwards.
    template <class T>
    Ref<T> Add();
    Ref<Component> Add(const ClassInfo& type);
    template <class T>
    Ref<T> Get() const;
    template <class T>
    std::vector<Ref<T>> GetAll() const;
    template <class T>
    Ref<T> GetBelow(bool inactiveToo = false) const;
    template <class T>
    std::vector<Ref<T>> GetAllBelow(bool inactiveToo = false) const;
    template <class T>
    Ref<T> GetAbove(bool inactiveToo = true) const;
    template <class T>
    std::vector<Ref<T>> GetAllAbove(bool inactiveToo = true) const;
    const std::vector<Component*>& Components() const { return components; }

    // --- Place. Local to the parent, or in the world.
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
    void ResetLocal();  // zero, no turn, scale 1

    Vector3 Position() const;
    Quaternion Rotation() const;
    Vector3 Scale() const;  // with signs, where nothing is skewed
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEuler(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
    Vector3 Euler() const { return ToEuler(Rotation()); }
    // The heading of the local x axis in the plane, in [0, 360): what physics and aiming go by.
    float Angle() const;
    void SetAngle(float degrees);  // and no turn about x or y
    bool IsMirrored() const;       // drawn as in a mirror: turned half about y, or one scale negative
    Vector3 Right() const;         // where the local x axis points, as it is drawn
    Vector3 Up() const;
    void LookAlong(Vector3 right);  // turns the local x axis that way, in the plane; a mirrored one stays so
    // What physics writes: place and heading in the plane. Depth, mirror and tilt stay.
    void SetPlace(Vector2 position, float angle);

    const Matrix4& ToWorld() const;
    Vector3 PointToWorld(Vector3 local) const;
    Vector3 PointToLocal(Vector3 world) const;
    Vector3 DirectionToWorld(Vector3 local) const;  // turned and mirrored, not scaled
    // Another number whenever the place in the world has changed; physics and drawing compare it.
    unsigned PlaceVersion() const;

private:
    friend class SceneKeeper;
    friend class Component;

    void MarkMoved();
    void UpdateWorld() const;
    Quaternion ToLocalRotation(Quaternion rotation) const;
    void TurnInPlane(float angle);
    template <class T>
    void Collect(std::vector<Ref<T>>& found, bool inactiveToo) const;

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
    mutable Vector3 worldSigns{1};  // of the scale: -1 where it mirrors
    mutable bool worldIsOld = true;
    mutable unsigned placeVersion = 0;
};

#include "engine/scene/Component.h"
