#pragma once
// Object pools whose copies know their pool and can return to it. A pool is found by the object's name, which
// a blueprint shares with its copies.

#include "engine/render/Particles.h"
#include "utils/ObjectPool.h"
#include "utils/SingletonSceneBehaviour.h"

class ObjectPoolRoot;

class ObjectFromPool : public Component {
public:
    FIELDS(ObjectFromPool, Component)

    void ReturnToPool();  // does nothing if it is already in the pool
    bool InPool() const { return inPool; }
    Ref<ObjectPoolRoot> PoolReference();

    virtual void OnCreateFromPool() {}  // called when it is taken from the pool
    virtual void OnPop() {}             // called right after OnCreateFromPool
    virtual void OnReturnToPool() {}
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
    Ref<ObjectPoolRoot> PoolForObject(const Ref<SceneObject>& blueprint);  // created if missing

private:
    Dictionary<std::string, Ref<ObjectPoolRoot>> poolRoots;
};

// Plays its effects and returns to the pool when they have ended. With a forcedRemoveTime, returns after that
// time and leaves playing the effects to the caller.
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
    float forcedRemoveTime = -1;  // seconds; -1: until the effects have ended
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

// Lets an object outlive its parent, for example to fade out: detaches it, and returns it to its pool after
// Delay.
class DelayedPoolReturner : public Component {
public:
    FIELDS(DelayedPoolReturner, Component, Delay)
    void OnStart() override;
    float Delay = 0.5f;  // seconds

private:
    Routine ReturnLater();
};
