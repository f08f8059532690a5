#pragma once
// Object pools: copies of blueprints (effects, numbers, trails) that are deactivated and used again instead
// of being destroyed. Take a copy with PoolManager::Instance()->PoolForObject(blueprint)->Pop(), and return
// it with ObjectPoolHelper::ReturnToPool.

#include "utils/SingletonSceneBehaviour.h"

// For components that must know when their object is taken from its pool, or returned to it.
class IPoolCallback {
public:
    virtual ~IPoolCallback() = default;
    virtual void OnCreateFromPool() {}  // called on the components of the object and all its descendants
    virtual void OnReturnToPool() {}
    virtual void OnPop() {}  // called only on the object's own components
    virtual void OnPush() {}
};

class ObjectPool : public Component {
public:
    FIELDS(ObjectPool, Component, blueprint, preInstantiateCount, autoExtend)

    // Returns an active copy. If all are in use and the pool may not grow, returns an empty reference.
    Ref<SceneObject> Pop(const std::function<void(SceneObject&)>& preAction = {});
    void Push(const Ref<SceneObject>& object);
    Ref<SceneObject> PopObjectForUnload();                     // an inactive copy from the pool, or none
    int GetObjectsCount() const { return int(stack.size()); }  // without those in use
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

// A component of each pooled copy: knows its pool.
class PoolableObjectInfo : public Component {
public:
    FIELDS(PoolableObjectInfo, Component)
    void ReturnToPool();        // no effect if already in the pool; destroys the object if its pool is gone
    Ref<ObjectPool> GetPool();  // its pool or, if it has none, the pool for copies of this object

private:
    friend class ObjectPool;
    Ref<ObjectPool> poolReference;
    bool inPool = false;
};

class PoolManager : public SingletonSceneBehaviour<PoolManager> {
public:
    FIELDS(PoolManager, SingletonSceneBehaviour<PoolManager>)
    Ref<ObjectPool> FindPool(const Ref<SceneObject>& blueprint) const;
    Ref<ObjectPool> PoolForObject(const Ref<SceneObject>& blueprint);  // created if missing
    void RemoveObjectPool(const Ref<ObjectPool>& pool);
    void DestroyAll();  // including the copies in the pools
    static Ref<SceneObject> PoolObjectsRoot();

    void OnWake() override;

private:
    std::vector<Ref<ObjectPool>> pools;
};

namespace ObjectPoolHelper {
// Returns a copy from the original's pool, or an ordinary copy if there is no pool or the pool is empty.
Ref<SceneObject> Clone(const Ref<SceneObject>& original, bool autocreatepool = true,
                       const std::function<void(SceneObject&)>& preAction = {});
// Returns a pooled object to its pool, and destroys any other.
void ReturnToPool(const Ref<SceneObject>& object);
// Deactivates an object and moves it far away, below `parent`.
void Park(SceneObject& object, const Ref<SceneObject>& parent);
}  // namespace ObjectPoolHelper
