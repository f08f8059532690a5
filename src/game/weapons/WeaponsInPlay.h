#pragma once
// What is thrown in a match: the weapons of both teams, and all that these send out. The oldest give way to
// new ones; what is removed leaves with the next step.

#include "engine/scene/Scene.h"

class Character;
class EmittedObject;
class WeaponGeneral;

class WeaponsInPlay {
public:
    using WeaponList = std::vector<Ref<WeaponGeneral>>;

    WeaponList Weapons, EmittedWeapons;
    static WeaponList GetWeapons(const Ref<Character>& character);  // what he holds, or has thrown last

    void RemoveWeapon(const Ref<WeaponGeneral>& weapon);
    void AddEmittedWeapon(const Ref<WeaponGeneral>& weapon);
    void AddEmittedObject(const Ref<EmittedObject>& emittedObject);
    void RemoveEmittedObject(const Ref<EmittedObject>& emittedObject);
    void ForceEmittedObjectsCollidersDisable();

    void Hand(const Ref<WeaponGeneral>& weapon, const Ref<Character>& character);
    void HandMore(const Ref<WeaponGeneral>& weapon, const Ref<Character>& character);  // beside the first
    void Step(float deltaTime);
    WeaponList TakeRemoved() { return std::exchange(removedWeapons, {}); }

    // Settings of the blueprint.
    Ref<SceneObject> weaponsTransform;  // what flies hangs below it
    int weaponsCacheSize = 10, emittedWeaponsCacheSize = 10, emittedObjectsCacheSize = 10;

private:
    void MakeRoom();

    WeaponList removedWeapons;
    std::vector<Ref<EmittedObject>> emittedObjects, removedEmittedObjects;
};
