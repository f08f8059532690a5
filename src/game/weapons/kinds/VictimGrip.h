#pragma once
// How Spinner and MagicArrow find a victim and hold him in the air. He is released at the latest when the
// weapon is destroyed.

#include "engine/physics/Physics.h"

class Character;
class CharacterBase;
class Match;

// Returns the nearest opponent within `reach`, or null. Excludes fighters who can dodge, are frozen, or are
// held already. In a duel, the thrower can be caught, too, if he is the first of his team.
Ref<CharacterBase> NearestVictim(const Match& level, Vector3 to, float reach, const Ref<Character>& thrower);

// Holds a victim's ragdoll. After LetGo, he falls and can get up again.
class VictimGrip {
public:
    VictimGrip() = default;
    VictimGrip(const VictimGrip&) = delete;
    ~VictimGrip() { LetGo(); }
    void Take(const Ref<CharacterBase>& victim, bool canCollide);
    void LetGo();
    explicit operator bool() const { return bool(character); }
    const Ref<CharacterBase>& Character() const { return character; }
    const std::vector<Ref<RigidBody>>& Bodies() const { return bodies; }
    void SetUseGravity(bool use);
    void SetVelocity(Vector3 velocity);

private:
    Ref<CharacterBase> character;
    std::vector<Ref<RigidBody>> bodies;
    bool canCollide = true;
};
