/*
 * Spills weapons when the first thing a thrown can touches is the ground, and then leads the
 * camera back to the fighter whose turn it is. The can hands its position and the direction and
 * speed of its flight to its emission. EmissionTrashCan decides how many weapons to launch and
 * picks a blueprint for each.
 */
#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/characters/Teams.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"

// Spills rubbish where it first lands.
class TrashCan : public WeaponGeneral {
public:
    FIELDS(TrashCan, WeaponGeneral, secondsCameraMove, weaponsEmissionPosition)
    void EmitObjects() override {
        if (!CachedEmission()) return;
        // The spilled weapons take over the can's motion: a flight of (300, 400) gives a speed of
        // 500.
        const Vector3 flight = CachedRigidbody()->Velocity();
        emission->EmitObjects(level, Position() + Vector3(0, weaponsEmissionPosition, 0),
                              AngleOf(Flat(flight)), Length(flight));
    }
    void OnContactBegin(const Contact& contact) override {
        WeaponGeneral::OnContactBegin(contact);
        // Set before the ground check, so touching anything else first uses up the spill.
        const bool isFirst = !std::exchange(isFirstCollision, true);
        if (!contact.other || !IsGround(contact.other->Object().GetAbove<ICollidable>(false))) return;
        if (isFirst) {
            EmitObjects();
            RemoveAllActivations();
            StartRoutine(ReturnCameraToOpponents());
        }
        PlayGroundSound("trash_can_ground_hit_2", contact.point);
    }

private:
    Routine ReturnCameraToOpponents() {
        Ref<Character> acting = level->teams.ActiveCharacter();
        co_await Seconds(secondsCameraMove);
        // If the turn has passed to another fighter during the wait, the camera is left alone. The
        // level is checked again because it may be gone by then.
        if (level && level->teams.ActiveCharacter() == acting)
            level->SetCameraFollowToCharacter(Vector3(0), 3);
    }
    float secondsCameraMove = 1;
    float weaponsEmissionPosition = 30;  // units above the trash can
    bool isFirstCollision = false;       // has touched something
};
REGISTER(TrashCan)

// Emits a random number of weapons, each chosen at random from the blueprints.
class EmissionTrashCan : public Emission {
public:
    FIELDS(EmissionTrashCan, Emission, minWeaponCount, maxWeaponCount, maxWeaponSpeed,
           emittedWeaponsDamagePerent)
    using Emission::CreateEmittedObjects;
    void CreateEmittedObjects(const Ref<Match>& level,
                              const std::vector<EmissionSettings>& settings) override {
        // One index picks both a blueprint and its settings, so the lists must be equally long.
        if (settings.empty() || settings.size() != emittedObjectsBlueprints.size()) return;
        // Integer excludes its upper bound, hence the + 1: limits of 2 and 4 give 2, 3 or 4
        // weapons.
        for (int count = Random().Integer(minWeaponCount, maxWeaponCount + 1); count > 0; --count) {
            // Drawn anew for each weapon, so the same blueprint can come up twice.
            const int which = Random().Integer(0, int(settings.size()));
            Launch(level, emittedObjectsBlueprints[std::size_t(which)], settings[std::size_t(which)],
                   [this](WeaponGeneral& weapon) {
                       weapon.ForceMaxSpeed(float(maxWeaponSpeed));
                       weapon.SetDamagePercent(emittedWeaponsDamagePerent / 100);
                   });
        }
    }

private:
    int minWeaponCount = 2, maxWeaponCount = 4;
    int maxWeaponSpeed = 1500;
    float emittedWeaponsDamagePerent = 33;
};
REGISTER(EmissionTrashCan)
