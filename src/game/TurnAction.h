#pragma once
// One pending action of a turn: taken when made, released exactly once, at the latest when this goes. One
// that wasn't counted, as another device decides when the turn ends, isn't taken off a later turn either.

#include "engine/core/Ref.h"

class Component;
class Match;

class TurnAction {
public:
    TurnAction() = default;
    TurnAction(const Ref<Match>& match, const Component* component);
    TurnAction(TurnAction&& other) noexcept;
    TurnAction& operator=(TurnAction&& other) noexcept;
    ~TurnAction() { Release(); }
    void Release();
    explicit operator bool() const { return isHeld; }

private:
    Ref<Match> match;
    bool isHeld = false;
};
