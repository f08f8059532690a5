/*
 * Checks how pools hand out, take back and destroy objects. Pools of copies are reached through
 * PoolManager, or through ObjectPoolManager for effects that return by themselves when their
 * lifetime ends; the pools in Modules::General::Pool also hold objects that aren't scene objects.
 * The order of reuse differs: ObjectPool gives back the copy returned last, the general pool the
 * one returned first. The blueprint carries a CallRecorder, so its copies log the callbacks they
 * receive.
 */
#include "dormant/Pool.h"

#include "dormant/ObjectFromPool.h"
#include "engine/SceneTest.h"

namespace {

// Implements the callbacks of both kinds of pool, so the log of a copy shows which of them its
// pool uses. ObjectPool sends create, pop, return and push, the general pool only restore.
class CallRecorder : public Component, public IPoolCallback, public Modules::General::Pool::IPoolRestorable {
public:
    static void Describe(Class<CallRecorder>& c) { c.Extends<Component>(); }
    void OnCreateFromPool() override { calls.push_back("create"); }
    void OnReturnToPool() override { calls.push_back("return"); }
    void OnPop() override { calls.push_back("pop"); }
    void OnPush() override { calls.push_back("push"); }
    void Restore() override { calls.push_back("restore"); }
    std::vector<std::string> calls;
};

class PoolTest : public SceneTest {
protected:
    PoolTest() {
        ResetSingletons();
        Scene::Create("pools")->Add<PoolManager>();
        // The blueprint exists by now, because member initialisers run before the body of the
        // constructor. The recorder must be on it before the first copy is made.
        blueprint->Add<CallRecorder>();
    }
    Ref<SceneObject> blueprint = Resources::NewBlueprint("axe");
};

}  // namespace

// ------------------------------------------------------------------------------------------- pools of copies

TEST_F(PoolTest, TheLastCopyReturnedIsReusedFirst) {
    Ref<ObjectPool> pool = PoolManager::Instance()->PoolForObject(blueprint);
    EXPECT_EQ(PoolManager::Instance()->PoolForObject(blueprint), pool);
    Ref<SceneObject> a = pool->Pop(), b = pool->Pop();
    EXPECT_EQ(a->Name(), "axe");
    ObjectPoolHelper::ReturnToPool(a);
    // Until the pool has started, returned objects get this parent.
    EXPECT_EQ(a->Parent()->Name(), "PoolObjectsRoot");
    Frame();
    ObjectPoolHelper::ReturnToPool(b);
    ObjectPoolHelper::ReturnToPool(b);  // already in the pool
    EXPECT_EQ(b->Parent(), &pool->Object());
    EXPECT_FALSE(b->IsLive());
    // Three returns but two objects: the repeated return of b was ignored. A double entry would
    // later hand the same copy to two owners.
    EXPECT_EQ(pool->GetObjectsCount(), 2);
    // b went in last, so it comes out first, and a follows.
    EXPECT_EQ(pool->Pop(), b);
    EXPECT_EQ(pool->Pop(), a);
    EXPECT_TRUE(a->IsLive());
    // "create" appears again on reuse, so OnCreateFromPool marks each Pop and not just the making
    // of the copy. Setup that must happen once doesn't belong there.
    EXPECT_EQ(a->Get<CallRecorder>()->calls, (Texts{"create", "pop", "return", "push", "create", "pop"}));
}

TEST_F(PoolTest, WhatHasNoPoolIsDestroyed) {
    Ref<SceneObject> copy = ObjectPoolHelper::Clone(blueprint), plain = Scene::Create("plain");
    // Destroying the pools spares copies that are in use. This copy outlives its pool, and
    // returning it later destroys it like an object that never had one.
    PoolManager::Instance()->DestroyAll();
    Frame();
    ASSERT_TRUE(copy);
    ObjectPoolHelper::ReturnToPool(copy);
    ObjectPoolHelper::ReturnToPool(plain);
    Frame();
    // A Ref tests as false once its object has been destroyed, which takes until the next frame.
    EXPECT_FALSE(copy);
    EXPECT_FALSE(plain);
}

TEST_F(PoolTest, ABlueprintMayHaveAPoolableObjectInfo) {
    blueprint->Add<PoolableObjectInfo>();
    // With a PoolableObjectInfo on the blueprint there is a pool for the copy even though the
    // second argument is false.
    Ref<SceneObject> copy = ObjectPoolHelper::Clone(blueprint, false);
    ASSERT_TRUE(PoolManager::Instance()->FindPool(blueprint));
    ObjectPoolHelper::ReturnToPool(copy);
    EXPECT_EQ(PoolManager::Instance()->FindPool(blueprint)->GetStackLength(), 1);
}

TEST_F(PoolTest, EffectsReturnAfterTheirLifetime) {
    Ref<SceneObject> sparks = Resources::MakeBlueprint(ParseJson(
        R"({"name": "sparks", "components": [{"component": "AutoDestroyEffect", "forcedRemoveTime": 0.5}]})"));
    Ref<SceneObject> smoke = Resources::MakeBlueprint(ParseJson(
        R"({"name": "smoke", "components": [{"component": "AutoDestroyObject", "lifeTime": 0.2}]})"));
    Ref<ObjectPoolManager> manager = ObjectPoolManager::Instance();
    Ref<ObjectPoolRoot> ofSparks = manager->PoolForObject(sparks), ofSmoke = manager->PoolForObject(smoke);
    Ref<ObjectFromPool> spark = ofSparks->Pop(), cloud = ofSmoke->Pop();
    // Pools are found by name, and a copy has the name of its blueprint.
    EXPECT_EQ(manager->FindPool(&spark->Object()), ofSparks);
    // 0.3 seconds is past the lifetime of the smoke, 0.2, but short of the 0.5 of the sparks. The
    // next 0.3 make 0.6, which ends the sparks too.
    Pass(0.3);
    EXPECT_TRUE(cloud->InPool());
    EXPECT_FALSE(spark->InPool());
    Pass(0.3);
    EXPECT_TRUE(spark->InPool());

    // When a copy is reused, its lifetime starts again.
    EXPECT_EQ(ofSmoke->Pop(), cloud);
    // Had the old lifetime run on, the cloud would be back in the pool already. Counted afresh,
    // 0.1 is too short and 0.3 in all is enough.
    Pass(0.1);
    EXPECT_FALSE(cloud->InPool());
    Pass(0.2);
    EXPECT_TRUE(cloud->InPool());
}

TEST_F(PoolTest, ATrailFadesOutBeforeItReturns) {
    Ref<SceneObject> weapon = Scene::Create("weapon");
    weapon->SetPosition({100, 0, 0});
    Ref<SceneObject> trail = ObjectPoolHelper::Clone(blueprint);
    trail->SetParent(weapon, false);
    trail->Add<DelayedPoolReturner>();
    Frame();
    // After one frame the trail has left the weapon but stays where it was, at x = 100, so it can
    // fade even if the weapon moves on.
    EXPECT_FALSE(trail->Parent());
    EXPECT_EQ(trail->Position().x, 100);
    Pass(0.6);
    EXPECT_FALSE(trail->IsLive());
    // The returner removes itself, so the copy doesn't carry it into its next use.
    EXPECT_FALSE(trail->Get<DelayedPoolReturner>());
    EXPECT_EQ(PoolManager::Instance()->FindPool(blueprint)->GetObjectsCount(), 1);
}

// ---------------------------------------------------------------------------------------- pools of anything

namespace {
struct Plain : Referable {};
}  // namespace

TEST_F(PoolTest, TheFirstObjectReturnedIsReusedFirst) {
    using namespace Modules::General::Pool;
    auto& manager = Modules::General::Pool::PoolManager::Instance();
    auto& pool = manager.MakePool("test");
    Ref<SceneObject> a = pool.TakeSceneObject(blueprint), b = pool.TakeSceneObject(blueprint);
    EXPECT_EQ(pool.CreatedCount(), 2);
    EXPECT_TRUE(pool.Restore(a));
    EXPECT_TRUE(pool.Restore(b));
    EXPECT_TRUE(pool.Restore(a));  // already in the pool
    // The blueprint was not taken from this pool, so the pool refuses it.
    EXPECT_FALSE(pool.Restore(blueprint));
    EXPECT_FALSE(a->IsLive());
    // One entry after two returns: the second was accepted but did nothing.
    EXPECT_EQ(a->Get<CallRecorder>()->calls, (Texts{"restore"}));
    EXPECT_EQ(pool.TakeSceneObject(blueprint), a);
    EXPECT_TRUE(a->IsLive());

    // Without force, only the idle b is dropped. The result is false because a remains, and the
    // count falls from 2 to 1.
    EXPECT_FALSE(pool.ClearGroup(blueprint, false));  // `a` is in use
    EXPECT_EQ(pool.CreatedCount(), 1);
    Ref<CallRecorder> component = pool.TakeObject<CallRecorder>(blueprint);
    EXPECT_EQ(component->Name(), "axe");
    Plain key;
    // The key only names the group. Nothing has been returned to it, so both calls make a new
    // object.
    EXPECT_NE(pool.TakeObject<Plain>(&key), pool.TakeObject<Plain>(&key));
    // Here true clears objects in use as well, so after the next frame the references to a and the
    // component are empty too.
    manager.ClearPool("test", true);
    EXPECT_FALSE(manager.GetPool("test"));
    Frame();
    EXPECT_FALSE(a || b || component);
}
