#include "game/weapons/WeaponsInPlay.h"

#include "game/characters/Character.h"
#include "game/weapons/EmittedObject.h"
#include "game/weapons/WeaponGeneral.h"

WeaponsInPlay::WeaponList WeaponsInPlay::GetWeapons(const Ref<Character>& character) {
    WeaponList weapons;
    for (const Ref<CharacterEquipment>& one : character->Held)
        if (Ref<WeaponGeneral> weapon = one.As<WeaponGeneral>()) weapons.push_back(weapon);
    return weapons;
}

void WeaponsInPlay::Hand(const Ref<WeaponGeneral>& weapon, const Ref<Character>& character) {
    character->Held.clear();
    HandMore(weapon, character);
}

void WeaponsInPlay::HandMore(const Ref<WeaponGeneral>& weapon, const Ref<Character>& character) {
    character->Held.push_back(weapon);
    Weapons.push_back(weapon);
    MakeRoom();
}

// If there are too many weapons, removes the oldest one that no fighter is holding for a throw.
void WeaponsInPlay::MakeRoom() {
    if (int(Weapons.size()) <= weaponsCacheSize) return;
    auto isHeld = [](const Ref<WeaponGeneral>& weapon) {
        Ref<Character> holder = weapon ? weapon->Object().GetAbove<Character>() : nullptr;
        return holder && !weapon->IsShooted &&
               std::find(holder->Held.begin(), holder->Held.end(), weapon) != holder->Held.end();
    };
    const auto oldest = std::find_if_not(Weapons.begin(), Weapons.end(), isHeld);
    if (oldest != Weapons.end()) RemoveWeapon(*oldest);
}

void WeaponsInPlay::AddEmittedWeapon(const Ref<WeaponGeneral>& weapon) {
    weapon->Object().SetParent(weaponsTransform);
    weapon->IsEmittedWeapon = true;
    std::erase(EmittedWeapons, nullptr);
    while (int(EmittedWeapons.size()) >= emittedWeaponsCacheSize) {
        auto lies = [](const Ref<WeaponGeneral>& one) { return !one->IsActive(); };
        const auto oldest = std::find_if(EmittedWeapons.begin(), EmittedWeapons.end(), lies);
        if (oldest == EmittedWeapons.end()) break;  // weapons in flight aren't removed
        RemoveWeapon(*oldest);
    }
    EmittedWeapons.push_back(weapon);
}

void WeaponsInPlay::RemoveWeapon(const Ref<WeaponGeneral>& weapon) {
    const Ref<WeaponGeneral> removed = weapon;  // a copy: the parameter may refer into one of the lists
    if (!removed || std::erase(Weapons, removed) + std::erase(EmittedWeapons, removed) == 0) return;
    removedWeapons.push_back(removed);
    removed->Disabled(true);
}

void WeaponsInPlay::AddEmittedObject(const Ref<EmittedObject>& emittedObject) {
    emittedObject->Object().SetParent(weaponsTransform);
    std::erase(emittedObjects, nullptr);
    emittedObjects.push_back(emittedObject);
    const int count = int(emittedObjects.size()), most = std::max(1, emittedObjectsCacheSize);
    // If there are too many, the oldest one may burn to its end; the second oldest is put out.
    if (count > most) emittedObjects[std::size_t(count - most)]->RemoveObject();
}

void WeaponsInPlay::RemoveEmittedObject(const Ref<EmittedObject>& emittedObject) {
    removedEmittedObjects.push_back(emittedObject);
}

void WeaponsInPlay::ForceEmittedObjectsCollidersDisable() {
    for (const Ref<EmittedObject>& object : emittedObjects) {
        if (!object) continue;
        for (const Ref<Collider>& collider : object->Object().GetAllBelow<Collider>())
            collider->SetEnabled(false);
        object->RemoveObject();  // or its flames would burn on during the finishing throw
    }
}

// Iterates over copies of the lists, because an update may remove the object itself or add others.
void WeaponsInPlay::Step(float deltaTime) {
    for (WeaponList* list : {&Weapons, &EmittedWeapons}) {
        std::erase(*list, nullptr);
        for (const Ref<WeaponGeneral>& weapon : WeaponList(*list))
            if (weapon) TryRun("weapon", [&] { weapon->UpdateWeapon(deltaTime); });
    }
    std::erase(emittedObjects, nullptr);
    for (const Ref<EmittedObject>& object : std::vector(emittedObjects))
        if (object) TryRun("updating an emitted object", [&] { object->UpdateObject(deltaTime); });
    for (const Ref<EmittedObject>& object : std::exchange(removedEmittedObjects, {}))
        if (object) Scene::Destroy(&object->Object());
}
