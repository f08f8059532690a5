#pragma once
// Notifies services, which aren't components, when the game is minimised (true) and restored (false). A
// window that is merely covered doesn't count as minimised.

#include "engine/core/Event.h"

namespace ZQApplicationStateRegister {
Event<bool>& OnApplicationEnteredBackground();
}
