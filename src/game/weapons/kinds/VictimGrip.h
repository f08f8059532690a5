#pragma once
// How the spinner and the magic arrow find somebody and hold him in the air. Whatever becomes of them, they
// let go of him.

#include "engine/physics/Physics.h"

class Character;
class CharacterBase;
class Match;

// Whoever is nearest, in reach, dodges nothing, and is held neither by somebody nor by the ice yet: an
// opponent, or in a duel the thrower himself, if he is the first of his side. None when nobody is left.
Ref<CharacterBase> NearestVictim(const Match& level, Vector3 to, float reach, const Ref<Character>& thrower);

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
