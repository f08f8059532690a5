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
    // Lets go of the scenery of other places, and of sounds that nobody hears. Other drawings are small, and
    // stay.
    void UnloadUnusedAssets();
};
