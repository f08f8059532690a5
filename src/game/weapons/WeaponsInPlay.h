#pragma once
// All weapons of a match, and the weapons and objects that they emit. If there are too many, the oldest are
// removed. Removed ones are destroyed in the next step.

#include "engine/scene/Scene.h"

class Character;
class EmittedObject;
class WeaponGeneral;

class WeaponsInPlay {
public:
    using WeaponList = std::vector<Ref<WeaponGeneral>>;

    WeaponList Weapons, EmittedWeapons;
    static WeaponList GetWeapons(const Ref<Character>& character);  // held by the fighter, or thrown last

    void RemoveWeapon(const Ref<WeaponGeneral>& weapon);
    void AddEmittedWeapon(const Ref<WeaponGeneral>& weapon);
    void AddEmittedObject(const Ref<EmittedObject>& emittedObject);
    void RemoveEmittedObject(const Ref<EmittedObject>& emittedObject);
    void ForceEmittedObjectsCollidersDisable();

    void Hand(const Ref<WeaponGeneral>& weapon, const Ref<Character>& character);
    void HandMore(const Ref<WeaponGeneral>& weapon, const Ref<Character>& character);  // adds another one
    void Step(float deltaTime);
    WeaponList TakeRemoved() { return std::exchange(removedWeapons, {}); }

    // Settings of the blueprint.
    Ref<SceneObject> weaponsTransform;  // parent of all thrown weapons
    int weaponsCacheSize = 10, emittedWeaponsCacheSize = 10, emittedObjectsCacheSize = 10;

private:
    void MakeRoom();

    WeaponList removedWeapons;
    std::vector<Ref<EmittedObject>> emittedObjects, removedEmittedObjects;
};
