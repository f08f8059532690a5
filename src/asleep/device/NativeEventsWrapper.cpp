/*
 * Tells its listeners first, so that malloc_trim can then give back what they have freed.
 */
#include "asleep/device/NativeEventsWrapper.h"

#include <malloc.h>

REGISTER(NativeEventsWrapper)

void NativeEventsWrapper::ReceiveMemoryWarning(const std::string&) {
    OnApplicationDidReceiveMemoryWarning();
    UnloadUnusedAssets();
}
void NativeEventsWrapper::UnloadUnusedAssets() {
    malloc_trim(0);
}
