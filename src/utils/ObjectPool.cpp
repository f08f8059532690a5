/*
 * Keeps parked copies of a blueprint on a stack, hands out the last one parked, and makes a new
 * one when the stack is empty and the pool may grow. PoolableObjectInfo on each copy links it to
 * its pool and records whether it is parked, which Pop and Push keep up to date. PoolManager finds
 * or creates the pool for a blueprint, and ObjectPoolHelper lets callers clone and return objects
 * without knowing whether they are pooled.
 */
#include "utils/ObjectPool.h"

#include "utils/CustomDebug.h"

REGISTER(ObjectPool)
REGISTER(PoolableObjectInfo)
REGISTER(PoolManager)

void ObjectPool::OnStart() {
    // Must be set before the loop, because Push parks the new copies below it.
    parent = &Object();
    for (int i = 0; i < preInstantiateCount; ++i) Push(CreateNewObject());
}

Ref<SceneObject> ObjectPool::CreateNewObject() {
    if (!blueprint) throw std::runtime_error("Missing blueprint in pool : " + Name());
    Ref<SceneObject> copy = Scene::Instantiate(blueprint);
    // The blueprint may already have this component. Either way the copy is tied to this pool, so
    // that it returns here.
    Ref<PoolableObjectInfo> info = copy->Get<PoolableObjectInfo>();
    if (!info) info = copy->Add<PoolableObjectInfo>();
    info->poolReference = this;
    return copy;
}

// Leaves the object inactive and still marked as in the pool, so a later ReturnToPool on it does
// nothing.
Ref<SceneObject> ObjectPool::PopObjectForUnload() {
    // Drops references that have become empty, so that the last entry is a usable object.
    std::erase_if(stack, [](const Ref<SceneObject>& parked) { return !parked; });
    if (stack.empty()) return {};
    Ref<SceneObject> object = stack.back();
    stack.pop_back();
    return object;
}

Ref<SceneObject> ObjectPool::Pop(const std::function<void(SceneObject&)>& preAction) {
    Ref<SceneObject> object = PopObjectForUnload();
    if (!object && autoExtend) object = CreateNewObject();
    if (!object) return {};
    object->SetActive(true);
    // Cleared before preAction and the callbacks, so that one of them can already return the
    // object. A reused copy is still where Park put it until one of them or the caller moves it.
    object->Get<PoolableObjectInfo>()->inPool = false;
    if (preAction) preAction(*object);
    for (const Ref<IPoolCallback>& one : object->GetAllBelow<IPoolCallback>()) one->OnCreateFromPool();
    for (const Ref<IPoolCallback>& one : object->GetAll<IPoolCallback>()) one->OnPop();
    return object;
}

// The object must have a PoolableObjectInfo and must not be parked already; ReturnToPool checks
// the latter.
void ObjectPool::Push(const Ref<SceneObject>& object) {
    object->Get<PoolableObjectInfo>()->inPool = true;
    stack.push_back(object);
    for (const Ref<IPoolCallback>& one : object->GetAllBelow<IPoolCallback>()) one->OnReturnToPool();
    for (const Ref<IPoolCallback>& one : object->GetAll<IPoolCallback>()) one->OnPush();
    // Comes after the callbacks, so they still see the object in its place. The parent is empty
    // until OnStart has run.
    ObjectPoolHelper::Park(*object, parent ? parent : PoolManager::PoolObjectsRoot());
}

Ref<ObjectPool> PoolableObjectInfo::GetPool() {
    // An object without a pool, such as a blueprint, is taken as the blueprint itself, and the
    // pool found is remembered.
    if (!poolReference)
        if (Ref<PoolManager> manager = PoolManager::Instance())
            poolReference = manager->PoolForObject(&Object());
    return poolReference;
}

void PoolableObjectInfo::ReturnToPool() {
    // A second entry on the stack would let two calls of Pop hand out the same object.
    if (inPool) return;
    if (poolReference)
        poolReference->Push(&Object());
    else
        Scene::Destroy(&Object());
}

void PoolManager::OnWake() {
    SingletonSceneBehaviour::OnWake();
    for (const Ref<ObjectPool>& pool : Object().GetAllBelow<ObjectPool>(true)) {
        if (!pool->blueprint)
            CustomDebug::LogError("Missing blueprint in pool : " + pool->Name());
        else if (FindPool(pool->blueprint))
            CustomDebug::LogError("Duplicate : " + pool->blueprint->Name());
        else
            pools.push_back(pool);
    }
}

Ref<SceneObject> PoolManager::PoolObjectsRoot() {
    Ref<SceneObject> root = Scene::FindLive("PoolObjectsRoot");
    return root ? root : Scene::Create("PoolObjectsRoot");
}

Ref<ObjectPool> PoolManager::FindPool(const Ref<SceneObject>& blueprint) const {
    for (const Ref<ObjectPool>& pool : pools)
        if (pool && pool->blueprint == blueprint) return pool;
    return {};
}

// A pool made here starts empty and grows on demand. For a blueprint named "Spark" its object is
// called "SparkPool".
Ref<ObjectPool> PoolManager::PoolForObject(const Ref<SceneObject>& blueprint) {
    if (Ref<ObjectPool> pool = FindPool(blueprint)) return pool;
    Ref<ObjectPool> pool = Scene::Create(blueprint->Name() + "Pool", &Object())->Add<ObjectPool>();
    pool->blueprint = blueprint;
    pool->autoExtend = true;
    pools.push_back(pool);
    return pool;
}

// Only forgets the pool; its object and copies stay.
void PoolManager::RemoveObjectPool(const Ref<ObjectPool>& pool) {
    std::erase(pools, pool);
}

void PoolManager::DestroyAll() {
    // Empties the list before destroying anything, so changes to it meanwhile can't disturb the
    // loop.
    for (const Ref<ObjectPool>& pool : std::exchange(pools, {}))
        if (pool) Scene::Destroy(&pool->Object());
}

// An original that is itself a pooled copy leads to its own pool, so the result is a copy of that
// pool's blueprint. An original without PoolableObjectInfo uses a pool only if autocreatepool is
// set.
Ref<SceneObject> ObjectPoolHelper::Clone(const Ref<SceneObject>& original, bool autocreatepool,
                                         const std::function<void(SceneObject&)>& preAction) {
    Ref<ObjectPool> pool;
    if (Ref<PoolableObjectInfo> info = original->Get<PoolableObjectInfo>())
        pool = info->GetPool();
    else if (Ref<PoolManager> manager = autocreatepool ? PoolManager::Instance() : nullptr)
        pool = manager->PoolForObject(original);
    if (pool)
        if (Ref<SceneObject> copy = pool->Pop(preAction)) return copy;
    return Scene::Instantiate(original);
}

void ObjectPoolHelper::ReturnToPool(const Ref<SceneObject>& object) {
    if (!object) return;
    if (Ref<PoolableObjectInfo> info = object->Get<PoolableObjectInfo>())
        info->ReturnToPool();
    else
        Scene::Destroy(object);
}

void ObjectPoolHelper::Park(SceneObject& object, const Ref<SceneObject>& parent) {
    object.SetPosition({0, 0, -1000});
    object.SetParent(parent);
    object.SetActive(false);
}
