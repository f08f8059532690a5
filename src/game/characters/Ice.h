#pragma once
// The ice in which Freezing closes a fighter. The blow that freezes him still hurts; in the ice hardly
// anything hurts or moves him. Once that has cracked he is stiff, to the end of his turn.

#include "engine/core/Ref.h"

class CharacterBase;
class SceneObject;
struct CollisionInfo;

class Ice {
public:
    explicit Ice(CharacterBase& fighter) : fighter(fighter) {}

    void Freeze(const CollisionInfo& blow);  // which he is about to feel
    void AfterBlow();
    void Unfreeze();  // it cracks
    void Melt();      // at once
    bool IsFrozen() const { return state != State::None; }
    bool IsAround() const { return state == State::Around; }
    bool Stops(const CollisionInfo& hit) const;

private:
    void Burst(const Ref<SceneObject>& ice) const;

    enum class State { None, Struck, Around, Stiff } state = State::None;
    CharacterBase& fighter;
    Ref<SceneObject> effect;
};
