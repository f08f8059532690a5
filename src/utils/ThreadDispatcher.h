#pragma once
// Knows which thread is the main one, on which the scene and all game code run.

#include <thread>

#include "engine/scene/Scene.h"

class ThreadDispatcher : public Component {
public:
    FIELDS(ThreadDispatcher, Component)

    static void Initialize();  // call it once, on the main thread, when the game starts
    // Before Initialize, returns true for any thread.
    static bool IsMainThread(std::thread::id currentThread);

    void OnWake() override { mainThread = std::this_thread::get_id(); }

private:
    static inline Ref<ThreadDispatcher> instance;
    std::thread::id mainThread;
};
