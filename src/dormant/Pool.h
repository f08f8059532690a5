#pragma once
// Object pools for copies of blueprints and for objects of plain classes. Copies in use are children of
// "Work"; unused ones are children of "Idle", which is inactive. Effects and weapons use utils/ObjectPool.h
// instead.

#include <list>

#include "engine/scene/Scene.h"

namespace Modules::General::Pool {

ENUM(PoolUnitStateType, None = 0, Idle = 1, Work = 2)

class Pool;
class PoolManager;
class UnitGroup;

// For components that reset themselves when their object is returned to the pool.
class IPoolRestorable {
public:
    virtual ~IPoolRestorable() = default;
    virtual void Restore() = 0;
};

struct PoolUnit {
    Ref<Referable> target;
    std::unique_ptr<Referable> ownedTarget;  // set if the target isn't part of the scene
    UnitGroup* parentList = nullptr;
    PoolUnitStateType State = PoolUnitStateType::Idle;

    void Restore();
    Ref<SceneObject> Object() const;  // the target or, for a component, its object; null for plain classes
};

// The units made from one template.
class UnitGroup {
public:
    UnitGroup(Pool& pool, bool restoreComponents) : restoreComponents(restoreComponents), pool(pool) {}
    UnitGroup(const UnitGroup&) = delete;

    void SetTemplate(const Ref<Referable>& newTemplate);  // an object or a component; can be set only once
    // Returns the unit that has been idle the longest, or a new one. Null if none can be created.
    template <class T>
    Ref<T> TakeUnit() {
        PoolUnit* unit = FirstIdle();
        if (!unit) unit = Add(Make<T>());
        if (!unit) return {};
        PutToWork(*unit);
        return unit->target.template As<T>();
    }
    void RestoreUnit(PoolUnit& unit);  // does nothing if the unit is idle
    bool Clear(bool clearWorkList);    // returns true if no units are in use any more

    bool restoreComponents;

private:
    using Units = std::list<PoolUnit>;

    template <class T>
    PoolUnit Make() const {
        PoolUnit unit;
        if constexpr (std::is_same_v<T, SceneObject>) {
            unit.target = Copy();
        } else if constexpr (std::is_base_of_v<Component, T>) {
            if (Ref<SceneObject> copy = Copy()) {
                unit.target = copy->Get<T>();
                if (!unit.target) Scene::Destroy(copy);
            }
        } else {
            unit.ownedTarget = std::make_unique<T>();
            unit.target = unit.ownedTarget.get();
        }
        return unit;
    }
    Ref<SceneObject> Copy() const;
    PoolUnit* FirstIdle();
    PoolUnit* Add(PoolUnit unit);
    void PutToWork(PoolUnit& unit);
    static void Move(PoolUnit& unit, Units& from, Units& to);
    void DestroyUnits(Units& units);

    Pool& pool;
    Units idleList, workList;
    Ref<SceneObject> templateObject;
};

class Pool {
public:
    explicit Pool(PoolManager& poolManager) : poolManager(poolManager) {}
    Pool(const Pool&) = delete;

    Ref<SceneObject> TakeSceneObject(const Ref<SceneObject>& blueprint) {
        return TakeObject<SceneObject>(blueprint);
    }
    template <class T>
    Ref<T> TakeObject(const Ref<Referable>& blueprint) {
        return GetUnitGroup(blueprint).TakeUnit<T>();
    }
    bool Restore(const Ref<Referable>& target);  // false if the target isn't from this pool

    UnitGroup& GetUnitGroup(const Ref<Referable>& blueprint);  // created if missing
    void SetRestoreComponentsForObject(const Ref<Referable>& blueprint, bool value);
    void SetRestoreComponentsByDefault(bool value, bool applyForAlreadyCreatedGroups);
    // These destroy the idle units and, with clearWorkList, those in use. They return true if no unit is
    // left.
    bool ClearGroup(const Ref<Referable>& blueprint, bool clearWorkList);
    bool Clear(bool clearWorkList);
    int CreatedCount() const { return int(unitGroupMark.size()); }

private:
    friend class UnitGroup;
    PoolManager& poolManager;
    std::map<Referable::ObjectId, UnitGroup> poolCache;                // by template
    std::unordered_map<Referable::ObjectId, PoolUnit*> unitGroupMark;  // by target
    bool restoreComponentsByDefault = true;
};

class PoolManager {
public:
    static PoolManager& Instance();
    class Pool& Pool() { return MakePool("Pool"); }
    class Pool& MakePool(const std::string& poolName);
    class Pool* GetPool(const std::string& poolName);  // or null
    void ClearGroup(const std::string& poolName, const Ref<Referable>& blueprint, bool clearWorkList);
    void ClearPool(const std::string& poolName, bool clearWorkList);
    Ref<SceneObject> WorkAnchor();
    Ref<SceneObject> IdleAnchor();

private:
    void MakeAnchors();  // creates missing ones: they are destroyed with their scene
    std::map<std::string, class Pool> pools;
    Ref<SceneObject> workAnchor, idleAnchor;
};

}  // namespace Modules::General::Pool
