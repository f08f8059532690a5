#pragma once
// Pools for anything: copies of blueprints, or objects of plain classes. What is taken hangs under "Work",
// what was given back under "Idle", which is switched off. Effects and weapons use utils/ObjectPool.h.

#include <list>

#include "engine/scene/Scene.h"

namespace Modules::General::Pool {

ENUM(PoolUnitStateType, None = 0, Idle = 1, Work = 2)

class Pool;
class PoolManager;
class UnitGroup;

// For components that reset themselves when their object is given back.
class IPoolRestorable {
public:
    virtual ~IPoolRestorable() = default;
    virtual void Restore() = 0;
};

struct PoolUnit {
    Ref<Referable> target;
    std::unique_ptr<Referable> plain;  // owns the target when it isn't of the scene
    UnitGroup* parentList = nullptr;
    PoolUnitStateType State = PoolUnitStateType::Idle;

    void Restore();
    Ref<SceneObject> Object() const;  // the target, or the object of the component; none for plain ones
};

// All that was made from one template.
class UnitGroup {
public:
    UnitGroup(Pool& pool, bool restoreComponents) : restoreComponents(restoreComponents), pool(pool) {}
    UnitGroup(const UnitGroup&) = delete;

    void SetTemplate(const Ref<Referable>& newTemplate);  // an object or one of its components; only once
    // The one that has been idle for longest, or a new one. None when it can't be made.
    template <class T>
    Ref<T> TakeUnit() {
        PoolUnit* unit = FirstIdle();
        if (!unit) unit = Add(Make<T>());
        if (!unit) return {};
        PutToWork(*unit);
        return unit->target.template As<T>();
    }
    void RestoreUnit(PoolUnit& unit);  // unless it is idle
    bool Clear(bool clearWorkList);    // whether nothing is at work any more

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
            unit.plain = std::make_unique<T>();
            unit.target = unit.plain.get();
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
    bool Restore(const Ref<Referable>& target);  // false when it isn't of this pool

    UnitGroup& GetUnitGroup(const Ref<Referable>& blueprint);  // made when missing
    void SetRestoreComponentsForObject(const Ref<Referable>& blueprint, bool value);
    void SetRestoreComponentsByDefault(bool value, bool applyForAlreadyCreatedGroups);
    // Destroy what is idle, and on demand what is at work. Whether all has gone.
    bool ClearGroup(const Ref<Referable>& blueprint, bool clearWorkList);
    bool Clear(bool clearWorkList);
    int CreatedCount() const { return int(unitGroupMark.size()); }

private:
    friend class UnitGroup;
    PoolManager& poolManager;
    std::map<Referable::Life, UnitGroup> poolCache;                // by template
    std::unordered_map<Referable::Life, PoolUnit*> unitGroupMark;  // by target
    bool restoreComponentsByDefault = true;
};

class PoolManager {
public:
    static PoolManager& Instance();
    class Pool& Pool() { return MakePool("Pool"); }
    class Pool& MakePool(const std::string& poolName);
    class Pool* GetPool(const std::string& poolName);  // null when there is none
    void ClearGroup(const std::string& poolName, const Ref<Referable>& blueprint, bool clearWorkList);
    void ClearPool(const std::string& poolName, bool clearWorkList);
    Ref<SceneObject> WorkAnchor();
    Ref<SceneObject> IdleAnchor();

private:
    void MakeAnchors();  // anew when they went with their scene
    std::map<std::string, class Pool> pools;
    Ref<SceneObject> workAnchor, idleAnchor;
};

}  // namespace Modules::General::Pool
