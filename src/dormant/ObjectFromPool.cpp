/*
 * Moves objects between use and their pools. ReturnToPool finds the ObjectPoolRoot by the object's
 * name and pushes the object there; Pop takes the last one pushed, or instantiates the blueprint.
 * Blueprints with the same name share a pool, which copies whichever came first.
 */
#include "dormant/ObjectFromPool.h"

#include "engine/core/Clock.h"

REGISTER(ObjectFromPool)
REGISTER(ObjectPoolRoot)
REGISTER(ObjectPoolManager)
REGISTER(AutoDestroyEffect)
REGISTER(AutoDestroyObject)
REGISTER(DelayedPoolReturner)

// ---------------------------------------------------------------------------------------------------- pools

void ObjectFromPool::ReturnToPool() {
    if (!inPool) PoolReference()->Push(this);
}

Ref<ObjectPoolRoot> ObjectFromPool::PoolReference() {
    // If no pool has this name yet, this object itself becomes the blueprint of the new one.
    if (!poolReference) poolReference = ObjectPoolManager::Instance()->PoolForObject(&Object());
    return poolReference;
}

Ref<ObjectFromPool> ObjectPoolRoot::Pop() {
    // Parked objects may have been destroyed meanwhile; dropping them first ensures that back() is
    // a live one.
    std::erase_if(stack, [](const Ref<ObjectFromPool>& parked) { return !parked; });
    Ref<ObjectFromPool> object;
    if (stack.empty()) {
        object = Scene::Instantiate(blueprint)->Get<ObjectFromPool>();
    } else {
        object = stack.back();
        stack.pop_back();
    }
    // Must come before the hooks, or a ReturnToPool called from them would do nothing.
    object->inPool = false;
    object->Object().SetActive(true);
    object->OnCreateFromPool();
    object->OnPop();
    return object;
}

void ObjectPoolRoot::Push(const Ref<ObjectFromPool>& object) {
    // Set before the hooks, so that a ReturnToPool called from them can't push the object twice.
    // Push itself doesn't test the flag.
    object->inPool = true;
    stack.push_back(object);
    object->OnReturnToPool();
    object->OnPush();
    ObjectPoolHelper::Park(object->Object(), &Object());
}

Ref<ObjectPoolRoot> ObjectPoolManager::FindPool(const Ref<SceneObject>& blueprint) const {
    return poolRoots.Get(blueprint->Name());
}

Ref<ObjectPoolRoot> ObjectPoolManager::PoolForObject(const Ref<SceneObject>& blueprint) {
    Ref<ObjectPoolRoot>& root = poolRoots[blueprint->Name()];
    if (root) return root;
    root = Scene::Create(blueprint->Name(), &Object())->Add<ObjectPoolRoot>();
    root->blueprint = blueprint;
    return root;
}

// ---------------------------------------------------------------------------- objects that return themselves

void AutoDestroyEffect::OnCreateFromPool() {
    if (forcedRemoveTime > 0) {
        lifetime = forcedRemoveTime;
        return;
    }
    for (const Ref<ParticleEffect>& system : systems) {
        // The longest effect decides: from a lifetime of 0, durations of 0.5 and 2 give 2.
        lifetime = std::max(lifetime, system->Duration());
        system->Play();
    }
}

void AutoDestroyEffect::OnReturnToPool() {
    for (const Ref<ParticleEffect>& system : systems) system->Stop();
}

void AutoDestroyEffect::OnFrame() {
    // Pausing stops only the countdown, not the effects.
    if (isPaused) return;
    lifetime -= Clock::DeltaTime();
    if (lifetime < 0) ReturnToPool();
}

void AutoDestroyObject::OnEnable() {
    StartRoutine([this]() -> Routine {
        co_await Seconds(lifeTime);
        ReturnToPool();
    });
}

void DelayedPoolReturner::OnStart() {
    Object().SetParent(nullptr);
    StartRoutine(ReturnLater());
}

Routine DelayedPoolReturner::ReturnLater() {
    co_await Seconds(Delay);
    // Destroys only this component; the object goes back to its pool.
    Scene::Destroy(Ref<Component>(this));
    ObjectPoolHelper::ReturnToPool(&Object());
}
