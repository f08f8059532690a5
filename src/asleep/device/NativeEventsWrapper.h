#pragma once
// Hears from the device that memory runs short. No device that the game runs on says so yet.

#include "utils/SingletonSceneBehaviour.h"

class NativeEventsWrapper : public SingletonSceneBehaviour<NativeEventsWrapper> {
public:
    FIELDS(NativeEventsWrapper, SingletonSceneBehaviour<NativeEventsWrapper>)
    static void DescribeMore(auto& c) { c.Method(Unload, &NativeEventsWrapper::UnloadUnusedAssets); }
    static constexpr const char* Unload = "UnloadUnusedAssets";
    static inline Event<> OnApplicationDidReceiveMemoryWarning;

    void ReceiveMemoryWarning(const std::string& message);
    // Assets stay for as long as the game runs: what goes back to the system is memory that nothing uses.
    void UnloadUnusedAssets();
};
