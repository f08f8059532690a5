#pragma once
// Tells services, which are no components, when the player leaves the game (true) and comes back (false). A
// covered window isn't left, a minimised one is.

#include "engine/core/Event.h"

namespace ZQApplicationStateRegister {
Event<bool>& OnApplicationEnteredBackground();
}
