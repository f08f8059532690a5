#pragma once
// Functions for the last word of a finishing scene: its final gag, when all seems over. Either the thrown
// weapon performs it, or a guest: a prop or puppet that comes on stage.

#include "game/fatalities/FatalityBody.h"

class FatalityGuests : public FatalityBody {
    FIELDS(FatalityGuests, FatalityBody)
protected:
    // --- The remains.
    // Waits until the victim's body, or a part that was torn off, lies still: at most `longest` seconds.
    Routine ComeToRest(float longest, Ref<BoneFollower> part = {});
    Vector3 Remains() const;     // returns where on the ground the victim lies
    float TopOfRemains() const;  // returns y of the top of his trunk

    // --- Guests.
    // Drop lets a heavy object fall from the sky to where it is now. Land lets `guest` fall from where it is
    // to `place`. `sound` is played on impact.
    Routine Drop(Ref<SceneObject> heavy, std::string sound = TIN);
    Routine Land(Ref<SceneObject> guest, Vector3 place, std::string sound = TIN);
    void Thud(Vector3 place, const std::string& sound = TIN);  // sound, effect and camera shake of an impact
    static constexpr const char *TIN = "satellite_character_collision", *WOOD = "lumber_brutality_hit",
                                *PLANKS = "crate_ground_collision", *BODY = "character_hit_body";
    static constexpr float DOWN = 0.05f;  // seconds in which the sound of the fall fades out
    // Attaches a part of the victim to `guest`, at a place in its local space, for as long as the guest
    // exists.
    void AttachPart(std::string_view part, const Ref<SceneObject>& guest, Vector3 place);
    void Disguise(const Ref<SceneObject>& guest, Vector3 place, float size) {
        Wear(guest, TakeFace(), place, size);
    }
    // The guest hops to PositionInView(ahead).
    Routine HopIntoView(Ref<SceneObject> guest, float ahead, std::string step = "weapon_ground_paper");
    // Drops `guest` on the winner's hat as the camera reaches him. It then moves along with his dance.
    void DropOnWinnersHead(const Ref<SceneObject>& guest, float intoHat);
    // Drops `guest` on a fighter's head after `delay` seconds. It sinks `intoHat` units into the hat.
    void DropOnHead(const CharacterBase& who, const Ref<SceneObject>& guest, float intoHat, float delay = 0);

    // --- The thrown weapon.
    static Ref<WeaponGeneral> WeaponOf(const CollisionInfo& hit);
    float FlightSide(const CollisionInfo& hit) const;  // the weapon's direction of flight: -1 left, 1 right
    void HideWeapon(const CollisionInfo& hit);
    // Hides the weapon like HideWeapon, and returns a copy that takes part in the scene. The copy's tip
    // points in the direction of flight; at 0 degrees it is level.
    Ref<SceneObject> TakeWeapon(const CollisionInfo& hit, float size = 1);
};
