#pragma once
// Copies of blueprints that are parked instead of destroyed: effects, numbers, trails. Take one with
// PoolManager::Instance()->PoolForObject(blueprint)->Pop(), give it back with ObjectPoolHelper::ReturnToPool.

#include "utils/SingletonSceneBehaviour.h"

// For components that want to know when their object leaves and enters its pool.
class IPoolCallback {
public:
    virtual ~IPoolCallback() = default;
    virtual void OnCreateFromPool() {}  // told to the object and all below it
    virtual void OnReturnToPool() {}
    virtual void OnPop() {}  // told to the object alone
    virtual void OnPush() {}
};

class ObjectPool : public Component {
public:
    FIELDS(ObjectPool, Component, blueprint, preInstantiateCount, autoExtend)

    // A live copy; none when all are taken and the pool may not grow.
    Ref<SceneObject> Pop(const std::function<void(SceneObject&)>& preAction = {});
    void Push(const Ref<SceneObject>& object);
    Ref<SceneObject> PopObjectForUnload();                     // a parked copy as it lies, or none
    int GetObjectsCount() const { return int(stack.size()); }  // parked ones
    int GetStackLength() const { return GetObjectsCount(); }
    Ref<SceneObject> Blueprint() const { return blueprint; }

    void OnStart() override;

private:
    friend class PoolManager;
    Ref<SceneObject> CreateNewObject();

    Ref<SceneObject> blueprint, parent;
    int preInstantiateCount = 0;
    bool autoExtend = false;
    std::vector<Ref<SceneObject>> stack;
};

// Marks a pooled copy and knows its pool.
class PoolableObjectInfo : public Component {
public:
    FIELDS(PoolableObjectInfo, Component)
    void ReturnToPool();        // unless it is parked already; without a living pool the object is destroyed
    Ref<ObjectPool> GetPool();  // without one, the pool for copies of its own object

private:
    friend class ObjectPool;
    Ref<ObjectPool> poolReference;
    bool inPool = false;
};

class PoolManager : public SingletonSceneBehaviour<PoolManager> {
public:
    FIELDS(PoolManager, SingletonSceneBehaviour<PoolManager>)
    Ref<ObjectPool> FindPool(const Ref<SceneObject>& blueprint) const;
    Ref<ObjectPool> PoolForObject(const Ref<SceneObject>& blueprint);  // made when missing
    void RemoveObjectPool(const Ref<ObjectPool>& pool);
    void DestroyAll();  // with all that is parked
    static Ref<SceneObject> PoolObjectsRoot();

    void OnWake() override;

private:
    std::vector<Ref<ObjectPool>> pools;
};

namespace ObjectPoolHelper {
// A copy from its pool, or a plain one.
Ref<SceneObject> Clone(const Ref<SceneObject>& original, bool autocreatepool = true,
                       const std::function<void(SceneObject&)>& preAction = {});
// Parks a pooled object, destroys any other.
void ReturnToPool(const Ref<SceneObject>& object);
// Far away and switched off.
void Park(SceneObject& object, const Ref<SceneObject>& parent);
}  // namespace ObjectPoolHelper
