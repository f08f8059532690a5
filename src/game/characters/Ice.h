#pragma once
// The block of ice in which the ability Freezing closes a fighter. The hit that freezes him still hurts;
// after that, the ice protects him from all but explosions and fires. Even when it has cracked, he can't
// throw until his team's turn is over.

#include "engine/core/Ref.h"

class CharacterBase;
class SceneObject;
struct CollisionInfo;

class Ice {
public:
    explicit Ice(CharacterBase& fighter) : fighter(fighter) {}

    void Freeze(const CollisionInfo& hit);  // called before that hit does its damage
    void AfterHit();
    void Unfreeze();  // the ice cracks
    void Melt();      // ends the frozen state at once
    bool IsFrozen() const { return state != State::None; }
    bool IsEncasing() const { return state == State::Encasing; }
    bool Stops(const CollisionInfo& hit) const;

private:
    void Burst(const Ref<SceneObject>& ice) const;

    enum class State { None, Struck, Encasing, Stiff } state = State::None;
    CharacterBase& fighter;
    Ref<SceneObject> effect;
};
