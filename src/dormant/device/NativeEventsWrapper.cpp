/*
 * Frees memory by unloading scenery and sounds that aren't in use.
 */
#include "dormant/device/NativeEventsWrapper.h"

#include <malloc.h>

#include "engine/audio/Speakers.h"
#include "engine/render/Renderer.h"

REGISTER(NativeEventsWrapper)

void NativeEventsWrapper::ReceiveMemoryWarning(const std::string&) {
    OnApplicationDidReceiveMemoryWarning();
    UnloadUnusedAssets();
}
void NativeEventsWrapper::UnloadUnusedAssets() {
    // Paths of artwork on show, which UnloadScenery must spare.
    std::set<std::string> shown;
    for (const Ref<Picture>& picture : Scene::FindAll<Picture>()) shown.insert(picture->ArtPath());
    Art::UnloadScenery(shown);
    Speakers::UnloadUnused();
    // Comes last, to return the memory just freed to the system.
    malloc_trim(0);
}
