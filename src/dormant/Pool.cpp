/*
 * Lends out units and takes them back. Pool picks the UnitGroup by the blueprint's ID, and the
 * group moves a unit from its idle list to its work list. On return, unitGroupMark leads from the
 * target's ID to the unit, and parentList from there to the group. The marks are plain pointers to
 * list nodes, so a unit must not change its address, and its mark must go when it does.
 */
#include "dormant/Pool.h"

namespace Modules::General::Pool {

// ---------------------------------------------------------------------------------------------------- units

void PoolUnit::Restore() {
    if (parentList) parentList->RestoreUnit(*this);
}

Ref<SceneObject> PoolUnit::Object() const {
    if (Ref<Component> component = target.As<Component>()) return &component->Object();
    return target.As<SceneObject>();
}

void UnitGroup::SetTemplate(const Ref<Referable>& newTemplate) {
    // Existing units were copied from the old template, so a second one is refused and the first
    // stays.
    if (templateObject) return Log::Error("You can't reset the template!");
    if (Ref<Component> component = newTemplate.As<Component>())
        templateObject = &component->Object();
    else
        templateObject = newTemplate.As<SceneObject>();
}

Ref<SceneObject> UnitGroup::Copy() const {
    return templateObject ? Scene::Instantiate(templateObject) : nullptr;
}

// Takes from the front, while RestoreUnit appends to the back. Destroyed units are dropped only
// once they reach the front.
PoolUnit* UnitGroup::FirstIdle() {
    // Forget idle units whose target was destroyed.
    while (!idleList.empty() && !idleList.front().target) {
        pool.unitGroupMark.erase(idleList.front().target.GetObjectId());
        idleList.pop_front();
    }
    return idleList.empty() ? nullptr : &idleList.front();
}

PoolUnit* UnitGroup::Add(PoolUnit unit) {
    if (!unit.target) return nullptr;
    // The mark must point to the node in the list, since the parameter ends with this call.
    PoolUnit& added = idleList.emplace_back(std::move(unit));
    added.parentList = this;
    return pool.unitGroupMark[added.target.GetObjectId()] = &added;
}

void UnitGroup::Move(PoolUnit& unit, Units& from, Units& to) {
    // splice relinks the node without copying it, so pointers to the unit stay valid. The unit
    // must be in "from": it is found by its address.
    to.splice(to.end(), from,
              std::find_if(from.begin(), from.end(), [&](const PoolUnit& one) { return &one == &unit; }));
}

void UnitGroup::PutToWork(PoolUnit& unit) {
    Move(unit, idleList, workList);
    unit.State = PoolUnitStateType::Work;
    if (Ref<SceneObject> object = unit.Object()) object->SetParent(pool.poolManager.WorkAnchor());
}

void UnitGroup::RestoreUnit(PoolUnit& unit) {
    // A second return would look for the unit in workList, where it no longer is.
    if (unit.State != PoolUnitStateType::Work) return;
    Move(unit, workList, idleList);
    unit.State = PoolUnitStateType::Idle;
    Ref<SceneObject> object = unit.Object();
    // Units of plain classes have no scene object and are finished here.
    if (!object) return;
    // Components reset themselves before the object goes below the inactive anchor.
    if (restoreComponents)
        for (const Ref<IPoolRestorable>& component : object->GetAll<IPoolRestorable>()) component->Restore();
    object->SetParent(pool.poolManager.IdleAnchor());
}

void UnitGroup::DestroyUnits(Units& units) {
    // pop_back runs after the body, which still reads the unit. It also frees an ownedTarget.
    for (; !units.empty(); units.pop_back()) {
        pool.unitGroupMark.erase(units.back().target.GetObjectId());
        Scene::Destroy(units.back().Object());
    }
}

bool UnitGroup::Clear(bool clearWorkList) {
    DestroyUnits(idleList);
    if (clearWorkList) DestroyUnits(workList);
    return workList.empty();
}

// ---------------------------------------------------------------------------------------------------- pools

UnitGroup& Pool::GetUnitGroup(const Ref<Referable>& blueprint) {
    auto [place, isNew] = poolCache.try_emplace(blueprint.GetObjectId(), *this, restoreComponentsByDefault);
    if (isNew) place->second.SetTemplate(blueprint);
    return place->second;
}

bool Pool::Restore(const Ref<Referable>& target) {
    // Expects the same target that TakeObject returned. The result is true even if the unit was
    // already idle.
    auto unit = unitGroupMark.find(target.GetObjectId());
    if (unit == unitGroupMark.end()) return false;
    unit->second->Restore();
    return true;
}

void Pool::SetRestoreComponentsForObject(const Ref<Referable>& blueprint, bool value) {
    GetUnitGroup(blueprint).restoreComponents = value;
}

void Pool::SetRestoreComponentsByDefault(bool value, bool applyForAlreadyCreatedGroups) {
    restoreComponentsByDefault = value;
    if (!applyForAlreadyCreatedGroups) return;
    for (auto& [_, group] : poolCache) group.restoreComponents = value;
}

bool Pool::ClearGroup(const Ref<Referable>& blueprint, bool clearWorkList) {
    auto group = poolCache.find(blueprint.GetObjectId());
    if (group == poolCache.end()) return true;
    // A group with units in use must stay, because their parentList points to it.
    if (!group->second.Clear(clearWorkList)) return false;
    poolCache.erase(group);
    return true;
}

bool Pool::Clear(bool clearWorkList) {
    for (auto group = poolCache.begin(); group != poolCache.end();)
        group = group->second.Clear(clearWorkList) ? poolCache.erase(group) : std::next(group);
    return poolCache.empty();
}

PoolManager& PoolManager::Instance() {
    static PoolManager instance;
    return instance;
}

class Pool& PoolManager::MakePool(const std::string& poolName) {
    // An existing pool is returned unchanged.
    return pools.try_emplace(poolName, *this).first->second;
}

class Pool* PoolManager::GetPool(const std::string& poolName) {
    auto pool = pools.find(poolName);
    return pool == pools.end() ? nullptr : &pool->second;
}

void PoolManager::ClearGroup(const std::string& poolName, const Ref<Referable>& blueprint,
                             bool clearWorkList) {
    if (class Pool* pool = GetPool(poolName)) pool->ClearGroup(blueprint, clearWorkList);
}

void PoolManager::ClearPool(const std::string& poolName, bool clearWorkList) {
    // The pool is erased only when no group is left in it.
    if (class Pool* pool = GetPool(poolName); pool && pool->Clear(clearWorkList)) pools.erase(poolName);
}

void PoolManager::MakeAnchors() {
    // If either anchor is gone, both are made anew under a new root.
    if (workAnchor && idleAnchor) return;
    Ref<SceneObject> root = Scene::Create("PoolManager");
    workAnchor = Scene::Create("Work", root);
    idleAnchor = Scene::Create("Idle", root);
    idleAnchor->SetActive(false);
}

Ref<SceneObject> PoolManager::WorkAnchor() {
    MakeAnchors();
    return workAnchor;
}

Ref<SceneObject> PoolManager::IdleAnchor() {
    MakeAnchors();
    return idleAnchor;
}

}  // namespace Modules::General::Pool
