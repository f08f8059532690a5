#pragma once
// A pending action, for which the turn waits. The constructor adds it; Release, or at the latest the
// destructor, removes it exactly once. If another device decides when the turn ends, the action isn't counted
// at all.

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
