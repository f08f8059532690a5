/*
 * Keeps a match's count of pending actions balanced, with isHeld rather than the match reference
 * marking who still owes the removal.
 */
#include "game/TurnAction.h"

#include <utility>

#include "game/Match.h"

// Without a countable match the object still tests true, but Release then changes no count.
TurnAction::TurnAction(const Ref<Match>& match, const Component* component) : isHeld(true) {
    if (!match || match->IsMultiplayerSecondaryPlayer()) return;
    this->match = match;
    match->TurnActionsChangeCount(1, component);
}
TurnAction::TurnAction(TurnAction&& other) noexcept
    : match(other.match), isHeld(std::exchange(other.isHeld, false)) {}
TurnAction& TurnAction::operator=(TurnAction&& other) noexcept {
    Release();
    match = other.match;
    isHeld = std::exchange(other.isHeld, false);
    return *this;
}

void TurnAction::Release() {
    if (std::exchange(isHeld, false) && match) match->TurnActionsChangeCount(-1, nullptr);
}
