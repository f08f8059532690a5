#pragma once
// The last word of a finishing scene, when all seems over: the thing that was thrown has it, or somebody who
// wants it back.

#include "game/fatalities/FatalityBody.h"

class FatalityGuests : public FatalityBody {
    FIELDS(FatalityGuests, FatalityBody)
protected:
    // --- What is left of him.
    // Waits until it lies still, or a part that is off; at most so many seconds.
    Routine ComeToRest(float longest, Ref<BoneFollower> part = {});
    Vector3 Remains() const;     // where on the ground he lies
    float TopOfRemains() const;  // how high that heap is

    // --- Who comes on.
    // Something heavy comes down: out of the sky to where it has been brought, or from where it is. It sounds
    // of what it is made of.
    Routine Drop(Ref<SceneObject> heavy, std::string sound = TIN);
    Routine Land(Ref<SceneObject> guest, Vector3 place, std::string sound = TIN);
    void Thud(Vector3 place, const std::string& sound = TIN);  // it has come down there
    static constexpr const char *TIN = "satellite_character_collision", *WOOD = "lumber_brutality_hit",
                                *PLANKS = "crate_ground_collision", *BODY = "character_hit_body";
    static constexpr float DOWN = 0.05f;  // seconds in which its whistle ends then
    // A part of him goes along with it, held at that place of it, as long as that is there.
    void Carry(std::string_view part, const Ref<SceneObject>& guest, Vector3 place);
    void Disguise(const Ref<SceneObject>& guest, Vector3 place, float size) {
        Wear(guest, TakeFace(), place, size);
    }
    Routine HopToStar(Ref<SceneObject> guest, float ahead, std::string step = "weapon_ground_paper");
    // As soon as the camera has found the winner it comes down on his hat, and goes along with his dance.
    void CrownWinner(const Ref<SceneObject>& guest, float intoHat);
    // That on somebody's head, after so many seconds.
    void Crown(const CharacterBase& who, const Ref<SceneObject>& guest, float intoHat, float delay = 0);

    // --- The thing that was thrown.
    static Ref<WeaponGeneral> ThrownIn(const CollisionInfo& blow);
    float Towards(const CollisionInfo& blow) const;  // left or right, as it flew
    void PutAway(const CollisionInfo& blow);
    // Puts it away too, and leaves a copy that plays on in the scene. Its tip looks to where it flew; at 0
    // degrees it lies level.
    Ref<SceneObject> TakeOver(const CollisionInfo& blow, float size = 1);
};
