/*
 * Creates the one ThreadDispatcher and compares threads with the one on which it woke.
 */
#include "utils/ThreadDispatcher.h"

REGISTER(ThreadDispatcher)

void ThreadDispatcher::Initialize() {
    if (!instance) instance = Scene::Create("ThreadDispatcher")->Add<ThreadDispatcher>();
}

bool ThreadDispatcher::IsMainThread(std::thread::id currentThread) {
    return !instance || instance->mainThread == currentThread;
}
