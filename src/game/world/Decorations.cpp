/*
 * Switches a vehicle's two dust spawners from its animation events, with both off at the start.
 */
#include "game/world/Decorations.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"

REGISTER(Lunohod)

void Lunohod::OnStart() {
    OnAnimationEvent("Stop_left");
    if (Ref<Skeleton> animation = Get<Skeleton>())
        animation->OnEvent.Connect(this, &Lunohod::OnAnimationEvent);
}

void Lunohod::OnAnimationEvent(const std::string& event) {
    // Either stop event turns off both sides, while a start event affects only its own.
    const bool isStop = event == "Stop_right" || event == "Stop_left";
    if (dustEffectSpawnerRight && (isStop || event == "Start_right"))
        dustEffectSpawnerRight->SetActive(!isStop);
    if (dustEffectSpawnerLeft && (isStop || event == "Start_left")) dustEffectSpawnerLeft->SetActive(!isStop);
}
