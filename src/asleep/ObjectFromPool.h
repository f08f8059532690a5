#pragma once
// Copies that know their pool and can return to it by themselves. Their pools are found by the name of the
// blueprint, so that copies and blueprint share one.

#include "engine/render/Particles.h"
#include "utils/ObjectPool.h"
#include "utils/SingletonSceneBehaviour.h"

class ObjectPoolRoot;

class ObjectFromPool : public Component {
public:
    FIELDS(ObjectFromPool, Component)

    void ReturnToPool();  // unless it is parked already
    bool InPool() const { return inPool; }
    Ref<ObjectPoolRoot> PoolReference();

    virtual void OnCreateFromPool() {}  // when it is taken
    virtual void OnPop() {}             // right after it
    virtual void OnReturnToPool() {}    // when it is parked
    virtual void OnPush() {}

private:
    friend class ObjectPoolRoot;
    bool inPool = false;
    Ref<ObjectPoolRoot> poolReference;
};

class ObjectPoolRoot : public Component {
public:
    FIELDS(ObjectPoolRoot, Component)
    Ref<ObjectFromPool> Pop();
    void Push(const Ref<ObjectFromPool>& object);

private:
    friend class ObjectPoolManager;
    Ref<SceneObject> blueprint;
    std::vector<Ref<ObjectFromPool>> stack;
};

class ObjectPoolManager : public SingletonSceneBehaviour<ObjectPoolManager> {
public:
    FIELDS(ObjectPoolManager, SingletonSceneBehaviour<ObjectPoolManager>)
    Ref<ObjectPoolRoot> FindPool(const Ref<SceneObject>& blueprint) const;
    Ref<ObjectPoolRoot> PoolForObject(const Ref<SceneObject>& blueprint);  // made when missing

private:
    Dictionary<std::string, Ref<ObjectPoolRoot>> poolRoots;
};

// Returns when its effects have ended, or after a fixed time; then somebody else plays them.
class AutoDestroyEffect : public ObjectFromPool {
public:
    FIELDS(AutoDestroyEffect, ObjectFromPool, systems, forcedRemoveTime)
    bool IsPaused() const { return isPaused; }
    void SetIsPaused(bool paused) { isPaused = paused; }
    void OnCreateFromPool() override;
    void OnReturnToPool() override;
    void OnFrame() override;

private:
    std::vector<Ref<ParticleEffect>> systems;
    float forcedRemoveTime = -1;  // seconds
    float lifetime = 0;
    bool isPaused = false;
};

class AutoDestroyObject : public ObjectFromPool {
public:
    FIELDS(AutoDestroyObject, ObjectFromPool, lifeTime)
    void OnEnable() override;

private:
    float lifeTime = 0;  // seconds
};

// Put on an object that shall fade out on its own: it lets go of its parent and returns a little later.
class DelayedPoolReturner : public Component {
public:
    FIELDS(DelayedPoolReturner, Component, Delay)
    void OnStart() override;
    float Delay = 0.5f;  // seconds

private:
    Routine ReturnLater();
};
