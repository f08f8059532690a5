#pragma once
// Knows which thread is the main one, on which the scene and all game code run.

#include <thread>

#include "engine/scene/Scene.h"

class ThreadDispatcher : public Component {
public:
    FIELDS(ThreadDispatcher, Component)

    static void Initialize();  // once, when the game starts, on the main thread
    // Also true for any thread before Initialize.
    static bool IsMainThread(std::thread::id currentThread);

    void OnWake() override { mainThread = std::this_thread::get_id(); }

private:
    static inline Ref<ThreadDispatcher> instance;
    std::thread::id mainThread;
};
