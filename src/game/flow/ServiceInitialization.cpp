/*
 * Initialize raises OnServicesInitialized at once, before it returns.
 */
#include "game/flow/ServiceInitialization.h"

void ServiceInitialization::Initialize() {
    OnServicesInitialized();
}
