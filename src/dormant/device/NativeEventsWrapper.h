#pragma once
// Frees memory when the device reports that it is running low. No supported device reports that yet.

#include "utils/SingletonSceneBehaviour.h"

class NativeEventsWrapper : public SingletonSceneBehaviour<NativeEventsWrapper> {
public:
    FIELDS(NativeEventsWrapper, SingletonSceneBehaviour<NativeEventsWrapper>)
    static void DescribeMore(auto& c) { c.Method(Unload, &NativeEventsWrapper::UnloadUnusedAssets); }
    static constexpr const char* Unload = "UnloadUnusedAssets";
    static inline Event<> OnApplicationDidReceiveMemoryWarning;

    void ReceiveMemoryWarning(const std::string& message);
    // Unloads the scenery of locations that aren't shown, and sounds that aren't playing. Other drawings
    // stay, as they are small.
    void UnloadUnusedAssets();
};
