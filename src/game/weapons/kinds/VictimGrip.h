#pragma once
// How the spinner and the magic arrow find somebody and hold him in the air. Whatever becomes of them, they
// let go of him.

#include "engine/physics/Physics.h"

class CharacterBase;
class Match;

// Of the opponents whom neither somebody nor the ice holds yet, and who don't dodge; none when nobody is
// left.
Ref<CharacterBase> NearestVictim(const Match& level, Vector3 to);

// Holds the ragdoll of a victim. It falls and may get up again when this ends.
class VictimGrip {
public:
    VictimGrip() = default;
    VictimGrip(const VictimGrip&) = delete;
    ~VictimGrip() { LetGo(); }
    void Take(const Ref<CharacterBase>& victim, bool isTouchable);
    void LetGo();
    explicit operator bool() const { return bool(character); }
    const Ref<CharacterBase>& Character() const { return character; }
    const std::vector<Ref<RigidBody>>& Bodies() const { return bodies; }
    void SetUseGravity(bool use);
    void SetVelocity(Vector3 velocity);

private:
    Ref<CharacterBase> character;
    std::vector<Ref<RigidBody>> bodies;
    bool isTouchable = true;
};
